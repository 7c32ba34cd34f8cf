// How a room is played, told from its name and description: rules, specials, tips, and the keys that matter there.
#pragma once
#include <array>
#include <string>
#include <vector>

struct HelpSection {
    enum Style { text, list, tips, specials, supers } style = text;
    std::string heading{};
    // A row is a text or a point; a special's name, effect and use; or a fighter, his super and its effect
    std::vector<std::array<std::string, 3>> rows{};
    bool operator==(const HelpSection&) const = default;
};
struct ModeHelp {
    std::vector<HelpSection> sections{};   // none: the room is for talking only
    std::vector<std::string> keys{};       // names of actions
    bool operator==(const ModeHelp&) const = default;

    // what the server has said of the player's room
    struct Now {
        bool versus = false, ball = false, raid = false;
    };
    static ModeHelp of(const std::string& room, const std::string& description, Now);
};
