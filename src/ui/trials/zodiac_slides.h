// The story before and after the trials: painted frames with a line each, then a title. The last frame of the ending
// gathers out of dust.
#pragma once
#include "ui/trials/star_show.h"

class ZodiacSlides : public StarShow {
public:
    enum Kind { intro, ending };
    explicit ZodiacSlides(Kind);
    void press() override;   // leads to the next frame, and from the title out

protected:
    void advance(float seconds) override;
    void draw(Canvas&) override;
    void add_words(Control& to) override;
    void show_words() override;

private:
    struct Story;
    bool _on_title() const { return _at >= _frames.size(); }
    bool _forms() const;                    // true for the frame that gathers out of dust
    float _length() const, _seen() const;   // how long this frame lasts, in seconds; its opacity
    const Story& _story;
    struct Frame {
        Picture picture;
        std::string line;
    };
    std::vector<Frame> _frames;
    StarDust _dust;
    size_t _at = 0;
    float _t = 0;   // seconds since this frame, or the title, began
    Caption _line, _title, _subtitle;
};
