// Finds faults that ears would mind. `tools/sound/check` calls this program, which needs ffmpeg. For each name without
// its extension:
//   NAME.ogg or NAME.wav: loudness, peaks, balance, clicks, the seam of a loop, stereo in mono;
//   NAME.score, for music: clashes, muddy lows, notes that hang in the air, ranges, tunes that drown, phrases that return.
// Prints a table for each, and a line with "!" for each problem. With any such line, the program fails.
#include <algorithm>
#include <cmath>
#include <complex>
#include <cstdio>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <set>
#include <sstream>
#include <string>
#include <vector>

namespace {
constexpr int RATE = 44100;
int complaints = 0;
template <class... Values> void complain(const char* text, Values... values) {
    std::printf("  ! "), std::printf(text, values...), std::printf("\n");
    ++complaints;
}

std::string output_of(const std::string& command) {
    std::string text;
    FILE* pipe = popen(command.c_str(), "r");
    for (char buffer[65536]; const size_t size = fread(buffer, 1, sizeof buffer, pipe);) text.append(buffer, size);
    pclose(pipe);
    return text;
}

using Spectrum = std::vector<std::complex<double>>;
void transform(Spectrum& x) {                      // fast Fourier; the size is a power of two
    const size_t size = x.size();
    if (size == 1) return;
    Spectrum even(size / 2), odd(size / 2);
    for (size_t i = 0; i < size / 2; ++i) even[i] = x[2 * i], odd[i] = x[2 * i + 1];
    transform(even), transform(odd);
    for (size_t i = 0; i < size / 2; ++i) {
        const auto turned = std::polar(1., -2 * M_PI * double(i) / double(size)) * odd[i];
        x[i] = even[i] + turned, x[i + size / 2] = even[i] - turned;
    }
}

struct Recording { std::vector<float> left, right; };
Recording load(const std::string& path) {
    const std::string raw = output_of("ffmpeg -v error -i " + path + " -f f32le -ac 2 -ar 44100 -");
    const auto* samples = reinterpret_cast<const float*>(raw.data());
    Recording sound;
    for (size_t i = 0; i + 1 < raw.size() / 4; i += 2) sound.left.push_back(samples[i]), sound.right.push_back(samples[i + 1]);
    return sound;
}

// ---- Sound

// Usual levels of released music, in dB for each octave from 63 Hz.
constexpr double USUAL[] = {-1, 0, -2.5, -4.5, -7, -9.5, -12.5, -17};

std::vector<double> octaves_of(const Recording& sound, float sign) {
    constexpr size_t SIZE = 8192;
    std::vector<double> octaves(8, 1e-9);
    Spectrum window(SIZE);
    for (size_t start = 0; start + SIZE <= sound.left.size(); start += SIZE) {
        for (size_t i = 0; i < SIZE; ++i)
            window[i] = (sound.left[start + i] + sign * sound.right[start + i]) * (0.5 - 0.5 * std::cos(2 * M_PI * double(i) / SIZE));
        transform(window);
        for (size_t i = 1; i < SIZE / 2; ++i) {
            const long octave = std::lround(std::log2(double(i) * RATE / SIZE / 63));
            if (octave >= 0 && octave < 8) octaves[size_t(octave)] += std::norm(window[i]);
        }
    }
    for (auto& octave : octaves) octave = 10 * std::log10(octave);
    return octaves;
}

// Time from left to right, 40 Hz to 16 kHz from below, 70 dB from black to white.
void paint_spectrum(const std::string& name, const Recording& sound) {
    constexpr int WIDTH = 1200, HEIGHT = 500;
    constexpr size_t SIZE = 4096;
    std::vector<double> levels(WIDTH * HEIGHT);
    Spectrum window(SIZE);
    for (int x = 0; x < WIDTH; ++x) {
        const long start = long(double(sound.left.size()) * x / WIDTH) - long(SIZE / 2);
        for (long i = 0; i < long(SIZE); ++i) {
            const long at = start + i;
            const bool inside = at >= 0 && at < long(sound.left.size());
            window[size_t(i)] = inside ? (sound.left[size_t(at)] + sound.right[size_t(at)]) * (0.5 - 0.5 * std::cos(2 * M_PI * double(i) / SIZE)) : 0;
        }
        transform(window);
        for (int y = 0; y < HEIGHT; ++y) {
            const double hertz = 40 * std::pow(400, 1 - double(y) / HEIGHT);
            // With this, pink noise has the same level everywhere.
            levels[size_t(y * WIDTH + x)] = 10 * std::log10(std::norm(window[size_t(hertz * SIZE / RATE + 0.5)]) * hertz + 1e-9);
        }
    }
    const double loudest = *std::ranges::max_element(levels);
    FILE* pipe = popen(("ffmpeg -v error -y -f rawvideo -pix_fmt gray -s 1200x500 -i - " + name + ".png").c_str(), "w");
    for (const double level : levels) std::fputc(int(std::clamp(255 + (level - loudest) * 255 / 70, 0., 255.)), pipe);
    pclose(pipe);
}

void check_sound(const std::string& file, const Recording& sound, bool music) {
    const auto& [left, right] = sound;
    const size_t size = left.size();
    double offset[2] = {}, power = 0, mono = 0;
    for (size_t i = 0; i < size; ++i) {
        offset[0] += left[i] / double(size), offset[1] += right[i] / double(size);
        power += (left[i] * left[i] + right[i] * right[i]) / 2, mono += std::pow((left[i] + right[i]) / 2, 2);
    }
    const std::string report = output_of("ffmpeg -nostats -i " + file + " -af apad=pad_dur=0.4,ebur128=peak=true -f null - 2>&1");
    const auto figure = [&](const std::string& label) {
        return std::atof(report.c_str() + report.find(label, report.rfind("Summary:")) + label.size());
    };
    const double lufs = figure("I:"), peak = figure("Peak:"), lost = 10 * std::log10(power / mono);
    std::printf("  %.2f s  %.1f LUFS  range %.1f  true peak %.1f dB  mono loses %.1f dB\n", double(size) / RATE, lufs, figure("LRA:"), peak, lost);
    if (peak > -1) complain("peaks too high");
    if (std::max(std::abs(offset[0]), std::abs(offset[1])) > 0.001) complain("direct current");
    if (lost > 2) complain("mono loses too much");
    if (!music) {
        if (std::max(std::abs(left[0]), std::abs(left[size - 1])) > 0.02) complain("starts or ends with a click");
        return;
    }
    const int wanted = file.ends_with("_ambient.ogg") ? -13 : -17;   // as tracks/players.h has it
    if (std::abs(lufs - wanted) > 0.5) complain("loudness is off %d LUFS", wanted);

    double seam = 0, around = 1e-9;                // a click is one sharp bend among soft ones
    for (size_t i = size - 250; i < size + 250; ++i)
        for (const auto* side : {&left, &right}) {
            const double bend = (*side)[(i + 1) % size] - 2 * (*side)[i % size] + (*side)[(i - 1) % size];
            (i + 2 >= size && i < size + 2 ? seam : around) += bend * bend;
        }
    std::printf("  the seam holds %.0f%% of the sharpness of the hundredth of a second around it\n", 100 * seam / (seam + around));
    if (seam > around) complain("the seam clicks");

    const auto middle = octaves_of(sound, 1), sides = octaves_of(sound, -1);
    double level = 0;
    for (int i = 0; i < 8; ++i) level += (middle[i] - USUAL[i]) / 8;
    std::printf("  octaves from 63 Hz against usual music:");
    for (int i = 0; i < 8; ++i) std::printf(" %+.1f", middle[i] - USUAL[i] - level);
    std::printf("\n  sides against middle:                  ");
    for (int i = 0; i < 8; ++i) std::printf(" %+.0f", sides[i] - middle[i]);
    std::printf("\n");
    for (int i = 0; i < 8; ++i)
        if (const double off = middle[i] - USUAL[i] - level; std::abs(off) > 6) complain("%d Hz is %+.0f dB off", 63 << i, off);
}

// ---- Notes

const char* NAMES[] = {"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};
struct Heard {
    std::string part;
    double beat, beats;
    int pitch;
    double end() const { return beat + beats; }
    std::string name() const { return NAMES[pitch % 12] + std::to_string(pitch / 12 - 1); }
};
bool one_at_a_time(const std::vector<Heard>& notes) {   // notes are sorted by beat
    return std::ranges::adjacent_find(notes, std::greater_equal(), &Heard::beat) == notes.end();
}
struct Harmony { double beat, beats; std::set<int> tones; };

// Is this pitch among the three that stand out most at this moment? Sums up the harmonics of every pitch.
bool stands_out(const Recording& sound, double start, double seconds, int pitch) {
    constexpr size_t SIZE = 8192;                  // of every fourth sample
    Spectrum window(SIZE);
    const size_t from = size_t((start + 0.03) * RATE), length = size_t(std::min(seconds, 0.5) * RATE / 4) - 200;
    for (size_t i = 0; i < length; ++i)
        for (size_t k = 0; k < 4; ++k)
            window[i] += (sound.left[(from + 4 * i + k) % sound.left.size()] + sound.right[(from + 4 * i + k) % sound.left.size()])
                       * (0.5 - 0.5 * std::cos(2 * M_PI * double(i) / double(length)));
    transform(window);
    const auto strength = [&](int candidate) {
        double sum = 0;
        for (int harmonic = 1; harmonic <= 6; ++harmonic) {
            const double hertz = harmonic * 440 * std::exp2((candidate - 69) / 12.), bin = hertz * 4 * SIZE / RATE;
            double highest = 0;
            for (size_t i = size_t(bin * 0.988); i <= size_t(bin * 1.012) + 1 && i < SIZE / 2; ++i) highest = std::max(highest, std::abs(window[i]));
            sum += highest * std::pow(0.82, harmonic - 1) * std::sqrt(hertz);
        }
        return sum;
    };
    int stronger = 0;
    for (int other = 52; other < 90; ++other) stronger += strength(other) > strength(pitch);
    return stronger < 3;
}

// People remember a tune when its phrases return. A phrase has two bars. It also counts as the same when it begins on
// another step of the scale, or ends differently from the second bar's second beat on.
void check_phrases(const std::map<std::string, std::vector<Heard>>& parts, int meter) {
    std::map<std::string, std::map<int, std::string>> phrases;   // which part plays them, by bar
    for (const auto& [part, notes] : parts) {
        if (!one_at_a_time(notes) || std::ranges::min(notes, {}, &Heard::pitch).pitch < 50) continue;
        for (int start = 0; start < notes.back().beat; start += meter) {
            std::vector<Heard> said;
            std::ranges::copy_if(notes, std::back_inserter(said), [&](auto& note) { return note.beat >= start && note.beat < start + meter + 0.99; });
            std::string phrase;
            std::set<int> pitches;
            std::set<double> lengths;
            for (const auto& note : said) {
                phrase += std::to_string(int((note.beat - start) * 4)) + ":" + std::to_string((note.pitch - said[0].pitch + 120) % 12) + " ";
                pitches.insert(note.pitch), lengths.insert(note.beats);
            }
            if (said.size() > 2 && pitches.size() > 1 && lengths.size() > 1) phrases[phrase].emplace(start / meter + 1, part);
        }
    }
    size_t most = 0;
    std::string where;
    for (const auto& [phrase, bars] : phrases) {
        size_t times = 0;
        std::string places;
        int free = 0;                              // the first bar after the phrase as it was heard last
        for (const auto& [bar, part] : bars)
            if (bar >= free) ++times, free = bar + 2, places += " " + part + " " + std::to_string(bar);
        if (times > most) most = times, where = places;
    }
    std::printf("  the phrase that returns most is heard %zu times:%s\n", most, where.c_str());
    if (most < 3) complain("there is nothing to hum");
}

void check_score(const std::string& name, const Recording& sound) {
    std::ifstream file(name + ".score");
    std::vector<Harmony> chords;
    std::map<std::string, std::vector<Heard>> parts;
    std::vector<Heard> all;
    int meter = 4;
    for (std::string line; std::getline(file, line);) {   // "part: beat beats pitch"
        const size_t colon = line.find(':');
        std::istringstream numbers(line.substr(colon + 1));
        Heard note{line.substr(0, colon), 0, 0, 0};
        if (note.part == "meter") { numbers >> meter; continue; }
        numbers >> note.beat >> note.beats;
        if (note.part == "chord") {
            Harmony& chord = chords.emplace_back(Harmony{note.beat, note.beats, {}});
            for (int tone; numbers >> tone;) chord.tones.insert(tone);
        } else {
            numbers >> note.pitch;
            parts[note.part].push_back(note);
            if (note.pitch) all.push_back(note);   // drums have none
        }
    }
    const double beats = chords.back().beat + chords.back().beats, beat_seconds = double(sound.left.size()) / RATE / beats;
    const auto fits = [&](const Heard& note, double beat) {
        return std::prev(std::ranges::upper_bound(chords, beat + 0.01, {}, &Harmony::beat))->tones.contains(note.pitch % 12);
    };
    const auto place = [&](double beat) { return std::to_string(int(beat) / meter + 1) + "." + std::to_string(int(beat) % meter + 1); };

    std::printf("  %-9s %5s %8s %5s %6s %9s %9s %11s\n", "part", "notes", "range", "leap", "rests", "own bars", "in chord", "stands out");
    for (auto& [part, notes] : parts) {
        std::ranges::sort(notes, {}, &Heard::beat);
        const auto [low, high] = std::ranges::minmax_element(notes, {}, &Heard::pitch);
        int leap = 0, inside = 0, long_notes = 0, clear = 0;
        const bool alone = one_at_a_time(notes);
        std::map<int, std::string> bars;
        double sounding = 0, until = 0;
        for (size_t i = 0; i < notes.size(); ++i) {
            const auto& note = notes[i];
            inside += fits(note, note.beat);
            if (i) leap = std::max(leap, std::abs(note.pitch - notes[i - 1].pitch));
            sounding += std::max(0., note.end() - std::max(until, note.beat)), until = std::max(until, note.end());
            bars[int(note.beat) / meter] += std::to_string(int(note.beat * 4) % (4 * meter)) + ":" + std::to_string(note.pitch) + " ";
        }
        std::set<std::string> different;
        for (auto& [bar, text] : bars) different.insert(text);
        const std::string range = high->pitch ? low->name() + "-" + high->name() : "";
        std::printf("  %-9s %5zu %8s %5d %5.0f%% %4zu/%-4zu", part.c_str(), notes.size(), range.c_str(), leap,
                    100 - 100 * sounding / beats, different.size(), bars.size());
        if (high->pitch) std::printf(" %8.0f%%", 100. * inside / double(notes.size()));
        if (high->pitch && alone && low->pitch >= 50) {
            for (const auto& note : notes)
                if (const double seconds = note.beats * beat_seconds; seconds > 0.25)
                    ++long_notes, clear += stands_out(sound, note.beat * beat_seconds, seconds, note.pitch);
            if (long_notes) std::printf(" %10d%%", 100 * clear / long_notes);
        }
        std::printf("\n");
        // After a long note that isn't in the chord, the tune must go on by a step.
        for (size_t i = 0; alone && high->pitch && i < notes.size(); ++i)
            if (notes[i].beats >= 1 && !fits(notes[i], notes[i].beat) && (i + 1 == notes.size() || std::abs(notes[i + 1].pitch - notes[i].pitch) > 2))
                complain("%s %s: %s hangs over the chord", part.c_str(), place(notes[i].beat).c_str(), notes[i].name().c_str());
    }
    check_phrases(parts, meter);
    std::ranges::sort(all, {}, &Heard::beat);
    std::set<std::string> said;
    for (size_t i = 0; i < all.size(); ++i)
        for (size_t k = i + 1; k < all.size() && all[k].beat < all[i].end() - 0.01; ++k) {
            const auto& [lower, upper] = all[i].pitch < all[k].pitch ? std::pair(all[i], all[k]) : std::pair(all[k], all[i]);
            const double beat = all[k].beat, together = std::min(all[i].end(), all[k].end()) - beat;
            const int apart = upper.pitch - lower.pitch;
            const bool foreign = !fits(lower, beat) || !fits(upper, beat);
            const std::string where = lower.part + " " + lower.name() + " and " + upper.part + " " + upper.name();
            const bool bites = apart % 12 == 1 && apart < 26 && (foreign ? together > 0.51 : together > 0.99 && apart > 1);
            if (bites && said.insert(where + place(beat)).second)
                complain("%s: %s clash for %.1f beats", place(beat).c_str(), where.c_str(), together);
            if (apart > 0 && apart < 5 && lower.pitch < 48 && together > 0.51 && said.insert(where).second)
                complain("%s: %s are muddy", place(beat).c_str(), where.c_str());
        }
}
}

int main(int count, char** names) {
    for (int i = 1; i < count; ++i) {
        const std::string name = names[i];
        const bool music = bool(std::ifstream(name + ".score"));
        const std::string file = name + (std::ifstream(name + ".ogg") ? ".ogg" : ".wav");
        const Recording sound = load(file);
        paint_spectrum(name, sound);
        std::printf("%s\n", names[i]);
        check_sound(file, sound, music);
        if (music) check_score(name, sound);
    }
    std::printf("%d to look at\n", complaints);
    return complaints != 0;
}
