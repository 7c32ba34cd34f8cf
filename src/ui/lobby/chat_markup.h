// Turns raw chat text into markup: control codes become colours and styles, emoji codes become emoji. A text can't bring
// tags of its own, and the only links are those made here: web addresses, rooms of this server, "/difficulty hard".
#pragma once
#include "base/format.h"
#include "base/geometry.h"

constexpr std::string_view CHAT_COLOR = "#dcdcec";
Markup tnet_markup(std::string_view raw, std::string_view default_color = CHAT_COLOR);

struct ChatContext {          // of the room; makes links of rooms' names and marks the player's own
    std::string own_nick{};   // raw, like all nicks here
    std::vector<std::string> nicks{};
    std::vector<std::string> rooms{};   // as the server spells them
    std::string current_room{};
    static ChatContext now();
};
// The same with a small markdown (**bold**, *slanted*, ~~struck~~, `code`), links, and, in lines of players, "@name".
Markup md_fmt(
    std::string_view raw, const ChatContext&, std::string_view default_color = CHAT_COLOR, bool mentions = false);
// For a server's texts: makes links only, since servers draw lines with stars and strokes
Markup with_links(std::string_view raw, const ChatContext&);
bool mentions_me(std::string_view raw);

// People; nicks are raw
std::string_view nick_color(std::string_view nick);   // "#ff6ec7"; always the same for a nick within a theme
int nick_hash(std::string_view nick);                 // chooses the face that is drawn for a nick
Markup name_markup(std::string_view nick, std::string_view style, std::string_view base_hex, int font_px = 14);
Markup chat_badges(int slot);   // emblem and rank, to stand behind a name
