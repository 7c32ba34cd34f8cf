// What rooms are called, what kind they are and which picture stands for them: the same on every screen. Rules are
// substring tests on name and description, so "robot" is a room with a bot.
#pragma once
#include <string>
#include <string_view>

namespace ChannelCards {
std::string display_name(std::string_view name);   // "#fastpure" -> "Fast pure"
std::string own_room();                         // the one we are in; whose game or which server, where it has no name
std::string wire_name(std::string_view name);   // with one "#"; empty when there is none
std::string type_label(std::string_view name, std::string_view description = {});
std::string art_key(std::string_view name, std::string_view description = {});   // of its picture: CardPicture
}
