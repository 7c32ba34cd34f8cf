// Names, kinds and pictures of rooms, the same on every screen. They follow from words in a room's name and description,
// so "robot" makes a room with a bot.
#pragma once
#include <string>
#include <string_view>

namespace ChannelCards {
std::string display_name(std::string_view name);   // "#fastpure" -> "Fast pure"
std::string own_room();   // the player's; a room without a name is called after its host or server
std::string wire_name(std::string_view name);   // with one "#"; empty when there is none
std::string type_label(
    std::string_view name, std::string_view description = {});                   // English; look it up before showing
std::string art_key(std::string_view name, std::string_view description = {});   // of its picture: CardPicture
}
