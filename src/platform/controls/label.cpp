// A text in one ink.
#include "platform/controls/control_data.h"
#include "platform/controls/controls.h"

Label::Label(Text text, Ink ink) : _text(std::move(text.shown)), _ink(std::move(ink)) {}

const std::string& Label::text() const { return _text; }
void Label::set_text(Text text) {
    if (text.shown == _text) return;   // lists set every row at every refresh
    _text = std::move(text.shown);
    restyled();
    queue_layout();
    redraw();
}
void Label::set_ink(Ink ink) {
    if (ink == _ink) return;
    const bool same_room = ink.size == _ink.size && ink.font == _ink.font;
    _ink = std::move(ink);
    redraw();
    if (same_room) return;
    restyled();
    queue_layout();
}
void Label::set_align(Align across, Align down) {
    if (across == _across && down == _down) return;
    _across = across;
    _down = down;
    redraw();
}
void Label::set_overflow(Overflow overflow) {
    if (std::exchange(_overflow, overflow) == overflow) return;
    restyled();
    queue_layout();
    redraw();
}
void Label::set_max_lines(int lines) {
    if (std::exchange(_max_lines, lines) == lines) return;
    restyled();
    queue_layout();
    redraw();
}
void Label::restyled() { _lines_width = -1; }

float Label::measure_width() const { return _overflow == Overflow::grow ? wanted_width() : 0; }
float Label::wanted_width() const {
    const Ink ink = whole_ink(*this, _ink);
    return widest_line(_text, ink);
}
float Label::measure_height(float width) const {
    const Ink ink = whole_ink(*this, _ink);
    return line_height(ink) * float(_wrapped(width).size());
}

// Keeps the lines for the last width, because rounding to pixels after measuring must not break them anew.
const std::vector<std::string>& Label::_wrapped(float width) const {
    const float pixel = 1.01f / scene_data().grid;
    if (_lines_width >= 0 && (std::abs(_lines_width - width) <= pixel || _overflow == Overflow::grow)) return _lines;
    _lines_width = width;
    _lines = wrapped_lines(_text, whole_ink(*this, _ink), width, _overflow, _max_lines);
    return _lines;
}
void Label::draw(Canvas& c) {
    const float measured = size().x + 1 / scene_data().grid;   // rounding may have taken up to a pixel of the width
    draw_lines(c, {{}, size()}, _wrapped(measured), whole_ink(*this, _ink), _across, _down);
}

// ---- Lines of plain text, for other kinds too ----

float line_height(const Ink& ink) { return ink.font.height(ink.size); }
float widest_line(const std::string& text, const Ink& ink) {
    if (text.find('\n') == text.npos) return ink.font.width(text, ink.size);
    float widest = 0;
    for (const std::string& line : split(text, '\n')) widest = std::max(widest, ink.font.width(line, ink.size));
    return widest;
}
std::vector<std::string> wrapped_lines(
    const std::string& text, const Ink& ink, float width, Overflow overflow, int most) {
    std::vector<std::string> lines;
    for (std::string& line : split(text, '\n')) {
        if (overflow == Overflow::grow) lines.push_back(std::move(line));
        else if (overflow == Overflow::cut) lines.push_back(ink.font.shorten(line, ink.size, width + 0.5f));
        else
            for (std::string& part : ink.font.wrap(line, ink.size, width + 0.5f)) lines.push_back(std::move(part));
    }
    if (lines.empty()) lines.emplace_back();
    if (most <= 0 || lines.size() <= size_t(most)) return lines;
    const std::string too_long = lines[size_t(most) - 1] + " " + lines[size_t(most)];
    lines.resize(size_t(most));
    const std::string last = ink.font.shorten(too_long, ink.size, width);
    lines.back() = last == too_long ? lines.back() + "…" : last;
    return lines;
}
void draw_lines(Canvas& c, Rect in, const std::vector<std::string>& lines, const Ink& ink, Align across, Align down) {
    const float step = line_height(ink), spare = in.h - step * float(lines.size());
    float y = in.y + ink.font.ascent(ink.size) + (down == Align::center ? spare / 2 : down == Align::end ? spare : 0);
    const float x = across == Align::center ? in.center().x : across == Align::end ? in.right() : in.x;
    for (const std::string& line : lines) {
        c.text({x, to_pixel(y, c.density())}, line, ink, across);
        y += step;
    }
}
