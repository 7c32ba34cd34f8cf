// Join links: "zelvx://host:port/room?w=1", also "tnet://" and "tfast://". The desktop starts the game with the link
// as an argument.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct JoinLink {
    std::string host;
    int port = 0;
    std::string mode, room;   // the protocol's name; without #, may be empty
    bool watch = false;
    bool operator==(const JoinLink&) const = default;
};

namespace UrlScheme {
std::optional<JoinLink> parse(std::string_view link);
std::string find_in_args(const std::vector<std::string>& arguments);   // the first link, or empty
void register_desktop(const std::string& program);                     // in the background
std::string desktop_entry(std::string_view program);
std::string registry_file(std::string_view program);
}
