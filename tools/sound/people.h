// The campaign's people: how each of them speaks.
#pragma once
#include <algorithm>
#include <stdexcept>
#include <string_view>

#include "speech.h"

struct Person {
    const char* name;
    Speaker speaker;
};
constexpr Person PEOPLE[] = {
    {"marshal", {.mouth = "slt", .pitch = 54, .melody = 1.1f, .tempo = 1.08f, .size = 0.99f, .force = 1}},
    {"blastcap", {.mouth = "awb", .pitch = 46, .melody = 0.9f, .tempo = 0.95f, .breath = 0.15f}},
    {"longsight", {.mouth = "rms", .pitch = 46, .melody = 1.2f, .tempo = 0.88f, .size = 0.98f, .breath = 0.1f, .tremble = 0.25f}},
    {"anchor", {.mouth = "rms", .pitch = 38, .melody = 0.7f, .tempo = 0.92f, .size = 1.04f}},
    {"stitch", {.mouth = "slt", .pitch = 53, .melody = 1.8f, .tempo = 0.96f, .size = 1.03f}},
    {"wavelength", {.mouth = "rms", .pitch = 44, .melody = 1.6f}},
    {"updraft", {.mouth = "slt", .pitch = 55, .melody = 1.5f, .tempo = 1.06f, .size = 1}},
    {"vanta", {.mouth = "slt", .pitch = 51, .melody = 0.7f, .tempo = 0.9f, .size = 1.01f, .force = 0.4f, .breath = 0.35f}},
    {"kessel", {.mouth = "awb", .pitch = 50, .melody = 1.5f, .tempo = 1.05f, .size = 1.02f, .gravel = 0.15f}},
    {"ossian", {.mouth = "rms", .pitch = 41, .melody = 1.5f, .tempo = 0.92f, .size = 1.04f, .tremble = 0.25f}},
    {"narrator", {.mouth = "rms", .pitch = 41, .melody = 1.2f, .tempo = 0.88f, .size = 1.02f}}};

inline const Speaker& speaker_of(std::string_view name) {
    const auto person = std::ranges::find(PEOPLE, name, [](const Person& person) { return std::string_view(person.name); });
    if (person == std::end(PEOPLE)) throw std::runtime_error("nobody knows how " + std::string(name) + " speaks");
    return person->speaker;
}
