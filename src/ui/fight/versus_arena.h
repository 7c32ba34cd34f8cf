// Where a fight takes place: the arena's picture behind the fighters, its lamps, and a crowd that takes photographs
// when somebody is hit. The hotter the fight, the brighter it gets.
#pragma once
#include "ui/kit/scenes/moving.h"

class VersusArena : public Moving {
public:
    VersusArena();
    void set_arena(const std::string& key);
    void cheer(float strength);                   // 0.2 a jab, 1 a knockout
    void light(Vec2 at, Color, float strength);   // the light that a blow throws on floor and walls
    void blaze(Vec2 at, Color, float seconds);    // rays in place of the arena, for the moment that decides a round
    void celebrate(float x);                      // the winner stands at x: lamps point there, and cells rain
    void calm_down();                             // ends the celebration
    void set_floor(float y) { _floor = y; }
    float pace = 1;

protected:
    void draw(Canvas&) override;
    void step(float seconds) override;

private:
    static constexpr float HORIZON = 0.62f;   // part of the picture above which the crowd sits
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
    std::optional<float> _winner;   // where the winner stands
    float _won = 0;                 // seconds since the win
};
