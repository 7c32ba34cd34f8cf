#include "platform/drawing/still_drawings.h"
#include "base/frame_loop.h"
#include "platform/drawing/frame_painter.h"
#include "platform/drawing/surface.h"
#include <map>

namespace {
constexpr int SHOWN_BEFORE = 3;         // as often a drawing is the same before it is copied
constexpr float SMALLEST = 100 * 100;   // pixels that are worth it
constexpr float LONGEST = 4096;

struct StillDrawing {
    Color tint{};
    int texture_stamps = 0, shown = 0;
    int64_t last = 0;   // frame
    Recording copy{};   // empty until it is made
};
std::map<int, StillDrawing>& known() {   // by the version of what was drawn
    static std::map<int, StillDrawing> all;
    return all;
}

// What painting it takes, as a picture of that size that is neither stretched nor shrunk takes one a pixel.
float effort(const Strokes& drawn) {
    float sum = 0;
    for (const StrokeRun& run : drawn.runs)
        for (int i = run.first; i < run.first + run.count; ++i) {
            const Vertex* v = &drawn.vertices[size_t(i) * 4];
            const float twice = (v[2].x - v[0].x) * (v[3].y - v[1].y) - (v[3].x - v[1].x) * (v[2].y - v[0].y);
            sum += std::fabs(twice) / 2 * (run.texture ? 3 : 1);
        }
    return sum;
}
void make_copy(StillDrawing& still, const Layer& layer, const Strokes& drawn) {
    Rect all;
    for (const StrokeRun& run : drawn.runs) all = around(all, run.bounds);
    const Vec2 from{std::floor(all.x), std::floor(all.y)},
        size = Vec2{std::ceil(all.right()), std::ceil(all.bottom())} - from;
    const float pixels = size.x * size.y;
    if (pixels < SMALLEST || std::max(size.x, size.y) > LONGEST || effort(drawn) < 1.5f * pixels) return;
    Composition alone;
    Layer& moved = alone.layers.emplace_back(layer);
    moved.clip = -1;
    moved.place = Matrix::scaled(drawn.density);
    moved.place.at = from * -1;
    Surface painted(int(size.x), int(size.y));
    painted.paint(alone);
    still.copy.record(size, 1, {}, [&](Canvas& c) { c.picture(Picture(painted.texture()), {from, size}); });
}
}

Composition with_copies(const Composition& what) {
    Composition out = what;
    for (Layer& layer : out.layers) {
        const Strokes* const drawn = strokes_of(layer);
        if (!drawn || !drawn->quads() || layer.effect || layer.tint.a <= 0) continue;
        Matrix place = pixel_place(layer, *drawn);
        const Vec2 at = std::exchange(place.at, {});
        if (!(place == Matrix())) continue;   // turned, or growing
        int stamps = 0;
        for (const StrokeRun& run : drawn->runs)
            if (run.texture) stamps += run.texture->stamp;
        StillDrawing& still = known()[drawn->version];
        if (!(still.tint == layer.tint) || still.texture_stamps != stamps) still = {layer.tint, stamps};
        still.last = frame_number();
        if (++still.shown == SHOWN_BEFORE) make_copy(still, layer, *drawn);
        if (still.copy.empty()) continue;
        layer.recording = &still.copy;
        layer.tint = {};
        layer.place = {};
        layer.place.at = at;
    }
    std::erase_if(known(), [](const auto& entry) { return entry.second.last < frame_number(); });
    return out;
}
