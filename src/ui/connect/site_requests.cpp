#include "ui/connect/site_requests.h"
#include "base/format.h"

std::string http_result_name(const Answer& answer) {
    switch (answer.outcome) {
        case Answer::answered: return answer.status == 200 ? "ok" : fmt("HTTP %d", answer.status);
        case Answer::no_connection: return "can't connect";
        case Answer::no_address: return "DNS failed";
        case Answer::broken: return "connection error";
        case Answer::no_tls: return "TLS handshake failed";
        case Answer::silent: return "no response";
        case Answer::timed_out: return "timed out";
        default: return "request failed";
    }
}

std::vector<std::string> site_headers() {
    return {
        "User-Agent: Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) Zelvarin/2.0 Safari/537.36",
        "Accept: application/json, text/html, */*"};
}
