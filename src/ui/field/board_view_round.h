// The state of the player's well that lasts for one round: running effects, and the last place of the falling piece.
// The next round begins with a new WellRound. Timers fall to 0; the `t` of a record grows up to its `dur`.
#pragma once
#include "ui/field/board_view_styles.h"
#include "ui/field/ko_finisher.h"
#include "ui/field/rising_words.h"
#include "ui/field/well_events.h"
#include <bitset>

struct WellRound {
    float _danger = 0;     // danger of a high stack, 0 to 1
    float _death_t = -1;   // seconds since the player was out, -1: the player still plays
    KoFinisher::State _ko;

    // The falling piece glides to its new column.
    float _slide_px = 0;
    int _slide_col = -999, _slide_type = 0;
    float _spawn_t = 0;
    std::string _spawn_style = "default";

    // Blocks that come to rest, and cleared rows
    std::vector<DropFx> _drop_fx;
    std::vector<SettleFx> _settle;
    std::vector<Wobble> _wobbles;
    std::bitset<FieldGrid::W * FieldGrid::H> _wobbling;   // cells of wobbling pieces, which only `_wobbles` draws
    std::optional<Cascade> _cascade;
    std::map<int, float> _flash;   // row: seconds left
    std::vector<ClearFx> _clear_fx;
    // A row of light that falls from a cleared row
    struct Ripple {
        int row = 0;
        float t = 0, dur = 0;
    };
    std::vector<Ripple> _grav_ripple;

    // Over the whole well
    Particles _particles;
    RisingWords _words;
    float _shake = 0;                     // seconds that the shaking still lasts, which are also its strength
    Vec2 _shake_vec, _shake_axis{1, 1};   // the present shift, and its strength in x and y
    // A ring that spreads; t below 0: the ring has not begun
    struct Ring {
        float t = 0, dur = 0;
        Color color;
        float scale = 1;
    };
    std::vector<Ring> _waves;
    float _levelup_t = 0, _starburst_t = 0, _garbage_warn = 0;
    float _vines_t = 0;   // seconds that the vines of the frame stay lit
    float _hit_flash = 0, _hit_alpha = 0.35f;
    Color _hit_color;
    int _special = 0;        // code of the special that hit, 0: none
    float _special_t = 0;    // grows
    float _cap_full_t = 0;   // "INVENTORY FULL", in every mode

    // The rows in which the piece has pushed against a side of the frame, or the columns in which it has hit the floor.
    struct Bump {
        float t = 0;
        std::vector<int> lines;
    };
    Bump _bump_l, _bump_r, _bump_d;

    // A column that an arrow will strike; times are those of the round's clock
    struct Warning {
        int col = 0;
        int64_t from = 0, until = 0;
    };
    Warning _warning;
    // Where a lesson wants the piece
    struct Wanted {
        bool on = false;
        int col = 0, height = 0;
        float t = 0;   // grows
    };
    Wanted _wanted;

    // Ball mode
    float _grace_pop_t = 0, _pierce_glow = 0, _laser_t = 0;
    int _grace_locks_seen = -1, _laser_col = 0;
    // a point of a ball's trail, in cells; t falls to 0
    struct Trace {
        Vec2 p;
        float t = 1;
    };
    std::vector<Trace> _ball_trail;
};
