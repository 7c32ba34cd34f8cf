// The campaign's radio: audio/sfx/ep_KEY.wav for every line that campaign.json gives a voice, and its storyteller.
// KEY starts with who speaks.
#include "speech.h"
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string_view>

namespace {
constexpr struct { const char *key, *text; } LINES[] = {
#include "radio_lines.inc"                         // made of campaign.json
    {"narrator_bumper", "Palisar! Somebody has to build the morning."}};

constexpr struct { const char* name; Speaker speaker; } PEOPLE[] = {
    {"marshal", {.mouth = "slt", .pitch = 54, .melody = 1.2f, .tempo = 1.05f}},
    {"blastcap", {.mouth = "awb", .pitch = 46, .melody = 0.9f, .tempo = 0.95f, .breath = 0.15f}},
    {"longsight", {.mouth = "rms", .pitch = 46, .melody = 1.2f, .tempo = 0.85f, .size = 0.96f, .breath = 0.1f, .tremble = 0.25f}},
    {"anchor", {.mouth = "rms", .pitch = 38, .melody = 0.7f, .tempo = 0.9f, .size = 1.14f}},
    {"stitch", {.mouth = "slt", .pitch = 54.5f, .melody = 1.7f, .size = 1.06f}},
    {"wavelength", {.mouth = "rms", .pitch = 44, .melody = 1.6f}},
    {"updraft", {.mouth = "slt", .pitch = 60, .melody = 1.7f, .tempo = 1.1f, .size = 0.9f}},
    {"vanta", {.mouth = "slt", .pitch = 51, .melody = 0.7f, .tempo = 0.87f, .size = 1.03f, .breath = 0.35f}},
    {"kessel", {.mouth = "awb", .pitch = 50, .melody = 1.5f, .tempo = 1.05f, .size = 1.05f, .gravel = 0.15f}},
    {"ossian", {.mouth = "awb", .pitch = 41, .melody = 1.5f, .tempo = 0.88f, .size = 1.12f}},
    {"narrator", {.mouth = "rms", .pitch = 41, .melody = 1.2f, .tempo = 1.08f, .size = 1.05f}}};

// A click opens the channel, it crackles along, and its noise is heard for a moment before it closes.
void over_the_radio(Tape& tape) {
    constexpr double OPEN = 0.03, TAIL = 0.07;
    const double end = double(tape.left.size()) / RATE + OPEN;
    to_loudness(tape, -18);
    Tape air(end + TAIL);
    Dice dice;
    for (size_t i = 0; i < air.left.size(); ++i) {
        const double at = double(i) / RATE;
        air.left[i] = dice() * (at > end ? 0.06f : 0.002f);
        if (i < 60 || dice() > 0.9998f) air.left[i] += 0.15f * dice();
    }
    air.right = air.left;
    air.add(tape, OPEN);
    filter(air, Pass::high, 250), filter(air, Pass::low, 5200), filter(air, Pass::low, 5200);
    filter(air, Pass::bell, 2000, 0, 4);
    drive(air, 2);
    tape = air;
}
}

int main(int, char** arguments) {
    const std::string name = std::filesystem::path(arguments[1]).stem(), key = name.substr(3);
    const auto line = std::ranges::find(LINES, key, [](auto& line) { return std::string_view(line.key); });
    const auto person = std::ranges::find(PEOPLE, key.substr(0, key.find('_')), [](auto& person) { return std::string_view(person.name); });
    if (line == std::end(LINES) || person == std::end(PEOPLE)) return std::fprintf(stderr, "nobody says %s\n", arguments[1]), 1;
    Tape tape = speak(line->text, person->speaker);
    over_the_radio(tape);
    to_loudness(tape, -17);
    save_voice(tape, arguments[2]);
}
