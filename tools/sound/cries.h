// The fighters' cries. They are short, since players hear them again and again, and none sounds like real pain.
#pragma once
#include <algorithm>
#include <stdexcept>
#include <string_view>

#include "speech.h"

constexpr struct { const char* name; float lift, fall, tempo, force; } CRY_EVENTS[] = {   // lift: semitones above the usual
    {"attack", 5, 5, 1.15f, 1.5f}, {"attack2", 6, 3, 1.15f, 1.5f}, {"hit", 6, 9, 1.1f, 1}, {"win", 2, 0, 1, 1}, {"lose", -1, 5, 0.9f, 0.4f},
    {"super", 4, 0, 0.9f, 1.7f}, {"taunt", 1, -2, 0.95f, 0.8f}};

constexpr struct {
    const char* name;
    Speaker speaker;
    struct { float lift, seconds, gain; } second;  // another voice at the same time
    const char* says[std::size(CRY_EVENTS)];
} CRIERS[] = {
    {"anvil", {.mouth = "rms", .pitch = 40, .melody = 0.9f, .size = 1.13f}, {},
        {"Hup!", "Clang!", "Oof!", "Solid work!", "A bit bent.", "Deadweight!", "Too light!"}},
    {"bulwark", {.mouth = "slt", .pitch = 52, .tempo = 0.95f, .size = 1.08f}, {},
        {"Hah!", "Shove!", "Hey!", "Nobody passes!", "The gate is open.", "Riposte!", "Knock, knock!"}},
    {"dread", {.mouth = "awb", .pitch = 42, .melody = 1.2f, .tempo = 0.92f, .size = 1.1f, .gravel = 0.25f}, {},
        {"Hah!", "Burn!", "How rude!", "My pleasure!", "Well played.", "Brimstone!", "After you!"}},
    {"havoc", {.mouth = "rms", .pitch = 47, .melody = 1.5f, .tempo = 1.1f, .gravel = 0.2f}, {},
        {"Yah!", "Wham!", "Whoa!", "Laundry day!", "Hung out to dry.", "/k/l/ow1/z/l/ay1/n!", "Catch this!"}},
    {"jolt", {.mouth = "awb", .pitch = 53, .melody = 1.6f, .tempo = 1.12f, .size = 0.94f, .tremble = 0.3f}, {},
        {"Zap!", "Shock!", "Yow!", "Fully charged!", "Blown a fuse.", "Overclock!", "Touch this!"}},
    {"kite", {.mouth = "slt", .pitch = 59, .melody = 1.4f, .tempo = 1.08f, .size = 0.94f}, {},
        {"Hey ya!", "Whoosh!", "Oops!", "Up we go!", "No wind today.", "Crosswind!", "Catch me!"}},
    {"lynx", {.mouth = "slt", .pitch = 61, .melody = 1.6f, .size = 0.88f, .gravel = 0.08f}, {},
        {"/m/r/r/aw1!", "Swat!", "/m/y/uw1!", "Purr fect!", "Bad box.", "/p/aw1/aw1/n/s!", "Here, mousey!"}},
    {"vex", {.mouth = "slt", .pitch = 55, .melody = 1.5f, .tempo = 0.98f}, {5, 0.045f, 0.35f},
        {"Ha!", "Shine!", "My hair!", "Gorgeous!", "Bad angle.", "/m/ih1/r/r/er!", "Look at you!"}},
    {"havoc_leo", {.mouth = "awb", .pitch = 38, .melody = 1.2f, .tempo = 0.9f, .size = 1.15f, .gravel = 0.3f}, {-12, 0, 0.4f},
        {"/r/r/aa1/r!", "Bow!", "/hh/r/r/m!", "Still king!", "I blinked.", "/k/l/ow1/z/l/ay1/n!", "Blink first!"}},
    {"bulwark_overseer", {.mouth = "rms", .pitch = 36, .melody = 0, .tempo = 0.95f, .size = 1.1f}, {7, 0.012f, 0.5f},
        {"Denied!", "Next!", "Noted!", "Case closed!", "Under review.", "Return to sender!", "I see you!"}}};

inline Tape cry(std::string_view who, std::string_view what) {
    const auto fighter = std::ranges::find(CRIERS, who, [](auto& fighter) { return std::string_view(fighter.name); });
    const auto event = std::ranges::find(CRY_EVENTS, what, [](auto& event) { return std::string_view(event.name); });
    if (fighter == std::end(CRIERS) || event == std::end(CRY_EVENTS)) throw std::runtime_error("nobody calls so");

    const char* words = fighter->says[event - CRY_EVENTS];
    Speaker speaker = fighter->speaker;
    speaker.pitch += event->lift, speaker.tempo *= event->tempo, speaker.force = event->force;
    const float fall = speaker.melody ? event->fall : 0;
    const Tape first = speak(words, speaker, fall);
    Tape out(double(first.left.size()) / RATE + 0.2);
    out.add(first);
    if (const auto& second = fighter->second; second.gain) {
        speaker.pitch += second.lift;
        out.add(speak(words, speaker, fall), second.seconds, second.gain);
    }
    out.add(reverb(out, {.seconds = 0.4f, .delay = 0.01f, .low = 300, .high = 5000}), 0, 0.08f);
    filter(out, Pass::high, 70);
    to_loudness(out, -17);
    return out;
}
