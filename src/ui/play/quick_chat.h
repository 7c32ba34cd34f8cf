// The wheel of short messages over a round. A key, stick or finger is held down, points at a message, and sends it when
// let go. This class only shows the items and tells which one was chosen. Angles are the screen's; wedge 0 stands
// straight up, the others follow clockwise.
#pragma once
#include "platform/controls/control.h"

struct QuickItem {
    std::string label, msg;
};

class QuickChat : public Control {
public:
    static constexpr float R_OUT = 222, R_IN = 88;

    QuickChat();
    void open(std::vector<QuickItem>);
    void prewarm(std::vector<QuickItem>);   // draws the items once unseen, so that the first opening doesn't stall
    void nav(int step);                     // by keys
    bool is_open() const { return _frames.running(); }   // then keys belong to the wheel
    void cancel();
    int close_and_pick();   // the wedge, -1: none
    Signal<int, QuickItem> picked;

    static bool is_emoji(std::string_view text);
    static int wedge_at(Vec2 from_middle, int count);

protected:
    void draw(Canvas&) override;

private:
    void _step(), _hide();
    void _on_key(Event&);
    std::vector<QuickItem> _items;
    int _hover = -1;
    bool _kb = false;   // the player chose by keys: the pointer has to move to choose again
    Vec2 _last_mp;
    Wait _frames;
};
