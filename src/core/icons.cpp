#include "core/icons.h"
#include <algorithm>
#include <cmath>

static constexpr int MOST_WIDE = 512;
static constexpr int FIRST_CODE = 6, CODE_TO_CELL[] = {0, 1, 2, 3, 4, 7, 5, 6, 9, 8, 10, 11};

Pixels IconStore::without_ground(Pixels pixels, float dark, float range) {
    uint8_t alphas[256];
    for (int i = 0; i < 256; ++i)
        alphas[i] = uint8_t(std::lround(255 * std::clamp((float(i) / 255 - dark) / range, 0.f, 1.f)));
    for (size_t i = 0; i + 3 < pixels.rgba.size(); i += 4) {
        uint8_t* p = &pixels.rgba[i];
        p[3] = alphas[std::max({p[0], p[1], p[2]})];
    }
    return pixels;
}

Picture IconStore::icon(int code) {
    if (code < FIRST_CODE || code >= FIRST_CODE + int(std::size(CODE_TO_CELL))) return {};
    if (!_atlas) {
        Pixels sheet = load_pixels(SHEET);
        if (sheet.width > MOST_WIDE) sheet = sheet.scaled(MOST_WIDE, sheet.height * MOST_WIDE / sheet.width);
        _atlas = sheet ? Picture(without_ground(std::move(sheet), 0.12f, 0.2f)) : Picture();
    }
    if (!*_atlas) return {};
    const int cell = CODE_TO_CELL[code - FIRST_CODE], width = int(_atlas->size().x) / COLS,
              height = int(_atlas->size().y) / ROWS;
    return _atlas->part({float(cell % COLS * width), float(cell / COLS * height), float(width), float(height)});
}
