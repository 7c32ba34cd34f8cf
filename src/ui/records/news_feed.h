// What is new, as the maker's site tells: up to five items with pictures. What it told last is there from the start,
// and as long as nothing of it is newer than this release, the notes of this release come first.
#pragma once
#include "base/frame.h"
#include "core/feed_fetch.h"
#include "platform/drawing/picture.h"

class MainScreen;

struct News {
    // date: "Nov 18, 2026", or none; no url: there is nothing more to read
    std::string title{}, text{}, date{}, url{};
    std::string image{};    // where its picture lies, as the site writes it
    Picture picture{};      // none until it has come
    bool release = false;   // these are the notes of this release
    bool operator==(const News&) const = default;
};

class NewsFeed : public Owner {
public:
    static constexpr size_t NEWS_MAX = 5;
    static constexpr int NEWS_RETRY_S[] = {60, 180, 600, 1800}, NEWS_STALE_DAYS = 21;
    explicit NewsFeed(MainScreen&);
    const std::vector<News>& all() const { return _all; }

    static std::vector<News> read(const Value& rows, double now);   // the items to show at that time
    static double date_unix(std::string_view date);                 // midnight UTC; 0 when it is no date
    static std::string date_text(double unix_time);

private:
    void _ask(), _on_answer(), _load_pictures(), _load_picture(const News&);
    MainScreen& _main;
    FeedFetch _fetch;
    size_t _tries = 0;
    Wait _again;
    std::vector<News> _all;
};
