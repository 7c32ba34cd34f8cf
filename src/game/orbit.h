// Orbit, the ball mode of one player: balls eat his stack from inside, his falling piece is the bat, and broken
// specials drop capsules for him to catch. The rules tell this class what the piece does; while the mode is off, that
// has no effect.
// In this mode the left edge of the board joins the right one; GameRules::wrap_col and _try_seam_tear see to that.
//
// Places are in cells from the board's top left corner.
#pragma once
#include "base/geometry.h"
#include <cstdint>
#include <set>
#include <vector>

class GameRules;

struct Ball {
    float x = 0, y = 0, vx = 0, vy = 0;
    int straight = 0;   // bounces in a row after which it flew only up or down
};
struct Capsule {
    float x = 0, y = 0;
    int code = 0;
};

struct OrbitState {   // of one round
    static constexpr int LIVES = 3, GUN_START = 3, GRACE_LOCKS = 3;

    bool on = false;
    std::vector<Ball> balls;
    std::vector<Capsule> caps;
    std::vector<Vec2> bullets;
    int balls_left = LIVES, shots = GUN_START;

protected:
    int64_t _next_ball_ms = 0, _rubber_until_ms = 0;
    int _grace_locks = GRACE_LOCKS, _pierce_left = 0;
    std::vector<int> _pierced;   // cells that a ball is passing through, each paid for once
};

class Orbit : public OrbitState {
public:
    static constexpr float BALL_R = 0.32f;

    explicit Orbit(GameRules& game) : _game(game) {}
    void forget() { static_cast<OrbitState&>(*this) = {}; }
    void begin();               // lays two rows on the floor
    bool step(float seconds);   // false: the last ball is lost

    void piece_moved(int dx);
    void piece_dropped(int from_row, int to_row);
    void piece_locked();
    void rows_cleared(int count);
    void use(int code);   // a capsule from the inventory
    bool fire();

    double grace_left() const;                         // the next ball waits for so many seconds
    int grace_locks_left() const;                      // and until so many pieces have locked
    bool rubber_active() const;                        // balls break nothing
    int pierce_left() const { return _pierce_left; }   // blocks that balls still pass through
    int fire_target_row() const;                       // 0: none

private:
    GameRules& _game;

    bool _waits() const;   // for its next ball
    void _add_ball();
    // true: a block broke
    bool _step_balls(float seconds), _step_bullets(float seconds), _move(Ball&, float seconds);
    void _push_out_of_piece(Ball&) const, _deflect(Ball&) const;
    std::set<int> _piece_columns() const;
    int _lowest_piece_row(int col) const;
    bool _piece_covers(int cx, int cy) const, _solid(int cx, int cy) const;
    bool _break(int cx, int cy), _pierces(int cx, int cy);
    int _draw_capsule();
    template <class Reached> void _catch_capsules(Reached);
};
