#include "net/protocol_line.h"
#include "base/random.h"
#include "base/text.h"
#include "base/utf8.h"
#include "core/nick.h"
#include "net/wire_text.h"
#include <algorithm>
#include <charconv>
#include <climits>

namespace Protocol {
namespace {

constexpr char DELIM = '\xff';
constexpr std::string_view FRAME_WORD = "num ";
constexpr size_t MAX_DIGITS = 9;   // of a frame's length, leading zeros included

}

std::string tnet_encrypt_login(std::string_view nick, std::string_view ip, bool fast, int rng_byte) {
    auto numbers = parts(ip, '.');
    if (numbers.size() < 4) numbers = {"127", "0", "0", "1"};
    const auto part = [&](size_t i) { return std::clamp(Words::to_int(numbers[i]), 0, 255); };
    const std::string key = std::to_string(54 * part(0) + 41 * part(1) + 29 * part(2) + 17 * part(3));
    const std::string plain =
        (fast ? "tetrifaster " : "tetrisstart ") + one_byte_form(without_blanks(trim(nick))) + " 1.13";

    int last = rng_byte >= 0 ? rng_byte & 255 : Random().range(0, 255);
    std::string hex;
    const auto add = [&](int byte) { (hex += "0123456789ABCDEF"[byte >> 4]) += "0123456789ABCDEF"[byte & 15]; };
    add(last);
    for (size_t i = 0; i < plain.size(); ++i) add(last = ((last + uint8_t(plain[i])) % 255) ^ key[i % key.size()]);
    return hex;
}

std::string sencrypt(int key, std::string_view text) {
    std::string shifted(text);
    for (char& c : shifted) {
        if (uint8_t(c) < SCRAMBLE_LO || uint8_t(c) > SCRAMBLE_HI) continue;
        const int value = uint8_t(c) + key;
        c = char(value > SCRAMBLE_HI ? value - SCRAMBLE_SPAN : value < SCRAMBLE_LO ? value + SCRAMBLE_SPAN : value);
    }
    return shifted;
}
int agree_key(int k1, int k2) {
    const int64_t sum = (int64_t(k1) + k2) % (SCRAMBLE_SPAN - 1);
    return int(sum < 0 ? sum + SCRAMBLE_SPAN - 1 : sum) + 1;
}
std::string frame(std::string_view line, int key) {
    return DELIM + std::string(FRAME_WORD) + std::to_string(line.size() + 1) + ' ' + DELIM
         + (key ? sencrypt(key, line) : std::string(line));
}

bool FrameReader::next(std::string& body) {
    for (;; ++_at) {   // at a byte 255 that begins no frame, look for the next one
        const std::string_view bytes = _buffer;
        _at = std::min(bytes.find(DELIM, _at), bytes.size());
        const size_t digits = _at + 1 + FRAME_WORD.size();
        if (bytes.size() < digits + 1) return false;
        if (bytes.substr(_at + 1, FRAME_WORD.size()) != FRAME_WORD) continue;
        const size_t blank = bytes.substr(0, digits + MAX_DIGITS + 1).find(' ', digits);
        if (blank == bytes.npos && bytes.size() <= digits + MAX_DIGITS
            && std::all_of(bytes.begin() + long(digits), bytes.end(), [](char c) { return c >= '0' && c <= '9'; }))
            return false;
        size_t length = 0;
        const char* const end = bytes.data() + (blank == bytes.npos ? digits : blank);
        if (const auto [read, error] = std::from_chars(bytes.data() + digits, end, length);
            error != std::errc() || read != end)
            continue;
        if (length > MAX_FRAME) {
            _oversized = true;
            continue;
        }
        if (bytes.size() - blank - 1 < length) return false;
        std::string_view inner = bytes.substr(blank + 1, length);
        if (inner.starts_with(DELIM)) inner.remove_prefix(1);   // some senders leave that byte out
        body = inner;
        _at = blank + 1 + length;
        return true;
    }
}

bool LineReader::next(std::string& line) {
    const size_t end = _buffer.find(DELIM, _at);
    if (end == _buffer.npos) {
        if (waiting() > LONGEST) clear();
        return false;
    }
    line.assign(_buffer, _at, end - _at);
    _at = end + 1;
    return true;
}
std::string one_byte_form(std::string_view text) {
    std::string bytes;
    for (size_t at = 0; at < text.size();) {
        const char32_t character = next_character(text, at);
        if (character >= uint8_t(DELIM)) return std::string(text);
        bytes += char(character);
    }
    return to_utf8(bytes) == text ? bytes : std::string(text);
}

Words::Words(std::string_view args) {
    for (const std::string_view word : parts(args, ' '))
        if (!word.empty()) _words.push_back(word);
}
std::vector<std::string> Words::from(size_t i) const {
    return {_words.begin() + long(std::min(i, _words.size())), _words.end()};
}
std::optional<int> Words::as_int(std::string_view word) {
    const auto number = whole_number(trimmed(word));
    return number ? std::optional(int(std::clamp<int64_t>(*number, INT_MIN, INT_MAX))) : std::nullopt;
}
int Words::to_int(std::string_view word) { return as_int(word).value_or(0); }

std::vector<std::string_view> parts(std::string_view text, char separator, size_t most) {
    std::vector<std::string_view> found;
    for (;;) {
        const size_t end = found.size() + 1 < most ? text.find(separator) : text.npos;
        found.push_back(text.substr(0, end));
        if (end == text.npos) return found;
        text.remove_prefix(end + 1);
    }
}
int first_int(std::string_view args) { return Words::to_int(parts(trimmed(args), ' ', 2)[0]); }
std::string_view rest_after_int(std::string_view args) {
    const std::string_view text = trimmed(args);
    const size_t blank = text.find(' ');
    return blank == text.npos ? std::string_view() : text.substr(blank + 1);
}

}
