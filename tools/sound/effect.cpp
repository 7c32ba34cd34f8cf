#include "effect.h"
#include <algorithm>
#include <cstdio>
#include <filesystem>

void Effect::hit(const Instrument& instrument, double at, float gain, float pan) { note(instrument, at, 0.1, 0, gain, 0, pan); }

void Effect::note(const Instrument& instrument, double at, double seconds, float pitch, float gain, float from, float pan) {
    tape.add(instrument({0, 0, pitch, 0.85f, from}, seconds, dice), at, gain, pan);
}

void Effect::line(const Instrument& instrument, double at, double sixteenth, const std::string& notes, float gain, float pan) {
    std::istringstream words(notes);
    for (std::string word; words >> word;) {
        const size_t colon = word.find(':');
        const double seconds = std::stod(word.substr(colon + 1)) * sixteenth;
        std::istringstream names(word.substr(0, colon));
        for (std::string name; word[0] != '-' && std::getline(names, name, '+');) {
            constexpr int PITCHES[] = {9, 11, 0, 2, 4, 5, 7};   // of the letters a to g
            note(instrument, at, seconds, float(PITCHES[name[0] - 'a'] + (name[1] == '#') + 12 * (name.back() - '0' + 1)), gain, 0, pan);
        }
        at += seconds;
    }
}

void Effect::room(float share, const Room& room) { tape.add(reverb(tape, room), 0, share); }

int make_effect(std::span<const Recipe> recipes, char** arguments) {
    const std::string name = std::filesystem::path(arguments[1]).stem();
    const auto recipe = std::ranges::find(recipes, name, &Recipe::name);
    if (recipe == recipes.end()) return std::fprintf(stderr, "no recipe for %s\n", arguments[1]), 1;
    Effect effect(recipe->seconds);
    recipe->play(effect);
    filter(effect.tape, Pass::high, 35);
    to_loudness(effect.tape, recipe->lufs);
    const float end = float(recipe->seconds);
    level(effect.tape, {{end - std::min(0.25f, end / 4), 0}, {end, -80}});
    save(effect.tape, arguments[2]);
    return 0;
}
