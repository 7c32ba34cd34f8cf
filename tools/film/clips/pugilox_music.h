// The quarrel of two voices that is heard before every match (vs_matchup), told in twelve bars and a little faster, so
// that a beat is five frames: one bar of waiting, eight for the fighters, one for their duels, one for the heap and one
// for the name.
#pragma once
#include "sounds.h"
#include "tracks/players.h"

inline std::string times(int count, const std::string& notes) {
    std::string out;
    while (count--) out += notes;
    return out;
}
inline std::string beats(std::string_view steps) {
    std::string out;
    for (const char step : steps) out += step == '.' ? "-:1 " : "c4:1 ";
    return out;
}
inline std::string bass(std::string_view roots) {   // one for each half of a bar
    std::string out;
    for (size_t i = 0; i < roots.size(); ++i) {
        const std::string note = std::string(1, roots[i]) + (roots[i] == 'c' || roots[i] == 'd' ? "2" : "1");
        out += note + ":1 -:1 " + note + ":1 " + note + ":1 -:1 " + note + ":1 "
             + (i % 2 ? "-:1 " + note + ":1 " : note + ":1 -:1 ");
    }
    return out;
}

const std::string
    PAUSE = "-:16 ",
    LAST = "d4+a4+d5:1 e4+b4+e5:13 -:2 ",
    LEFT =
        PAUSE
        + "e5:3 b4:1 e5:2 g5:6 -:4 -:16 c5:3 a4:1 c5:2 e5:6 -:4 -:16 e5:2 g5:4 -:10 f#5:2 a4:4 -:10 b4:4 e5:4 b4:4 e5:4 f#5:8 d#5:6 -:2 "
          "e5:4 g5:4 f#5:4 a4:4 f#5:4 d#5:4 e5:4 -:4 "
        + PAUSE,
    RIGHT =
        PAUSE
        + "-:16 b4:3 e4:1 b4:2 g4:6 -:4 -:16 e5:3 a4:1 e5:2 c5:6 -:4 -:8 c5:2 g4:4 -:2 -:8 d5:2 f#4:4 -:2 e4:4 b4:4 e4:4 b4:4 b4:8 f#4:6 -:2 "
          "g4:4 c5:4 a4:4 d5:4 b4:4 f#4:4 e4+b4:4 -:4 "
        + LAST,
    LOW = "e1:14 -:2 " + bass("eeeeaaaaccddbbbb") + "c2:4 c2:4 d2:4 d2:4 b1:2 b1:2 b1:2 b1:2 e1:8 e1:14 -:2 ",
    CHORDS = "e3+b3+e4:16 " + times(2, "e3+g3+b3:16 ") + times(2, "a3+c4+e4:16 ")
           + "g3+c4+e4:16 a3+d4+f#4:16 b3+e4+f#4:16 b3+d#4+f#4:16 "
             "g3+c4+e4:8 a3+d4+f#4:8 b3+d#4+f#4:8 e3+g3+b3:8 e3+b3+e4:14 -:2 ",
    GLASSES = times(10, PAUSE) + "-:8 b5:2 a5:2 e5:2 d5:2 e6:16 ",
    KICKS = beats("x...............") + times(7, beats("x.....x...x.....")) + beats("x...x...x.x.x.x.")
          + beats("x...x...x...x...") + beats("x.x.x.x.x.......") + beats("x..............."),
    SNARES = PAUSE + times(3, beats("....x.......x...")) + beats("....x.......x.xx")
           + times(3, beats("....x.......x...")) + beats("x.x.x.x.xxxxxxxx") + beats("x...x...x...xxxx")
           + beats("xxxxxxxxx.......") + PAUSE,
    HATS = PAUSE + times(8, beats("x.x.x.x.x.x.x.x.")) + times(3, PAUSE),
    DRUMS = beats("x...x...x..x.xxx") + times(3, beats("x.....x.........")) + beats("x.....x...x.x.xx")
          + times(3, beats("x.....x.........")) + beats("x...x...x.x.xxxx") + beats("x...x...x...x...")
          + beats("x...x...x.......") + beats("x..............."),
    CRASHES = PAUSE + times(4, beats("x...............") + PAUSE) + beats("x...............")
            + beats("........x.......") + beats("x...............");
const Mood QUARREL{60. / 144 / 4, -17,
    {{DRIVEN_LEAD, LEFT.c_str(), 0.24f, -0.45f}, {BRASS, RIGHT.c_str(), 0.57f, 0.45f}, {NIGHT_BASS, LOW.c_str(), 0.56f},
        {CHOIR, CHORDS.c_str(), 0.17f}, {GLASS, GLASSES.c_str(), 0.4f}, {KICK, KICKS.c_str(), 0.5f},
        {SNARE, SNARES.c_str(), 0.42f, 0.1f}, {HAT, HATS.c_str(), 0.38f, 0.2f}, {BIG_DRUM, DRUMS.c_str(), 0.32f, -0.1f},
        {CRASH, CRASHES.c_str(), 0.3f}}};
