// The sky of the trials, and dust that flies together into a picture.
#pragma once
#include "base/frame.h"
#include "base/random.h"
#include "platform/drawing/canvas.h"

constexpr Color DEEP_SPACE{0.031f, 0.016f, 0.059f}, STAR_GOLD{1, 0.85f, 0.35f};

class StarSky {
public:
    explicit StarSky(int count, Random = Random());
    void step(float seconds, float drift = 0);   // units a second, to the right
    void draw(Canvas&) const;                    // the ground, too

private:
    // at: part of the sky
    struct Star {
        Vec2 at;
        float near, phase;
    };
    std::vector<Star> _stars;
};

class StarDust {
public:
    struct Grain {
        Vec2 to;   // part of the picture
        Color color;
        float light = 0;
        Vec2 from{};   // part of the view; just outside of it, or within
        float size = 1, phase = 0, delay = 0;
        Vec2 speed{}, flown{};   // after burst()
        bool bright() const { return light > 0.6f; }
    };
    std::vector<Grain> grains;

    // Read in the background; without the picture a disc of that colour.
    void load(Owner*, const std::string& picture, size_t most, Color otherwise, Fn done = {});
    void step(float seconds);
    void burst(Rect picture, Vec2 center);
    // `seconds` since the flight began; below 0 they hover where they come from.
    void draw(Canvas&, Rect picture, float seconds, float flight, float alpha) const;
    Vec2 place(const Grain&, Rect picture) const;   // at the end of the flight, or since the burst

private:
    static std::vector<Grain> _read(const std::string& picture, size_t most, Color otherwise);
    float _life = 1;   // falls after burst()
    bool _burst = false;
};
