#include "platform/system/transfer.h"
#include "base/jobs.h"
#include "base/text.h"
#include <csignal>
#include <curl/curl.h>
#include <openssl/crypto.h>

namespace {

Owner program;
// A server that hangs up must not end the program; the library leaves this to us.
[[maybe_unused]] const auto no_signal = std::signal(SIGPIPE, SIG_IGN);
// A worker may still be busy with a request while the program ends.
[[maybe_unused]] const int no_clean_up = OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);

int status_of(CURL* curl) {
    long status = 0;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    return int(status);
}

bool open_part(Transfer& transfer) {
    transfer.part = transfer.request.save_as + ".part";
    // A new file each time: a cancelled request may still write the old one
    if (!write_file(transfer.part, "")) return false;
    transfer.file = std::fopen(full_path(transfer.part).c_str(), "ab");
    return transfer.file != nullptr;
}

size_t take_body(const char* bytes, size_t, size_t count, void* data) {
    Transfer& transfer = *static_cast<Transfer*>(data);
    const int64_t total = transfer.bytes += int64_t(count);
    if (transfer.cancelled || total > transfer.request.most_bytes) return 0;
    if (!transfer.goes_into_file(status_of(transfer.curl))) {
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
    if (line.starts_with("HTTP/")) headers.clear();   // forgets the headers of an earlier answer that redirected us
    else if (!line.empty() && headers.size() < MOST_HEADERS) headers.push_back(line);
    return count;
}

int check_cancelled(void* data, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    return static_cast<Transfer*>(data)->cancelled;
}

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

template <class T> void set(Transfer& transfer, CURLoption option, T value) {
    curl_easy_setopt(transfer.curl, option, value);
}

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
    if (request.save_as.empty()) set(transfer, CURLOPT_TIMEOUT_MS, long(request.timeout_ms));
    else {   // a large file takes its time on a slow line
        set(transfer, CURLOPT_CONNECTTIMEOUT_MS, long(request.timeout_ms));
        set(transfer, CURLOPT_LOW_SPEED_LIMIT, 1000L);
        set(transfer, CURLOPT_LOW_SPEED_TIME, std::max(1L, long(request.timeout_ms / 1000)));
    }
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

void run(Transfer& transfer) {   // on a worker
    transfer.curl = transfer.cancelled ? nullptr : curl_easy_init();
    if (transfer.curl) {
        transfer.answer.outcome = outcome_of(ask(transfer));
        transfer.answer.status = status_of(transfer.curl);
        curl_easy_cleanup(transfer.curl);
    }
    if (transfer.file && std::fclose(transfer.file) != 0) transfer.answer.outcome = Answer::failed;
    transfer.finished = true;
}

}

void begin(const std::shared_ptr<Transfer>& transfer) {
    run_job(&program, [transfer] { run(*transfer); }, [] {});
}
