// Looks are plain values: copy one, change the copy, set it.
#pragma once
#include "platform/text/font.h"
#include "platform/drawing/picture.h"

struct Box {
    Color fill = CLEAR, edge = CLEAR, glow = CLEAR;
    Corners radius{};
    Sides border{}, inner{};   // inner: room between the edge and the content
    float glow_size = 0;
    float cut = 0;   // width of a solid block's cut edges, lit from the upper left
    Picture picture{};
    Sides unstretched{};   // of the picture, in pixels
    bool operator==(const Box&) const = default;
};
struct Look {   // what a state leaves out comes from `normal`
    struct State {
        std::optional<Box> box{};
        std::optional<Color> text{};
        bool operator==(const State&) const = default;
    };
    State normal{}, hover{}, pressed{}, disabled{};
    State focus{};   // drawn over the others
    Ink ink{};       // how its text is written; the colour is that of the state
    bool operator==(const Look&) const = default;
};
struct BarLook {
    Box track{}, fill{}, grip{};
    bool operator==(const BarLook&) const = default;
};
struct Skin {   // for everything inside the control that carries it
    Ink ink{};
    float small_text_bump = 0;                                          // added to sizes up to 13
    std::optional<Look> button{}, field{}, choice{}, menu{}, check{};   // a check box that is on shows `pressed`
    std::optional<BarLook> slider{}, progress{}, scroll_bar{};
    bool operator==(const Skin&) const = default;
};
