// Measuring, placing and drawing of one paragraph.
#include "platform/controls/rich_block.h"
#include "platform/controls/control_data.h"

namespace { constexpr float BOLD = 0.9f, COLUMN_GAP = 14; }

// ---- Measuring: once for a font and size ----

void RichBlock::_measure(const Control& of, const Ink& base) {
    if (std::exchange(_measured, true)) return;
    _inks.clear();
    for (const Style& style : _styles) {
        Ink ink = base;
        if (style.size > 0) ink.size = whole_ink(of, {.size = style.size}).size;
        if (!style.font.empty()) ink.font = load_font({style.font});
        if (style.bold) ink.font = ink.font.bolder(BOLD);
        if (style.italic) ink.font = ink.font.slanted();
        if (style.color) ink.color = style.color;
        if (style.outline >= 0) ink.outline = style.outline;
        if (style.outline_color) ink.outline_color = *style.outline_color;
        _inks.push_back(std::move(ink));
    }
    for (TextPiece& piece : _pieces) _measure_piece(piece);
    for (TextTable& table : _tables)
        for (auto& cell : table.cells)
            for (TextPiece& piece : cell) _measure_piece(piece);
}
void RichBlock::_measure_piece(TextPiece& piece) {
    if (piece.picture) {
        const Vec2 own = piece.picture.size();
        Vec2& size = piece.picture_size;
        if (size.x <= 0 && size.y <= 0) size = own;
        else if (size.x <= 0) size.x = own.x * size.y / own.y;
        else if (size.y <= 0) size.y = own.y * size.x / own.x;
        piece.width = size.x;
        return;
    }
    const Ink& ink = _inks[size_t(piece.style)];
    piece.width = ink.font.width(std::string_view(_text).substr(piece.from, piece.to - piece.from), ink.size);
    piece.blank = piece.end > piece.to ? ink.font.width(" ", ink.size) * float(piece.end - piece.to) : 0;
}
float RichBlock::_natural(const std::vector<TextPiece>& pieces) const {
    float widest = 0, x = 0;
    for (const TextPiece& piece : pieces) {
        if (piece.starts_line) x = 0;
        widest = std::max(widest, x + piece.width);
        x += piece.width + piece.blank;
    }
    return widest;
}
float RichBlock::natural_width(const Control& of, const Ink& ink) {
    _measure(of, ink);
    float widest = _natural(_pieces);
    for (const TextTable& table : _tables) {
        std::vector<float> columns(size_t(table.columns), 0.f);
        for (size_t i = 0; i < table.cells.size(); ++i) {
            float& column = columns[i % columns.size()];
            column = std::max(column, _natural(table.cells[i]));
        }
        float all = COLUMN_GAP * float(table.columns - 1);
        for (const float column : columns) all += column;
        widest = std::max(widest, all);
    }
    return std::ceil(widest);
}

// ---- Placing: for a width ----

float RichBlock::height(const Control& of, const Ink& ink, float width, Overflow overflow, float line_gap) {
    _measure(of, ink);
    const float pixel = 1.01f / scene_data().grid;   // what rounding after measuring may take away
    if (_width >= 0 && std::abs(width - _width) <= pixel && overflow == _overflow && line_gap == _gap) return _height;
    _width = width;
    _overflow = overflow;
    _gap = line_gap;
    _runs.clear();
    _runs.reserve(_pieces.size());
    _height = _lay(_pieces, {0, 0, width + 0.5f, 0}, overflow);
    return _height;
}
float RichBlock::_lay(const std::vector<TextPiece>& pieces, Rect room, Overflow overflow) {
    float x = 0, y = room.y;
    size_t first = _runs.size();   // of this line
    const auto end_line = [&] {
        if (first < _runs.size()) y = _end_line(first, room, y);
        first = _runs.size();
        x = 0;
    };
    for (size_t i = 0; i < pieces.size(); ++i) {
        const TextPiece& piece = pieces[i];
        if (piece.table >= 0) {
            end_line();
            y += _lay_table(piece, {room.x, y, room.w, 0}) + _gap;
            first = _runs.size();
            continue;
        }
        if (piece.starts_line
            || (first < _runs.size() && style(_runs[first]).align != _styles[size_t(piece.style)].align))
            end_line();
        if (overflow == Overflow::wrap && x > 0 && piece.breaks_before) {
            float whole = piece.width;   // with the pieces that may not be separated from it
            for (size_t next = i + 1; next < pieces.size(); ++next) {
                if (pieces[next].breaks_before || pieces[next].starts_line || pieces[next].table >= 0) break;
                whole += pieces[next - 1].blank + pieces[next].width;
            }
            if (x + whole > room.w && x + piece.width > 0) end_line();
        }
        Run run{piece.from, piece.to, piece.end, piece.style, room.x + x, 0, piece.width, piece.blank, 0, 0,
            piece.picture ? &piece : nullptr};
        // A word longer than a line breaks inside
        if (overflow == Overflow::wrap && x + piece.width > room.w && !piece.picture) {
            const Ink& ink = _inks[size_t(piece.style)];
            const auto letters =
                ink.font.letters(std::string_view(_text).substr(piece.from, piece.to - piece.from), ink.size);
            float from_x = 0;
            for (const auto& letter : letters) {
                if (x + letter.x + letter.width - from_x <= room.w || (x == 0 && letter.x == from_x)) continue;
                if (letter.x > from_x) {
                    run.to = run.end = piece.from + letter.start;
                    run.width = letter.x - from_x;
                    run.blank = 0;
                    _runs.push_back(run);
                }
                end_line();
                run.from = piece.from + letter.start;
                run.x = room.x;
                from_x = letter.x;
            }
            run.to = piece.to;
            run.end = piece.end;
            run.width = piece.width - from_x;
            run.blank = piece.blank;
        }
        _runs.push_back(run);
        x += run.width + run.blank;
        if (overflow == Overflow::cut && x - run.blank > room.w) {
            _cut_off(room.x + room.w);
            while (i + 1 < pieces.size() && !pieces[i + 1].starts_line) ++i;
        }
    }
    end_line();
    return std::max(0.f, y - room.y - _gap);
}
void RichBlock::_cut_off(float room) {
    while (!_runs.empty()) {
        Run& last = _runs.back();
        const Ink& ink = this->ink(last);
        const float dots = ink.font.width("…", ink.size);
        const auto letters = ink.font.letters(std::string_view(_text).substr(last.from, last.to - last.from), ink.size);
        size_t fits = 0;
        while (fits < letters.size() && last.x + letters[fits].x + letters[fits].width + dots <= room) ++fits;
        const bool first = _runs.size() == 1 || _runs[_runs.size() - 2].baseline != 0;   // the first of its line
        if (fits == 0 && !first) {
            _runs.pop_back();
            continue;
        }
        last.to = last.end = last.from + (fits < letters.size() ? letters[fits].start : last.to - last.from);
        last.width = (fits < letters.size() ? letters[fits].x : last.width) + dots;
        last.blank = 0;
        last.dots = true;
        return;
    }
}
float RichBlock::_end_line(size_t first, Rect room, float y) {
    float above = 0, below = 0;   // height above and below the baseline
    for (size_t i = first; i < _runs.size(); ++i) {
        const Ink& ink = this->ink(_runs[i]);
        const float ascent = ink.font.ascent(ink.size), descent = ink.font.height(ink.size) - ascent;
        above = std::max(above, ascent);
        below = std::max(below, descent);
        if (!_runs[i].picture) continue;
        // Pictures stand in the middle of the text
        const float middle = (ascent - descent) / 2, half = _runs[i].picture->picture_size.y / 2;
        above = std::max(above, half + middle);
        below = std::max(below, half - middle);
    }
    Run& last = _runs.back();
    last.blank = 0;
    const float spare = room.w - (last.x + last.width - _runs[first].x);
    const Align align = style(_runs[first]).align;
    const float shift = align == Align::center ? std::max(0.f, spare / 2)
                      : align == Align::end    ? std::max(0.f, spare)
                                               : 0;
    for (size_t i = first; i < _runs.size(); ++i) {
        Run& run = _runs[i];
        run.x += shift;
        run.top = y;
        run.height = above + below;
        run.baseline = y + above;
    }
    return y + above + below + _gap;
}
float RichBlock::_lay_table(const TextPiece& piece, Rect room) {
    const TextTable& table = _tables[size_t(piece.table)];
    const size_t count = size_t(table.columns);
    std::vector<float> columns(count, 0.f);
    for (size_t i = 0; i < table.cells.size(); ++i)
        columns[i % count] = std::max(columns[i % count], std::ceil(_natural(table.cells[i])) + 1);
    float all = 0, space = room.w - COLUMN_GAP * float(count - 1);
    for (const float column : columns) all += column;
    if (all > space) {   // the widest columns shrink, down to one common width
        std::vector<float> sorted = columns;
        std::sort(sorted.begin(), sorted.end());
        float left = std::max(space, float(count)), most = 0;
        for (size_t i = 0; i < count; ++i) {
            most = left / float(count - i);
            if (sorted[i] > most) break;
            left -= sorted[i];
        }
        for (float& column : columns) column = std::min(column, most);
        all = space;
    }
    const float spare = std::max(0.f, space - all);
    const Align align = _styles[size_t(piece.style)].align;
    const float start = room.x + (align == Align::center ? spare / 2 : align == Align::end ? spare : 0);
    float y = room.y;
    for (size_t row = 0; row < table.cells.size(); row += count) {
        float highest = 0, x = start;
        for (size_t i = 0; i < count && row + i < table.cells.size(); ++i) {
            highest = std::max(highest, _lay(table.cells[row + i], {x, y, columns[i], 0}, Overflow::wrap));
            x += columns[i] + COLUMN_GAP;
        }
        y += highest + _gap;
    }
    return std::max(0.f, y - room.y - _gap);
}

// ---- Finding ----

const Run* RichBlock::run_at(Vec2 at) const {
    for (const Run& run : _runs)
        if (Rect(run.x, run.top, run.width + run.blank, run.height).has(at)) return &run;
    return nullptr;
}
size_t RichBlock::place_at(Vec2 at) const {
    const Run* nearest = nullptr;
    float least = 0;
    for (const Run& run : _runs) {
        const float down = std::max({0.f, run.top - at.y, at.y - run.top - run.height});
        const float across = std::max({0.f, run.x - at.x, at.x - run.x - run.width});
        const float distance = 1000 * down + across;
        if (nearest && distance >= least) continue;
        nearest = &run;
        least = distance;
    }
    if (!nearest) return 0;
    const Ink& ink = this->ink(*nearest);
    for (const auto& letter :
        ink.font.letters(std::string_view(_text).substr(nearest->from, nearest->to - nearest->from), ink.size))
        if (at.x < nearest->x + letter.x + letter.width / 2) return nearest->from + letter.start;
    return at.x > nearest->x + nearest->width ? nearest->end : nearest->to;
}

// ---- Drawing ----

int RichBlock::letter_count() const {
    size_t count = 0;
    for (const Run& run : _runs)
        count += run.picture ? 1 : letters_in(std::string_view(_text).substr(run.from, run.end - run.from));
    return int(count);
}
void RichBlock::draw(Canvas& c, const Shown& shown) const {
    int left = shown.letters;
    std::vector<int> effect_letters(_effects.size(), 0);
    for (size_t i = 0; i < _runs.size() && left != 0; ++i) {
        const Run& run = _runs[i];
        const Style& style = this->style(run);
        const Ink& ink = this->ink(run);
        std::string_view text = std::string_view(_text).substr(run.from, run.to - run.from);
        const float width = run.width + run.blank;
        if (style.ground.a > 0)
            c.fill({run.x, run.baseline - ink.font.ascent(ink.size), width, ink.font.height(ink.size)}, style.ground);
        if (shown.marked_from < run.end && shown.marked_to > run.from) {
            const auto x_of = [&](size_t at) {
                return at <= run.from ? 0
                     : at >= run.end  ? width
                                      : ink.font.width(text.substr(0, at - run.from), ink.size);
            };
            const float from = x_of(shown.marked_from);
            c.fill({run.x + from, run.top, x_of(shown.marked_to) - from, run.height}, shown.mark);
        }
        if (run.picture) {
            const Vec2 size = run.picture->picture_size;
            const float ascent = ink.font.ascent(ink.size),
                        middle = run.baseline - (2 * ascent - ink.font.height(ink.size)) / 2;
            c.picture(run.picture->picture, {{run.x, middle - size.y / 2}, size});
            if (left > 0) --left;
            continue;
        }
        const Vec2 at{run.x, to_pixel(run.baseline, c.density())};
        if (style.effect >= 0) _draw_letters(c, run, shown, effect_letters[size_t(style.effect)], left);
        else if (left >= 0 && letters_in(text) > size_t(left)) {
            const auto letters = ink.font.letters(text, ink.size);
            c.text(at, text.substr(0, letters[size_t(left)].start), ink);
        } else if (run.dots) c.text(at, std::string(text) + "…", ink);
        else if (!text.empty()) c.text(at, text, ink);
        if (left > 0)
            left = std::max(0, left - int(letters_in(std::string_view(_text).substr(run.from, run.end - run.from))));
        const float line = std::max(1.f, std::round(ink.size / 14));
        if (style.underline) c.fill({run.x, at.y + 2 * line, width, line}, *ink.color);
        if (style.strike) c.fill({run.x, at.y - std::round(0.3f * ink.size), width, line}, *ink.color);
    }
}
void RichBlock::_draw_letters(Canvas& c, const Run& run, const Shown& shown, int& count, int most) const {
    const Style& style = this->style(run);
    const Ink& ink = this->ink(run);
    const std::string_view text = std::string_view(_text).substr(run.from, run.to - run.from);
    const Transform before = c.set_transform({});
    for (const auto& piece : ink.font.letters(text, ink.size)) {
        if (most-- == 0) break;
        Letter letter{count++, shown.seconds, *ink.color, {.shift = {run.x + piece.x, run.baseline}}};
        for (int effect = style.effect; effect >= 0; effect = _effects[size_t(effect)].outer)
            apply_effect(_effects[size_t(effect)], letter);
        Ink own = ink;
        own.color = letter.color;
        c.set_transform(letter.transform);
        c.text({}, text.substr(piece.start, piece.length), own);
    }
    c.set_transform(before);
}
