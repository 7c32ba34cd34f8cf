#include "ui/shell/shell.h"
#include "core/audio.h"
#include "core/settings.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/kit.h"
#include "ui/kit/scenes/audio_viz.h"
#include "ui/kit/scenes/floating_pieces.h"
#include "ui/kit/scrolling.h"
#include "ui/shell/kit.h"
#include "ui/shell/legend.h"
#include "ui/shell/live.h"
#include "ui/shell/pages.h"
#include "ui/shell/rail.h"
#include "ui/shell/status_bar.h"

// Units along a phone's short side, with which texts are as large as on a desktop
static constexpr float SHORT_SIDE = 413;
static constexpr float LONG_SIDE = 560;   // least units along a phone's long side, for any size of texts
// Length of a phone's short side; longer ones, as of tablets, get more units
static constexpr float PHONE_INCHES = 4.7f;
static constexpr float DARKER = 0.22f;   // how much darker the backdrop is behind all pages but HOME

Shell::Shell(MainScreen& main) : main(main) {
    _follow_game();
    every_ms(this, 1000, [this] { _look_for_rooms(); });
    every_ms(this, 60000, [this] { refresh(); });   // pages show times, such as "5m ago", and the puzzle of the day
    window.focus_changed.connect(this, [this] { _in_background = !window.focused(); });
    scene.resized.connect(this, [this] {
        if (!showing()) return;
        // The same layout, but the scale, and with it the font, may have changed
        if (_measure() == _shape) return panel()->set_skin(panel_skin());
        const KeptFocus focus(*_column);
        const Vec2 place = _scroll->offset();
        const auto [top, y] = _top_part();
        _build_frame();
        _scroll->set_offset(place);
        if (place.y > 0 && !top.empty()) later(_body.get(), [this, top = top, y = y] { _scroll_to(top, y, 30); });
        focus.restore(*_column);
        if (!_column->contains(scene.focus())) _land();   // an open dialog will return the focus to this control
    });
    scene.focus_moved.connect(this, [this](Control* focus) {
        const int across = std::exchange(_across, 0);
        // Left and right arrows lead into the rail or the page, never up to the status bar
        if (across != 0 && focus && _body && !_column->contains(focus) && !_in_rail())
            return void(across < 0 ? _to_rail() : _to_page());
        if (focus && _body && _column->contains(focus)) _set_stop(focus);
        if (std::exchange(_steps, false)) Audio->play_ui("move");
    });
}
Shell::~Shell() = default;

float Shell::scale() const {
    if (!is_phone()) return menu_scale();
    const Vec2 pixels = window_pixels();
    const float side = std::min(pixels.x, pixels.y), inches = side / window.dpi(),
                units = SHORT_SIDE * std::clamp(inches / PHONE_INCHES, 1.f, 1.7f),
                largest = std::max(1.f, units * std::max(pixels.x, pixels.y) / side / LONG_SIDE);
    return side / units / std::min(pixels.x / 1280, pixels.y / 860)
         * std::min(float(Settings->ui_size_touch) / 100, largest);
}
Shape Shell::_measure() const {
    const Vec2 s = scene.size();
    const bool stacked = s.y > 1.2f * s.x, tiny = !stacked && s.y < 580;
    return {.stacked = stacked,
        .narrow = stacked && s.x < 380,
        .low = !stacked && s.y < 780,
        .tiny = tiny,
        .slim = stacked || s.x < 800,
        .single = stacked || s.x < 700,
        .rail_below = is_phone() && (stacked || tiny)};
}

const Page* Shell::_made_page() const {
    const auto page = _pages.find(page_kind(_at).key);
    return page == _pages.end() ? nullptr : page->second.get();
}
float Shell::foot() const {
    const float below = _shape.rail_below && _rail && _rail->open() ? _rail->size().y : 0;
    const Page* const page = _made_page();
    return page ? std::max(below, page->foot()) : below;
}
const Control* Shell::kept_clear() const { return _made_page() ? _made_page()->kept_clear() : nullptr; }

// ---- The frame

namespace {
// Asks for no width: else a page that is too wide would push the status bar over the screen's edge
class PageArea : public ScrollArea {
protected:
    float measure_width() const override { return 0; }
};
}

void Shell::build(Control& panel) {
    panel.input.connect(this, &Shell::_on_key);
    panel.first_look.connect(this, &Shell::_on_any);
    if (!showing()) return;
    _build_frame();
    _land();   // the control that had the focus was removed
}
void Shell::opened() {
    if (_column && _measure() == _shape) _open_page();
    else _build_frame();
    _land();
    refresh();
}
void Shell::closed() {
    _scrolling_back.stop();
    _clear_page();
}

void Shell::_build_frame() {
    const bool open = !_rail || _rail->open();
    _clear_page();
    panel()->clear();
    _shape = _measure();
    panel()->set_skin(panel_skin());
    auto& pieces = panel()->add<FloatingPieces>();
    if (!_shape.tiny) {
        auto& spectrum = panel()->add<AudioViz>();
        spectrum.tint = Palette->NEON_CYAN;
        spectrum.alpha = 0.3f;
        spectrum.height_frac = 0.75f;
        spectrum.place(Align::fill, Align::end);
        spectrum.set_min_size({0, 150});
    }
    auto& dark = panel()->add<Panel>(Box{.fill = Palette->BG_DEEP});
    dark.set_pointer(Pointer::ignore);
    dark.fade_to(0, 0);
    _dark = dark;

    auto& all = panel()->add<Column>();
    all.set_margin(scene.safe_area());
    keep_over_keyboard(all);
    add_status_bar(all, *this);
    auto& stage = all.add<Row>();
    stage.expand();
    Rail& rail = (_shape.rail_below ? static_cast<Control&>(all) : stage).add<Rail>(*this);
    rail.set_open(open, false);
    _rail = rail;
    auto& column = stage.add<Column>(_shape.tiny ? 6.f : 12.f);
    column.expand();
    column.set_margin(_shape.stacked ? Sides(12, 12, 12, 10)
                      : _shape.tiny  ? Sides(16, 8, 16, 8)
                                     : Sides(28, 18, 28, 16));
    column.set_focus_group();
    _column = column;
    _head = column.add<Column>(10);
    auto& scroll = column.add<PageArea>();
    scroll.expand();
    scroll.set_clip(true, {28, 12, 28, 16});   // with room for lifted cards and their glow
    style_scrollbar(scroll);
    if (is_phone()) scroll.bar().set_min_size({6, 0});          // the bar lies over the page
    scroll.input.connect(&pieces, [&pieces](const Event& e) {   // gets the presses beside the cards
        if (e.kind == Event::press && e.button == 1) pieces.try_pop(pieces.pointer_at());
    });
    _scroll = scroll;
    auto& legend = panel()->add<Legend>(*this);
    if (!_shape.rail_below)
        legend.shown_changed.connect(&rail,
            [&rail, &legend] { rail.keep_clear(legend.visible() ? legend.min_height(legend.min_width()) + 8 : 0); });
    if (is_phone()) add_rail_grip(*panel(), rail, _shape.rail_below);
    _open_page();
}

// ---- Pages

Page& Shell::_page() {
    const PageKind& kind = page_kind(_at);
    auto& page = _pages[std::string(kind.key)];
    if (!page) page = kind.make(*this);
    return *page;
}
bool Shell::shows(std::string_view page) const { return showing() && page_kind(_at).key == page; }
std::string Shell::title() const {
    const PageKind& kind = page_kind(_at);
    const std::string now = _made_page() ? _made_page()->title() : "";
    return !now.empty() ? now : tr(kind.tab ? kind.tab : kind.title);
}
void Shell::jump(std::string path) {
    const std::string from = _at;
    // Pages with the parent "<" already lead back to the page before
    const bool far = &rail_kind(from) != &rail_kind(path) && page_kind(path).parent != "<";
    go(path);
    if (far) _jump = {from, path}, refresh();
}
std::string Shell::jumped_from() const {
    return !_jump.to.empty() && _way.empty() && &rail_kind(_at) == &rail_kind(_jump.to) ? _jump.from : "";
}
std::string Shell::up() const {
    const PageKind& kind = page_kind(_at);
    if (!_way.empty()) return _way.back();
    if (!_jump.to.empty() && _at == _jump.to) return _jump.from;
    if (const size_t stroke = _at.find('/'); stroke != std::string::npos) return _at.substr(0, stroke);
    return kind.parent.empty() || kind.parent == "<" ? kind.key == "home" ? "" : "home" : std::string(kind.parent);
}
const PageKind& Shell::place() const { return rail_kind(_way.empty() ? _at : _way.front()); }

void Shell::_set_stop(Control* stop) {
    _stop = stop;
    _stop_name = stop ? stop->name : "";
    _column->set_focus_group(stop);
}
void Shell::_clear_page() {
    if (!_body) return;
    if (_stop) _last_stops[_at] = _stop->name;
    _page().closed();
    _body->remove();
    _head->clear();
}
void Shell::_open_page() {
    _clear_page();
    _body = _scroll->add<Column>(12);
    Control* const first = _page().build(*_head, *_body);
    Control* const last = _last_stops[_at].empty() ? nullptr : _column->find(_last_stops[_at]);
    Control* const any = first_stop(*_body);
    _first = first ? first->name : "";
    _set_stop(last ? last : first ? first : any ? any : first_stop(*_column));
    _page().opened();
    const bool home = page_kind(_at).key == "home";
    _dark->fade_to(home ? 0 : DARKER, Settings->ambience > 0 ? 250 : 0);
}
// Gives the focus to the page's main button, so that Enter presses it. Never to a text field, which would take every
// key.
void Shell::_land() {
    const bool by_keys = !is_phone() || pads.count() > 0;
    _find_stop();
    if (_stop && by_keys && !dynamic_cast<TextField*>(_stop.get())) _stop->take_focus();
}
void Shell::rebuild_page() {
    if (!_body) return;
    const KeptFocus focus(*_column);
    const Vec2 place = _scroll->offset();
    _open_page();
    _scroll->set_offset(place);
    focus.restore(*_column);
}

// Scrolls to a place, and tries again in the next frames, since a long list is filled over several frames.
void Shell::_scroll_back(Vec2 place, int frames) {
    _scrolling_back.stop();
    if (place.y <= 0 || frames == 0) return;
    _scrolling_back = after_frames(this, 1, [this, place, frames] {
        const bool there = _scroll->furthest().y >= place.y;
        _scroll->set_offset(place);
        if (!there) _scroll_back(place, frames - 1);
    });
}
// The name of the topmost visible part that has one, and its distance from the upper edge
std::pair<std::string, float> Shell::_top_part() const {
    std::pair<std::string, float> top;
    _body->walk([&top, this](Control& part) {
        const float y = part.rect_in(*_scroll).y;
        if (top.first.empty() && !part.name.empty() && y >= 0) top = {part.name, y};
        return top.first.empty() && part.visible();
    });
    return top;
}
// Scrolls until the part with this name stands at the height `y`, and tries again in the same way.
void Shell::_scroll_to(const std::string& part, float y, int frames) {
    if (Control* const there = _body ? _body->find(part) : nullptr)
        return _scroll->set_offset({0, there->rect_in(*_body).y - y});
    if (frames > 0)
        _scrolling_back = after_frames(this, 1, [this, part, y, frames] { _scroll_to(part, y, frames - 1); });
}
void Shell::_go(std::string path, const char* sound) {
    const bool other = path != _at, from_rail = _in_rail();
    if (&rail_kind(path) != &rail_kind(_at) && page_kind(path).parent != "<") _jump = {};
    const bool returns = !_way.empty() && _way.back() == path;
    if (returns) _way.pop_back();
    else if (page_kind(path).parent != "<") _way.clear();
    else if (page_kind(path).key != page_kind(_at).key) _way.push_back(_at);
    if (!showing()) return void(_at = std::move(path));
    _last_places[_at] = _scroll->offset();
    _clear_page();
    _at = std::move(path);
    if (_shape.rail_below) _rail->set_open(false);
    _scroll->set_offset({});
    _open_page();
    _scroll_back(returns ? _last_places[_at] : Vec2(), 30);
    refresh();
    if (scene.steering() || from_rail) later(this, [this] { _to_page(); });
    else _land();
    if (!other) return;
    if (acts_by_itself()) scene.came_by_itself(*panel());
    else Audio->play_ui(sound);
    if (Settings->ambience == 0) return;
    _column->fade_to(1 - 0.75f * Settings->ambience_mul(), 0);
    _column->fade_to(1, 150, Ease::quad_out);
    _column->set_shift({0, 10});
    _column->shift_to({}, 150, Ease::quad_out);
}
