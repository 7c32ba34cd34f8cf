// What a super does to a well, shown over the blocks for as long as the super lasts: bolts where gravity triples, locks
// where nothing turns, flames where clears send nothing. Each well has at most one effect of a kind.
#pragma once
#include "base/random.h"
#include "ui/kit/scenes/moving.h"

class BoardView;
class Opponents;

class BoardFx : public Moving {   // one super over one well
public:
    BoardFx(std::string_view kind, int seat, int ms);   // kind: as the server's "vsfx" names it
    void last(int ms);                                  // the effect lasts that long, counted from now
    bool finished() const { return _left <= 0 && _parts.empty() && _marks.empty(); }

    const std::string_view kind;
    const int seat;

protected:
    void draw(Canvas&) override;
    void step(float seconds) override;

private:
    enum Shape { streak, spark, chunk, dust, shard, wind, hexagon, lock, flame, ember };
    enum MarkKind { bolt, thud, whip, claw };
    struct Part {
        Shape shape;
        Vec2 at, speed, pull;   // in cells, and cells a second
        float left, lasts, size, phase = 0;
    };
    struct Mark {
        MarkKind kind;
        float left, lasts;
        Vec2 at;
        float angle = 0, size = 0;
        std::vector<Vec2> way{}, fork{};
    };

    float _cell() const { return std::max(4.f, size().x / 12); }
    void _spawn(float seconds);
    void _overclock(float seconds), _deadweight(float seconds), _mirror(float seconds), _crosswind(float seconds),
        _riposte(float seconds), _clothesline(float seconds), _pounce(float seconds), _brimstone(float seconds);
    int _due(int stream, float rate, float seconds);   // how many parts of a stream start in this frame
    void _add(Part);
    void _strike(), _land(const Part&);
    void _draw_ground(Canvas&, float u, float fade) const;
    void _draw_mark(Canvas&, const Mark&, float u) const;
    void _draw_part(Canvas&, const Part&, float u, float fade) const;

    std::vector<Part> _parts;
    std::vector<Mark> _marks;
    float _left, _age = 0, _due_parts[2] = {};
    float _gust = 1, _gust_left = 0;
};

class VersusBoardFx : public Moving {
public:
    VersusBoardFx(BoardView&, Opponents&);

protected:
    void arrange() override {}   // step() puts each effect over its field
    void step(float seconds) override;

private:
    void _start(const std::string& kind, int seat, int ms);
    Rect _field_of(int seat) const;
    BoardView& _own;
    Opponents& _others;
    std::vector<BoardFx*> _all;
};
