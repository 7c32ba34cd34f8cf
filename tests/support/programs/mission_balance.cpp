// Plays the campaign's missions many times as people of four strengths would, and tells how often they win and with
// which stars:
// mission_balance [--runs=20] [--mission=e1m1] [--level=1] [--player=1] [--idle] [--as=KIND]
// Each difficulty gets the player it is for, unless one is given. The players think a while, steer a step at a time,
// look one piece ahead, build for doubles and more, slip at times, and know what their mission wants.
// idle: a player who only lets pieces fall. as: every mission is played as one of that kind is played best. If that
// makes no difference, there is nothing to learn.
#include "base/format.h"
#include "base/frame_loop.h"
#include "core/settings.h"
#include "game/episode.h"
#include "game/runner.h"
#include "net/net.h"
#include "support/person.h"
#include "support/scratch_folder.h"
#include <cstdio>

class Leader : public Person {
public:
    Leader(const Strength& strength, uint64_t seed, const Runner& mission, std::string plays_as)
        : Person(strength, seed), _mission(mission), _as(std::move(plays_as)) {}
    void lead() {   // swaps for a team-up, or for a member who can revive others
        if (_mission.swap_left() > 0 || random.real() > 0.02f) return;
        const bool helper = _mission.front_id() == "marshal" || _mission.front_id() == "stitch";
        if (_mission.teamup_left() > 0 ? _mission.front_id() == _mission.quad_from : _mission.down.empty() || !helper)
            Game->mission.swap(1);
    }

protected:
    bool sees_badly() const override { return Person::sees_badly() || _mission.darkened(); }
    bool rather_waits(int rows) const override {
        if (_as == "stealth") return _mission.pinging();
        if (_as == "advance") return _mission.pinned && rows < 4 && _aims();
        return _as == "showdown" && _mission.iced() && rows < 4 && _mission.ice_until - _mission.clock < 1.5;
    }
    float worth(int rows, int height) const override {
        if (height >= 14) return 6.f * float(rows);
        constexpr float ANY[] = {0, 1.5f, 4, 7, 14}, BIG[] = {0, -6, 4.5f, 15, 24}, NOW[] = {0, 9, 9, 11, 20},
                        PAIRS[] = {0, -10, 7, 13, 26}, OFTEN[] = {0, 6, 5, 5, 9}, NONE[] = {0, -8, -8, -8, -6},
                        ONE[] = {0, 9, 4, 3, 22};
        const Runner& m = _mission;
        if (_as == "firefight") return ANY[rows];
        if (_as == "hold") return _fits(rows);
        if (_as == "advance")
            return (m.kind == "advance" && m.pinned ? ONE : m.kind == "advance" && _aims() ? NOW : ANY)[rows];
        if (_as == "stealth") return (m.pinging() ? NONE : m.kind == "stealth" && !m.enemies.empty() ? ANY : BIG)[rows];
        if (_as == "chase") return (m.mines.empty() ? BIG : NOW)[rows];
        if (_as == "intercept") return (m.rockets.empty() ? OFTEN : NOW)[rows];
        if (_as == "demolition") return (m.kind == "demolition" && _aims() ? ANY : PAIRS)[rows];
        return BIG[rows];
    }

private:
    bool _aims() const {
        return std::any_of(_mission.enemies.begin(), _mission.enemies.end(),
            [](auto& enemy) { return enemy.alive && enemy.aim_at >= 0; });
    }
    float _fits(int rows) const {   // no more rows than the nearest enemy takes
        const MissionEnemy* next = nullptr;
        for (const MissionEnemy& enemy : _mission.enemies)
            if (enemy.alive && (!next || enemy.fire_at < next->fire_at)) next = &enemy;
        const int takes = next ? next->hp : 1;
        return rows == 0 ? 0
                         : 4.f * float(std::min(rows, takes)) - 2.f * float(std::max(0, rows - takes))
                               + (rows == 4 ? 8.f : 0.f);
    }

    const Runner& _mission;
    const std::string _as;   // the kind of mission whose habits the player has
};

int main(int count, char** words) {
    int runs = 20, only_level = -1, player = -1;
    std::string only, as;
    bool idle = false;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i], value = word.substr(std::min(word.size(), word.find('=') + 1));
        if (word.starts_with("--runs=")) runs = std::stoi(value);
        else if (word.starts_with("--mission=")) only = value;
        else if (word.starts_with("--level=")) only_level = std::stoi(value);
        else if (word.starts_with("--player=")) player = std::stoi(value);
        else if (word == "--idle") idle = true;
        else if (word.starts_with("--as=")) as = value;
    }
    const ScratchFolder folder;
    FakeTime time;
    Settings.start();
    Net.start();
    Game.start();
    std::shared_ptr<Runner> mission;
    uint64_t seed = 0;
    Game->mission.make = [&](const Map& record, const std::vector<std::string>& squad) {
        return mission = std::make_shared<Runner>(record, squad, Random(seed));
    };

    std::printf(
        "mission            difficulty player     won  bonus  all 3  seconds  downs  ppm   rows/min  1/2/3/4 rows   lost by\n");
    for (int episode = 0; episode < Episode::count(); ++episode)
        for (int number = 0; number < 3; ++number) {
            const Map& record = Episode::episode(episode)["missions"].list()[size_t(number)].map();
            if (!only.empty() && record["id"].text() != only) continue;
            for (int level = 0; level < 4; ++level) {
                if (only_level >= 0 && level != only_level) continue;
                const Strength& strength = PLAYERS[player >= 0 ? player : level];
                int won = 0, bonus = 0, whole = 0, fell = 0, pieces = 0, lines = 0;
                std::array<int, 4> clears{};
                double seconds = 0;
                std::map<std::string, int> reasons;
                for (int run = 1; run <= runs; ++run) {
                    seed = uint64_t(run);
                    Game->round_seed = uint32_t(run);
                    Game->mission.start(Episode::finished(record, level), Episode::squad_of(episode, number));
                    Leader person(strength, seed * 77, *mission, as.empty() ? mission->kind : as);
                    for (int frame = 0; frame < 60 * 900 && !mission->done; ++frame) {
                        if (!idle && frame % 4 == 0) person.act(), person.lead();
                        time.frame();
                        mission->events.clear();
                    }
                    won += mission->won;
                    bonus += mission->stars == 3 || (mission->stars == 2 && mission->fell > 0);
                    whole += mission->stars == 3;
                    fell += mission->fell;
                    seconds += mission->clock;
                    pieces += Game->pieces_dropped;
                    lines += Game->total_lines;
                    for (size_t i = 0; i < 4; ++i) clears[i] += mission->clears[i];
                    if (!mission->won) ++reasons[mission->done ? mission->why : "no end"];
                    Game->abort_game();
                }
                std::string why;
                for (const auto& [reason, times] : reasons) why += fmt("%s %d  ", reason, times);
                const double all = std::max(1, runs), minutes = std::max(0.01, seconds / 60);
                std::printf(
                    "%s %-12s %-10s %-9s %3.0f%%  %3.0f%%   %3.0f%%   %5.0f   %4.1f   %3.0f   %5.1f   %.0f/%.0f/%.0f/%.0f   %s\n",
                    record["id"].text().c_str(), record["type"].text().c_str(), Episode::DIFFICULTIES[level].name,
                    idle ? "idle" : strength.name, 100 * won / all, 100 * bonus / all, 100 * whole / all, seconds / all,
                    fell / all, pieces / minutes, lines / minutes, clears[0] / all, clears[1] / all, clears[2] / all,
                    clears[3] / all, why.c_str());
                std::fflush(stdout);
            }
        }
    mission.reset();
    Game.stop();
    Net.stop();
    Settings.stop();
}
