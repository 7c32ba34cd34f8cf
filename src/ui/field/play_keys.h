// Play by keys and pad. PlayKeys outlives the views, so a held direction goes on after a change of theme. Turns, the
// first step aside and a drop between two pieces happen at the press itself. All that depends on how long a key is held
// is checked once a frame.
#pragma once
#include "platform/controls/control.h"
#include <map>
#include <set>

class PlayKeys : public Owner {
public:
    static constexpr std::string_view ACTIONS[] = {"move_left", "move_right", "soft_drop", "rotate_cw", "rotate_ccw",
        "hard_drop", "hold_piece", "discard_special", "far_left", "far_right", "next_rotate_cw", "next_rotate_ccw",
        "attack_1", "attack_2", "attack_3", "attack_4", "attack_5", "attack_6", "target_prev", "target_next",
        "special_fire", "revenge", "fire_shot", "vs_super", "vs_taunt", "squad_swap"};

    PlayKeys();
    void play_on(Control& well);                        // keys play while this well is visible and no dialog covers it
    std::function<bool()> free = [] { return true; };   // false while something else on the screen needs the keys

private:
    static constexpr float REPEAT_DAS = 0.3f, REPEAT_ARR = 0.13f, ATK_DAS = 0.2f, ATK_ARR = 0.05f, ROT_DAS = 0.4f,
                           ROT_ARR = 0.04f, DROP_DAS = 0.3f;

    void _on_event(Event&);   // hears events before all controls
    bool _is_typed_on(const Event&);
    void _step(float seconds);
    bool _is_free() const, _is_covered() const;   // covered: a dialog lies over the well
    void _act(float seconds), _pick_target(), _drop(float seconds), _move_aside(), _soft_drop(float seconds);
    void _capture();
    bool _is_new(std::string_view action) const;   // held now, and not at the last capture
    // `das`: seconds to the first repeat; `arr`: between further repeats; `at_once`: the press itself acts, too
    struct Pace {
        float das, arr;
        bool at_once;
    };
    bool _acts(std::string_view action, float seconds, Pace);

    Weak<Control> _well;
    // Actions that were held at the last capture; actions released since then
    std::set<std::string_view> _prev, _let_go;
    bool _covered = false;      // whether a dialog lay over the well at the last step
    int64_t _typed_ms = 0;      // time of the last key in a line that isn't sent yet; 0: there is no such line
    int64_t _types_until = 0;   // until then, keys still belong to the line that the round's start has interrupted
    struct Play {               // state that is reset between two rounds
        std::map<std::string, float, std::less<>> repeat_t;   // seconds to the next repeat, by action
        int move_active = 0;                                  // direction of the auto-shift: -1, 1, or 0 for none
        int64_t das_t = 0, arr_t = 0;   // time at which auto-shift begins, time of its next step; 0: none
        int buf_dx = 0;                 // a step that waits for a piece
        bool buf_hard_drop = false;     // a drop that waits for a piece
        // The piece has not been moved aside yet; set by a signal, since it may come right after the last one
        bool new_piece = false;
        float drop_das = -1;   // seconds until a held key drops the next piece; -1: the key was not pressed during play
        float soft_timer = 0;   // seconds until a held key sinks the piece by one more row
    } _play;
};

// Moves of the player with their sounds, for keys, pads and touch.
void turn_piece(int dir);
bool drop_piece();     // false: nothing fell
void fire_blaster();   // in the ball mode
