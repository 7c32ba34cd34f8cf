// The text field as a control. Places in its text count characters.
#include "platform/controls/text_state.h"

static constexpr int LONG_PRESS_MS = 450;

static size_t byte_of(const std::string& text, int characters) {
    return utf8_first(text, size_t(std::max(0, characters))).size();
}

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
void TextField::type(std::string_view at_caret) { _field->edit(at_caret.size() == 1 && at_caret != " ", at_caret); }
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
void TextField::draw(Canvas& c) {
    TextState& s = *_field;
    const Look& look = s.looks();
    const bool disabled = ControlData::of(*this).disabled;
    if (const Box* box = box_of(look, disabled ? look.disabled : hovered() ? look.hover : look.normal))
        c.box({{}, size()}, *box);
    if (shows_focus() && look.focus.box) c.box({{}, size()}, *look.focus.box);
    if (!s.clears()) return;
    const Vec2 at = s.clear_button().center();
    const Color color = s.whole().color->alpha(0.7f);
    c.line(at + Vec2{-4, -4}, at + Vec2{4, 4}, color, 2, Edge::smooth);
    c.line(at + Vec2{-4, 4}, at + Vec2{4, -4}, color, 2, Edge::smooth);
}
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
        case Event::cancel: s.selects = false; return s.long_press.stop();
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
