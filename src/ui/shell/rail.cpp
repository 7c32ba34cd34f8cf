#include "ui/shell/rail.h"
#include "core/settings.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/pm_convos.h"
#include "ui/shell/pages.h"
#include "ui/shell/shell.h"

namespace {

float word_width(const PageKind& kind) { return strong_ink(12).font.width(tr(kind.title), 12); }

class RailButton : public Button {
public:
    RailButton(Shell& shell, const PageKind& kind)
        : _shell(shell), _kind(kind), _slim(Settings->shell_rail_slim && !shell.shape().rail_below) {
        name = fmt("rail %s", kind.key);
        if (_slim) set_tooltip(tr(kind.title));
        // The rail is as wide as its longest word
        const float words = word_width(kind) + 14;
        set_min_size({_slim ? 58.f : std::max(shell.shape().rail_below ? 76.f : 92.f, words), 60});
        pressed.connect(this, [this] { _shell.go(std::string(_kind.key)); });
        shell.changed.connect(this, [this] { redraw(); });
    }

protected:
    void draw(Canvas& c) override {
        const bool here = &_shell.place() == &_kind, lit = here || hovered() || shows_focus();
        const Color ground = Palette->BG_PANEL.alpha(1), hue = legible((*Palette).*_kind.rail.hue, ground, 3);
        const Rect face = Rect({}, size()).grown(-3);
        if (lit)
            c.box(face, {.fill = ground.mix(hue, here ? 0.2f : 0.08f).alpha(0.92f),
                            .edge = hue.alpha(here ? 0.5f : 0.3f),
                            .radius = 8,
                            .border = 1});
        if (here) {
            const Rect bar =
                _shell.shape().rail_below ? Rect{face.x + 16, 0, face.w - 32, 4} : Rect{0, face.y + 10, 4, face.h - 20};
            c.box(bar, {.fill = hue, .glow = hue.alpha(0.6f), .radius = 2, .glow_size = 6});
        }
        const float middle = size().x / 2, top = _slim ? size().y / 2 - 12 : 12;
        draw_sign(c, {middle - 12, top, 24, 24}, _kind.rail.sign, lit ? hue : hue.mix(quiet_color(), 0.25f));
        if (_unread()) c.disc({middle + 13, top + 2}, 4.5f, Palette->NEON_PINK);
        if (_slim) return;
        const std::string title = tr(_kind.title);
        Ink ink = strong_ink(12);
        ink.color = here ? Palette->TEXT_BRIGHT : quiet_color();
        c.text({4, size().y - 11}, title, ink, Align::center, size().x - 8);
    }

private:
    bool _unread() const {
        return _kind.key == "lobby" && !_shell.shows("lobby")
            && _shell.main.chat->unread() + _shell.main.pm_convos->unread() > 0;
    }
    Shell& _shell;
    const PageKind& _kind;
    bool _slim;
};

// Changes the buttons' widths if their line is too long for the window. First they get as narrow as their words. If the
// line is still too long, the window's edge has to cut through a button, so that players see that the rail scrolls.
void fit_line(Control& buttons, const std::vector<const PageKind*>& kinds) {
    constexpr float GAP = 2, BESIDE = 8;   // least space beside a word
    constexpr float LEAST = -6;            // a button gets at most 6 units narrower than its word needs
    const float room = scene.size().x;
    if (buttons.min_width() <= room) return;
    float spare = room;
    for (const PageKind* kind : kinds) spare -= word_width(*kind) + GAP;
    if (const float beside = spare / float(kinds.size()); beside >= BESIDE) {
        for (int i = 0; i < buttons.child_count(); ++i)
            buttons.child(i).set_min_size({word_width(*kinds[size_t(i)]) + beside, buttons.child(i).min_height(0)});
        return;
    }
    float before = 0, more = room;   // before: width of the buttons so far; more: change for each button
    for (int i = 0; i < buttons.child_count(); ++i) {
        const float width = buttons.child(i).min_width(), needed = (room - before - width / 2) / (float(i) + 0.5f);
        if (needed >= LEAST && std::abs(needed) < std::abs(more)) more = needed;
        before += width + GAP;
    }
    for (Control* button : buttons.children())
        button->set_min_size({button->min_width() + more, button->min_height(0)});
}

}

void add_rail_grip(Control& to, Rail& rail, bool below) {
    auto& grip = to.add<Panel>(Box{.fill = Palette->TEXT_DIM.alpha(0.75f), .radius = 2});
    grip.name = "rail grip";
    grip.set_pointer(Pointer::ignore);
    grip.set_min_size(below ? Vec2{44, 4} : Vec2{4, 44});
    grip.place(below ? Align::center : Align::start, below ? Align::end : Align::center);
    const auto follow = [&grip, &rail, below] {
        const Vec2 size = rail.visible() ? rail.size() : Vec2();
        grip.set_margin(below ? Sides(0, 0, 0, size.y + 4) : Sides(size.x + 4, 0, 0, 0));
    };
    follow();
    rail.resized.connect(&grip, follow);
    rail.shown_changed.connect(&grip, follow);
}

Rail::Rail(Shell& shell)
    : _shell(shell),
      _panel(
          add<Panel>(Box{.fill = classic_chrome() ? Palette->BG_PANEL : Palette->BG_PANEL.darker(0.2f).alpha(0.78f)})),
      _scroll(_panel.add<ScrollArea>(shell.shape().rail_below ? ScrollArea::across : ScrollArea::down)) {
    const bool below = shell.shape().rail_below;
    set_clip(true);
    _scroll.bar().set_visible(false);
    _buttons = &add_live(
        _scroll, shell.changed,
        [] {
            std::vector<const PageKind*> there;
            for (const PageKind& kind : page_kinds())
                if (kind.rail.sign && (!kind.rail.there || kind.rail.there())) there.push_back(&kind);
            return there;
        },
        [&shell, below](Control& to, const std::vector<const PageKind*>& kinds) {
            auto& buttons = to.add<Strip>(below ? Strip::across : Strip::down, 2);
            buttons.place(below ? Align::center : Align::fill, Align::start);
            if (!below) buttons.set_margin({0, 8, 0, 8});
            for (const PageKind* kind : kinds) buttons.add<RailButton>(shell, *kind);
            if (below) fit_line(buttons, kinds);
        });
    const auto enter_at_lit = [this] { set_focus_group(lit()); };
    enter_at_lit();
    shell.changed.connect(this, enter_at_lit);
}
void Rail::keep_clear(float foot) {
    _scroll.set_margin({0, 0, 0, foot});
    later(this, [this] {
        if (Control* const now = lit()) _scroll.reveal(*now);
    });
}
Control* Rail::lit() const { return _buttons->find(fmt("rail %s", _shell.place().key)); }

void Rail::set_open(bool open, bool moves) {
    if (std::exchange(_open, open) == open) return;
    const bool slides = moves && !_shell.shape().rail_below && Settings->ambience > 0;
    if (!slides) {
        _out = open ? 1 : 0;
        queue_layout();
        return set_visible(open);
    }
    set_visible(true);
    const auto slide = [this](float out) { _out = out, queue_layout(); };
    _slide = animate(this, {{180, slide, open ? Ease::cubic_out : Ease::cubic_in, _out, open ? 1.f : 0.f},
                               {[this] { set_visible(_open); }}});
}
float Rail::measure_width() const { return _shell.shape().rail_below ? 0 : _out * _buttons->min_width(); }
float Rail::measure_height(float) const { return _shell.shape().rail_below ? _buttons->min_height(size().x) : 0; }
void Rail::arrange() {
    const float width = _shell.shape().rail_below ? size().x : _buttons->min_width();
    _panel.set_rect({size().x - width, 0, width, size().y});
}
