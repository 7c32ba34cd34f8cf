// Helpers for reading pieces of a line; for the files of this folder.
#pragma once
#include <cstdint>
#include <optional>
#include <string_view>

namespace Protocol {

constexpr std::string_view trimmed(std::string_view text) {   // of control codes too, unlike trim()
    while (!text.empty() && uint8_t(text.front()) <= 32) text.remove_prefix(1);
    while (!text.empty() && uint8_t(text.back()) <= 32) text.remove_suffix(1);
    return text;
}

constexpr int hex_value(char c) {
    return c >= '0' && c <= '9' ? c - '0'
         : c >= 'a' && c <= 'f' ? c - 'a' + 10
         : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                : -1;
}
// A hexadecimal number of so many digits; nothing when the text is too short or holds another sign
constexpr std::optional<int> read_hex(std::string_view text, size_t at, size_t digits) {
    if (at + digits > text.size()) return {};
    int number = 0;
    for (const char c : text.substr(at, digits)) {
        if (hex_value(c) < 0) return {};
        number = number * 16 + hex_value(c);
    }
    return number;
}

}
