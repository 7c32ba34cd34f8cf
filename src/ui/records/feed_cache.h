// What the maker's site told last, kept in the player's folder, so that a start without a network has something to
// show.
#pragma once
#include "base/value.h"

Value cached_feed(std::string_view name);   // "news", "busy"; null when there is none
void cache_feed(std::string_view name, const Value&);
