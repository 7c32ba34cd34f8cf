// A mode that leads rounds by its own rules. `RoundFlow` has at most one, and closes it when the player goes elsewhere
// or another round begins.
#pragma once

class Screen;

class RoundLead {
public:
    virtual ~RoundLead() = default;
    virtual bool round_over(bool) { return false; }   // won; true: it shows the end itself
    virtual bool pause() { return false; }            // true: with its own panel
    virtual bool leave() { return false; }            // by the player, from the round; true: it shows where to
    virtual bool again() { return false; }            // true: it has begun another one
    virtual bool has_way_out() { return false; }      // true: the game screen needs no "✕"
    virtual bool has_panel() { return false; }        // true: beside the own well, at GameView::stage()
    virtual Screen* screen() { return nullptr; }      // its own, beside the game screen
    virtual void close() = 0;                         // nothing of it stays; a second time does nothing
};
