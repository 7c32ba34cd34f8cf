// The announcer: a machine's voice, made of two voices an octave apart in a hall.
#pragma once
#include "speech.h"

inline Tape announce(const std::string& words, float pitch = 45, float tempo = 0.85f, const char* mouth = "rms") {
    Speaker speaker{.mouth = mouth, .pitch = pitch, .melody = 0.6f, .tempo = tempo, .force = 1.2f};
    const Tape high = speak(words, speaker, 3);   // it falls a little, as a voice that is sure
    speaker.pitch -= 12;
    Tape out(double(high.left.size()) / RATE + 0.4);
    out.add(high);
    out.add(speak(words, speaker, 3), 0, 0.3f);
    to_loudness(out, -18);
    drive(out, 1.5f);
    out.add(reverb(out, {.seconds = 0.8f, .delay = 0.03f, .low = 300, .high = 5000}), 0, 0.1f);
    to_loudness(out, -17);
    return out;
}
