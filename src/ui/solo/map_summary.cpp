#include "ui/solo/map_summary.h"
#include <span>

namespace {

struct Part { size_t at; char letter; };           // of a list of weights
constexpr Part PIECES[] = {{5, 'T'}, {3, 'L'}, {0, 'J'}, {1, 'S'}, {4, 'Z'}, {6, 'I'}, {2, 'O'}};
constexpr Part SPECIALS[] = {{0, 'A'}, {1, 'C'}, {2, 'N'}, {3, 'R'}, {4, 'S'}, {5, 'B'}, {6, 'G'}, {7, 'Q'}, {8, 'O'}};

std::string counted(int count, const char* what) { return fmt(count == 1 ? "%d %s" : "%d %ss", count, what); }

std::string mix(const char* title, const List& weights, std::span<const Part> parts) {
    if (weights.size() != parts.size()) return {};
    int sum = 0;
    for (const Value& weight : weights) sum += std::max(0, weight.integer());
    std::string shares;
    for (const Part& part : parts)
        if (const int weight = weights[part.at].integer(); weight > 0) shares += fmt(shares.empty() ? "%s %d%%" : ", %s %d%%", std::string(1, part.letter), 100.0 * weight / sum);
    return shares.empty() ? "" : fmt("\n\n[b]%s[/b]\n", title) + shares;
}

}

Markup map_summary(const Map& map) {               // only numbers and letters come from the map: nothing to escape
    const List& sudden = map["sd"].list();
    const auto sudden_death = [&sudden](size_t at, int otherwise) { return at < sudden.size() ? sudden[at].integer(otherwise) : otherwise; };
    const std::string rows = counted(sudden_death(1, 1), "line");
    std::string text = fmt("[b]Sudden death[/b]\nGarbage starts after %d s,\nthen +%s every %d s.", sudden_death(0, 180), rows, sudden_death(2, 30));

    if (const List& rules = map["rules"].list(); rules.size() >= 7) {
        const int levels = rules[2].integer();
        text += "\n\n[b]Rules[/b]\n" + fmt("Speed: +%s every %s", counted(levels, "level"), counted(rules[1].integer(), "line"));
        if (levels >= 10) text += "  [color=#ff9c1e]⚡ ramps up fast[/color]";
        text += "\n" + fmt("Special every %s", counted(rules[3].integer(), "line")) + "\n" + fmt("Inventory size: %d", rules[5].integer());
    }
    return {text + mix("Piece mix", map["block"].list(), PIECES) + mix("Special mix", map["special"].list(), SPECIALS)};
}
