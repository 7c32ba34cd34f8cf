// Where a fight takes place: the arena's picture behind the fighters, its lamps, and a crowd that takes photographs
// when somebody is hit. The hotter the fight, the brighter it gets.
#pragma once
#include "ui/kit/scenes/moving.h"

class VersusArena : public Moving {
public:
    VersusArena();
    void set_arena(const std::string& key);
    void cheer(float strength);                   // 0.2 a jab, 1 a knockout
    void light(Vec2 at, Color, float strength);   // of a blow, on floor and walls
    void blaze(Vec2 at, Color, float seconds);    // nothing but rays, for the moment in which a fight is decided
    void celebrate(float x);                      // who stands there has won: the lamps are on him, and cells rain
    void calm_down();                             // the next round
    void set_floor(float y) { _floor = y; }
    float pace = 1;

protected:
    void draw(Canvas&) override;
    void step(float seconds) override;

private:
    static constexpr float HORIZON = 0.62f;   // of the picture: above it sits the crowd
    struct Photo {
        Vec2 at;
        float size, wait, t = 0;
    };

    void _draw_lamps(Canvas&) const, _draw_photos(Canvas&) const, _draw_blaze(Canvas&) const, _draw_rain(Canvas&) const;
    std::string _key;
    Picture _picture;
    std::vector<Photo> _photos;
    float _heat = 0, _t = 0, _floor = 0, _drawn = 0;
    struct {
        Vec2 at{};
        Color color;
        float strength = 0;
    } _blow;
    struct {
        Vec2 at{};
        Color color;
        float left = 0;
    } _blaze;
    std::optional<float> _winner;   // where he stands
    float _won = 0;                 // seconds ago
};
