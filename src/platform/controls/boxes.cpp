// Controls that lay out their children: rows, columns, flows, grids, panels, and two sides with a bar between them.
#include "platform/controls/control_data.h"
#include "platform/controls/controls.h"
#include "platform/system/system.h"

namespace {
struct Piece {   // a child along a row or column
    Control* control;
    float least, weight, length = 0;
};
using Pieces = std::vector<Piece>;

template <class Least> Pieces pieces_of(const Control& parent, Least least) {
    Pieces pieces;
    const auto& children = ControlData::of(parent).children;
    pieces.reserve(children.size());
    for (auto& child : children) {
        const ControlData& d = ControlData::of(*child);
        if (d.visible && !d.free && !d.part_of_parent) pieces.push_back({child.get(), least(*child), d.weight});
    }
    return pieces;
}
Pieces widths_of(const Control& parent) {
    return pieces_of(parent, [](const Control& c) { return c.min_width(); });
}
float gaps(const Pieces& pieces, float gap) { return pieces.empty() ? 0 : gap * float(pieces.size() - 1); }

// Children with weights share the length that gaps and fixed children leave. A child whose share is below its minimum
// gets the minimum; the others share the rest anew.
void share(Pieces& pieces, float length, float gap) {
    float left = length - gaps(pieces, gap), weights = 0;
    for (Piece& piece : pieces) {
        piece.length = piece.weight > 0 ? -1 : piece.least;
        if (piece.weight > 0) weights += piece.weight;
        else left -= piece.least;
    }
    for (bool again = true; again;) {
        again = false;
        for (Piece& piece : pieces) {
            if (piece.length >= 0 || left * piece.weight / weights >= piece.least) continue;
            piece.length = std::max(0.f, piece.least);   // a negative margin may leave less than nothing
            left -= piece.least;
            weights -= piece.weight;
            again = true;
        }
    }
    for (Piece& piece : pieces)
        if (piece.length < 0) piece.length = left * piece.weight / weights;
}
Pieces shared_widths(const Control& parent, float width, float gap) {
    Pieces pieces = widths_of(parent);
    share(pieces, width, gap);
    return pieces;
}
float widest(const Pieces& pieces) {
    float least = 0;
    for (const Piece& piece : pieces) least = std::max(least, piece.least);
    return least;
}
float height_of(const Pieces& line) {
    float highest = 0;
    for (const Piece& piece : line) highest = std::max(highest, piece.control->min_height(piece.length));
    return highest;
}
float sum(const Pieces& pieces, float gap) {
    float all = gaps(pieces, gap);
    for (const Piece& piece : pieces) all += piece.least;
    return all;
}
void keep_quiet(Control& box) { ControlData::of(box).draws = false; }
}

// ---- Row, Column ----

Strip::Strip(Way way, float gap) : _way(way), _gap(gap) { keep_quiet(*this); }
Strip::Way Strip::way() const { return _way; }
void Strip::set_way(Way way) {
    if (std::exchange(_way, way) != way) queue_layout();
}
float Strip::measure_width() const { return _way == across ? sum(widths_of(*this), _gap) : widest(widths_of(*this)); }
float Strip::measure_height(float width) const {
    if (_way == across) return height_of(shared_widths(*this, width, _gap));
    return sum(pieces_of(*this, [&](const Control& c) { return c.min_height(width); }), _gap);
}
void Strip::arrange() {
    const Vec2 s = size();
    Pieces pieces =
        _way == across ? widths_of(*this) : pieces_of(*this, [&](const Control& c) { return c.min_height(s.x); });
    share(pieces, _way == across ? s.x : s.y, _gap);
    float at = 0;
    for (const Piece& piece : pieces) {
        piece.control->set_rect(_way == across ? Rect{at, 0, piece.length, s.y} : Rect{0, at, s.x, piece.length});
        at += piece.length + _gap;
    }
}

// ---- Flow ----

Flow::Flow(Vec2 gaps, Align lines) : _gaps(gaps), _lines(lines) { keep_quiet(*this); }

namespace {
std::vector<Pieces> broken(const Control& flow, float width, float gap) {
    std::vector<Pieces> lines;
    float x = 0;
    for (const Piece& piece : widths_of(flow)) {
        if (lines.empty() || x + piece.least > width + 0.01f) {
            lines.emplace_back();
            x = 0;
        }
        lines.back().push_back(piece);
        x += piece.least + gap;
    }
    for (Pieces& line : lines) share(line, width, gap);
    return lines;
}
}
float Flow::measure_width() const { return widest(widths_of(*this)); }
float Flow::measure_height(float width) const {
    const auto lines = broken(*this, width, _gaps.x);
    float all = lines.empty() ? 0 : _gaps.y * float(lines.size() - 1);
    for (const Pieces& line : lines) all += height_of(line);
    return all;
}
void Flow::arrange() {
    float y = 0;
    for (const Pieces& line : broken(*this, size().x, _gaps.x)) {
        float used = gaps(line, _gaps.x);
        for (const Piece& piece : line) used += piece.length;
        float x = _lines == Align::center ? (size().x - used) / 2 : _lines == Align::end ? size().x - used : 0;
        const float height = height_of(line);
        for (const Piece& piece : line) {
            piece.control->set_rect({x, y, piece.length, height});
            x += piece.length + _gaps.x;
        }
        y += height + _gaps.y;
    }
}

// ---- Grid ----

Grid::Grid(int columns, Vec2 gaps) : _columns(std::max(1, columns)), _gaps(gaps) { keep_quiet(*this); }

void Grid::set_columns(int columns) {
    if (std::exchange(_columns, std::max(1, columns)) != columns) queue_layout();
}
void Grid::grow_rows(bool on) {
    if (std::exchange(_rows_grow, on) != on) queue_layout();
}

struct Grid::Cells {   // a column is as wide as its widest cell, and expands when one of them does
    Pieces cells, columns;

    Cells(const Grid& grid) : cells(widths_of(grid)) {
        columns.resize(std::min(cells.size(), size_t(grid._columns)), {nullptr, 0, 0});
        for (size_t i = 0; i < cells.size(); ++i) {
            Piece& column = columns[i % columns.size()];
            column.least = std::max(column.least, cells[i].least);
            column.weight = std::max(column.weight, cells[i].weight);
        }
    }
    float row_height(size_t first) const {
        float highest = 0;
        for (size_t i = first; i < std::min(cells.size(), first + columns.size()); ++i)
            highest = std::max(highest, cells[i].control->min_height(columns[i - first].length));
        return highest;
    }
};
float Grid::measure_width() const { return sum(Cells(*this).columns, _gaps.x); }
float Grid::measure_height(float width) const {
    Cells grid(*this);
    share(grid.columns, width, _gaps.x);
    float all = 0;
    for (size_t i = 0; i < grid.cells.size(); i += grid.columns.size()) all += (i ? _gaps.y : 0) + grid.row_height(i);
    return all;
}
void Grid::arrange() {
    Cells grid(*this);
    if (grid.cells.empty()) return;
    share(grid.columns, size().x, _gaps.x);
    const float rows = float((grid.cells.size() - 1) / grid.columns.size() + 1);
    const float more = _rows_grow ? std::max(0.f, size().y - measure_height(size().x)) / rows : 0;
    float y = 0;
    for (size_t i = 0; i < grid.cells.size(); i += grid.columns.size()) {
        const float height = grid.row_height(i) + more;
        float x = 0;
        for (size_t c = 0; c < grid.columns.size() && i + c < grid.cells.size(); ++c) {
            grid.cells[i + c].control->set_rect({x, y, grid.columns[c].length, height});
            x += grid.columns[c].length + _gaps.x;
        }
        y += height + _gaps.y;
    }
}

// ---- Panel, Drawing ----

Panel::Panel(Box box) : _box(std::move(box)) {
    ControlData& d = ControlData::of(*this);
    d.own_pointer = Pointer::stop;
    d.clip_corners = _box.radius;
}
const Box& Panel::box() const { return _box; }
void Panel::set_box(Box box) {
    if (box == _box) return;
    const bool same_room = box.inner == _box.inner;
    _box = std::move(box);
    ControlData::of(*this).clip_corners = _box.radius;
    if (!same_room) queue_layout();
    redraw();
}
float Panel::measure_width() const { return Control::measure_width() + _box.inner.left + _box.inner.right; }
float Panel::measure_height(float width) const {
    const Sides& in = _box.inner;
    return Control::measure_height(std::max(0.f, width - in.left - in.right)) + in.top + in.bottom;
}
void Panel::arrange() { arrange_inside(*this, _box.inner); }
void Panel::draw(Canvas& c) { c.box({{}, size()}, _box); }

void arrange_inside(Control& parent, const Sides& inner) {
    const Vec2 s{std::max(0.f, parent.size().x - inner.left - inner.right),
        std::max(0.f, parent.size().y - inner.top - inner.bottom)};
    for (auto& child : ControlData::of(parent).children) {
        const ControlData& d = ControlData::of(*child);
        if (!d.visible || d.free) continue;
        const Rect part = d.part.value_or(Rect(0, 0, 1, 1));
        child->set_rect({inner.left + part.x * s.x, inner.top + part.y * s.y, part.w * s.x, part.h * s.y});
    }
}

Drawing::Drawing(std::function<void(Canvas&)> draw) : _draw(std::move(draw)) {}
void Drawing::draw(Canvas& c) { _draw(c); }

// ---- Split ----

namespace {
float bar_width() { return is_phone() ? 14 : 12; }
float grip_width() { return is_phone() ? 26 : 12; }
}
Split::Split(bool side_by_side) : _across(side_by_side), _grip(&ControlData::as_part(add<Control>())) {
    _grip->set_pointer(Pointer::stop);
    _grip->input.connect(this, &Split::_drag);
    _grip->entered.connect(this, &Control::redraw);
    _grip->left.connect(this, &Control::redraw);
}
struct Split::Halves {
    Control *first = nullptr, *second = nullptr;
    float natural = 0, low = 0, high = 0;   // of the first side's length
    float length(float offset) const { return std::max(low, std::min(high, natural + offset)); }
};
Split::Halves Split::_halves() const {
    Halves halves;
    Pieces pieces =
        pieces_of(*this, [this](const Control& c) { return _across ? c.min_width() : c.min_height(size().x); });
    if (pieces.empty()) return halves;
    halves.first = pieces[0].control;
    if (pieces.size() < 2) return halves;
    halves.second = pieces[1].control;
    const float room = (_across ? size().x : size().y) - bar_width();
    if (pieces[0].weight == 0 && pieces[1].weight == 0) pieces[0].weight = pieces[1].weight = 1;
    pieces.resize(2, pieces[0]);
    share(pieces, room, 0);
    halves.natural = pieces[0].length;
    halves.low = pieces[0].least;
    halves.high = room - pieces[1].least;
    return halves;
}
float Split::offset() const { return _offset; }
void Split::set_offset(float offset) {
    if (std::exchange(_offset, offset) != offset) queue_layout();
}
float Split::measure_width() const {
    const Pieces pieces = widths_of(*this);
    return _across ? sum(pieces, bar_width()) : widest(pieces);
}
float Split::measure_height(float width) const {
    if (!_across) return sum(pieces_of(*this, [&](const Control& c) { return c.min_height(width); }), bar_width());
    return height_of(shared_widths(*this, width, bar_width()));
}
void Split::arrange() {
    auto& children = ControlData::of(*this).children;
    const auto grip = std::find_if(children.begin(), children.end(), [this](auto& c) { return c.get() == _grip; });
    std::rotate(grip, grip + 1, children.end());   // the bar's grip is drawn over both sides
    const Halves halves = _halves();
    if (!halves.first) return _grip->set_rect({});
    const Vec2 s = size();
    if (!halves.second) return _grip->set_rect({}), halves.first->set_rect({{}, s});
    const float length = halves.length(_offset), rest = length + bar_width();
    halves.first->set_rect(_across ? Rect(0, 0, length, s.y) : Rect(0, 0, s.x, length));
    halves.second->set_rect(_across ? Rect(rest, 0, s.x - rest, s.y) : Rect(0, rest, s.x, s.y - rest));
    const float middle = length + bar_width() / 2, grip_from = middle - grip_width() / 2;
    _grip->set_rect(_across ? Rect(grip_from, 0, grip_width(), s.y) : Rect(0, grip_from, s.x, grip_width()));
    redraw();
}
void Split::draw(Canvas& c) {
    const Halves halves = _halves();
    if (!halves.second) return;
    const float middle = halves.length(_offset) + bar_width() / 2, grip = 40;
    const Vec2 s = size();
    const Rect bar =
        _across ? Rect(middle - 1.5f, (s.y - grip) / 2, 3, grip) : Rect((s.x - grip) / 2, middle - 1.5f, grip, 3);
    Box look = bar_of(*this, &Skin::scroll_bar).grip;
    if (!_dragged && !_grip->hovered()) look.fill.a *= 0.5f;
    c.box(bar, look);
}
void Split::_drag(Event& e) {
    const Halves halves = _halves();
    if (!halves.second) return;
    const Vec2 here = e.at + _grip->rect().at();
    const float at = _across ? here.x : here.y;
    if (e.kind == Event::press && e.button == 1) {
        _dragged = e.used = true;
        _from = at - halves.length(_offset);
        redraw();
    } else if (e.kind == Event::move && _dragged) {
        e.used = true;
        const float before = _offset;
        set_offset(halves.length(at - _from - halves.natural) - halves.natural);
        if (_offset != before) moved.emit(_offset);
    } else if ((e.kind == Event::release || e.kind == Event::cancel) && _dragged) {
        _dragged = false;
        redraw();
    }
}
