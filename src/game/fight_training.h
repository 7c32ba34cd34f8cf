// An offline match of the fighting mode against one CPU fighter. It stands in for the server's referee: it lays a table
// with both fighters and tells everything that a server would, so whatever shows a match shows this one too. It lasts
// as long as this object. All times are of the round's clock, which stands still while the player pauses.
#pragma once
#include "game/game.h"
#include "game/round_rules.h"
#include "net/net.h"

class FightTraining : public Owner, public VsReferee, public TrainingReferee {
public:
    static constexpr int ME = 1, CPU = 2, HEALTH = 100;
    enum Cpu { dummy, stacks, fights };
    struct Choices {
        Cpu cpu = dummy;
        bool endless = true;                             // health refills, and nobody wins
        std::string fighter{}, cpu_fighter{}, arena{};   // "random", or unknown: one is drawn
        CpuSkill skill{3, 3};
    };
    static Choices choices(const Map& saved, const std::string& fighter);   // as the settings keep them

    explicit FightTraining(Choices);   // shows both fighters; begin() starts the match
    ~FightTraining() override;
    void begin();   // deals the first piece
    const Choices& chosen() const { return _choices; }

    Signal<int> refilled;   // seat, in an endless match

    void on_clear(int slot, int lines) override;
    void on_knockdown(int slot) override;
    void on_taunt(int slot) override;
    void on_super(int slot) override;
    void player_sent(int rows) override;
    void tick_bot(BlockBot&, double seconds) override;
    void bot_topped(BlockBot&) override;

private:
    struct Side {
        int combo = 0;   // hits in a row
        int64_t last_super = -100'000, riposte_until = 0;
    };
    static int _other(int seat) { return seat == ME ? CPU : ME; }
    bool _fighting() const { return !_break_until && Game->in_game; }
    void _draw_fighters();
    void _hit(int victim, int amount, const char* kind);
    void _win_round(int winner), _next_round();
    void _break_combo(int seat);
    bool _throws_back(int seat) const { return Game->clock_ms() < _sides[seat].riposte_until; }
    void _to_cpu(int rows), _to_player(int rows);
    static void _empty(BlockBot&);
    void _cast(int caster);
    void _fill_cpu_meter(int lines), _schedule_super();

    Choices _choices;
    Random _random;
    Side _sides[3];                                                          // by seat
    int64_t _break_until = 0, _cpu_super_at = 0, _cpu_brimstone_until = 0;   // 0: none
};
