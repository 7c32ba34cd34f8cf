#include "core/windows_text.h"
#include "base/utf8.h"
#include <string>

std::string to_utf16(std::string_view utf8) {
    std::string bytes;
    const auto add = [&](uint32_t unit) {
        bytes += char(unit & 0xff);
        bytes += char(unit >> 8);
    };
    for (size_t at = 0; at < utf8.size();) {
        const char32_t code = next_character(utf8, at);
        if (code < 0x10000) add(code);
        else {
            add(0xd800 + ((code - 0x10000) >> 10));
            add(0xdc00 + ((code - 0x10000) & 0x3ff));
        }
    }
    return bytes;
}
