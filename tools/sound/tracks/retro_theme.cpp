// "Retro", in the game: a handheld in C major. Two squares, a soft bass and a hiss, nothing else and no room at all; the
// two squares take turns and now and then play hide and seek.
#include "players.h"

int main(int, char** arguments) {
    Song song(140, 56, 0, {
        {1, "C G/B Am Em F C/E Dm G"},                   // tune
        {9, "C G/B Am Em F C/E Dm7,G C"},                // tune, closed
        {17, "Am Em F C Dm Am F G"},                     // the second square leads
        {25, "C G/B Am Em F C/E Dm7,G C"},               // tune, with an upper voice
        {33, "F F C C Dm Dm A9sus4 G"},                       // walking slowly
        {41, "Am Em F C Dm Am F G"},                     // hide and seek
        {49, "C G/B Am Em F C/E Dm7,G C"},               // tune, everyone
    });
    song.loose = 0;
    song.dynamics = {{1, -1.5f}, {9, -0.5f}, {17, -1.5f}, {25, 0}, {32.5f, 0}, {33, -4}, {40, -3}, {41, -1.5f}, {49, 0.5f}, {56, 0.5f}};

    song.mix(song.play("kick", song.beats({{1, ""}, {9, "8.......8......."}, {16, "8.......8.8....."}, {17, "8.......8..8...."}, {33, ""},
        {41, "8.......8......."},
        {49, "8.....8.8......."}, {56, "8......."}}), CHIP_KICK), -24);
    song.mix(song.play("hiss", song.beats({{1, "....5..2....5.2."}, {8, "....5...5.5.5555"}, {9, "..3.7.3...3.7.33"}, {16, "..3.7...7.7....."},
        {17, "..3.7.3...3.7..3"}, {24, "....7...7.7.7777"},
        {25, "..3.7.3...3.7.33"}, {32, "....7..."}, {33, "....3..."}, {41, "..3.7.3...3.7..3"}, {48, "..3.7...7.7.7777"}, {49, "..3.7.33..3.7.33"},
            {56, "....7...7......."}}), CHIP_SNARE), -28);

    song.mix(song.play("bass", song.figure({{1, "1.5.1.5."}, {9, "1.5.8.5."}, {16, "1.5.1..."}, {17, "1.1.5.1."}, {24, "1.1.5.>."},
        {25, "1.5.8.5."}, {32, "1.5.1..."}, {33, "1-----..5-----.."},
        {41, "1.1.5.1."}, {49, "1.5.8.5."}, {56, "1.5.1..."}}, 40), CHIP_BASS, -1.5f), -21);

    const std::string first = "g4:2 c5:2 e5:4 d5:2 c5:2 e5:4 | d5:4 b4:2 g4:6 -:4 | a4:2 c5:2 e5:4 d5:2 c5:2 a4:4 | b4:4 g4:2 e4:6 -:4 | ",
        close = "f4:2 a4:2 c5:4 a4:2 c5:2 f5:4 | e5:4 d5:2 c5:2 g4:6 -:2 | d5:3 c5:1 a4:4 b4:2 c5:2 d5:4 | c5:4 g4:4 c5:4 -:4 | ",
        turn = "a4:2 -:2 e5:4 c5:2 b4:2 a4:4 | b4:2 -:2 e5:4 b4:2 a4:2 g4:4 | a4:2 -:2 f5:4 c5:2 a4:2 f4:4 | g4:4 c5:4 e5:6 -:2 | ";
    const Notes tune = song.tune({{1, first + "f4:2 a4:2 c5:4 a4:2 c5:2 f5:4 | e5:4 d5:2 c5:2 g4:6 -:2 | a4:2 d5:2 f5:4 e5:2 d5:2 a4:4 | "
        "b4:6 d5:6 -:4 |"}, {9, first + close},
        {25, "g4:2 c5:1 d5:1 e5:4 d5:2 c5:2 e5:4 | d5:2 e5:1 d5:1 b4:2 g4:6 -:4 | a4:2 c5:1 d5:1 e5:4 d5:2 c5:2 a4:4 | "
            "b4:2 c5:1 b4:1 g4:2 e4:6 -:4 | " + close},
        {41, "a4:2 -:2 e5:4 -:8 | b4:2 -:2 e5:4 -:8 | a4:2 -:2 f5:4 -:8 | g4:4 -:4 e5:6 -:2 | a4:2 -:2 f5:4 -:8 | a4:2 -:2 e5:4 -:8 | "
            "c5:2 d5:2 c5:2 a4:2 f4:4 -:4 | g4:2 b4:2 d5:2 g5:6 -:4 |"},
        {49, first + "f4:2 a4:2 c5:4 a4:2 c5:2 f5:4 | g5:4 e5:2 c5:2 g4:6 -:2 | f5:3 e5:1 d5:4 b4:2 c5:2 d5:4 | c5:4 g4:4 c5:4 -:4 |"}});
    song.mix(song.play("first", tune, CHIP, -0.8f), -21, 0, -0.15f);

    song.mix(song.play("second", song.tune({
        {9, "e4:8 g4:8 | g4:8 d4:6 -:2 | e4:8 a4:8 | g4:8 -:8 | c4:8 f4:8 | g4:8 e4:6 -:2 | f4:8 d4:8 | e4:8 e4:4 -:4 |"},
        {17, turn + "f5:2 -:2 d5:4 a4:2 g4:2 f4:4 | e5:2 -:2 c5:4 a4:2 g4:2 e4:4 | f4:2 a4:2 c5:4 f5:4 c5:4 | d5:10 -:6 |"},
        {25, "c5:4 g4:4 g4:4 c5:4 | b4:4 g4:4 d4:4 -:4 | c5:4 a4:4 a4:4 e4:4 | g4:4 e4:4 b4:4 -:4 | c4:4 f4:4 f4:4 a4:4 | g4:8 e4:4 -:4 | "
            "a4:4 f4:4 g4:4 b4:4 | e4:8 e4:4 -:4 |"},
        {41, "-:8 c5:2 b4:2 a4:4 | -:8 b4:2 a4:2 g4:4 | -:8 c5:2 a4:2 f4:4 | -:4 c5:4 -:8 | -:8 a4:2 g4:2 f4:4 | -:8 a4:2 g4:2 e4:4 | "
            "f4:4 -:4 a4:4 c5:4 | d4:8 g4:8 |"},
        {49, "e4:4 g4:4 g4:4 c5:4 | g4:8 d4:6 -:2 | e4:4 a4:4 a4:4 e4:4 | g4:8 g4:4 -:4 | c4:4 f4:4 f4:4 a4:4 | g4:8 e4:6 -:2 | a4:4 f4:4 g4:8 | "
            "e4:8 e4:4 -:4 |"}}),
        CHIP_PULSE, -1), -24, 0, 0.25f);

    Tape far = song.play("far", song.tune({                     // the echo is written out: this machine has none
        {33, "-:8 c5:4 a4:4 | f5:8 -:8 | -:8 c5:4 g4:4 | e5:8 -:8 | -:8 a4:4 f4:4 | d5:8 -:8 | " + SLOW_NAME + " b4:4 d5:4 g4:8 |"},
            {16, "-:8 b5:2 a5:2 e5:2 d5:2 |"}}), CHIP_PULSE, -1);
    song.mix(far, -22.5f);
    song.mix(song.play("answer", later(song.tune({
        {33, "-:8 c5:4 a4:4 | f5:8 -:8 | -:8 c5:4 g4:4 | e5:8 -:8 | -:8 a4:4 f4:4 | d5:8 -:8 |"}}), 0.75), CHIP_PULSE, -2), -30, 0, 0.5f);

    Tape sparkle = song.play("roll", rolled(song.chords({{1, ""}, {17, "5---....5---...."}, {33, "4---------------"}, {41, ""},
        {49, "....5---....5---"}}, 60, 79, 3)), CHIP_ARPEGGIO, -1.4f);
    song.mix(sparkle, -29, 0, -0.3f);

    song.finish(arguments[2], -16, {.seconds = 0.4f, .delay = 0.01f, .low = 300, .high = 5000});
}
