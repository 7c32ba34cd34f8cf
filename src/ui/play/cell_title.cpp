#include "ui/play/cell_title.h"
#include "core/effects.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"

static constexpr float LARGEST = 64, EDGE = 6;

CellTitle::CellTitle(Text words, Color color, bool falls)
    : Label(std::move(words)), _color(legible(color, Palette->BG_PANEL)) {
    if (falls && effects().effects_enabled) _frames = each_frame(this, [this](float seconds) { _step(seconds); });
}
float CellTitle::_size_in(float width) const {
    return std::clamp(
        LARGEST * (width - 2 * EDGE) / std::max(1.f, I18n->display_font().width(text(), LARGEST)), 18.f, LARGEST);
}
float CellTitle::measure_height(float width) const { return std::ceil(1.3f * _size_in(width) / CELL) * CELL; }

void CellTitle::_step(float seconds) {
    _t += seconds;
    redraw();
    if (_t > FALL + PER_ROW * size().y / CELL + PER_COLUMN * size().x / CELL) _frames.stop();
}

void CellTitle::draw(Canvas& c) {
    if (std::exchange(_painted, size()) != size())
        _picture.paint(size(), [this](Canvas& to) {
            const float letters = _size_in(size().x);
            to.text({0, size().y / 2 + 0.36f * letters}, text(),
                {.size = letters,
                    .color = _color,
                    .font = I18n->display_font(),
                    .shadow = {0, 0, 0, classic_chrome() ? 0 : 0.5f},
                    .shadow_shift = {2, 2}},
                Align::center, size().x);
        });
    const Picture& whole = _picture.picture();
    if (!_frames.running()) return c.picture(whole, {{}, size()});
    const Vec2 k{whole.size().x / size().x, whole.size().y / size().y};
    const int rows = int(std::ceil(size().y / CELL)), columns = int(std::ceil(size().x / CELL));
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const float part = std::clamp(
                            (_t - PER_ROW * float(rows - 1 - row) - PER_COLUMN * float(column)) / FALL, 0.f, 1.f),
                        left = 1 - part;
            if (part <= 0) continue;
            const float over = part < 1 ? 0 : 0.5f;   // cells at rest overlap a little, so that no seams show
            const Rect cell{float(column) * CELL, float(row) * CELL,
                std::min(CELL + over, size().x - float(column) * CELL),
                std::min(CELL + over, size().y - float(row) * CELL)};
            c.picture(whole.part({cell.x * k.x, cell.y * k.y, cell.w * k.x, cell.h * k.y}),
                cell.moved({0, -HIGH * left * left * left}), Color().alpha(part));
        }
}
