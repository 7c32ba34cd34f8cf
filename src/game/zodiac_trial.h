// One fight of the zodiac trials: what its god does to the board, and when his demand is met. In the pantheon another
// god reigns every half minute, and only the player's death ends the trial. All times are the round's, so a break stops
// them.
#pragma once
#include "game/round_rules.h"
#include "game/zodiac.h"

class ZodiacTrial : public StoryTrial {
public:
    explicit ZodiacTrial(int stage);
    void begin(GameRules&) override;
    void tick(GameRules&, int64_t now) override;
    void on_clear(GameRules&, int count, const std::vector<int>& rows) override;
    int current_god_idx() const override { return _god; }

private:
    struct Rule;
    static const Rule RULES[Zodiac::GODS];
    bool _is_pantheon() const { return _stage == Zodiac::PANTHEON; }
    void _next_god(GameRules&, int64_t now);
    void _reign(GameRules&, int64_t now);
    float _progress(const GameRules&, int64_t now) const;
    void _report(GameRules&, float progress);
    void _win(GameRules&, int64_t now);

    // What gods do; `passed` counts from the start
    void _push_row(GameRules&, int64_t passed), _pull_aside(GameRules&, int64_t passed),
        _mirror(GameRules&, int64_t passed);
    void _close_eyes(GameRules&, int64_t passed), _tidy(GameRules&, int64_t passed), _weigh(GameRules&, int64_t passed);
    void _aim(GameRules&, int64_t passed), _nibble(GameRules&, int64_t passed), _push_piece(GameRules&, int64_t passed);
    void _land_arrow(GameRules&);

    const int _stage;
    const StarGod& _cfg;
    int _god;   // who reigns; -1 before the pantheon's first one
    int64_t _began = 0, _strikes_at = 0, _rages_at = 0, _next_god_at = 0;
    int _arrow_col = 0;
    int64_t _arrow_at = 0;   // when it lands; 0: none flies
    float _told = -2;        // the progress that was reported last
    bool _won = false;
};
