// A scene of the trials that plays by itself: slides, gods, results. A scene is no control: a new theme, another
// language or a turned phone only builds its view anew, and the scene plays on.
#pragma once
#include "ui/kit/kit.h"
#include "ui/trials/star_dust.h"

class StarShow : public Owner {
public:
    void build(Control& to);   // adds the scene's view
    void step(float seconds);
    virtual void press() = 0;   // a key, a button or a touch leads on
    bool over() const { return _over; }

protected:
    // Words over the picture, on a ground that keeps them legible.
    class Caption {
    public:
        Caption() = default;
        Caption(Control& to, const Ink&, float dark = 0.5f);
        // letters: how many of them can be read by now; -1: all
        void show(const std::string& text, float alpha, float letters = -1);

    private:
        Weak<Panel> _panel;
        Weak<RichText> _text;
        Ink _ink;
        std::string _shown;
    };
    static float size_of_words(float part, float least, float most);   // part: of the window's height

    virtual void advance(float seconds) = 0;
    virtual void draw(Canvas&) = 0;
    virtual void add_words(Control& to) = 0;
    virtual void show_words() {}
    void end() { _over = true; }
    StarSky sky{200};

private:
    bool _over = false;
    Weak<Control> _view;
};
// Where a picture lies; on upright phones it keeps its middle half
Rect cover(Vec2 picture, Vec2 view, float zoom = 1);
void draw_bars(Canvas&, float part);   // black bars above and below, as in a film; part: of the height, each
