// Raw chat text as rich text: control codes become colours and styles, emoji codes emoji. Nothing in it can form a tag,
// and the only links are those that are made here: web addresses, rooms of this server, "/difficulty hard".
#pragma once
#include "base/format.h"
#include "base/geometry.h"

constexpr std::string_view CHAT_COLOR = "#dcdcec";
Markup tnet_to_bbcode(std::string_view raw, std::string_view default_color = CHAT_COLOR);

struct ChatContext {          // what the chat knows of the room
    std::string own_nick{};   // raw, as all nicks here
    std::vector<std::string> nicks{};
    std::vector<std::string> rooms{};   // as the server spells them
    std::string current_room{};
    static ChatContext now();
};
// The same with a small markdown (**bold**, *slanted*, ~~struck~~, `code`), links, and, in lines of players, "@name".
Markup md_fmt(
    std::string_view raw, const ChatContext&, std::string_view default_color = CHAT_COLOR, bool mentions = false);
// Web addresses and rooms alone: servers also draw with stars and strokes
Markup with_links(std::string_view raw, const ChatContext&);
bool mentions_me(std::string_view raw);

// Of people; nicks are raw
std::string own_nick();                               // as the server knows us: it may have renamed us
std::string_view nick_color(std::string_view nick);   // "#ff6ec7"; a person keeps it within a theme
int nick_hash(std::string_view nick);                 // chooses the drawn faces
Markup name_flair_bb(std::string_view nick, std::string_view style, std::string_view base_hex, int font_px = 14);
Markup chat_badges(int slot);   // behind a name
