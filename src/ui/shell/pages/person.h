// What several pages say about a person: where they are, the way there, and who beat whom.
#pragma once
#include "platform/controls/control.h"
#include "ui/people/friend_rows.h"

class Shell;

// The server and room in which somebody is; offline if nobody knows. `told`: the room that our server has just named
FriendRows::Row whereabouts(const MainScreen&, const std::string& nick, const std::string& told = {});
// Asks our server who is in which of its rooms: now, and every 30 seconds while that page shows
void ask_who_is_where(Control& page, const Shell&);
void add_way(Control& to, MainScreen&, const FriendRows::Row&);   // JOIN or WATCH, where there is somewhere to go
std::string record_against(const std::string& nick);              // "You 4–3 · RIVAL"; empty: you never met
std::string short_ago(int64_t unix_seconds);                      // "5m ago"; empty for no time
