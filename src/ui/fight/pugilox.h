// The way into a fight: the film before the first fight, the card with both fighters, the count, and the way back if no
// fight begins. On a server the room decides when that happens; a training calls the same functions. From the card on
// the game screen stands ready behind it, and no other screen shows before the first piece.
//
// pugilox.cpp       film, card, count
// pugilox_room.cpp  what a player chooses in a room: his fighter and the CPU fighter's level; the card's tips
#pragma once
#include "core/web_lite.h"
#include "ui/fight/match_wait.h"

class Film;
class VersusIntro;
class Control;
struct Markup;

class Pugilox : public Owner {
public:
    explicit Pugilox(MainScreen&);
    ~Pugilox() override;

    bool there = WebLite::has("pugilox");   // whether this build has fights; without them no challenge is accepted
    MatchWait wait;                         // the search for an opponent

    void play_film();            // also for players who want to see the film again
    bool film_waits = false;     // a match that begins now comes without the film, and the next one shows it
    void after_film(Action<>);   // runs the action at once, or at the end of a running film
    // format: "BEST OF 3"; on_press: the player pressed something, to shorten the count
    struct Card {
        std::string format{};
        Action<> on_back{}, on_press{};
    };
    void open_card(Card);
    void count(int left);   // 3, 2, 1; 0: the first piece
    void close();           // takes film and card away
    // A match is about to begin: the room's screen must not show
    bool holding_board() const { return _state != none; }

    // pugilox_room.cpp
    void pick(const std::string& fighter);   // fighter of all matches from now on; "random": another one for each match
    void add_buttons(Control& to);           // to a room: the player's fighter, the CPU fighter's level
    static std::string cpu_level_name(int level);

private:
    // Without a game after that time the player is back in the room
    static constexpr int CARD_MS = 12'000, HANDOVER_MS = 6000;

    void _on_mode(bool on), _on_started();
    void _look_at_room();   // a match room with two players: the card comes
    void _open_match();     // on a server
    void _show_card();
    void _back_to_room(), _give_up();   // the room then doesn't open the same match again
    static bool _may_fight();           // seated in a room for fights, and nothing runs
    static std::vector<Markup> _tips();
    static void _choose_fighter();

    MainScreen& _main;
    enum { none, card, handed_over } _state = none;
    std::string _lost_room;   // where the line broke
    bool _fought = false;     // a match has ended in this room: only a count opens the next one
    int _left = -1;           // seconds of the count; -1: it hasn't begun
    Card _what;
    Action<> _after_film;
    Weak<VersusIntro> _card;
    Weak<Film> _film;
    Wait _fallback;
    Soon _look{this, [this] { _look_at_room(); }};
};
