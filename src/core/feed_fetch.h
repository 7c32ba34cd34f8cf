// Fetches a JSON document from the maker's site, or from its mirror, which is asked first. An address that failed is
// tried last for five minutes, by all fetchers.
#pragma once
#include "base/signals.h"
#include "base/value.h"
#include "platform/system/http.h"

class FeedFetch : public Owner {
public:
    enum Start { started, busy, cannot_connect };

    double timeout = 15;   // seconds, for each address
    // Once for each request that started: the first good answer, or the last failure
    Signal<Answer> request_completed;
    Value document;   // what the answer holds, read already; null when the answer isn't good

    Start request(const std::string& site_url, const std::vector<std::string>& headers = {});
    bool is_busy() const { return _busy; }

    static std::vector<std::string> urls_for(const std::string& site_url);
    static bool is_down(const std::string& url, double now = -1);   // Unix seconds

private:
    void _try_next();
    void _on_answer(const Answer&);
    void _finish(const Answer&, const Value& read);

    bool _busy = false;
    std::vector<std::string> _left, _headers;   // addresses still to try, the present one first
    Wait _transfer;
};
