// "Cosmos", in the menus: D lydian without a pulse. Choirs drift past each other at their own speeds; now and then a light
// answers another, far away.
#include "players.h"

int main(int, char** arguments) {
    Song song(56, 28, 3, {{1, "D E/D D E/D D E/D D E9sus4"}, {9, "Bm7 A6 F#m7 E Bm7 A6 E E9sus4"}, {17, "D E/D F#m7 E D E/D Bm7 E"},
        {25, "D E/D D E9sus4"}});
    song.loose = 0.03;
    song.dynamics = {{1, -0.5f}, {9, 0}, {17, 0.5f}, {25, -0.5f}, {28.5f, -0.5f}};

    Tape voice = song.play("voice", song.tune({
        {3, "-:4 a4:12 | b4:16 | f#4:8 a4:8 | g#4:14 -:2 |"},
        {9, "-:4 f#4:4 d5:8 | c#5:16 | -:4 a4:4 e5:8 | b4:16 | -:4 d5:4 f#5:8 | e5:16 | b4:8 g#4:8 | e4:12 -:4 |"},
        {17, "f#4:6 d5:10 | b4:12 -:4 | a4:6 f#5:10 | e5:12 -:4 | f#4:6 d5:10 | g#4:4 b4:8 -:4 | d5:8 f#5:8 | e5:12 -:4 |"}}), CHOIR, 0.6f);
    sing(voice);
    song.mix(voice, -18.8f, 0.6f);

    Tape far = song.play("far", song.chords({{1, "=---------------"}}, 57, 78, 4), CHOIR, -0.8f);
    filter(far, Pass::bell, 900, 0, -6), filter(far, Pass::bell, 2900, 0.6f, 6);
    filter(far, Pass::low, {{1, 1500}, {9, 4000}, {13, 1800}, {20, 5000}, {25, 2000}});
    song.mix(far, -25.5f, 0.8f);

    Tape lights = song.play("lights", song.figure({{1, "8....c.......a..f......"}, {9, "c.....8....a......."},
        {17, "8....c.......a..f......"}}, 57), GLASS, 1.2f);
    echo(lights, 0.93, 0.55f, 0.45f);
    song.mix(lights, -26.5f, 0.7f, 0.2f);
    Tape name = song.play("name", song.tune({{8, "-:4 b5:3 a5:3 e5:3 -:3 |"}, {16, "-:4 b5:3 a5:3 e5:3 d5:3 |"},
        {28, "-:4 b5:3 a5:3 e5:3 d5:3 |"}}), GLASS);
    echo(name, 0.8, 0.5f, 0.4f);
    song.mix(name, -24.5f, 0.7f, -0.2f);

    Tape harp = song.play("comet", song.figure({{17, "158acf.. ........"}, {25, ""}}, 50), HARP, 0.3f);
    echo(harp, 0.61, 0.5f, 0.4f);
    song.mix(harp, -27, 0.6f, 0.3f);

    lay_carpet(song, {{1, "=---------------"}}, {{1, 900}, {9, 4000}, {17, 2000}, {25, 5500}}, -28);
    song.mix(song.play("wind", {{0, 60, 0, 0.8f}, {52, 64, 0, 0.8f}}, RAIN, 0.2f), -36, 0.2f);
    song.mix(song.play("ground", song.figure({{1, "1---------------"}}, 38), ROUND_BASS, 0.2f), -21.5f, 0.2f);
    song.finish(arguments[2], -16, {.seconds = 5, .delay = 0.05f, .low = 220, .high = 5000});
}
