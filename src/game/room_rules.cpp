#include "game/room_rules.h"
#include "net/net.h"
#include <algorithm>
#include <numeric>

namespace {
constexpr int MOST_WEIGHT = 1'000'000;   // sums of weights stay far from overflow
constexpr int MOST_SPECIALS = 264;       // more the field can't hold

bool is_on(const Value& value) { return value.text() == "on" || value.text() == "1"; }
int at_least(int low, int value) { return std::max(low, value); }
}

void RoomRules::read(const Map& cfg) {
    classic = cfg["classic"].is_null() || is_on(cfg["classic"]);
    start_level = cfg["start_level"].integer(1);
    lines_per_level = at_least(1, cfg["lines_per_level"].integer(2));
    level_inc = cfg["level_inc"].integer(1);
    lines_per_special = at_least(0, cfg["lines_per_special"].integer(1));
    specials_added = std::min(cfg["specials_added"].integer(1), MOST_SPECIALS);
    inventory_cap = std::clamp(cfg["inventory_cap"].integer(18), 1, 18);

    if (const auto delay = whole_number(Net->option_value("delay")))
        piece_delay_ms = int(std::clamp<int64_t>(*delay, 0, INT32_MAX));
    else if (cfg.has("piece_delay")) piece_delay_ms = cfg["piece_delay"].integer();
    else piece_delay_ms = Net->mode == Protocol::MODE_TETRINET ? 1000 : 0;

    same_pieces = uint32_t(cfg["same_pieces"].integer64());
    average_levels = is_on(cfg["average_levels"]);
    mins_before_add = at_least(0, cfg["mins_before_add"].integer());
    secs_between_add = at_least(0, cfg["secs_between_add"].integer());
    start_heights.clear();
    for (const Value& height : cfg["heights"].list()) start_heights.push_back(height.integer());

    _read_pieces(cfg["piece_set"].text());
    _read_specials(cfg["special_set"].text());
    if (Net->mode == Protocol::MODE_ZELVARIN) _read_native_percent();
}

void RoomRules::_read_pieces(std::string_view piece_set) {
    constexpr int TYPES[] = {6, 7, 3, 2, 4, 5, 1};   // of the digits 1 to 7
    std::array<int, 8> weights{};
    for (const char digit : piece_set)
        if (digit >= '1' && digit <= '7') ++weights[size_t(TYPES[digit - '1'])];
    const bool any = std::any_of(weights.begin(), weights.end(), [](int w) { return w > 0; });
    piece_weights = any ? weights : std::array<int, 8>{0, 1, 1, 1, 1, 1, 1, 1};
}

void RoomRules::_read_specials(std::string_view special_set) {
    const bool native = Net->mode == Protocol::MODE_ZELVARIN;
    if (special_set.empty()) {
        if (native) special_weights = {0, 19, 12, 3, 13, 3, 12, 6, 11, 10, 3, 8, 5};
        else special_weights = {0, 14, 14, 3, 14, 14, 14, 14, 14, 14, 0, 0, 0};
        return;
    }
    std::vector<int> weights(13, 0);
    bool any = false;
    for (const char c : special_set) {
        const char digit = c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c;
        const int entry = digit >= '1' && digit <= '9' ? digit - '0'
                        : digit >= 'a' && digit <= 'c' ? digit - 'a' + 10
                                                       : 0;
        if (!entry) continue;
        ++weights[size_t(entry)];
        any = true;
    }
    if (!native) weights[10] = weights[11] = weights[12] = 0;   // classic servers don't know these specials
    if (any) special_weights = std::move(weights);
}

void RoomRules::_read_native_percent() {
    constexpr int TYPES[] = {3, 4, 7, 2, 5, 1, 6};   // in the order of the message
    const auto weight = [](int percent) { return std::clamp(percent, 0, MOST_WEIGHT); };
    if (const auto& percent = Net->native_piece_pct; percent.size() == 7) {
        std::array<int, 8> weights{};
        for (size_t i = 0; i < 7; ++i) weights[size_t(TYPES[i])] = weight(percent[i]);
        if (std::accumulate(weights.begin(), weights.end(), 0) > 0) piece_weights = weights;
    }
    if (const auto& percent = Net->native_special_pct; percent.size() >= 12) {
        special_weights = {0};
        for (size_t i = 0; i < std::min<size_t>(percent.size(), 16); ++i) special_weights.push_back(weight(percent[i]));
    }
}
