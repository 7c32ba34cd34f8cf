#include "platform/http.h"
#include "base/text.h"
#include "platform/files.h"
#include <atomic>
#include <csignal>
#include <cstdio>
#include <curl/curl.h>
#include <openssl/crypto.h>

namespace {

// Shared by the main thread and the worker that does the request. The worker alone touches `answer` until `finished`.
struct Transfer : Owner {
    explicit Transfer(Request request) : request(std::move(request)) {}
    ~Transfer() override {
        if (!part.empty()) remove_file(part);
    }
    using Owner::end_life;

    const Request request;
    std::atomic<bool> cancelled = false, finished = false;
    std::atomic<int64_t> bytes = 0;
    int64_t asked_in = 0;                          // the frame in which somebody last waited for it
    Answer answer;
    std::string part;                              // what has come of `save_as`
    std::FILE* file = nullptr;
    CURL* curl = nullptr;
};

Owner program;
std::vector<std::weak_ptr<Transfer>> running;
// A request is cancelled by not asking for it any more: stopped, replaced, or its owner gone.
const Wait watch = each_poll(&program, [] {
    std::erase_if(running, [](const auto& weak) {
        const auto transfer = weak.lock();
        if (transfer && transfer->asked_in + 1 < frame_number()) transfer->cancelled = true;
        return !transfer || transfer->cancelled || transfer->finished;
    });
});
// A server that hangs up must not end the program; the library leaves this to us.
[[maybe_unused]] const auto no_signal = std::signal(SIGPIPE, SIG_IGN);
// A worker may still be busy with a request while the program ends.
[[maybe_unused]] const int no_clean_up = OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);

int status_of(CURL* curl) {
    long status = 0;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    return int(status);
}

bool goes_into_file(const Transfer& transfer, int status) { return !transfer.request.save_as.empty() && status >= 200 && status <= 299; }

bool open_part(Transfer& transfer) {
    transfer.part = transfer.request.save_as + ".part";
    if (!write_file(transfer.part, "")) return false;   // a new file each time: a cancelled request may still write the old one
    transfer.file = std::fopen(full_path(transfer.part).c_str(), "ab");
    return transfer.file != nullptr;
}

size_t take_body(const char* bytes, size_t, size_t count, void* data) {
    Transfer& transfer = *static_cast<Transfer*>(data);
    const int64_t total = transfer.bytes += int64_t(count);
    if (transfer.cancelled || total > transfer.request.most_bytes) return 0;
    if (!goes_into_file(transfer, status_of(transfer.curl))) {
        transfer.answer.body.append(bytes, count);
        return count;
    }
    if (!transfer.file && !open_part(transfer)) return 0;
    return std::fwrite(bytes, 1, count, transfer.file);
}

size_t take_header(const char* bytes, size_t, size_t count, void* data) {
    constexpr size_t MOST_HEADERS = 200;
    auto& headers = static_cast<Transfer*>(data)->answer.headers;
    const std::string line = trim(std::string_view(bytes, count));
    if (line.starts_with("HTTP/")) headers.clear();   // of an earlier answer that sent us on
    else if (!line.empty() && headers.size() < MOST_HEADERS) headers.push_back(line);
    return count;
}

int check_cancelled(void* data, curl_off_t, curl_off_t, curl_off_t, curl_off_t) { return static_cast<Transfer*>(data)->cancelled; }

Answer::Outcome outcome_of(CURLcode code) {
    switch (code) {
        case CURLE_OK: return Answer::answered;
        case CURLE_URL_MALFORMAT:
        case CURLE_UNSUPPORTED_PROTOCOL: return Answer::not_started;
        case CURLE_COULDNT_RESOLVE_PROXY:
        case CURLE_COULDNT_RESOLVE_HOST: return Answer::no_address;
        case CURLE_COULDNT_CONNECT: return Answer::no_connection;
        case CURLE_SEND_ERROR:
        case CURLE_RECV_ERROR:
        case CURLE_PARTIAL_FILE: return Answer::broken;
        case CURLE_SSL_CONNECT_ERROR:
        case CURLE_SSL_CERTPROBLEM:
        case CURLE_SSL_CIPHER:
        case CURLE_SSL_CACERT_BADFILE:
        case CURLE_PEER_FAILED_VERIFICATION: return Answer::no_tls;
        case CURLE_GOT_NOTHING: return Answer::silent;
        case CURLE_OPERATION_TIMEDOUT: return Answer::timed_out;
        default: return Answer::failed;
    }
}

template <class T> void set(Transfer& transfer, CURLoption option, T value) { curl_easy_setopt(transfer.curl, option, value); }

CURLcode ask(Transfer& transfer) {
    const Request& request = transfer.request;
    curl_slist* headers = curl_slist_append(nullptr, "Expect:");
    for (const std::string& header : request.headers) headers = curl_slist_append(headers, header.c_str());
    set(transfer, CURLOPT_URL, request.url.c_str());
    set(transfer, CURLOPT_PROTOCOLS_STR, "http,https");
    set(transfer, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(transfer, CURLOPT_FOLLOWLOCATION, 1L);
    set(transfer, CURLOPT_MAXREDIRS, 8L);
    set(transfer, CURLOPT_HTTPHEADER, headers);
    set(transfer, CURLOPT_USERAGENT, "Zelvarin");
    set(transfer, CURLOPT_TIMEOUT_MS, long(request.timeout_ms));
    set(transfer, CURLOPT_NOSIGNAL, 1L);
    set(transfer, CURLOPT_BUFFERSIZE, 1L << 18);
    set(transfer, CURLOPT_WRITEFUNCTION, take_body);
    set(transfer, CURLOPT_WRITEDATA, &transfer);
    set(transfer, CURLOPT_HEADERFUNCTION, take_header);
    set(transfer, CURLOPT_HEADERDATA, &transfer);
    set(transfer, CURLOPT_XFERINFOFUNCTION, check_cancelled);
    set(transfer, CURLOPT_XFERINFODATA, &transfer);
    set(transfer, CURLOPT_NOPROGRESS, 0L);
    if (!request.post.empty()) {
        set(transfer, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.post.size()));
        set(transfer, CURLOPT_POSTFIELDS, request.post.data());
    }
    const CURLcode code = curl_easy_perform(transfer.curl);
    curl_slist_free_all(headers);
    return code;
}

void run(Transfer& transfer) {                     // on a worker
    transfer.curl = transfer.cancelled ? nullptr : curl_easy_init();
    if (transfer.curl) {
        transfer.answer.outcome = outcome_of(ask(transfer));
        transfer.answer.status = status_of(transfer.curl);
        curl_easy_cleanup(transfer.curl);
    }
    if (transfer.file && std::fclose(transfer.file) != 0) transfer.answer.outcome = Answer::failed;
    transfer.finished = true;
}

bool can_start(const Request& request) {
    const std::string start = lower(std::string_view(request.url).substr(0, 8));
    const auto has_break = [](const std::string& text) { return text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos; };
    return (start.starts_with("http://") || start == "https://") && !has_break(request.url) &&
           std::none_of(request.headers.begin(), request.headers.end(), has_break);
}

void put_in_place(Transfer& transfer) {
    Answer& answer = transfer.answer;
    if (answer.outcome != Answer::answered || !goes_into_file(transfer, answer.status)) return;
    const bool stored = transfer.part.empty() ? write_file(transfer.request.save_as, "") : rename_file(transfer.part, transfer.request.save_as);
    if (stored) transfer.part.clear();
    else answer.outcome = Answer::failed;
}

}

Wait fetch(Owner* owner, Request request, std::function<void(const Answer&)> done, std::function<void(int64_t bytes)> progress) {
    const auto transfer = std::make_shared<Transfer>(std::move(request));
    transfer->asked_in = frame_number();
    if (can_start(transfer->request)) {
        running.push_back(transfer);
        run_job(&program, [transfer] { run(*transfer); }, [] {});
    } else {
        transfer->answer.outcome = Answer::not_started;
        transfer->finished = true;
    }
    // The wait belongs to the transfer, so that it ends with the answer; the owner is asked each time.
    return each_poll(transfer.get(), [transfer, life = owner->life(), done = std::move(done), progress = std::move(progress), told = int64_t()]() mutable {
        const auto held = transfer;                // the wait and all it holds may go while `done` runs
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
