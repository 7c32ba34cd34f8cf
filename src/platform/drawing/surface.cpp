#include "platform/drawing/surface.h"
#include "platform/drawing/frame_painter.h"
#include "platform/drawing/still_drawings.h"
#include <unordered_map>

// ---- What changed since the last frame ----

namespace {
struct Trace {   // of one layer
    int version = 0, changed_since = 0, texture_stamps = 0;
    Matrix place;
    Color tint;
    Rect clip, bounds, changed;
    size_t shapes = 0;
    std::string effect;
    std::array<float, 8> values{};
    bool beneath = false;

    bool operator==(const Trace&) const = default;
    // The same but for what the control has drawn
    bool follows(const Trace& before) const {
        Trace same = before;
        same.version = version, same.changed_since = changed_since;
        same.bounds = bounds, same.changed = changed;
        return changed_since && changed_since == before.version && effect.empty() && *this == same;
    }
};
Trace trace(const Layer& layer, const Cuts& cuts) {
    Trace out;
    const Strokes* drawn = strokes_of(layer);
    const Cut& cut = cuts.of(layer);
    out.tint = layer.tint;
    out.clip = cut.rect;
    out.shapes = cut.stamp;
    out.beneath = layer.beneath;
    if (layer.effect) out.effect = layer.effect->name, out.values = layer.effect->values;
    if (layer.beneath) {
        out.place = layer.place;
        out.bounds = common(bounds(layer.place, {{}, layer.size}), cut.rect);
        return out;
    }
    if (!drawn || layer.tint.a <= 0) return out;
    out.version = drawn->version;
    out.place = pixel_place(layer, *drawn);
    out.changed_since = drawn->changed_since;
    if (out.changed_since) out.changed = common(bounds(out.place, drawn->changed), cut.rect);
    for (const StrokeRun& run : drawn->runs) {
        out.bounds = around(out.bounds, common(bounds(out.place, run.bounds), cut.rect));
        if (run.texture) out.texture_stamps += run.texture->stamp;
    }
    return out;
}
}

struct Traces {
    std::vector<Trace> all;

    // The part that must be painted anew when `now` replaces what was drawn.
    Rect difference(const std::vector<Trace>& now) const {
        size_t same = 0, end = 0;
        while (same < all.size() && same < now.size() && all[same] == now[same]) ++same;
        while (end < all.size() - same && end < now.size() - same
               && all[all.size() - 1 - end] == now[now.size() - 1 - end])
            ++end;
        std::unordered_map<int, size_t> places;
        for (size_t i = same; i < all.size() - end; ++i) places[all[i].version] = i;
        std::vector<bool> kept(all.size());
        Rect out;
        size_t next = same;
        for (size_t i = same; i < now.size() - end; ++i) {
            auto found = places.find(now[i].version);
            const bool drawn_anew = found == places.end();
            if (drawn_anew) found = places.find(now[i].changed_since);
            if (found != places.end() && found->second >= next
                && (drawn_anew ? now[i].follows(all[found->second]) : now[i] == all[found->second])) {
                kept[found->second] = true;
                next = found->second + 1;
                if (drawn_anew) out = around(out, now[i].changed);
            } else out = around(out, now[i].bounds);
        }
        for (size_t i = same; i < all.size() - end; ++i)
            if (!kept[i]) out = around(out, all[i].bounds);
        return out;
    }
};

// ---- Painting ----

Surface::Surface(int width, int height) : _texture(std::make_shared<Texture>(std::max(1, width), std::max(1, height))) {
    gl.GenFramebuffers(1, &_framebuffer);
    gl.BindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture->id(), 0);
    gl.ClearColor(0, 0, 0, 0);
    gl.Disable(GL_SCISSOR_TEST);
    gl.Clear(GL_COLOR_BUFFER_BIT);
}
Surface::~Surface() {
    if (gl.ready) gl.DeleteFramebuffers(1, &_framebuffer);
}
static void draw_into(GLuint framebuffer, const Texture& texture, const Composition& what, const Cuts& cuts,
    const Rect& area, float ground_alpha) {
    gl.BindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    gl.Viewport(0, 0, texture.width, texture.height);
    gl.Enable(GL_BLEND);
    gl.BlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    gl.Enable(GL_SCISSOR_TEST);
    gl.Scissor(int(area.x), int(area.y), int(area.w), int(area.h));
    gl.ClearColor(0, 0, 0, ground_alpha);
    gl.Clear(GL_COLOR_BUFFER_BIT);
    paint_layers(what, cuts, area, texture);
}
void Surface::paint(const Composition& what) {
    const Rect all(0, 0, float(width()), float(height()));
    draw_into(_framebuffer, *_texture, what, Cuts(what, all), all, 0);
    _texture->painted();
}
bool Surface::update(const Composition& what) {
    const Rect all(0, 0, float(width()), float(height()));
    const Cuts cuts(what, all);
    std::vector<Trace> now;
    now.reserve(what.layers.size());
    for (const Layer& layer : what.layers) now.push_back(trace(layer, cuts));
    Rect changed = _last ? _last->difference(now) : all;
    if (!_last) _last = std::make_unique<Traces>();
    _last->all = std::move(now);
    if (changed.w <= 0 || changed.h <= 0) return false;
    // An effect over the screen may bend what lies beneath, so everything is painted anew
    if (std::any_of(what.layers.begin(), what.layers.end(), [](const Layer& l) { return l.beneath; })) changed = all;
    const Vec2 from{std::floor(changed.x - 1), std::floor(changed.y - 1)},
        to{std::ceil(changed.right() + 1), std::ceil(changed.bottom() + 1)};
    const Rect area = common(all, {from, to - from});
    const auto draw = [&](const Composition& shown) { draw_into(_framebuffer, *_texture, shown, cuts, area, 1); };
    gl.painted_by_processor ? draw(with_copies(what)) : draw(what);
    return true;
}
void Surface::show_in_window(Vec2 pixels) const {
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, _framebuffer);
    gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    gl.Disable(GL_SCISSOR_TEST);
    gl.BlitFramebuffer(0, 0, width(), height(), 0, int(pixels.y), int(pixels.x), 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}
Pixels Surface::read() const {
    Pixels out(width(), height());
    gl.BindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    gl.ReadPixels(0, 0, width(), height(), GL_RGBA, GL_UNSIGNED_BYTE, out.rgba.data());
    for (size_t i = 0; i < out.rgba.size(); i += 4) {
        const uint32_t a = out.rgba[i + 3];
        if (a == 0 || a == 255) continue;
        for (size_t j = i; j < i + 3; ++j) out.rgba[j] = uint8_t(std::min(255u, (out.rgba[j] * 255 + a / 2) / a));
    }
    return out;
}
