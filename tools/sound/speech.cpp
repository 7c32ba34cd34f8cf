#include "speech.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <complex>
#include <cstring>
#include <fstream>
#include <numbers>
#include <stdexcept>
#include <string_view>
#include <flite/flite.h>
#include <kiss_fftr.h>
extern "C" {
#include <flite/cst_cg.h>
cst_voice* register_cmu_us_awb(const char*);
cst_voice* register_cmu_us_rms(const char*);
cst_voice* register_cmu_us_slt(const char*);
}

namespace {
constexpr struct { const char *word, *sounds; } NO_WORDS[] = {   // what no dictionary has
    {"Psst", "/p/s/s/t"}, {"Shh", "/sh/sh/sh"}, {"FWEEEE", "/f/w/iy1/iy1/iy1"}};

constexpr int SHAPES = 25, TONES = 5;
constexpr float LOOK = 0.005f;                     // seconds between two shapes of the mouth
constexpr float TONE_BANDS[TONES] = {500, 1500, 3000, 5000, 7000};   // their middles in Hz

struct Moment {                                    // a moment of speech
    double seconds = LOOK;
    float pitch = 0, gain = 1, force = 0;          // pitch 0: the vocal cords rest
    std::array<float, SHAPES> shape;               // of the mouth, as a mel-cepstrum
    std::array<float, TONES> tone;                 // the vocal cords' share of the sound in each band; the rest is breath
};

cst_voice* mouth(std::string_view name) {
    flite_init();
    return name == "slt" ? register_cmu_us_slt(nullptr) : name == "awb" ? register_cmu_us_awb(nullptr) : register_cmu_us_rms(nullptr);
}

cst_utterance* read(const std::string& sentence, cst_voice* voice) {
    cst_utterance* said = new_utterance();
    utt_set_input_text(said, sentence.c_str());
    utt_init(said, voice);
    default_tokenization(said);
    for (cst_item* word = relation_head(utt_relation(said, "Token")); word; word = item_next(word)) {
        std::string sounds = item_name(word);
        for (const auto& no_word : NO_WORDS)
            if (sounds == no_word.word) sounds = no_word.sounds;
        if (sounds[0] != '/') continue;
        std::ranges::replace(sounds, '/', ' ');
        item_set_string(word, "phones", sounds.c_str());
    }
    return utt_synth_tokens(said);
}

bool is_stressed(std::string_view word) { return word.size() > 1 && std::ranges::all_of(word, [](char c) { return c >= 'A' && c <= 'Z'; }); }

std::vector<Moment> moments_of(const std::string& sentence, const Speaker& who) {
    cst_voice* voice = mouth(who.mouth);
    cst_utterance* said = read(sentence, voice);
    cst_cg_db* model = val_cg_db(feat_val(voice->features, "cg_db"));
    const cst_track* tones = val_track(feat_val(said->features, "str_track"));
    cst_track* shapes = mlpg(val_track(feat_val(said->features, "param_track")), model);
    const bool calls = sentence.ends_with('!');

    std::vector<Moment> moments;
    int frame = 0;
    for (cst_item* sound = relation_head(utt_relation(said, "Segment")); sound; sound = item_next(sound)) {
        const float end = item_feat_float(sound, "end");
        const bool stressed = is_stressed(ffeature_string(sound, "R:SylStructure.parent.parent.R:Token.parent.name"));
        for (; frame < shapes->num_frames && float(frame) * LOOK < end; ++frame) {
            // Of the silence around the speech, only the moments are kept in which the mouth opens and shuts.
            if (!item_prev(sound) && float(frame) * LOOK < end - 0.06f) continue;
            if (!item_next(sound) && float(frame) * LOOK > item_feat_float(item_prev(sound), "end") + 0.08f) continue;
            const float* values = shapes->frames[frame];
            Moment& now = moments.emplace_back();
            now.seconds /= who.tempo * (stressed ? 0.75f : 1);
            now.gain = stressed ? 1.35f : 1;
            now.force = who.force + (calls ? 0.3f : 0) + (stressed ? 0.3f : 0);
            if (values[0] > 0) {
                const float melody = std::clamp(12 * std::log2(values[0] / model->f0_mean), -5.f, 7.f) * who.melody;
                now.pitch = who.pitch + melody * (calls ? 1.3f : 1) + (calls ? 1.5f : 0) + (stressed ? 3 : 0);
            }
            std::copy_n(values + 1, SHAPES, now.shape.begin());
            std::copy_n(tones->frames[frame], TONES, now.tone.begin());
        }
    }
    delete_track(shapes);
    delete_utterance(said);
    return moments;
}

bool asks_yes_or_no(const std::string& sentence) {
    const auto has = [&](const char* word) { return sentence.find(word) != sentence.npos; };
    return sentence.ends_with('?') && !has("Who") && !has("who") && !has("What") && !has("what");
}

void bend(std::vector<Moment>& moments, float fall, bool rises) {
    const std::vector<Moment> before = moments;
    for (size_t i = 0; i < moments.size(); ++i) {
        float sum = 0, count = 0;                  // the model's melody has steps
        for (size_t k = i > 4 ? i - 4 : 0; k <= i + 4 && k < before.size(); ++k)
            if (before[k].pitch) sum += before[k].pitch, ++count;
        if (moments[i].pitch) moments[i].pitch = sum / count;
        const float place = float(i) / float(moments.size()), end = std::max(0.f, 1 - float(moments.size() - i) / 60);
        if (moments[i].pitch) moments[i].pitch += fall * (0.5f - place) + (rises ? 7 * end : 0);
        moments[i].gain *= std::min(1.f, float(moments.size() - 1 - i) / 10);
    }
}

// Makes each swing of the vocal cords by itself, or 4 ms of breath alone, and adds it to those before.
class Throat {
public:
    explicit Throat(const Speaker& who) : _who(who), _waves(BINS) {
        for (int bin = 0; bin < BINS; ++bin) {
            const double turn = std::numbers::pi * double(std::min(_hertz(bin), HIGHEST)) / 8000;
            // The frequency scale of the mouth's shapes.
            const double bent = turn + 2 * std::atan2(0.42 * std::sin(turn), 1 - 0.42 * std::cos(turn));
            // Vocal cords open slowly and shut at once.
            for (int i = 0; i < SHAPES; ++i) _waves[bin][i] = std::polar(1., (i == 1 ? 1 : -i) * bent);
        }
    }
    ~Throat() { kiss_fftr_free(_to_bins), kiss_fftr_free(_to_wave); }

    void sound(const std::vector<Moment>& moments, Tape& out, double seconds) {
        double at = seconds * RATE, begin = at;
        for (size_t i = 0; i + 1 < moments.size();) {
            const double length = moments[i].seconds * RATE;
            if (at >= begin + length) { begin += length, ++i; continue; }
            at += _swing(moments[i], moments[i + 1], float((at - begin) / length), out, at);
        }
    }

private:
    static constexpr int SIZE = 2048, BINS = SIZE / 2 + 1;
    static constexpr int AHEAD = 300;              // vocal cords begin to open this many samples before they shut
    static constexpr float HIGHEST = 6800;         // Hz; the mouths were recorded up to here

    // The frequency in Flite's mouth. The highest frequencies stay as they are: they hiss at the teeth, and teeth are
    // alike.
    float _hertz(int bin) const {
        const float hertz = float(bin) * RATE / SIZE, knee = 3000;
        if (hertz > 8000) return hertz;
        return hertz < knee ? hertz * _who.size : std::lerp(knee * _who.size, 8000.f, (hertz - knee) / (8000 - knee));
    }

    double _period(float pitch, double seconds) {  // in samples
        if (!pitch) return 0.004 * RATE;
        const auto wave = [&](double hertz) { return float(std::sin(2 * std::numbers::pi * hertz * seconds)); };
        pitch += 0.08f * (wave(12.7) + wave(7.1) + wave(4.7));   // nobody holds a pitch exactly
        pitch += _who.tremble * wave(5.3) + 0.8f * _who.gravel * _dice();
        return RATE / 440. * std::exp2((69 - pitch) / 12);
    }

    double _swing(const Moment& now, const Moment& next, float share, Tape& out, double at) {
        const bool sounds = now.pitch;
        const double period = _period(sounds && next.pitch ? std::lerp(now.pitch, next.pitch, share) : now.pitch, at / RATE);
        std::array<float, SIZE> wave{};
        for (int i = 0; i < int(period); ++i) wave[i] = 1.7f * _dice();
        std::array<kiss_fft_cpx, BINS> breath, sound;
        kiss_fftr(_to_bins, wave.data(), breath.data());

        std::array<float, SHAPES> shape;
        for (int i = 0; i < SHAPES; ++i) shape[i] = std::lerp(now.shape[i], next.shape[i], share) * (i < 2 ? 1 : 1.1f);   // a little clearer
        const float force = now.force * (sounds ? 1 : 0.5f);   // shouting comes from the vocal cords, not from the breath
        const float push = float(std::sqrt(period)) * ((_odd = !_odd) ? 1 - 0.6f * _who.gravel : 1);
        const double late = 2 * std::numbers::pi / SIZE * (at - std::floor(at) + AHEAD);
        for (int bin = 0; bin < BINS; ++bin) {
            const float hertz = _hertz(bin), above = std::max(0.f, hertz / HIGHEST - 1);
            std::complex<float> level = force * std::min(hertz / 4000, 1.f) - 4 * above;
            for (int i = 0; i < SHAPES; ++i) level += shape[i] * _waves[bin][i];
            const float cords = sounds ? _tone(now, hertz) * (1 - _who.breath * std::min(1.f, 0.3f + hertz / 3000)) : 0;
            const std::complex<float> air = cords * push + (1 - cords * cords) * std::complex(breath[bin].r, breath[bin].i);
            const std::complex<float> heard = air * std::polar(std::exp(level.real()), level.imag() - float(late * bin));
            sound[bin] = {heard.real(), heard.imag()};
        }
        sound[0].i = sound[BINS - 1].i = 0;
        kiss_fftri(_to_wave, sound.data(), wave.data());
        const float gain = std::lerp(now.gain, next.gain, share) / 32768 / SIZE;
        const size_t first = size_t(at), count = std::min<size_t>(SIZE, out.left.size() - first);
        for (size_t i = 0; i < count; ++i) out.left[first + i] += wave[i] * gain;
        return period;
    }

    static float _tone(const Moment& now, float hertz) {
        int band = 1;
        while (band < TONES - 1 && hertz > TONE_BANDS[band]) ++band;
        const float share = (hertz - TONE_BANDS[band - 1]) / (TONE_BANDS[band] - TONE_BANDS[band - 1]);
        return std::clamp(std::lerp(now.tone[band - 1], now.tone[band], std::clamp(share, 0.f, 1.f)), 0.f, 1.f);
    }

    const Speaker _who;
    std::vector<std::array<std::complex<float>, SHAPES>> _waves;
    kiss_fftr_cfg _to_bins = kiss_fftr_alloc(SIZE, 0, nullptr, nullptr), _to_wave = kiss_fftr_alloc(SIZE, 1, nullptr, nullptr);
    Dice _dice;
    bool _odd = false;
};
}

Tape speak(const std::string& sentences, const Speaker& who, float fall) {
    std::vector<std::vector<Moment>> said;
    double seconds = 0.05;
    for (size_t start = 0, end; start < sentences.size(); start = end + 2) {
        end = std::min(sentences.find_first_not_of(".!?:", sentences.find_first_of(".!?:", start)), sentences.size()) - 1;
        const std::string sentence = sentences.substr(start, end + 1 - start);
        bend(said.emplace_back(moments_of(sentence, who)), fall, asks_yes_or_no(sentence));
        said.back().back().seconds += end + 1 < sentences.size() ? 0.16 / who.tempo : 0;
        for (const auto& moment : said.back()) seconds += moment.seconds;
    }
    Tape out(seconds);
    Throat throat(who);
    double at = 0;
    for (const auto& moments : said) {
        throat.sound(moments, out, at);
        for (const auto& moment : moments) at += moment.seconds;
    }
    out.right = out.left;
    return out;
}

void save_voice(const Tape& tape, const std::string& path) {
    Tape low = tape;
    filter(low, Pass::high, 70);                   // vocal cords push the air one way: removes that offset
    for (int i = 0; i < 2; ++i) filter(low, Pass::low, 9500);
    std::vector<int16_t> samples;
    for (size_t i = 0; i < low.left.size(); i += 2)
        samples.push_back(int16_t(std::lround(std::clamp((low.left[i] + low.right[i]) / 2, -1.f, 1.f) * 32767)));
    const auto louder = [](int level) { return [level](int16_t sample) { return std::abs(sample) > level; }; };
    samples.erase(std::ranges::find_if(samples.rbegin(), samples.rend(), louder(60)).base(), samples.end());
    samples.erase(samples.begin(), std::ranges::find_if(samples, louder(150)));   // no silence before a cry
    const size_t fade = std::min<size_t>(samples.size(), RATE / 2 / 500);   // 2 ms
    for (size_t i = 0; i < fade; ++i) samples[samples.size() - 1 - i] = int16_t(samples[samples.size() - 1 - i] * int(i) / int(fade));

    std::ofstream file(path, std::ios::binary);
    write_wav(samples, 1, RATE / 2, file);
    if (!file.flush()) throw std::runtime_error("cannot write " + path);
}
