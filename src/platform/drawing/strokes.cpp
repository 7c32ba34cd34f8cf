#include "platform/drawing/clipping.h"
#include <algorithm>
#include <cstring>

PackedColor PackedColor::times(const Color& tint) const {
    const float alpha = std::clamp(tint.a, 0.f, 1.f);
    auto part = [alpha](int16_t v, float by) { return int16_t(std::min(float(v) * by * alpha, 32767.f)); };
    PackedColor out;
    out.r = part(r, tint.r), out.g = part(g, tint.g), out.b = part(b, tint.b);
    out.a = int16_t(float(a) * alpha);
    return out;
}

void Strokes::begin(Vec2 new_size, float new_density, const Ink& new_ink, Filter new_filter, Blend new_blend) {
    if (gl.painted_by_processor) {
        changed_since = atlas_generation == atlas.generation() ? version : 0;
        std::swap(vertices, _old_vertices);
        std::swap(_capacity, _old_capacity);
        std::swap(runs, _old_runs);
    }
    static int versions = 0;
    version = ++versions;
    atlas_generation = atlas.generation();
    size = new_size;
    density = new_density;
    ink = new_ink;
    filter = new_filter;
    blend = new_blend;
    glyph_sizes.begin();
    transform = {};
    at = Matrix::scaled(density);
    upright = exact = true;
    bright = false;
    runs.clear();
    _size = 0;
}
void Strokes::end() {
    _drop_unused_run();
    for (size_t i = 0; i < runs.size(); ++i) {
        StrokeRun& run = runs[i];
        run.count = (i + 1 < runs.size() ? runs[i + 1].first : _size) - run.first;
        float left = 1e9f, top = 1e9f, right = -1e9f, bottom = -1e9f;
        const auto least = [](float a, float b, float c, float d) { return std::min(std::min(a, b), std::min(c, d)); };
        const auto most = [](float a, float b, float c, float d) { return std::max(std::max(a, b), std::max(c, d)); };
        for (const Vertex *v = &vertices[size_t(run.first) * 4], *end = v + run.count * 4; v != end; v += 4) {
            if (run.upright) {
                left = std::min(left, v[0].x), right = std::max(right, v[2].x);
                top = std::min(top, v[0].y), bottom = std::max(bottom, v[2].y);
                continue;
            }
            left = std::min(left, least(v[0].x, v[1].x, v[2].x, v[3].x));
            top = std::min(top, least(v[0].y, v[1].y, v[2].y, v[3].y));
            right = std::max(right, most(v[0].x, v[1].x, v[2].x, v[3].x));
            bottom = std::max(bottom, most(v[0].y, v[1].y, v[2].y, v[3].y));
        }
        run.bounds = {left, top, right - left, bottom - top};
    }
    if (changed_since) _compare();
    _old_runs.clear();   // with their textures
}
// A falling piece changes a few of a well's quads: those before and after them are the same.
void Strokes::_compare() {
    changed = {};
    const auto is_like = [](const StrokeRun& a, const StrokeRun& b) {
        return a.texture == b.texture && a.page == b.page && a.part == b.part && a.halvings == b.halvings
            && a.filter == b.filter && a.any_filter == b.any_filter;
    };
    if (!std::equal(runs.begin(), runs.end(), _old_runs.begin(), _old_runs.end(), is_like)) {
        changed_since = 0;
        return;
    }
    const auto add = [this](const Vertex* from, const Vertex* to) {
        for (; from != to; ++from) changed = around(changed, Rect(from->x, from->y, 0, 0).grown(0.5f));
    };
    for (size_t i = 0; i < runs.size(); ++i) {
        const Vertex *now = &vertices[size_t(runs[i].first) * 4], *now_end = now + runs[i].count * 4;
        const Vertex *old = &_old_vertices[size_t(_old_runs[i].first) * 4], *old_end = old + _old_runs[i].count * 4;
        const auto same = [](const Vertex* a, const Vertex* b) { return std::memcmp(a, b, 4 * sizeof(Vertex)) == 0; };
        while (now != now_end && old != old_end && same(now, old)) now += 4, old += 4;
        while (now != now_end && old != old_end && same(now_end - 4, old_end - 4)) now_end -= 4, old_end -= 4;
        add(now, now_end);
        add(old, old_end);
    }
}
void Strokes::_grow(int quads) {
    const int capacity = std::max({16, _capacity * 2, _size + quads});
    std::unique_ptr<Vertex[]> larger(new Vertex[size_t(capacity) * 4]);
    std::copy_n(vertices.get(), size_t(_size) * 4, larger.get());
    vertices = std::move(larger);
    _capacity = capacity;
}
void Strokes::_drop_unused_run() {
    if (!runs.empty() && runs.back().first == _size) runs.pop_back();   // nothing was drawn with it
}
void Strokes::_start_run(StrokeRun run) {
    _drop_unused_run();
    run.first = _size;
    runs.push_back(std::move(run));
}
void Strokes::use_page(int page) {
    if (!runs.empty() && !runs.back().texture && runs.back().page == page
        && (runs.back().any_filter || runs.back().filter == filter)) {
        runs.back().filter = filter;
        runs.back().any_filter = false;
    } else {
        StrokeRun run;
        run.page = page;
        run.filter = filter;
        run.any_filter = false;
        _start_run(std::move(run));
    }
}
void Strokes::use_texture(const std::shared_ptr<Texture>& texture, Rect part, int halvings) {
    const StrokeRun* last = runs.empty() ? nullptr : &runs.back();
    if (last && last->texture == texture && last->filter == filter && last->part == part && last->halvings == halvings)
        return;
    StrokeRun run;
    run.texture = texture;
    run.filter = filter;
    run.any_filter = false;
    run.part = part;
    run.halvings = halvings;
    _start_run(std::move(run));
}

Recording::Recording() = default;
Recording::Recording(Recording&&) noexcept = default;
Recording& Recording::operator=(Recording&&) noexcept = default;
Recording::~Recording() = default;
bool Recording::empty() const { return !_data || !_data->quads(); }
bool Recording::sharp() const { return !_data || _data->glyph_sizes.all_sharp(); }
float Recording::density() const { return _data ? _data->density : 0; }
void Recording::record(
    Vec2 size, float density, const Ink& ink, const std::function<void(Canvas&)>& draw, Filter filter, Blend blend) {
    if (!_data) _data = std::make_unique<Strokes>();
    _data->begin(size, density, ink, filter, blend);
    Canvas canvas(*_data);
    draw(canvas);
    _data->end();
}
