// A round from its start over death and watching to its end, and which screen follows. This class hears of rounds
// itself: whoever starts a solo round calls Game->start_local_game() and shows the game screen, the rest happens here.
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
    bool spectating = false;    // the room's game is watched, not played
    bool watch_mode = false;    // the server has us among the spectators of the room
    bool last_won = false;      // the last round that ended
    // since the program started
    struct {
        int games = 0, wins = 0, quad_games = 0, lines = 0;
        double ppm_sum = 0;
    } session;
    Signal<> changed;
    // True while a server's rounds follow each other without pause, in one room or several. Such rounds must not hold
    // the player: they don't bring back who has left the game screen, close no dialogs, and after their ends each press
    // counts
    bool without_pause() const;
    void player_goes() { _begun = {}; }   // to a room or into a round by choice: the next round may show its screen
    void set_lead(RoundLead*);
    RoundLead* lead() const { return _lead; }

private:
    static constexpr int WATCH_OTHERS_MS = 7000;     // after the own end
    static constexpr int BOWS_MS = 4000;             // from a fight's end to its card
    static constexpr int THREE_ROUNDS_MS = 10'000;   // when they follow each other without pause
    static constexpr int SEATED_MS = 700;            // by then, who came to watch has given the seat back
    static constexpr int STING_MS = 4000;            // the jingle of the end, before music plays again
    static constexpr int CHIME_FROM_MS = 4000;       // after entering a room: players who were there before are no news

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
        bool room_unnamed = false;          // the room's name is still to come
        bool watchers_known = false;        // the first list of watchers has come
        std::set<std::string> watchers{};   // keys of their names
    } _seat;
};
