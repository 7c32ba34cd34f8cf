// The rules that all players of a room share, as one value. As made here, they are those of a game without a server.
#pragma once
#include "base/value.h"
#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <numeric>
#include <vector>

struct RoomRules {
    bool classic = true;   // clears of two rows and more send rows to all
    int start_level = 1, lines_per_level = 2, level_inc = 1;
    int lines_per_special = 1, specials_added = 1;
    int inventory_cap = 18;
    int piece_delay_ms = 0;
    uint32_t same_pieces = 0;   // shared seed of the pieces; 0: none
    bool average_levels = false;
    bool srs = false;   // pieces turn as in SRS, not in the classic way
    int mins_before_add = 0, secs_between_add = 0;
    std::vector<int> start_heights{};                           // by seat - 1
    std::array<int, 8> piece_weights{0, 1, 1, 1, 1, 1, 1, 1};   // by type
    // Entry i weighs special i + 5
    std::vector<int> special_weights{0, 19, 12, 3, 13, 3, 12, 6, 11, 10, 3, 8, 5, 20, 20, 20, 20};

    // As the server tells them. Whatever it sends is brought into bounds here; the rest of the game trusts it.
    void read(const Map& room);

    int draw_special(const std::function<int(int low, int high)>& draw) const {
        if (special_weights.empty()) return 6;
        const int total = std::accumulate(special_weights.begin() + 1, special_weights.end(), 0);
        const int drawn = draw(1, std::max(1, total));
        int sum = 0;
        for (size_t i = 1; i < special_weights.size(); ++i)
            if ((sum += special_weights[i]) >= drawn) return int(i) + 5;
        return 6;
    }

private:
    void _read_pieces(std::string_view piece_set);
    void _read_specials(std::string_view special_set);
    void _read_native_percent();
};
