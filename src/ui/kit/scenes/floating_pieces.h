// Seven pieces that drift up behind the menus. A press pops one of them. When the pointer rests, fireflies come out.
#pragma once
#include "base/random.h"
#include "game/pieces.h"
#include "ui/kit/scenes/moving.h"

class FloatingPieces : public Moving {
public:
    static constexpr int COUNT = 7;
    static constexpr float BURST_TIME = 0.85f;

    FloatingPieces();
    bool try_pop(Vec2 at);   // pops the foremost piece at this place, if there is one

    struct Piece {
        int type;
        Vec2 pos, vel;   // of the piece's middle
        float rot, rotspeed, hue, huespeed, cell;
        float depth;       // 0 far, 1 near
        float burst = 0;   // seconds that its pop still lasts
    };
    const std::vector<Piece>& pieces() const { return _pieces; }   // far pieces come first

protected:
    void step(float seconds) override;
    void draw(Canvas&) override;
    void handle(Event&) override;

private:
    struct Spark {
        Vec2 pos, vel;
        float life;
        Color color;
    };
    struct Firefly {
        Vec2 pos, vel;
        float phase;
    };

    Piece _make_piece(bool from_below);
    void _fill(), _sort(), _burst(Piece&);
    void _move_pieces(float seconds), _move_sparks(float seconds), _move_fireflies(float seconds);
    void _draw_piece(Canvas&, const Piece&) const, _draw_sparks(Canvas&) const, _draw_fireflies(Canvas&) const;

    std::vector<Piece> _pieces;
    std::vector<Spark> _sparks;
    std::vector<Firefly> _fireflies;
    float _still = 0, _fireflies_light = 0;   // seconds since the pointer moved; the fireflies' brightness, 0 to 1
    Vec2 _pointer;
    Random _random;
};
