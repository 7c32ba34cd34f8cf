// Short bursts over a fight: where a blow lands, at the feet of a fighter who taunts, and one for each super. Each
// fighter has pictures of his own for blows.
#pragma once
#include "ui/kit/scenes/moving.h"

struct SuperLook;

class VersusFx : public Moving {
public:
    static constexpr size_t MOST = 24;
    // cells: blocks of a well, which fall to the floor
    enum Kind { ground, dust, cells };

    VersusFx();
    void burst(Kind, Vec2 at, Color, float power = 1, float floor = 0);
    // strip: square pictures side by side, shown one after the other
    void blow(const Picture& strip, Vec2 at, float size, bool from_right);
    void super_burst(std::string_view kind, Vec2 at, float floor);
    float pace = 1;

protected:
    void draw(Canvas&) override;
    void step(float seconds) override;

private:
    struct Burst {
        Kind kind;
        const SuperLook* super;   // null: no super's
        Vec2 at;
        Color color;
        float power, lasts, t = 0, floor = 0;
        uint64_t seed = 0;
        Picture strip{};   // pictures of a blow, whose size is in `power`
        bool mirrored = false;
    };
    void _add(Burst);
    static void _draw_burst(Canvas&, const Burst&), _draw_blow(Canvas&, const Burst&),
        _draw_super(Canvas&, const Burst&);
    std::vector<Burst> _bursts;
};
