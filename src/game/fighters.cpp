#include "game/fighters.h"
#include "base/format.h"
#include "base/value.h"
#include "core/this_player.h"
#include "platform/system/files.h"
#include <algorithm>

namespace {

constexpr FighterSuper SUPERS[] = {
    {"jolt", "overclock", "OVERCLOCK", "Your opponent's gravity TRIPLES for 8 seconds.",
        "Your gravity TRIPLES for 8 seconds.", 8000, false},
    {"anvil", "deadweight", "DEADWEIGHT", "Your opponent loses hard drop and soft drop for 10 seconds.",
        "You lose hard drop and soft drop for 10 seconds.", 10000, false},
    {"vex", "mirror", "MIRROR", "Your opponent's left and right are swapped for 10 seconds.",
        "Your left and right are swapped for 10 seconds.", 10000, false},
    {"kite", "crosswind", "CROSSWIND", "Your opponent's falling piece is shoved sideways for 8 seconds.",
        "Your falling piece is shoved sideways for 8 seconds.", 8000, false},
    {"bulwark", "riposte", "RIPOSTE", "Garbage sent to YOU goes straight back for 10 seconds.",
        "Garbage you send comes straight back for 10 seconds.", 10000, true},
    {"havoc", "clothesline", "CLOTHESLINE", "Your opponent cannot rotate their piece for 10 seconds.",
        "You cannot rotate your piece for 10 seconds.", 10000, false},
    {"lynx", "pounce", "POUNCE", "Your opponent's next-piece preview lies for 10 seconds.",
        "Your next-piece preview lies for 10 seconds.", 10000, false},
    {"dread", "brimstone", "BRIMSTONE", "Your opponent's clears send nothing and fill no meter for 10 seconds.",
        "Your clears send nothing and fill no meter for 10 seconds.", 10000, false},
};
struct Costume {
    std::string_view key, name, note;
    // The costume is another person, with a name and a voice of his own
    bool somebody_else = false;
};
constexpr Costume COSTUMES[] = {
    {"anvil_aerobics", "AEROBICS", "Anvil in a headband and leg warmers, ready for the morning class."},
    {"anvil_frankenstein", "FRANKENSTEIN", "Anvil, stitched together on a stormy night."},
    {"anvil_lumberjack", "LUMBERJACK", "Anvil in a checked shirt, fresh from the forest."},
    {"bulwark_frost", "FROST", "Bulwark, built of ice instead of stone."},
    {"bulwark_haunted", "HAUNTED", "Bulwark, with somebody at home in the old walls."},
    {"bulwark_overseer", "OVERSEER", "The boss of the raids steps into the ring in Bulwark's place.", true},
    {"dread_blacktie", "BLACK TIE", "Dread, dressed for the opera."},
    {"dread_krampus", "KRAMPUS", "Dread, with a list of who was naughty."},
    {"dread_mummy", "MUMMY", "Dread, wrapped up for three thousand years."},
    {"havoc_elf", "ELF", "Havoc, on loan from the toy workshop."},
    {"havoc_leo", "LEO", "The lion of the star trials fights in Havoc's place.", true},
    {"havoc_wolfman", "WOLFMAN", "Havoc, when the moon is full."},
    {"jolt_onesie", "DINO ONESIE", "Jolt in the warmest pyjamas of the Jurassic."},
    {"jolt_scientist", "MAD SCIENTIST", "Jolt in a white coat, his hair as it always was."},
    {"jolt_snowsuit", "SNOWSUIT", "Jolt, packed for a day on the sledge."},
    {"kite_skeleton", "SKELETON", "Kite, down to the bones."},
    {"kite_snowboarder", "SNOWBOARDER", "Kite in goggles, straight from the half-pipe."},
    {"kite_street", "STREET", "Kite in a hooded jacket, as the neighbours know her."},
    {"lynx_beach", "BEACH", "Lynx in a shirt full of flowers, sand still between the claws."},
    {"lynx_sweater", "SWEATER", "Lynx in what grandmother has knitted."},
    {"lynx_witch", "WITCH", "Lynx with a pointed hat, and no broom needed."},
    {"vex_icequeen", "ICE QUEEN", "Vex, cold as her mirror."},
    {"vex_masquerade", "MASQUERADE", "Vex behind a mask, for the ball at midnight."},
    {"vex_vampire", "VAMPIRE", "Vex, who doesn't show in her own mirror."},
};
const Costume* costume(std::string_view key) {
    const auto found =
        std::find_if(std::begin(COSTUMES), std::end(COSTUMES), [key](auto& one) { return one.key == key; });
    return found == std::end(COSTUMES) ? nullptr : found;
}

constexpr struct {
    int wins;
    std::string_view title;
} MASTERY[] = {{10, "Apprentice"}, {25, "Adept"}, {50, "Main"}, {100, "Legend"}};

std::string readable(std::string_view key) {
    std::string words = title_case(key);
    std::replace(words.begin(), words.end(), '_', ' ');
    return words;
}
bool contains(const List& list, const std::string& key) {
    return std::any_of(list.begin(), list.end(), [&key](const Value& one) { return one.text() == key; });
}

struct Roster {
    std::vector<std::string> fighters, arenas;
    std::map<std::string, FighterSkin, std::less<>> skins;
    Vec2 cell{224, 195};

    Roster() {
        const Value data = load_json("assets/images/fighters/roster.json");
        cell = {float(data["cell_w"].real(cell.x)), float(data["cell_h"].real(cell.y))};
        for (const auto& [key, record] : data["fighters"].map()) {
            fighters.push_back(key);
            _add(key, key, record.map());
        }
        std::sort(fighters.begin(), fighters.end());
        const Value later =
            load_json("assets/build_info.json")["release"].flag() ? load_json("assets/unreleased.json") : Value();
        for (const auto& [key, record] : data["costumes"].map())
            if (!contains(later["costumes"].list(), key)) _add(key, record["base"].text(), record.map());
        for (const Value& arena : data["arenas"].list())
            if (!contains(later["arenas"].list(), arena.text())) arenas.push_back(arena.text());
    }

private:
    void _add(const std::string& key, const std::string& fighter, const Map& record) {
        FighterSkin& skin = skins[key];
        skin.fighter = fighter;
        skin.impact = record["impact"].integer();
        for (const auto& [pose, cells] : record)
            if (cells.is_number() && pose != "impact") skin.frames[pose] = std::max(1, cells.integer());
    }
};
const Roster& data() {
    static const Roster roster;
    return roster;
}
bool is_somebody_else(std::string_view key) {
    const Costume* const worn = costume(key);
    return worn && worn->somebody_else && Fighters::skin(key);
}

}

const std::vector<std::string>& Fighters::roster() { return data().fighters; }
const std::vector<std::string>& Fighters::arenas() { return data().arenas; }
bool Fighters::knows_arena(std::string_view key) {
    return key == "training" || std::find(arenas().begin(), arenas().end(), key) != arenas().end();
}
Vec2 Fighters::cell() { return data().cell; }
const FighterSkin* Fighters::skin(std::string_view key) {
    const auto found = data().skins.find(key);
    return found == data().skins.end() ? nullptr : &found->second;
}

const FighterSuper& Fighters::super_of(std::string_view fighter) {
    const auto found =
        std::find_if(std::begin(SUPERS), std::end(SUPERS), [fighter](auto& super) { return super.fighter == fighter; });
    return found == std::end(SUPERS) ? SUPERS[0] : *found;
}
const FighterSuper* Fighters::super_by_kind(std::string_view kind) {
    const auto found =
        std::find_if(std::begin(SUPERS), std::end(SUPERS), [kind](auto& super) { return super.kind == kind; });
    return found == std::end(SUPERS) ? nullptr : found;
}

std::string Fighters::name(std::string_view key) {
    if (is_somebody_else(key)) return costume_name(key);
    const FighterSkin* const known = skin(key);
    return upper(known ? known->fighter : std::string(key));
}
std::string Fighters::voice(std::string_view key) {
    const FighterSkin* const known = skin(key);
    return !known ? std::string() : is_somebody_else(key) ? std::string(key) : known->fighter;
}
std::vector<std::string> Fighters::costumes(std::string_view fighter) {
    std::vector<std::string> found;
    for (const auto& [key, skin] : data().skins)
        if (skin.fighter == fighter && key != fighter) found.push_back(key);
    return found;
}
std::string Fighters::costume_name(std::string_view key) {
    const Costume* const known = costume(key);
    return known ? std::string(known->name) : upper(std::string(key));
}
std::string Fighters::costume_note(std::string_view key) {
    const Costume* const known = costume(key);
    return known ? std::string(known->note) : "";
}
std::string Fighters::arena_name(std::string_view key) { return key == "training" ? "Training Room" : readable(key); }

float Fighters::impact_seconds(std::string_view key) {
    const FighterSkin* const known = skin(key);
    return known ? float(known->impact) / FPS : 0;
}

std::string Fighters::sheet(std::string_view key, std::string_view pose) {
    return fmt("assets/images/fighters/%s_%s.png", std::string(key), std::string(pose));
}
std::string Fighters::face(std::string_view fighter) { return sheet(fighter, "face"); }
std::string Fighters::arena(std::string_view key) {
    return fmt("assets/images/fighters/arena_%s.png", std::string(key));
}

// ---- Mastery

Mastery Fighters::mastery(std::string_view fighter, int wins) {
    const int tier =
        int(std::count_if(std::begin(MASTERY), std::end(MASTERY), [wins](auto& one) { return wins >= one.wins; }));
    return {
        tier, wins, tier > 0 && !fighter.empty() ? readable(fighter) + " " + std::string(MASTERY[tier - 1].title) : ""};
}
Mastery Fighters::mastery_of_tier(std::string_view fighter, int tier) {
    return mastery(fighter, tier > 0 ? MASTERY[std::min(size_t(tier), std::size(MASTERY)) - 1].wins : 0);
}
Mastery Fighters::own_mastery(std::string_view fighter) {
    const std::string key = lower(std::string(fighter));
    return mastery(key, this_player().fighter_record[key]["wins"].integer());
}
Mastery Fighters::own_best_mastery() {
    Mastery best;
    for (const auto& [fighter, record] : this_player().fighter_record)
        if (const Mastery one = own_mastery(fighter); one.tier > 0 && one.wins > best.wins) best = one;
    return best;
}
