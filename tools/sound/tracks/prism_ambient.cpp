// "Prism", in the menus: slow refraction in D lydian. The theme's three falling steps, one at a time, each in its own light.
#include "players.h"

int main(int, char** arguments) {
    Song song(74, 32, 3, {{1, "D E/D D E/D"}, {5, "D A6 F#m7 E D A6 Bm7 E"}, {13, "F#m7 E D D Bm7 A6 E9sus4 E"}, {21, "D A6 F#m7 E D A6 Bm7,E A"},
        {29, "D E/D D E9sus4"}});
    song.loose = 0.006;
    song.dynamics = {{1, -0.5f}, {5, 0}, {13, 0}, {21, 0.5f}, {32.5f, -0.5f}};

    const std::string ray = "f#5:6 d5:6 a4:4 | e5:6 c#5:6 a4:4 | c#5:6 a4:6 f#4:4 | b4:12 -:4 | ";
    Tape glass = song.play("glass", song.tune({{5, ray + "f#5:6 d5:6 a4:4 | e5:6 c#5:6 e5:4 | d5:6 b4:6 f#4:4 | g#4:12 -:4 |"},
        {21, ray + "f#5:6 a5:6 f#5:4 | e5:6 c#5:6 a4:4 | f#4:4 b4:4 g#4:4 e5:4 | c#5:12 -:4 |"}}), GLASS, 0.9f);
    echo(glass, song.seconds(0.75), 0.4f, 0.25f);
    song.mix(glass, -19.5f, 0.5f);

    Tape keys = song.play("keys", song.tune({{13, "-:4 c#5:4 e5:4 a5:4 | g#5:8 e5:8 | -:4 a4:4 d5:4 f#5:4 | d5:8 a4:8 | -:4 d5:4 f#5:4 b4:4 | "
        "c#5:8 e5:8 | " + SLOW_NAME + " g#4:8 b4:4 -:4 |"}}), LANTERN_KEYS, 0.6f);
    echo(keys, song.seconds(1.5), 0.3f, 0.2f);
    song.mix(keys, -20.5f, 0.45f, 0.1f);

    Tape spread = song.play("spread", song.figure({{1, "8..a..c..f..c..a"}, {5, "5...8...a...c..."}, {13, "8.a.c.f.c.a.8.5."},
        {21, "5..8..a..c..a..8"}, {29, "8..a..c..f..c..a"}}, 52), HARP, 0.5f);
    echo(spread, song.seconds(0.75), 0.45f, 0.35f);
    song.mix(spread, -25, 0.5f, 0.3f);
    song.mix(song.play("name", song.tune({{4, "-:8 b5:2 a5:2 e5:2 -:2 |"}, {32, "b5:3 a5:3 e5:3 d5:3 -:4 |"}}), GLASS), -24, 0.7f, -0.2f);

    Tape saws = song.play("saws", song.chords({{1, "=---------------"}}, 57, 78, 4), BRIGHT_SAWS, -0.8f);
    filter(saws, Pass::high, 250);
    filter(saws, Pass::low, {{1, 700}, {5, 1500}, {9, 800}, {13, 3500}, {20, 1200}, {21, 1200}, {27, 4000}, {32, 900}});
    chorus(saws, 5, 0.3f, 0.6f);
    song.mix(saws, -26, 0.6f);
    song.mix(song.play("bass", song.figure({{1, "1---------------"}, {13, "1-------5-------"}, {21, "1-----------5---"},
        {29, "1---------------"}}, 33), ROUND_BASS, -0.3f), -22.5f);
    song.mix(song.play("kick", song.beats({{13, "6......."}, {21, "7......."}, {29, ""}}), SOFT_KICK), -28);
    song.mix(song.play("dust", song.beats({{5, "..2...3...2...32"}, {29, ""}}), SHAKER), -34, 0.4f, -0.3f);
    song.finish(arguments[2], -16, {.seconds = 3.6f, .delay = 0.04f, .low = 240, .high = 5500});
}
