// Turns patterns and chords into notes, and mixes the song.
#include "synth.h"
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <stdexcept>

namespace {
int pitch_class(const std::string& name, size_t& at) {   // "f#", "Bb"; moves `at` behind the name
    static const std::string LETTERS = "c d ef g a b";
    int pitch = int(LETTERS.find(char(std::tolower(name.at(at)))));
    if (pitch < 0) throw std::runtime_error("no pitch: " + name);
    for (++at; at < name.size() && (name[at] == '#' || name[at] == 'b'); ++at) pitch += name[at] == '#' ? 1 : 11;
    return pitch % 12;
}
bool in_key(int pitch, int sharps) { return 0b101010110101 >> ((pitch + 5 * sharps) % 12) & 1; }
// The same tone in the first octave from `lowest` up.
int above(int lowest, int pitch) { return lowest + ((pitch - lowest) % 12 + 12) % 12; }

Chord read_chord(const std::string& name, int sharps) {
    size_t at = 0;
    Chord chord{0, 0, pitch_class(name, at), 0, {}, {}};
    const size_t slash = std::min(name.find('/'), name.size());
    const std::string kind = name.substr(at, slash - at);
    chord.bass = slash < name.size() ? pitch_class(name, ++(at = slash)) : chord.root;
    for (int i = 0, pitch = 0; i < 7; ++i, ++pitch) {
        while (!in_key(chord.root + pitch, sharps) && i) ++pitch;
        chord.steps[i] = pitch;
    }
    const auto has = [&](const char* sign) { return kind.find(sign) != std::string::npos; };
    const bool major7 = has("maj"), minor = kind.starts_with("m") && !major7, added = has("add");
    chord.steps[2] = has("sus4") ? 5 : has("sus2") ? 2 : minor || has("dim") ? 3 : 4;
    chord.steps[4] = has("b5") || has("dim") ? 6 : 7;
    std::vector<int> degrees = {2};
    if (!added && (has("7") || has("9") || has("13"))) chord.steps[6] = major7 ? 11 : 10, degrees.push_back(6);
    if (has("9")) chord.steps[1] = 2, degrees.push_back(1);
    if (has("6") || has("13")) chord.steps[5] = 9, degrees.push_back(5);
    for (int degree : {4, 0}) degrees.push_back(degree);
    for (int degree : degrees) chord.tones.push_back((chord.root + chord.steps[degree]) % 12);
    return chord;
}

// Of all ways to lay the chord between low and high, the one nearest to the chord before it.
std::vector<int> lay(const Chord& chord, int low, int high, const std::vector<int>& before) {
    const std::vector<int> tones(chord.tones.begin(), chord.tones.begin() + std::min(chord.tones.size(), before.size()));
    std::vector<int> best;
    double least = 1e9;
    for (int way = 0; way < 1 << (2 * tones.size()); ++way) {
        std::vector<int> pitches;
        for (size_t i = 0; i < tones.size(); ++i) pitches.push_back(above(low, tones[i]) + 12 * (way >> 2 * i & 3));
        std::ranges::sort(pitches);
        if (pitches.back() > high) continue;
        double cost = pitches[0] % 12 == (chord.root + 2) % 12 ? 8 : 0;   // a ninth is a bad lowest tone
        for (size_t i = 0; i < pitches.size(); ++i) {
            cost += std::abs(pitches[i] - before[i]);
            if (const int gap = i ? pitches[i] - pitches[i - 1] : 5; gap < 2 || gap > 9) cost += 4;
            for (size_t k = 0; k < i; ++k) if (pitches[i] - pitches[k] == 13) cost += 12;   // minor ninths sound harsh
        }
        // The highest tone keeps its distance.
        if (pitches.size() > 1 && pitches.back() - pitches[pitches.size() - 2] < 3) cost += 2;
        if (cost < least) least = cost, best = pitches;
    }
    return best;
}
}

Song::Song(double beats_per_minute, int bars, int sharps, const Plan& chords, int beats_a_bar)
    : _tempo(beats_per_minute), _bars(bars), _sharps(sharps), _meter(beats_a_bar),
      _sum(seconds(bars * beats_a_bar), bars), _room(_sum) {
    _score << "meter: " << beats_a_bar << '\n';
    for (size_t row = 0; row < chords.size(); ++row) {
        std::istringstream text(chords[row].second);
        const std::vector<std::string> words(std::istream_iterator<std::string>(text), {});
        const int end = row + 1 < chords.size() ? chords[row + 1].first : bars + 1;
        for (int bar = chords[row].first; bar < end; ++bar) {
            std::string word = words[size_t(bar - chords[row].first) % words.size()], name;
            const double beats = double(beats_a_bar) / double(1 + std::ranges::count(word, ','));
            std::istringstream names(word);
            for (double beat = (bar - 1) * beats_a_bar; std::getline(names, name, ','); beat += beats) {
                Chord chord = read_chord(name, sharps);
                chord.beat = beat, chord.beats = beats;
                _score << "chord: " << beat << ' ' << beats << ' ' << chord.bass;
                for (int tone : chord.tones) _score << ' ' << tone;
                _score << '\n';
                _chords.push_back(chord);
            }
        }
    }
}

const Chord& Song::_chord(double beat) const {
    beat = std::fmod(beat, _bars * _meter);
    return *std::prev(std::ranges::upper_bound(_chords, beat + 0.01, {}, &Chord::beat));
}

void Song::_each_step(const Plan& plan, const Step& act) const {
    for (size_t row = 0; row < plan.size(); ++row) {
        std::string signs = plan[row].second;
        std::erase(signs, ' ');
        const double from = (plan[row].first - 1) * _meter, to = (row + 1 < plan.size() ? plan[row + 1].first - 1 : _bars) * _meter;
        for (size_t i = 0; !signs.empty() && from + double(i) / 4 < to; ++i) {
            const char sign = signs[i % signs.size()];
            if (sign == '.' || sign == '-') continue;
            size_t held = 1;
            while (signs[(i + held) % signs.size()] == '-' && from + double(i + held) / 4 < to) ++held;
            act(from + double(i) / 4, double(held) / 4, sign);
        }
    }
}

Notes Song::tune(const Plan& plan) const {
    Notes notes;
    for (const auto& [bar, text] : plan) {
        double beat = (bar - 1) * _meter;
        std::istringstream words(text);
        for (std::string word; words >> word;) {
            if (word == "|" && std::fmod(beat + 0.001, _meter) > 0.01) throw std::runtime_error("bar does not add up: " + text);
            if (word == "|") continue;
            const size_t colon = word.find(':');
            const double beats = std::stod(word.substr(colon + 1)) / 4;
            size_t at = 0;
            if (word[0] != '-') {
                const int name = pitch_class(word, at), pitch = name + 12 * (word.at(at) - '0' + 1);
                const float natural = std::clamp(0.76f + 0.012f * float(pitch - 69), 0.6f, 0.95f);   // higher is louder
                notes.push_back({beat, beats, float(pitch), word.back() == '!' ? 1 : word.back() == ',' ? 0.5f : natural});
            }
            beat += beats;
        }
    }
    return notes;
}

Notes Song::figure(const Plan& plan, int lowest) const {
    Notes notes;
    _each_step(plan, [&](double beat, double beats, char sign) {
        const Chord& chord = _chord(beat);
        const int bass = above(lowest, chord.bass);
        int pitch;
        if (sign == '<' || sign == '>') {          // a step of the scale before the next chord's bass
            const int way = sign == '<' ? 1 : -1, next = above(lowest, _chord(chord.beat + chord.beats).bass);
            pitch = next + way;
            while (!in_key(pitch, _sharps)) pitch += way;
        } else {
            const int degree = (sign <= '9' ? sign - '0' : sign - 'a' + 10) - 1;
            pitch = (degree % 7 ? above(bass, chord.root + chord.steps[degree % 7]) : bass) + degree / 7 * 12;
        }
        const int step = int(beat * 4) % 4;        // notes on the beat are louder
        notes.push_back({beat, beats, float(pitch), step == 0 ? 0.9f : step == 2 ? 0.78f : 0.56f});
    });
    return notes;
}

Notes Song::chords(const Plan& plan, int low, int high, int voices) const {
    Notes notes;
    std::vector<int> before;
    for (int i = 0; i < voices; ++i) before.push_back(low + (high - low) * (2 * i + 1) / (2 * voices));
    _each_step(plan, [&](double beat, double beats, char sign) {
        for (double end = beat + beats; beat < end - 0.01;) {   // a held chord moves on with the harmony
            const Chord& chord = _chord(beat);
            const auto pitches = lay(chord, low, high, before);
            std::ranges::copy(pitches, before.begin());
            const double until = std::min(end, chord.beat + chord.beats);
            for (int pitch : pitches) {
                const auto sounds = [&](const Note& note) { return note.pitch == pitch && note.beat + note.beats > beat - 0.01; };
                const auto same = std::ranges::find_if(notes, sounds);
                if (sign == '=' && same != notes.end()) same->beats += until - beat;
                else notes.push_back({beat, until - beat, float(pitch), sign == '=' ? 0.8f : float(sign - '0') / 9});
            }
            beat = until;
        }
    });
    return notes;
}

Notes Song::beats(const Plan& plan) const {
    Notes notes;
    _each_step(plan, [&](double beat, double beats, char sign) { notes.push_back({beat, beats, 0, float(sign - '0') / 9}); });
    return notes;
}

Tape Song::play(const std::string& part, const Notes& notes, const Instrument& instrument, const Curve& bright) {
    Tape tape(seconds(_bars * _meter), _bars);
    Note last{};
    for (Note note : notes) {
        _score << part << ": " << note.beat << ' ' << note.beats << ' ' << note.pitch << '\n';
        if (last.beat + last.beats > note.beat - 0.01 && last.beat < note.beat) note.from = last.pitch;
        last = note;
        note.bright += bright.at(note.beat / _meter + 1, _bars);
        note.force *= 1 + 0.06f * _dice();
        const double start = seconds(note.beat + (std::lround(note.beat * 4) % 2 ? swing / 4 : 0)) + loose * _dice();
        tape.add(instrument(note, seconds(note.beats), _dice), start);
    }
    return tape;
}

void Song::duck(Tape& tape, const Notes& kicks, float depth, double recovery) const {
    const size_t size = tape.left.size(), dip = size_t(0.004 * RATE), length = size_t(recovery * RATE);
    for (const auto& kick : kicks)
        for (size_t i = 0; i < dip + length; ++i) {
            const size_t at = (size_t(seconds(kick.beat) * RATE) + size - dip + i) % size;
            const float share = i < dip ? float(i) / float(dip) : 1 - float(i - dip) / float(length);
            const float gain = 1 - depth * kick.force * share * share * (3 - 2 * share);
            tape.left[at] *= gain, tape.right[at] *= gain;
        }
}

void Song::mix(const Tape& tape, float lufs, float room, float pan) {
    const float gain = std::pow(10.f, (lufs - loudness(tape)) / 20);
    _sum.add(tape, 0, gain, pan);
    _room.add(tape, 0, gain * room, pan);
}

void Song::finish(const std::string& path, float lufs, const Room& room) {
    _sum.add(reverb(_room, room));
    level(_sum, dynamics);
    filter(_sum, Pass::high, 28);
    filter(_sum, Pass::bell, 650, 0, -3.5f);        // the mix is too full around 650 Hz
    to_loudness(_sum, lufs);
    save(_sum, path);
    if (const char* score = std::getenv("SCORE")) std::ofstream(score) << _score.str();
}
