// What the pages about people say of one of them.
#pragma once
#include "platform/controls/control.h"
#include "ui/people/friend_rows.h"

class Shell;

// Of anybody; offline when nobody tells. `told`: the room of this server in which it has just found the player
FriendRows::Row whereabouts(const MainScreen&, const std::string& nick, const std::string& told = {});
// Asks our server who is in which of its rooms: now, and every 30 seconds while that page shows
void ask_who_is_where(Control& page, const Shell&);
void add_way(Control& to, MainScreen&, const FriendRows::Row&);   // JOIN or WATCH, where there is somewhere to go
std::string record_against(const std::string& nick);              // "You 4–3 · RIVAL"; empty: you never met
std::string short_ago(int64_t unix_seconds);                      // "5m ago"; empty for no time
