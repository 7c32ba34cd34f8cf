#include "platform/drawing/frame_painter.h"
#include "platform/drawing/shaders.h"
#include <deque>

Counter draw_calls("draw_calls");

namespace {
const Rect WHOLE(0, 0, 1, 1);

struct Piece {   // quads of one recording, or from `clipped`
    const Vertex* vertices;
    int first, quads;
    Matrix m;
    bool shifted;        // only moved, neither turned nor scaled
    const Color* tint;   // null: none
    Rect bounds;
};
struct Batch {
    const StrokeRun* run;
    const Layer* effect;   // an effect is drawn alone, with its own values
    Rect part;
    bool full;   // needs the full program
    int quads = 0;
    std::vector<Piece> pieces{};
    Rect bounds{};

    bool takes(const StrokeRun& other) const {
        return !effect && run->texture == other.texture && run->page == other.page && part == other.part
            && run->halvings == other.halvings && (run->filter == other.filter || run->any_filter || other.any_filter);
    }
    bool touches(const Rect& r) const {
        if (!bounds.meets(r)) return false;
        return pieces.size() > 40
            || std::any_of(pieces.begin(), pieces.end(), [&](const Piece& p) { return p.bounds.meets(r); });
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

// Vertices go into buffers that are used again once the last frame with them is painted: fresh memory costs more than
// filling it.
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
        if (gl.MapBufferRange)
            return static_cast<Vertex*>(
                gl.MapBufferRange(GL_ARRAY_BUFFER, 0, wanted, GL_MAP_WRITE_BIT | GL_MAP_UNSYNCHRONIZED_BIT));
        _copy.resize(size_t(wanted) / sizeof(Vertex));
        return _copy.data();
    }
    void close() {
        if (gl.MapBufferRange) gl.UnmapBuffer(GL_ARRAY_BUFFER);
        else gl.BufferSubData(GL_ARRAY_BUFFER, 0, GLsizeiptr(_copy.size() * sizeof(Vertex)), _copy.data());
    }

private:
    inline static std::vector<Vertex> _copy;   // where buffers can't be mapped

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
void bind_indices(int quads) {   // two triangles a quad, the same for all
    static GLuint buffer = 0;
    static int indexed = 0;
    if (!buffer) gl.GenBuffers(1, &buffer);
    gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
    if (indexed >= quads) return;
    indexed = std::max(4096, quads * 3 / 2);
    std::vector<GLuint> indices;
    for (GLuint i = 0; i < GLuint(indexed) * 4; i += 4)
        indices.insert(indices.end(), {i, i + 1, i + 2, i, i + 2, i + 3});
    gl.BufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(GLuint)), indices.data(), GL_STATIC_DRAW);
}

class FramePainter {
public:
    FramePainter(const Composition& what, const Cuts& cuts, const Rect& visible, int width, int height)
        : _cuts(cuts), _visible(visible), _width(width), _height(height) {
        for (const Layer& layer : what.layers) _add(layer);
    }
    void draw(const Texture& screen) const {
        int quads = 0;
        for (const Batch& batch : _batches) quads += batch.quads;
        if (!quads) return;
        for (const Batch& batch : _batches) {   // uploads
            if (batch.run->texture) batch.run->texture->id(batch.run->halvings > 0);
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
        buffer.close();
        int first = 0;
        const Shader* current = nullptr;
        for (const Batch& batch : _batches) {
            _set_up(batch, screen, current);
            // Mesa's painter knows rectangles by their pairs of triangles, but only in short calls.
            const int most = gl.painted_by_processor ? 170 : batch.quads;
            for (int done = 0; done < batch.quads; done += most) {
                const auto start = reinterpret_cast<void*>(size_t(first + done) * 6 * sizeof(GLuint));
                gl.DrawElements(GL_TRIANGLES, std::min(most, batch.quads - done) * 6, GL_UNSIGNED_INT, start);
            }
            first += batch.quads;
        }
        buffer.painted = gl.FenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
        draw_calls.add(int64_t(_batches.size()));
    }

private:
    void _add(const Layer& layer) {
        if (layer.beneath) return _add_beneath(layer);
        const Strokes* drawn = strokes_of(layer);
        if (!drawn || !drawn->quads() || layer.tint.a <= 0 || drawn->atlas_generation != atlas.generation()) return;
        const Cut& cut = _cuts.of(layer);
        const Matrix m = pixel_place(layer, *drawn);
        const bool shifted = m.xx == 1 && m.yy == 1 && m.xy == 0 && m.yx == 0;
        const Color* tint = layer.tint == Color() ? nullptr : &layer.tint;
        const bool bright = drawn->bright || layer.tint.r > 1 || layer.tint.g > 1 || layer.tint.b > 1;
        for (const StrokeRun& run : drawn->runs) {
            const Rect covers = bounds(m, run.bounds);
            if (!covers.meets(cut.rect) || !covers.meets(_visible)) continue;
            Piece piece{&drawn->vertices[size_t(run.first) * 4], 0, run.count, m, shifted, tint, covers};
            if (!cut.spares(covers)) _clip(piece, cut);
            if (piece.quads) _put(run, layer, piece, bright);
        }
    }
    void _put(const StrokeRun& run, const Layer& layer, const Piece& piece, bool bright) {
        if (layer.effect) {
            const bool alone = effect_shader(layer.effect->name).reads_beside && !run.texture;
            for (int i = 0; i < (alone ? piece.quads : 1); ++i) {
                Batch batch{&run, &layer, run.part, true};
                Piece part = piece;
                if (alone) {   // each picture of the atlas with its own edges
                    part.quads = 1;
                    if (part.vertices) part.vertices += i * 4;
                    else part.first += i;
                    batch.part = _part_of(part);
                }
                batch.quads = part.quads;
                batch.bounds = piece.bounds;
                batch.pieces.push_back(part);
                _batches.push_back(std::move(batch));
            }
            return;
        }
        // Looks for the earliest fitting batch, but not beyond one that the piece overlaps, so that there are fewer
        // drawing calls.
        size_t home = _batches.size(), place = _batches.size();
        for (size_t i = _batches.size(), tries = 0; i-- > 0 && tries < 24; ++tries) {
            if (_batches[i].takes(run)) home = i;
            if (_batches[i].touches(piece.bounds)) break;
            place = i;
        }
        const bool full = bright || !(run.part == WHOLE);
        if (home == _batches.size())
            _batches.insert(_batches.begin() + long(home = place), Batch{&run, nullptr, run.part, full});
        Batch& batch = _batches[home];
        batch.full = batch.full || full;
        if (batch.run->any_filter && !run.any_filter) batch.run = &run;
        batch.pieces.push_back(piece);
        batch.quads += piece.quads;
        batch.bounds = around(batch.bounds, piece.bounds);
    }
    Rect _part_of(const Piece& piece) const {
        const Vertex* v = piece.vertices ? piece.vertices : &_clipped[size_t(piece.first) * 4];
        constexpr float x = 1.f / (Atlas::STEPS * Atlas::WIDTH), y = 1.f / (Atlas::STEPS * Atlas::HEIGHT);
        const auto [left, right] = std::minmax({v[0].u, v[1].u, v[2].u, v[3].u});
        const auto [top, bottom] = std::minmax({v[0].v, v[1].v, v[2].v, v[3].v});
        return {float(left) * x, float(top) * y, float(right - left) * x, float(bottom - top) * y};
    }
    void _clip(Piece& piece, const Cut& cut) {
        const size_t start = _clipped.size();
        std::vector<Vertex> moved(size_t(piece.quads) * 4);
        copy(moved.data(), piece, piece.vertices);
        cut_quads(moved, cut, _clipped);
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
            return Vertex{x, y, uint16_t(std::lround(x / float(_width) * 65535)),
                uint16_t(std::lround(y / float(_height) * 65535)), paint};
        };
        Batch batch{&screen, &layer, WHOLE, true};
        batch.quads = 1;
        batch.bounds = r;
        batch.pieces.push_back({nullptr, int(_clipped.size() / 4), 1, {}, true, nullptr, r});
        _clipped.insert(_clipped.end(),
            {corner(r.x, r.y), corner(r.right(), r.y), corner(r.right(), r.bottom()), corner(r.x, r.bottom())});
        _batches.push_back(std::move(batch));
    }

    void _set_up(const Batch& batch, const Texture& screen, const Shader*& current) const {
        const Shader& program = batch.effect ? effect_shader(batch.effect->effect->name)
                              : batch.full   ? full_shader()
                                             : plain_shader();
        if (current != &program) {
            gl.UseProgram(program.id);
            gl.Uniform2f(program.screen, 2 / float(_width), 2 / float(_height));
            current = &program;
        }
        float wide = 1, high = 1;
        Vec2 steps{1, 1};   // vertices count 65535 steps to the end of a texture
        if (batch.run->page < 0) {
            gl.BindTexture(GL_TEXTURE_2D, _copy_screen(screen));
        } else if (batch.run->texture) {
            gl.BindTexture(GL_TEXTURE_2D, batch.run->texture->id(batch.run->halvings > 0));
            wide = float(batch.run->texture->width), high = float(batch.run->texture->height);
        } else {
            gl.BindTexture(GL_TEXTURE_2D, atlas.texture(batch.run->page));
            steps = {65535.f / (Atlas::STEPS * Atlas::WIDTH), 65535.f / (Atlas::STEPS * Atlas::HEIGHT)};
        }
        const bool nearest = batch.run->filter == Filter::nearest && !batch.run->any_filter;
        gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, nearest ? GL_NEAREST : GL_LINEAR);
        gl.Uniform2f(program.steps, steps.x, steps.y);
        if (!batch.full) return;
        const Rect& p = batch.part;
        const bool is_part = batch.run->texture && !(p == WHOLE);
        // Beyond the middle of its last pixel, a part's neighbours would shine in
        const float rim = is_part ? 0.5f * float(1 << batch.run->halvings) : 0;
        const float dx = rim / wide, dy = rim / high;
        gl.Uniform4f(program.part, p.x + dx, p.y + dy, p.right() - dx, p.bottom() - dy);
        if (!batch.effect) return;   // where an effect is missing, its shader has none of the following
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
    if (!copy || copy->width != screen.width || copy->height != screen.height)
        copy = std::make_unique<Texture>(screen.width, screen.height);
    gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
    gl.FramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, copy->id(), 0);
    gl.Disable(GL_SCISSOR_TEST);
    gl.BlitFramebuffer(
        0, 0, screen.width, screen.height, 0, 0, screen.width, screen.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    gl.Enable(GL_SCISSOR_TEST);
    gl.BindFramebuffer(GL_FRAMEBUFFER, GLuint(now));
    return copy->id();
}
}

// What is neither turned nor scaled stands on whole pixels.
Matrix pixel_place(const Layer& layer, const Strokes& drawn) {
    Matrix m = layer.place * Matrix::scaled(1 / drawn.density);
    if (std::fabs(m.xx - 1) < 0.001f && std::fabs(m.yy - 1) < 0.001f && m.xy == 0 && m.yx == 0) {
        m.xx = m.yy = 1;
        m.at = {std::round(m.at.x), std::round(m.at.y)};
    }
    return m;
}
void paint_layers(const Composition& what, const Cuts& cuts, const Rect& visible, const Texture& screen) {
    FramePainter(what, cuts, visible, screen.width, screen.height).draw(screen);
}
