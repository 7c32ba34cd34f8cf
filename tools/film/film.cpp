#include "film.h"

#include <filesystem>

#include "files.h"
#include "people.h"

// ---- What a clip tells ----

void Cartoon::cut(const std::string& place, uint32_t light) {
    cut(picture(has_file("stage_" + place) ? "stage_" + place : place), light);
}
void Cartoon::cut(const Image& place, uint32_t light) {
    const Cel drawn(place);
    cut(drawn.part(1, 1, drawn.w - 2, drawn.h - 2), light);
}
// With one pixel more on each side, since a cel's edges fade when it is drawn
void Cartoon::cut(const Cel& ground, uint32_t light) {
    _shots.push_back(
        {.from = _now, .ground = ground.part(-1, -1, ground.w + 2, ground.h + 2), .light = on_screen(light)});
}

template <class T>
T& Cartoon::add(std::unique_ptr<T> thing) {
    T& added = *thing;
    _shots.back().things.push_back(std::move(thing));
    return added;
}
Actor& Cartoon::enter(const std::string& who, float x, float tall, float feet) {
    Actor& actor = add(std::make_unique<Actor>(*this, who, V2{x, feet}, tall));
    actor._sharp = sharp();
    return actor;
}
Thing& Cartoon::scenery(const Prop& prop) {
    Sketch s(int(FILM_W * sharp()), int(FILM_H * sharp()), Place{}.scaled(sharp()), 2);
    s.line = 3, s.shade = 6, s.cast = 4;
    prop(s, Place{});
    return add(std::make_unique<Thing>(_now, V2{}, Cel(s), sharp()));
}
Sketch& Cartoon::paper(float zoom) {
    const int wide = int(2 * ROOM.x * zoom), high = int((ROOM.y + 60) * zoom);
    return _papers.try_emplace(zoom, wide, high, Place{ROOM * zoom}.scaled(zoom), zoom > 1.2f ? 2 : 3).first->second;
}
Thing& Cartoon::put(const Prop& prop, V2 at, float tall) {
    const float zoom = tall / 150 * sharp();
    Sketch& s = paper(zoom);
    s.line = 1.8f, s.shade = 3.8f, s.cast = 2;
    prop(s, Place{});
    return add(std::make_unique<Thing>(_now, at, Cel(s, ROOM * zoom), sharp()));
}
Thing& Cartoon::put(const Image& drawing, V2 middle, float wide) {
    const Image scaled = drawing.scaled(int(wide), int(wide * float(drawing.h) / float(drawing.w)));
    return add(std::make_unique<Thing>(_now, middle, Cel(scaled, V2{float(scaled.w), float(scaled.h)} * 0.5f)));
}
Thing& Cartoon::write(const std::string& word, V2 middle, int size, uint32_t colour, int outline) {
    Cel cel = letters(word, size, colour);
    if (outline) {
        const Cel ink = letters(word, size, INK);
        Cel both(cel.w + 2 * outline, cel.h + 2 * outline);
        for (int i = 0; i < 16; ++i)
            ink.lay(both,
                Place{turn(V2{float(outline), 0}, float(i) * PI / 8) + V2{float(outline), float(outline + size)}});
        cel.lay(both, Place{{float(outline), float(outline + size)}});
        cel = std::move(both);
    }
    cel.origin = {float(cel.w) / 2, float(size) * 0.64f};
    return add(std::make_unique<Thing>(_now, middle, std::move(cel)));
}
Thing& Cartoon::lamp(V2 at, uint32_t colour, float reach) {
    return add(std::make_unique<Thing>(_now, at, Cel{})).shine(colour, reach);
}

namespace {

class Burst : public Thing {   // a strip of square pictures, 20 a second
public:
    Burst(const double& now, V2 at, const std::string& kind, float side)
        : Thing(now, at, {}), _from(now), _strip(picture("fx_" + kind)) {
        _size = side / float(_strip.h);
    }

private:
    double _from;
    Cel _strip;
    void draw(Cel& frame, const Place& camera, double time) override {
        const int i = int((time - _from) * 20 + 0.01), side = _strip.h;
        if (i < 0 || i >= _strip.w / side) return;
        _drawing = _strip.part(i * side, 0, side, side);
        Thing::draw(frame, camera, time);
    }
};

}   // namespace

void Cartoon::burst(const std::string& kind, V2 at, float side) {
    add(std::make_unique<Burst>(_now, at, kind, side)).layer(1);
}

void Cartoon::camera(V2 middle, float zoom, double seconds, Ease ease) {
    Shot& shot = _shots.back();
    shot.middle.add(_now, seconds, middle, ease), shot.zoom.add(_now, seconds, zoom, ease);
    shot.sharp = std::max(shot.sharp, zoom);
}
void Cartoon::shake(float pixels, double seconds) {
    _shots.back().shake.add(_now, 0, pixels, Ease::even), _shots.back().shake.add(_now + 0.01, seconds, 0, Ease::even);
}

void Cartoon::tell(const std::string& text, std::optional<V2> balloon) { speak(nullptr, text, balloon); }
void Cartoon::speak(Actor* who, const std::string& text, std::optional<V2> at) {
    Tape voice = ::speak(text, speaker_of(who ? who->_name : "narrator"));
    to_loudness(voice, -18);
    const double spoken = double(voice.left.size()) / RATE, read = 0.5 + 0.045 * double(text.size());
    if (who) {
        const size_t part = RATE / FPS;
        std::vector<float> loud;
        for (size_t i = 0; i + part <= voice.left.size(); i += part) {
            float sum = 0;
            for (size_t k = i; k < i + part; ++k) sum += voice.left[k] * voice.left[k];
            loud.push_back(std::sqrt(sum));
        }
        const float most = loud.empty() ? 1 : *std::ranges::max_element(loud);
        for (float& level : loud) level = level > 0.5f * most ? 0.75f : level > 0.15f * most ? 0.35f : 0;
        who->_lines.push_back({_now, std::move(loud)});
    }
    auto& balloons = _shots.back().balloons;
    if (!balloons.empty()) balloons.back().until = std::min(balloons.back().until, _now);
    balloons.push_back({_now, _now + std::max(spoken, read) + 0.5, who, text, at});
    _sounds.push_back({_now, std::move(voice)});
    _now += std::max(spoken, read);
}

void Cartoon::sound(const Recipe& recipe, float db) {
    Effect effect(recipe.seconds);
    recipe.play(effect);
    filter(effect.tape, Pass::high, 35);
    to_loudness(effect.tape, recipe.lufs + db);
    const float end = float(recipe.seconds);
    level(effect.tape, {{end * 0.75f, 0}, {end, -60}});
    _sounds.push_back({_now, std::move(effect.tape)});
}
void Cartoon::music(const Mood& mood) { _music.push_back({_now, &mood}); }

// ---- Sound ----

Tape Cartoon::mix_sound() const {
    Tape all(_now);   // first the music alone
    for (size_t i = 0; i < _music.size(); ++i) {
        const Mood& mood = *_music[i].mood;
        const double seconds = (i + 1 < _music.size() ? _music[i + 1].from : _now) - _music[i].from;
        if (mood.parts.empty() || seconds < 0.1) continue;
        Effect band(seconds + 0.3);
        for (const Part& part : mood.parts) {
            double length = 0;
            std::istringstream words(part.notes);
            for (std::string word; words >> word;)
                length += std::stod(word.substr(word.find(':') + 1)) * mood.sixteenth;
            for (double at = 0; at < seconds; at += length)
                band.line(part.player, at, mood.sixteenth, part.notes, part.gain, part.pan);
        }
        band.room(0.2f, {.seconds = 1.2f, .delay = 0.012f});
        to_loudness(band.tape, mood.lufs);
        level(band.tape, {{float(seconds) - 0.1f, 0}, {float(seconds) + 0.25f, -60}});
        all.add(band.tape, _music[i].from);
    }
    for (const Heard& heard : _sounds) {
        const size_t from = size_t(heard.at * RATE),
                     count = heard.hush ? std::min(heard.tape.left.size(), all.left.size() - from) : 0;
        for (size_t i = 0; i < count; ++i) {
            const float share = clamp01(std::min(float(i) / (0.08f * RATE), float(count - i) / (0.4f * RATE))),
                        gain = std::pow(10.f, -heard.hush * share / 20);
            all.left[from + i] *= gain, all.right[from + i] *= gain;
        }
    }
    for (const Heard& heard : _sounds) all.add(heard.tape, heard.at);
    to_loudness(all, -18, -2);
    return all;
}

// ---- Pictures ----

namespace {

void fill(Cel& frame, float left, float top, float wide, float high, uint32_t colour, float strength) {
    const uint32_t a = uint32_t(255 * strength);
    for (int y = std::max(0, int(top)); y < std::min(frame.h, int(top + high)); ++y)
        for (int x = std::max(0, int(left)); x < std::min(frame.w, int(left + wide)); ++x) {
            uint32_t& c = frame.px[size_t(y * frame.w + x)];
            uint32_t out = 0xff000000;
            for (int i = 0; i < 24; i += 8) out |= ((c >> i & 255) * (255 - a) + (colour >> i & 255) * a) / 255 << i;
            c = out;
        }
}

// Snow or rain: near flakes and drops are larger and faster.
void fall_down(Cel& frame, double time, float amount, bool rain) {
    for (int i = 0; i < int(amount * (rain ? 160 : 110)); ++i) {
        const float near = chance(i, 1), speed = rain ? 900 + 600 * near : 50 + 130 * near, t = float(time);
        const float y = std::fmod(chance(i, 2) * 760 + t * speed, 760.f) - 30;
        const float x =
            std::fmod(chance(i, 3) * 1320 + t * (rain ? -120 : 22 * sine(t + float(i))) + 2640, 1320.f) - 20;
        const float side = 2 + 5 * near * near;
        rain ? fill(frame, x, y, 1.5f + near, 18 + 26 * near, 0xe8c8b0, 0.35f)
             : fill(frame, x, y, side, side, 0xfff4ec, 0.5f + 0.4f * near);
    }
}

struct Glow {
    V2 at;
    Col colour;
    float reach;
};
// Lights a frame: every colour is multiplied, and near lamps a little light is added.
void shade(Cel& frame, Col ambient, const std::vector<Glow>& glows) {
    if (glows.empty() && std::min({ambient.r, ambient.g, ambient.b}) > 0.995f) return;
    constexpr int STEP = 16, COLS = FILM_W / STEP + 1, CHANNELS = 4 * FILM_W;
    std::vector<uint16_t> above(2 * CHANNELS), below(above);   // what multiplies (128 is 1), then what is added
    const auto look = [&](int y, std::vector<uint16_t>& out) {
        std::array<Col, COLS> times, plus;
        for (int i = 0; i < COLS; ++i) {
            times[size_t(i)] = ambient, plus[size_t(i)] = {0, 0, 0, 0};
            for (const Glow& g : glows) {
                const float d = length(V2{float(i * STEP), float(y)} - g.at) / g.reach;
                if (d >= 1) continue;
                const float k = 1 - d * d;
                times[size_t(i)] = times[size_t(i)] + g.colour * (0.95f * k * k),
                plus[size_t(i)] = plus[size_t(i)] + g.colour * (0.24f * k * k * k * k * k * k);
            }
        }
        for (int x = 0; x < FILM_W; ++x) {
            const size_t i = size_t(x / STEP);
            const float t = float(x % STEP) / STEP;
            const Col m = mix(times[i], times[i + 1], t), p = mix(plus[i], plus[i + 1], t);
            const float levels[]{m.r, m.g, m.b, 1, p.r, p.g, p.b, 0};
            for (size_t k = 0; k < 4; ++k)
                out[size_t(4 * x) + k] = uint16_t(std::min(levels[k] * 128, 250.f)),
                                    out[size_t(CHANNELS + 4 * x) + k] = uint16_t(clamp01(levels[k + 4]) * 255);
        }
    };
    std::array<uint16_t, 2 * CHANNELS> row;
    look(0, below);
    for (int y = 0; y < FILM_H; ++y) {
        const uint16_t part = uint16_t(y % STEP), rest = uint16_t(STEP - part);
        if (part == 0) std::swap(above, below), look(y + STEP, below);
        const uint16_t *high = above.data(), *low = below.data();
        for (uint32_t i = 0; i < 2 * CHANNELS; ++i)
            row[i] = uint16_t(uint16_t(high[i] * rest) + uint16_t(low[i] * part)) / STEP;
        uint8_t* bytes = reinterpret_cast<uint8_t*>(&frame.px[size_t(y * FILM_W)]);
        // Everything fits into 16 bits, so that the processor does eight at once.
        for (uint32_t i = 0; i < CHANNELS; ++i) {
            const int16_t lit = int16_t(uint16_t(uint16_t(bytes[i] * row[i]) >> 7) + row[CHANNELS + i]);
            bytes[i] = uint8_t(std::min<int16_t>(lit, 255));
        }
    }
}

Path rounded(V2 half, float corner) {
    Path out;
    for (int i = 0; i < 32; ++i) {
        const V2 d = turn({1, 0}, 2 * PI * (float(i) + 0.5f) / 32);
        out.push_back(
            {std::copysign(half.x - corner, d.x) + d.x * corner, std::copysign(half.y - corner, d.y) + d.y * corner});
    }
    return out;
}

constexpr int LETTERS = 40, LINE = 46;
std::vector<std::string> broken(const std::string& text, float widest) {
    std::vector<std::string> lines{""};
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        std::string& line = lines.back();
        if (line.empty()) line = word;
        else if (float(letters(line + " " + word, LETTERS, 0).w) <= widest) line += " " + word;
        else lines.push_back(word);
    }
    return lines;
}
struct Speech {
    std::vector<Cel> lines;
    V2 half;   // of the balloon
};
Speech set(const std::string& text, float widest, uint32_t ink) {
    auto lines = broken(text, widest);
    // Breaks the text into as many lines, but of similar length.
    for (float width = widest * 0.9f; lines.size() > 1; width *= 0.9f) {
        auto closer = broken(text, width);
        if (closer.size() > lines.size()) break;
        lines = std::move(closer);
    }
    Speech out;
    int wide = 0;
    for (const std::string& line : lines)
        out.lines.push_back(letters(line, LETTERS, ink)), wide = std::max(wide, out.lines.back().w);
    out.half = {float(wide) / 2 + 34, float(lines.size()) * LINE / 2 + 20};
    return out;
}

}   // namespace

void Cartoon::draw(Cel& frame, Shot& shot, double time) {
    const float shaken = shot.shake.at(time), zoom = shot.zoom.at(time) * (1 + shaken / 300);
    V2 middle = shot.middle.at(time);
    const V2 half = V2{FILM_W / 2.f, FILM_H / 2.f} * (1 / zoom);
    const int beat = int(time * FPS + 0.5);
    middle = middle + V2{chance(beat, 1) - 0.5f, chance(beat, 2) - 0.5f} * (2 * shaken);
    middle = {std::clamp(middle.x, half.x, FILM_W - half.x), std::clamp(middle.y, half.y, FILM_H - half.y)};
    const Place camera = Place{V2{FILM_W / 2.f, FILM_H / 2.f} - middle * zoom}.scaled(zoom);

    if (shot.seen.px.empty() || length(camera.o - shot.seen_from.o) > 0.01f
        || std::fabs(camera.x.x - shot.seen_from.x.x) > 1e-5f) {
        shot.seen = Cel(FILM_W, FILM_H, 0xff000000), shot.seen_from = camera;
        shot.ground.lay(
            shot.seen, camera.moved({FILM_W / 2.f, FILM_H / 2.f}).scaled(float(FILM_H) / float(shot.ground.h - 2)));
    }
    frame = shot.seen;
    std::vector<Thing*> things;
    for (const auto& thing : shot.things) things.push_back(thing.get());
    std::ranges::stable_sort(things, {}, &Thing::_layer);
    std::vector<Glow> glows;
    for (Thing* thing : things) {
        if (thing->_born > time + 1e-6) continue;
        if (thing->_layer < 2) thing->draw(frame, camera, time);
        if (const float reach = thing->_reach.at(time) * thing->_seen.at(time); reach > 1)
            glows.push_back({camera(thing->at(time)), thing->_light, reach * zoom});
    }
    if (shot.snow > 0) fall_down(frame, time, shot.snow, false);
    if (shot.rain > 0) fall_down(frame, time, shot.rain, true);
    shade(frame, shot.light.at(time), glows);
    for (Thing* thing : things)
        if (thing->_layer >= 2 && thing->_born <= time + 1e-6) thing->draw(frame, camera, time);
    for (Balloon& balloon : shot.balloons) {
        if (balloon.from > time + 1e-6 || time >= balloon.until) continue;
        if (balloon.drawing.px.empty()) draw(balloon, camera, time);
        const int age = int((time - balloon.from) * FPS + 0.01);
        balloon.drawing.lay(frame, Place{*balloon.at}.scaled(age == 0 ? 0.6f : age == 1 ? 1.06f : 1));
    }
}

void Cartoon::draw(Balloon& b, const Place& camera, double time) {
    const bool dark = b.who && b.who->_name == "vanta";   // Vanta is dark, and so are her balloons
    const uint32_t paper = !b.who ? 0xffe9b0 : dark ? 0x2a1a4c : 0xfffdf6, ink = dark ? 0xf0e0f0 : INK;
    const Speech speech = set(b.text, b.who ? 430 : 900, ink);
    const V2 half = speech.half;
    V2 mouth{}, at{FILM_W / 2.f, FILM_H - half.y - 26};
    if (b.who) {
        const V2 head = camera(b.who->head(time));
        const float unit = b.who->_tall / 150 * b.who->_figure->build.head * camera.x.x;
        const float way = head.x < FILM_W / 2.f ? 1 : -1;   // toward the middle, where there is room
        at = head + V2{way * 0.5f * half.x, -half.y - 44 - unit};
        mouth = head + V2{way * unit * 0.7f, -unit * 0.5f};
        if (at.y < half.y + 16)
            at = {head.x + way * (half.x + 1.9f * unit + 30), head.y + unit * 0.2f},
            mouth = head + V2{way * unit * 1.5f, unit * 1.2f};
    }
    if (b.at) at = *b.at;
    at = {std::clamp(at.x, half.x + 20, FILM_W - half.x - 20), std::clamp(at.y, half.y + 16, FILM_H - half.y - 16)};
    b.at = at;

    const V2 room = half + V2{240, 240};
    Sketch s(int(2 * room.x), int(2 * room.y), Place{room}, 2);
    s.line = 4, s.shade = 0, s.cast = 0, s.rim_width = 0, s.rim = paper;
    s.fill(rounded(half, b.who ? std::min(half.y, 46.f) : 6), paper);
    if (b.who) {
        const V2 to = mouth - at, root{std::clamp(to.x * 0.45f, -half.x + 60, half.x - 60), 0},
                 side = V2{-way(to - root).y, way(to - root).x} * 17;
        s.fill({root - side, root + side, to}, paper);
    }
    Cel& balloon = b.drawing = Cel(s, room);
    for (size_t i = 0; i < speech.lines.size(); ++i) {
        const Cel& line = speech.lines[i];
        const V2 corner =
            balloon.origin + V2{-float(line.w) / 2, float(i) * LINE - float(speech.lines.size()) * LINE / 2 - 2};
        line.lay(balloon, Place{{whole(corner.x) + line.origin.x, whole(corner.y) + line.origin.y}});
    }
}

void Cartoon::make(const std::string& path, const std::string& sheet) {
    play();
    Reel reel;
    const int count = int(_now * FPS + 0.5), every = FPS / 2;
    constexpr int COLS = 5, W = FILM_W / 4, H = FILM_H / 4;
    Cel frame(FILM_W, FILM_H), all(COLS * W, sheet.empty() ? 0 : (count / every / COLS + 1) * H, 0xff000000);
    auto shot = _shots.begin();
    for (int i = 0; i < count; ++i) {
        const double time = double(i) / FPS;
        while (std::next(shot) != _shots.end() && std::next(shot)->from <= time + 1e-6) ++shot;
        draw(frame, *shot, time);
        reel.add(frame);
        if (sheet.empty() || i % every) continue;
        frame.lay(all, Place{{float(i / every % COLS * W), float(i / every / COLS * H)}}.scaled(0.25f));
        letters(std::to_string(i / FPS) + (i % FPS ? ".5" : ""), 22, 0xffffff)
            .lay(all, Place{{float(i / every % COLS * W + 6), float(i / every / COLS * H + 22)}});
    }
    if (!sheet.empty()) save(all, sheet);
    reel.save(mix_sound(), path);
}

// ---- The program ----

std::vector<Clip>& Clip::all() {
    static std::vector<Clip> clips;
    return clips;
}

// Makes one film, as the build does: video/episode/e1_psa.ogv FILE
// or films with sheets of their pictures: FOLDER e1_psa e1_escape; without names, all films of this program
int main(int argc, char** argv) try {
    if (argc < 2) return std::fprintf(stderr, "usage: %s FILM FILE | FOLDER CLIP...\n", argv[0]), 1;
    const std::string first = argv[1];
    const std::vector<std::string> names(argv + 2, argv + argc);
    bool any = false;
    for (const Clip& clip : Clip::all()) {
        if (first.ends_with(".ogv") && stem(first) == clip.name) return clip.film()->make(argv[2]), 0;
        if (!names.empty() && std::ranges::find(names, clip.name) == names.end()) continue;
        clip.film()->make(first + "/" + clip.name + ".ogv", first + "/" + clip.name + ".png"), any = true;
    }
    return any ? 0 : (std::fprintf(stderr, "there is no such clip\n"), 1);
} catch (const std::exception& e) {
    return std::fprintf(stderr, "%s\n", e.what()), 1;
}
