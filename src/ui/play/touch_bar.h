// The buttons at the foot of a phone's game screen: those that move the piece, if the player wants them, and those that
// the kind of game needs. The bar reads from the round and the settings which ones these are. Buttons that don't fit
// into one line take two.
#pragma once
#include "platform/controls/controls.h"
#include "ui/play/touch_next_chip.h"

class TouchBar : public Moving {
public:
    TouchBar();

protected:
    float measure_height(float width) const override;
    void arrange() override;
    void step(float seconds) override;

private:
    struct Kind {   // what buttons and words depend on: when it changes, the bar is built anew
        bool moves, split, ball, versus, episode, specials, tall;
        float width;
        bool operator==(const Kind&) const = default;
    };
    struct Deed {
        Text label;
        Fn act;
        std::function<bool()> ready{};   // none: always
        std::function<int()> left{};     // a number after the label
        struct Pace {
            int first_ms = 0, next_ms = 0;
        };
        std::function<Pace()> repeats{};   // while the button is held; none: one press acts once
        const char* sign = "";             // shown where the label has no room
        Button* button = nullptr;
        float wait = 0;   // seconds to the next repeat
    };
    using Line = std::vector<Control*>;
    Kind _wanted() const;
    static std::vector<Deed> _moving(), _acting(const Kind&);
    void _build();
    Line _add(std::vector<Deed>);
    void _refresh(), _repeat(Deed&, float seconds);

    float _width_of(const Control& item, bool wide_chip) const, _width(const Line&, bool wide_chip) const;
    bool _needs_two_lines(float width) const;
    void _place(const Line&, Rect room);

    bool _specials;   // some were in play in this round: their buttons stay
    Kind _kind;
    std::vector<Deed> _deeds;
    Line _moves, _actions;              // in the order on the screen; hidden buttons too
    NextSpecialChip* _chip = nullptr;   // none in the campaign
};
