// What the ritual of the stars and its four elements share: a circle of eight bars in F sharp minor, and the chant over it.
#pragma once
#include "players.h"

const std::string CIRCLE = "F#m F#m D E F#m A Bm C#m";
const std::string CHANT = "f#4:6 g#4:2 a4:8 | c#5:6 b4:2 a4:6 -:2 | a4:6 b4:2 d5:4 a4:4 | b4:10 g#4:4 -:2 | ";   // then one of these:
const std::string ASKING = "c#5:6 b4:2 a4:8 | e5:6 d5:2 c#5:6 -:2 | d5:6 c#5:2 b4:8 | g#4:12 -:4 | ";
const std::string RISING = "c#5:6 e5:2 f#5:8 | e5:6 d5:2 c#5:6 -:2 | d5:6 e5:2 f#5:8 | e5:12 -:4 | ";
const std::string BELOW = "c#4:16 | f#4:8 e4:6 -:2 | f#4:16 | e4:14 -:2 | f#4:16 | c#4:8 a4:6 -:2 | f#4:8 d4:8 | c#4:12 -:4 | ";
