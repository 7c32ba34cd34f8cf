// Two players on one device: the set-up, the match and its result. The device lies between them, each half turned to
// its player; or they sit side by side, at one keyboard or with a pad each. LocalVersus holds the match; this class
// shows it, moves it on in time, and ends it when another screen comes.
#pragma once
#include "game/local_versus.h"
#include "ui/kit/screen.h"
#include "ui/solo/two_players_half.h"

class MainScreen;
class TwoPlayersKeys;

class TwoPlayers : public Screen {
public:
    explicit TwoPlayers(MainScreen&);
    ~TwoPlayers() override;
    void open();                                          // with the set-up
    void start(LocalVersus::Rules, bool across);          // across: the device lies between them
    LocalVersus* match() const { return _match.get(); }   // null: none is on

    void build(Control& panel) override;
    void closed() override;
    bool back() override;
    float scale() const override;

private:
    void _begin(), _refresh();
    void _add_half(Control& to, int player);
    std::vector<TwoPlayersHalf::Hint> _hints(int player) const;   // how a player moves, turns and drops
    void _add_hints(Control& to) const;                           // for both players
    void _on_event(Event&);
    void _step(float seconds), _tell(const LocalVersus::Event&);
    void _pause(), _go_on(), _leave();
    void _show_panel();   // the pause, or the result

    MainScreen& _main;
    bool _touched = false;   // the last input came from a finger
    bool _across = false;
    LocalVersus::Rules _rules;
    std::unique_ptr<LocalVersus> _match;
    std::unique_ptr<TwoPlayersKeys> _keys;
    Weak<TwoPlayersHalf> _halves[2];
    Weak<Control> _panel;   // pause or result, over the match
    Wait _frames;
};
