// The seven lessons, played in a real local game: each puts a prepared field into the well, lets only the controls act
// that it teaches, and waits for the one event that proves the skill. Pieces never fall by themselves. Who tops out
// begins the lesson again. All its times are those of the game's clock, so a break stops them.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "base/value.h"

class Lesson : public Owner {
public:
    enum Id { L_MOVE, L_ROTATE, L_DROP, L_CLEAR, L_TETRIS, L_HOLD, L_SPECIAL, L_DONE };
    static constexpr int LESSONS = L_DONE, TURNS = 4;
    static constexpr int PRAISE_MS = 1150, RETRY_MS = 250, FELL_MS = 1600, STUCK_MS = 15000;

    Lesson();             // starts a game with the first lesson
    ~Lesson() override;   // takes the hint away; the game goes on
    void skip();          // begins the next lesson; has no effect while the player is being praised
    void start_again();   // the game has ended

    Id step = L_MOVE;                             // L_DONE: the player has finished them all
    bool learned = false;                         // the present lesson; the next one follows by itself
    bool fell = false;                            // the stack reached the top
    bool left_wall = false, right_wall = false;   // touched
    int turns = 0;                                // of the piece, at most TURNS
    Signal<> began, changed;                      // changed: its progress

    void show_hint();   // again, to new views

private:
    void _start_step(Id), _set_up(), _apply_gate(), _complete();
    void _piece_changed(), _locked(), _tick();
    bool _waits_for(Id id) const { return step == id && !learned && !fell; }

    int _last_rot = 0;
    bool _hint = false;
    int64_t _began_ms = 0, _next_ms = 0, _retry_ms = 0;   // on the game's clock; 0: never
};
