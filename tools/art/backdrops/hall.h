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
