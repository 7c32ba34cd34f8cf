// A hall of columns: some stand on its floor, others hang from its ceiling.
#pragma once
#include "columns.h"

class Hall {
public:
    const Columns floor;

    Hall(float (*standing)(int x, int z), float (*hanging)(int x, int z), float height)
        : floor(standing, 0.5f), _above(hanging, 0.5f), _height(height) {}

    Met cast(V3 eye, V3 d) const {  // the ceiling is a landscape upside down; its ids differ from those of the floor
        const Met met = floor.cast(eye, d);
        Met top = _above.cast({eye.x, -_height - eye.y, eye.z}, {d.x, -d.y, d.z});
        if (top.far >= met.far) return met;
        top.at.y = -_height - top.at.y, top.normal.y = -top.normal.y, top.id = top.id ? top.id + 7 : 5;
        return top;
    }

private:
    Columns _above;
    float _height;
};

// What a polished floor mirrors, blurred and at a quarter of the size. seen(from, way, id) gives the colour that a ray
// meets.
template <class Seen>
Image floor_mirror(const Hall& hall, V3 eye, float horizon, float soft, Seen seen) {
    Image mirror(480, 270);
    mirror.paint({0, horizon / 4, 480, 270}, [&](V2 p) {
        const V3 d = ray(p * 4, horizon);
        const Met met = hall.floor.cast(eye, d);
        uint32_t ignored = 0;
        return met.id == 0 && met.far < 1e8f ? solid(seen(eye + d * met.far + V3{0, -0.01f, 0}, V3{d.x, -d.y, d.z}, ignored)) : Col{0, 0, 0, 0};
    });
    mirror.blur(soft);
    return mirror;
}
