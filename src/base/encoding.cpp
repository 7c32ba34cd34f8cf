#include "base/encoding.h"
#include <cstdint>

namespace {

constexpr std::string_view DIGITS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

int hex_digit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

}

std::string to_base64(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        uint32_t group = uint32_t(uint8_t(bytes[i])) << 16;
        if (i + 1 < bytes.size()) group |= uint32_t(uint8_t(bytes[i + 1])) << 8;
        if (i + 2 < bytes.size()) group |= uint8_t(bytes[i + 2]);
        text += DIGITS[group >> 18];
        text += DIGITS[group >> 12 & 63];
        text += i + 1 < bytes.size() ? DIGITS[group >> 6 & 63] : '=';
        text += i + 2 < bytes.size() ? DIGITS[group & 63] : '=';
    }
    return text;
}

std::string from_base64(std::string_view text) {
    while (text.ends_with('=')) text.remove_suffix(1);
    if (text.size() % 4 == 1) return {};
    std::string bytes;
    uint32_t group = 0;
    int bits = 0;
    for (const char c : text) {
        const size_t digit = DIGITS.find(c == '-' ? '+' : c == '_' ? '/' : c);
        if (digit == std::string_view::npos) return {};
        group = group << 6 | uint32_t(digit);
        bits += 6;
        if (bits >= 8) bytes += char(group >> (bits -= 8) & 255);
    }
    return bytes;
}

std::string to_hex(std::string_view bytes) {
    std::string text;
    for (const char c : bytes) {
        text += "0123456789abcdef"[uint8_t(c) >> 4];
        text += "0123456789abcdef"[uint8_t(c) & 15];
    }
    return text;
}

std::string to_url(std::string_view text) {
    std::string url;
    for (const char c : text) {
        const bool plain = (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z')
                        || std::string_view("-_.~").find(c) != std::string_view::npos;
        if (plain) url += c;
        else (url += '%') += {"0123456789ABCDEF"[uint8_t(c) >> 4], "0123456789ABCDEF"[uint8_t(c) & 15]};
    }
    return url;
}

std::string from_url(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        const int high = i + 2 < text.size() && text[i] == '%' ? hex_digit(text[i + 1]) : -1;
        const int low = high >= 0 ? hex_digit(text[i + 2]) : -1;
        if (low >= 0) {
            plain += char(high * 16 + low);
            i += 2;
        } else plain += text[i];
    }
    return plain;
}
