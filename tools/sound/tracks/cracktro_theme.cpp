// "Cracktro", in the game: a demo of two voices and a drum, as if three channels were all there is. The hero's tune leaps
// from A to E; under it, chords flicker as fast arpeggios.
#include "players.h"

int main(int, char** arguments) {
    Song song(126, 56, 0, {
        {1, "Am Am F G"},                                // the scroller comes in
        {9, "Am F C G Am F G,E Am"},                     // tune
        {17, "Dm7 G C Am Dm7 G Am Am"},                  // answer
        {25, "Am F C G Am F G,E Am"},                    // tune, second voice
        {33, "F G Em Am F G Em7 E"},                     // stars: half the speed
        {41, "Dm7 G C Am F G A A"},                      // answer, ends in a bright A
        {49, "Am F C G Am F G,E Am"},                    // everyone
    });
    song.loose = 0;
    song.dynamics = {{1, -3}, {8, -2}, {9, -0.5f}, {17, -1}, {25, 0}, {32.5f, 0}, {33, -3.5f}, {40, -2.5f}, {41, -0.5f}, {49, 0.5f},
        {56.5f, 0.5f}};

    const Notes kick = song.beats({{1, "9......."}, {8, "9...9..."}, {9, "9.....9.9..9...."}, {16, "9...9...9......."}, {17, "9...9..."},
        {24, "9.....9.9......."}, {25, "9.....9.9..9...."}, {32, "9......."}, {33, "8..............."}, {40, "8...8..."}, {41, "9...9..."},
        {49, "9...9..59...9..."}});
    song.mix(song.play("kick", kick, CHIP_KICK), -22);
    song.mix(song.play("snare", song.beats({{1, ""}, {5, "....6..."}, {8, "....6.....5.6789"}, {9, "....9..2....9..."}, {16, "....9...5.5.7789"},
        {17, "....9..."}, {24, "....9.....7.7.99"}, {25, "....9..2....9.3."}, {32, "....9..."}, {33, "........7......."},
            {40, "....6...5.6.7789"},
        {41, "....9..2....9..."}, {48, "....9...7.8.9.99"}, {49, "....9..2.2..9..."}}), CHIP_SNARE), -24.5f, 0.1f);
    song.mix(song.play("hat", song.beats({{1, "..4...4."}, {9, "5.733.73"}, {17, "53735373"}, {25, "5.733.73"}, {33, "4...6..."},
        {41, "53735373"}}),
        CHIP_HAT), -38, 0, 0.15f);

    const Notes bass = song.figure({{1, "1.1.8.1."}, {9, "1.118.1.1.118.5."}, {17, "1.8.1.8.1.8.5.>."}, {25, "1.118.1.1.118.5."},
        {33, "1-----1-----5---"},
        {41, "1.8.1.8.1.8.5.>."}, {49, "1.118.181.118.>."}}, 33);
    Tape low = song.play("bass", bass, CHIP_BASS, {{1, -1.5f}, {8, 0}, {33, -1}, {41, 0}});
    song.duck(low, kick, 0.4f, 0.12);
    song.mix(low, -21.5f);

    Tape chords = song.play("arpeggio", rolled(song.chords({{1, "6---------------"}, {9, "6--.5-.6--.5-.6-"}, {33, "6---------------"},
        {41, "6--.5-.6--.5-.6-"}},
        57, 76, 3)), CHIP_ARPEGGIO, {{1, -3}, {8.5f, 0.3f}, {9, -0.6f}, {33, -2.2f}, {40, 0}, {41, -0.6f}, {49, 0}});
    echo(chords, song.seconds(0.75), 0.3f, 0.2f);
    song.mix(chords, -27.5f, 0.12f, -0.15f);

    const std::string first = "a4:3 e5:5 d5:2 c5:2 b4:2 a4:2 | c5:6 a4:2 f4:4 -:4 | g4:3 e5:5 d5:2 c5:2 d5:2 e5:2 | d5:8 b4:4 -:4 | ";
    const Notes tune = song.tune({
        {9, first + "a4:3 e5:5 d5:2 e5:2 d5:2 c5:2 | c5:3 a4:3 c5:2 f5:4 -:4 | d5:4 b4:4 b4:2 e5:2 g#4:4 | a4:10 -:6 |"},
        {17, "f5:3 e5:1 d5:4 a4:4 -:4 | d5:2 b4:2 g4:4 b4:2 d5:2 -:4 | e5:3 d5:1 c5:4 g4:4 -:4 | c5:2 b4:2 a4:8 -:4 | "
            "f5:3 e5:1 d5:4 c5:2 d5:2 f5:4 | g5:6 d5:2 b4:4 -:4 | a4:2 c5:2 e5:8 -:4 |"},
        {25, first + "a4:3 e5:5 d5:2 e5:2 d5:2 c5:2 | c5:3 f5:3 e5:2 c5:4 -:4 | d5:4 g5:4 e5:2 d5:2 b4:4 | a4:10 -:6 |"},
        {41, "f5:3 e5:1 d5:4 a4:4 -:4 | d5:2 b4:2 g4:4 b4:2 d5:2 -:4 | e5:3 d5:1 c5:4 g4:4 -:4 | c5:2 b4:2 a4:8 -:4 | "
            "a4:3 c5:3 f5:6 c5:4 | b4:3 d5:3 g5:2 d5:8 | c#5:3 e5:5 a4:2 b4:2 c#5:2 e5:2 |"},
        {49, "a4:2 b4:1 c5:1 e5:4 d5:2 c5:2 b4:2 a4:2 | c5:4 f5:2 e5:2 c5:4 -:4 | g4:2 c5:2 e5:4 d5:2 c5:2 d5:2 e5:2 | d5:6 e5:2 b4:4 -:4 | "
            "a4:2 b4:1 c5:1 e5:4 d5:2 e5:2 d5:2 c5:2 | c5:3 f5:3 e5:2 c5:4 -:4 | d5:4 g5:4 e5:2 d5:2 b4:4 | a4:10 -:6 |"}});
    Tape lead = song.play("lead", tune, CHIP);
    echo(lead, song.seconds(0.75), 0.35f, 0.22f);
    song.mix(lead, -21.5f, 0.1f);

    Tape second = song.play("second", song.tune({
        {25, "e4:8 c4:8 | f4:8 a4:4 -:4 | e4:8 g4:8 | g4:8 d4:4 -:4 | c4:8 e4:8 | f4:8 a4:4 -:4 | g4:8 g#4:8 | e4:10 -:6 |"},
        {33, "-:4 a4:4 c5:4 f5:4 | d5:12 -:4 | -:4 g4:4 b4:4 e5:4 | c5:12 -:4 | -:4 a4:4 c5:4 f5:4 | g5:8 d5:4 -:4 | e5:6 d5:2 b4:8 | "
            "g#4:8 -:8 |"},
        {49, "e4:8 c4:8 | f4:8 a4:4 -:4 | e4:8 g4:8 | g4:8 d4:4 -:4 | c4:8 e4:8 | f4:8 a4:4 -:4 | g4:8 g#4:8 | e4:10 -:6 |"}}), CHIP_PULSE,
        {{25, -1}, {33, -2}, {41, -1}});
    echo(second, song.seconds(0.5), 0.4f, 0.3f);
    song.mix(second, -24.5f, 0.2f, 0.2f);

    Tape name = song.play("name", song.tune({{8, NAME}, {24, NAME}, {48, NAME}}), CHIP_PULSE);
    echo(name, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(name, -24, 0.2f, -0.1f);

    song.finish(arguments[2], -16, {.seconds = 1.2f, .delay = 0.015f, .low = 300, .high = 5500});
}
