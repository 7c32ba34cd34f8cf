// The zodiac trials: the map, a god's appearance, the fight, and what follows a fight. Only this class writes how far
// the player has come. build() makes the present view from the members here, so a new theme, language or size keeps it.
#pragma once
#include "ui/frame/theme_guest.h"
#include "ui/kit/screen.h"
#include "ui/play/round_lead.h"
#include "ui/trials/zodiac_slides.h"

class ZodiacTrials : public Screen, public RoundLead {
public:
    explicit ZodiacTrials(MainScreen&);
    void start();   // shows the map; the first time the story before it

    void build(Control& panel) override;
    bool back() override;
    float scale() const override;

    bool round_over(bool won) override;
    Screen* screen() override { return this; }
    void close() override;

private:
    enum State { closed, map, show, fight };
    void _refresh();   // builds the panel anew
    void _on_event(Event&);
    void _show_map(), _choose(int target), _tell(ZodiacSlides::Kind);
    // back: what follows when the player leaves early; empty: the same as `then`
    void _play(std::unique_ptr<StarShow>, Fn then, Fn back = {});
    void _step(float seconds);
    void _fight(), _show_god(bool announce);
    void _mark_height();   // draws the line up to which a god wants the stack
    void _show_outcome(bool won);

    MainScreen& _main;
    ThemeGuest _theme;
    int _stage = 0;    // of the present or last fight
    int _cursor = 0;   // target on the map
    struct Visit {     // from start() to close()
        State state = closed;
        int lost_to = -1;   // stage of a god who has just won, and needs no introduction
        std::unique_ptr<StarShow> show{};
        Fn then{}, back{};   // what follows the show, and what follows when the player leaves it early
        float shown_s = 0;
        float progress = -1;   // of the fight, as the rules told it last
        Weak<Control> height{};
    } _visit;
    Wait _frames, _soon;
    Soon _new_size{this, [this] { _refresh(); }};
};
