#include "platform/controls/text_state.h"
#include "platform/system/system.h"

namespace {
constexpr int BLINK_MS = 530;
constexpr size_t MOST_UNDO = 100;

std::vector<TextLine> broken(const std::string& text, const Ink& ink, float width, bool wraps) {
    std::vector<TextLine> lines;
    for (size_t start = 0; start <= text.size();) {
        const size_t end = wraps ? std::min(text.find('\n', start), text.size()) : text.size();
        const std::string_view paragraph(text.data() + start, end - start);
        const auto letters = ink.font.letters(paragraph, ink.size);
        const auto breaks = wraps ? line_breaks(paragraph) : std::vector<size_t>();
        size_t from = 0;   // letters
        while (true) {
            size_t to = from, possible = from;
            const float left = from < letters.size() ? letters[from].x : 0;
            for (; to < letters.size(); ++to) {
                if (to > from && std::binary_search(breaks.begin(), breaks.end(), letters[to].start)) possible = to;
                if (wraps && to > from && paragraph[letters[to].start] != ' '
                    && letters[to].x + letters[to].width - left > width)
                    break;
            }
            if (to < letters.size() && possible > from) to = possible;
            TextLine line{start + (from < letters.size() ? letters[from].start : 0),
                to < letters.size() ? start + letters[to].start : end, {}};
            for (size_t i = from; i < to; ++i) {
                Font::Letter letter = letters[i];
                letter.start -= letters[from].start;
                letter.x -= left;
                line.letters.push_back(letter);
            }
            lines.push_back(std::move(line));
            from = to;
            if (from >= letters.size()) break;
        }
        start = end + 1;
    }
    return lines;
}
bool is_word(const std::string& text, size_t at) {
    const auto c = at < text.size() ? uint8_t(text[at]) : uint8_t(' ');
    return c >= 128 || std::isalnum(c) || c == '_';
}
}

// ---- Layout ----

Rect TextState::inside() const {
    const Sides in = sides();
    const float end = clearable ? std::max(in.right, 28.f) : in.right;
    return {in.left, in.top, std::max(0.f, field.size().x - in.left - end),
        std::max(0.f, field.size().y - in.top - in.bottom)};
}
const std::vector<TextLine>& TextState::layout() {
    if (!std::exchange(stale, false)) return lines;
    if (secret) {
        shown.clear();
        for (size_t i = letters_in(text + unfinished); i > 0; --i) shown += "•";
    } else shown = text.substr(0, caret) + unfinished + text.substr(caret);
    return lines = broken(shown, whole(), inside().w, rows > 1);
}
size_t TextState::in_shown(size_t at) const {
    if (secret) return letters_in(std::string_view(text).substr(0, at)) * std::string_view("•").size();
    return at > caret || (at == caret && !unfinished.empty()) ? at + unfinished.size() : at;
}
size_t TextState::in_text(size_t at) const {
    if (!secret) return at <= caret ? at : std::max(caret, at - std::min(at, unfinished.size()));
    const auto letters = default_font.letters(text, 1);
    const size_t letter = at / std::string_view("•").size();
    return letter < letters.size() ? letters[letter].start : text.size();
}
size_t TextState::line_of(size_t at) {
    const auto& all = layout();
    size_t line = 0;
    while (line + 1 < all.size() && all[line + 1].from <= at) ++line;
    return line;
}
size_t TextState::at_point(Vec2 at) {
    const auto& all = layout();
    const Vec2 inner = at - inside().at() + scroll;
    const float row = rows > 1 ? std::floor(inner.y / line_height(whole())) : 0;
    const TextLine& line = all[size_t(std::clamp(row, 0.f, float(all.size() - 1)))];
    size_t found = line.at_x(inner.x);
    if (found == line.to && &line != &all.back() && found > line.from && shown[found - 1] == ' '
        && all[size_t(&line - all.data()) + 1].from == found)
        found = line.from + line.letters.back().start;   // else the caret would show on the next line
    return in_text(found);
}
// The next place, one letter or word further.
size_t TextState::step(size_t at, int way, bool word) const {
    const auto letters = default_font.letters(text, 1);
    const auto next = [&](size_t from) {
        if (way > 0) {
            for (const auto& letter : letters)
                if (letter.start > from) return letter.start;
            return text.size();
        }
        size_t before = 0;
        for (const auto& letter : letters)
            if (letter.start < from) before = letter.start;
        return before;
    };
    if (!word) return next(at);
    const size_t end = way > 0 ? text.size() : 0;
    const auto in_word = [&](size_t p) { return is_word(text, way > 0 ? p : next(p)); };
    while (at != end && !in_word(at)) at = next(at);
    while (at != end && in_word(at)) at = next(at);
    return at;
}

// ---- The caret ----

void TextState::show_caret() {
    const Rect in = inside();
    const float height = line_height(whole());
    const auto& all = layout();
    const size_t at = in_shown(caret), row = line_of(at);
    if (rows == 1) {
        const float x = all[0].x_of(at), end = all[0].x_of(shown.size()) + 2;
        scroll = {std::min(std::clamp(scroll.x, std::max(0.f, x + 2 - in.w), x), std::max(0.f, end - in.w)),
            -(in.h - height) / 2};
    } else {
        const float top = float(row) * height, end = float(all.size()) * height;
        scroll = {
            0, std::min(std::clamp(scroll.y, std::max(0.f, top + height - in.h), top), std::max(0.f, end - in.h))};
    }
    place_caret();
}
void TextState::place_caret() {
    const Rect in = inside();
    const float height = line_height(whole());
    const auto& all = layout();
    const size_t at = in_shown(caret), row = line_of(at);
    const Rect caret_rect{Vec2{all[row].x_of(at), float(row) * height} - scroll, {2, height}};
    ControlData::of(field).caret = caret_rect.moved(in.at());
    page->set_rect(in);
    bar->set_rect(caret_rect);
    page->redraw();
    field.redraw();
}
void TextState::roll(float by) {
    const float furthest = std::max(0.f, float(layout().size()) * line_height(whole()) - inside().h);
    scroll.y = std::clamp(scroll.y + by, 0.f, furthest);
    place_caret();
}
void TextState::wake_caret() {
    const bool on = field.shows_focus() && !ControlData::of(field).disabled;
    bar->set_visible(on);
    bar->set_tint({});
    if (!on) return blink.stop();
    blink = every_ms(bar, BLINK_MS, [this, lit = true]() mutable {
        lit = !lit;
        bar->set_tint(Color().alpha(lit ? 1 : 0));
    });
}
void TextState::go(size_t to, bool selecting) {
    caret = std::min(to, text.size());
    if (!selecting) anchor = caret;
    typing_on = false;
    if (!unfinished.empty()) unfinished.clear();
    stale = true;
    show_caret();
    wake_caret();
}

// ---- Editing ----

void TextState::remember(bool typed) {
    redo.clear();
    if (typed && typing_on) return;
    typing_on = typed;
    undo.push_back({text, caret});
    if (undo.size() > MOST_UNDO) undo.erase(undo.begin());
}
void TextState::replace_selection(std::string_view with) {
    std::string clean;
    for (const char c : with) {
        const bool line = c == '\n' || c == '\t';
        if (line && !(rows > 1 && c == '\n')) clean += ' ';
        else if (uint8_t(c) >= 32 || line) clean += c;
    }
    clean = to_utf8(clean);
    const size_t kept = utf8_length(text) - utf8_length(std::string_view(text).substr(from(), to() - from()));
    if (most > 0 && kept + utf8_length(clean) > size_t(most)) {
        const size_t room = utf8_first(clean, size_t(most) > kept ? size_t(most) - kept : 0).size();
        size_t whole = 0;                                   // never half an emoji
        clean.resize(std::min(clean.size(), room + 200));   // the clipboard may hold a whole book
        for (const auto& letter : default_font.letters(clean, 1))
            if (letter.start + letter.length <= room) whole = letter.start + letter.length;
        clean.resize(whole);
    }
    const size_t at = from();
    text.replace(at, to() - at, clean);
    caret = anchor = at + clean.size();
    stale = true;
    show_caret();
    wake_caret();
}
bool TextState::travel(std::vector<Step>& back, std::vector<Step>& forth) {
    if (back.empty()) return false;
    forth.push_back({text, caret});
    text = back.back().text;
    const size_t at = back.back().caret;
    back.pop_back();
    go(at, false);
    return true;
}

void TextState::edit(bool typed, std::string_view with) {
    const std::string before = text;
    remember(typed);
    replace_selection(with);
    if (text != before) edited();
}
bool TextState::shortcut(const Event& e) {
    // In other alphabets, shortcuts go by the key's place: "м" is where "v" is
    const bool latin = e.character != Key::none && int(e.character) < 128;
    switch (int(latin ? e.character : e.key)) {
        case 'a': field.select_all(); break;
        case 'c':
            if (!secret && has_selection()) set_clipboard(field.selected());
            break;
        case 'x':
            if (secret || !has_selection()) break;
            set_clipboard(field.selected());
            edit(false, "");
            break;
        case 'v': read_clipboard({&field, [this](const std::string& copied) { edit(false, copied); }}); break;
        case 'z':
            if (e.shift ? travel(redo, undo) : travel(undo, redo)) edited();
            break;
        case 'y':
            if (travel(redo, undo)) edited();
            break;
        default: return false;
    }
    return true;
}

void TextState::key(Event& e) {
    const bool shift = e.shift;
    const int way = e.key == Key::left || e.key == Key::backspace ? -1 : 1;
    e.used = true;
    switch (e.key) {
        case Key::left:
        case Key::right:
            if (has_selection() && !shift && !e.ctrl) return go(way < 0 ? from() : to(), false);
            return go(step(caret, way, e.ctrl), shift);
        case Key::backspace:
        case Key::del:
            if (!has_selection()) anchor = step(caret, way, e.ctrl);
            if (has_selection()) edit(false, "");
            return;
        case Key::home:
        case Key::end: {
            const TextLine& line = layout()[line_of(in_shown(caret))];
            const bool last = &line == &lines.back() || shown[line.to] == '\n';
            return go(in_text(e.key == Key::home ? line.from
                              : last             ? line.to
                                                 : line.from + line.letters.back().start),
                shift);
        }
        case Key::up:
        case Key::down: {
            const size_t row = line_of(in_shown(caret));
            if (rows == 1 || (e.key == Key::up ? row == 0 : row + 1 == layout().size())) break;
            const Rect caret_rect = ControlData::of(field).caret;
            return go(at_point(caret_rect.center() + Vec2{0, e.key == Key::up ? -caret_rect.h : caret_rect.h}), shift);
        }
        case Key::enter:
        case Key::keypad_enter:
            if (rows > 1 && !e.ctrl) return edit(false, "\n");
            return field.submitted.emit(text);
        default: break;
    }
    if (e.ctrl && !e.alt && shortcut(e)) return;
    const bool on_keypad = e.key >= Key::keypad_0 && e.key <= Key::keypad_point;
    // The key's letter follows as a `typing` event, so no shortcut may hear this key
    e.used = !e.ctrl && !e.alt && (on_keypad || (e.key >= Key::space && e.key < Key::left));
}
void TextState::open_menu_at_field() {
    const bool picks = has_selection() && !secret;
    std::vector<Item> items{{.text = "Cut", .disabled = !picks}, {.text = "Copy", .disabled = !picks},
        {.text = "Paste"}, {.text = "Select all", .disabled = text.empty()}};
    open_menu(field, std::move(items), {&field, [this](int item) {
                                            Event e;
                                            e.kind = Event::key_down;
                                            e.ctrl = true;
                                            e.character = Key("xcva"[item]);
                                            key(e);
                                        }});
}

// ---- Drawing ----

void TextState::draw(Canvas& c) {
    Ink ink = whole();
    const Look& look = looks();
    const bool disabled = ControlData::of(field).disabled;
    ink.color = disabled && look.disabled.text ? look.disabled.text : look.normal.text ? look.normal.text : ink.color;
    const float height = line_height(ink), ascent = ink.font.ascent(ink.size);
    if (text.empty() && unfinished.empty()) {
        Ink faint = ink;
        faint.color = ink.color->alpha(ink.color->a * 0.55f);
        constexpr float AFTER_CARET = 4;
        return c.text({AFTER_CARET, to_pixel(ascent - scroll.y, c.density())},
            ink.font.shorten(hint, ink.size, page->size().x - AFTER_CARET), faint);
    }
    const Color marked = (look.focus.box ? look.focus.box->edge : *ink.color).alpha(0.35f);
    const size_t first = in_shown(from()), last = in_shown(to());
    const auto& all = layout();
    for (size_t i = 0; i < all.size(); ++i) {
        const TextLine& line = all[i];
        const float top = float(i) * height - scroll.y;
        if (top + height < 0 || top > page->size().y) continue;
        if (has_selection() && first <= line.to && last > line.from) {
            const float x = line.x_of(std::max(first, line.from)),
                        end = last > line.to ? line.x_of(line.to) + 4 : line.x_of(last);
            c.fill({x - scroll.x, top, end - x, height}, marked);
        }
        const Vec2 at{-scroll.x, to_pixel(top + ascent, c.density())};
        c.text(at, std::string_view(shown).substr(line.from, line.to - line.from), ink);
        const size_t from = caret, to = caret + unfinished.size();
        if (!unfinished.empty() && !secret && from < line.to && to > line.from) {
            const float x = line.x_of(std::max(from, line.from)), end = line.x_of(std::min(to, line.to));
            c.fill({x - scroll.x, at.y + 2, end - x, 1}, *ink.color);
        }
    }
}
