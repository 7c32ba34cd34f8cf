#include "base/text.h"
#include "base/format.h"
#include "base/utf8.h"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <utf8proc.h>

char32_t next_character(std::string_view text, size_t& at) {
    utf8proc_int32_t code = 0;
    const auto length = utf8proc_iterate(
        reinterpret_cast<const utf8proc_uint8_t*>(text.data()) + at, utf8proc_ssize_t(text.size() - at), &code);
    if (length <= 0) return uint8_t(text[at++]);
    at += size_t(length);
    return char32_t(code);
}

namespace {

void add_character(std::string& text, int32_t code) {
    utf8proc_uint8_t bytes[4];
    text.append(reinterpret_cast<const char*>(bytes), size_t(utf8proc_encode_char(code, bytes)));
}

template <class F> std::string each_character(std::string_view text, F change) {
    std::string changed;
    changed.reserve(text.size());
    for (size_t at = 0; at < text.size();) add_character(changed, change(int32_t(next_character(text, at))));
    return changed;
}

bool is_blank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }
bool is_digit(char c) { return c >= '0' && c <= '9'; }

int32_t without_accent(int32_t code) {
    utf8proc_int32_t parts[8];
    return utf8proc_decompose_char(code, parts, 8, UTF8PROC_DECOMPOSE, nullptr) > 0 ? parts[0] : code;
}

// One placeholder of a format: %[+][0][width][.digits]letter
struct Place {
    bool plus = false, zeros = false;
    int width = 0, digits = -1;
    char letter = 0;
    size_t end = 0;
};

Place read_place(std::string_view format, size_t at) {   // at: behind the percent sign
    Place place;
    for (; at < format.size() && (format[at] == '+' || format[at] == '0'); ++at)
        (format[at] == '+' ? place.plus : place.zeros) = true;
    for (; at < format.size() && is_digit(format[at]) && place.width < 100; ++at)
        place.width = place.width * 10 + format[at] - '0';
    if (at < format.size() && format[at] == '.')
        for (++at, place.digits = 0; at < format.size() && is_digit(format[at]) && place.digits < 10; ++at)
            place.digits = place.digits * 10 + format[at] - '0';
    if (at < format.size()) place.letter = format[at];
    place.end = at + 1;
    return place;
}

std::string spell_number(const Place& place, double number) {
    const int digits = place.letter == 'd' ? 0 : place.digits < 0 ? 6 : std::min(place.digits, 12);
    const double power = std::pow(10, digits);
    // Halves are rounded away from zero, which printf doesn't do
    const double rounded = std::abs(number) < 1e15 ? std::round(number * power) / power : number;
    char text[400];
    std::snprintf(text, sizeof text, "%.*f", digits, std::abs(rounded));
    const std::string_view sign = rounded < 0 ? "-" : place.plus ? "+" : "";
    std::string body = text;
    while (place.zeros && int(body.size() + sign.size()) < place.width) body.insert(0, "0");
    return std::string(sign) + body;
}

std::optional<std::string> fill_place(const Place& place, const Value& value) {
    std::string text;
    if (place.letter == 's') text = value.text();
    else if (place.letter != 'd' && place.letter != 'f') return {};
    else if (value.is_null() || value.is_list() || value.is_map()) return {};
    else if (place.letter == 'd' && !value.is_text() && value == Value(value.integer64()) && !place.plus
             && !place.zeros)
        text = std::to_string(value.integer64());
    else if (std::isnan(value.real(NAN))) return {};
    else text = spell_number(place, value.real());
    const int missing = place.width - int(utf8_length(text));
    return std::string(size_t(std::max(missing, 0)), ' ') + text;
}

}

std::string plain_text(std::string_view raw) {
    std::string plain;
    std::copy_if(
        raw.begin(), raw.end(), std::back_inserter(plain), [](char c) { return uint8_t(c) >= 32 && c != 127; });
    return plain;
}

std::string to_utf8(std::string_view bytes) {
    std::string text;
    size_t from = 0;            // start of the bytes that aren't in `text` yet
    bool has_letters = false;   // whether this word has characters of several bytes
    for (size_t at = 0; at < bytes.size();) {
        utf8proc_int32_t code;
        const auto length = utf8proc_iterate(
            reinterpret_cast<const utf8proc_uint8_t*>(bytes.data()) + at, utf8proc_ssize_t(bytes.size() - at), &code);
        if (length > 0) {
            has_letters = length > 1 || (has_letters && code != ' ');
            at += size_t(length);
            continue;
        }
        text += bytes.substr(from, at - from);
        if (!has_letters) add_character(text, uint8_t(bytes[at++]));
        else   // servers count bytes, so they may cut a name within its last character
            do ++at;
            while (at < bytes.size() && (uint8_t(bytes[at]) & 0xc0) == 0x80);
        from = at;
    }
    return text.append(bytes.substr(from));
}

size_t utf8_length(std::string_view text) {
    return size_t(std::count_if(text.begin(), text.end(), [](char c) { return (uint8_t(c) & 0xc0) != 0x80; }));
}

std::string shortened(std::string_view text, size_t characters) {
    const std::string first = utf8_first(text, characters);
    return first.size() < text.size() ? first + "…" : first;
}
std::string utf8_first(std::string_view text, size_t characters) {
    size_t at = 0;
    for (; at < text.size(); ++at)
        if ((uint8_t(text[at]) & 0xc0) != 0x80 && characters-- == 0) break;
    return std::string(text.substr(0, at));
}

std::string upper(std::string_view text) {
    // ß stays, because few fonts have its capital letter
    return each_character(text, [](int32_t code) { return code == 0xdf ? code : utf8proc_toupper(code); });
}

std::string without_accents(std::string_view text) { return each_character(text, without_accent); }
std::string latin_form(std::string_view text) {
    static constexpr std::pair<char32_t, std::string_view> SPELT[] = {{U'ä', "ae"}, {U'ö', "oe"}, {U'ü', "ue"},
        {U'Ä', "Ae"}, {U'Ö', "Oe"}, {U'Ü', "Ue"}, {U'ß', "ss"}, {U'ẞ', "SS"}, {U'æ', "ae"}, {U'Æ', "Ae"}, {U'œ', "oe"},
        {U'Œ', "Oe"}, {U'ø', "o"}, {U'Ø', "O"}, {U'ł', "l"}, {U'Ł', "L"}, {U'‘', "'"}, {U'’', "'"}, {U'“', "\""},
        {U'”', "\""}, {U'„', "\""}, {U'–', "-"}, {U'—', "-"}, {U'…', "..."}, {U'ё', "yo"}, {U'Ё', "Yo"}};
    // For each letter from а to я
    static constexpr std::string_view RUSSIAN[] = {"a", "b", "v", "g", "d", "e", "zh", "z", "i", "y", "k", "l", "m",
        "n", "o", "p", "r", "s", "t", "u", "f", "kh", "ts", "ch", "sh", "shch", "", "y", "", "e", "yu", "ya"};
    std::string latin;
    for (size_t at = 0; at < text.size();) {
        const size_t from = at;
        const char32_t code = next_character(text, at);
        const auto spelt =
            std::find_if(std::begin(SPELT), std::end(SPELT), [code](const auto& one) { return one.first == code; });
        if (code < 128) latin += char(code);
        else if (spelt != std::end(SPELT)) latin += spelt->second;
        else if (code >= U'А' && code <= U'я') {
            std::string letter(RUSSIAN[(code - U'А') % 32]);
            if (code < U'а' && !letter.empty()) letter[0] = char(letter[0] - 'a' + 'A');
            latin += letter;
        } else {
            const std::string plain = without_accents(text.substr(from, at - from));
            latin += plain.size() == 1 ? plain[0] : ' ';
        }
    }
    return latin;
}
std::string lower(std::string_view text) { return each_character(text, utf8proc_tolower); }

std::string title_case(std::string_view text) {
    bool first = true;
    return each_character(text, [&](int32_t code) {
        const int32_t changed = first ? utf8proc_toupper(code) : utf8proc_tolower(code);
        first = code == ' ' || code == '-' || code == '_';
        return changed;
    });
}

std::string trim(std::string_view text) {
    while (!text.empty() && is_blank(text.front())) text.remove_prefix(1);
    while (!text.empty() && is_blank(text.back())) text.remove_suffix(1);
    return std::string(text);
}

std::vector<std::string> split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (size_t from = 0;;) {
        const size_t to = text.find(separator, from);
        parts.emplace_back(text.substr(from, to == std::string_view::npos ? to : to - from));
        if (to == std::string_view::npos) return parts;
        from = to + 1;
    }
}

bool natural_less(std::string_view a, std::string_view b) {
    size_t i = 0, j = 0;
    while (i < a.size() && j < b.size()) {
        if (is_digit(a[i]) && is_digit(b[j])) {   // without leading zeros, the longer number is larger
            while (i < a.size() && a[i] == '0') ++i;
            while (j < b.size() && b[j] == '0') ++j;
            const size_t from_i = i, from_j = j;
            while (i < a.size() && is_digit(a[i])) ++i;
            while (j < b.size() && is_digit(b[j])) ++j;
            const std::string_view left = a.substr(from_i, i - from_i), right = b.substr(from_j, j - from_j);
            if (left.size() != right.size()) return left.size() < right.size();
            if (left != right) return left < right;
            continue;
        }
        // Sorts "É" as "e"
        const auto sorted_as = [](char32_t code) { return utf8proc_tolower(without_accent(int32_t(code))); };
        const int32_t left = sorted_as(next_character(a, i)), right = sorted_as(next_character(b, j));
        if (left != right) return left < right;
    }
    const bool a_ended = i >= a.size(), b_ended = j >= b.size();
    return a_ended != b_ended ? a_ended : false;
}

std::optional<int64_t> whole_number(std::string_view text) {
    if (text.size() > 1 && text[0] == '+' && is_digit(text[1])) text.remove_prefix(1);
    int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

std::string fill_format(std::string_view format, std::span<const Value> values) {
    std::string text;
    size_t used = 0;
    for (size_t at = 0; at < format.size();) {
        if (format[at] != '%') {
            text += format[at++];
            continue;
        }
        if (at + 1 < format.size() && format[at + 1] == '%') {
            text += '%';
            at += 2;
            continue;
        }
        const Place place = read_place(format, at + 1);
        const size_t end = std::min(place.end, format.size());
        const auto filled = used < values.size() ? fill_place(place, values[used]) : std::nullopt;
        if (filled) ++used;
        text += filled ? std::string_view(*filled) : format.substr(at, end - at);
        at = end;
    }
    return text;
}

std::string fill_markup(std::string_view format, std::vector<Value> values) {
    size_t used = 0;
    bool in_tag = false;
    for (size_t at = 0; at < format.size() && used < values.size(); ++at) {
        if (format[at] == '[') in_tag = true;
        else if (format[at] == ']') in_tag = false;
        else if (format[at] == '%' && ++at < format.size() && format[at] != '%') {
            Value& value = values[used++];
            if (!in_tag || !value.is_text()) continue;
            std::string code, text = value.text();
            for (size_t i = 0; i < text.size(); ++i) {
                if (text.compare(i, 4, "[lb]") == 0) code += "[lb]", i += 3;
                else if (text[i] == ']') code += "[rb]";
                else code += text[i];
            }
            value = code;
        }
    }
    return fill_format(format, values);
}
Value escaped(const Value& plain) {
    if (!plain.is_text()) return plain;
    std::string code;
    for (const char c : plain.text()) {
        if (c == '[') code += "[lb]";
        else code += c;
    }
    return code;
}
