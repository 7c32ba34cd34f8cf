// News from the maker's site: up to five items with pictures. A file keeps the last ones for the next start. While no
// item is newer than this release, the notes of this release come first.
#pragma once
#include "base/frame.h"
#include "core/feed_fetch.h"
#include "platform/drawing/picture.h"

class MainScreen;

struct News {
    // date: "Nov 18, 2026", or empty. url: the page to read on; may be empty
    std::string title{}, text{}, date{}, url{};
    std::string image{};    // address of the picture, as the site writes it
    Picture picture{};      // empty until it is loaded
    bool release = false;   // these are the notes of this release
    bool operator==(const News&) const = default;
};

class NewsFeed : public Owner {
public:
    static constexpr size_t NEWS_MAX = 5;
    static constexpr int NEWS_RETRY_S[] = {60, 180, 600, 1800}, NEWS_STALE_DAYS = 21;
    explicit NewsFeed(MainScreen&);
    const std::vector<News>& all() const { return _all; }

    static std::vector<News> read(const Value& rows, double now);   // the items to show, with `now` in Unix seconds
    static double date_unix(std::string_view date);                 // midnight UTC; 0 when it is no date
    static std::string date_text(double unix_time);

private:
    void _ask(), _on_answer();
    void _load_pictures(size_t from = 0);   // one after the other: each may take some hundred megabytes for a moment
    MainScreen& _main;
    FeedFetch _fetch;
    size_t _tries = 0;
    Wait _again, _loading;
    std::vector<News> _all;
};
