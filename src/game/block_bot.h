// A CPU player: a board of its own, a pace, and a search over every place for the present piece. It never steers:
// it picks a rotation and a column, and the piece drops straight down.
// Game seats and steps CPU players. The touch assist and the demonstrations use the search alone, and two players on
// one device keep each human board in one without ever calling tick().
//
//   block_bot.cpp          pace, queue, hold, placing, the tricks of the fighting mode
//   block_bot_search.cpp   how boards are valued, the choice, and the boss, who plans three pieces ahead
//   block_bot_effects.cpp  line clear, garbage and specials on this board
#pragma once
#include "base/random.h"
#include "game/block_stack.h"
#include "game/room_rules.h"
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class BlockBot {
public:
    // due: its time had come
    struct Tick {
        bool placed = false;
        int lines = 0;
        bool due = false;
    };
    struct Placement {
        int rot = 0, col = 0;
    };
    struct Candidate : Placement {
        double score = 0;
        BlockStack after{};
    };
    // mistake: chance of a worse choice; fumble_pool: among how many it is made; look_beam: how many choices are tried
    // together with the next piece
    struct Skill {
        double mistake = 0;
        int fumble_pool = 3, look_beam = 0;
    };

    static constexpr int MUTATE_PIECES = 5;

    // A seeded generator is for rounds that repeat. The rules are those of a running room: they may change, and must
    // outlive this object.
    explicit BlockBot(
        int slot = 0, int difficulty = 3, int speed = 3, Random rng = Random(), const RoomRules& = USUAL_RULES);

    int slot;
    Field field{}, garbage{};
    bool alive = true;            // may be set again after `field` was emptied
    std::vector<int> inventory;   // special codes, front first
    int lines = 0;
    double drop_interval;                          // seconds a placement
    const double first_interval = drop_interval;   // drop_interval at the start
    double fire_cd = 1.5;                          // seconds until the next decision about specials
    bool specials_enabled = true;                  // without them it values boards differently, and clears earn none
    bool boss = false;
    int difficulty;   // 1 to 5; apply_difficulty() brings it to bear
    Skill skill;
    bool shield = false;
    double shield_t = 0;                                // seconds left
    std::map<std::string, double, std::less<>> vs_fx;   // trick on this player -> seconds left
    double row_seconds = 1;   // time in which a piece falls a row by itself; one trick makes this the pace
    Random rng;               // all draws of this player

    Tick tick(double seconds, bool may_place = true);
    void apply_difficulty(int level);
    void reset_queue();

    // On the present field
    std::optional<Placement> choose_placement(int type) { return _choose_for(type, skill); }
    // All placements, best first, valued as in games with specials
    static std::vector<Candidate> placements(const Field&, int type, bool srs = false);

    int height() const;
    int danger_height() const;   // from the topmost row with at least four blocks
    int holes() const;
    bool in_trouble() const;

    void vs_fx_arm(const std::string& kind, int ms);
    bool vs_fx_on(std::string_view kind) const { return vs_fx.contains(kind); }
    void vs_fx_clear();

    int clear_lines();                            // collects the specials of full rows; how many rows went
    void add_garbage(int rows, int mark = 1);     // or spends the shield
    void apply_special(int code, int mark = 1);   // to this board

private:
    static inline const RoomRules USUAL_RULES{};
    using Shapes = std::vector<BlockStack::Shape>;   // a piece, state by state

    // block_bot.cpp
    double _pace() const;
    bool _overclocked() const { return _oc_left > 0 || vs_fx_on("overclock"); }
    bool _place_next();
    void _refill();
    int _weighted_piece();
    void _maybe_hold();
    Placement _vs_bend(int type, Placement);
    bool _settle(const Cells&, int col);   // false: some of it stays above the field
    void _earn_specials(int rows);

    // block_bot_search.cpp
    static const Shapes& _shapes(int type, bool srs);
    double _best_next_score(const BlockStack&, int type) const;
    std::optional<Placement> _choose_for(int type, const Skill&);
    std::optional<Placement> _choose(const Shapes&, const Skill&);
    std::optional<Placement> _choose_as_boss();

    // block_bot_effects.cpp
    void _insert_special_block();
    auto _draw() {
        return [this](int low, int high) { return rng.range(low, high); };
    }

    const RoomRules* _rules;
    std::vector<int> _types;              // the queue, the present piece first
    int _hold = 0;                        // type, 0: none
    double _drop_t, _drop_floor;          // seconds since the last placement; the best pace that clears can bring
    double _blackout_t = 0;               // seconds left
    int _lines_for_special = 0;           // cleared, not yet rewarded
    int _mutate_left = 0, _oc_left = 0;   // mutants to come; placements still made in haste
};
