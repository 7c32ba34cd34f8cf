// The screen of a round: the own well as large as the window allows, the panels beside it and everybody else's fields.
// Its parts keep their places through a round (round_layout.h), and read what they show from the game themselves.
// On phones play_area takes the gestures, and the touch bar stands at the foot (touch_controls.h).
#pragma once
#include "ui/field/opponents.h"
#include "ui/field/play_keys.h"
#include "ui/field/round_sounds.h"
#include "ui/kit/screen.h"
#include "ui/play/attack_log.h"

class MainScreen;
class BoardView;
class Hud;
class KeyCard;
struct RoundLayout;
class VersusHud;

class GameView : public Screen {
public:
    explicit GameView(MainScreen&);
    void build(Control& panel) override;
    void opened() override;
    void closed() override;
    bool back() override;
    float scale() const override;

    // Made anew by build()
    BoardView* board_view = nullptr;
    Opponents* opponents = nullptr;
    Hud* hud = nullptr;
    VersusHud* fight = nullptr;      // in the fighting mode, between the wells
    Control* play_area = nullptr;    // holds the parts above; only chat, wheel and buttons lie over it
    Control* touch_foot = nullptr;   // phones: with the touch bar, over the whole width; null elsewhere

    Rect stage() const { return _stage; }   // of the fighters or a mission, within play_area; empty without them

    void show_only_others(bool);      // who is out may see the others larger, until the next round
    bool watching() const;            // the own well is not shown
    void clear_logs();                // attacks and chat
    const Control* way_out() const;   // the buttons that leave the round
    void refresh();                   // brings places and buttons up to date
    void open_key_card();             // pauses a round alone
    void pause_by_itself();   // the same when the player didn't ask for it: his presses are ignored for a moment
    void count_swipe();       // the hint for swipes goes after a few of them

private:
    void _arrange();
    RoundLayout _layout(float corner) const;   // corner: the width that _place_corner() returns
    float _place_corner(), _ways_height() const;
    void _put_ways_below(Rect& panel), _place_swipe(Rect others, Rect attacks, bool tall);
    Rect _watched_stage(float corner) const;
    void _add_buttons(Control& panel);
    void _on_event(Event&), _on_stick(const Event&);
    void _pause_unseen();       // pauses a round alone while another window has the focus
    bool _round_runs() const;   // in the room, or our own; no replay

    MainScreen& _main;
    PlayKeys _keys;
    RoundSounds _sounds;
    AttackLog::Kept _attack_lines;
    std::shared_ptr<Opponents::Kept> _others_kept = std::make_shared<Opponents::Kept>();
    AttackLog* _attacks = nullptr;
    Control *_root = nullptr, *_raid = nullptr, *_swipe = nullptr;
    Strip* _ways = nullptr;   // the buttons that leave the round: below the attacks, on phones in the corner
    Button *_exit_btn = nullptr, *_stop_btn = nullptr, *_partyline_btn = nullptr;
    Weak<KeyCard> _key_card;
    Rect _stage;
    int _swipes = 0;
    int _seats = 0;   // how many others the round began with
    bool _only_others = false, _wheel_by_stick = false;
    bool _unseen = false;   // another window has the focus
    bool _plays = false;    // there was a piece to steer in the last frame
    Weak<Control> _break;   // an empty control, from a round's last piece to the next round's first
};
