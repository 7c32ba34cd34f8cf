#include "base/geometry.h"
#include "base/text.h"
#include <algorithm>

Color Color::mix(Color to, float part) const {
    return {r + (to.r - r) * part, g + (to.g - g) * part, b + (to.b - b) * part, a + (to.a - a) * part};
}

Color Color::lighter(float part) const { return mix({1, 1, 1, a}, part); }

Color Color::darker(float part) const { return {r * (1 - part), g * (1 - part), b * (1 - part), a}; }

Hsv Color::hsv() const {
    const float high = std::max({r, g, b}), range = high - std::min({r, g, b});
    if (range <= 0) return {0, 0, high};
    float hue = 0;
    if (high == r) hue = (g - b) / range;
    else if (high == g) hue = 2 + (b - r) / range;
    else hue = 4 + (r - g) / range;
    return {wrap(hue / 6, 1), range / high, high};
}

std::string Color::hex() const {
    std::string text;
    for (const float part : {r, g, b}) {
        const int byte = int(std::clamp(part, 0.f, 1.f) * 255 + 0.5f);
        text += "0123456789abcdef"[byte / 16];
        text += "0123456789abcdef"[byte % 16];
    }
    return text;
}

Color from_hsv(Hsv c, float alpha) {
    const float sector = wrap(c.hue, 1) * 6, part = sector - std::floor(sector);
    const float low = c.value * (1 - c.saturation), falling = c.value * (1 - c.saturation * part),
                rising = c.value * (1 - c.saturation * (1 - part));
    switch (int(sector)) {
        case 0: return {c.value, rising, low, alpha};
        case 1: return {falling, c.value, low, alpha};
        case 2: return {low, c.value, rising, alpha};
        case 3: return {low, falling, c.value, alpha};
        case 4: return {rising, low, c.value, alpha};
        default: return {c.value, low, falling, alpha};
    }
}

Color from_hex(std::string_view text, Color otherwise) {
    if (text.starts_with('#')) text.remove_prefix(1);
    if (text.size() != 6 && text.size() != 8) return otherwise;
    float parts[4] = {0, 0, 0, 1};
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        int digit = -1;
        if (c >= '0' && c <= '9') digit = c - '0';
        else if (c >= 'a' && c <= 'f') digit = c - 'a' + 10;
        else if (c >= 'A' && c <= 'F') digit = c - 'A' + 10;
        if (digit < 0) return otherwise;
        if (i % 2 == 0) parts[i / 2] = float(digit * 16);
        else parts[i / 2] = (parts[i / 2] + float(digit)) / 255;
    }
    return {parts[0], parts[1], parts[2], parts[3]};
}

std::vector<Vec2> arc(Vec2 center, float radius, float from, float to, int points) {
    // So many points that the line stays within a third of a pixel of the circle
    if (points <= 0) points = 2 + int(std::abs(to - from) * std::sqrt(std::max(radius, 1.f)) * 1.6f);
    std::vector<Vec2> line;
    line.reserve(size_t(points));
    for (int i = 0; i < points; ++i) {
        const float angle = points == 1 ? from : from + (to - from) * float(i) / float(points - 1);
        line.push_back(center + Vec2{std::cos(angle), std::sin(angle)} * radius);
    }
    return line;
}

float wrap(float value, float size) {
    const float rest = std::fmod(value, size);
    return rest < 0 ? rest + size : rest;
}
