#include "platform/drawing/fitted_pictures.h"
#include "base/frame.h"
#include "base/frame_loop.h"
#include "platform/drawing/surface.h"
#include <list>

namespace {
constexpr int SHOWN_BEFORE = 3;         // a picture is copied after it was shown so often in the same size
constexpr int KEPT_FRAMES = 600;        // a copy that nobody shows is freed after so many
constexpr float SMALLEST = 100 * 100;   // pixels; copies of smaller pictures aren't worth it

struct FittedPicture {
    std::weak_ptr<Texture> source;
    int stamp;   // the source's stamp when it was copied
    Rect part;
    Filter filter;
    Vec2 size;   // whole pixels
    int shown = 0;
    int64_t last = 0;   // frame
    StrokeRun run{};    // with the copy, once it is made

    bool is_of(const StrokeRun& r, Vec2 wanted) const {
        return part == r.part && size == wanted && filter == r.filter && !source.owner_before(r.texture)
            && !r.texture.owner_before(source);
    }
    void make() {
        const auto texture = source.lock();
        if (!texture) return;
        const Vec2 whole{float(texture->width), float(texture->height)};
        const Picture picture =
            Picture(texture).part({part.x * whole.x, part.y * whole.y, part.w * whole.x, part.h * whole.y});
        Recording recording;
        recording.record(size, 1, {}, [&](Canvas& c) { c.picture(picture, {{}, size}); }, filter);
        Composition all;
        Layer layer;
        layer.recording = &recording;
        layer.size = size;
        all.layers.push_back(layer);
        Surface copy(int(size.x), int(size.y));
        copy.paint(all);
        run.texture = copy.texture();
        run.filter = filter;
        run.any_filter = false;
    }
};
std::list<FittedPicture>& known() {
    static std::list<FittedPicture> all;
    return all;
}
bool is_whole(float pixels) { return std::fabs(pixels - std::round(pixels)) < 0.02f; }
}

const StrokeRun* fitted_picture(const StrokeRun& run, std::array<Vertex, 4>& corners) {
    if (!run.texture || run.count != 1) return nullptr;
    const Vertex &a = corners[0], &c = corners[2];
    const Vec2 size{std::round(c.x - a.x), std::round(c.y - a.y)};
    const bool upright = corners[1].y == a.y && corners[1].x == c.x && corners[3].x == a.x && a.u < c.u && a.v < c.v;
    if (!upright || size.x <= 0 || size.x * size.y < SMALLEST || !is_whole(a.x) || !is_whole(a.y) || !is_whole(c.x)
        || !is_whole(c.y))
        return nullptr;
    // A picture in its own size needs no copy
    if (run.part == Rect(0, 0, 1, 1) && size == Vec2{float(run.texture->width), float(run.texture->height)})
        return nullptr;

    auto found =
        std::find_if(known().begin(), known().end(), [&](const FittedPicture& f) { return f.is_of(run, size); });
    if (found == known().end())
        found = known().insert(found, {run.texture, run.texture->stamp, run.part, run.filter, size});
    found->last = frame_number();
    if (found->stamp != run.texture->stamp) {   // a film, or painted anew
        found->stamp = run.texture->stamp;
        found->shown = 0;
        found->run = {};
    }
    ++found->shown;
    if (!found->run.texture) return nullptr;
    for (int i = 0; i < 4; ++i)
        corners[size_t(i)].u = i == 1 || i == 2 ? 65535 : 0, corners[size_t(i)].v = i >= 2 ? 65535 : 0;
    return &found->run;
}
void fit_pictures() {
    std::erase_if(
        known(), [](const FittedPicture& f) { return f.source.expired() || f.last + KEPT_FRAMES < frame_number(); });
    for (FittedPicture& picture : known())
        if (picture.shown >= SHOWN_BEFORE && !picture.run.texture) picture.make();
}
