// Who fights, in which costumes, where, and what each fighter's super does; and how far the player has come with each.
// The pictures' measures come from assets/images/fighters/roster.json, which is read once; without it there is nobody.
// A released game leaves out the costumes and arenas that assets/unreleased.json lists.
#pragma once
#include "base/geometry.h"
#include <map>
#include <string>
#include <string_view>
#include <vector>

struct FighterSkin {                                    // of a fighter, or of a costume
    std::string fighter{};                              // who wears it
    std::map<std::string, int, std::less<>> frames{};   // pose -> cells of its sheet, which lie side by side
    int impact = 0;                                     // the cell of "attack" on which the blow lands
};
struct FighterSuper {
    std::string_view fighter, kind, name, to_caster, to_victim;   // kind: as "vsfx" names it
    int ms;
    bool on_self;
};
// tier: 0 to 4; title: "Anvil Legend", empty for 0
struct Mastery {
    int tier = 0, wins = 0;
    std::string title{};
};

class Fighters {
public:
    static constexpr float FPS = 14;   // of every sheet

    static const std::vector<std::string>& roster();   // sorted
    static const std::vector<std::string>& arenas();   // in the data's order, without "training"
    static bool knows_arena(std::string_view key);     // "training" too
    static const FighterSkin* skin(std::string_view key);
    static Vec2 cell();   // of all sheets, in pixels
    static const FighterSuper& super_of(std::string_view fighter);
    static const FighterSuper* super_by_kind(std::string_view kind);
    // Name and voice belong to a skin, since some costumes are other people
    static std::string name(std::string_view key);
    static std::string voice(std::string_view key);
    static std::vector<std::string> costumes(std::string_view fighter);   // sorted
    // note: a sentence about it
    static std::string costume_name(std::string_view key);
    static std::string costume_note(std::string_view key);
    static std::string arena_name(std::string_view key);   // "Mirror Hall"
    static float impact_seconds(std::string_view key);     // from the start of an attack
    // Their files
    static std::string sheet(std::string_view key, std::string_view pose);
    static std::string face(std::string_view fighter);
    static std::string arena(std::string_view key);

    static Mastery mastery(std::string_view fighter, int wins);
    static Mastery mastery_of_tier(std::string_view fighter, int tier);   // with the wins that the tier takes
    static Mastery own_mastery(std::string_view fighter);
    static Mastery own_best_mastery();
};
