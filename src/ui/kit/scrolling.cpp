#include "ui/kit/scrolling.h"
#include "core/looks.h"
#include "core/palette.h"
#include "platform/system/system.h"
#include "ui/kit/kit.h"

namespace {
class BarStyle : public Owner {
public:
    explicit BarStyle(ScrollArea& area) : _area(area) {
        area.bar().fade_to(0, 0);
        area.moved.connect(this, [this] { _flash(); });
        area.entered.connect(this, [this] {
            if (shows != BarShows::while_scrolling) _show(120);
        });
        area.left.connect(this, [this] {
            if (shows != BarShows::while_scrolling) _hide_in(0, shows == BarShows::while_hovered ? 300 : 250);
        });
        area.first_look.connect(this, [this](Event& e) {
            if (shows == BarShows::while_pointer_moves && e.kind == Event::move && _area.hovered())
                _show(120), _hide_in(1200, 400);
        });
    }
    BarShows shows = BarShows::while_scrolling;
    void suppress() {   // still quiet in the next frame: the jump is reported only after this frame's layout
        _quiet = true;
        _area.bar().fade_to(0, 0);
        _loud = after_frames(this, 2, [this] { _quiet = false; });
    }
    void hide() {
        _loud.stop();
        _quiet = true;
        _area.bar().fade_to(0, 0);
    }

private:
    void _show(int ms) {
        _hide.stop();
        if (!_quiet && _area.furthest().y > 1) _area.bar().fade_to(1, ms);
    }
    void _hide_in(int ms, int fade_ms) {
        _hide = after_ms(this, ms, [this, fade_ms] { _area.bar().fade_to(0, fade_ms); });
    }
    void _flash() {
        if (_quiet) return;
        _show(0);
        if (shows != BarShows::while_hovered || !_area.hovered()) _hide_in(1200, 400);
    }
    ScrollArea& _area;
    bool _quiet = false;
    Wait _hide, _loud;
};
BarStyle& style_of(ScrollArea& area) {
    BarStyle* const style = area.attached<BarStyle>();
    return style ? *style : area.attach<BarStyle>(area);
}
}
void style_scrollbar(ScrollArea& area, BarShows shows) {
    style_of(area).shows = is_phone() ? BarShows::while_scrolling : shows;
}
void suppress_scrollbar_flash(ScrollArea& area) { style_of(area).suppress(); }
void hide_scrollbar(ScrollArea& area) { style_of(area).hide(); }

void attach_scroll_hint(ScrollArea& area) {
    const Vec2 size = is_phone() ? Vec2{24, 16} : Vec2{16, 11};
    const auto arrow = [&](const char* kind, Align down) -> Control& {
        auto& sign = area.over().add<IconGlyph>(kind, Palette->NEON_CYAN.alpha(0.9f));
        sign.set_min_size(size);
        sign.place(Align::end, down);
        sign.set_margin({0, 4, std::max(0.f, (phone_or(18, 11) - size.x) / 2), 4});
        sign.set_visible(false);
        return sign;
    };
    area.moved.connect(&area, [&area, &up = arrow("arrow_up", Align::start), &low = arrow("arrow_down", Align::end)] {
        up.set_visible(area.offset().y > 2);
        low.set_visible(area.furthest().y - area.offset().y > 2);
    });
}

ScrollColumn scroll_column(Control& to, float gap, float phone_side) {
    auto& area = to.add<ScrollArea>();
    style_scrollbar(area);
    auto& column = area.add<Column>(gap);
    const float side = phone_or(phone_side, 16);
    column.set_margin({side, 0, side, 0});
    return {area, column};
}

void select_by_long_press(RichText& log) {
    if (!is_phone()) return;
    struct Hold {
        Vec2 from;
        Wait wait;
        bool selects = false;
    };
    Hold& hold = log.attach<Hold>();
    log.set_selectable(false);
    log.first_look.connect(&log, [&log, &hold](Event& e) {
        if (!e.touch() || !log.shown()) return;
        if (e.kind == Event::press) {
            log.set_selectable(hold.selects = false);
            hold.from = e.at;
            if (!Rect({}, log.size()).has(e.at)) return hold.wait.stop();
            hold.wait = after_ms(&log, 450, [&log, &hold] { log.set_selectable(hold.selects = true); });
        } else if (e.kind == Event::release
                   || (e.kind == Event::move && !hold.selects && (e.at - hold.from).length() > 12))
            hold.wait.stop();
    });
}

std::string key_name(int code) {
    if (code == 0) return "—";
    const std::string name = key_name(Key(code));
    return name.empty() ? tr("Key %d", code) : name;
}
