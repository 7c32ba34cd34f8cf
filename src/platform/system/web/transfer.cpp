#include "platform/system/transfer.h"
#include "base/text.h"
#include <emscripten.h>
#include <emscripten/fetch.h>

namespace {

struct Call {
    std::shared_ptr<Transfer> transfer;
    double began = emscripten_get_now();
};

void take_headers(emscripten_fetch_t* got, Answer& answer) {
    std::string all(emscripten_fetch_get_response_headers_length(got) + 1, '\0');
    all.resize(emscripten_fetch_get_response_headers(got, all.data(), all.size()));
    for (const std::string& line : split(all, '\n'))
        if (std::string header = trim(line); !header.empty() && header[0] != '\0')
            answer.headers.push_back(std::move(header));
}

void finish(emscripten_fetch_t* got) {   // called for success and failure
    const std::unique_ptr<Call> call(static_cast<Call*>(got->userData));
    Transfer& transfer = *call->transfer;
    Answer& answer = transfer.answer;
    answer.status = got->status;
    if (got->status == 0) {   // the browser tells no more
        const bool late = emscripten_get_now() - call->began >= transfer.request.timeout_ms;
        answer.outcome = late ? Answer::timed_out : Answer::no_connection;
    } else if (int64_t(got->numBytes) <= transfer.request.most_bytes) {
        answer.outcome = Answer::answered;
        take_headers(got, answer);
        const std::string_view body(got->data, size_t(got->numBytes));
        if (!transfer.goes_into_file(got->status)) answer.body = body;
        else if (write_file(transfer.request.save_as + ".part", body))
            transfer.part = transfer.request.save_as + ".part";
        else answer.outcome = Answer::failed;
    }
    transfer.bytes = int64_t(got->numBytes);
    transfer.finished = true;
    emscripten_fetch_close(got);
}

void tell_progress(emscripten_fetch_t* got) {
    static_cast<Call*>(got->userData)->transfer->bytes = int64_t(got->dataOffset + got->numBytes);
}

}

void begin(const std::shared_ptr<Transfer>& transfer) {
    const Request& request = transfer->request;
    emscripten_fetch_attr_t how;
    emscripten_fetch_attr_init(&how);
    std::strcpy(how.requestMethod, request.post.empty() ? "GET" : "POST");
    how.attributes = EMSCRIPTEN_FETCH_LOAD_TO_MEMORY;
    how.timeoutMSecs = uint32_t(request.timeout_ms);
    how.userData = new Call{transfer};   // until finish()
    how.onsuccess = how.onerror = finish;
    how.onprogress = tell_progress;
    std::vector<std::string> words;   // name, value, name, value …
    for (const std::string& header : request.headers) {
        const size_t colon = std::min(header.find(':'), header.size());
        words.push_back(header.substr(0, colon));
        words.push_back(trim(std::string_view(header).substr(std::min(colon + 1, header.size()))));
    }
    std::vector<const char*> headers;
    for (const std::string& word : words) headers.push_back(word.c_str());
    headers.push_back(nullptr);
    how.requestHeaders = headers.data();
    if (!request.post.empty()) {
        how.requestData = request.post.data();
        how.requestDataSize = request.post.size();
    }
    emscripten_fetch(&how, request.url.c_str());
}
