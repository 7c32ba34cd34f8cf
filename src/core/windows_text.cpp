#include "core/windows_text.h"
#include "base/text.h"

std::string to_utf16(std::string_view utf8) {
    std::string bytes;
    const auto add = [&](uint32_t unit) {
        bytes += char(unit & 0xff);
        bytes += char(unit >> 8);
    };
    const std::string text = to_utf8(utf8);        // valid from here on
    for (size_t at = 0; at < text.size();) {
        const uint8_t first = uint8_t(text[at]);
        const int more = first < 0x80 ? 0 : first < 0xe0 ? 1 : first < 0xf0 ? 2 : 3;
        uint32_t code = more == 0 ? first : first & (0x3f >> more);
        for (int i = 1; i <= more; ++i) code = code << 6 | (uint8_t(text[at + size_t(i)]) & 0x3f);
        at += size_t(more) + 1;
        if (code < 0x10000) add(code);
        else {
            add(0xd800 + ((code - 0x10000) >> 10));
            add(0xdc00 + ((code - 0x10000) & 0x3ff));
        }
    }
    return bytes;
}
