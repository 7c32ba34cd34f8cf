#include "ui/frame/osk.h"
#include "base/clock.h"
#include "core/palette.h"
#include "core/settings.h"
#include "ui/frame/layers.h"

static constexpr float GAP = 6;

namespace {
class KeyRow : public Control {                    // keys share its width by their weights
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

Osk::Osk() {
    set_visible(false);
    set_pointer(Pointer::stop);
    set_level(Layer::KEYBOARD);
    place(Align::fill, Align::end);
    const auto fit = [this] { set_min_size({0, std::clamp(0.44f * scene.size().y, 240.f, 420.f)}); };
    fit();
    scene.resized.connect(this, fit);
    scene.focus_moved.connect(this, &Osk::_follow);
}
void Osk::_build() {                               // whenever it opens: the theme may be another one
    clear();
    set_skin(dialog_skin());
    auto& panel = add<Panel>(Box{.fill = (classic_chrome() ? Palette->BG_PANEL : Palette->BG_DEEP.darker(0.4f)).alpha(0.97f), .inner = 10});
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
}
void Osk::_follow(Control* focus) {
    auto* const field = dynamic_cast<TextField*>(focus);
    if (field && Settings->osk_active() && !waits_for_accept(*field)) open(*field);
    else if (focus && visible()) close();
}
void Osk::open(TextField& field) {
    _target = field;
    if (!visible()) {
        _side = letters;
        _shift = false;
        _build();
    }
    field.edited.connect(this, &Osk::_show_text);
    _show_text();
    _build_keys();
    set_visible(true);
    _watch = each_frame(this, [this](float) {
        if (!_target || !_target->shown()) close();
    });
}
void Osk::close() {
    if (!visible()) return;
    _watch.stop();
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
    key.set_focus_mode(Focus::none);               // the field keeps it
    static_cast<KeyRow&>(row).add_weight(weight);
    return key;
}
void Osk::_add_char(Control& row, const std::string& text, const std::string& sign, float weight) {
    _add_key(row, sign, weight, Palette->TEXT_BRIGHT).pressed.connect(this, [this, text] { _type(text); });
}
void Osk::_add_row(const char* keys, bool framed) {
    auto& row = _keys->add<KeyRow>();
    const Color marked = Palette->NEON_YELLOW;
    if (framed) _add_key(row, _caps ? "⇪" : "⇧", 1.5f, _capital() ? marked : Palette->TEXT_BRIGHT).pressed.connect(this, &Osk::_shift_pressed);
    for (const char* key = keys; *key; ++key) {
        const std::string text = _capital() ? upper({key, 1}) : std::string(key, 1);
        _add_char(row, text, text);
    }
    if (framed) _add_key(row, "⌫", 1.5f, Palette->NEON_MAGENTA).pressed.connect(this, &Osk::_erase);
}
void Osk::_build_keys() {
    static constexpr const char *ROWS_ALPHA[] = {"1234567890", "qwertyuiop", "asdfghjkl", "zxcvbnm"},
                                *ROWS_SYM[] = {"1234567890", "!@#$%&*()-", "_=+/:;\"'", "?,.~[]"};
    _keys->clear();
    for (int i = 0; i < 4; ++i) _add_row((_side == letters ? ROWS_ALPHA : ROWS_SYM)[i], i == 3);
    auto& row = _keys->add<KeyRow>();
    _add_key(row, _side == letters ? "?123" : "ABC", 1.6f, Palette->NEON_CYAN).pressed.connect(this, [this] {
        _side = _side == letters ? symbols : letters;
        _build_keys();
    });
    _add_char(row, ".", ".");
    _add_char(row, " ", tr("space"), 5);
    _add_char(row, "@", "@");
    _add_key(row, tr("return"), 2, Palette->NEON_YELLOW).pressed.connect(this, &Osk::_return);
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
    if (_target) _target->type(text);
    if (!_shift || _caps) return;
    _shift = false;
    _build_keys();
}
void Osk::_erase() {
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
