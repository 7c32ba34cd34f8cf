// One paragraph of rich text: its markup taken apart, then words that are measured once and only placed anew when the
// width changes. Shared by the sources of RichText; nobody else includes it.
#pragma once
#include "base/value.h"
#include "platform/controls/controls.h"

struct EffectUse {   // a tag such as [wave amp=22]
    std::string tag;
    Map values;
    int outer = -1;    // index of the tag around this one
    int letters = 0;   // so far
};
struct Style {   // as the tags around a piece say
    std::optional<Color> color;
    Color ground = CLEAR;
    std::string font;
    float size = 0, outline = -1;
    std::optional<Color> outline_color;
    bool bold = false, italic = false, underline = false, strike = false;
    Align align = Align::start;
    int link = -1, effect = -1;
    bool operator==(const Style&) const = default;
};

struct TextPiece {                      // a word with the blanks after it: lines break between these
    size_t from = 0, to = 0, end = 0;   // bytes of the text; from `to` to `end` lie the blanks
    int style = 0;
    bool breaks_before = true, starts_line = false;   // starts_line: after a line break in the text
    Picture picture{};
    Vec2 picture_size{};   // asked for; 0: its own
    int table = -1;
    float width = 0, blank = 0;
};
struct TextTable {
    int columns = 1;
    std::vector<std::vector<TextPiece>> cells;
};

struct Run {   // a piece, or a part of one, in its place
    size_t from, to, end;
    int style;
    float x, baseline, width, blank;   // blank: width after it, 0 at a line's end
    float top, height;                 // of its line
    const TextPiece* picture = nullptr;
    bool dots = false;   // cut off here: ends in "…"
};

class RichBlock {
public:
    explicit RichBlock(const Markup&);
    const std::string& text() const { return _text; }
    bool has_links() const { return !_links.empty(); }
    bool has_effects() const { return !_effects.empty(); }
    const std::string& link(int index) const { return _links[size_t(index)]; }

    void forget_sizes() {
        _measured = false;
        _width = -1;
    }
    float height(const Control& of, const Ink&, float width, Overflow, float line_gap);
    float natural_width(const Control& of, const Ink&);
    const std::vector<Run>& runs() const { return _runs; }
    const Style& style(const Run& run) const { return _styles[size_t(run.style)]; }
    const Ink& ink(const Run& run) const { return _inks[size_t(run.style)]; }

    const Run* run_at(Vec2) const;   // null beside the words
    size_t place_at(Vec2) const;     // the nearest byte between two letters

    // letters: -1 for all
    struct Shown {
        int letters = -1;
        float seconds = 0;
        size_t marked_from = 0, marked_to = 0;
        Color mark{};
    };
    void draw(Canvas&, const Shown&) const;
    int letter_count() const;

private:
    friend class MarkupReader;
    void _measure(const Control& of, const Ink&);
    void _measure_piece(TextPiece&);
    float _lay(const std::vector<TextPiece>&, Rect room, Overflow);   // all three add runs and give the height
    float _lay_table(const TextPiece&, Rect room);
    float _end_line(size_t first_run, Rect room, float y);
    void _cut_off(float room);
    float _natural(const std::vector<TextPiece>&) const;
    void _draw_letters(Canvas&, const Run&, const Shown&, int& effect_letters, int most) const;

    std::string _text;
    std::vector<TextPiece> _pieces;
    std::vector<TextTable> _tables;
    std::vector<Style> _styles;
    std::vector<std::string> _links;
    std::vector<EffectUse> _effects;

    bool _measured = false;
    std::vector<Ink> _inks;   // by style
    float _width = -1, _height = 0, _gap = 0;
    Overflow _overflow = Overflow::wrap;
    std::vector<Run> _runs;
};

bool is_letter_effect(std::string_view tag);
void apply_effect(const EffectUse&, Letter&);
