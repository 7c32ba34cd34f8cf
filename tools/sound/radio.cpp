// The campaign's radio: audio/sfx/ep_KEY.wav for every line that campaign.json gives a voice, and its storyteller.
// KEY starts with who speaks.
#include "people.h"
#include <cstdio>
#include <filesystem>

namespace {
constexpr struct { const char *key, *text; } LINES[] = {
#include "radio_lines.inc"                         // made of campaign.json
    {"narrator_bumper", "Palisar! Somebody has to build the morning."}};

// A voice on the radio: a click opens the channel, which crackles along and hisses for a moment before it closes.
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
    filter(air, Pass::high, 250), filter(air, Pass::low, 6500);
    filter(air, Pass::bell, 2000, 0, 4);
    drive(air, 1.2f);
    tape = air;
}
}

int main(int, char** arguments) {
    const std::string name = std::filesystem::path(arguments[1]).stem(), key = name.substr(3), who = key.substr(0, key.find('_'));
    const auto line = std::ranges::find(LINES, key, [](auto& line) { return std::string_view(line.key); });
    if (line == std::end(LINES)) return std::fprintf(stderr, "nobody says %s\n", arguments[1]), 1;
    Speaker speaker = speaker_of(who);
    if (who == "narrator") speaker.tempo = 1.1f;   // the show's name is shown for three seconds only
    Tape tape = speak(line->text, speaker);
    if (who != "narrator") over_the_radio(tape);
    to_loudness(tape, -17);
    save_voice(tape, arguments[2]);
    return 0;
}
