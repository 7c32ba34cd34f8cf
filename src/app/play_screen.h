// A round from its first piece to the next round: own well, panels and opponents over the theme's backdrop.
// Alone it is played against CPU players; with a room on the network, whenever a second player is there.
#pragma once
#include "app/key_card.h"
#include "app/room.h"
#include "app/round_fx.h"

struct PlayOptions {
    int cpu_players = 5;
    bool specials = true;
    bool greeting = false;                         // the first round waits until the player has seen the keys
    bool host = false;                             // for other players on this network
    std::string join{};                            // "address" or "address:port" of such a host
    int port = Protocol::PORT_ZELVARIN;
};
PlayOptions play_options(const std::vector<std::string>& arguments);

class PlayScreen : public Control {
public:
    explicit PlayScreen(PlayOptions);

    int port() const { return _room ? _room->port() : 0; }   // where others join
    Signal<> round_over;

protected:
    void arrange() override;

private:
    void _build();
    void _scale();
    void _start_round();
    void _on_ended(bool we_won);
    void _count_down(int seconds);                 // to the next round
    void _on_event(Event&);
    void _refresh();                               // the card that says what is going on

    PlayOptions _options;
    std::unique_ptr<Room> _room;                   // none: alone
    std::unique_ptr<RoundFx> _fx;
    BoardView* _well = nullptr;
    Opponents* _opponents = nullptr;
    Control *_numbers = nullptr, *_attacks = nullptr, *_message = nullptr;
    Label *_title = nullptr, *_line = nullptr;
    std::string _result;                           // of the round that has just ended
    int _seats = 0;                                // of the others, as the round began
    int _seconds_left = 0;
    Wait _next_round;
};
