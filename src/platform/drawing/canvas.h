// Drawing. A canvas records what it is told; the recording is shown until the control draws again.
#pragma once
#include "platform/drawing/look.h"
#include <array>
#include <functional>
#include <span>

enum class Align { start, center, end, fill };
enum class Filter { smooth, nearest };
enum class Blend { mix, add };
enum class Edge { hard, smooth };

class Canvas {
public:
    explicit Canvas(struct Strokes& to) : _to(to) {}   // made by whoever keeps the drawing; see renderer.h
    Vec2 size() const;                                 // of the control or target
    float density() const;                             // pixels a unit, all scales included

    void fill(Rect, Color);
    void outline(Rect, Color, float width = 1);   // centred on the edges
    void box(Rect, const Box&);
    void disc(Vec2 center, float radius, Color, Edge = Edge::smooth);
    void line(Vec2 from, Vec2 to, Color, float width = 1, Edge = Edge::hard);
    void line(std::span<const Vec2> points, Color, float width = 1, Edge = Edge::hard);
    void polygon(std::span<const Vec2>, Color, Edge = Edge::hard);   // concave ones too
    void polygon(std::span<const Vec2>, std::span<const Color> corners);
    void picture(const Picture&, Rect, Color tint = {}, Corners cut = {});
    // Aligned at the point. With a width, the text is aligned and cut within that width.
    void text(Vec2 baseline, std::string_view, const Ink& = {}, Align = Align::start, float width = 0);

    // These hold for all that is drawn later; each returns the old value.
    Transform set_transform(const Transform&);
    Filter set_filter(Filter);
    Blend set_blend(Blend);

private:
    struct Pass {
        const struct ShapedLine& line;
        size_t letters;
        Vec2 at;
        float size;
    };
    void _letters(const Pass&, Color, float outline);
    void _smooth_line(std::span<const Vec2>, Color, float pixels);
    void _path(std::span<const Vec2>, const struct AtlasSpot&, float reach, struct PackedColor);
    void _polygon(std::span<const Vec2>, std::span<const Color>, Edge);
    AtlasSpot _use(const Picture&, float shrinks);
    void _round_picture(const Rect&, const Corners& cut, const AtlasSpot&, PackedColor);
    void _stretch(const Box&, Rect);

    struct Strokes& _to;
};

struct Effect {   // a shader: assets/shaders/<name>.frag
    std::string name{};
    std::array<float, 8> values{};
};

// A picture painted when asked. What is painted while controls draw shows in the same frame.
class Target {
public:
    explicit Target(float density = 0);   // pixels a unit; 0: as sharp as the window
    void paint(Vec2 size, const std::function<void(Canvas&)>&);
    void paint(Vec2 size, class Control& tree);   // laid out for that size; need not be on any screen
    const Picture& picture() const;
    Vec2 size() const;
    Pixels pixels() const;   // slow: for saving and tests

private:
    std::shared_ptr<struct TargetData> _data;
};
