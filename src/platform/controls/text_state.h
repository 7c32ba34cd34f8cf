// What a text field holds: text, caret, selection, steps back, and how the text breaks into lines.
// Places are bytes and always lie between two letters as players see them.
#pragma once
#include "platform/controls/control_data.h"
#include "platform/controls/controls.h"

struct TextLine {   // of what is shown: bytes, and its letters
    size_t from = 0, to = 0;
    std::vector<Font::Letter> letters;   // their `start` counts from the line's own
    float x_of(size_t at) const {
        for (const auto& letter : letters)
            if (from + letter.start >= at) return letter.x;
        return letters.empty() ? 0 : letters.back().x + letters.back().width;
    }
    size_t at_x(float x) const {
        for (const auto& letter : letters)
            if (x < letter.x + letter.width / 2) return from + letter.start;
        return to;
    }
};

struct TextState {
    TextField& field;
    std::string text, unfinished, hint;   // unfinished: what an input method still works on, at the caret
    int rows;
    size_t caret = 0, anchor = 0;   // between them lies the selection
    int most = 0;
    bool secret = false, clearable = false, selects = false;
    Ink ink;
    std::unique_ptr<Look> look;
    Vec2 scroll;
    Control *page, *bar;   // cuts the text off at its edges; the blinking caret
    Wait blink, long_press;
    Vec2 pressed_at;

    struct Step {
        std::string text;
        size_t caret;
    };
    std::vector<Step> undo, redo;
    bool typing_on = false;   // the last step was a typed letter: the next one joins it
    std::vector<TextLine> lines;
    std::string shown;
    bool stale = true;

    TextState(TextField& field, std::string text, int rows)
        : field(field), text(std::move(text)), rows(std::max(1, rows)) {}
    bool has_selection() const { return caret != anchor; }
    size_t from() const { return std::min(caret, anchor); }
    size_t to() const { return std::max(caret, anchor); }
    const Look& looks() const { return look ? *look : look_of(field, &Skin::field); }
    Sides sides() const { return inner_of(looks(), looks().normal); }
    Ink whole() const { return whole_ink(field, ink); }
    Rect inside() const;
    Rect clear_button() const { return {field.size().x - 30, 0, 30, field.size().y}; }
    bool clears() const { return clearable && !text.empty() && !ControlData::of(field).disabled; }

    const std::vector<TextLine>& layout();
    size_t in_shown(size_t at) const;
    size_t in_text(size_t at) const;
    size_t line_of(size_t shown_at);
    size_t at_point(Vec2 at);
    size_t step(size_t at, int way, bool word) const;

    void changed_look() {
        stale = true;
        show_caret();
    }
    void show_caret();   // scrolls to it
    void place_caret();
    void roll(float by);   // several lines, by wheel
    void wake_caret();
    void go(size_t to, bool selecting);
    void remember(bool typed);
    void replace_selection(std::string_view with);
    bool travel(std::vector<Step>& back, std::vector<Step>& forth);
    void edited() { field.edited.emit(text); }
    void draw(Canvas&);
    void edit(bool typed, std::string_view with);   // replaces the selected text; one undo takes this back
    bool shortcut(const Event&);                    // copies, pastes, undoes ...; false when it is none
    void key(Event&);
    void open_menu_at_field();
};
