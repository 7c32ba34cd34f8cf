// Drawings that films lay over each other, 12 times a second. Colours have 8 bits, as on the screen.
#pragma once
#include <string>

#include "drawing/ink.h"

class Cel {
public:
    int w = 0, h = 0;
    V2 origin;                  // the point that lay() puts at `at`
    std::vector<uint32_t> px;   // red lowest; premultiplied

    Cel() = default;
    Cel(int width, int height, uint32_t fill = 0) : w(width), h(height), px(size_t(width) * size_t(height), fill) {}
    explicit Cel(const Image& image, V2 origin = {});   // keeps only where something is drawn
    explicit Cel(Sketch& finished, V2 origin = {});

    // Draws this cel over `to`. `at`: where its origin goes, and the steps for one pixel to the right and one down.
    void lay(Cel& to, const Place& at, float strength = 1) const;
    // Beyond its edges, the border pixels go on; origin: the middle.
    Cel part(int x, int y, int width, int height) const;
};

Cel picture(const std::string& name);   // a file that is part of the program
// A line of text. colour: as 0xffd23a; origin: where its base line begins
Cel letters(const std::string& line, int size, uint32_t colour);
void save(const Cel& cel, const std::string& path);   // as .png
