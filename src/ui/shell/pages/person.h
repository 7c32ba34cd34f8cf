// For several pages about a person: where he is, a button to join him, and who has beaten whom.
#pragma once
#include "platform/controls/control.h"
#include "ui/people/friend_rows.h"

class Shell;

// The server and room in which a person is; offline if this is unknown. `told`: the room that our server has just named
FriendRows::Row whereabouts(const MainScreen&, const std::string& nick, const std::string& told = {});
// Asks our server who is in which of its rooms: now, and every 30 seconds while the page is open
void ask_who_is_where(Control& page, const Shell&);
// Adds a button JOIN or WATCH, if the person is somewhere
void add_way(Control& to, MainScreen&, const FriendRows::Row&);
std::string record_against(const std::string& nick);   // "You 4–3 · RIVAL"; empty: you have never played each other
std::string short_ago(int64_t unix_seconds);           // "5m ago"; empty for 0
