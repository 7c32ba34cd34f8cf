// Turns raw chat text into markup: control codes become colours and styles, emoji codes become emoji. Tags in the text
// are escaped. Only these become links: web addresses, rooms of this server, "/difficulty hard".
#pragma once
#include "base/format.h"
#include "base/geometry.h"

constexpr std::string_view CHAT_COLOR = "#dcdcec";
Markup tnet_markup(std::string_view raw, std::string_view default_color = CHAT_COLOR);

// The room's players and other rooms, to make links of rooms' names and to mark the player's own name
struct ChatContext {
    std::string own_nick{};   // raw, like all nicks here
    std::vector<std::string> nicks{};
    std::vector<std::string> rooms{};   // in the server's spelling
    std::string current_room{};
    static ChatContext now();
};
// The same with links and simple markdown: **bold**, *slanted*, ~~struck~~, `code`. mentions: also marks "@name", for
// lines of players.
Markup md_fmt(
    std::string_view raw, const ChatContext&, std::string_view default_color = CHAT_COLOR, bool mentions = false);
// For a server's texts: adds links, but no markdown, since servers draw lines with stars and dashes
Markup with_links(std::string_view raw, const ChatContext&);
bool mentions_me(std::string_view raw);

// Names; nicks are raw
std::string_view nick_color(std::string_view nick);   // "#ff6ec7"; always the same for a nick within a theme
int nick_hash(std::string_view nick);                 // chooses the pattern that is drawn for a nick
Markup name_markup(std::string_view nick, std::string_view style, std::string_view base_hex, int font_px = 14);
Markup chat_badges(int slot);   // emblem and rank, to add after a name
