// The announcer: a machine that means it. The speaking program only lends its mouth: linear prediction takes the shape
// of the mouth from its voice, and our own deep oscillators sound through that shape.
#include "instruments.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <numeric>
#include <stdexcept>

namespace {
constexpr int POLES = 24, LOOK = 512, STEP = 64;   // samples of the voice, 22,050 a second
const Wave BUZZ([](int) { return 0.06; });         // all harmonics alike, so that the mouth alone makes the vowel

std::vector<float> speak(const std::string& words, int speed) {
    FILE* pipe = popen(("espeak-ng -v en-us+m3 -p 35 -s " + std::to_string(speed) + " --stdout '" + words + "'").c_str(), "r");
    std::vector<int16_t> file(RATE * 5);
    file.resize(fread(file.data(), 2, file.size(), pipe));
    if (pclose(pipe) || file.size() < 1000) throw std::runtime_error("espeak-ng does not speak");
    std::vector<float> voice(file.begin() + 22, file.end());   // behind the head of the WAV
    while (!voice.empty() && std::abs(voice.back()) < 60) voice.pop_back();
    for (auto& sample : voice) sample /= 32768;
    voice.resize(voice.size() + LOOK);
    return voice;
}

struct Mouth { std::array<float, POLES> bends{}; float force = 0, hiss = 0; };

Mouth look_at(const float* voice) {                // Levinson and Durbin's way
    std::array<double, POLES + 1> alike{}, shape{1};
    std::array<float, LOOK> heard;
    for (int i = 0; i < LOOK; ++i) heard[i] = (voice[i] - (i ? 0.9f * voice[i - 1] : 0)) * float(0.5 - 0.5 * std::cos(2 * M_PI * i / LOOK));
    for (int lag = 0; lag <= POLES; ++lag) alike[lag] = std::inner_product(heard.begin() + lag, heard.end(), heard.begin(), 0.);
    Mouth mouth;
    double rest = alike[0] * 1.0001 + 1e-7;
    for (int i = 1; i <= POLES; ++i) {
        double sum = alike[i];
        for (int k = 1; k < i; ++k) sum += shape[k] * alike[i - k];
        const double bend = -sum / rest;
        const auto before = shape;
        for (int k = 1; k < i; ++k) shape[k] += bend * before[i - k];
        shape[i] = bend, mouth.bends[i - 1] = float(bend), rest *= 1 - bend * bend;
    }
    mouth.force = float(std::sqrt(rest / LOOK));
    const double loud = std::inner_product(voice, voice + LOOK, voice, 1e-9);
    mouth.hiss = float(std::clamp(1.5 - 2 * std::inner_product(voice + 1, voice + LOOK, voice, 0.) / loud, 0., 1.));
    return mouth;
}

// The sound of `cords` (44,100 a second) through the mouth of `voice`; where the voice hisses, noise takes their place.
void sing(const std::vector<float>& voice, const std::vector<float>& cords, std::vector<float>& out, Dice& dice) {
    std::array<float, POLES + 1> back{};
    Mouth now;
    float tilted = 0;
    for (size_t start = 0; start + LOOK < voice.size(); start += STEP) {
        const Mouth next = look_at(&voice[start]);
        for (int i = 0; i < STEP; ++i) {
            const float share = float(i) / STEP, hiss = std::lerp(now.hiss, next.hiss, share);
            float air = std::lerp(now.force, next.force, share) * std::lerp(cords[2 * (start + i)], 1.7f * dice(), hiss);
            for (int pole = POLES; pole-- > 0;) {
                const float bend = std::lerp(now.bends[pole], next.bends[pole], share);
                air -= bend * back[pole];
                back[pole + 1] = back[pole] + bend * air;
            }
            back[0] = air;
            const float last = tilted;
            tilted = air + 0.9f * tilted;
            out[2 * (start + i)] = (last + tilted) / 2, out[2 * (start + i) + 1] = tilted;
        }
        now = next;
    }
}
}

int main(int, char** arguments) {
    static const struct { const char *name, *words; int speed; float pitch; } calls[] = {
        {"ann_3", "Three!", 120, 47}, {"ann_2", "Two!", 120, 47}, {"ann_1", "One!", 120, 47}, {"ann_go", "Go!", 110, 52},
        {"ann_round1", "Round one!", 130, 45}, {"ann_round2", "Round two!", 130, 45},
        {"ann_round_final", "Final round!", 130, 45},
        {"ann_quad", "Quad!", 110, 47}, {"ann_levelup", "Level up!", 130, 47}, {"ann_ko", "K.O.!", 125, 45},
        {"vs_ready", "Get ready!", 130, 45}, {"vs_fight", "Fight!", 110, 47}};
    const Instrument cords = analog({.wave = &BUZZ, .voices = 3, .detune = 14, .width = 0.8f, .level = {0.005f, 1, 1, 0.1f},
        .cutoff = 9000, .follow = 0, .contour = {}, .glide = 0.5f});
    const auto& call = *std::ranges::find(calls, std::filesystem::path(arguments[1]).stem().string(), [](auto& call) { return call.name; });
    Dice dice;
    const auto voice = speak(call.words, call.speed);
    Tape out(double(voice.size()) * 2 / RATE + 0.5), sound(double(voice.size()) * 2 / RATE);
    sound.add(cords({0, 0, call.pitch, 1, call.pitch + 3}, 5, dice));   // it falls a little, as a voice that is sure
    sing(voice, sound.left, out.left, dice), sing(voice, sound.right, out.right, dice);
    filter(out, Pass::low, 9500);
    filter(out, Pass::bell, 180, 0, 3);
    to_loudness(out, -18);
    drive(out, 1.6f);
    out.add(reverb(out, {.seconds = 0.8f, .delay = 0.03f, .low = 300, .high = 5000}), 0, 0.2f);
    to_loudness(out, -17);
    save(out, arguments[2]);
}
