#include "game/fighters.h"
#include "base/format.h"
#include "base/value.h"
#include "platform/system/files.h"
#include <algorithm>

namespace {

constexpr FighterSuper SUPERS[] = {
    {"jolt", "overclock", "OVERCLOCK", "Your opponent's gravity TRIPLES for 8 seconds.", "Your gravity TRIPLES for 8 seconds.", 8000, false},
    {"anvil", "deadweight", "DEADWEIGHT", "Your opponent loses hard drop and soft drop for 10 seconds.", "You lose hard drop and soft drop for 10 seconds.", 10000, false},
    {"vex", "mirror", "MIRROR", "Your opponent's left and right are swapped for 10 seconds.", "Your left and right are swapped for 10 seconds.", 10000, false},
    {"kite", "crosswind", "CROSSWIND", "Your opponent's falling piece is shoved sideways for 8 seconds.", "Your falling piece is shoved sideways for 8 seconds.", 8000, false},
    {"bulwark", "riposte", "RIPOSTE", "Garbage sent to YOU goes straight back for 10 seconds.", "Garbage you send comes straight back for 10 seconds.", 10000, true},
    {"havoc", "clothesline", "CLOTHESLINE", "Your opponent cannot rotate their piece for 10 seconds.", "You cannot rotate your piece for 10 seconds.", 10000, false},
    {"lynx", "pounce", "POUNCE", "Your opponent's next-piece preview lies for 10 seconds.", "Your next-piece preview lies for 10 seconds.", 10000, false},
    {"dread", "brimstone", "BRIMSTONE", "Your opponent's clears send nothing and fill no meter for 10 seconds.", "Your clears send nothing and fill no meter for 10 seconds.", 10000, false},
};
constexpr std::pair<std::string_view, std::string_view> SOMEBODY_ELSE[] = {{"havoc_leo", "LEO"}, {"bulwark_overseer", "OVERSEER"}};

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
        for (const auto& [key, record] : data["costumes"].map()) _add(key, record["base"].text(), record.map());
        for (const Value& arena : data["arenas"].list()) arenas.push_back(arena.text());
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
std::string_view other_name(std::string_view key) {
    for (const auto& [skin, name] : SOMEBODY_ELSE)
        if (skin == key) return name;
    return {};
}

}

const std::vector<std::string>& Fighters::roster() { return data().fighters; }
const std::vector<std::string>& Fighters::arenas() { return data().arenas; }
bool Fighters::knows_arena(std::string_view key) { return key == "training" || std::find(arenas().begin(), arenas().end(), key) != arenas().end(); }
Vec2 Fighters::cell() { return data().cell; }
const FighterSkin* Fighters::skin(std::string_view key) {
    const auto found = data().skins.find(key);
    return found == data().skins.end() ? nullptr : &found->second;
}

const FighterSuper& Fighters::super_of(std::string_view fighter) {
    const auto found = std::find_if(std::begin(SUPERS), std::end(SUPERS), [fighter](auto& super) { return super.fighter == fighter; });
    return found == std::end(SUPERS) ? SUPERS[0] : *found;
}
const FighterSuper* Fighters::super_by_kind(std::string_view kind) {
    const auto found = std::find_if(std::begin(SUPERS), std::end(SUPERS), [kind](auto& super) { return super.kind == kind; });
    return found == std::end(SUPERS) ? nullptr : found;
}

std::string Fighters::name(std::string_view key) {
    if (const std::string_view other = other_name(key); !other.empty()) return std::string(other);
    const FighterSkin* const known = skin(key);
    return upper(known ? known->fighter : std::string(key));
}
std::string Fighters::voice(std::string_view key) {
    const FighterSkin* const known = skin(key);
    return !known ? std::string() : other_name(key).empty() ? known->fighter : std::string(key);
}
float Fighters::impact_seconds(std::string_view key) {
    const FighterSkin* const known = skin(key);
    return known ? float(known->impact) / FPS : 0;
}

std::string Fighters::sheet(std::string_view key, std::string_view pose) { return fmt("assets/images/fighters/%s_%s.png", std::string(key), std::string(pose)); }
std::string Fighters::face(std::string_view fighter) { return sheet(fighter, "face"); }
std::string Fighters::arena(std::string_view key) { return fmt("assets/images/fighters/arena_%s.png", std::string(key)); }
