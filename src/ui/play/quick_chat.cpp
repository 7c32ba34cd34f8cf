#include "ui/play/quick_chat.h"
#include "core/looks.h"
#include "core/palette.h"
#include "platform/text/font.h"
#include <array>

QuickChat::QuickChat() {
    set_pointer(Pointer::ignore);
    set_visible(false);
    first_look.connect(this, &QuickChat::_on_key);
}

void QuickChat::open(std::vector<QuickItem> items) {
    _items = std::move(items);
    _hover = -1;
    _kb = false;
    _last_mp = pointer_at();
    set_visible(true);
    fade_to(1, 0);
    _frames = each_frame(this, [this](float) { _step(); });
    redraw();
}
void QuickChat::prewarm(std::vector<QuickItem> items) {
    _items = std::move(items);
    fade_to(0, 0);
    set_visible(true);
    after_frames(this, 2, [this] {
        if (is_open()) return;   // the wheel was opened meanwhile
        set_visible(false);
        fade_to(1, 0);
    });
}
void QuickChat::_hide() {
    _frames.stop();
    set_visible(false);
}
void QuickChat::cancel() {
    _hover = -1;
    _kb = false;
    _hide();
}
int QuickChat::close_and_pick() {
    _hide();
    const int choice = _hover;
    if (choice >= 0) picked.emit(choice, _items[size_t(choice)]);
    return choice;
}

// ---- Pointing ----

int QuickChat::wedge_at(Vec2 v, int count) {
    const float wedge = TAU / float(count);
    return std::min(int(wrap(std::atan2(v.y, v.x) + TAU / 4 + wedge / 2, TAU) / wedge), count - 1);
}
void QuickChat::nav(int step) {
    const int n = int(_items.size());
    if (n == 0) return;
    _kb = true;
    _hover = _hover < 0 ? (step < 0 ? n - 1 : 0) : (_hover + step + n) % n;
    redraw();
}
void QuickChat::_on_key(Event& e) {
    if (!is_open() || e.kind != Event::key_down) return;
    if (e.key == Key::right || e.key == Key::down) nav(1);
    else if (e.key == Key::left || e.key == Key::up) nav(-1);
    else return;
    e.used = true;
}
void QuickChat::_step() {
    const int n = int(_items.size());
    if (n == 0) return;
    const Vec2 now = pointer_at(), off = now - size() * 0.5f, stick{pads.axis(Pad::right_x), pads.axis(Pad::right_y)};
    if ((now - std::exchange(_last_mp, now)).length() > 2) _kb = false;
    int hover = _kb ? _hover : off.length() > 0.7f * R_IN ? wedge_at(off, n) : -1;
    if (stick.length() > 0.45f) {
        _kb = false;
        hover = wedge_at(stick, n);
    }
    if (std::exchange(_hover, hover) != hover) redraw();
}

// ---- Drawing ----

// Text with any character from U+2000 on: in UTF-8 these begin with 0xE2 or more, all others don't
bool QuickChat::is_emoji(std::string_view text) {
    for (size_t i = 0; i < text.size(); ++i) {
        const auto c = uint8_t(text[i]);
        if (c >= 0xE3
            || (c == 0xE2 && i + 2 < text.size() && (uint8_t(text[i + 1]) > 0x80 || uint8_t(text[i + 2]) > 0x80)))
            return true;
    }
    return false;
}

void QuickChat::draw(Canvas& c) {
    const int n = int(_items.size());
    if (n == 0) return;
    const Vec2 middle = size() * 0.5f;
    const Color dark = Palette->BG_PANEL.alpha(1).darker(0.35f), cyan = Palette->NEON_CYAN,
                bright = Palette->TEXT_BRIGHT;
    c.disc(middle, R_OUT + 46, dark.darker(0.5f).alpha(0.55f));
    const float wedge = TAU / float(n);
    for (int i = 0; i < n; ++i) {
        const float from = -TAU / 4 - wedge / 2 + float(i) * wedge + 0.03f, to = from + wedge - 0.06f;
        std::vector<Vec2> shape = arc(middle, R_OUT, from, to, 11);
        const std::vector<Vec2> inner = arc(middle, R_IN, to, from, 11);
        shape.insert(shape.end(), inner.begin(), inner.end());
        const bool lit = i == _hover;
        c.polygon(shape, dark.alpha(0.9f), Edge::smooth);
        if (lit) c.polygon(shape, cyan.alpha(0.22f), Edge::smooth);
        shape.push_back(shape.front());
        c.line(shape, lit ? cyan : Palette->TEXT_DIM.alpha(0.5f), lit ? 2 : 1, Edge::smooth);
        const float angle = from - 0.03f + wedge / 2, size = is_emoji(_items[size_t(i)].label) ? 34 : 22;
        const Vec2 at = middle + Vec2{std::cos(angle), std::sin(angle)} * ((R_IN + R_OUT) / 2);
        c.text(at + Vec2{0, 0.36f * size}, _items[size_t(i)].label, {.size = size, .color = legible(bright, dark)},
            Align::center);
    }
    c.disc(middle, R_IN, dark.alpha(0.96f));
    c.line(arc(middle, R_IN, 0, TAU, 49), cyan.alpha(0.8f), 1.5f, Edge::smooth);
    const std::string words = _hover < 0 ? "Emote wheel" : _items[size_t(_hover)].label;
    c.text(middle + Vec2{0, 4}, words, {.size = is_emoji(words) ? 30.f : 21.f, .color = legible(bright, dark)},
        Align::center);
    c.text(middle + Vec2{0, 24}, _hover < 0 ? "flick · release to send" : "release to send",
        {.size = 12, .color = legible(quiet_color(), dark)}, Align::center);
}
