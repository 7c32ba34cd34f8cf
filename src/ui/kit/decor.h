// Small moving decorations. None takes input, and a hidden one costs nothing.
#pragma once
#include "platform/controls/controls.h"
#include "ui/kit/scenes/moving.h"

class MarqueeLabel : public Moving {   // a line of text that slides to and fro if it is too long
public:
    explicit MarqueeLabel(Text = {}, Ink = {});
    void setup(Text, Ink = {});                                   // a new text starts unmoved
    void set_special(bool on, Color accent = {1, 0.55f, 0.2f});   // on: the text shimmers

protected:
    float measure_width() const override { return 0; }   // needs no width, since a long text slides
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

// The name style "flip": the letters turn over, one after the other
Markup flip_name(const std::string& nick, Color, float size);

class PanelGlow : public Control {   // a light that now and then swells and fades along a panel's edge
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
void add_panel_glow(Control& panel, Color, float corner = 12);   // adds no glow under the classic chrome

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
