// A picture in the room that its control gets.
#include "platform/controls/control_data.h"
#include "platform/controls/controls.h"

Rect fitted(Vec2 picture, Vec2 room, Fit fit) {
    if (fit == Fit::stretch || picture.x <= 0 || picture.y <= 0) return {{}, room};
    const float across = room.x / picture.x, down = room.y / picture.y,
                scale = fit == Fit::inside ? std::min(across, down) : std::max(across, down);
    const Vec2 size = picture * scale;
    return {(room - size) * 0.5f, size};
}

PictureBox::PictureBox(Picture picture, Fit fit) : _picture(std::move(picture)), _fit(fit) {}
const Picture& PictureBox::picture() const { return _picture; }
void PictureBox::set_picture(Picture picture) {
    if (picture == _picture) return;
    _picture = std::move(picture);
    redraw();
}
void PictureBox::set_fit(Fit fit) {
    if (std::exchange(_fit, fit) != fit) redraw();
}
void PictureBox::set_radius(Corners radius) {
    if (std::exchange(_radius, radius) != radius) redraw();
}
void PictureBox::keep_in_view(Vec2 part) {
    if (std::exchange(_kept, part) != part) redraw();
}
void PictureBox::draw(Canvas& c) { draw_fitted(c, _picture, size(), _fit, _radius, _kept); }

void draw_fitted(Canvas& c, const Picture& picture, Vec2 room, Fit fit, Corners radius, Vec2 kept) {
    if (!picture || room.x <= 0 || room.y <= 0) return;
    if (fit != Fit::cover) return c.picture(picture, fitted(picture.size(), room, fit), {}, radius);
    const Vec2 size = picture.size();   // only the part that shows
    const float scale = std::max(room.x / size.x, room.y / size.y);
    const Vec2 part = room * (1 / scale);
    const auto start = [](float whole, float part, float kept) {
        return std::clamp(whole * kept - part / 2, 0.f, std::max(0.f, whole - part));
    };
    c.picture(
        picture.part({{start(size.x, part.x, kept.x), start(size.y, part.y, kept.y)}, part}), {{}, room}, {}, radius);
}
