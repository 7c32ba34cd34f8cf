// Small things that move for the look of it. None takes input; hidden ones cost nothing.
#pragma once
#include "platform/controls/controls.h"

class MarqueeLabel : public Control {              // a line too long for its room slides to and fro
public:
    explicit MarqueeLabel(Text = {}, Ink = {});
    void setup(Text, Ink = {});                    // from the start again
    void set_special(bool on, Color accent = {1, 0.55f, 0.2f});   // shimmers

protected:
    float measure_height(float width) const override;
    void arrange() override;

private:
    void _step(float seconds), _shimmer(float seconds);
    Label* _label;
    Ink _ink;
    Color _accent;
    bool _special = false;
    float _offset = 0, _way = 1, _pause = 0, _shimmered = 0;
    Wait _frames;
};

// The tag of the name style "flip": [flipname c1=ff219e c2=2ef2ff h=14]Nova[/flipname]. Once, at the start.
void install_name_flip();
Markup flip_name(const std::string& nick, Color, float size);

class PanelGlow : public Control {                 // a panel breathes now and then; give it the panel's corners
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

class GradientBorder : public Control {            // a comet runs along the border of its parent
public:
    GradientBorder(Color, float corner = 12, float outside = 0);

protected:
    void draw(Canvas&) override;

private:
    void _run();
    Color _color;
    float _corner, _outside, _seconds = 0;
    Wait _frames;
};

class ChunkyFrameOverlay : public Control {        // the player's frame, where it goes round all fields
public:
    explicit ChunkyFrameOverlay(Color tint = {}, float outside = 16);

protected:
    void draw(Canvas&) override;

private:
    Color _tint;
    float _outside;
};
