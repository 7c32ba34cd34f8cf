// "Cipher", in the game: patterns of five and of seven sixteenths run over a beat of four in F sharp minor, so that they meet
// in ever new ways. Glass reads the plain text aloud.
#include "players.h"

int main(int, char** arguments) {
    Song song(124, 56, 3, {
        {1, "F#m7 F#m7 D6 E"}, {9, "F#m7 E D6 A F#m7 E D6 E"}, {17, "Bm7 Bm7 F#m7 F#m7 D6 D6 E E"}, {25, "F#m7 E D6 A F#m7 E Bm7 C#m7"},
        {33, "D6 D6 A A Bm7 Bm7 E E"}, {41, "Bm7 Bm7 F#m7 F#m7 D6 D6 E C#7"}, {49, "F#m7 E D6 A F#m7 E D6,E F#m7"},
    });
    song.loose = 0.001;
    song.dynamics = {{1, -1}, {8, -0.5f}, {9, 0}, {17, -0.5f}, {25, 0}, {32.5f, 0}, {33, -2}, {40, -1}, {41, -0.5f}, {49, 0.5f}, {56.5f, 0}};

    const Notes kick = song.beats({{1, "9..............."}, {5, "9...9...9...9..."}, {8, "9...9..."}, {9, "9...9...9...9..."},
        {24, "9...9...9......."}, {25, "9...9...9...9..5"}, {32, "9......."}, {33, ""}, {37, "7..............."},
        {41, "9...9...9...9..."}, {48, "9...9...9......."}, {49, "9...9...9...9..5"}});
    song.mix(song.play("kick", kick, KICK), -22);
    song.mix(song.play("clap", song.beats({{1, ""}, {9, "....7.......7..."}, {24, "....7.....5.6.78"}, {25, "....8.......8..3"}, {33, ""},
        {41, "....7.......7..."}, {48, "....7.....5.6.78"}, {49, "....8.......8..3"}}), CLAP), -26, 0.2f);
    song.mix(song.play("hat", song.beats({{1, "4..4."}, {9, "5.324.3"}, {17, "5.33."}, {25, "5.324.3"}, {33, "3...."}, {41, "5.33."},
        {49, "5.324.3"}}), HAT), -35.5f, 0.05f, 0.2f);
    song.mix(song.play("rim", song.beats({{9, "5......"}, {17, "5...."}, {25, "5..5..."}, {33, "4........."}, {41, "5...."},
        {49, "5..5..."}}), RIM), -32, 0.3f, -0.3f);
    song.mix(song.play("crash", {{24 * 4, 4, 0, 0.7f}, {48 * 4, 4, 0, 0.9f}}, CRASH), -34, 0.3f);

    Tape bass = song.play("bass", song.figure({{1, ""}, {5, "1---------------"}, {9, "..1...1...1...1."}, {17, "1..1..1..1..5.8."},
        {25, "..1...1...1.5.8."}, {33, "1---------------"}, {41, "1..1..1..1..5.8."}, {49, "1.1.8.1.1.1.8.5."}}, 30), NIGHT_BASS, {{5, -1}, {9, 0},
        {33, -1.2f}, {41, 0}});
    song.duck(bass, kick, 0.5f, 0.15);
    song.mix(bass, -21);

    Tape five = song.play("five", song.figure({{1, "8.c.a"}, {17, "8ac.f"}, {25, "8.c.a"}, {33, "8...c....."}, {41, "8ac.f"},
        {49, "8.c.a"}}, 50), GLINT, {{1, -0.8f}, {8, 0.3f}, {9, -0.3f}, {33, -1}, {41, 0}, {49, 0.4f}});
    echo(five, song.seconds(0.75), 0.4f, 0.3f);
    song.duck(five, kick, 0.3f);
    song.mix(five, -27, 0.2f, -0.35f);
    Tape seven = song.play("seven", song.figure({{1, ""}, {5, "5..8.a."}, {17, ""}, {25, "5..8.a."}, {33, "5......8......"}, {41, ""},
        {49, "5..8.a."}}, 50), MUTED, 0.3f);
    echo(seven, song.seconds(0.5), 0.35f, 0.25f);
    song.mix(seven, -26.5f, 0.2f, 0.35f);

    const std::string text = "c#5:6 a4:2 f#4:4 a4:4 | b4:6 g#4:2 e4:4 -:4 | a4:3 b4:3 d5:6 f#5:4 | e5:10 -:6 | ";
    Tape glass = song.play("glass", song.tune({
        {9, text + "c#5:6 e5:2 f#5:4 e5:4 | e5:2 b4:6 g#4:4 -:4 | a4:3 b4:3 d5:6 a4:4 | b4:10 -:6 |"},
        {25, text + "c#5:6 e5:2 f#5:4 e5:4 | e5:2 b4:6 g#4:4 -:4 | f#5:3 d5:3 b4:6 d5:4 | e5:6 c#5:2 g#4:4 -:4 |"},
        {49, text + "f#5:6 e5:2 c#5:4 e5:4 | e5:2 b4:6 g#4:4 -:4 | a4:3 d5:5 b4:3 e5:5 | f#4:10 -:6 |"}}), GLASS, 0.4f);
    echo(glass, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(glass, -19.5f, 0.3f);

    Tape pulse = song.play("pulse", song.tune({
        {17, "-:2 f#4:2 b4:4 d5:2 f#5:4 -:2 | -:2 d5:2 b4:4 a4:4 -:4 | -:2 f#4:2 a4:4 c#5:2 e5:4 -:2 | -:2 c#5:2 a4:4 f#4:4 -:4 | "
            "-:2 a4:2 d5:4 f#5:2 d5:4 -:2 | -:2 b4:2 d5:4 a4:6 -:2 | b4:4 e5:4 g#4:4 b4:4 | e5:8 -:8 |"},
        {41, "-:2 f#4:2 b4:4 d5:2 f#5:4 -:2 | -:2 d5:2 b4:4 a4:4 -:4 | -:2 f#4:2 a4:4 c#5:2 e5:4 -:2 | -:2 c#5:2 a4:4 f#4:4 -:4 | "
            "-:2 a4:2 d5:4 f#5:2 d5:4 -:2 | -:2 b4:2 d5:4 f#5:6 -:2 | e5:4 g#5:4 e5:4 b4:4 | c#5:4 f5:8 -:4 |"}}), HORIZON_LEAD, -0.4f);
    echo(pulse, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(pulse, -21, 0.3f);

    Tape key = song.play("key", song.tune({{8, NAME}, {33, "a4:4 f#5:8 -:4 | -:4 d5:4 a4:8 | a4:4 e5:8 -:4 | -:4 c#5:4 a4:8 | b4:4 f#5:8 -:4 | "
        "-:4 d5:4 b4:8 | b4:4 e5:8 -:4 |"}, {40, NAME}}), LANTERN_KEYS, 0.2f);
    echo(key, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(key, -22, 0.5f, 0.1f);

    Tape pad = song.play("pad", song.chords({{1, "=---------------"}}, 56, 76, 3), WARM_PAD);
    filter(pad, Pass::high, 230);
    filter(pad, Pass::low, {{1, 1000}, {8, 3500}, {9, 2000}, {33, 6000}, {41, 1800}, {49, 6000}});
    song.duck(pad, kick, 0.6f, 0.3);
    song.mix(pad, -27, 0.45f);

    song.finish(arguments[2], -16, {.seconds = 2, .delay = 0.025f, .low = 280, .high = 5500});
}
