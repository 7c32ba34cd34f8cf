// Letters that move or change colour, for names and entrance lines.
#include "platform/controls/rich_block.h"

namespace {
using Effects = std::map<std::string, LetterEffect, std::less<>>;

float real(const Map& values, std::string_view name, float otherwise) {
    return float(std::clamp(values[name].real(otherwise), -1000., 1000.));
}
float noise(uint32_t x) {   // -1 to 1, the same for the same number
    x = (x ^ 61) ^ (x >> 16);
    x *= 9;
    x ^= x >> 4;
    x *= 0x27d4eb2d;
    x ^= x >> 15;
    return float(x & 0xffff) / 32767.5f - 1;
}

void wave(Letter& letter, const Map& v) {
    letter.transform.shift.y +=
        std::sin(letter.seconds * real(v, "freq", 5) - float(letter.index) * 0.55f) * real(v, "amp", 20) / 10;
}
void shake(Letter& letter, const Map& v) {
    const auto jolt = uint32_t(int64_t(letter.seconds * real(v, "rate", 20))),
               seed = jolt * 977 + uint32_t(letter.index) * 131;
    const float level = real(v, "level", 5) / 10 * 2;
    letter.transform.shift = letter.transform.shift + Vec2{noise(seed), noise(seed + 7919)} * level;
}
void tornado(Letter& letter, const Map& v) {
    const float angle = letter.seconds * real(v, "freq", 1) * TAU / 2 - float(letter.index) * 0.6f,
                radius = real(v, "radius", 5);
    letter.transform.shift = letter.transform.shift + Vec2{std::sin(angle) * radius, std::cos(angle) * radius};
}
void pulse(Letter& letter, const Map& v) {   // toward the colour and back; a negative ease lingers at the ends
    const float part = (1 - std::cos(letter.seconds * real(v, "freq", 1) * TAU)) / 2,
                ease = std::abs(real(v, "ease", -2));
    const float eased = part < 0.5f ? std::pow(2 * part, ease) / 2 : 1 - std::pow(2 - 2 * part, ease) / 2;
    const Color to = from_hex(v["color"].text("ffffff40"), {1, 1, 1, 0.25f});
    letter.color = letter.color.mix({to.r, to.g, to.b, letter.color.a * to.a}, eased);
}
void rainbow(Letter& letter, const Map& v) {
    const float hue = wrap(letter.seconds * real(v, "freq", 1) - float(letter.index) * 0.045f, 1);
    letter.color = from_hsv({hue, real(v, "sat", 0.8f), real(v, "val", 0.8f)}, letter.color.a);
}

Effects& effects() {
    static Effects all{{"wave", wave}, {"shake", shake}, {"tornado", tornado}, {"pulse", pulse}, {"rainbow", rainbow}};
    return all;
}
}

void add_letter_effect(std::string tag, LetterEffect effect) {
    effects().insert_or_assign(std::move(tag), std::move(effect));
}
bool is_letter_effect(std::string_view tag) { return effects().contains(tag); }
void apply_effect(const EffectUse& use, Letter& letter) {
    if (const auto effect = effects().find(use.tag); effect != effects().end()) effect->second(letter, use.values);
}
