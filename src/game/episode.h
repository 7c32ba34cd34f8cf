// Looks up the story campaign in its data, assets/data/campaign.json. The data never changes; only which episodes are
// open depends on the player's stars. A mission's record comes finished: scaled for the difficulty, with every default
// written into it. So rules, picture and texts read the same numbers, and none of them has a default of its own.
#pragma once
#include "base/geometry.h"
#include "base/value.h"

class Episode {
public:
    struct Difficulty {
        const char *name, *text;
    };
    static const Difficulty DIFFICULTIES[4];

    static int count();
    static const Map& episode(int index);   // the first or last one for an index beyond them
    static bool unlocked(int index);
    static const Map& find_mission(std::string_view id);   // the record as written in the data; empty for an unknown id
    static Map mission(int episode, int mission);          // finished for the player's difficulty
    static Map finished(const Map& mission, int difficulty);
    static std::string finale_mission_id();
    // The usual team of a mission, or of the episode for -1
    static std::vector<std::string> squad_of(int episode, int mission = -1);

    static std::vector<std::string> texts(const Value& list);   // a list of a record as plain texts

    static const Map& person(std::string_view id);   // a member of the squad or a villain; empty for anybody else
    static std::vector<std::string> everybody();     // the squad's seven members
    static bool in_squad(std::string_view id);
    static std::string name_of(std::string_view id);   // the id itself for a stranger
    static constexpr Color SIGNAL{1, 0.69f, 0.08f};    // amber, the campaign's own colour; strangers get it, too
    static Color accent_of(std::string_view id);
    // What a member's Quad does in a kind of mission, and what the member always does there; empty: nothing
    static std::string sig_text(std::string_view id, std::string_view kind);
    static std::string passive_text(std::string_view id, std::string_view kind);
    static std::string team_up_name(std::string_view one, std::string_view other);
    static std::string voice_of(std::string_view line);   // the file of a radio line, empty without one
};
