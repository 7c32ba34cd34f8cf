// The story campaign as data: assets/data/campaign.json, read once, and what is looked up in it. Nothing here changes;
// only which episodes are open follows from the player's stars.
// A mission's record comes finished: scaled for its difficulty, and with every default written into it. So rules,
// picture and texts read the same numbers, and none of them has a default of its own.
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
    static const Map& episode(int index);   // clamped
    static bool unlocked(int index);
    static const Map& find_mission(std::string_view id);   // as it is written; empty for an unknown one
    static Map mission(int episode, int mission);          // finished for the player's difficulty; clamped
    static Map finished(const Map& mission, int difficulty);
    static std::string finale_mission_id();
    // As it starts out; -1: the episode's
    static std::vector<std::string> squad_of(int episode, int mission = -1);

    static std::vector<std::string> texts(const Value& list);   // of a record

    static const Map& person(std::string_view id);   // a member of the squad or a villain; empty for anybody else
    static std::vector<std::string> everybody();     // of the squad
    static bool in_squad(std::string_view id);
    static std::string name_of(std::string_view id);   // the id itself for a stranger
    static constexpr Color SIGNAL{1, 0.69f, 0.08f};    // amber, the campaign's own; and that of strangers
    static Color accent_of(std::string_view id);
    // What a member's Quad does in a kind of mission, and what the member always does there; empty: nothing
    static std::string sig_text(std::string_view id, std::string_view kind),
        passive_text(std::string_view id, std::string_view kind);
    static std::string team_up_name(std::string_view one, std::string_view other);
    static std::string voice_of(std::string_view line);   // the file of a radio line, empty without one
};
