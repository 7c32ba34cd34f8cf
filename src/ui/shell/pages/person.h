// What the pages about people say of one of them.
#pragma once
#include "platform/controls/control.h"
#include "ui/people/friend_rows.h"

FriendRows::Row whereabouts(const MainScreen&, const std::string& nick);   // of anybody; offline when nobody tells
void add_way(Control& to, MainScreen&, const FriendRows::Row&);   // JOIN or WATCH, where there is somewhere to go
std::string record_against(const std::string& nick);              // "You 4–3 · RIVAL"; empty: you never met
std::string short_ago(int64_t unix_seconds);                      // "5m ago"; empty for no time
