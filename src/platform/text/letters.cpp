#include "platform/text/letters.h"
#include "platform/text/font.h"
#include <algorithm>
#include <utf8proc.h>

namespace {
struct Sign {
    char32_t code;
    int length;
};
Sign first_sign(std::string_view text) {
    utf8proc_int32_t code = 0;
    const auto length =
        utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data()), utf8proc_ssize_t(text.size()), &code);
    return length > 0 ? Sign{char32_t(code), int(length)} : Sign{0xfffd, 1};
}

struct Span {
    char32_t from, to;
};
template <size_t N> bool is_in(const Span (&spans)[N], char32_t c) {
    return std::any_of(
        std::begin(spans), std::end(spans), [c](const Span& span) { return c >= span.from && c <= span.to; });
}
// Signs that phones and desktops show in colour without being asked. Those that are also used as tinted ornaments
// (stars of the zodiac, dots, plus) are left out.
constexpr Span EMOJI[] = {{0x231a, 0x231b}, {0x23f0, 0x23f0}, {0x23f3, 0x23f3}, {0x2614, 0x2615}, {0x267f, 0x267f},
    {0x2693, 0x2693}, {0x26a1, 0x26a1}, {0x26bd, 0x26be}, {0x26c4, 0x26c5}, {0x26ce, 0x26ce}, {0x26d4, 0x26d4},
    {0x26ea, 0x26ea}, {0x26f2, 0x26f3}, {0x26f5, 0x26f5}, {0x26fa, 0x26fa}, {0x26fd, 0x26fd}, {0x2705, 0x2705},
    {0x270a, 0x270b}, {0x2728, 0x2728}, {0x274c, 0x274c}, {0x274e, 0x274e}, {0x2753, 0x2755}, {0x2757, 0x2757},
    {0x2b50, 0x2b50}, {0x2b55, 0x2b55}, {0x1f004, 0x1f004}, {0x1f0cf, 0x1f0cf}, {0x1f18e, 0x1f18e}, {0x1f191, 0x1f19a},
    {0x1f1e6, 0x1ffff}};
// Chinese, Japanese and Korean
constexpr Span CHINESE[] = {{0x2e80, 0x9fff}, {0xac00, 0xd7af}, {0xf900, 0xfaff}, {0xff00, 0xffdf}, {0x20000, 0x3ffff}};
constexpr Span INVISIBLE[] = {{0x200b, 0x200f}, {0x2060, 0x2060}, {0xfe00, 0xfe0f}, {0xfeff, 0xfeff}};
constexpr std::u32string_view CLOSING = U"、。，．：；？！）」』】〉》〕〗〙〛’”…—～·,.:;?!)]}%",
                              OPENING = U"（「『【〈《〔〖‘“([{";
}

bool is_invisible(char32_t c) { return is_in(INVISIBLE, c); }

std::vector<Cluster> clusters(std::string_view text) {
    std::vector<Cluster> out;
    utf8proc_int32_t state = 0;
    char32_t before = 0;
    for (size_t at = 0; at < text.size();) {
        const Sign sign = first_sign(text.substr(at));
        const bool both_latin = before && before < 0x300 && sign.code < 0x300;
        if (out.empty() || both_latin
            || utf8proc_grapheme_break_stateful(utf8proc_int32_t(before), utf8proc_int32_t(sign.code), &state)) {
            out.push_back({at, 0, sign.code, sign.code > 0x2000 && is_in(EMOJI, sign.code), false});
            state = 0;
        }
        Cluster& last = out.back();
        last.length += size_t(sign.length);
        last.emoji |= sign.code == 0xfe0f || sign.code == 0x20e3
                   || (last.length > size_t(sign.length) && is_in(EMOJI, sign.code));
        last.plain |= sign.code == 0xfe0e;
        before = sign.code;
        at += size_t(sign.length);
    }
    return out;
}
std::vector<size_t> line_breaks(std::string_view text) {
    std::vector<size_t> out;
    char32_t before = 0;
    const std::vector<Cluster> letters = clusters(text);
    for (const Cluster& letter : letters) {
        const char32_t c = letter.first;
        const Cluster* const next = &letter == &letters.back() ? nullptr : &letter + 1;
        // French puts a blank before these signs
        if (before == ' ' && std::u32string_view(U":;?!»").find(c) != std::u32string_view::npos
            && (!next || next->first == ' '))
            continue;
        const bool chinese = is_in(CHINESE, before) || is_in(CHINESE, c);
        const bool between = chinese && CLOSING.find(c) == CLOSING.npos && OPENING.find(before) == OPENING.npos;
        if (before && c != ' ' && (before == ' ' || between)) out.push_back(letter.start);
        before = c;
    }
    return out;
}
size_t letters_in(std::string_view text) { return clusters(text).size(); }
