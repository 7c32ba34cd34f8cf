#include "ui/solo/map_summary.h"
#include <span>

namespace {

// an entry in a list of weights, and the letter that it shows as
struct Part {
    size_t at;
    char letter;
};
constexpr Part PIECES[] = {{5, 'T'}, {3, 'L'}, {0, 'J'}, {1, 'S'}, {4, 'Z'}, {6, 'I'}, {2, 'O'}};
constexpr Part SPECIALS[] = {{0, 'A'}, {1, 'C'}, {2, 'N'}, {3, 'R'}, {4, 'S'}, {5, 'B'}, {6, 'G'}, {7, 'Q'}, {8, 'O'}};

std::string lines(int count) { return count == 1 ? tr("%d line", count) : tr("%d lines", count); }
std::string levels(int count) { return count == 1 ? tr("%d level", count) : tr("%d levels", count); }

std::string mix(const char* title, const List& weights, std::span<const Part> parts) {
    if (weights.size() != parts.size()) return {};
    int sum = 0;
    for (const Value& weight : weights) sum += std::max(0, weight.integer());
    std::string shares;
    for (const Part& part : parts)
        if (const int weight = weights[part.at].integer(); weight > 0)
            shares += fmt(shares.empty() ? "%s %d%%" : ", %s %d%%", std::string(1, part.letter), 100.0 * weight / sum);
    return shares.empty() ? "" : fmt("\n\n[b]%s[/b]\n", tr(title)) + shares;
}

}

Markup map_summary(const Map& map) {   // only numbers and letters come from the map: nothing to escape
    const List& sudden = map["sd"].list();
    const auto sudden_death = [&sudden](size_t at, int otherwise) {
        return at < sudden.size() ? sudden[at].integer(otherwise) : otherwise;
    };
    std::string text = tr("[b]Sudden death[/b]\nGarbage starts after %d s,\nthen +%s every %d s.", sudden_death(0, 180),
        lines(sudden_death(1, 1)), sudden_death(2, 30));

    if (const List& rules = map["rules"].list(); rules.size() >= 7) {
        const int rise = rules[2].integer();
        text += tr("\n\n[b]Rules[/b]\n") + tr("Speed: +%s every %s", levels(rise), lines(rules[1].integer()));
        if (rise >= 10) text += tr("  [color=#ff9c1e]⚡ ramps up fast[/color]");
        text += "\n" + tr("Special every %s", lines(rules[3].integer())) + "\n"
              + tr("Inventory size: %d", rules[5].integer());
    }
    return {text + mix("Piece mix", map["block"].list(), PIECES) + mix("Special mix", map["special"].list(), SPECIALS)};
}
