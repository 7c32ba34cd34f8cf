#include "ui/records/news_feed.h"

NewsFeed::NewsFeed(MainScreen& main) : _main(main) {}
