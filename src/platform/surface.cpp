#include "platform/surface.h"
#include "base/log.h"
#include "platform/files.h"
#include "platform/strokes.h"
#include <algorithm>
#include <deque>
#include <map>
#include <unordered_map>

Counter draw_calls("draw_calls");

// ---- Places ----

Matrix::Matrix(const Transform& t) {
    const float c = std::cos(t.turn), s = std::sin(t.turn);
    xx = c * t.scale.x, xy = -s * t.scale.y;
    yx = s * t.scale.x, yy = c * t.scale.y;
    at = t.pivot + t.shift - Vec2{xx * t.pivot.x + xy * t.pivot.y, yx * t.pivot.x + yy * t.pivot.y};
}
Matrix Matrix::operator*(const Matrix& m) const {
    Matrix out;
    out.xx = xx * m.xx + xy * m.yx, out.xy = xx * m.xy + xy * m.yy;
    out.yx = yx * m.xx + yy * m.yx, out.yy = yx * m.xy + yy * m.yy;
    out.at = (*this)(m.at);
    return out;
}
Matrix Matrix::inverse() const {
    Matrix out;
    const float size = xx * yy - xy * yx, k = size != 0 ? 1 / size : 0;
    out.xx = yy * k, out.xy = -xy * k;
    out.yx = -yx * k, out.yy = xx * k;
    out.at = Vec2{out.xx * at.x + out.xy * at.y, out.yx * at.x + out.yy * at.y} * -1;
    return out;
}
float Matrix::scale() const { return std::sqrt(std::fabs(xx * yy - xy * yx)); }

namespace {
Rect common(const Rect& a, const Rect& b) {
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0.f, std::min(a.right(), b.right()) - x), std::max(0.f, std::min(a.bottom(), b.bottom()) - y)};
}
Rect around(const Rect& a, const Rect& b) {
    if (a.w <= 0 || a.h <= 0) return b;
    if (b.w <= 0 || b.h <= 0) return a;
    const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.right(), b.right()) - x, std::max(a.bottom(), b.bottom()) - y};
}
bool overlap(const Rect& a, const Rect& b) { return a.x < b.right() && b.x < a.right() && a.y < b.bottom() && b.y < a.bottom(); }
bool inside(const Rect& a, const Rect& b) { return a.x >= b.x && a.y >= b.y && a.right() <= b.right() && a.bottom() <= b.bottom(); }
Rect bounds(const Matrix& m, const Rect& r) {
    const Vec2 c = m(r.center());
    const float w = std::fabs(m.xx) * r.w + std::fabs(m.xy) * r.h, h = std::fabs(m.yx) * r.w + std::fabs(m.yy) * r.h;
    return {c.x - w / 2, c.y - h / 2, w, h};
}

// ---- Clipping ----

// Upright rectangles are all one rectangle; what is turned or round stays a polygon, with an edge that fades.
struct Shape {
    std::vector<Vec2> inner, outer;                // half a pixel to either side of the edge
    Rect safe;                                     // wholly inside
};
struct Cut {
    Rect rect;
    std::vector<const Shape*> shapes;
    size_t stamp = 0;                              // equal for equal cuts
};

struct Point { float x, y, u, v, r, g, b, a; };
Point between(const Point& p, const Point& q, float t) {
    return {p.x + (q.x - p.x) * t, p.y + (q.y - p.y) * t, p.u + (q.u - p.u) * t, p.v + (q.v - p.v) * t, p.r + (q.r - p.r) * t, p.g + (q.g - p.g) * t,
        p.b + (q.b - p.b) * t, p.a + (q.a - p.a) * t};
}
Vertex vertex(const Point& p) {
    Vertex out{p.x, p.y, uint16_t(p.u + 0.5f), uint16_t(p.v + 0.5f), {}};
    out.paint.r = int16_t(p.r), out.paint.g = int16_t(p.g), out.paint.b = int16_t(p.b), out.paint.a = int16_t(p.a);
    return out;
}
using Polygon = std::vector<Point>;

// What lies on the side where beside() is not negative.
template <class F> void cut_side(Polygon& polygon, F beside) {
    static thread_local Polygon out;
    out.clear();
    for (size_t i = 0; i < polygon.size(); ++i) {
        const Point &a = polygon[i], &b = polygon[(i + 1) % polygon.size()];
        const float da = beside(a), db = beside(b);
        if (da >= 0) out.push_back(a);
        if ((da < 0) != (db < 0)) out.push_back(between(a, b, da / (da - db)));
    }
    polygon.swap(out);
}
void cut_rect(Polygon& polygon, const Rect& r) {
    cut_side(polygon, [&](const Point& p) { return p.x - r.x; });
    cut_side(polygon, [&](const Point& p) { return r.right() - p.x; });
    cut_side(polygon, [&](const Point& p) { return p.y - r.y; });
    cut_side(polygon, [&](const Point& p) { return r.bottom() - p.y; });
}
void put_fan(std::vector<Vertex>& out, const Polygon& polygon) {
    for (size_t i = 1; i + 1 < polygon.size(); i += 2)
        for (const size_t corner : {size_t(0), i, i + 1, std::min(i + 2, polygon.size() - 1)}) out.push_back(vertex(polygon[corner]));
}
// Cuts to the shape's inner edge and lets what reaches it fade out over a pixel.
void cut_shape(std::vector<Vertex>& out, Polygon& polygon, const Shape& shape) {
    const size_t n = shape.inner.size();
    for (size_t i = 0; i < n; ++i) {
        const Vec2 a = shape.inner[i], along = shape.inner[(i + 1) % n] - a;
        if (along == Vec2{}) continue;
        cut_side(polygon, [&](const Point& p) { return along.x * (p.y - a.y) - along.y * (p.x - a.x); });
    }
    for (size_t i = 0; i < n; ++i) {
        const Vec2 a = shape.inner[i], along = shape.inner[(i + 1) % n] - a;
        const float length = along.length();
        if (length <= 0) continue;
        auto lies_on = [&](const Point& p) { return std::fabs(along.x * (p.y - a.y) - along.y * (p.x - a.x)) < 0.02f * length; };
        for (size_t p = 0; p < polygon.size(); ++p) {
            const Point &from = polygon[p], &to = polygon[(p + 1) % polygon.size()];
            if (!lies_on(from) || !lies_on(to)) continue;
            auto faded = [&](Point q) {
                const float t = ((q.x - a.x) * along.x + (q.y - a.y) * along.y) / (length * length);
                const Vec2 at = shape.outer[i] + (shape.outer[(i + 1) % n] - shape.outer[i]) * t;
                return Point{at.x, at.y, q.u, q.v, 0, 0, 0, 0};
            };
            for (const Point& corner : {from, to, faded(to), faded(from)}) out.push_back(vertex(corner));
        }
    }
}

struct Cuts {                                      // of one composition
    std::vector<Cut> all;
    std::vector<std::unique_ptr<Shape>> shapes;

    Cuts(const Composition& from, const Rect& screen) {
        all.reserve(from.clips.size() + 1);
        for (const Clip& clip : from.clips) {
            Cut cut = clip.outer >= 0 ? all[size_t(clip.outer)] : Cut{screen, {}, 0};
            const Rect box = bounds(clip.place, clip.area);
            cut.rect = common(cut.rect, {Vec2{std::round(box.x), std::round(box.y)}, Vec2{std::round(box.right()) - std::round(box.x), std::round(box.bottom()) - std::round(box.y)}});
            const bool upright = clip.place.xy == 0 && clip.place.yx == 0;
            if (!upright || !(clip.radius == Corners())) {
                shapes.push_back(std::make_unique<Shape>(_shape(clip)));
                cut.shapes.push_back(shapes.back().get());
                for (const float part : {clip.place.xx, clip.place.xy, clip.place.yx, clip.place.yy, clip.place.at.x, clip.place.at.y, clip.area.x, clip.area.y,
                         clip.area.w, clip.area.h, clip.radius.top_left, clip.radius.top_right, clip.radius.bottom_right, clip.radius.bottom_left})
                    cut.stamp = cut.stamp * 31 + std::hash<float>()(part);
            }
            all.push_back(std::move(cut));
        }
        all.push_back({screen, {}, 0});
    }
    const Cut& of(const Layer& layer) const { return layer.clip >= 0 ? all[size_t(layer.clip)] : all.back(); }

private:
    static Shape _shape(const Clip& clip) {
        const float k = clip.place.scale(), radii[] = {clip.radius.top_left, clip.radius.top_right, clip.radius.bottom_right, clip.radius.bottom_left};
        Shape out;
        if (k <= 0) return out;
        const float most = std::min(clip.area.w, clip.area.h) / 2;
        for (int i = 0; i < 4; ++i) {
            const float r = std::min(radii[i], most), start = TAU * (0.5f + 0.25f * float(i));
            const Vec2 corner{i == 1 || i == 2 ? clip.area.right() - r : clip.area.x + r, i >= 2 ? clip.area.bottom() - r : clip.area.y + r};
            const int steps = r * k > 0.5f ? std::clamp(int(std::sqrt(r * k) * 2), 2, 16) : 0;
            for (int s = 0; s <= steps; ++s) {
                const float angle = steps ? start + TAU / 4 * float(s) / float(steps) : start + TAU / 8;
                const Vec2 way{std::cos(angle), std::sin(angle)};
                const Vec2 off = steps ? way * (0.5f / k) : way * (0.70711f / k);
                out.inner.push_back(clip.place(corner + way * r * float(steps != 0) - off));
                out.outer.push_back(clip.place(corner + way * r * float(steps != 0) + off));
            }
        }
        if (clip.place.xy == 0 && clip.place.yx == 0) {
            const float inset = 0.3f * std::max({radii[0], radii[1], radii[2], radii[3]}) + 1 / k;   // a round corner leaves 0.29 of its radius
            out.safe = bounds(clip.place, clip.area.grown(-inset));
        }
        const Vec2 a = out.inner[1] - out.inner[0], b = out.inner[out.inner.size() / 2] - out.inner[0];
        if (a.x * b.y - a.y * b.x < 0) {                     // mirrored
            std::reverse(out.inner.begin(), out.inner.end());
            std::reverse(out.outer.begin(), out.outer.end());
        }
        return out;
    }
};

// ---- Shaders ----

// Most of a frame. Kept so simple that Mesa's painter takes its fast way.
constexpr const char* VERTEX = R"(
in vec2 at;
in vec2 spot;
in vec4 ink;
out vec4 color;         // first: Mesa 22 mixes them up otherwise
out vec2 uv;
uniform vec2 screen;    // 2 / its size in pixels
uniform vec2 steps;     // from the vertex's steps to the texture
void main() {
    uv = spot * steps;
    color = vec4(ink.rgb, max(ink.a, 0.0)) * 3.99987793;
    gl_Position = vec4(at * screen - 1.0, 0.0, 1.0);
}
)";
constexpr const char* FRAGMENT = R"(
in vec4 color;
in vec2 uv;
out vec4 result;
uniform sampler2D picture;
void main() { result = texture(picture, uv) * color; }
)";
// For colours beyond 1, which must not outshine what alpha lets through, and for parts of pictures.
constexpr const char* FULL_VERTEX = R"(
in vec2 at;
in vec2 spot;
in vec4 ink;
out vec2 uv;
out vec4 color;
uniform vec2 screen;
uniform vec2 steps;
void main() {
    uv = spot * steps;
    color = ink * 3.99987793;
    gl_Position = vec4(at * screen - 1.0, 0.0, 1.0);
}
)";
constexpr const char* FULL_FRAGMENT = R"(
in vec2 uv;
in vec4 color;          // alpha below 0: adds
out vec4 result;
uniform sampler2D picture;
uniform vec4 part;
void main() {
    vec4 texel = texture(picture, clamp(uv, part.xy, part.zw));
    float alpha = texel.a * abs(color.a);
    result = vec4(min(texel.rgb * color.rgb, vec3(alpha)), texel.a * max(color.a, 0.0));
}
)";
constexpr const char* EFFECT_VERTEX = R"(
in vec2 at;
in vec2 spot;
in vec4 ink;
out vec2 uv;
out vec2 place;
out vec4 color;
uniform vec2 screen;
uniform vec2 steps;
uniform vec4 across;
uniform vec4 down;
void main() {
    uv = spot * steps;
    color = ink * 3.99987793;
    place = vec2(dot(across.xyz, vec3(at, 1.0)), dot(down.xyz, vec3(at, 1.0)));
    gl_Position = vec4(at * screen - 1.0, 0.0, 1.0);
}
)";
// What the files in assets/shaders build on. They define vec4 effect(), which gives a colour that is not multiplied by its alpha.
constexpr const char* EFFECT_HEAD = R"(
in vec2 uv;             // where in the picture
in vec2 place;          // where in the control, 0 to 1
in vec4 color;
out vec4 result;
uniform sampler2D picture;
uniform vec4 part;      // of the picture: left, top, right, bottom
uniform float values[8];
vec4 plain(vec4 c) { return c.a > 0.0 ? vec4(c.rgb / c.a, c.a) : vec4(0.0); }
vec4 tint() { return plain(vec4(color.rgb, abs(color.a))); }
vec4 texel() { return plain(texture(picture, clamp(uv, part.xy, part.zw))); }
vec4 texel_beside(vec2 texels) {
    vec2 at = uv + texels / vec2(textureSize(picture, 0));
    return any(lessThan(at, part.xy)) || any(greaterThan(at, part.zw)) ? vec4(0.0) : plain(texture(picture, at));
}
vec4 effect();
void main() {
    vec4 c = effect();
    result = vec4(clamp(c.rgb, 0.0, 1.0) * c.a, color.a < 0.0 ? 0.0 : c.a);
}
#line 1
)";

struct Program {
    GLuint id = 0;
    GLint screen = -1, steps = -1, part = -1, across = -1, down = -1, values = -1;
    bool reads_beside = false;

    Program(const char* vertex, const std::string& fragment, std::string_view name) : id(gl.program(vertex, fragment, name)) {
        if (!id) return;
        auto find = [this](const char* uniform) { return gl.GetUniformLocation(id, uniform); };
        screen = find("screen"), steps = find("steps"), part = find("part"), across = find("across"), down = find("down"), values = find("values");
        gl.UseProgram(id);
        gl.Uniform1i(find("picture"), 0);
    }
};
const Program& plain_program() {
    static const Program made(VERTEX, FRAGMENT, "plain");
    return made;
}
const Program& full_program() {
    static const Program made(FULL_VERTEX, FULL_FRAGMENT, "full");
    return made;
}
const Program& effect_program(const std::string& name) {     // the plain one when there is no such effect
    static std::map<std::string, std::unique_ptr<Program>> all;
    auto& program = all[name];
    if (!program) {
        const auto code = read_file("assets/shaders/" + name + ".frag");
        if (!code) log_warning("There is no effect %s", name);
        else program = std::make_unique<Program>(EFFECT_VERTEX, EFFECT_HEAD + *code, name);
        if (!program || !program->id) program = std::make_unique<Program>(full_program());
        else program->reads_beside = code->find("texel_beside") != code->npos;
    }
    return *program;
}

// ---- One frame ----

const Rect WHOLE(0, 0, 1, 1);

struct Piece {                                     // quads of one recording, or from `clipped`
    const Vertex* vertices;
    int first, quads;
    Matrix m;
    bool shifted;                                  // in place of turned or scaled
    const Color* tint;                             // null: none
    Rect bounds;
};
struct Batch {
    const StrokeRun* run;
    const Layer* effect;                           // alone with its own values
    Rect part;
    bool full;                                     // needs the full program
    int quads = 0;
    std::vector<Piece> pieces{};
    Rect bounds{};

    bool takes(const StrokeRun& other) const {
        return !effect && run->texture == other.texture && run->page == other.page && part == other.part && run->halvings == other.halvings &&
               (run->filter == other.filter || run->any_filter || other.any_filter);
    }
    bool touches(const Rect& r) const {
        if (!overlap(bounds, r)) return false;
        return pieces.size() > 40 || std::any_of(pieces.begin(), pieces.end(), [&](const Piece& p) { return overlap(p.bounds, r); });
    }
};

void copy(Vertex* to, const Piece& piece, const Vertex* from) {
    const size_t count = size_t(piece.quads) * 4;
    const Matrix& m = piece.m;
    if (piece.shifted) {
        const float x = m.at.x, y = m.at.y;
        for (size_t i = 0; i < count; ++i) to[i] = {from[i].x + x, from[i].y + y, from[i].u, from[i].v, from[i].paint};
    } else
        for (size_t i = 0; i < count; ++i) {
            const Vec2 p = m({from[i].x, from[i].y});
            to[i] = {p.x, p.y, from[i].u, from[i].v, from[i].paint};
        }
    if (piece.tint)
        for (size_t i = 0; i < count; ++i) to[i].paint = to[i].paint.times(*piece.tint);
}

// Vertices go into buffers that are used again once the last frame with them is painted: fresh memory costs more than filling it.
struct VertexBuffer {
    GLuint id = 0, array = 0;
    GLsizeiptr bytes = 0;
    GLsync painted = nullptr;

    bool is_free() {
        if (painted && gl.ClientWaitSync(painted, 0, 0) == GL_TIMEOUT_EXPIRED) return false;
        if (painted) gl.DeleteSync(painted);
        painted = nullptr;
        return true;
    }
    Vertex* open(GLsizeiptr wanted) {
        if (!id) _create();
        gl.BindVertexArray(array);
        gl.BindBuffer(GL_ARRAY_BUFFER, id);
        if (bytes < wanted) gl.BufferData(GL_ARRAY_BUFFER, bytes = wanted * 3 / 2, nullptr, GL_STREAM_DRAW);
        return static_cast<Vertex*>(gl.MapBufferRange(GL_ARRAY_BUFFER, 0, wanted, GL_MAP_WRITE_BIT | GL_MAP_UNSYNCHRONIZED_BIT));
    }

private:
    void _create() {
        gl.GenVertexArrays(1, &array);
        gl.GenBuffers(1, &id);
        gl.BindVertexArray(array);
        gl.BindBuffer(GL_ARRAY_BUFFER, id);
        for (const GLuint part : {0u, 1u, 2u}) gl.EnableVertexAttribArray(part);
        gl.VertexAttribPointer(0, 2, GL_FLOAT, false, sizeof(Vertex), nullptr);
        gl.VertexAttribPointer(1, 2, GL_UNSIGNED_SHORT, true, sizeof(Vertex), reinterpret_cast<void*>(8));
        gl.VertexAttribPointer(2, 4, GL_SHORT, true, sizeof(Vertex), reinterpret_cast<void*>(12));
    }
};
VertexBuffer& free_buffer() {
    static std::deque<VertexBuffer> all;
    const auto found = std::find_if(all.begin(), all.end(), [](VertexBuffer& b) { return b.is_free(); });
    return found != all.end() ? *found : all.emplace_back();
}
void bind_indices(int quads) {                     // two triangles a quad, the same for all
    static GLuint buffer = 0;
    static int indexed = 0;
    if (!buffer) gl.GenBuffers(1, &buffer);
    gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
    if (indexed >= quads) return;
    indexed = std::max(4096, quads * 3 / 2);
    std::vector<GLuint> indices;
    for (GLuint i = 0; i < GLuint(indexed) * 4; i += 4) indices.insert(indices.end(), {i, i + 1, i + 2, i, i + 2, i + 3});
    gl.BufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(GLuint)), indices.data(), GL_STATIC_DRAW);
}
}   // namespace

class FramePainter {
public:
    FramePainter(const Composition& what, const Cuts& cuts, const Rect& visible, int width, int height)
        : _cuts(cuts), _visible(visible), _width(width), _height(height) {
        for (const Layer& layer : what.layers) _add(layer);
    }
    static Strokes* strokes(const Layer& layer) { return layer.recording ? layer.recording->_data.get() : nullptr; }
    // From the recording's pixels to those of the screen. What is neither turned nor scaled stands on whole pixels.
    static Matrix place(const Layer& layer, const Strokes& drawn) {
        Matrix m = layer.place * Matrix::scaled(1 / drawn.density);
        if (std::fabs(m.xx - 1) < 0.001f && std::fabs(m.yy - 1) < 0.001f && m.xy == 0 && m.yx == 0) {
            m.xx = m.yy = 1;
            m.at = {std::round(m.at.x), std::round(m.at.y)};
        }
        return m;
    }

    void draw(const Texture& screen) const {
        int quads = 0;
        for (const Batch& batch : _batches) quads += batch.quads;
        if (!quads) return;
        for (const Batch& batch : _batches) {   // uploads
            if (batch.run->texture) batch.run->texture->id();
            else if (batch.run->page >= 0) atlas.texture(batch.run->page);
        }
        VertexBuffer& buffer = free_buffer();
        Vertex* to = buffer.open(GLsizeiptr(size_t(quads) * 4 * sizeof(Vertex)));
        bind_indices(quads);
        if (!to) return;
        for (const Batch& batch : _batches)
            for (const Piece& piece : batch.pieces) {
                copy(to, piece, piece.vertices ? piece.vertices : &_clipped[size_t(piece.first) * 4]);
                to += piece.quads * 4;
            }
        gl.UnmapBuffer(GL_ARRAY_BUFFER);
        int first = 0;
        const Program* current = nullptr;
        for (const Batch& batch : _batches) {
            _set_up(batch, screen, current);
            // Mesa's painter knows rectangles by their pairs of triangles, but only in short calls.
            const int most = gl.painted_by_processor ? 170 : batch.quads;
            for (int done = 0; done < batch.quads; done += most)
                gl.DrawElements(GL_TRIANGLES, std::min(most, batch.quads - done) * 6, GL_UNSIGNED_INT, reinterpret_cast<void*>(size_t(first + done) * 6 * sizeof(GLuint)));
            first += batch.quads;
        }
        buffer.painted = gl.FenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
        draw_calls.add(int64_t(_batches.size()));
    }

private:
    void _add(const Layer& layer) {
        if (layer.beneath) return _add_beneath(layer);
        const Strokes* drawn = strokes(layer);
        if (!drawn || !drawn->quads() || layer.tint.a <= 0 || drawn->atlas_generation != atlas.generation()) return;
        const Cut& cut = _cuts.of(layer);
        const Matrix m = place(layer, *drawn);
        const bool shifted = m.xx == 1 && m.yy == 1 && m.xy == 0 && m.yx == 0;
        const Color* tint = layer.tint == Color() ? nullptr : &layer.tint;
        const bool bright = drawn->bright || layer.tint.r > 1 || layer.tint.g > 1 || layer.tint.b > 1;
        for (const StrokeRun& run : drawn->runs) {
            const Rect covers = bounds(m, run.bounds);
            if (!overlap(covers, cut.rect) || !overlap(covers, _visible)) continue;
            Piece piece{&drawn->vertices[size_t(run.first) * 4], 0, run.count, m, shifted, tint, covers};
            const bool whole = inside(covers, cut.rect) && std::all_of(cut.shapes.begin(), cut.shapes.end(), [&](const Shape* s) { return inside(covers, s->safe); });
            if (!whole) _clip(piece, cut);
            if (piece.quads) _put(run, layer, piece, bright);
        }
    }
    void _put(const StrokeRun& run, const Layer& layer, const Piece& piece, bool bright) {
        if (layer.effect) {
            const bool alone = effect_program(layer.effect->name).reads_beside && !run.texture;
            for (int i = 0; i < (alone ? piece.quads : 1); ++i) {
                Batch batch{&run, &layer, run.part, true};
                Piece part = piece;
                if (alone) {                                 // each picture of the atlas with its own edges
                    part.quads = 1;
                    if (part.vertices) part.vertices += i * 4;
                    else part.first += i;
                    batch.part = _part_of(part, run.page);
                }
                batch.quads = part.quads;
                batch.bounds = piece.bounds;
                batch.pieces.push_back(part);
                _batches.push_back(std::move(batch));
            }
            return;
        }
        // As early as nothing covers it that must lie beneath: so more of it fits together.
        size_t home = _batches.size(), place = _batches.size();
        for (size_t i = _batches.size(), tries = 0; i-- > 0 && tries < 24; ++tries) {
            if (_batches[i].takes(run)) home = i;
            if (_batches[i].touches(piece.bounds)) break;
            place = i;
        }
        const bool full = bright || !(run.part == WHOLE);
        if (home == _batches.size()) _batches.insert(_batches.begin() + long(home = place), Batch{&run, nullptr, run.part, full});
        Batch& batch = _batches[home];
        batch.full = batch.full || full;
        if (batch.run->any_filter && !run.any_filter) batch.run = &run;
        batch.pieces.push_back(piece);
        batch.quads += piece.quads;
        batch.bounds = around(batch.bounds, piece.bounds);
    }
    Rect _part_of(const Piece& piece, int page) const {
        const Vertex* v = piece.vertices ? piece.vertices : &_clipped[size_t(piece.first) * 4];
        const float x = 1 / (Atlas::STEPS * atlas.size(page).x), y = 1 / (Atlas::STEPS * atlas.size(page).y);
        const auto [left, right] = std::minmax({v[0].u, v[1].u, v[2].u, v[3].u});
        const auto [top, bottom] = std::minmax({v[0].v, v[1].v, v[2].v, v[3].v});
        return {float(left) * x, float(top) * y, float(right - left) * x, float(bottom - top) * y};
    }
    void _clip(Piece& piece, const Cut& cut) {
        const size_t start = _clipped.size();
        std::vector<Vertex> moved(size_t(piece.quads) * 4);
        copy(moved.data(), piece, piece.vertices);
        static thread_local Polygon polygon;
        for (size_t i = 0; i < moved.size(); i += 4) {
            const Vertex* v = &moved[i];
            const auto [left, right] = std::minmax({v[0].x, v[1].x, v[2].x, v[3].x});
            const auto [top, bottom] = std::minmax({v[0].y, v[1].y, v[2].y, v[3].y});
            const Rect covers(left, top, right - left, bottom - top);
            if (!overlap(covers, cut.rect)) continue;
            const bool in_rect = inside(covers, cut.rect);
            const bool in_shapes = std::all_of(cut.shapes.begin(), cut.shapes.end(), [&](const Shape* s) { return inside(covers, s->safe); });
            if (in_rect && in_shapes) {
                _clipped.insert(_clipped.end(), v, v + 4);
                continue;
            }
            polygon.clear();
            for (int c = 0; c < 4; ++c)
                polygon.push_back({v[c].x, v[c].y, float(v[c].u), float(v[c].v), float(v[c].paint.r), float(v[c].paint.g), float(v[c].paint.b), float(v[c].paint.a)});
            if (!in_rect) cut_rect(polygon, cut.rect);
            for (const Shape* shape : cut.shapes)
                if (!inside(covers, shape->safe)) cut_shape(_clipped, polygon, *shape);
            put_fan(_clipped, polygon);
        }
        piece.vertices = nullptr;
        piece.first = int(start / 4);
        piece.quads = int((_clipped.size() - start) / 4);
        piece.m = {};
        piece.shifted = true;
        piece.tint = nullptr;
        piece.bounds = common(piece.bounds, cut.rect);
    }
    void _add_beneath(const Layer& layer) {
        static const StrokeRun screen = [] {
            StrokeRun run;
            run.page = -1;
            return run;
        }();
        const Rect r = common(bounds(layer.place, {{}, layer.size}), _cuts.of(layer).rect);
        if (r.w <= 0 || r.h <= 0) return;
        const PackedColor paint(layer.tint, false);
        auto corner = [&](float x, float y) {
            return Vertex{x, y, uint16_t(std::lround(x / float(_width) * 65535)), uint16_t(std::lround(y / float(_height) * 65535)), paint};
        };
        Batch batch{&screen, &layer, WHOLE, true};
        batch.quads = 1;
        batch.bounds = r;
        batch.pieces.push_back({nullptr, int(_clipped.size() / 4), 1, {}, true, nullptr, r});
        _clipped.insert(_clipped.end(), {corner(r.x, r.y), corner(r.right(), r.y), corner(r.right(), r.bottom()), corner(r.x, r.bottom())});
        _batches.push_back(std::move(batch));
    }

    void _set_up(const Batch& batch, const Texture& screen, const Program*& current) const {
        const Program& program = batch.effect ? effect_program(batch.effect->effect->name) : batch.full ? full_program() : plain_program();
        if (current != &program) {
            gl.UseProgram(program.id);
            gl.Uniform2f(program.screen, 2 / float(_width), 2 / float(_height));
            current = &program;
        }
        float wide = 1, high = 1;
        Vec2 steps{1, 1};                                    // vertices count 65535 steps to the end of a texture
        if (batch.run->page < 0) {
            gl.BindTexture(GL_TEXTURE_2D, _copy_screen(screen));
        } else if (batch.run->texture) {
            gl.BindTexture(GL_TEXTURE_2D, batch.run->texture->id(batch.run->halvings > 0));
            wide = float(batch.run->texture->width), high = float(batch.run->texture->height);
        } else {
            gl.BindTexture(GL_TEXTURE_2D, atlas.texture(batch.run->page));
            const Vec2 size = atlas.size(batch.run->page) * Atlas::STEPS;
            steps = {65535 / size.x, 65535 / size.y};
        }
        const bool nearest = batch.run->filter == Filter::nearest && !batch.run->any_filter;
        gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, nearest ? GL_NEAREST : GL_LINEAR);
        gl.Uniform2f(program.steps, steps.x, steps.y);
        if (!batch.full) return;
        const Rect& p = batch.part;
        const bool is_part = batch.run->texture && !(p == WHOLE);
        const float rim = is_part ? 0.5f * float(1 << batch.run->halvings) : 0, dx = rim / wide, dy = rim / high;   // neighbours begin beyond the middle of the last pixel
        gl.Uniform4f(program.part, p.x + dx, p.y + dy, p.right() - dx, p.bottom() - dy);
        if (!batch.effect || program.id == full_program().id) return;
        const Layer& layer = *batch.effect;
        const Matrix back = layer.place.inverse();
        const float w = std::max(0.001f, layer.size.x), h = std::max(0.001f, layer.size.y);
        gl.Uniform4f(program.across, back.xx / w, back.xy / w, back.at.x / w, 0);
        gl.Uniform4f(program.down, back.yx / h, back.yy / h, back.at.y / h, 0);
        gl.Uniform1fv(program.values, 8, layer.effect->values.data());
    }
    static GLuint _copy_screen(const Texture& screen);

    const Cuts& _cuts;
    Rect _visible;
    int _width, _height;
    std::vector<Batch> _batches;
    std::vector<Vertex> _clipped;
};

// What lies beneath an effect: the frame so far.
GLuint FramePainter::_copy_screen(const Texture& screen) {
    static std::unique_ptr<Texture> copy;
    static GLuint framebuffer = 0;
    GLint now = 0;
    gl.GetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &now);
    if (!framebuffer) gl.GenFramebuffers(1, &framebuffer);
    if (!copy || copy->width != screen.width || copy->height != screen.height) copy = std::make_unique<Texture>(screen.width, screen.height);
    gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
    gl.FramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, copy->id(), 0);
    gl.Disable(GL_SCISSOR_TEST);
    gl.BlitFramebuffer(0, 0, screen.width, screen.height, 0, 0, screen.width, screen.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    gl.Enable(GL_SCISSOR_TEST);
    gl.BindFramebuffer(GL_FRAMEBUFFER, GLuint(now));
    return copy->id();
}

// ---- What changed since the last frame ----

namespace {
struct Trace {                                     // of one layer
    int version = 0, texture_stamps = 0;
    Matrix place;
    Color tint;
    Rect clip, bounds;
    size_t shapes = 0;
    std::string effect;
    std::array<float, 8> values{};
    bool beneath = false;

    bool operator==(const Trace&) const = default;
};
Trace trace(const Layer& layer, const Cuts& cuts) {
    Trace out;
    const Strokes* drawn = FramePainter::strokes(layer);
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
    out.place = FramePainter::place(layer, *drawn);
    for (const StrokeRun& run : drawn->runs) {
        out.bounds = around(out.bounds, common(bounds(out.place, run.bounds), cut.rect));
        if (run.texture) out.texture_stamps += run.texture->stamp;
    }
    return out;
}
}   // namespace

struct Traces {
    std::vector<Trace> all;

    // All that must be painted anew to get from here to there.
    Rect difference(const std::vector<Trace>& now) const {
        size_t same = 0, end = 0;
        while (same < all.size() && same < now.size() && all[same] == now[same]) ++same;
        while (end < all.size() - same && end < now.size() - same && all[all.size() - 1 - end] == now[now.size() - 1 - end]) ++end;
        std::unordered_map<int, size_t> places;
        for (size_t i = same; i < all.size() - end; ++i) places[all[i].version] = i;
        std::vector<bool> kept(all.size());
        Rect out;
        size_t next = same;
        for (size_t i = same; i < now.size() - end; ++i) {
            const auto found = places.find(now[i].version);
            if (found != places.end() && found->second >= next && all[found->second] == now[i]) {
                kept[found->second] = true;
                next = found->second + 1;
            } else
                out = around(out, now[i].bounds);
        }
        for (size_t i = same; i < all.size() - end; ++i)
            if (!kept[i]) out = around(out, all[i].bounds);
        return out;
    }
};

// ---- Surfaces ----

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
static void draw_into(GLuint framebuffer, const Texture& texture, const Composition& what, const Cuts& cuts, const Rect& area, float ground_alpha) {
    gl.BindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    gl.Viewport(0, 0, texture.width, texture.height);
    gl.Enable(GL_BLEND);
    gl.BlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    gl.Enable(GL_SCISSOR_TEST);
    gl.Scissor(int(area.x), int(area.y), int(area.w), int(area.h));
    gl.ClearColor(0, 0, 0, ground_alpha);
    gl.Clear(GL_COLOR_BUFFER_BIT);
    FramePainter(what, cuts, area, texture.width, texture.height).draw(texture);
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
    if (std::any_of(what.layers.begin(), what.layers.end(), [](const Layer& l) { return l.beneath; })) changed = all;   // it may bend what it reads
    const Vec2 from{std::floor(changed.x - 1), std::floor(changed.y - 1)}, to{std::ceil(changed.right() + 1), std::ceil(changed.bottom() + 1)};
    draw_into(_framebuffer, *_texture, what, cuts, common(all, {from, to - from}), 1);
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

// ---- Targets ----

struct TargetData {
    float asked_density = 0, density = 1;
    Vec2 size{};
    std::unique_ptr<Surface> surface;
    Picture picture;

    void paint(Vec2 new_size, const Composition& what) {
        const int w = std::clamp(int(std::ceil(new_size.x * density - 0.01f)), 1, 4096), h = std::clamp(int(std::ceil(new_size.y * density - 0.01f)), 1, 4096);
        if (!surface || surface->width() != w || surface->height() != h) {
            surface = std::make_unique<Surface>(w, h);
            picture = Picture(surface->texture());
        }
        size = {float(w) / density, float(h) / density};     // what the picture covers, so that it is drawn pixel for pixel
        surface->paint(what);
    }
    void choose_density() { density = asked_density > 0 ? asked_density : std::max(0.01f, scene.density()); }
};
Target::Target(float density) : _data(std::make_shared<TargetData>()) { _data->asked_density = density; }
void Target::paint(Vec2 size, const std::function<void(Canvas&)>& draw) {
    _data->choose_density();
    Recording recording;
    recording.record(size, _data->density, {}, draw);
    Composition all;
    Layer layer;
    layer.recording = &recording;
    layer.place = Matrix::scaled(_data->density);
    layer.size = size;
    all.layers.push_back(layer);
    _data->paint(size, all);
}
void Target::paint(Vec2 size, Control& tree) {
    _data->choose_density();
    Composition all;
    scene_list_tree(tree, size, _data->density, all);
    _data->paint(size, all);
}
const Picture& Target::picture() const { return _data->picture; }
Vec2 Target::size() const { return _data->size; }
Pixels Target::pixels() const { return _data->surface ? _data->surface->read() : Pixels(); }
