// One player's half of the screen, in his own direction: his well with all that happens in it, what comes next, and his
// buttons. For a player who sits across, TwoPlayers turns the whole half.
//
// two_players_half.cpp     places, buttons, the layers of the well, the panel beside it
// two_players_effects.cpp  what events look like, and the field of who has lost
#pragma once
#include "platform/controls/controls.h"
#include "ui/field/board_view_styles.h"
#include "ui/field/rising_words.h"
#include "ui/field/well_events.h"
#include "ui/solo/two_players_finger.h"

class TwoPlayersHalf : public Control {
public:
    // shown before the play: "Turn", "Tap"
    struct Hint {
        std::string what, how;
    };
    // signs: keys that do the same as the buttons; seam: height of the strip at the top where no finger counts
    struct Hands {
        std::vector<Hint> hints{};
        std::vector<std::string> signs{};
        float seam = 0;
    };

    TwoPlayersHalf(LocalVersus&, int player, Hands);
    void show(const LocalVersus::Event&);   // that concerns this player
    void step(float seconds);

protected:
    void arrange() override;
    void draw(Canvas&) override;

private:
    const LocalVersus::Player& _me() const { return _match.players[_player]; }
    bool _has_piece() const { return _me().piece.type != 0; }

    // ---- two_players_half.cpp
    void _on_pointer(Event&);
    void _add_button(const char* text, Fn deed);
    void _draw_head(Canvas&) const, _draw_ground(Canvas&) const, _draw_stack(Canvas&) const, _draw_piece(Canvas&) const,
        _draw_count(Canvas&) const;
    void _draw_danger(Canvas&) const, _draw_shield(Canvas&) const, _draw_blackout(Canvas&) const;
    void _draw_side(Canvas&) const;
    float _mini() const, _boxes_height() const;   // a cell of the pieces beside the well; height of all boxes there

    LocalVersus& _match;
    const int _player;
    const Color _accent;
    const Hands _hands;
    TwoPlayersFinger _finger{_match, _player};
    std::vector<Button*> _buttons;      // the lowest first
    std::vector<std::string> _labels;   // words on the buttons, without the key
    FieldGrid _grid;
    Vec2 _band;   // size of the frame around the field, on each side
    Rect _side;   // the room beside the well: from the field's top down to the buttons

    // ---- two_players_effects.cpp
    void _show_clear(const LocalVersus::Event&), _burst(const std::vector<int>& rows);
    void _notice(std::string text, Color, int strength);
    void _draw_events(Canvas&), _draw_outcome(Canvas&) const;

    Particles _particles;
    std::optional<Cascade> _cascade;
    std::vector<Wobble> _wobbles;
    std::vector<ClearFx> _clears;
    std::vector<DropFx> _drops;
    RisingWords _words;
    float _flash = 0, _hit = 0, _level_flash = 0, _starburst = 0;   // each falls to 0
};
