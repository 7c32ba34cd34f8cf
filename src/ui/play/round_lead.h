// A mode that leads rounds by its own rules. `RoundFlow` has at most one, and closes it when the player goes elsewhere
// or another round begins.
#pragma once

class Screen;

class RoundLead {
public:
    virtual ~RoundLead() = default;
    virtual bool round_over(bool) { return false; }   // argument: won; true: the mode shows the end itself
    virtual bool pause() { return false; }            // true: the mode shows its own panel
    virtual bool leave() { return false; }         // the player leaves the round; true: the mode shows the next screen
    virtual bool again() { return false; }         // true: the mode has begun another round
    virtual bool has_way_out() { return false; }   // true: the game screen needs no "✕"
    virtual bool has_panel() { return false; }     // true: beside the own well, at GameView::stage()
    virtual Screen* screen() { return nullptr; }   // the mode's own screen, besides the game screen
    virtual void close() = 0;                      // removes all that the mode shows; a second call does nothing
};
