#include "ui/trials/star_show.h"
#include "core/i18n.h"
#include <algorithm>

void StarShow::build(Control& to) {
    auto& view = to.add<Drawing>([this](Canvas& c) { draw(c); });
    view.set_clip(true);
    _view = view;
    add_words(view);
    show_words();
}
void StarShow::step(float seconds) {
    advance(seconds);
    if (!_view) return;
    show_words();
    _view->redraw();
}
float StarShow::size_of_words(float part, float least, float most) {
    return std::round(std::clamp(std::min(part * scene.size().y, part * 0.95f * scene.size().x), least, most));
}

StarShow::Caption::Caption(Control& to, const Ink& ink, float dark) : _ink(ink) {
    auto& panel = to.add<Panel>(Box{.fill = {0.02f, 0.01f, 0.05f, dark}, .radius = 6, .inner = {20, 6, 20, 8}});
    panel.name = "caption";
    panel.place(Align::center, Align::center);
    auto& text = panel.add<RichText>(Markup(), ink);
    text.set_overflow(Overflow::wrap);
    panel.set_visible(false);
    _panel = panel;
    _text = text;
}
void StarShow::Caption::show(const std::string& text, float alpha, float letters) {
    if (!_panel) return;
    _panel->set_visible(!text.empty() && alpha > 0.01f && letters != 0);
    _panel->set_tint(Color().alpha(alpha));
    if (_shown != text) {
        _shown = text;
        _text->set_markup(rich("[center]%s[/center]", text));
        // As wide as its words, so far as there is room
        const Font font = _ink.font ? _ink.font : I18n->ui_font();
        _text->set_min_size({std::min({font.width(text, _ink.size) + 4, scene.size().x - 72, 960.f}), 0});
    }
    _text->show_characters(letters < 0 ? -1 : int(letters));
}

Rect cover(Vec2 picture, Vec2 view, float zoom) {
    const float across = view.x / picture.x, down = view.y / picture.y,
                scale = std::max(across, std::min(down, 1.9f * across)) * zoom;
    return {(view - picture * scale) * 0.5f, picture * scale};
}
void draw_bars(Canvas& c, float part) {
    const Vec2 view = c.size();
    c.fill({0, 0, view.x, part * view.y}, DEEP_SPACE);
    c.fill({0, (1 - part) * view.y, view.x, part * view.y}, DEEP_SPACE);
}
