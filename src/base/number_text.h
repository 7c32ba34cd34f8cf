// Large numbers as players read them.
#pragma once
#include <cstdint>
#include <string>

inline std::string with_commas(int64_t number) {   // "1,234,567"
    std::string text = std::to_string(number);
    for (int at = int(text.size()) - 3; at > (number < 0 ? 1 : 0); at -= 3) text.insert(size_t(at), ",");
    return text;
}
