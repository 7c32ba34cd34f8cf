#include "ui/kit/osk.h"
#include "base/clock.h"
#include "core/palette.h"
#include "core/settings.h"
#include "ui/kit/layers.h"

static constexpr float GAP = 6;
static constexpr int REPEAT_AFTER_MS = 350, REPEAT_MS = 80, ECHO_MS = 90, HOLD_MS = 400;

// Three rows of letter keys. The lowest row stands between two wide keys.
struct Letters {
    std::string_view language;
    const char *high, *middle, *low;
};
static constexpr Letters LATIN{"en", "qwertyuiop", "asdfghjkl", "zxcvbnm"},
    OTHERS[] = {{"fr", "azertyuiop", "qsdfghjklm", "wxcvbnéèçà"}, {"de", "qwertzuiopü", "asdfghjklöä", "yxcvbnmß"},
        {"es", "qwertyuiop", "asdfghjklñ", "zxcvbnm"}, {"pt", "qwertyuiop", "asdfghjklç", "zxcvbnm"},
        {"it", "qwertyuiopè", "asdfghjklòà", "zxcvbnmùì"}, {"ru", "йцукенгшщзхъ", "фывапролджэ", "ячсмитьбюё"}};
// The first letter of each entry offers the others while its key is held
static constexpr std::string_view MORE[] = {
    "aàáâãäåæ", "cç", "eéèêë", "iíìîï", "nñ", "oóòôõöøœ", "sß", "uúùûü", "yýÿ", "!¡", "?¿"};

static const Letters& own_letters() {
    const auto found = std::find_if(
        std::begin(OTHERS), std::end(OTHERS), [](const Letters& one) { return one.language == Settings->language; });
    return found == std::end(OTHERS) ? LATIN : *found;
}
static std::string more_of(const std::string& letter) {   // the letter and its accented forms; empty if it has none
    const std::string small = lower(letter);
    for (const std::string_view all : MORE)
        if (!small.empty() && all.starts_with(small)) return letter == small ? std::string(all) : upper(all);
    return {};
}
static std::vector<std::string> characters(std::string_view text) {
    std::vector<std::string> all;
    for (; !text.empty(); text.remove_prefix(all.back().size())) all.push_back(utf8_first(text, 1));
    return all;
}

namespace {
class KeyRow : public Control {   // its keys share the row's width by their weights
public:
    KeyRow() { expand(); }
    void add_weight(float weight) { _weights.push_back(weight); }

protected:
    void arrange() override {
        float all = 0, x = 0;
        for (const float weight : _weights) all += weight;
        const float each = (size().x - GAP * float(_weights.size() - 1)) / all;
        for (size_t i = 0; i < _weights.size(); ++i) {
            child(int(i)).set_rect({x, 0, each * _weights[i], size().y});
            x += each * _weights[i] + GAP;
        }
    }

private:
    std::vector<float> _weights;
};
}

static Weak<Osk> opened;
float Osk::covered() { return opened && opened->visible() ? opened->size().y : 0; }

Osk::Osk(Control& main) {
    set_visible(false);
    set_pointer(Pointer::stop);
    set_level(Layer::KEYBOARD);
    place(Align::fill, Align::end);
    fit_to_window(*this, [this] { set_min_size({0, std::clamp(0.44f * scene.size().y, 240.f, 420.f)}); });
    scene.focus_moved.connect(this, &Osk::_follow);
    main.first_look.connect(this, &Osk::_hear);
}
void Osk::_build() {   // at each opening, since the theme may have changed
    clear();
    set_skin(dialog_skin());
    auto& panel = add<Panel>(
        Box{.fill = (classic_chrome() ? Palette->BG_PANEL : Palette->BG_DEEP.darker(0.4f)).alpha(0.97f), .inner = 10});
    auto& all = panel.add<Column>(GAP);
    auto& top = all.add<Row>(GAP);
    _preview = &top.add<Label>(std::string(), Ink{.size = 22, .color = Palette->NEON_CYAN});
    _preview->set_overflow(Overflow::cut);
    _preview->expand();
    auto& close_key = flat_button(top, tr("✕  Close"), Palette->TEXT_DIM, 17);
    close_key.set_min_size({150, 40});
    close_key.pressed.connect(this, &Osk::close);
    _keys = &all.add<Column>(GAP);
    _keys->expand();
    _mark = &add<Drawing>([this](Canvas& c) {
        c.box(marked().rect_in(*this).grown(2), {.fill = Palette->NEON_CYAN.alpha(0.2f),
                                                    .edge = Palette->TEXT_BRIGHT,
                                                    .glow = Palette->NEON_CYAN.alpha(0.5f),
                                                    .radius = 8,
                                                    .border = 3,
                                                    .glow_size = 8});
    });
    _mark->set_pointer(Pointer::ignore);
    _mark->set_level(1);
    _more = nullptr;
    _rows = {{&close_key}};
    _row = 3;   // the marked key begins in the middle of the letters
    _column = 4;
    _kept_x = -1;
}
// Opens the keyboard for a field with the focus, but not for one that a pad only passes on its way elsewhere.
void Osk::_follow(Control* focus) {
    auto* const field = dynamic_cast<TextField*>(focus);
    const bool passes = scene.steering() && (_steps || !scene.modal());
    if (field && Settings->osk_active() && !passes) open(*field);
    else if (focus && visible()) close();
}
void Osk::open(TextField& field) {
    if (_target) _target->edited.disconnect(this);
    _target = field;
    if (!visible()) {
        _side = letters;
        _shift = false;
        _build();
    }
    field.edited.connect(this, &Osk::_show_text);
    opened = *this;
    _show_text();
    _build_keys();
    set_visible(true);
    _watch = each_frame(this, [this](float) {
        if (!_target || !_target->shown()) return close();
        _mark->set_visible(scene.steering());
        _repeat();
    });
}
void Osk::close() {
    if (!visible()) return;
    _watch.stop();
    _hold.stop();
    _held = {};
    if (_target) _target->edited.disconnect(this);
    _target = nullptr;
    set_visible(false);
    closed.emit();
}
void Osk::_show_text() {
    if (!_target) return;
    const std::string& text = _target->text();
    if (text.empty()) return _preview->set_text(_target->hint());
    std::string shown = text;
    if (_target->secret()) {
        shown.clear();
        for (size_t i = 0; i < utf8_length(text); ++i) shown += "•";
    }
    _preview->set_text(shown);
}

// ---- Keys ----

Button& Osk::_add_key(Control& row, const std::string& sign, float weight, Color c) {
    auto& key = row.add<Button>(sign);
    Look look = glass_look(Palette->TEXT_DIM);
    look.normal.text = c;
    look.ink.size = 24;
    for (auto* state : {&look.normal, &look.hover, &look.pressed})
        if (state->box) state->box->inner = 0;
    key.set_look(look);
    key.set_focus_mode(Focus::none);   // the text field keeps the focus
    static_cast<KeyRow&>(row).add_weight(weight);
    _rows.back().push_back(&key);
    return key;
}
void Osk::_add_char(Control& row, const std::string& text, const std::string& sign, float weight) {
    auto& key = _add_key(row, sign, weight, Palette->TEXT_BRIGHT);
    key.went_down.connect(this, [this, &key] {
        if (_more && !_more->contains(&key)) _take_back();
        if (!_more)
            _hold = after_ms(&key, HOLD_MS, [this, &key] {
                if (key.down()) _offer_more(key, key.text());
            });
    });
    key.went_up.connect(this, [this] {   // the finger may have slid from the letter to an accent
        if (!_more) return;
        for (Button* const other : std::vector(_rows.back()))
            if (Rect({}, other->size()).has(other->pointer_at())) return other->press();
    });
    key.pressed.connect(this, [this, &key, text] {
        if (!_more || _more->contains(&key)) _type(text);
    });
}
void Osk::_add_row(std::string_view keys, bool framed) {
    auto& row = _keys->add<KeyRow>();
    _rows.emplace_back();
    const Color marked = Palette->NEON_YELLOW;
    if (framed)
        _add_key(row, _caps ? "⇪" : "⇧", 1.5f, _capital() ? marked : Palette->TEXT_BRIGHT)
            .pressed.connect(this, &Osk::_shift_pressed);
    for (const std::string& key : characters(_capital() ? upper(keys) : keys)) _add_char(row, key, key);
    if (framed) _add_key(row, "⌫", 1.5f, Palette->NEON_MAGENTA).pressed.connect(this, &Osk::_erase);
}
void Osk::_build_keys() {
    static constexpr Letters SYMBOLS{"", "!@#$%&*()-", "_=+/:;\"'", "?,.~[]"};
    const bool two_alphabets = own_letters().language == "ru";
    const Letters& shown = _side == symbols ? SYMBOLS : two_alphabets && _latin ? LATIN : own_letters();
    _take_back();
    _keys->clear();
    _rows.resize(1);
    _add_row("1234567890", false);
    _add_row(shown.high, false);
    _add_row(shown.middle, false);
    _add_row(shown.low, true);
    auto& row = _keys->add<KeyRow>();
    _rows.emplace_back();
    _add_key(row, _side == letters ? "?123" : "ABC", 1.6f, Palette->NEON_CYAN).pressed.connect(this, [this] {
        _side = _side == letters ? symbols : letters;
        _build_keys();
    });
    if (two_alphabets && _side == letters)
        _add_key(row, _latin ? "АБВ" : "ABC", 1.6f, Palette->NEON_CYAN).pressed.connect(this, [this] {
            _latin = !_latin;
            _build_keys();
        });
    _add_char(row, ".", ".");
    _add_char(row, " ", tr("space"), 5);
    _add_char(row, "@", "@");
    _add_key(row, tr("return"), 2, Palette->NEON_YELLOW).pressed.connect(this, &Osk::_return);
    _column = std::min(_column, _rows[_row].size() - 1);
    _mark->redraw();
}

// ---- Typing ----

void Osk::_shift_pressed() {
    const int64_t now = now_ms();
    if (now - _shift_ms < 400) {
        _caps = !_caps;
        _shift = false;
    } else if (_caps) _caps = false;
    else _shift = !_shift;
    _shift_ms = now;
    _build_keys();
}
void Osk::_type(const std::string& text) {
    _take_back();
    if (_target) _target->type(text);
    if (!_shift || _caps) return;
    _shift = false;
    _build_keys();
}
void Osk::_offer_more(const Button& key, const std::string& letter) {
    const std::vector<std::string> all = characters(more_of(letter));
    if (all.empty()) return;
    const Rect at = key.rect_in(*this);
    const Vec2 room{float(all.size()) * (std::max(at.w, 44.f) + GAP) + GAP, at.h + 2 * GAP};
    _more = &add<Panel>(
        Box{.fill = Palette->BG_PANEL.alpha(1), .edge = Palette->NEON_CYAN, .radius = 8, .border = 2, .inner = GAP});
    _more->place(Align::start, Align::start);
    _more->set_min_size(room);
    _more->set_margin({std::clamp(at.center().x - room.x / 2, 0.f, size().x - room.x), at.y - room.y, 0, 0});
    auto& row = _more->add<KeyRow>();
    _rows.emplace_back();
    for (const std::string& one : all) _add_char(row, one, one);
    _letter_at = {std::exchange(_row, _rows.size() - 1), std::exchange(_column, 1)};
    _mark->redraw();
}
void Osk::_take_back() {
    if (!_more) return;
    std::exchange(_more, nullptr)->remove();
    _rows.pop_back();
    std::tie(_row, _column) = _letter_at;
    _mark->redraw();
}
void Osk::_erase() {
    _take_back();
    if (!_target) return;
    if (!_target->selected().empty()) return _target->type("");
    const int caret = _target->caret();
    if (caret == 0) return;
    const std::string text = _target->text(), before = utf8_first(text, size_t(caret));
    _target->set_text(utf8_first(text, size_t(caret) - 1) + text.substr(before.size()));
    _target->set_caret(caret - 1);
    _target->edited.emit(_target->text());
}
void Osk::_return() {
    const Weak<Osk> self = this;
    if (_target) _target->submitted.emit(_target->text());
    if (!self) return;
    submitted.emit();
    if (self) close();
}

// ---- Pads ----

void Osk::_hear(Event& e) {
    if (e.used) return;
    // Some pads also send Enter and arrow keys for their buttons
    if (e.kind == Event::key_down || e.kind == Event::typing) {
        e.used = now_ms() - _pad_ms < ECHO_MS;
        return;
    }
    if (e.kind != Event::pad_down && e.kind != Event::pad_up && e.kind != Event::pad_axis) return;
    if (visible()) return _steer(e);
    for (const char* way : {"ui_left", "ui_right", "ui_up", "ui_down"}) _steps |= e.presses(way) || e.repeats(way);
    if (_steps) later(this, [this] { _steps = false; });
    auto* const field = dynamic_cast<TextField*>(scene.focus());
    if (!field || !field->shown() || !Settings->osk_active() || !e.presses("ui_accept")) return;
    e.used = true;   // the player had closed the keyboard and wants it back
    _pad_ms = now_ms();
    open(*field);
}
void Osk::_steer(Event& e) {
    e.used = true;
    if (e.kind == Event::pad_down) _pad_ms = now_ms();
    if (e.kind == Event::pad_down && e.button == Pad::start) return _return();
    if (e.presses("ui_cancel")) return _more ? _rows.back().front()->press() : close();
    for (const char* action : {"ui_accept", "ui_left", "ui_right", "ui_up", "ui_down"}) {
        if (!e.presses(action)) continue;
        const bool types = action == std::string_view("ui_accept") && marked().text() != "⌫";
        _held = types ? "" : action;
        _repeat_ms = now_ms() + REPEAT_AFTER_MS;
        return _push(action);
    }
}
void Osk::_repeat() {
    if (_held.empty() || now_ms() < _repeat_ms) return;
    if (!held(_held, false)) _held = {};
    else {
        _repeat_ms = now_ms() + REPEAT_MS;
        _push(_held);
    }
}
// Moves the mark or presses its key. Beyond an edge the mark goes on at the opposite one. On the way up and down it
// keeps to the column where it began, however wide the keys between are.
void Osk::_push(std::string_view action) {
    _hold.stop();
    if (action == "ui_accept") {
        const std::string letter = marked().text();
        const bool chosen = _more;
        _rows[_row][_column]->press();
        if (!chosen && visible())
            _hold = after_ms(this, HOLD_MS, [this, letter] {
                if (!held("ui_accept", false) || more_of(letter).empty()) return;
                _erase();   // the press has already typed the plain letter
                _offer_more(marked(), letter);
            });
        return;
    }
    if (_more && action != "ui_left" && action != "ui_right") return;
    const auto next = [](size_t at, bool on, size_t count) { return (at + (on ? 1 : count - 1)) % count; };
    if (action == "ui_left" || action == "ui_right") {
        _column = next(_column, action == "ui_right", _rows[_row].size());
        _kept_x = -1;
    } else {
        if (_kept_x < 0) _kept_x = marked().rect_in(*this).center().x;
        _row = next(_row, action == "ui_down", _rows.size());
        const auto& row = _rows[_row];
        const auto distance = [this](const Button* key) {
            const Rect r = key->rect_in(*this);
            return std::max(r.x - _kept_x, _kept_x - r.right());
        };
        _column = size_t(std::min_element(row.begin(), row.end(), [&](auto* a, auto* b) {
            return distance(a) < distance(b);
        }) - row.begin());
    }
    _mark->redraw();
}
