// A round from its start over death and watching to its end, and which screen follows. Hears of everything itself:
// whoever starts a round alone calls Game->start_local_game() and shows the game screen, the rest happens here.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include <array>
#include <optional>
#include <set>
#include <string>
#include <vector>

class MainScreen;
class Countdown;
class RoundLead;

class RoundFlow : public Owner {
public:
    explicit RoundFlow(MainScreen&);
    ~RoundFlow() override;

    bool in_progress = false;   // a game runs in the room
    bool spectating = false;    // this one is watched, not played
    bool watch_mode = false;    // the server has us among the spectators of the room
    bool last_won = false;      // the last round that ended
    // since the program started
    struct {
        int games = 0, wins = 0, quad_games = 0, lines = 0;
        double ppm_sum = 0;
    } session;
    Signal<> changed;
    // A server's rounds follow each other without pause, in one room or several. Such a server must not keep the player
    // from leaving: its rounds take nobody back who has turned away, close nothing, and their ends keep no press off
    bool without_pause() const;
    void player_goes() { _begun = {}; }   // to another room, or begins a round, and is taken to it
    void set_lead(RoundLead*);
    RoundLead* lead() const { return _lead; }

private:
    static constexpr int WATCH_OTHERS_MS = 7000;     // after the own end
    static constexpr int BOWS_MS = 4000;             // from a fight's end to its card
    static constexpr int THREE_ROUNDS_MS = 10'000;   // when they follow each other without pause
    static constexpr int SEATED_MS = 700;            // who comes to watch has given the seat back by then
    static constexpr int STING_MS = 4000;            // then the card of the end has music again
    static constexpr int CHIME_FROM_MS = 4000;       // after the login: who was there before is no news

    // The room's rounds
    void _on_newgame(), _on_endgame(), _on_ingame();
    void _note_begin();
    void _on_seat(), _on_room_changed(), _leave_room();
    void _end_abandoned_round();
    // Any round
    void _on_started(), _on_died(), _on_ended(bool we_won);
    void _count(bool we_won);
    void _keep_result(), _ask_for_name();
    // Who watches
    void _on_spectate_state(bool watching), _on_spectators(const std::vector<std::string>& names);
    void _watch_boards();
    void _chime() const;

    MainScreen& _main;
    RoundLead* _lead = nullptr;
    const std::unique_ptr<Countdown> _countdown;
    struct Round {              // forgotten when the next one begins
        bool counted = false;   // in `session`
        Wait watch_others, bows, music, seated;
    } _round;
    // When the last rounds began, since the player chose the server or room
    std::array<std::optional<int64_t>, 3> _begun;
    std::string _room;
    struct Seat {   // in a room; forgotten with a login or another room
        int64_t entered_ms = 0;
        bool room_unnamed = false;          // its name is still to come
        bool watchers_known = false;        // their first list has come
        std::set<std::string> watchers{};   // keys
    } _seat;
};
