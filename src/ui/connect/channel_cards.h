// Names, kinds and pictures of rooms, the same on every screen. Words in a room's name and description decide: a room
// with "robot" in its name is shown as a room with a bot.
#pragma once
#include <string>
#include <string_view>

namespace ChannelCards {
std::string display_name(std::string_view name);   // "#fastpure" -> "Fast pure"
std::string own_room();   // name of the player's room; a room without a name is called after its host or server
std::string wire_name(std::string_view name);   // the name with one "#" before it; empty if the room has no name
std::string type_label(
    std::string_view name, std::string_view description = {});   // in English: translate it before showing
// Name of the room's picture, for CardPicture
std::string art_key(std::string_view name, std::string_view description = {});
}
