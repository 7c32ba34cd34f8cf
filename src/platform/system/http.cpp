#include "platform/system/http.h"
#include "base/frame_loop.h"
#include "base/text.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "platform/system/transfer.h"

namespace {

Owner program;
std::vector<std::weak_ptr<Transfer>> running;
// Cancels each request that nobody waits for any more: its wait was stopped or replaced, or its owner has gone.
const Wait watch = each_poll(&program, [] {
    std::erase_if(running, [](const auto& weak) {
        const auto transfer = weak.lock();
        if (transfer && transfer->asked_in + 1 < frame_number()) transfer->cancelled = true;
        return !transfer || transfer->cancelled || transfer->finished;
    });
});

bool can_start(const Request& request) {
    const std::string start = lower(std::string_view(request.url).substr(0, 8));
    const auto has_break = [](const std::string& text) {
        return text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos;
    };
    return (start.starts_with("http://") || start == "https://") && !has_break(request.url)
        && std::none_of(request.headers.begin(), request.headers.end(), has_break);
}

void put_in_place(Transfer& transfer) {
    Answer& answer = transfer.answer;
    if (answer.outcome != Answer::answered || !transfer.goes_into_file(answer.status)) return;
    const bool stored = transfer.part.empty() ? write_file(transfer.request.save_as, "")
                                              : rename_file(transfer.part, transfer.request.save_as);
    if (stored) transfer.part.clear();
    else answer.outcome = Answer::failed;
}

}

bool Transfer::goes_into_file(int status) const { return !request.save_as.empty() && status >= 200 && status <= 299; }

Wait fetch(Owner* owner, Request request, std::function<void(const Answer&)> done,
    std::function<void(int64_t bytes)> progress) {
    const auto transfer = std::make_shared<Transfer>(std::move(request));
    transfer->asked_in = frame_number();
    if (can_start(transfer->request)) {
        running.push_back(transfer);
        begin(transfer);
    } else {
        transfer->answer.outcome = Answer::not_started;
        transfer->finished = true;
    }
    // The wait belongs to the transfer, so that it ends with the answer. Whether the owner still lives is asked each
    // time.
    return each_poll(transfer.get(), [transfer, life = owner->life(), done = std::move(done),
                                         progress = std::move(progress), told = int64_t()]() mutable {
        const auto held = transfer;   // the wait and all it holds may go while `done` runs
        if (life.expired()) return held->end_life();
        held->asked_in = frame_number();
        if (const int64_t bytes = held->bytes; progress && bytes != told) progress(told = bytes);
        if (!held->finished || life.expired()) return;
        held->end_life();
        put_in_place(*held);
        const auto tell = std::move(done);
        const Answer answer = std::move(held->answer);
        tell(answer);
    });
}

Wait bring_file(Owner* owner, const std::string& path, Fn come) {
    if (file_size(path) != 0) return {};
    Request request{.url = call_page("zvFolder", {}).text() + path, .timeout_ms = 60000, .save_as = full_path(path)};
    return fetch(owner, std::move(request), [come = std::move(come)](const Answer& answer) {
        if (answer.outcome == Answer::answered && answer.status == 200) come();
    });
}
