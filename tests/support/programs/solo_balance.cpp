// Plays the zodiac trials, fights against the CPU and quick matches many times as people of seven strengths would, and
// tells how often they win:
// solo_balance [trials] [fights] [matches] [--runs=20] [--player=1] [--god=0] [--level=1] [--speed=3]
//     [--fighter=anvil] [--cpu_fighter=lynx] [--idle] [--sink]
// idle: a player who touches no key. sink: players who steer, but drop only the pieces that clear a row.
#include "base/format.h"
#include "base/frame_loop.h"
#include "core/settings.h"
#include "game/field_effects.h"
#include "game/fight_training.h"
#include "game/zodiac.h"
#include "support/command_line.h"
#include "support/person.h"
#include "support/scratch_folder.h"

namespace {

class Soloist : public Person {
public:
    Soloist(const Strength& strength, uint64_t seed) : Person(strength, seed) {}
    void fight() {   // uses what a fight has besides pieces, a moment after it can be used
        if (!Game->can_act() || random.real() > 0.03f) return;
        Game->tricks.fire_super();
        if (!Game->inventory.empty())
            Game->use_special(FieldEffects::helps(Game->inventory.front()) ? FightTraining::ME : FightTraining::CPU);
    }

protected:
    bool sees_badly() const override { return Person::sees_badly() || Game->lasting.blackout(); }
    float worth(int rows, int height) const override {
        constexpr float WORTH[] = {0, 1, 6, 11, 20};
        if (_god_wants("height")) return -20.f * float(rows);
        return height >= 12 || _god_wants("survive") ? 8.f * float(rows) : WORTH[rows];
    }
    float tidy(const BlockStack& stack) const override {
        const float usual = Person::tidy(stack), over = float(std::max(0, stack.height() - 9));
        if (_god_wants("height")) return usual + 0.6f * over * over;
        // No column is kept free for the long piece
        return usual - (_god_wants("survive") ? 5.f * float(std::min(4, stack.ready_rows())) : 0);
    }

private:
    static bool _god_wants(std::string_view goal) {
        return Game->trial.god && Zodiac::stage(Game->trial.stage()).win.type == goal;
    }
};

struct Outcome {
    bool won = false;
    double seconds = 0;
};
Outcome play(FakeTime& time, const Strength* strength, uint64_t seed, bool sinks) {
    Outcome out;
    Owner ear;
    Game->game_ended.connect(&ear, [&out](bool won) { out.won = won; });
    Soloist person(strength ? *strength : PLAYERS[0], seed * 77);
    person.lets_sink = sinks;
    const int64_t began = Game->clock_ms();
    for (int frame = 0; frame < 60 * 900 && Game->in_game && !Game->dead; ++frame) {
        if (strength && frame % 4 == 0) person.act(), person.fight();
        time.frame();
    }
    out.seconds = double(Game->clock_ms() - began) / 1000;
    Game->abort_game();
    return out;
}

}

int main(int count, char** words) {
    const CommandLine options(count, words);
    const int runs = int(options.number("runs", 20));
    const bool idle = options.has("idle"), sinks = options.has("sink"), all = options.words.empty();
    const auto asked = [&](const char* what) {
        return all || std::find(options.words.begin(), options.words.end(), what) != options.words.end();
    };
    const int only = int(options.number("player", -1)), only_god = int(options.number("god", -1)),
              only_level = int(options.number("level", -1)), speed = int(options.number("speed", 3));
    const ScratchFolder folder;
    FakeTime time;
    Settings.start();
    Net.start();
    Game.start();
    Owner referee;
    Net->vs_round_over.connect(&referee, [](int, int, int) { Game->vs_intermission(); });

    const auto tell = [&](const std::string& what, const std::function<std::unique_ptr<FightTraining>()>& start) {
        for (int player = 0; player < int(std::size(PLAYERS)); ++player) {
            if (only >= 0 && player != only) continue;
            int won = 0;
            double seconds = 0;
            for (int run = 1; run <= runs; ++run) {
                Game->round_seed = uint32_t(run);
                const auto match = start();
                const Outcome outcome = play(time, idle ? nullptr : &PLAYERS[player], uint64_t(run), sinks);
                won += outcome.won;
                seconds += outcome.seconds;
            }
            std::printf("%-12s %-9s %3d%%  %4.0f s\n", what.c_str(), idle ? "idle" : PLAYERS[player].name,
                100 * won / runs, seconds / runs);
            std::fflush(stdout);
            if (idle) return;
        }
    };
    for (int god = 0; asked("trials") && god <= Zodiac::PANTHEON; ++god) {
        if (only_god >= 0 && god != only_god) continue;
        tell(std::string(Zodiac::stage(god).id), [god] {
            Game->trial.start(god);
            return std::unique_ptr<FightTraining>();
        });
    }
    for (int level = 1; level <= 5; ++level) {
        if (only_level >= 0 && level != only_level) continue;
        if (asked("fights"))
            tell(fmt("CPU %d", level), [&options, level, speed] {
                auto match = std::make_unique<FightTraining>(FightTraining::Choices{.cpu = FightTraining::fights,
                    .endless = false,
                    .fighter = options.text("fighter", "anvil"),
                    .cpu_fighter = options.text("cpu_fighter", "lynx"),
                    .skill = {level, speed}});
                match->begin();
                return match;
            });
        if (asked("matches"))
            tell(fmt("3 CPUs %d", level), [level, speed] {
                Game->start_local_game({.bots = 3, .cpu = {level, speed}});
                return std::unique_ptr<FightTraining>();
            });
    }
    Game.stop();
    Net.stop();
    Settings.stop();
}
