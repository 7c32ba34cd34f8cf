// Short cartoons, written like a storyboard. A clip happens from top to bottom:
//
//     CLIP(e9_picnic) {                                     // makes video/episode/e9_picnic.ogv
//         cut("lake", NIGHT);                               // a new shot: a place of the campaign, and its light
//         music(SNEAKING);
//         Actor& stitch = enter("stitch", 420, 470);        // where her feet are, and how tall she is
//         Actor& anchor = enter("anchor", 860, 520).turn(); // who enters later stands before the others
//         stitch.walk(600, 1).hold(TRAY);
//         wait(0.8);
//         anchor.act(SHRUG);
//         stitch.say("Did you all eat something?");
//         music(SILENCE), wait(1);                          // the beat before the joke
//         anchor.say("That was a mistake.");
//         wait(0.7);
//     }
//
// Only `wait`, `say` and `tell` take time. Everything else begins at once and runs on while the clip does.
// A picture has 1280 x 720 pixels, times are seconds, angles degrees. To look at a clip while writing it, let its
// program make a sheet of pictures: FOLDER CLIP…
// gestures.h: what people do; props.h: what they hold and find; sounds.h: what is heard.
#pragma once
#include <list>
#include <map>
#include <optional>

#include "campaign/soldier.h"
#include "gestures.h"
#include "props.h"
#include "reel.h"
#include "sounds.h"

// Light: white shows a place as it is painted.
constexpr uint32_t DAY = 0xffffff, EVENING = 0xf0a890, NIGHT = 0x8a90d0, DARK = 0x343a70, BLACK = 0;
inline Col on_screen(uint32_t c) {
    return {float(c >> 16 & 255) / 255, float(c >> 8 & 255) / 255, float(c & 255) / 255, 1};
}

template <class T>
class Track {   // a value that moves
public:
    Track(T first) : _keys{{-1e9, 0, first, first, Ease::even}} {}
    void add(double from, double seconds, T to, Ease ease) { _keys.push_back({from, seconds, at(from), to, ease}); }
    T at(double time) const {
        time += 1e-6;   // many waits never add up exactly
        auto key = _keys.rbegin();
        while (key->from > time) ++key;
        return time >= key->from + key->seconds
                 ? key->to
                 : mix(key->start, key->to, eased(key->ease, float((time - key->from) / key->seconds)));
    }

private:
    struct Key {
        double from, seconds;
        T start, to;
        Ease ease;
    };
    std::vector<Key> _keys;
};

class Thing {   // a thing on the stage
public:
    Thing(const double& now, V2 at, Cel drawing, float sharp = 1)
        : _now(now), _born(now), _at(at), _drawing(std::move(drawing)), _sharp(sharp) {}
    virtual ~Thing() = default;

    Thing& move(V2 to, double seconds = 0, Ease ease = Ease::soft) { return _at.add(_now, seconds, to, ease), *this; }
    Thing& hop(float high, double seconds);   // up and down again
    Thing& grow(float times, double seconds = 0, Ease ease = Ease::soft) {
        return _size.add(_now, seconds, times, ease), *this;
    }
    Thing& spin(float degrees, double seconds = 0, Ease ease = Ease::soft) {
        return _angle.add(_now, seconds, degrees, ease), *this;
    }
    // 1: fully visible, 0: invisible
    Thing& show(float share, double seconds = 0) { return _seen.add(_now, seconds, share, Ease::even), *this; }
    Thing& shine(uint32_t colour, float reach, double seconds = 0);   // lights up what is around it
    Thing& ride(Thing& on, V2 from_it);                               // moves along with `on` from now on
    // 1: in front of all others, 2: and the light doesn't change it, -1: behind all others
    Thing& layer(int layer) { return _layer = layer, *this; }

protected:
    friend class Cartoon;
    const double& _now;
    const double _born;
    Track<V2> _at;
    Track<float> _size{1}, _angle{0}, _seen{1}, _lift{0}, _side{1}, _reach{0};   // side: -1 looks to the left
    Col _light;
    int _layer = 0;
    struct Ride {
        double from;
        Thing* on;
        V2 off;
    };
    std::vector<Ride> _rides;
    Cel _drawing;
    float _sharp;   // how much larger it is drawn than shown, for cameras that come near

    V2 at(double time) const;
    Place place(const Place& in, double time) const;   // from its own coordinates to pixels of the stage
    virtual void draw(Cel& frame, const Place& camera, double time);
};

class Actor : public Thing {
public:
    Actor(class Cartoon& film, const std::string& who, V2 feet, float tall);

    Actor& act(Gesture gesture, double seconds = 0.25);   // lasts until the next gesture
    // A motion of the cast: "idle", "aim", "hit", "lose" or "win". It begins at `frame`
    Actor& play(const std::string& state, int frame = 0);
    Actor& walk(float x, double seconds);   // looks where it goes
    Actor& glide(float x, double seconds) { return move({x, at(_now).y}, seconds), *this; }
    Actor& turn();                          // looks the other way
    Actor& hold(Prop prop, int hand = 1);   // hand 0: the near one; no prop: lets go
    Actor& armed(bool is);                  // at first, the squad has no weapons, and others have theirs
    void say(const std::string& text, std::optional<V2> balloon = {});
    V2 head(double time) const;

private:
    friend class Cartoon;
    struct Act {
        double from, seconds;
        Gesture gesture;
        const Motion* motion;
        int first = 0;
    };
    struct Step {
        double from, seconds;
        float far;
    };
    struct Held {
        double from;
        int hand;
        Prop prop;
    };
    struct Line {
        double from;
        std::vector<float> mouth;   // how far open, frame by frame
    };
    struct Drawn {
        Pose pose;
        std::array<int, 2> held;
        int still;
        Cel cel;
    };
    Cartoon& _film;
    std::string _name;
    std::unique_ptr<Figure> _figure;
    float _tall;
    std::vector<Act> _acts;
    std::vector<Step> _steps;
    std::vector<Held> _held;
    std::vector<Line> _lines;
    std::list<Drawn> _drawn;
    Pose _last, _before;   // the pose shown last; the pose before the present gesture
    size_t _act = 0;
    int _still = 0;   // for how many frames the pose has stayed the same, up to 4: cloth hangs still by then

    Pose pose(double time);
    void draw(Cel& frame, const Place& camera, double time) override;
};

class Cartoon {
public:
    virtual ~Cartoon() = default;
    // Writes the film, and a sheet of its pictures to look at
    void make(const std::string& path, const std::string& sheet = "");

protected:
    friend class Actor;
    virtual void play() = 0;

    // Begins a new shot. `place`: "lake" for stage_lake, or any other file that files.h knows
    void cut(const std::string& place, uint32_t light = DAY);
    void cut(const Image& ground, uint32_t light = DAY);   // a place of your own
    void wait(double seconds) { _now += seconds; }
    void tell(const std::string& text, std::optional<V2> balloon = {});   // the storyteller speaks

    Actor& enter(const std::string& who, float x, float tall, float feet = 690);
    Thing& scenery(const Prop& prop);                          // drawn in pixels of the frame
    Thing& put(const Prop& prop, V2 at, float tall);           // tall: height of a person at the same scale
    Thing& put(const Image& drawing, V2 middle, float wide);   // draw_craft("skiff_flow") and others
    Thing& write(const std::string& word, V2 middle, int size, uint32_t colour, int outline = 0);
    Thing& lamp(V2 at, uint32_t colour, float reach);         // light without a thing
    void burst(const std::string& kind, V2 at, float side);   // "flash", "hit_red", "hit_blue", "explode"

    void light(uint32_t colour, double seconds = 0) {
        _shots.back().light.add(_now, seconds, on_screen(colour), Ease::soft);
    }
    void camera(V2 middle, float zoom, double seconds = 0, Ease ease = Ease::soft);
    void shake(float pixels, double seconds);
    void snow(float amount = 1) { _shots.back().snow = amount; }
    void rain(float amount = 1) { _shots.back().rain = amount; }

    void sound(const Recipe& sound, float db = 0);
    // hush: by how many dB the music is quieter meanwhile
    void sound(Tape sound, float hush = 0) { _sounds.push_back({_now, std::move(sound), hush}); }
    void music(const Mood& mood);

private:
    // Room on a sketch's paper: to the left and right of somebody's feet, and above them.
    static constexpr V2 ROOM{170, 235};

    struct Balloon {
        double from, until;
        Actor* who;   // nobody: the storyteller
        std::string text;
        std::optional<V2> at;
        Cel drawing{};   // drawn when it is first needed; a balloon never moves
    };
    struct Shot {
        double from;
        Cel ground;
        Track<Col> light;
        Track<V2> middle{{FILM_W / 2.f, FILM_H / 2.f}};
        Track<float> zoom{1}, shake{0};
        float sharp = 1, snow = 0, rain = 0;
        std::list<std::unique_ptr<Thing>> things{};
        std::vector<Balloon> balloons{};
        Cel seen{};   // the ground as the camera saw it last
        Place seen_from{{-1, -1}};
    };
    struct Heard {
        double at;
        Tape tape;
        float hush = 0;
    };
    struct Played {
        double from;
        const Mood* mood;
    };
    double _now = 0;
    std::list<Shot> _shots;
    std::vector<Heard> _sounds;
    std::vector<Played> _music;
    std::map<float, Sketch> _papers;

    void cut(const Cel& ground, uint32_t light);
    template <class T>
    T& add(std::unique_ptr<T> thing);
    Sketch& paper(float zoom);   // clean paper in this size, for somebody or something
    float sharp() const { return std::min(_shots.back().sharp, 1.7f); }
    void speak(Actor* who, const std::string& text, std::optional<V2> balloon);
    Tape mix_sound() const;
    void draw(Cel& frame, Shot& shot, double time);
    void draw(Balloon& balloon, const Place& camera, double time);
};

// A clip registers itself, so that `main` finds it. One that belongs to no episode names its folder:
// CLIP(pugilox_intro, "video").
struct Clip {
    const char* name;
    std::unique_ptr<Cartoon> (*film)();
    static std::vector<Clip>& all();
    Clip(const char* name, std::unique_ptr<Cartoon> (*film)()) : name(name), film(film) { all().push_back(*this); }
};
#define CLIP(name, ...)                                                                                                \
    struct name : Cartoon {                                                                                            \
        void play() override;                                                                                          \
    };                                                                                                                 \
    static const Clip clip_##name(#name, [] { return std::unique_ptr<Cartoon>(std::make_unique<name>()); });           \
    void name::play()
