// What moves and shines, and how a field is shown: the part of the settings that views ask for while they draw.
// `Settings` has these values, too; they are changed there.
#pragma once
#include <string>

struct EffectValues {
    bool effects_enabled = true;   // master switch
    bool fx_hard_drop = true, fx_combo = true, fx_settle = true, fx_cascade = true, fx_level = true, fx_opp_hit = true,
         fx_ghost = true;
    bool fx_piece_glow = true, fx_spawn = true, fx_grid_glow = true, fx_jelly = true, fx_hold_idle = true,
         fx_odometer = true;
    bool crt_effect = false, bg_effects = true;
    int ambience = 2;             // 0 off, 1 subtle, 2 full
    float ambience_mul() const;   // strength of decorative movement: 0, 0.55 or 1
    bool lively() const { return effects_enabled && ambience > 0; }
    int backdrop_hue = 0;   // degrees, -30 to 30
    bool smooth_fall = true, smooth_slide = true;
    bool screen_shake = true, special_glow = true;

    bool field_lite = false, multimesh_field = false, multimesh_keep_skins = true;
    bool mono_garbage = false;
    std::string mono_garbage_color;   // "808080"; empty: the view's own
    std::string cos_ghost_color;      // "ff6ec7"; empty: that of the piece
    int next_preview_size = 0;        // 0 to 2
    bool next_in_well = false;
};
const EffectValues& effects();   // effects().ambience
