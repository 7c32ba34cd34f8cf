#include "core/feed_fetch.h"
#include "base/clock.h"
#include "base/jobs.h"
#include "core/maker.h"
#include <map>

namespace {

constexpr int DOWN_S = 300, MOST_BYTES = 512 << 10;

const std::map<std::string, std::string> MIRRORED = {
    // path on the site: file on the mirror
    {"/servers/counts.php", "counts.json"},
    {"/servers/api.php", "servers.json"},
    {"/news.json", "news.json"},
    {"/version.json", "version.json"},
    {"/updates/dev/version.json", "version-dev.json"},
};

std::map<std::string, double> down_until;   // Unix seconds, by address

Value read_document(std::string_view body) {   // an object or a list, or null
    const auto value = parse_json(body);
    return value && (value->is_map() || value->is_list()) ? *value : Value();
}

}

FeedFetch::Start FeedFetch::request(const std::string& site, const std::vector<std::string>& headers) {
    if (_busy) return busy;
    _left = urls_for(site);
    _headers = headers;
    if (_left.empty()) return cannot_connect;
    _busy = true;
    _try_next();
    return started;
}

void FeedFetch::_try_next() {
    _transfer = fetch(this,
        {.url = _left.front(), .headers = _headers, .timeout_ms = int(timeout * 1000), .most_bytes = MOST_BYTES},
        [this](const Answer& answer) { _on_answer(answer); });
}

void FeedFetch::_on_answer(const Answer& answer) {
    if (answer.outcome != Answer::answered || answer.status != 200) return _finish(answer, {});
    _transfer = run_job(
        this, [body = answer.body] { return read_document(body); },
        [this, answer](const Value& read) { _finish(answer, read); });
}

void FeedFetch::_finish(const Answer& answer, const Value& read) {
    document = read;
    if (!read.is_null()) down_until.erase(_left.front());
    else {
        down_until[_left.front()] = unix_time() + DOWN_S;
        _left.erase(_left.begin());
        if (!_left.empty()) return _try_next();
    }
    _busy = false;
    request_completed.emit(answer);   // may start the next request, or destroy this
}

std::vector<std::string> FeedFetch::urls_for(const std::string& site) {
    if (site.empty()) return {};
    const std::string home = maker_value("site"), mirror = maker_value("mirror");
    if (home.empty() || mirror.empty() || !site.starts_with(home)) return {site};
    const auto mirrored = MIRRORED.find(site.substr(home.size()));
    if (mirrored == MIRRORED.end()) return {site};
    const std::string copy = mirror + "/feed/" + mirrored->second;
    return is_down(copy) && !is_down(site) ? std::vector{site, copy} : std::vector{copy, site};
}

bool FeedFetch::is_down(const std::string& url, double now) {
    const auto mark = down_until.find(url);
    return mark != down_until.end() && mark->second > (now < 0 ? unix_time() : now);
}
