#include "platform/drawing/shape_pictures.h"
#include <algorithm>
#include <map>

namespace {
// How much of a pixel a shape covers. inside: how far the pixel's middle lies inside the shape
float coverage(float inside) { return std::clamp(inside + 0.5f, 0.f, 1.f); }
uint32_t white(float alpha) { return uint32_t(std::lround(std::clamp(alpha, 0.f, 1.f) * 255)) * 0x01010101u; }

Raster draw_shape(const ShapePicture& key) {
    if (key.kind == ShapePicture::disc || key.kind == ShapePicture::line) {
        const int side = key.size + 2, across = key.kind == ShapePicture::line ? 1 : side;
        Raster out(across, side);
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < across; ++x) {
                const float dx = across == 1 ? 0 : float(x) + 0.5f - float(side) / 2,
                            dy = float(y) + 0.5f - float(side) / 2;
                out.pixels[size_t(y * across + x)] = white(coverage(float(key.size) / 2 - std::hypot(dx, dy)));
            }
        return out;
    }
    // The top left corner of something round; its middle is at (middle, middle).
    const float radius = float(key.radius);
    const int side = key.kind == ShapePicture::glow ? key.radius + key.size : std::max(key.radius, key.size);
    const float middle = key.kind == ShapePicture::glow ? float(side) : radius;
    Raster out(side, side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            const float dx = std::max(0.f, middle - float(x) - 0.5f), dy = std::max(0.f, middle - float(y) - 0.5f);
            const float inside = radius - std::hypot(dx, dy);
            float alpha = coverage(inside);
            if (dx == 0 || dy == 0) alpha = key.kind == ShapePicture::glow ? alpha : 1;
            if (key.kind == ShapePicture::ring && key.radius > key.size) alpha -= coverage(inside - float(key.size));
            if (key.kind == ShapePicture::glow) {
                const float fade = std::clamp(1 + std::min(inside, 0.f) / float(key.size), 0.f, 1.f);
                alpha = fade * fade * (1 - alpha);
            }
            out.pixels[size_t(y * side + x)] = white(alpha);
        }
    return out;
}
}

AtlasSpot shape_spot(const ShapePicture& key) {
    static std::map<ShapePicture, AtlasSpot> known;
    static int generation = 0;
    if (generation != atlas.generation()) {
        known.clear();
        generation = atlas.generation();
    }
    const auto [found, added] = known.try_emplace(key);
    if (added)
        found->second = atlas.add(draw_shape(key), key.kind != ShapePicture::disc && key.kind != ShapePicture::line);
    return found->second;
}
