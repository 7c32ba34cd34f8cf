#include "game/field_effects.h"
#include <algorithm>
#include <utility>

namespace FieldEffects {
namespace {

constexpr int W = Protocol::FIELD_WIDTH, H = Protocol::FIELD_HEIGHT;
constexpr int GARBAGE_TAG = 64;   // added to a cell's value, so that its garbage mark moves with it

bool is_color(int v) { return v >= 1 && v <= 5; }
bool is_full(const uint8_t* row) {
    return std::none_of(row, row + W, [](uint8_t v) { return v == 0 || v == Protocol::CONCRETE; });
}

bool moves_cells(int special) {
    return (special >= Special::CLEAR_LINE && special <= Special::RANDOM_CLEAR)
        || (special >= Special::GRAVITY && special <= Special::LEFT_GRAVITY);
}
void tag_garbage(Field& field, const Field& garbage) {
    for (size_t i = 0; i < field.size(); ++i)
        if (garbage[i] && is_color(field[i]))
            field[i] = uint8_t(field[i] + GARBAGE_TAG + 8 * (std::min<int>(garbage[i], 16) - 1));
}
void untag_garbage(Field& field, Field& garbage) {
    for (size_t i = 0; i < field.size(); ++i) {
        const int tagged = field[i] - GARBAGE_TAG;
        garbage[i] = tagged > 0 ? uint8_t(1 + tagged / 8) : 0;
        if (tagged > 0) field[i] = uint8_t(tagged % 8);
    }
}

void push_up(Field& field, Field& garbage) {
    for (Field* layer : {&field, &garbage}) {
        std::copy(layer->begin() + W, layer->end(), layer->begin());
        std::fill(layer->end() - W, layer->end(), 0);
    }
}

void random_clear(Field& field, const Draw& draw, int cells) {
    while (cells-- > 0) {
        const int col = draw(1, W), row = draw(1, H);
        at(field, col, row) = 0;
    }
}
void clear_specials(Field& field, const Draw& draw) {
    for (uint8_t& v : field)
        if (v >= Special::ADD_LINE && v <= Special::MUTATION) v = uint8_t(draw(1, 5));
}
void gravity(Field& field, Field& garbage) {
    for (int col = 1; col <= W; ++col) {
        int to = H;
        for (int row = H; row >= 1; --row)
            if (const uint8_t v = std::exchange(at(field, col, row), 0)) at(field, col, to--) = v;
    }
    for (const int row : full_rows(field)) remove_row(field, garbage, row);
}
void quake(Field& field, const Draw& draw) {
    for (int row = 1; row <= H; ++row) {
        const int drawn = draw(1, 22), shifts = (drawn <= 1) + (drawn <= 4) + (drawn <= 11);
        if (!shifts) continue;
        uint8_t* cells = &at(field, 1, row);
        if (draw(1, 2) == 1) {
            std::copy(cells + shifts, cells + W, cells);
            std::fill_n(cells + W - shifts, shifts, 0);
        } else {
            std::copy_backward(cells, cells + W - shifts, cells + W);
            std::fill_n(cells, shifts, 0);
        }
    }
}
// A bomb throws the cells around it; one that lands on a cell not scanned yet explodes in turn.
void bomb(Field& field, const Draw& draw) {
    for (int col = 1; col <= W; ++col)
        for (int row = 1; row <= H; ++row) {
            if (at(field, col, row) != Special::BOMB) continue;
            at(field, col, row) = uint8_t(draw(1, 5));
            for (int c = std::max(1, col - 1); c <= std::min(W, col + 1); ++c)
                for (int r = std::max(1, row - 1); r <= std::min(H, row + 1); ++r) {
                    const int to_col = draw(1, W), to_row = draw(1, H);
                    at(field, to_col, to_row <= 6 ? to_row + 6 : to_row) = at(field, c, r);
                    at(field, c, r) = 0;
                }
        }
}
void zebra(Field& field, const Draw& draw) {
    for (int col = draw(0, 1) ? 1 : 2; col <= W; col += 2)
        for (int row = 1; row <= H; ++row) at(field, col, row) = 0;
}
void left_gravity(Field& field) {
    for (int row = 1; row <= H; ++row) {
        uint8_t* cells = &at(field, 1, row);
        std::fill(std::remove(cells, cells + W, 0), cells + W, 0);
    }
}
void concrete(Field& field, const Draw& draw) {
    std::vector<uint8_t*> rows;
    for (int row = 1; row <= H; ++row) {
        uint8_t* cells = &at(field, 1, row);
        if (std::any_of(cells, cells + W, [](uint8_t v) { return v != 0; })) rows.push_back(cells);
    }
    if (rows.empty()) return;
    uint8_t* cells = rows[size_t(draw(0, int(rows.size()) - 1))];
    std::replace_if(cells, cells + W, [](uint8_t v) { return v != 0; }, uint8_t(Protocol::CONCRETE));
}

}

int stack_height(const Field& field) {
    const auto top = std::find_if(field.begin(), field.end(), [](uint8_t v) { return v != 0; });
    return H - int(top - field.begin()) / W;
}
std::vector<int> full_rows(const Field& field) {
    std::vector<int> out;
    for (int row = 1; row <= H; ++row)
        if (is_full(&field[size_t(Protocol::idx(1, row))])) out.push_back(row);
    return out;
}

void remove_row(Field& field, Field& garbage, int row) {
    for (Field* layer : {&field, &garbage}) {
        std::copy_backward(layer->begin(), layer->begin() + (row - 1) * W, layer->begin() + row * W);
        std::fill_n(layer->begin(), W, 0);
    }
}

void trim(Field& field, Field& garbage, int rows) {
    while (stack_height(field) > rows) remove_row(field, garbage, H);
}

void push_garbage_row(Field& field, Field& garbage, int hole, int mark, const Draw& draw) {
    push_up(field, garbage);
    for (int col = 1; col <= W; ++col) {
        if (col == hole) continue;
        at(field, col, H) = uint8_t(draw(1, 5));
        at(garbage, col, H) = uint8_t(mark);
    }
}
void push_random_row(Field& field, Field& garbage, int mark, const Draw& draw) {
    push_up(field, garbage);
    for (int blocks = 0; blocks < 1 || blocks > W - 1;) {
        blocks = 0;
        for (int col = 1; col <= W; ++col) {
            const int v = draw(0, 5);
            at(field, col, H) = uint8_t(v);
            at(garbage, col, H) = uint8_t(v ? mark : 0);
            blocks += v > 0;
        }
    }
}

void apply(int special, Field& field, Field& garbage, const Draw& draw, int random_cells) {
    if (moves_cells(special)) tag_garbage(field, garbage);
    switch (special) {
        case Special::CLEAR_LINE: remove_row(field, garbage, H); break;
        case Special::NUKE: field = {}; break;
        case Special::RANDOM_CLEAR: random_clear(field, draw, random_cells); break;
        case Special::CLEAR_SPECIALS: clear_specials(field, draw); break;
        case Special::GRAVITY: gravity(field, garbage); break;
        case Special::QUAKE: quake(field, draw); break;
        case Special::BOMB: bomb(field, draw); break;
        case Special::ZEBRA: zebra(field, draw); break;
        case Special::LEFT_GRAVITY: left_gravity(field); break;
        case Special::CONCRETE: concrete(field, draw); break;
    }
    if (moves_cells(special)) untag_garbage(field, garbage);
}

}
