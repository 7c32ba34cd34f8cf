#include "game/solo_challenge.h"
#include "base/clock_text.h"
#include "base/encoding.h"
#include "base/format.h"
#include "base/number_text.h"
#include "core/maker.h"
#include "game/solo_modes.h"
#include <algorithm>

namespace {

constexpr int64_t MOST_SEED = INT32_MAX, MOST_SCORE = 999'999'999, MOST_MS = 3'600'000;
constexpr std::string_view DIGITS = "0123456789abcdefghijklmnopqrstuvwxyz";

const SoloMode* find(std::string_view id) {   // only one whose runs can be sent to a friend
    const SoloMode* const mode = find_solo_mode(id);
    return mode && !mode->code.empty() ? mode : nullptr;
}
// "s", "lines" or "pts"
std::string_view unit(std::string_view id) { return find(id) ? find(id)->unit : "pts"; }

std::string to_base36(int64_t number) {
    std::string text;
    for (; number > 0; number /= 36) text.insert(text.begin(), DIGITS[size_t(number % 36)]);
    return text.empty() ? "0" : text;
}
int from_base36(std::string_view text) {   // 0: no seed
    int64_t number = 0;
    for (const char c : lower(text)) {
        const size_t digit = DIGITS.find(c);
        if (digit == DIGITS.npos || number > MOST_SEED) return 0;
        number = number * 36 + int64_t(digit);
    }
    return number > MOST_SEED ? 0 : int(number);
}

}

bool SoloChallenge::lower_better(std::string_view mode) { return find(mode) && find(mode)->lower; }

std::string SoloChallenge::mode_of(std::string_view code) {
    for (const SoloMode& mode : SOLO_MODES)
        if (!code.empty() && mode.code == code) return std::string(mode.id);
    return {};
}

std::string SoloChallenge::link(
    std::string_view mode, int seed, int score, bool srs, std::string_view nick, std::string_view map) {
    std::string link = site_url("/c/");
    if (link.empty()) return {};   // nobody could open it
    const std::string name = trim(nick);
    link += fmt("?m=%s&s=%s&t=%d&r=%d", find(mode) ? find(mode)->code : "sp", to_base36(seed), score, srs ? 1 : 0);
    if (!name.empty()) link += "&n=" + to_url(name);
    if (mode == "map" && !map.empty()) link += "&map=" + to_url(map);
    return link;
}

std::optional<Challenge> SoloChallenge::parse(std::string_view code, std::string_view by, std::string_view map) {
    std::vector<std::string> fields = split(trim(code), '.');
    if (fields.size() == 3) fields.insert(fields.begin(), "sp");
    if (fields.size() != 4 || (fields[3] != "0" && fields[3] != "1")) return {};

    const std::string mode = mode_of(fields[0]);
    const int seed = from_base36(fields[1]);
    const int64_t score = whole_number(fields[2]).value_or(0);
    if (mode.empty() || seed <= 0 || score <= 0 || score > (lower_better(mode) ? MOST_MS : MOST_SCORE)) return {};

    const std::string map_name = mode == "map" ? utf8_first(trim(map), 40) : std::string();
    if (mode == "map" && map_name.empty()) return {};
    return Challenge{mode, seed, int(score), fields[3] == "1", utf8_first(trim(by), 30), map_name};
}

std::string SoloChallenge::clock(int64_t ms) {
    ms = std::max<int64_t>(0, ms);
    return fmt("%d:%02d.%d", ms / 60000, ms / 1000 % 60, ms / 100 % 10);
}

std::string SoloChallenge::score_text(std::string_view mode, int64_t score) {
    if (lower_better(mode)) return clock(score);
    if (unit(mode) == "s") return clock_text(double(score));
    if (unit(mode) == "lines") return tr(score == 1 ? "%s line" : "%s lines", with_commas(score));
    return tr("%s points", with_commas(score));
}

std::string SoloChallenge::claim(std::string_view mode, int64_t score, std::string_view map) {
    const std::string text = score_text(mode, score);
    if (mode == "map" && !map.empty()) return tr("cleared %s on the map %s", text, map);
    return tr(find(mode) ? find(mode)->claim : "scored %s in Marathon", text);
}

bool SoloChallenge::beats(std::string_view mode, int64_t mine, int64_t theirs) {
    return lower_better(mode) ? mine < theirs : mine > theirs;
}

std::string SoloChallenge::gap_text(std::string_view mode, int64_t mine, int64_t theirs) {
    const int64_t gap = std::abs(mine - theirs);
    if (lower_better(mode)) return fmt("%.1f s", double(gap) / 1000);
    if (unit(mode) == "s") return fmt("%d s", gap);
    return score_text(mode, gap);
}
