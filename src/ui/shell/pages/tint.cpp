// The page that mixes a colour for an option, such as "tint/ghost_color", and shows it on a small well. The option
// changes only when the player takes the colour.
#include "core/palette.h"
#include "ui/settings/options.h"
#include "ui/shell/pages.h"

namespace {

class TintPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;
    bool back() override { return _key.clear(), false; }
    std::string title() const override { return upper(Options::label(_option())); }

private:
    void _add_slider(Control& to, Text caption, int low, int most, float Hsv::* part);
    void _draw_well(Canvas&) const;
    void _changed();

    std::string _option() const { return what().empty() ? "ghost_color" : what(); }
    void _leave() {
        _key.clear();
        shell.go_up();
    }
    std::string _key;   // the option whose colour is being mixed; empty: none
    Hsv _tint;
    Weak<Control> _well;
    Label* _hex = nullptr;
};

Control* TintPage::build(Control& head, Control& body) {
    add_head(head);
    // Begins with the option's present colour. If the page is only built anew, as after the turn of a phone, the mixed
    // colour stays
    if (std::exchange(_key, _option()) != _option()) {
        const std::string now = main.options->value(_key).text();
        _tint = from_hex(now.empty() ? "2ef2ff" : now, Palette->NEON_CYAN).hsv();
        // Without saturation, the slider for the hue would change nothing
        if (_tint.saturation <= 0.02f) _tint.saturation = 0.85f;
        _tint.value = std::max(_tint.value, 0.35f);
    }
    auto& lines = add_card(body).add<Column>(8);
    auto& well = lines.add<Drawing>([this](Canvas& c) { _draw_well(c); });
    well.set_min_size({0, shell.shape().tiny ? 120.f : 200.f});
    _well = well;
    _hex = &lines.add<Label>(Text(), strong_ink(15));
    _hex->set_align(Align::center);
    auto& sliders = lines.add<Column>(8);
    sliders.set_max_width(640);
    auto& rainbow = sliders.add<Drawing>([](Canvas& c) {
        constexpr int STEPS = 6;
        const float w = c.size().x / STEPS;
        for (int i = 0; i < STEPS; ++i) {
            const Color from = from_hsv({float(i) / STEPS, 1, 1}), to = from_hsv({float(i + 1) / STEPS, 1, 1});
            const float x = float(i) * w;
            c.polygon(std::array<Vec2, 4>{Vec2{x, 0}, {x + w, 0}, {x + w, c.size().y}, {x, c.size().y}},
                std::array<Color, 4>{from, to, to, from});
        }
    });
    rainbow.set_min_size({0, 14});
    _add_slider(sliders, "HUE", 0, 359, &Hsv::hue);
    rainbow.move_to(sliders, 1);   // puts the rainbow between caption and slider
    _add_slider(sliders, "SATURATION", 0, 100, &Hsv::saturation);
    _add_slider(sliders, "BRIGHTNESS", 25, 100, &Hsv::value);
    auto& buttons = sliders.add<ButtonRow>();
    auto& take = buttons.button("USE THIS COLOUR", Palette->NEON_CYAN, true);
    take.name = "use";
    take.pressed.connect(this, [this] {
        main.options->set(_key, from_hsv(_tint).hex());
        _leave();
    });
    buttons.button("CANCEL", Palette->TEXT_DIM).pressed.connect(this, [this] { _leave(); });
    _changed();
    return sliders.find("HUE");
}
void TintPage::_add_slider(Control& to, Text caption, int low, int most, float Hsv::* part) {
    const float whole = part == &Hsv::hue ? 360 : 100;
    const std::string name = caption.shown;
    add_caption(to, std::move(caption));
    auto& slider = to.add<Slider>(low, most, 1, std::clamp(_tint.*part * whole, float(low), float(most)));
    slider.name = part == &Hsv::hue ? "HUE" : name;
    slider.set_min_size({0, phone_or(32, 24)});
    slider.changed.connect(&slider, [this, part, whole](float now) {
        _tint.*part = now / whole;
        _changed();
    });
}
void TintPage::_changed() {
    const Color color = from_hsv(_tint);
    Ink ink = strong_ink(15);
    ink.color = legible(color, Palette->BG_PANEL);
    _hex->set_ink(ink);
    _hex->set_text("#" + upper(color.hex()));
    _well->redraw();
}

void TintPage::_draw_well(Canvas& c) const {
    constexpr int COLUMNS = 10, ROWS = 8;
    const float cell = std::floor(std::min(c.size().y / ROWS, 24.f));
    const Vec2 at{std::floor((c.size().x - cell * COLUMNS) / 2), std::floor((c.size().y - cell * ROWS) / 2)};
    const Color color = from_hsv(_tint), piece = Palette->block_color(3);
    c.fill({at, {cell * COLUMNS, cell * ROWS}}, {0.03f, 0.02f, 0.07f, 0.95f});
    const auto place = [&](int x, int y) {
        return Rect(at.x + float(x) * cell, at.y + float(y) * cell, cell, cell).grown(-1);
    };
    const auto solid = [&](int x, int y, Color fill) {
        const Rect r = place(x, y);
        c.fill(r, fill);
        c.fill({r.x, r.y, r.w, 0.35f * r.h}, {1, 1, 1, 0.16f});
    };
    const auto ghost = [&](int x, int y, Color edge) {
        c.fill(place(x, y), edge.alpha(0.16f));
        c.outline(place(x, y).grown(-1), edge.alpha(0.85f), 2);
    };
    const bool garbage = _key == "garbage_color";
    const int lands = garbage ? 4 : 5;
    for (const auto& [x, y] : {std::pair(4, 0), {5, 0}, {6, 0}, {5, 1}}) {
        solid(x, y + 1, piece);
        ghost(x, y + lands, garbage ? piece : color);
    }
    for (int x = 0; x < COLUMNS; ++x) {
        if (garbage && x != 3) solid(x, 6, color);
        if (garbage ? x != 7 : x != 2 && x != 8) solid(x, 7, garbage ? color : Palette->block_color(1 + x % 5));
    }
}

}

std::unique_ptr<Page> tint_page(Shell& shell) { return std::make_unique<TintPage>(shell); }
