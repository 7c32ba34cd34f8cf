#include "net/protocol_field.h"
#include "net/wire_text.h"
#include <algorithm>

namespace Protocol {
namespace {

struct Special {
    char letter;
    const char* name;
};
constexpr std::array<Special, LAST_SPECIAL - FIRST_SPECIAL + 1> SPECIALS = {{
    {'a', "Add Line"},
    {'c', "Clear Line"},
    {'n', "Nuke Field"},
    {'r', "Random Blocks Clear"},
    {'s', "Switch Fields"},
    {'b', "Clear Special Blocks"},
    {'g', "Block Gravity"},
    {'q', "Block Quake"},
    {'o', "Block Bomb"},
    {'z', "Zebra Field"},
    {'l', "Left Gravity"},
    {'p', "Piece Change"},
    {'d', "Blackout"},
    {'w', "Concrete"},
    {'h', "Shield"},
    {'m', "Mutation"},
    {'e', "Laser"},
    {'k', "Break"},
    {'u', "Multi Ball"},
    {'y', "Slow"},
    {'f', "Ammo"},
    {'v', "Extra Ball"},
    {'j', "Rubber"},
}};
constexpr bool is_special(int code) { return code >= FIRST_SPECIAL && code <= LAST_SPECIAL; }

constexpr std::array<uint8_t, 256> SPECIAL_OF_LETTER = [] {
    std::array<uint8_t, 256> codes{};
    for (size_t i = 0; i < SPECIALS.size(); ++i) codes[uint8_t(SPECIALS[i].letter)] = uint8_t(FIRST_SPECIAL + i);
    return codes;
}();

constexpr int TNET_VALUES = 18;   // values 0 to 17 have a marker in a partial update
constexpr int TNET_MARKER = 33, TNET_COORDINATE = 50;
constexpr int FIELD_WIRE_TYPES = 23;   // native values: 0 to 21 as they are, concrete is 22
constexpr int WIRE_CONCRETE = 22;
constexpr std::string_view DIGITS = "0123456789abcdefghijklmnopqrstuvwxyz";

constexpr int wire_value(int cell) { return cell < WIRE_CONCRETE ? cell : cell == CONCRETE ? WIRE_CONCRETE : 0; }
constexpr int digit_value(char c) { return c >= '0' && c <= '9' ? c - '0' : c >= 'a' && c <= 'z' ? c - 'a' + 10 : -1; }
constexpr bool in_field(int col, int row) { return col >= 1 && col <= FIELD_WIDTH && row >= 1 && row <= FIELD_HEIGHT; }

// The groups of an "fd" line, one for each value that occurs.
class Groups {
public:
    void add(int cell, int col, int row) {
        (_pairs[size_t(wire_value(cell))] += DIGITS[size_t(col)]) += DIGITS[size_t(row)];
    }
    std::string line(int usernum) const {
        std::string text;
        for (size_t value = 0; value < _pairs.size(); ++value)
            if (!_pairs[value].empty()) ((text += ' ') += DIGITS[value]) += _pairs[value];
        return text.empty() ? text : "fd " + std::to_string(usernum) + text;
    }

private:
    std::array<std::string, FIELD_WIRE_TYPES> _pairs;
};

}

int default_port(std::string_view mode) {
    return mode == MODE_TSPEC ? PORT_TSPEC : mode == MODE_ZELVARIN ? PORT_ZELVARIN : PORT_TETRINET;
}

int spec_to_num(std::string_view letter) { return letter.size() == 1 ? SPECIAL_OF_LETTER[uint8_t(letter[0])] : 0; }
std::string num_to_spec(int code) {
    return is_special(code) ? std::string(1, SPECIALS[size_t(code - FIRST_SPECIAL)].letter) : std::string();
}
const char* num_to_name(int code) { return is_special(code) ? SPECIALS[size_t(code - FIRST_SPECIAL)].name : ""; }

std::string encode_field_full_tnet(const Field& field) {
    std::string text;
    for (const int cell : field)
        text += is_special(cell)     ? SPECIALS[size_t(cell - FIRST_SPECIAL)].letter
              : cell < FIRST_SPECIAL ? char('0' + cell)
                                     : '0';
    return text;
}
std::string encode_field_partial_tnet(const Field& field, Field& last_sent) {
    std::array<std::string, TNET_VALUES> pairs;
    for (int col = 1; col <= FIELD_WIDTH; ++col)
        for (int row = 1; row <= FIELD_HEIGHT; ++row) {
            const size_t at = size_t(idx(col, row));
            if (field[at] == last_sent[at]) continue;
            last_sent[at] = field[at];
            // Rooms with this protocol have no higher values
            auto& group = pairs[field[at] < TNET_VALUES ? field[at] : 0];
            (group += char(col + TNET_COORDINATE)) += char(row + TNET_COORDINATE);
        }
    std::string text;
    for (size_t value = 0; value < pairs.size(); ++value)
        if (!pairs[value].empty()) (text += char(TNET_MARKER + int(value))) += pairs[value];
    return text;
}
std::string encode_field_full_zelvarin(int usernum, const Field& field) {
    Groups groups;
    for (int col = 1; col <= FIELD_WIDTH; ++col)
        for (int row = 1; row <= FIELD_HEIGHT; ++row) groups.add(field[size_t(idx(col, row))], col, row);
    return groups.line(usernum);
}
std::string encode_field_partial_zelvarin(int usernum, const Field& field, Field& last_sent) {
    if (field == last_sent) return {};
    Groups groups;
    for (int row = 1; row <= FIELD_HEIGHT; ++row)
        for (int col = 1; col <= FIELD_WIDTH; ++col) {
            const size_t at = size_t(idx(col, row));
            if (field[at] == last_sent[at]) continue;
            last_sent[at] = field[at];
            groups.add(field[at], col, row);
        }
    return groups.line(usernum);
}

void decode_field_tnet(Field& field, std::string_view data) {
    if (data.size() == field.size()) {   // a full field, whatever it holds
        for (size_t i = 0; i < field.size(); ++i) {
            if (data[i] >= '0' && data[i] <= '6') field[i] = uint8_t(data[i] - '0');
            // Other letters are no blocks
            else if (const uint8_t special = SPECIAL_OF_LETTER[uint8_t(data[i])]; special && special < WIRE_CONCRETE)
                field[i] = special;
        }
        return;
    }
    uint8_t value = 0;
    for (size_t i = 0; i < data.size(); ++i) {
        const int code = uint8_t(data[i]);
        if (code >= TNET_MARKER && code < TNET_MARKER + TNET_VALUES) {
            value = uint8_t(code - TNET_MARKER);
            continue;
        }
        if (++i == data.size()) return;
        const int col = code - TNET_COORDINATE, row = uint8_t(data[i]) - TNET_COORDINATE;
        if (in_field(col, row)) field[size_t(idx(col, row))] = value;
    }
}
void decode_field_zelvarin(Field& field, std::string_view args) {
    while (!args.empty()) {
        const size_t end = std::min(args.find(' '), args.size());
        const std::string_view group = args.substr(0, end);
        args.remove_prefix(std::min(end + 1, args.size()));
        if (group.size() < 3) continue;
        int value = digit_value(group[0]);
        if (value < 0 || value > WIRE_CONCRETE) continue;   // no block has this value
        if (value == WIRE_CONCRETE) value = CONCRETE;
        for (size_t i = 1; i + 1 < group.size(); i += 2) {
            const int col = digit_value(group[i]), row = digit_value(group[i + 1]);
            if (in_field(col, row)) field[size_t(idx(col, row))] = uint8_t(value);
        }
    }
}
void decode_field(Field& field, std::string_view mode, std::string_view raw) {
    mode == MODE_ZELVARIN ? decode_field_zelvarin(field, raw) : decode_field_tnet(field, raw);
}

std::string encode_garbage_mask(const Field& layer) {
    std::string hex;
    for (size_t byte = 0; byte < layer.size() / 8; ++byte) {
        unsigned bits = 0;
        for (size_t i = 0; i < 8; ++i) bits |= unsigned(layer[byte * 8 + i] != 0) << i;
        (hex += DIGITS[bits >> 4]) += DIGITS[bits & 15];
    }
    return hex;
}
std::string encode_garbage_styles(const Field& layer) {
    if (std::none_of(layer.begin(), layer.end(), [](int value) { return value > 1; })) return {};
    std::string runs;
    int style = -1, length = 0;
    const auto end_run = [&] {
        if (length > 0) ((runs += DIGITS[size_t(style)]) += DIGITS[size_t(length) >> 4]) += DIGITS[size_t(length) & 15];
        length = 0;
    };
    for (const int value : layer) {
        if (value == 0) continue;
        const int next = std::min(value - 1, 15);
        if (next != style || length == 255) end_run();
        style = next;
        ++length;
    }
    end_run();
    return runs;
}
Field decode_garbage_mask(std::string_view hex) {
    Field mask{};
    for (size_t i = 0; i < mask.size() && i / 8 * 2 + 1 < hex.size(); ++i)
        mask[i] = uint8_t(read_hex(hex, i / 8 * 2, 2).value_or(0) >> (i % 8) & 1);
    return mask;
}
void apply_garbage_styles(Field& mask, std::string_view runs) {
    int length = 0, value = 1;
    for (uint8_t& cell : mask) {
        if (cell == 0) continue;
        while (length == 0) {
            if (runs.size() < 3) return;
            value = 1 + read_hex(runs, 0, 1).value_or(0);
            length = read_hex(runs, 1, 2).value_or(0);
            runs.remove_prefix(3);
        }
        cell = uint8_t(value);
        --length;
    }
}

}
