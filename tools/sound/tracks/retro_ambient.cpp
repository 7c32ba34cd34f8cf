// "Retro", in the menus: a lullaby in three for a handheld whose batteries run low. One square alone, then two, and
// this time a little room.
#include "players.h"

int main(int, char** arguments) {
    Song song(92, 56, 0, {{1, "C G/B Am Em F C/E Dm G"}, {17, "C G/B Am Em F C/E Dm,G C"}, {25, "Am Em F C Dm Am F G"},
        {33, "C G/B Am Em F C/E Dm G"}, {41, "C G/B Am Em F C/E Dm,G C"}, {49, "F C Dm Am F C G G"}}, 3);
    song.loose = 0.002;
    song.dynamics = {{1, -1}, {9, 0}, {25, -0.5f}, {33, 0.5f}, {48, 0}, {49, -1}, {56.5f, -1}};

    const std::string opening = "g4:2 c5:2 e5:4 d5:2 c5:2 | d5:6 b4:2 g4:4 | a4:2 b4:2 c5:4 b4:2 a4:2 | b4:8 -:4 | ";
    Tape first = song.play("first", song.tune({
        {1, opening}, {9, opening + "a4:2 c5:2 f5:4 e5:2 d5:2 | e5:6 d5:2 c5:4 | "
            "a4:2 b4:2 c5:4 d5:4 | d5:8 -:4 |"},
        {17, "g4:2 c5:2 e5:4 d5:2 c5:2 | d5:6 c5:2 b4:4 | c5:2 b4:2 a4:4 c5:4 | b4:6 a4:2 g4:4 | a4:2 c5:2 f5:4 g5:2 f5:2 | e5:6 d5:2 c5:4 | "
             "f5:4 e5:2 d5:4 b4:2 | c5:8 -:4 |"},
        {33, "g4:2 c5:2 e5:4 d5:2 c5:2 | d5:4 e5:2 d5:2 b4:4 | a4:2 b4:2 c5:4 d5:2 c5:2 | b4:8 -:4 | a4:2 c5:2 f5:4 e5:2 f5:2 | g5:6 e5:2 c5:4 | "
             "a4:2 b4:2 d5:4 e5:2 f5:2 | d5:8 -:4 |"},
        {41, "g4:2 c5:2 e5:4 d5:2 c5:2 | d5:8 -:4 | c5:6 b4:2 a4:4 | b4:8 -:4 | a4:4 c5:4 f5:4 | e5:8 -:4 | f5:4 e5:2 d5:4 b4:2 | "
             "c5:8 -:4 |"}}), CHIP, -0.8f);
    song.mix(first, -20.5f, 0.3f, -0.1f);

    Tape second = song.play("second", song.tune({
        {25, "c5:4 b4:2 a4:6 | g4:4 a4:2 b4:6 | a4:4 b4:2 c5:6 | e5:4 d5:2 c5:2 g4:4 | f4:4 g4:2 a4:6 | c5:4 b4:2 a4:6 | a4:2 b4:2 c5:4 f5:4 | "
             "e5:2 d5:6 -:4 |"},
        {33, "e4:8 g4:4 | g4:8 d4:4 | e4:8 a4:4 | g4:12 | f4:8 a4:4 | g4:8 e4:4 | f4:8 a4:4 | b4:8 -:4 |"},
        {41, "e4:12 | g4:8 f4:4 | e4:8 c4:4 | g4:12 | f4:8 a4:4 | g4:12 | a4:6 g4:6 | e4:8 -:4 |"}}), CHIP_PULSE, {{25, -0.8f}, {33, -1.4f}});
    song.mix(second, -22.5f, 0.3f, 0.2f);

    Tape box = song.play("box", song.tune({
        {5, "f5:4 -:2 e5:2 d5:2 c5:2 | e5:4 -:4 c5:4 | "
            "d5:2 e5:2 f5:4 d5:4 | -:4 b5:2 a5:2 e5:2 d5:2 |"}, {24, "-:4 b5:2 a5:2 e5:2 d5:2 |"},
        {49, "a5:4 g5:2 f5:2 c5:4 | g5:4 f5:2 e5:2 c5:4 | f5:4 e5:2 d5:2 a4:4 | e5:8 c5:4 | a5:4 g5:2 f5:2 e5:2 f5:2 | g5:4 e5:2 d5:2 c5:4 | "
             "d5:4 -:4 b4:4 | -:4 b5:2 a5:2 e5:2 d5:2 |"}}), MUSIC_BOX);
    song.mix(box, -22, 0.45f, 0.1f);

    song.mix(song.play("waltz", song.chords({{5, "....4...3..."}, {9, "....5...4..."}}, 55, 72, 3), CHIP_PULSE, -1.8f), -27, 0.3f, 0.3f);
    lay_carpet(song, {{25, "=-----------"}}, {{25, 2500}, {49, 4500}}, -30);
    song.mix(song.play("bass", song.figure({{5, "1-------...."}, {9, "1-------5--- 1-------3---"}, {25, "1---5---8--- 1---5---3-2-"},
        {33, "1-------5--- 1---3---5---"},
        {41, "1-------...."}}, 36), CHIP_BASS, -2.2f), -21.5f);
    song.mix(song.play("hiss", song.beats({{9, "....3...2..."}, {25, ""}, {33, "....3...2.2."}, {49, ""}}), CHIP_HAT), -33, 0.2f);
    song.finish(arguments[2], IN_MENUS, {.seconds = 1.6f, .delay = 0.02f, .low = 280, .high = 5500});
}
