// The zodiac trials: the way across the sky, a god's appearance, the fight, and what follows it. Only this writes how
// far the player has come. What shows is state: every new theme, language or size builds it again.
#pragma once
#include "ui/frame/theme_guest.h"
#include "ui/kit/screen.h"
#include "ui/play/round_lead.h"
#include "ui/trials/zodiac_slides.h"

class ZodiacTrials : public Screen, public RoundLead {
public:
    explicit ZodiacTrials(MainScreen&);
    void start();   // with the map; the first time with the story before it

    void build(Control& panel) override;
    bool back() override;
    float scale() const override;

    bool round_over(bool won) override;
    Screen* screen() override { return this; }
    void close() override;

private:
    enum State { closed, map, show, fight };
    void _refresh();   // builds its own panel again
    void _on_event(Event&);
    void _show_map(), _choose(int target), _tell(ZodiacSlides::Kind);
    // back: for who doesn't want to wait for it; empty: as then
    void _play(std::unique_ptr<StarShow>, Fn then, Fn back = {});
    void _step(float seconds);
    void _fight(), _show_god(bool announce);
    void _mark_height();   // in the well, where a god wants a high stack
    void _show_outcome(bool won);

    MainScreen& _main;
    ThemeGuest _theme;
    int _stage = 0;    // played now or last
    int _cursor = 0;   // on the map
    struct Visit {     // from start() to close()
        State state = closed;
        int lost_to = -1;   // who has just won: he needs no introduction
        std::unique_ptr<StarShow> show{};
        Fn then{}, back{};   // when it is over; when the player goes back
        float shown_s = 0;
        float progress = -1;   // of the fight, as last told
        Weak<Control> height{};
    } _visit;
    Wait _frames, _soon;
    Soon _new_size{this, [this] { _refresh(); }};
};
