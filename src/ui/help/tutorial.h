// "HOW TO PLAY": fifteen pages over everything, turned by buttons, by dragging, by keys and pad. Each page takes the
// size of text at which it fits. The guide removes itself after any of its signals; Back closes it without a signal.
#pragma once
#include "base/signals.h"
#include "ui/help/guide_texts.h"
#include "ui/help/in_hand.h"
#include "ui/kit/dialog.h"

class Pager;

class Tutorial : public Popup {
public:
    explicit Tutorial(bool first_run = false);   // first_run: the player can skip the guide and the lessons
    Signal<> finished, practice_requested, skipped;
    void go(int page);
    // Headings of pages that don't fit even at the least size
    const std::vector<std::string>& too_full() const { return _too_full; }

protected:
    void draw(Canvas&) override;
    void handle(Event&) override;

private:
    bool _narrow() const { return _size.x < 560; }
    bool _low() const { return _size.y < 340; }
    bool _greets() const { return _first_run && _page == 0; }   // newcomers learn most by playing: lessons first
    void _build(), _add_head(Control& to), _add_pages(Control& to), _add_ways(Control& to), _refresh(), _end(Signal<>&);
    void _fill(Column& page, const GuidePage&, float k);   // k: scale of all sizes
    void _add_keys(Control& to, float k), _add_specials(Control& to, bool new_ones, float k),
        _add_modes(Control& to, float k);
    Ink _ink(float desktop, float phone, Color, float k) const;

    const bool _first_run;
    InHand _hand;
    Vec2 _size;   // of a page
    Pager* _pager = nullptr;
    Button *_practice = nullptr, *_back = nullptr, *_next = nullptr;
    std::vector<std::string> _too_full;
    int _page = 0;   // stays open when the window changes
};
