// The way into a fight: the film before the first one, the card with both fighters, the count, and back if nothing
// comes of it. On a server it follows the room; a training asks for the same by itself. From the card to the first
// piece the board stands ready behind it, and no other screen comes between.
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

    bool there = WebLite::has("pugilox");   // this build has fights: challenges may come
    MatchWait wait;                         // for an opponent

    void play_film();            // for who wants to see it again
    bool film_waits = false;     // a match that begins now comes without it, and the next one has it
    void after_film(Action<>);   // at once, unless one runs
    // format: "BEST OF 3"; on_press: who doesn't want to wait
    struct Card {
        std::string format{};
        Action<> on_back{}, on_press{};
    };
    void open_card(Card);
    void count(int left);                                   // 3, 2, 1; 0: the first piece
    void close();                                           // nothing of it stays
    bool holding_board() const { return _state != none; }   // the room's screen doesn't come between

    // pugilox_room.cpp
    void pick(const std::string& fighter);   // from now on; "random": another one for each match
    void add_buttons(Control& to);           // of a room
    static std::string cpu_level_name(int level);

private:
    static constexpr int CARD_MS = 12'000, HANDOVER_MS = 6000;   // and no game: back to the room

    void _on_mode(bool on), _on_started();
    void _look_at_room();   // a match room with two players: the card comes
    void _open_match();     // on a server
    void _show_card();
    void _back_to_room(), _give_up();   // there the same match doesn't come again by itself
    static bool _may_fight();           // seated in a room for fights, and nothing runs
    static std::vector<Markup> _tips();
    static void _choose_fighter();

    MainScreen& _main;
    enum { none, card, handed_over } _state = none;
    bool _fought = false;   // in this room; the next match is announced by its count
    int _left = -1;         // of the count
    Card _what;
    Action<> _after_film;
    Weak<VersusIntro> _card;
    Weak<Film> _film;
    Wait _fallback;
    Soon _look{this, [this] { _look_at_room(); }};
};
