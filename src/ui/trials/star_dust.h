// The sky of the trials, and dust that flies together into a picture.
#pragma once
#include "base/frame.h"
#include "base/random.h"
#include "platform/drawing/canvas.h"

constexpr Color DEEP_SPACE{0.031f, 0.016f, 0.059f}, STAR_GOLD{1, 0.85f, 0.35f};

class StarSky {
public:
    explicit StarSky(int count, Random = Random());
    void step(float seconds, float drift = 0);   // drift: units a second to the right
    void draw(Canvas&) const;                    // stars on a ground of deep space

private:
    // at: parts of the view's width and height
    struct Star {
        Vec2 at;
        float near, phase;
    };
    std::vector<Star> _stars;
};

class StarDust {
public:
    struct Grain {
        Vec2 to;   // place in the picture, as parts of its size
        Color color;
        float light = 0;
        Vec2 from{};   // where the flight begins, as parts of the view
        float size = 1, phase = 0, delay = 0;
        Vec2 speed{}, flown{};   // since burst()
        bool bright() const { return light > 0.6f; }
    };
    std::vector<Grain> grains;

    // Reads the picture in the background. Without a picture the grains form a disc in the colour `otherwise`.
    void load(Owner*, const std::string& picture, size_t most, Color otherwise, Fn done = {});
    void step(float seconds);
    void burst(Rect picture, Vec2 center);
    // seconds: since the flight began; below 0 the grains hover where they start.
    void draw(Canvas&, Rect picture, float seconds, float flight, float alpha) const;
    Vec2 place(const Grain&, Rect picture) const;   // in the picture, or on the way out after burst()

private:
    static std::vector<Grain> _read(const std::string& picture, size_t most, Color otherwise);
    float _life = 1;   // falls after burst()
    bool _burst = false;
};
