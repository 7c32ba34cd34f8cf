// What a finger on the wells does: it drags the falling piece, drops, turns, fires specials and opens the wheel of
// quick messages. Schemes: with `zones` a touch on either half of the well moves the piece to that side, with `buttons`
// only the touch bar plays, and `assist` is `drag` with suggested places to tap.
//
// One gesture at a time. A gesture belongs to one piece: a finger that stays down never steers the next one. This class
// knows no controls; touch_controls.cpp brings the events and tells where things lie.
#pragma once
#include "base/frame.h"
#include "base/geometry.h"
#include "platform/system/input.h"

class TouchInput {
public:
    // Settings->touch_scheme
    enum Scheme { drag, zones, buttons, assist };

    struct Table {                     // what lies under the finger, in its coordinates
        std::function<float()> cell;   // 0: no well is shown
        std::function<Rect()> well;
        std::function<int(Vec2)> seat_at;         // whose small field lies there, 0: nobody's
        std::function<int(Vec2)> suggestion_at;   // the nearest suggested place in the own well, -1: outside
        Fn open_wheel, close_wheel, hide_wheel;   // close: sends what is pointed at
        std::function<bool(Vec2)> tap_name = [](Vec2) { return false; };   // false: no name is there
    };
    explicit TouchInput(Table);

    void handle(Event&);   // press, move, release and cancel
    void step(float seconds);
    bool moved() const { return _moved; }   // the last finger did more than tap

    // one move of the finger
    struct Stroke {
        Vec2 by;
        float seconds;
    };
    static bool vlock_trips(const Stroke&, float cell);   // so fast downwards that it can't be meant sideways

private:
    static constexpr int NOBODY = -1, NO_PIECE = -1;

    void _begin(const Event&), _drag(const Event&), _release(const Event&);
    void _follow_sideways(float x, float dx), _follow_down(float dy);
    bool _adopt();   // false: the finger's piece is gone, or none has come yet
    void _tap(), _flick(float ms);
    void _drag_zone(), _release_zone(float ms);
    void _step_wheel(float seconds), _step_zone(float seconds);
    float _cell() const;
    float _cells_down() const { return (_last.y - _start.y) / _cell(); }
    bool _flicks_down(float ms) const;

    Table _table;
    int _finger = NOBODY, _piece = NO_PIECE;   // piece: by its number
    Vec2 _start, _last;                        // start.x follows the finger while a wall holds the piece
    int64_t _start_ms = 0, _last_ms = 0;
    bool _moved = false;    // the finger did more than tap
    bool _over = false;     // the finger's piece is gone
    bool _locked = false;   // the piece falls so fast that moves sideways no longer count
    int _columns = 0;       // how far the piece was moved
    float _down = 0;        // distance that is less than a row yet
    bool _wheel = false;
    float _held_up = 0;   // seconds

    // Tap zones
    int _zone = 0, _zone_moves = 0;   // direction, 0: none
    bool _swipe = false;
    float _wait = 0;   // seconds to the next move
};
