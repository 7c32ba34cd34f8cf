// The opponents' fields, beside the player's own well: as a grid, a duel, a spectator's band, a raid with its boss, or
// a single field. In modes without opponents, the best scores or the god of the star trials take their place.
//
// Each seat's field is a control that draws anew only when it has changed (opponents_field.h). draw() puts the fields
// in their places; marks lie on a layer of their own, so that a pulsing mark doesn't make the fields draw again.
//
// opponents.cpp        seats, titles, drawing, questions about places
// opponents_step.cpp   all that changes with time
// opponents_marks.cpp  marks over the fields
// opponents_layout.h   the places themselves
#pragma once
#include "net/net.h"
#include "platform/controls/controls.h"
#include "ui/field/ko_finisher.h"
#include "ui/field/opponents_field.h"
#include "ui/field/opponents_layout.h"

class GodBox;

class Opponents : public Control {
public:
    struct Kept {                     // state that a change of theme must not lose
        int zoomed = 0, winner = 0;   // seats
        // The god of the star trials
        struct {
            Picture hero, roar;
            Color accent;
        } god;
    };
    explicit Opponents(std::shared_ptr<Kept> = std::make_shared<Kept>());
    ~Opponents() override;

    Signal<int, Rect> profile_requested;   // asks for a player's card: the seat, and its title bar on the screen

    bool shows_fields() const;   // false: the view shows the scores of a solo mode
    // Size of the cells in the player's own well, the limit for all fields; 0: the own well isn't shown
    void set_own_cell(float);

    // Places. Those called "global" are measured in scene.root().
    int slot_at_global(Vec2) const;   // 0: none
    // Presses a title bar at this point or close to it, as a finger is wide; false: there is none
    bool press_title_at_global(Vec2);
    // The middle of the field; for a seat that isn't shown, the middle of the view
    Vec2 slot_center_global(int slot) const;
    Rect slot_rect_local(int slot) const;   // the field without its frame; empty for a seat that isn't shown
    Rect watched_stage() const;   // the space on the screen for the fighters of a watched match; empty: there is none

    // Marks over the fields
    void flash_slot(int slot);
    void play_ko(int slot, KoFinisher::State);
    void raid_boss_hit(int amount, const std::string& kind);   // "break" (of a shield), "absorbed", "hull"
    void raid_boss_shake(float seconds);

    // The god of the star trials
    void set_story_god(Picture hero, Picture roar, Color accent);
    void clear_story_god();
    void story_god_rage();

protected:
    void draw(Canvas&) override;

private:
    static constexpr int BOSS = RAID_BOSS;

    struct Seat {
        OpponentField* field;
        Button* title;
        std::optional<Rect> area{};   // the present area, which glides to its place; none: the field is placed at once
        FieldPlace place{};           // as last drawn
        bool shown = false;
        float impact = 0;   // seconds left of the last hit
        float danger = 0;   // 0 to 1
        KoFinisher::State ko{};

        void shift(Vec2 by) const { field->set_shift(by), title->set_shift(by); }   // for shakes
    };
    std::map<int, Seat> _seats;   // the seats of Game->opp_fields
    Control *_fields, *_titles;   // layers; the marks lie between the two
    Drawing* _marks;
    GodBox* _god;

    // ---- opponents.cpp
    static constexpr int ZOOM_CLICK_WAIT_MS = 120, ZOOM_PAD_WINDOW_MS = 200;

    void _connect();
    void _add_seat(int slot), _remove_seat(int slot);
    void _clear_round();
    static bool _is_raid() { return Net->raid_active || Replay->playing_raid; }
    static bool _is_boss(int slot) { return slot == BOSS && _is_raid(); }
    void _draw_waiting(Canvas&) const;
    FieldsLayout _layout() const;
    int _zoomed() const;   // seat whose field is shown alone, or 0
    // Where an area is now, and where it glides to
    struct Way {
        Rect now, to;
    };
    void _show(int slot, const Way&, bool duel);
    OpponentField::Content _content(int slot, const FieldPlace&) const;
    void _place_title(int slot, Seat&, bool duel);
    std::string _title(int slot) const;
    Look _title_look(int slot, float size) const;
    void _attack(int slot), _ask_profile(int slot);
    void _on_event(Event&), _on_first_look(const Event&);
    void _toggle_zoom(Vec2 at);
    int _slot_at(Vec2) const;

    const std::shared_ptr<Kept> _kept;
    int64_t _last_pad_ms = -100'000;   // some pads send mouse clicks as well
    Wait _zoom_click;
    float _own_cell = 24;

    // ---- opponents_step.cpp
    static constexpr float IMPACT_DUR = 0.4f, BOSS_FLASH = 0.35f, REVENGE_FLASH = 0.7f, DYING_DUR = 0.7f,
                           POP_DUR = 1.15f;
    static constexpr int BOSS_LIT_MS = 450;

    struct Beat {   // a beat that comes every `every` seconds
        float every, t = 0;
        bool passes(float seconds) {
            if ((t += seconds) < every) return false;
            t = 0;
            return true;
        }
    };
    struct Dying {   // a field that bursts because its player has left
        struct Part {
            Vec2 pos, vel;
            float life = 0, max = 1, size = 0;
        };
        Rect rect;
        Color color;
        float t = 0;
        std::vector<Part> parts;
    };
    void _step(float seconds);
    void _look_at_pointer();
    void _step_content(float seconds), _step_hits(float seconds), _step_target(float seconds),
        _step_danger(float seconds), _step_boss(float seconds), _step_dying(float seconds), _step_places(float seconds);
    void _burst(Rect, Color);
    static float _boss_shake();   // how far the boss' field shakes because of his damaged hull; 0: it is still

    bool _content_changed = false;
    Beat _content_beat{0.025f}, _backdrop_beat{0.05f}, _pulse_beat{0.033f}, _danger_scan{0.1f}, _danger_beat{0.033f},
        _boss_beat{0.033f};
    std::string _panel_news;
    Vec2 _pointer;         // at the last step, on the screen
    int _pointed_at = 0;   // seat whose title is under the pointer
    std::vector<Dying> _dying;

    // ---- opponents_marks.cpp
    // A damage number that rises over the boss
    struct Pop {
        std::string text;
        Color color;
        bool big;
        float t = 0;
    };
    void _set_target(int slot), _set_revenge(int slot);
    void _hit(int slot);
    void _draw_marks(Canvas&);
    void _draw_danger(Canvas&, Rect field, float danger) const, _draw_target(Canvas&, const FieldPlace&) const,
        _draw_reticle(Canvas&) const, _draw_revenge(Canvas&, Rect title) const,
        _draw_boss_hits(Canvas&, Rect field) const;
    static void _draw_dying(Canvas&, const Dying&);

    int _target = 0, _revenge_slot = 0, _flash_slot = 0;           // seats, 0: none
    float _pulse = 0, _revenge_pulse = 0, _danger_t = 0;           // clocks of the pulsing marks
    float _revenge_flash_t = 0, _flash_t = 0, _boss_flash_t = 0;   // seconds left
    std::optional<Vec2> _reticle;                                  // the target mark while it moves to the target
    Color _boss_flash_col;
    std::vector<Pop> _boss_pops;
    int64_t _boss_hit_ms = -100'000, _boss_shake_until = 0;
};
