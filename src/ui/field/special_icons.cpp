#include "ui/field/special_icons.h"
#include "game/special_codes.h"
#include "ui/kit/fx_shapes.h"
#include <algorithm>
#include <map>
#include <span>

namespace {
constexpr int FIRST_SIGN = Special::ADD_LINE, LAST_SIGN = Special::RUBBER;
constexpr struct {
    Color color;
    const char* art;
} CAPSULES[] = {{{0.36f, 0.95f, 1}, "laser"}, {{1, 0.85f, 0.27f}, "break"}, {{1, 0.13f, 0.62f}, "multi"},
    {{0.61f, 0.27f, 1}, "slow"}, {{0.36f, 1, 0.62f}, "ammo"}, {{1, 0.42f, 0.42f}, "life"},
    {{0.62f, 0.72f, 0.82f}, "rubber"}};
constexpr const char* SHORT_NAMES[] = {"Add Line", "Clear Line", "Nuke", "Random Clear", "Switch", "Clear Specials",
    "Gravity", "Quake", "Bomb", "Zebra", "Left Gravity", "Piece Change", "Blackout", "Concrete", "Shield", "Mutation",
    "Laser", "Break", "Multi Ball", "Slow", "Ammo", "Extra Ball", "Rubber"};

// A sign is made of strokes with round ends. Its points are measured from its middle, in radii of the sign; widths are
// measured in strokes. Each size gets a mask of its own, so that the sign is always sharp.
class Sign {
public:
    Sign(int code, int px) : _px(px), _radius(0.34f * float(px)) {
        const float bolder = px < 28 ? 0.15f : 0;   // bolder strokes keep small icons legible
        _stroke = std::round(std::max(1.5f, 0.11f * float(px)) + bolder);
        if ((px - int(_stroke)) % 2) _middle = float(px - 1) / 2;   // straight lines fill whole pixels
        _describe(code);
    }
    Pixels mask(bool light) const {   // light: only the sign's lighter parts
        Pixels out(_px, _px);
        for (const Part& part : _parts) {
            if (part.light != light) continue;
            auto first = [&](float a, float b) { return std::max(0, int(std::min(a, b) - part.half + _middle - 1)); };
            auto last = [&](float a, float b) {
                return std::min(_px - 1, int(std::max(a, b) + part.half + _middle + 1));
            };
            for (int y = first(part.a.y, part.b.y); y <= last(part.a.y, part.b.y); ++y)
                for (int x = first(part.a.x, part.b.x); x <= last(part.a.x, part.b.x); ++x) {
                    const float inside =
                        part.half - part.distance({float(x) + 0.5f - _middle, float(y) + 0.5f - _middle});
                    if (inside > -0.5f)
                        out.set(x, y, Color().alpha(std::max(out.at(x, y).a, std::min(1.f, inside + 0.5f))));
                }
        }
        return out;
    }
    bool has_light() const {
        return std::any_of(_parts.begin(), _parts.end(), [](const Part& part) { return part.light; });
    }

private:
    struct Part {   // in pixels from the sign's middle
        Vec2 a, b;
        float half;
        bool square = false, light = false;
        float distance(Vec2 p) const {
            if (square) return std::max(std::fabs(p.x - a.x), std::fabs(p.y - a.y));
            const Vec2 way = b - a, from = p - a;
            const float square = way.x * way.x + way.y * way.y;
            const float along = square > 0 ? std::clamp((from.x * way.x + from.y * way.y) / square, 0.f, 1.f) : 0;
            return (from - way * along).length();
        }
    };

    void _line(std::span<const Vec2> points, float width = 1) {
        for (size_t i = 1; i < points.size(); ++i) {
            Vec2 a = points[i - 1] * _radius, b = points[i] * _radius;
            if (a.x == b.x) a.x = b.x = std::round(a.x);
            if (a.y == b.y) a.y = b.y = std::round(a.y);
            _parts.push_back({a, b, width * _stroke / 2});
        }
    }
    void _line(std::initializer_list<Vec2> points, float width = 1) {
        _line(std::span(points.begin(), points.size()), width);
    }
    void _disc(Vec2 at, float radius) { _parts.push_back({at * _radius, at * _radius, radius}); }
    void _square(Vec2 at, float side, bool light = false) {
        _parts.push_back({at * _radius, at * _radius, side * _radius / 2, true, light});
    }
    void _ring(Vec2 at, float radius, float width = 1) { _line(arc(at, radius, 0, TAU, 32), width); }
    void _bow(Vec2 center, float radius, float from, float to) {
        _line(arc(center, radius, from / 360 * TAU, to / 360 * TAU, 24));
    }
    void _ray(Vec2 from, float degrees, float length, float width = 1) {
        _line({from, from + at_angle(degrees / 360 * TAU, length)}, width);
    }
    void _arrow(Vec2 from, Vec2 to) {
        const Vec2 way = (to - from) * (1 / (to - from).length()), back = to - way * 0.6f,
                   side{-way.y * 0.45f, way.x * 0.45f};
        _line({from, to});
        _line({back + side, to, back - side});
    }
    void _describe(int code) {
        const float dot = 0.9f * _stroke;
        switch (code) {
            case Special::ADD_LINE: _line({{-1, 0}, {1, 0}}), _line({{0, -1}, {0, 1}}); break;
            case Special::CLEAR_LINE: _line({{-1, 0}, {1, 0}}, 1.6f); break;
            case Special::NUKE:
                for (int i = 0; i < 6; ++i) _ray({}, float(60 * i), 1);
                break;
            case Special::RANDOM_CLEAR:
                for (const Vec2 p : {Vec2{-0.62f, -0.62f}, {0.62f, -0.62f}, {0, 0}, {-0.62f, 0.62f}, {0.62f, 0.62f}})
                    _disc(p, dot);
                break;
            case Special::SWITCH: _arrow({-1, -0.45f}, {1, -0.45f}), _arrow({1, 0.45f}, {-1, 0.45f}); break;
            case Special::CLEAR_SPECIALS: _ring({}, 1), _line({{-0.72f, 0.72f}, {0.72f, -0.72f}}); break;
            case Special::GRAVITY: _arrow({0, -1}, {0, 1}); break;
            case Special::QUAKE: _line({{-1, 0.6f}, {-0.5f, -0.6f}, {0, 0.6f}, {0.5f, -0.6f}, {1, 0.6f}}); break;
            case Special::BOMB:
                _disc({-0.08f, 0.25f}, 0.72f * _radius);
                _line({{0.3f, -0.3f}, {0.6f, -0.65f}}, 0.8f), _disc({0.7f, -0.78f}, 0.7f * dot);
                _parts.back().light = true;
                break;
            case Special::ZEBRA:
                for (const float x : {-0.7f, 0.f, 0.7f}) _line({{x, -1}, {x, 1}});
                break;
            case Special::LEFT_GRAVITY: _arrow({1, 0}, {-1, 0}); break;
            case Special::PIECE_CHANGE:
                _bow({0.12f, 0}, 0.9f, -90, 175), _line({{-1.2f, 0.45f}, {-0.78f, 0}, {-0.36f, 0.45f}}, 0.9f);
                break;
            case Special::BLACKOUT:   // a closed eye
                _bow({0, 0.64f}, 1.2f, -148, -32), _bow({0, -0.64f}, 1.2f, 32, 148);
                _disc({}, 0.28f * _radius), _line({{-0.85f, 0.85f}, {0.85f, -0.85f}}, 0.8f);
                break;
            case Special::CONCRETE:
                for (const float y : {-1.f, 0.f, 1.f}) _line({{-1, y}, {1, y}});
                _line({{0.3f, -1}, {0.3f, 0}}), _line({{-0.35f, 0}, {-0.35f, 1}});
                break;
            case Special::SHIELD:
                _line({{0, -1}, {0.85f, -0.7f}, {0.8f, 0.15f}, {0, 1}, {-0.8f, 0.15f}, {-0.85f, -0.7f}, {0, -1}});
                break;
            case Special::MUTATION:
                for (const Vec2 p : {Vec2{-0.62f, 0}, {0, 0}, {0, 0.62f}}) _square(p, 0.53f);
                _square({0.62f, -0.62f}, 0.6f, true);   // the block that has joined the others
                break;
            case Special::LASER:
                _line({{0, -1}, {0, 0.3f}}, 1.2f), _line({{-0.5f, -1}, {-0.5f, 0}}, 0.6f),
                    _line({{0.5f, -1}, {0.5f, 0}}, 0.6f);
                for (const float degrees : {35.f, 90.f, 145.f})
                    _ray(Vec2{0, 0.4f} + at_angle(degrees / 360 * TAU, 0.25f), degrees, 0.4f, 0.6f);
                break;
            case Special::BREAK:
                _line({{-1, 0.35f}, {-0.22f, 0.07f}}, 1.3f), _line({{0.22f, -0.07f}, {1, -0.35f}}, 1.3f);
                _line({{0, -0.9f}, {0, -0.45f}}, 0.6f), _line({{-0.42f, -0.7f}, {-0.55f, -0.35f}}, 0.6f),
                    _line({{0.42f, -0.85f}, {0.5f, -0.75f}}, 0.6f);
                break;
            case Special::MULTI_BALL:
                _disc({-0.42f, 0.34f}, 0.36f * _radius), _disc({0.44f, 0.02f}, 0.28f * _radius),
                    _ring({0.02f, -0.5f}, 0.32f, 0.8f);
                break;
            case Special::SLOW:
                _line({{-0.7f, -0.85f}, {0.7f, -0.85f}, {-0.7f, 0.85f}, {0.7f, 0.85f}, {-0.7f, -0.85f}}, 0.7f),
                    _disc({0, 0.55f}, 0.7f * dot);
                break;
            case Special::AMMO:
                for (const float x : {-0.62f, 0.f, 0.62f})
                    _line({{x, 0.7f}, {x, -0.25f}}, 1.2f), _line({{x, -0.25f}, {x, -0.8f}}, 0.55f);
                break;
            default: _ring({}, 1);
        }
    }

    const int _px;
    const float _radius;
    float _stroke = 0, _middle = float(_px) / 2;
    std::vector<Part> _parts;
};

struct SignPicture {
    Picture face, light;
};
const SignPicture& sign_picture(int code, int px) {
    static constexpr size_t MOST = 400;   // each new size of the window adds some
    static std::map<std::pair<int, int>, SignPicture> known;
    if (known.size() > MOST) known.clear();
    const auto [found, added] = known.try_emplace({std::clamp(code, FIRST_SIGN - 1, LAST_SIGN + 1), px});
    if (added) {
        const Sign sign(code, px);
        found->second.face = Picture(sign.mask(false));
        if (sign.has_light()) found->second.light = Picture(sign.mask(true));
    }
    return found->second;
}
}   // namespace

void SpecialIcons::draw_icon(Canvas& canvas, Rect r, int code, Color color) {
    const float density = canvas.density();
    const int px = std::min(int(std::lround(std::min(r.w, r.h) * density)), 512);
    if (px < 1) return;
    const float side = float(px) / density;
    const Rect square{r.center().x - side / 2, r.center().y - side / 2, side, side};
    const SignPicture& sign = sign_picture(code, px);
    canvas.picture(sign.face, square, color);
    canvas.picture(sign.light, square, color.lighter(0.4f));
}
Pixels SpecialIcons::icon(int code, int px, Color color) {
    const Sign sign(code, px);
    const Pixels face = sign.mask(false), light = sign.mask(true);
    Pixels out(px, px);
    for (int y = 0; y < px; ++y)
        for (int x = 0; x < px; ++x) {
            const float lit = light.at(x, y).a;
            out.set(x, y, color.mix(color.lighter(0.4f), lit).alpha(std::max(face.at(x, y).a, lit)));
        }
    return out;
}
const char* SpecialIcons::short_name(int code) {
    return code >= FIRST_SIGN && code <= LAST_SIGN ? SHORT_NAMES[code - FIRST_SIGN] : "";
}

Color SpecialIcons::capsule_color(int code) {
    return Special::is_capsule(code) ? CAPSULES[code - Special::LASER].color : Color{0.36f, 1, 0.62f};
}
Picture SpecialIcons::capsule_texture(int code) {
    return Special::is_capsule(code)
             ? load_picture("assets/images/capsules/cap_" + std::string(CAPSULES[code - Special::LASER].art) + ".png")
             : Picture();
}
void SpecialIcons::draw_capsule(Canvas& canvas, Vec2 center, float cell, int code) {
    const Color color = capsule_color(code);
    const Picture picture = capsule_texture(code);
    if (!picture) {
        const Vec2 size{cell, 0.7f * cell};
        return canvas.box({center - size * 0.5f, size}, {.fill = color, .radius = size.y / 2});
    }
    const float pulse = 0.5f + 0.5f * swing(0.005, code);
    const Vec2 size{1.16f * cell, 1.16f * cell * picture.size().y / picture.size().x};
    auto draw = [&](float scale, float alpha) {
        canvas.picture(picture, {center - size * (scale / 2), size * scale}, color.alpha(alpha));
    };
    draw(1.55f, 0.13f * (0.75f + 0.25f * pulse));
    draw(1.24f, 0.17f * (0.75f + 0.25f * pulse));
    draw(1, 1);
}
