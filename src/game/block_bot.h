// A CPU player: a board of its own, a pace, and a search over every placement of the present piece. It never
// steers: it picks a rotation and a column and drops the piece there.
// Game seats and steps CPU players. The touch assist and the demonstrations use the search alone, and two
// players on one device keep each human board in one without ever calling tick().
//
//   block_bot.cpp          pace, queue, hold, search, placing
//   block_bot_effects.cpp  evaluation, line clear, garbage, specials on this board
//   block_bot_boss.cpp     the boss, who plans three pieces ahead
#pragma once
#include "base/random.h"
#include "game/pieces.h"
#include "net/net.h"
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class BlockBot {
public:
    struct Tick { bool placed = false; int lines = 0; bool due = false; };
    struct Placement { int rot = 0, col = 0; };
    struct Candidate { int rot = 0, col = 0; Field board{}; double score = 0; };

    static constexpr int MUTATE_PIECES = 5;

    explicit BlockBot(int slot = 0, int difficulty = 3, int speed = 3);

    int slot;
    Field field{}, garbage{};
    bool alive = true;
    std::vector<int> inventory;                              // special codes, front first
    int lines = 0;
    double drop_interval = 0;                                // seconds a placement
    double fire_cd = 1.5;                                    // seconds until the next decision about specials
    bool specials_enabled = true, boss = false;
    int difficulty;                                          // 1 to 5
    Random rng;                                              // all draws of this player
    double mistake = 0;                                      // chance of a worse choice
    bool shield = false;
    double shield_t = 0;                                     // seconds left
    std::map<std::string, int64_t, std::less<>> vs_fx;       // trick on this player -> end on the clock

    Tick tick(double seconds, bool may_place = true);
    void apply_difficulty(int level);                        // of the search; `difficulty` stays
    void reset_queue();
    std::optional<Placement> choose_placement(int type);     // on the present field
    std::vector<Candidate> placements(const Field& board, int type) const;

    int height() const;
    int danger_height() const;                               // from the topmost row with at least four blocks
    int holes() const;
    bool in_trouble() const;

    void vs_fx_arm(const std::string& kind, int ms);
    bool vs_fx_on(std::string_view kind);
    void vs_fx_clear();

    int clear_lines();                                       // collects the specials of full rows; how many rows went
    void add_garbage(int rows, int mark = 1);                // or spends the shield
    void apply_special(int code, int mark = 1);              // to this board

private:
    std::vector<int> _types;                                 // the queue, the present piece first
    int _hold = 0;
    int _lines_for_special = 0, _mutate_left = 0, _oc_left = 0;
    int _fumble_pool = 3, _look_beam = 0;
    double _drop_t = 0, _drop_floor = 0, _blackout_t = 0;
};
