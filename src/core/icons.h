// Raster pictures of the special blocks, for views that want them in place of the drawn signs.
#pragma once
#include "base/service.h"
#include "platform/drawing/picture.h"
#include <optional>

class IconStore {
public:
    static constexpr const char* SHEET = "assets/images/specials_sheet.jpg";
    static constexpr int COLS = 4, ROWS = 3;

    Picture icon(int code);   // none outside 6 to 17

    // Makes a picture's black ground clear: a pixel as bright as `dark` is clear, one brighter by `range` is opaque.
    static Pixels without_ground(Pixels, float dark, float range);

private:
    std::optional<Picture> _atlas;   // made on first request; a missing one too
};
inline Service<IconStore> Icons;
