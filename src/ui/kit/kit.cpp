#include "ui/kit/kit.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/kit/osk.h"

// ---- Buttons ----

void add_button_juice(Button& button) {
    button.went_down.connect(&button, [&button] {
        if (Settings->ambience > 0) button.tint_to({1.35f, 1.35f, 1.35f}, 0);
    });
    button.went_up.connect(&button, [&button] { button.tint_to({}, 180, Ease::quad_out); });
}
static Button& add_button(Control& to, Text text, Look look) {
    auto& button = to.add<Button>(std::move(text));
    button.set_look(std::move(look));
    if (!classic_chrome()) add_button_juice(button);
    return button;
}
static void flash_edges(Button& block) {
    if (Settings->ambience == 0 || classic_chrome()) return;
    auto& light = block.add<Panel>(Box{.edge = {1, 1, 1}, .radius = 10, .border = 3});
    light.set_pointer(Pointer::ignore);
    light.set_rect({{}, block.size()});
    light.fade_to(0, 250);
    after_ms(&light, 250, [&light] { light.remove(); });
}
Button& block_button(Control& to, Text text, Color c) {
    auto& block = add_button(to, std::move(text), block_look(c));
    later(&block, [&block] { flash_edges(block); });
    return block;
}
void set_block_text(Button& block, Text text) {
    if (text.shown == block.text()) return;
    block.set_text(std::move(text));
    later(&block, [&block] { flash_edges(block); });   // by then the block has its new size
}
Button& neon_button(Control& to, Text text, Color c, bool first) {
    Button& button = add_button(to, std::move(text), glass_look(c, first));
    if (is_phone()) button.set_min_size({0, 52});
    return button;
}
Button& small_button(Control& to, Text text, bool leads_into_game) {
    return add_button(to, std::move(text), small_look(leads_into_game));
}
Button& flat_button(Control& to, Text text, Color c, float size, Text tooltip) {
    auto& button = to.add<Button>(std::move(text));
    button.set_look(flat_look(c, size));
    button.set_focus_mode(Focus::none);
    button.set_tooltip(std::move(tooltip));
    return button;
}
void solidify_overlay_button(Button& button, Color accent) {
    if (classic_chrome()) return;
    Look look = glass_look(accent);
    const Color dark{0.2f * accent.r, 0.2f * accent.g, 0.2f * accent.b};
    look.normal.box->fill = dark.alpha(0.9f);
    look.hover.box->fill = dark.alpha(0.95f);
    look.pressed.box->fill = dark.alpha(0.98f);
    look.hover.text = Palette->TEXT_BRIGHT;
    button.set_look(look);
}

Toggle& add_tab(Control& to, Text text, bool small) {
    auto& tab = to.add<Toggle>(std::move(text));
    tab.set_look(small ? chip_look() : tab_look());
    tab.set_group(&to);
    return tab;
}

static constexpr float BUTTON_GAP = 12;
Button& ButtonRow::button(Text text, Color c, bool first) { return neon_button(*this, std::move(text), c, first); }
static std::vector<Control*> visible_children(const Control& c) {
    auto all = c.children();
    std::erase_if(all, [](Control* child) { return !child->visible(); });
    return all;
}
float ButtonRow::measure_width() const {
    float widest = 0;
    for (const Control* child : visible_children(*this)) widest = std::max(widest, child->min_width());
    return widest;
}
bool ButtonRow::_fits(float width) const {
    const float n = float(visible_children(*this).size());
    return n * measure_width() + (n - 1) * BUTTON_GAP <= width + 0.5f;
}
float ButtonRow::measure_height(float width) const {
    const auto all = visible_children(*this);
    const float n = float(all.size());
    if (all.empty()) return 0;
    float highest = 0, sum = (n - 1) * BUTTON_GAP;
    for (const Control* child : all) {
        highest = std::max(highest, child->min_height((width - (n - 1) * BUTTON_GAP) / n));
        sum += child->min_height(width);
    }
    return _fits(width) ? highest : sum;
}
void ButtonRow::arrange() {
    const auto all = visible_children(*this);
    const float n = float(all.size()), each = (size().x - (n - 1) * BUTTON_GAP) / n;
    const bool fits = _fits(size().x);
    Vec2 at;
    for (Control* child : all) {
        const Vec2 s = fits ? Vec2{each, size().y} : Vec2{size().x, child->min_height(size().x)};
        child->set_rect({at, s});
        if (fits) at.x += each + BUTTON_GAP;
        else at.y += s.y + BUTTON_GAP;
    }
}

bool phone_is_upright() { return is_phone() && scene.size().y > scene.size().x; }
bool phone_lies_flat() { return is_phone() && scene.size().x > scene.size().y; }
Vec2 window_pixels() {
    const Vec2 exact = scene.size() * scene.density();
    return {std::round(exact.x), std::round(exact.y)};
}
float menu_scale() {
    static constexpr Vec2 UPRIGHT{480, 900};   // the size that has to fit into the window
    if (!is_phone())
        return Settings->ui_size > 0 ? float(Settings->ui_size) / 100 : SettingsStore::is_steam_deck() ? 1.4f : 1;
    if (!phone_is_upright()) return 1.5f;
    const Vec2 pixels = window_pixels();
    return std::min(pixels.x / UPRIGHT.x, pixels.y / UPRIGHT.y) / std::min(pixels.x / 1280, pixels.y / 860);
}

void fit_to_window(Control& owner, Fn fit) {
    fit();
    scene.resized.connect(&owner, std::move(fit));
}
void keep_over_keyboard(Control& holder) {
    each_frame(&holder, [&holder, lifted = 0.f](float) mutable {
        const float keyboard = std::max(scene.keyboard_height(), Osk::covered());
        const Control* const field = scene.focus();
        float lift = 0;
        if (keyboard > 0 && scene.typing() && holder.contains(field)) {
            const Rect at = field->rect_in(scene.root()).moved({0, lifted});
            lift = std::max(0.f, std::min(at.bottom() - (scene.size().y - keyboard - 12), at.y - 8));
        }
        if (std::abs(lift - lifted) >= 1) holder.set_shift({0, -(lifted = lift)});
    });
}

// ---- Texts and panels ----

Label& add_wrapped(Control& to, Text text, Ink ink) {
    auto& label = to.add<Label>(std::move(text), std::move(ink));
    label.set_overflow(Overflow::wrap);
    return label;
}
static Panel& add_mark(Control& to, Text text, const Box& box, Ink ink, Color c) {
    auto& panel = to.add<Panel>(box);
    panel.set_pointer(Pointer::ignore);
    panel.place(Align::start, Align::center);
    ink.color = c;
    panel.add<Label>(std::move(text), ink).set_align(Align::center);
    return panel;
}
TextField& add_name_field(Control& to, const std::string& name) {
    auto& field = to.add<TextField>(name);
    field.set_max_length(MAX_NICK);
    const auto select = [&field] {   // later, because the press still places the caret
        if (field.text() == "Player") later(&field, [&field] { field.select_all(); });
    };
    field.focused.connect(&field, select);
    field.input.connect(&field, [select](const Event& e) {
        if (e.kind == Event::press) select();
    });
    return field;
}
Panel& add_pill(Control& to, Text text, Color c) {
    return add_mark(to, std::move(text), pill_box(c), strong_ink(13), pill_ink(c));
}
Panel& add_badge(Control& to, int count, Color c) {
    Panel& badge = add_mark(to, std::to_string(count), badge_box(c), strong_ink(11), badge_ink(c));
    badge.set_visible(count > 0);
    return badge;
}
Control& add_spacer(Control& to, float height) {
    Control& spacer = to.add();
    spacer.set_min_size({0, height});
    return spacer;
}
Panel& framed_panel(Control& to, Color accent) {
    Box box = panel_box(12);
    if (!classic_chrome()) {
        box.edge = accent;
        box.border = 2;
        box.inner = 16;
        box.glow = accent.alpha(0.35f);
        box.glow_size = 7;
    }
    return to.add<Panel>(box);
}
Panel& classic_scroll_box(Control& to) {
    return to.add<Panel>(
        classic_chrome() ? Box{.fill = {1, 1, 1}, .edge = {0.5f, 0.5f, 0.5f}, .border = 1, .inner = 6} : Box());
}
Ink log_ink(bool dark) {
    Ink ink;
    ink.color = Palette->TEXT_BRIGHT;
    if (classic_chrome()) ink.color = dark ? Color{0.86f, 0.89f, 0.95f} : Color{0, 0, 0};
    return ink;
}

// ---- Focus ----

bool takes_focus(const Control& c) {
    const auto* button = dynamic_cast<const Button*>(&c);
    return c.focus_mode() == Focus::all && c.shown() && !(button && button->disabled());
}
Control* first_stop(Control& in) {
    Control *button = nullptr, *other = nullptr;
    in.walk([&](Control& c) {
        if (button || !c.visible()) return false;
        if (takes_focus(c)) {
            if (dynamic_cast<Button*>(&c)) button = &c;
            else if (!other) other = &c;
        }
        return !button;
    });
    return button ? button : other;
}
bool focus_first(Control& in) {
    if (is_phone() && pads.count() == 0) return false;
    Control* const stop = first_stop(in);
    if (stop) stop->take_focus();
    return stop;
}

// ---- The ring ----

static constexpr float OUTSIDE = 5, ARM = 18, THICK = 3, HALO = 4, TRAVEL_S = 0.12f;

FocusRing::FocusRing() {
    set_pointer(Pointer::ignore);
    set_visible(false);
    each_frame(this, [this](float seconds) { _follow(seconds); });   // the framed control may scroll, move or vanish
}
static bool scrolled_away(const Control& c) {
    const auto* area = c.above<ScrollArea>();
    return area && !Rect({}, area->size()).has(c.rect_in(*area).center());
}
void FocusRing::_follow(float seconds) {
    Control* const focus = scene.focus();
    if (!focus || !focus->shows_focus() || scene.typing() || scrolled_away(*focus)) {
        _at = nullptr;
        return set_visible(false);
    }
    const Rect to = focus->rect_in(scene.root()).grown(OUTSIDE);
    if (_at.get() != focus) {
        _from = _at ? _now : to.grown(0.075f * std::min(to.w, to.h));
        _at = focus;
        _part = Settings->ambience > 0 ? 0 : 1;
    }
    _part = std::min(1.f, _part + seconds / TRAVEL_S);
    const float k = 1 - std::pow(1 - _part, 3.f);
    const auto between = [k](float a, float b) { return a + (b - a) * k; };
    const Rect now{between(_from.x, to.x), between(_from.y, to.y), between(_from.w, to.w), between(_from.h, to.h)};
    set_visible(true);
    if (now == _now) return;
    _now = now;
    set_rect(now.grown(HALO + THICK));
}
void FocusRing::draw(Canvas& c) {
    const Rect r = Rect({}, c.size()).grown(-HALO - THICK);
    const float arm = std::min(ARM, 0.4f * std::min(r.w, r.h)), radius = std::min(10.f, arm);
    for (const auto& [width, color] :
        {std::pair(THICK + 2 * HALO, Palette->NEON_CYAN.alpha(0.25f)), std::pair(THICK, Palette->TEXT_BRIGHT)})
        for (int i = 0; i < 4; ++i) {
            const bool right = i == 1 || i == 2, low = i >= 2;
            const Vec2 corner{right ? r.right() : r.x, low ? r.bottom() : r.y},
                in{right ? -1.f : 1.f, low ? -1.f : 1.f};
            std::vector<Vec2> path = arc(
                corner + Vec2{in.x * radius, in.y * radius}, radius, float(i + 2) * TAU / 4, float(i + 3) * TAU / 4);
            const Vec2 down = corner + Vec2{0, in.y * arm}, along = corner + Vec2{in.x * arm, 0};
            path.insert(path.begin(), i % 2 == 0 ? down : along);
            path.push_back(i % 2 == 0 ? along : down);
            c.line(path, color, width, Edge::smooth);
        }
}
