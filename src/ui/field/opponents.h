// Everybody else's fields, beside the own well: as a grid, a duel, a spectator's band, around a raid's boss, or one alone.
// Where a mode has no opponents, its best scores or the god of the star trials take their place.
#pragma once
#include "game/game.h"
#include "platform/control.h"
#include "ui/field/ko_finisher.h"

class Opponents : public Control {
public:
    Opponents();
    ~Opponents() override;

    Signal<int, Rect> profile_requested;           // seat, its title bar on the screen: shows the player's card

    // Places. "Global" counts as scene.root() does.
    int slot_at_global(Vec2) const;                // 0: none
    Vec2 slot_center_global(int slot) const;       // the view's middle for a seat that isn't shown
    Rect slot_rect_local(int slot) const;          // its cells alone; empty for a seat that isn't shown
    Rect slot_area_local(int slot) const;          // with its title, on the way to its place; empty likewise
    float grid_need_w(float avail_w) const;        // what the plain grid would use of that width; -1: another layout shows
    struct Gap { float left = 0, right = 0; };     // on the screen
    Gap versus_spectator_band() const;             // between the two fields of a watched match; both 0: there is none
    float versus_field_left() const, versus_field_outer_left() const;   // on the screen; outer: with its frame

    // Marks over the fields
    void flash_slot(int slot);
    void play_ko(int slot, KoFinisher::State);
    void raid_boss_hit(int amount, const std::string& kind);   // "break" (of a shield), "absorbed", "hull"
    void raid_boss_shake(float seconds);

    // The god of the star trials
    void set_story_god(Picture hero, Picture roar, Color accent), clear_story_god();
    void story_god_react(), story_god_rage();

protected:
    void draw(Canvas&) override;
};
