#include "ui/kit/picker_popup.h"

PickerPopup::PickerPopup(Control& anchor, const Box& box) : PickerPopup(Vec2(), box) {
    _anchor = anchor;
    dark = 0;
}
PickerPopup::PickerPopup(Vec2 at, const Box& box) : card(add<Panel>(box)), _at(at) {
    dark = 0.35f;
    card.set_pointer(Pointer::stop);
    scene.resized.connect(this, [this] { remove(); });
}
void PickerPopup::arrange() {
    const float width = card.min_width(), height = card.min_height(width), edge = _anchor ? 6 : 8;
    if (_anchor) {   // without its anchor the window stays where it is
        const Rect anchor = _anchor->rect_in(*this);
        _at = {anchor.x, anchor.y - height - 6};
        if (_at.y < edge) _at.y = anchor.bottom() + 6;
    }
    const auto inside = [edge](float at, float size, float room) {
        return std::clamp(at, edge, std::max(edge, room - size - edge));
    };
    card.set_rect({inside(_at.x, width, size().x), inside(_at.y, height, size().y), width, height});
}
