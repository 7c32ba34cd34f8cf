// Drawings as films lay them over each other, 12 times a second: 8 bits a colour, as the screen shows them.
#pragma once
#include <string>

#include "drawing/ink.h"

class Cel {
public:
    int w = 0, h = 0;
    V2 origin;                  // the point that is put somewhere
    std::vector<uint32_t> px;   // red lowest; premultiplied

    Cel() = default;
    Cel(int width, int height, uint32_t fill = 0) : w(width), h(height), px(size_t(width) * size_t(height), fill) {}
    explicit Cel(const Image& image, V2 origin = {});   // keeps only where something is drawn
    explicit Cel(Sketch& finished, V2 origin = {});

    // Lays it over the whole of `to`: its origin comes to `at`, x and y are where one pixel to the right and down goes.
    void lay(Cel& to, const Place& at, float strength = 1) const;
    Cel part(int x, int y, int width, int height) const;   // beyond its edges they go on; origin: the middle
};

Cel picture(const std::string& name);   // a file that is part of the program
// As 0xffd23a; origin: where the line begins, on its foot
Cel letters(const std::string& line, int size, uint32_t colour);
void save(const Cel& cel, const std::string& path);   // as .png
