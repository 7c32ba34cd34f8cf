// Somebody who plays as people do, for programs that measure how hard something is: thinks a while, steers a step at a
// time, looks one piece ahead and slips at times. Subclasses know what each mode wants.
#pragma once
#include "base/clock.h"
#include "game/block_bot.h"
#include "game/game.h"
#include "game/pieces.h"
#include <algorithm>
#include <cstdlib>

struct Strength {
    const char* name;
    int piece_ms;
    float slips;
};
constexpr Strength PLAYERS[] = {{"beginner", 1700, 0.16f}, {"middling", 1200, 0.1f}, {"good", 850, 0.06f},
    {"expert", 620, 0.03f}, {"master", 380, 0.01f}, {"slow", 2300, 0.2f}, {"slowest", 3000, 0.2f}};

class Person {
public:
    Person(const Strength& strength, uint64_t seed) : random(seed), _is(strength) {}
    virtual ~Person() = default;
    bool lets_sink = false;   // drops only the pieces that clear a row
    void act() {              // each 20th of a second or so
        if (!Game->can_act()) return;
        if (Game->pieces_dropped != _piece) {
            _piece = Game->pieces_dropped;
            _since = now_ms();
            _ready = _since + int64_t(float(_is.piece_ms) * random.real(0.75f, 1.25f));
            _moves = 0;
            _choose();
        } else if (Game->field != _seen) {   // something moved under the piece: think again
            _ready = std::max(_ready, now_ms() + _is.piece_ms / 3);
            _moves = 0;
            _choose();
        }
        if (now_ms() - _since < _is.piece_ms * 2 / 5) return;
        if (Game->tricks.on("clothesline") && Game->active.rot != _to.rot) _choose();
        if (Game->active.rot != _to.rot) return Game->rotate(1);
        if (const int way = _to.col - Game->active.col; way && _moves++ < 24) {
            const bool sees_through = !Game->tricks.on("mirror") || random.real() < 0.75f;
            return void(Game->move((way > 0) == (sees_through && Game->tricks.on("mirror")) ? -1 : 1));
        }
        if (now_ms() < _ready || (_rows > 0 && !_careless && rather_waits(_rows))) return;
        if (_rows > 0 || !lets_sink) Game->hard_drop();
    }

protected:
    virtual float worth(int rows, int height) const = 0;     // what a clear is worth
    virtual bool rather_waits(int) const { return false; }   // true: waits for more instead of clearing so many rows
    virtual bool sees_badly() const { return Game->tricks.on("overclock"); }
    virtual float tidy(const BlockStack& stack) const {
        const auto heights = stack.heights();
        float bumps = 0, over = float(std::max(0, stack.height() - 9));
        // The first column is kept free for the long piece
        for (size_t i = 2; i < heights.size(); ++i) bumps += float(std::min(4, std::abs(heights[i] - heights[i - 1])));
        return -10.f * float(stack.holes()) - 0.5f * float(stack.cover()) - 0.55f * bumps - 0.6f * over * over
             - 0.6f * float(stack.transitions()) + 5.f * float(std::min(4, stack.ready_rows()));
    }
    Random random;

private:
    void _choose() {
        _seen = Game->field;
        const BlockStack now(_seen);
        const int next = Game->next_types.empty() ? 0 : Game->tricks.shown_type(Game->next_types[0]);
        struct Way {
            BlockBot::Placement to;
            int rows;
            float value;
        };
        std::vector<Way> ways;
        for (const auto& one : BlockBot::placements(Game->field, Game->active.type, Game->srs)) {
            if (Game->tricks.on("clothesline") && one.rot != Game->active.rot) continue;
            const int rows = (now.blocks() + 4 - one.after.blocks()) / BlockStack::W;
            ways.push_back({one, rows, worth(rows, now.height()) + tidy(one.after)});
        }
        std::sort(ways.begin(), ways.end(), [](auto& a, auto& b) { return a.value > b.value; });
        if (ways.empty()) return void(_to = {Game->active.rot, Game->active.col});
        if (next && ways.size() > 1) {   // the best few, with the piece that follows
            ways.resize(std::min<size_t>(ways.size(), 6));
            for (Way& way : ways) {
                BlockStack stack = now;
                stack.drop(BlockStack::Shape(Pieces::cells(Game->active.type, way.to.rot, Game->srs)), way.to.col);
                float best = -1e9f;
                for (int rot = 0; rot < Pieces::rotation_count(next, Game->srs); ++rot) {
                    const BlockStack::Shape shape(Pieces::cells(next, rot, Game->srs));
                    for (int left = 1; left + shape.width - 1 <= BlockStack::W; ++left) {
                        BlockStack then = stack;
                        const int rows = then.drop(shape, left - shape.lo);
                        if (rows != BlockStack::OVERFLOW)
                            best = std::max(best, worth(rows, stack.height()) + tidy(then));
                    }
                }
                way.value = worth(way.rows, now.height()) + best;
            }
            std::sort(ways.begin(), ways.end(), [](auto& a, auto& b) { return a.value > b.value; });
        }
        _careless = random.real() < 2 * _is.slips;
        const bool slips = random.real() < _is.slips * (sees_badly() ? 3.f : 1.f);
        const Way& way =
            ways[slips && ways.size() > 1 ? size_t(random.range(1, std::min(4, int(ways.size()) - 1))) : 0];
        _to = way.to;
        _rows = way.rows;
    }

    const Strength _is;
    Field _seen{};   // the field for which the place was chosen
    BlockBot::Placement _to;
    int _piece = -1, _rows = 0, _moves = 0;
    int64_t _since = 0, _ready = 0;
    bool _careless = false;
};
