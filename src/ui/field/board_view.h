// The player's own well: the field with everything that happens in it. The well is drawn anew only while something moves.
// Input comes from PlayKeys and the touch controls, sounds from RoundSounds; this view only shows.
//
// Signals of the game start a timer or add a record, the step of each frame lets time pass, and drawing only reads.
// Effects have random numbers of their own, never those of the rules.
//
// board_view_round.h           state that lasts for one round
// board_view.cpp               creation, signals, layout, the order of all layers
// board_view_step.cpp          all that changes with time
// board_view_places.cpp        the gliding piece, functions that tell places
// board_view_field.cpp         the settled blocks: kept picture, cascade, wobbles, grid
// board_view_death.cpp         the field of a player who is out, a hint of the next piece
// board_view_ball.cpp          ball mode
// board_view_effects.cpp       effects for events of the game
// board_view_clears.cpp        cleared rows
// board_view_drops.cpp         hard drops, settling, new pieces
// board_view_special_hits.cpp  effects of specials that hit, places of the touch assist
#pragma once
#include "net/net.h"
#include "platform/controls/control.h"
#include "ui/field/board_view_round.h"

class BoardView : public Control, WellRound {
public:
    static constexpr int W = FieldGrid::W, H = FieldGrid::H;

    BoardView();
    ~BoardView() override;

    FieldGrid grid;   // where the field was drawn last, shakes included

    Signal<int, Rect> profile_requested;   // asks for a player's card: the seat, and its title bar on the screen

    void play_ko(KoFinisher::State);   // a finisher over the field
    void emote(const std::string& text);
    static float cell_in(Vec2 size);    // side of a cell if the view has this size
    bool press_title_at_global(Vec2);   // presses the title bar; false: it isn't at this point
    void keep_title_off(Rect);          // the area, in this view, that covers the beginning of the title bar
    Rect board_rect_global() const;     // the field on the screen; the whole view until the field has been drawn
    Rect field_rect_local() const;
    Rect field_outer_rect_local() const;    // the field with its frame
    Rect active_piece_rect_local() const;   // empty without a piece
    int assist_at_global(Vec2) const;       // the suggested place next to a point of the field, or -1
    Map prof() const;   // for measurements: how the last drawing was made, how long it took, and which effects run
    static std::string ordinal(int);   // "1st"

protected:
    void draw(Canvas&) override;

private:
    // ---- board_view.cpp
    static constexpr float NAME_BAR_GAP = 6, BAR_HEIGHT = 24, TOP = 40, MARGIN = 6, LEAST_TITLE = 60;
    static constexpr float FULL_NOTICE = 1.4f;   // seconds

    // The player whose well is shown
    struct Shown {
        int slot = 1;
        std::string title;
        Color accent;
    };
    // width of a frame that goes round the field: beside and above it
    struct Band {
        float side = 0, top = 0;
    };
    void _connect();
    void _reset_round();
    Shown _shown() const;
    bool _has_piece() const { return Game->active.type != 0; }
    int _own_slot() const;          // whose card the title bar opens
    Band _lay_out(float density);   // sets `grid`
    void _draw_ground(Canvas&, Rect panel) const;
    void _draw_frame(Canvas&, Rect panel, Band, const Shown&) const;
    void _draw_title(Canvas&, float frame_top, const Shown&);
    void _draw_target_marker(Canvas&, Rect panel) const;
    void _draw_field(Canvas&);
    void _draw_ghost_piece(Canvas&) const, _draw_active_piece(Canvas&);
    void _draw_events(Canvas&, Rect frame, Color accent);
    void _draw_danger(Canvas&, Rect panel) const, _draw_counters(Canvas&) const;
    void _draw_full_notice(Canvas&, std::string_view text, std::string_view hint) const, _draw_paused(Canvas&) const;

    Rect _title_bar;       // as last drawn
    Rect _title_covered;   // the part that something else covers

    // ---- board_view_step.cpp
    static constexpr int DANGER_START = 15;   // height of the stack, in rows, above which the well glows

    void _step(float seconds);
    void _step_effects(float seconds), _step_ball(float seconds), _step_wobbles(float seconds),
        _step_danger(float seconds);
    void _look_at_pointer();   // checks whether the pointer is over the title bar
    void _emit_own_profile();

    bool _bar_hover = false, _paused = false;   // at the last step
    Vec2 _pointer;                              // on the screen, at the last step
    int64_t _draw_us = 0, _field_us = 0;        // how long the last drawing took; its settled blocks alone
    // How the settled blocks were painted: "death", "cascade", "mmesh", "live", "repaint", "build", "blit"
    std::string_view _way;
    int _plain_cells = 0, _single_cells = 0;   // blocks painted in the way "mmesh": plain ones, others

    // ---- board_view_places.cpp
    static constexpr float SLIDE_CELLS_PER_SEC = 15;

    void _update_slide(float seconds);
    float _fall_shift() const;   // how far the falling piece has moved between two rows, in units
    Vec2 _piece_shift() const { return {_slide_px, _fall_shift()}; }
    static Vec2 _piece_middle();   // the middle of the piece's cells, in cells

    // ---- board_view_field.cpp
    static constexpr float STACK_MARGIN = 3;
    static constexpr size_t CASCADE_ROWS = 2;   // least number of rows that cascade

    struct StackKey {   // all that the kept picture depends on
        Field field{}, garbage{};
        std::bitset<W * H> hidden;
        float cell = 0, density = 0;
        BlockLook look;
        bool operator==(const StackKey&) const = default;
    };
    void _start_cascade(const std::vector<int>& rows);   // to be called when the rows have left the field
    void _start_wobble(const FieldCells&);
    void _draw_grid(Canvas&) const, _draw_wobbles(Canvas&) const, _draw_brand_fx(Canvas&) const;
    void _draw_kept_stack(Canvas&), _draw_plain_stack(Canvas&);
    void _paint_stack(Canvas&, const FieldGrid&, bool with_specials) const;
    bool _field_has_special() const, _has_brand_fx() const, _skin_animated() const;
    bool _has_plain_cells() const;   // true if neither theme nor skin changes how the blocks look

    Target _stack;                        // picture of the settled blocks
    std::optional<StackKey> _stack_key;   // all that the picture in `_stack` depends on
    std::optional<Field> _field_before;   // as drawn last

    // ---- board_view_death.cpp
    static constexpr LostField LOST{.fills = 2, .glows = 1.6f, .darkens = 0.7f};

    void _draw_death(Canvas&) const, _draw_next_in_well(Canvas&) const;

    // ---- board_view_ball.cpp
    static constexpr float PIERCE_FADE = 0.45f, LASER_DUR = 0.55f;

    void _draw_seam(Canvas&) const, _draw_ball_mode(Canvas&);
    void _draw_shots(Canvas&) const, _draw_aim(Canvas&) const, _draw_laser(Canvas&) const,
        _draw_pips(Canvas&, Color ball) const;
    void _draw_balls(Canvas&, Color, float boost) const, _draw_grace(Canvas&, Color);
    Vec2 _cell_point(Vec2 cells) const { return grid.origin + cells * grid.cell; }

    // ---- board_view_effects.cpp
    static constexpr float STARBURST_DUR = 0.7f, BUMP_DUR = 0.26f, LEVELUP_DUR = 0.6f, VINES_DUR = 0.7f,
                           GARBAGE_WARN_DUR = 0.5f, HIT_FLASH_DUR = 0.4f;
    static constexpr int HIT_FLASH_GAP_MS = 500;   // more than two flashes a second harm some people

    enum class Side { left, right, floor };
    void _on_lines(int count, const std::vector<int>& rows);
    void _on_clear_notice(const std::string& text, const std::string& kind, int level);
    void _on_level_up(int level);
    void _on_garbage(int count);
    void _on_special(int code, bool incoming);
    void _on_piece_kicked(int dx, int dy), _on_move_blocked(int dx, int dy);
    void _on_story_telegraph(int col, int dur_ms);
    void _on_tut_hint(bool active, int col, int height);
    void _on_player_died();
    void _shake_by(float strength, Vec2 axis);
    void _add_waves(Color, float scale, int rings);
    void _shatter_garbage();
    std::vector<int> _touching(Side) const;
    void _draw_hit_flash(Canvas&) const, _draw_waves(Canvas&) const, _draw_grav_ripple(Canvas&) const,
        _draw_levelup(Canvas&) const;
    void _draw_telegraph(Canvas&) const, _draw_tut_ghost(Canvas&) const, _draw_garbage_warn(Canvas&) const;
    void _draw_bump_segments(Canvas&, Color accent, Rect frame) const;
    void _draw_bump(Canvas&, const Bump&, Side, Color accent, Rect frame) const;

    int64_t _hit_flash_ms = -HIT_FLASH_GAP_MS;   // when the last flash began, even if in an earlier round

    // ---- board_view_clears.cpp
    static constexpr float FLASH_DUR = 0.28f;

    // Starts a cascade, a flash or the player's own style; true: a cascade
    bool _show_clear(const std::vector<int>& rows);
    void _draw_flash(Canvas&) const;

    // ---- board_view_drops.cpp
    static constexpr float SPAWN_DUR = 0.2f;

    void _on_hard_dropped(const FieldCells&, int distance), _on_piece_settled(const FieldCells&), _on_piece_spawned();
    void _draw_spawn_fx(Canvas&, float left, Vec2 moved) const;   // over the new piece

    // ---- board_view_special_hits.cpp
    static constexpr float SPECIAL_DUR = 0.55f;

    void _draw_special_fx(Canvas&, float part) const;   // part: of the effect's time, 0 to 1
    void _draw_assist(Canvas&) const;
    bool _assist_on() const;   // the touch assist has places to show
};
