// Plays the campaign's missions many times as people of four strengths would, and tells how often they win and with which stars:
// mission_balance [--runs=20] [--mission=e1m1] [--level=1] [--player=1] [--idle] [--as=KIND]
// Each difficulty gets the player it is for, unless one is given. They think a while, steer a step at a time, look one piece
// ahead, build for doubles and more, slip at times, and know what their mission wants. idle: somebody who only lets pieces fall.
// as: plays every mission as one of that kind is played best. Where that makes no difference, there is nothing to learn.
#include "base/clock.h"
#include "base/format.h"
#include "base/frame_loop.h"
#include "core/settings.h"
#include "game/episode.h"
#include "game/game.h"
#include "game/runner.h"
#include "net/net.h"
#include "support/scratch_folder.h"
#include <algorithm>
#include <cstdio>
#include <cstdlib>

struct Strength { const char* name; int piece_ms; float slips; };
constexpr Strength PLAYERS[] = {{"beginner", 1700, 0.16f}, {"middling", 1200, 0.1f}, {"good", 850, 0.06f}, {"expert", 620, 0.03f}};

class Person {
public:
    Person(const Strength& strength, uint64_t seed, std::string plays_as) : _is(strength), _as(std::move(plays_as)), _random(seed) {}
    void act(const Runner& mission) {              // each 20th of a second or so
        if (!Game->can_act()) return;
        if (Game->pieces_dropped != _piece) {
            _piece = Game->pieces_dropped;
            _since = now_ms();
            _ready = _since + int64_t(float(_is.piece_ms) * _random.real(0.75f, 1.25f));
            _moves = 0;
            _choose(mission);
        }
        if (now_ms() - _since < _is.piece_ms * 2 / 5) return;
        if (Game->vs_fx_active("clothesline") && Game->active.rot != _to.rot) _choose(mission);
        if (Game->active.rot != _to.rot) return Game->rotate(1);
        if (const int way = _to.col - Game->active.col; way && _moves++ < 24) {
            const bool sees_through = !Game->vs_fx_active("mirror") || _random.real() < 0.75f;
            return void(Game->move((way > 0) == (sees_through && Game->vs_fx_active("mirror")) ? -1 : 1));
        }
        if (now_ms() < _ready || (_rows > 0 && _rather_waits(mission))) return;
        Game->hard_drop();
    }
    void lead(const Runner& mission) {             // a team-up is worth a swap, and so is somebody who can help up the fallen
        if (mission.swap_left() > 0 || _random.real() > 0.02f) return;
        const bool helper = mission.front_id() == "marshal" || mission.front_id() == "stitch";
        if (mission.teamup_left() > 0 ? mission.front_id() == mission.quad_from : mission.down.empty() || !helper) Game->episode_swap(1);
    }

private:
    static bool aims(const Runner& m) {
        return std::any_of(m.enemies.begin(), m.enemies.end(), [](auto& enemy) { return enemy.alive && enemy.aim_at >= 0; });
    }
    bool _rather_waits(const Runner& m) const {
        if (_careless) return false;
        if (_as == "stealth") return m.pinging();
        if (_as == "advance") return m.pinned && _rows < 4 && aims(m);
        return _as == "showdown" && m.iced() && _rows < 4 && m.ice_until - m.clock < 1.5;
    }
    static float _fits(const Runner& m, int rows) {          // no more than the nearest one takes
        const MissionEnemy* next = nullptr;
        for (const MissionEnemy& enemy : m.enemies)
            if (enemy.alive && (!next || enemy.fire_at < next->fire_at)) next = &enemy;
        const int takes = next ? next->hp : 1;
        return rows == 0 ? 0 : 4.f * float(std::min(rows, takes)) - 2.f * float(std::max(0, rows - takes)) + (rows == 4 ? 8.f : 0.f);
    }
    float _worth(const Runner& m, int rows, int height) const {
        if (height >= 14) return 6.f * float(rows);
        constexpr float ANY[] = {0, 1.5f, 4, 7, 14}, BIG[] = {0, -6, 4.5f, 15, 24}, NOW[] = {0, 9, 9, 11, 20}, PAIRS[] = {0, -10, 7, 13, 26}, OFTEN[] = {0, 6, 5, 5, 9},
            NONE[] = {0, -8, -8, -8, -6}, ONE[] = {0, 9, 4, 3, 22};
        if (_as == "firefight") return ANY[rows];
        if (_as == "hold") return _fits(m, rows);
        if (_as == "advance") return (m.kind == "advance" && m.pinned ? ONE : m.kind == "advance" && aims(m) ? NOW : ANY)[rows];
        if (_as == "stealth") return (m.pinging() ? NONE : m.kind == "stealth" && !m.enemies.empty() ? ANY : BIG)[rows];
        if (_as == "chase") return (m.mines.empty() ? BIG : NOW)[rows];
        if (_as == "intercept") return (m.rockets.empty() ? OFTEN : NOW)[rows];
        if (_as == "demolition") return (m.kind == "demolition" && aims(m) ? ANY : PAIRS)[rows];
        return BIG[rows];
    }
    static float _tidy(const BlockStack& stack) {
        const auto heights = stack.heights();
        float bumps = 0, over = float(std::max(0, stack.height() - 9));
        for (size_t i = 2; i < heights.size(); ++i) bumps += float(std::min(4, std::abs(heights[i] - heights[i - 1])));   // the first column is kept for the long one
        return -10.f * float(stack.holes()) - 0.5f * float(stack.cover()) - 0.55f * bumps - 0.6f * over * over - 0.6f * float(stack.transitions())
            + 5.f * float(std::min(4, stack.ready_rows()));
    }
    void _choose(const Runner& m) {
        const BlockStack now(Game->field);
        const int next = Game->next_types.empty() ? 0 : Game->vs_preview_type(Game->next_types[0]);
        struct Way { BlockBot::Placement to; int rows; float value; };
        std::vector<Way> ways;
        for (const auto& one : BlockBot::placements(Game->field, Game->active.type)) {
            if (Game->vs_fx_active("clothesline") && one.rot != Game->active.rot) continue;
            const int rows = (now.blocks() + 4 - one.after.blocks()) / BlockStack::W;
            ways.push_back({one, rows, _worth(m, rows, now.height()) + _tidy(one.after)});
        }
        std::sort(ways.begin(), ways.end(), [](auto& a, auto& b) { return a.value > b.value; });
        if (ways.empty()) return void(_to = {Game->active.rot, Game->active.col});
        if (next && ways.size() > 1) {             // the best few, with the piece that follows
            ways.resize(std::min<size_t>(ways.size(), 6));
            for (Way& way : ways) {
                BlockStack stack = now;
                stack.drop(BlockStack::Shape(Pieces::cells(Game->active.type, way.to.rot)), way.to.col);
                float best = -1e9f;
                for (int rot = 0; rot < Pieces::rotation_count(next); ++rot) {
                    const BlockStack::Shape shape(Pieces::cells(next, rot));
                    for (int left = 1; left + shape.width - 1 <= BlockStack::W; ++left) {
                        BlockStack then = stack;
                        const int rows = then.drop(shape, left - shape.lo);
                        if (rows != BlockStack::OVERFLOW) best = std::max(best, _worth(m, rows, stack.height()) + _tidy(then));
                    }
                }
                way.value = _worth(m, way.rows, now.height()) + best;
            }
            std::sort(ways.begin(), ways.end(), [](auto& a, auto& b) { return a.value > b.value; });
        }
        _careless = _random.real() < 2 * _is.slips;
        const bool slips = _random.real() < _is.slips * (Game->vs_fx_active("overclock") || m.darkened() ? 3.f : 1.f);
        const Way& way = ways[slips && ways.size() > 1 ? size_t(_random.range(1, std::min(4, int(ways.size()) - 1))) : 0];
        _to = way.to;
        _rows = way.rows;
    }

    const Strength _is;
    const std::string _as;                         // the kind whose habits he has
    Random _random;
    BlockBot::Placement _to;
    int _piece = -1, _rows = 0, _moves = 0;
    int64_t _since = 0, _ready = 0;
    bool _careless = false;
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
    Game->make_episode = [&](const Map& record, const std::vector<std::string>& squad) { return mission = std::make_shared<Runner>(record, squad, Random(seed)); };

    std::printf("mission            difficulty player     won  bonus  all 3  seconds  downs  ppm   rows/min  1/2/3/4 rows   lost by\n");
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
                    Game->episode_cfg = Episode::finished(record, level);
                    Game->episode_squad = Episode::squad_of(episode, number);
                    Game->start_local_game(0, false, "episode");
                    Person person(strength, seed * 77, as.empty() ? mission->kind : as);
                    for (int frame = 0; frame < 60 * 900 && !mission->done; ++frame) {
                        if (!idle && frame % 4 == 0) person.act(*mission), person.lead(*mission);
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
                std::printf("%s %-12s %-10s %-9s %3.0f%%  %3.0f%%   %3.0f%%   %5.0f   %4.1f   %3.0f   %5.1f   %.0f/%.0f/%.0f/%.0f   %s\n", record["id"].text().c_str(),
                    record["type"].text().c_str(), Episode::DIFFICULTIES[level].name, idle ? "idle" : strength.name, 100 * won / all, 100 * bonus / all, 100 * whole / all, seconds / all,
                    fell / all, pieces / minutes, lines / minutes, clears[0] / all, clears[1] / all, clears[2] / all, clears[3] / all, why.c_str());
                std::fflush(stdout);
            }
        }
    mission.reset();
    Game.stop();
    Net.stop();
    Settings.stop();
}
