// The card of a player in the room: who it is, where and how well connected, rating, statistics, the game being played,
// and what one can do about it. One is open at a time; the server fills it in.
#pragma once
#include "base/signals.h"
#include "ui/kit/popups.h"

class MainScreen;
class PlayerCard;

class ProfileCard : public Owner {
public:
    explicit ProfileCard(MainScreen& main) : _main(main) {}
    // `over`: the bar or button that asked for it in a game; the card closes when the pointer has left both.
    void show_card(int slot, Vec2 at, bool in_game = false, Rect over = {});
    void close();
    PlayerCard* card() const;   // null: none is open

private:
    MainScreen& _main;
    Weak<Popup> _open;
};
