// Text entry. Inside, places are bytes and always lie between two letters as players see them; outside, they count characters.
#include "platform/controls/control_data.h"
#include "platform/controls/controls.h"
#include "platform/system/system.h"

namespace {
constexpr int BLINK_MS = 530, LONG_PRESS_MS = 450;
constexpr size_t MOST_UNDO = 100;

struct Line {                                      // of what is shown: bytes, and its letters
    size_t from = 0, to = 0;
    std::vector<Font::Letter> letters;             // their `start` counts from the line's own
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
std::vector<Line> broken(const std::string& text, const Ink& ink, float width, bool wraps) {
    std::vector<Line> lines;
    for (size_t start = 0; start <= text.size();) {
        const size_t end = wraps ? std::min(text.find('\n', start), text.size()) : text.size();
        const std::string_view paragraph(text.data() + start, end - start);
        const auto letters = ink.font.letters(paragraph, ink.size);
        const auto breaks = wraps ? line_breaks(paragraph) : std::vector<size_t>();
        size_t from = 0;                           // letters
        while (true) {
            size_t to = from, possible = from;
            const float left = from < letters.size() ? letters[from].x : 0;
            for (; to < letters.size(); ++to) {
                if (to > from && std::binary_search(breaks.begin(), breaks.end(), letters[to].start)) possible = to;
                if (wraps && to > from && paragraph[letters[to].start] != ' ' && letters[to].x + letters[to].width - left > width) break;
            }
            if (to < letters.size() && possible > from) to = possible;
            Line line{start + (from < letters.size() ? letters[from].start : 0), to < letters.size() ? start + letters[to].start : end, {}};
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
size_t byte_of(const std::string& text, int characters) { return utf8_first(text, size_t(std::max(0, characters))).size(); }
}

struct TextState {
    TextField& field;
    std::string text, unfinished, hint;            // unfinished: what an input method still works on, at the caret
    int rows;
    size_t caret = 0, anchor = 0;                  // between them lies the selection
    int most = 0;
    bool secret = false, clearable = false, selects = false;
    Ink ink;
    std::unique_ptr<Look> look;
    Vec2 scroll;
    Control *page, *bar;                           // cuts the text off at its edges; the blinking caret
    Wait blink, long_press;
    Vec2 pressed_at;

    struct Step { std::string text; size_t caret; };
    std::vector<Step> undo, redo;
    bool typing_on = false;                        // the last step was a typed letter: the next one joins it
    std::vector<Line> lines;
    std::string shown;
    bool stale = true;

    TextState(TextField& field, std::string text, int rows) : field(field), text(std::move(text)), rows(std::max(1, rows)) {}
    bool has_selection() const { return caret != anchor; }
    size_t from() const { return std::min(caret, anchor); }
    size_t to() const { return std::max(caret, anchor); }
    const Look& looks() const { return look ? *look : look_of(field, &Skin::field); }
    Sides sides() const { return inner_of(looks(), looks().normal); }
    Ink whole() const { return whole_ink(field, ink); }
    Rect inside() const;
    Rect clear_button() const { return {field.size().x - 30, 0, 30, field.size().y}; }
    bool clears() const { return clearable && !text.empty() && !ControlData::of(field).disabled; }

    const std::vector<Line>& layout();
    size_t in_shown(size_t at) const;
    size_t in_text(size_t at) const;
    size_t line_of(size_t shown_at);
    size_t at_point(Vec2 at);
    size_t step(size_t at, int way, bool word) const;

    void changed_look() { stale = true; show_caret(); }
    void show_caret();                             // scrolls to it
    void place_caret();
    void roll(float by);                           // several lines, by wheel
    void wake_caret();
    void go(size_t to, bool selecting);
    void remember(bool typed);
    void replace_selection(std::string_view with);
    bool travel(std::vector<Step>& back, std::vector<Step>& forth);
    void edited() { field.edited.emit(text); }
    void draw(Canvas&);
    void key(Event&);
    void open_menu_at_field();
};

// ---- Layout ----

Rect TextState::inside() const {
    const Sides in = sides();
    const float end = clearable ? std::max(in.right, 28.f) : in.right;
    return {in.left, in.top, std::max(0.f, field.size().x - in.left - end), std::max(0.f, field.size().y - in.top - in.bottom)};
}
const std::vector<Line>& TextState::layout() {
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
    const Line& line = all[size_t(std::clamp(row, 0.f, float(all.size() - 1)))];
    size_t found = line.at_x(inner.x);
    if (found == line.to && &line != &all.back() && found > line.from && shown[found - 1] == ' ' && all[size_t(&line - all.data()) + 1].from == found)
        found = line.from + line.letters.back().start;   // else the caret would show on the next line
    return in_text(found);
}
// One letter or word on.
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
        scroll = {std::min(std::clamp(scroll.x, std::max(0.f, x + 2 - in.w), x), std::max(0.f, end - in.w)), -(in.h - height) / 2};
    } else {
        const float top = float(row) * height, end = float(all.size()) * height;
        scroll = {0, std::min(std::clamp(scroll.y, std::max(0.f, top + height - in.h), top), std::max(0.f, end - in.h))};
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
        size_t whole = 0;                          // never half an emoji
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

void TextState::key(Event& e) {
    const auto edit = [this](bool typed, std::string_view with) {
        const std::string before = text;
        remember(typed);
        replace_selection(with);
        if (text != before) edited();
    };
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
            const Line& line = layout()[line_of(in_shown(caret))];
            const bool last = &line == &lines.back() || shown[line.to] == '\n';
            return go(in_text(e.key == Key::home ? line.from : last ? line.to : line.from + line.letters.back().start), shift);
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
    if (e.ctrl && !e.alt) {
        switch (const bool latin = e.character != Key::none && int(e.character) < 128; int(latin ? e.character : e.key)) {   // "м" stands where "v" does
            case 'a': return field.select_all();
            case 'c':
                if (!secret && has_selection()) set_clipboard(field.selected());
                return;
            case 'x':
                if (secret || !has_selection()) return;
                set_clipboard(field.selected());
                return edit(false, "");
            case 'v': return read_clipboard({&field, [edit](const std::string& copied) { edit(false, copied); }});
            case 'z':
                if (shift ? travel(redo, undo) : travel(undo, redo)) edited();
                return;
            case 'y':
                if (travel(redo, undo)) edited();
                return;
        }
    }
    const bool on_keypad = e.key >= Key::keypad_0 && e.key <= Key::keypad_point;
    e.used = !e.ctrl && !e.alt && (on_keypad || (e.key >= Key::space && e.key < Key::left));   // its letter follows as `typing`: no shortcut hears it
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
        return c.text({AFTER_CARET, to_pixel(ascent - scroll.y, c.density())}, ink.font.shorten(hint, ink.size, page->size().x - AFTER_CARET), faint);
    }
    const Color marked = (look.focus.box ? look.focus.box->edge : *ink.color).alpha(0.35f);
    const size_t first = in_shown(from()), last = in_shown(to());
    const auto& all = layout();
    for (size_t i = 0; i < all.size(); ++i) {
        const Line& line = all[i];
        const float top = float(i) * height - scroll.y;
        if (top + height < 0 || top > page->size().y) continue;
        if (has_selection() && first <= line.to && last > line.from) {
            const float x = line.x_of(std::max(first, line.from)), end = last > line.to ? line.x_of(line.to) + 4 : line.x_of(last);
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
void TextField::draw(Canvas& c) {
    TextState& s = *_field;
    const Look& look = s.looks();
    const bool disabled = ControlData::of(*this).disabled;
    if (const Box* box = box_of(look, disabled ? look.disabled : hovered() ? look.hover : look.normal)) c.box({{}, size()}, *box);
    if (shows_focus() && look.focus.box) c.box({{}, size()}, *look.focus.box);
    if (!s.clears()) return;
    const Vec2 at = s.clear_button().center();
    const Color color = s.whole().color->alpha(0.7f);
    c.line(at + Vec2{-4, -4}, at + Vec2{4, 4}, color, 2, Edge::smooth);
    c.line(at + Vec2{-4, 4}, at + Vec2{4, -4}, color, 2, Edge::smooth);
}

// ---- The control ----

TextField::TextField(std::string text, int lines) : _field(std::make_unique<TextState>(*this, std::move(text), lines)) {
    ControlData& d = ControlData::of(*this);
    d.own_pointer = Pointer::stop;
    d.focus_mode = lines > 1 ? Focus::click : Focus::all;
    d.types = true;
    TextState& s = *_field;
    s.page = &ControlData::as_part(add<Drawing>([this](Canvas& c) { _field->draw(c); }));
    s.page->set_clip(true);
    s.page->set_pointer(Pointer::ignore);
    s.bar = &s.page->add<Drawing>([this](Canvas& c) { c.fill({{}, c.size()}, *_field->whole().color); });
    s.bar->set_visible(false);
    s.caret = s.anchor = s.text.size();
}
TextField::~TextField() = default;

const std::string& TextField::text() const { return _field->text; }
void TextField::set_text(std::string text) {
    TextState& s = *_field;
    if (text == s.text) return;
    s.text = std::move(text);
    s.undo.clear();
    s.redo.clear();
    s.unfinished.clear();
    s.go(s.text.size(), false);
}
void TextField::type(std::string_view at_caret) {
    const std::string before = text();
    _field->remember(at_caret.size() == 1 && at_caret != " ");
    _field->replace_selection(at_caret);
    if (text() != before) _field->edited();
}
int TextField::caret() const { return int(utf8_length(std::string_view(text()).substr(0, _field->caret))); }
void TextField::set_caret(int characters) { _field->go(byte_of(text(), characters), false); }
void TextField::select_all() {
    _field->anchor = 0;
    _field->go(text().size(), true);
}
std::string TextField::selected() const { return text().substr(_field->from(), _field->to() - _field->from()); }
void TextField::set_hint(Text hint) {
    if (hint.shown == _field->hint) return;
    _field->hint = std::move(hint.shown);
    _field->page->redraw();
}
void TextField::set_max_length(int characters) { _field->most = characters; }
const std::string& TextField::hint() const { return _field->hint; }
bool TextField::secret() const { return _field->secret; }
void TextField::set_secret(bool on) {
    if (std::exchange(_field->secret, on) != on) _field->changed_look();
}
void TextField::set_clearable(bool on) {
    if (std::exchange(_field->clearable, on) != on) _field->changed_look();
}
void TextField::set_disabled(bool on) {
    ControlData& d = ControlData::of(*this);
    if (std::exchange(d.disabled, on) == on) return;
    if (on) drop_focus();
    _field->changed_look();
}
void TextField::set_ink(Ink ink) {
    if (ink == _field->ink) return;
    _field->ink = std::move(ink);
    restyled();
    queue_layout();
}
void TextField::set_look(Look look) {
    if (_field->look && *_field->look == look) return;
    _field->look = std::make_unique<Look>(std::move(look));
    restyled();
    queue_layout();
}
void TextField::open_keyboard() {
    take_focus();
    if (scene.focus() == this) window_typing(true, rect_in(scene.root(), ControlData::of(*this).caret));
}

float TextField::measure_width() const {
    const Sides in = _field->sides();
    return 60 + (in.left + in.right) + (_field->clearable ? 18 : 0);
}
float TextField::measure_height(float) const {
    const Sides in = _field->sides();
    return line_height(_field->whole()) * float(_field->rows) + (in.top + in.bottom);
}
void TextField::arrange() { _field->changed_look(); }
void TextField::restyled() { _field->changed_look(); }
void TextField::state_changed() {
    redraw();
    _field->wake_caret();
}

void TextField::handle(Event& e) {
    TextState& s = *_field;
    if (ControlData::of(*this).disabled) return;
    switch (e.kind) {
        case Event::press:
            e.used = true;
            if (e.button == 2) return s.open_menu_at_field();
            if (s.clears() && s.clear_button().has(e.at)) {
                select_all();
                return type("");
            }
            s.selects = true;
            s.pressed_at = e.at;
            s.go(s.at_point(e.at), e.shift);
            if (e.double_click) {
                s.anchor = s.step(s.step(s.caret, 1, true), -1, true);
                s.go(s.step(s.anchor, 1, true), true);
            }
            if (e.touch()) s.long_press = after_ms(this, LONG_PRESS_MS, [this] { _field->open_menu_at_field(); });
            return;
        case Event::move:
            if (!s.selects) return;
            e.used = true;
            if ((e.at - s.pressed_at).length() < 4) return;
            s.long_press.stop();
            return s.go(s.at_point(e.at), true);
        case Event::release:
            if (e.touch() && s.long_press.running()) open_keyboard();   // the player may have closed it
            [[fallthrough]];
        case Event::cancel:
            s.selects = false;
            return s.long_press.stop();
        case Event::wheel: {
            const float before = s.scroll.y;
            if (s.rows > 1) s.roll(-3 * line_height(s.whole()) * e.moved.y);
            e.used = s.scroll.y != before;
            return;
        }
        case Event::typing:
            e.used = true;
            if (!e.unfinished) {
                s.unfinished.clear();
                return type(e.text);
            }
            s.unfinished = e.text;
            return s.changed_look();
        case Event::key_down: return s.key(e);
        case Event::pad_down:
            if (!e.presses("ui_accept")) return;
            e.used = true;
            return open_keyboard();
        default: return;
    }
}
