// Small things that move for the look of it. None takes input; hidden ones cost nothing.
#pragma once
#include "platform/controls/controls.h"
#include "ui/kit/scenes/moving.h"

class MarqueeLabel : public Moving {   // a line too long for its room slides to and fro
public:
    explicit MarqueeLabel(Text = {}, Ink = {});
    void setup(Text, Ink = {});                                   // from the start again
    void set_special(bool on, Color accent = {1, 0.55f, 0.2f});   // shimmers

protected:
    float measure_width() const override { return 0; }   // asks for none: a wider text slides
    float measure_height(float width) const override;
    void arrange() override;
    void step(float seconds) override;

private:
    void _shimmer(float seconds);
    Label* _label;
    Ink _ink;
    Color _accent;
    bool _special = false;
    float _offset = 0, _way = 1, _pause = 0, _shimmered = 0;
};

// The name style "flip": its letters turn over, one after the other
Markup flip_name(const std::string& nick, Color, float size);

class PanelGlow : public Control {   // a panel breathes now and then; give it the panel's corners
public:
    explicit PanelGlow(Color, float corner = 12);

protected:
    void draw(Canvas&) override;

private:
    void _wait(float least, float most), _breathe();
    Color _color;
    float _corner, _phase = 0;
    Wait _next;
};
void add_panel_glow(Control& panel, Color, float corner = 12);   // none under the classic chrome

class GradientBorder : public Moving {   // a comet runs along the border of its parent
public:
    GradientBorder(Color, float corner = 12, float outside = 0);

protected:
    void step(float seconds) override;
    void draw(Canvas&) override;

private:
    Color _color;
    float _corner, _outside, _seconds = 0;
};
