// Play by keys and pad. PlayKeys outlives the views, so a held direction goes on after a change of theme. What must act at
// once (turns, the first step aside, a drop between two pieces) acts on the press; what depends on holding a key is looked
// up once a frame.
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
    std::function<bool()> free = [] { return true; };   // nothing else on the screen wants the keys now

private:
    static constexpr float REPEAT_DAS = 0.3f, REPEAT_ARR = 0.13f, ATK_DAS = 0.2f, ATK_ARR = 0.05f, ROT_DAS = 0.4f,
                           ROT_ARR = 0.04f, DROP_DAS = 0.3f;

    void _on_event(Event&);   // before all controls
    bool _is_typed_on(const Event&);
    void _step(float seconds);
    bool _is_free() const, _is_covered() const;   // covered: by a dialog
    void _act(float seconds), _pick_target(), _drop(float seconds), _move_aside(), _soft_drop(float seconds);
    void _capture();
    bool _is_new(std::string_view action) const;   // held now, and not at the last capture
    // seconds to the first repeat and between the others; does the press itself act?
    struct Pace {
        float das, arr;
        bool at_once;
    };
    bool _acts(std::string_view action, float seconds, Pace);

    Weak<Control> _well;
    std::set<std::string_view> _prev, _let_go;                // actions held at the last capture, and let go since
    bool _covered = false;                                    // by a dialog, at the last step
    int64_t _typed_ms = 0;                                    // the last key of a line that isn't sent yet; 0: none
    int64_t _types_until = 0;                                 // the round began in the middle of that line
    struct Play {                                             // forgotten between two rounds
        std::map<std::string, float, std::less<>> repeat_t;   // seconds to the next repeat, by action
        int move_active = 0;                                  // direction of the auto-shift: -1, 1, or 0 for none
        int64_t das_t = 0, arr_t = 0;   // when auto-shift begins, when its next step is due; 0: not running
        int buf_dx = 0;                 // a step that waits for a piece
        bool buf_hard_drop = false;     // a drop that waits for a piece
        bool new_piece = false;         // one that hasn't been moved aside yet; by signal, as it may come without a gap
        float drop_das = -1;            // seconds to the next drop of a held key; -1: it wasn't pressed in play
        float soft_timer = 0;           // seconds to the next row of a held key
    } _play;
};

// Acts of the player with their sounds, for keys, pads and fingers alike.
void turn_piece(int dir);
bool drop_piece();     // false: nothing fell
void fire_blaster();   // of Orbit
