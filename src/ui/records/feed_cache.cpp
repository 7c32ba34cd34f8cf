#include "ui/records/feed_cache.h"
#include "platform/system/files.h"

static constexpr const char* FEED_CACHE = "feed_cache.json";

Value cached_feed(std::string_view name) { return load_json(FEED_CACHE)[name]; }
void cache_feed(std::string_view name, const Value& told) {
    Map all = load_json(FEED_CACHE).map();
    if (all[name] == told) return;
    all.set(name, told);
    save_json(FEED_CACHE, all);
}
