// "Cosmos", in the menus: D lydian without a pulse. One tune passes at three speeds, as bodies on three orbits do: a
// choir sings it, at first alone, a darker one takes twice as long, and now and then a comet rushes through.
#include "players.h"

int main(int, char** arguments) {
    const std::string orbit = "Dmaj9 F#m7 Bm7 F#m7 E9sus4 Dmaj9 E7 A6 ";
    Song song(56, 28, 3, {{1, "Dmaj9 F#m7 D E/D"}, {5, orbit}, {13, "Bm7 E D E9sus4"}, {17, orbit}, {25, "D E/D D E9sus4"}});
    song.loose = 0.03;
    song.dynamics = {{1, 0}, {5, 0}, {12.8f, 0}, {13, 0.5f}, {17, 0}, {25, 0.5f}, {28.5f, 0}};

    const std::string call = "a4:6 e5:10 | f#5:4 e5:4 c#5:8 | ", tune = call + "b4:6 c#5:2 d5:8 | e5:4 c#5:2 b4:2 a4:8 | ",
        back = "a4:6 e5:10 | f#5:4 e5:4 a5:8 | d5:6 c#5:2 b4:8 | a4:4 b4:2 c#5:2 e5:8 | ",
        later_on = call + "b4:4 c#5:2 d5:2 e5:8 | e5:6 b4:2 c#5:8 | ",
        twice_as_long = "a3:12 e4:20 f#4:14 e4:2 | c#4:16 | b3:16 | d4:16 | e4:10 c#4:2 b3:4 | a3:16 | ";
    Tape voice = song.play("voice", song.tune({{1, call}, {5, tune + later_on}, {17, back + later_on}}), CHOIR, 0.6f);
    sing(voice);
    song.mix(voice, -18, 0.6f, -0.1f);
    Tape dark = song.play("dark", song.tune({{5, twice_as_long}, {17, twice_as_long}}), CHOIR, -0.3f);
    sing(dark);
    song.mix(dark, -23.5f, 0.7f, 0.2f);
    Tape comet = song.play("comet", song.tune({
        {3, "-:8 a4:2 e5:2 f#5:1 e5:1 c#5:2 | b4:2 d5:2 e5:1 c#5:1 b4:10 |"}, {14, "-:8 b4:2 f#5:2 e5:1 d5:1 b4:2 | a4:2 d5:2 e5:1 c#5:1 a4:10 |"},
        {18, "-:8 a4:2 e5:2 f#5:1 e5:1 c#5:2 | b4:2 d5:2 e5:1 c#5:1 b4:10 |"}, {22, "-:8 a4:2 e5:2 f#5:1 e5:1 c#5:2 | "
            "b4:2 d5:2 e5:1 d5:1 b4:10 |"}}),
        HARP, 0.5f);
    echo(comet, 0.61, 0.5f, 0.4f);
    song.mix(comet, -24, 0.6f, 0.3f);

    Tape far = song.play("far", song.chords({{3, "=---------------"}}, 57, 78, 4), CHOIR, -0.8f);
    filter(far, Pass::bell, 900, 0, -6), filter(far, Pass::bell, 2900, 0.6f, 6);
    filter(far, Pass::low, {{1, 1500}, {9, 4000}, {13, 1800}, {20, 5000}, {25, 2000}});
    song.mix(far, -26.5f, 0.8f);

    Tape lights = song.play("lights", song.figure({{3, "8....c.......a..f......"}, {9, "c.....8....a......."},
        {17, "8....c.......a..f......"}}, 57), GLASS, 1.2f);
    echo(lights, 0.93, 0.55f, 0.45f);
    song.mix(lights, -26.5f, 0.7f, 0.2f);
    Tape name = song.play("name", song.tune({{16, "-:4 b5:3 a5:3 e5:3 d5:3 |"}, {28, "-:4 b5:3 a5:3 e5:3 d5:3 |"}}), GLASS);
    echo(name, 0.8, 0.5f, 0.4f);
    song.mix(name, -24.5f, 0.7f, -0.2f);

    lay_carpet(song, {{3, "=---------------"}}, {{1, 900}, {9, 4000}, {17, 2000}, {25, 5500}}, -28);
    song.mix(song.play("wind", {{8, 52, 0, 0.8f}, {52, 64, 0, 0.8f}}, RAIN, 0.2f), -36, 0.2f);
    const std::string ground = "d2:12 e2:4 | f#2:16 | b2:8 f#2:8 | f#2:12 c#2:4 | e2:16 | d2:12 f#2:4 | e2:8 g#2:8 | a2:16 | ";
    song.mix(song.play("ground", song.tune({{3, "d2:32"}, {5, ground}, {13, "b2:8 f#2:8 | e2:12 b1:4 | d2:32"}, {17, ground}, {25, "d2:48 e2:16"}}),
        ROUND_BASS, 0.2f), -21.5f, 0.2f);
    song.finish(arguments[2], IN_MENUS, {.seconds = 5, .delay = 0.05f, .low = 220, .high = 5000});
}
