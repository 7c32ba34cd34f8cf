// Opens the card of a player in the room, with connection, rating, statistics, the running game, and buttons to write,
// mute or befriend. Only one card is open at a time. Most of it is filled in when the server answers.
#pragma once
#include "base/signals.h"
#include "ui/kit/popups.h"

class MainScreen;
class PlayerCard;

class ProfileCard : public Owner {
public:
    explicit ProfileCard(MainScreen& main) : _main(main) {}
    // over: the button that opened the card during a game; the card closes when the pointer has left both
    void show_card(int slot, Vec2 at, bool in_game = false, Rect over = {});
    void close();
    PlayerCard* card() const;   // null: none is open

private:
    MainScreen& _main;
    Weak<Popup> _open;
};
