// The card before a fight: both fighters face each other over their arena, with names, ranks and earlier fights, and the
// count between them. The card reads the seats itself and follows a player who changes the fighter. Presses go through to
// the screen below.
#pragma once
#include "ui/kit/dialog.h"

class VersusBolts;

class VersusIntro : public Popup {
public:
    // format: "BEST OF 3"
    struct Words {
        std::string format{};
        std::vector<Markup> tips{};
    };
    VersusIntro(Words, Action<> on_back);
    void set_count(int);   // 0: the fight begins
    void bow_out();        // the card fades and ends

protected:
    void draw(Canvas&) override;

private:
    static constexpr int TIP_MS = 3200;
    void _build(bool enters);
    void _add_side(int seat, bool right), _add_names(Control& to, int seat, bool right), _add_middle(), _add_tips();
    void _add_record(Control& to, int seat);
    void _enter(), _show_tip(), _next_tip();
    float _k() const;         // scale of texts
    bool _narrow() const;     // names and tips don't fit beside each other
    static bool _upright();   // on upright phones the opponent stands above

    Words _words;
    size_t _tip = 0;
    std::string _shown;   // what the card was last built for: arena, screen, fighters
    Control *_sides[2] = {}, *_mark = nullptr;
    Label* _count = nullptr;
    RichText* _tip_line = nullptr;
    VersusBolts* _bolts = nullptr;
    Picture _arena;
    int _left = -1;   // seconds of the count; -1: it hasn't begun
    bool _done = false;
    Soon _refill{this, [this] { _build(false); }};
};
