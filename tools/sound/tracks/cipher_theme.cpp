// "Cipher", in the game: everything counts five and seven. Patterns of five and of seven sixteenths run over a beat of four,
// and phrases of five bars are answered by phrases of seven. Glass reads the plain text aloud.
#include "players.h"

int main(int, char** arguments) {
    const std::string plain = "F#m7 E D6 A E F#m7 E D6 A Bm7 D6 E";
    Song song(124, 60, 3, {
        {1, "F#m7 F#m7 D6 D6 E F#m7 F#m7 D6 D6 Bm7 E E"},    // the machine starts
        {13, plain},
        {25, "Bm7 F#m7 D6 A E Bm7 F#m7 D6 A Bm7 E C#7"},     // a second hand writes
        {37, "D6 D6 A A E D6 D6 Bm7 Bm7 A E E"},             // the key
        {49, plain},
    });
    song.loose = 0.001;
    song.dynamics = {{1, -1}, {12, -0.5f}, {13, 0}, {25, -0.5f}, {36.5f, 0}, {37, -2}, {48, -0.5f}, {49, 0.5f}, {60.5f, 0}};

    const Notes kick = song.beats({{1, "9..............."}, {6, "9...9...9...9..."}, {12, "9...9..."}, {13, "9...9...9...9..."},
        {17, "9...9...9......."}, {18, "9...9...9...9..5"}, {24, "9...9...9......."},
        {25, "9...9...9...9..."}, {36, "9......."}, {37, ""}, {42, "7..............."}, {47, "8...8...8.8.8888"}, {48, "9..............."},
            {49, "9...9...9...9..5"}});
    song.mix(song.play("kick", kick, KICK), -22);
    song.mix(song.play("clap", song.beats({{13, "....7.......7..."}, {17, "....7.....5.6.78"}, {18, "....7.......7..3"}, {24, "....7.....5.6.78"},
        {25, "....8.......8..3"}, {36, "....8..."}, {37, ""}, {49, "....8.......8..3"}}), CLAP), -26, 0.2f);
    song.mix(song.play("hat", song.beats({{1, "4..4."}, {13, "5.324"}, {18, "5.324.3"}, {25, "5.33."}, {30, "5.334.3"}, {37, "3...."},
        {49, "5.324"}, {54, "5.324.3"}}), HAT), -35.5f, 0.05f, 0.2f);
    song.mix(song.play("rim", song.beats({{13, "5...."}, {18, "5......"}, {25, "5..5."}, {30, "5..5..."}, {37, "4........."}, {49, "5..5."},
        {54, "5..5..."}}), RIM), -32, 0.3f, -0.3f);
    song.mix(song.play("crash", {{12 * 4, 4, 0, 0.7f}, {48 * 4, 4, 0, 0.9f}}, CRASH), -34, 0.3f);

    Tape bass = song.play("bass", song.figure({{1, ""}, {6, "1---------------"}, {13, "..1...1...1...1."}, {25, "1..1..1..1..5.8."},
        {37, "1---------------"}, {49, "1.1.8.1.1.1.8.5."}}, 30), NIGHT_BASS, {{6, -1}, {13, 0}, {37, -1.2f}, {48, 0}});
    song.duck(bass, kick, 0.5f, 0.15);
    song.mix(bass, -21);

    Tape five = song.play("five", song.figure({{1, "8.c.a"}, {25, "8ac.f"}, {37, "8...c....."}, {47, "8.c.a"}}, 50), GLINT, {{1, -0.8f},
        {12, 0.4f}, {13, -0.3f}, {37, -1}, {48.5f, 0.6f}, {49, 0.2f}});
    echo(five, song.seconds(0.75), 0.4f, 0.3f);
    song.duck(five, kick, 0.3f);
    song.mix(five, -27, 0.2f, -0.35f);
    Tape seven = song.play("seven", song.figure({{6, "5..8.a."}, {25, ""}, {30, "5..8.a."}, {37, "5......8......"},
        {49, "5..8.a."}}, 50), MUTED, 0.3f);
    echo(seven, song.seconds(0.5), 0.35f, 0.25f);
    song.mix(seven, -26.5f, 0.2f, 0.35f);

    const std::string asks = "c#5:6 a4:2 f#4:4 a4:4 | b4:6 g#4:2 e4:4 -:4 | a4:3 b4:3 d5:6 f#5:4 | e5:6 c#5:6 a4:4 | b4:10 -:6 | ";
    Tape glass = song.play("glass", song.tune({
        {13, asks + "c#5:6 e5:2 f#5:4 e5:4 | e5:2 b4:6 g#4:4 -:4 | a4:3 b4:3 d5:6 f#5:4 | e5:6 c#5:6 a4:4 | b4:3 d5:3 f#5:6 d5:4 | "
            "a4:3 d5:3 f#5:4 a4:6 | b4:10 -:6 |"},
        {49, asks + "f#5:6 e5:2 c#5:4 e5:4 | e5:2 b4:6 g#4:4 -:4 | f#5:3 d5:3 b4:6 d5:4 | e5:6 c#5:6 a4:4 | b4:3 d5:3 f#5:6 d5:4 | "
            "a4:3 d5:3 a4:4 f#4:6 | g#4:10 -:6 |"}}), GLASS, 0.4f);
    echo(glass, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(glass, -19.5f, 0.3f);

    const std::string writes = "-:2 f#4:2 b4:4 d5:2 f#5:4 -:2 | -:2 e5:2 c#5:4 a4:6 -:2 | -:2 a4:2 d5:4 f#5:2 d5:4 -:2 | ";
    Tape pulse = song.play("pulse", song.tune({{25, writes + "-:2 c#5:2 e5:4 a4:6 -:2 | b4:4 e5:8 -:4 | " + writes + "-:2 c#5:2 e5:4 a5:6 -:2 | "
        "f#5:4 d5:4 b4:8 | e5:4 g#5:4 e5:4 b4:4 | c#5:4 f5:8 -:4 |"}}), HORIZON_LEAD, -0.4f);
    echo(pulse, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(pulse, -21, 0.3f);

    Tape key = song.play("key", song.tune({{12, NAME}, {37, "a4:4 f#5:8 -:4 | -:4 d5:4 a4:8 | a4:4 e5:8 -:4 | -:4 c#5:4 a4:8 | b4:4 e5:10 -:2 | "
        "a4:4 f#5:8 -:4 | -:4 d5:4 a4:8 | b4:4 f#5:8 -:4 | -:4 d5:4 b4:8 | c#5:4 a5:8 -:4 | -:4 g#5:4 e5:8 | " + NAME}}), LANTERN_KEYS, 0.2f);
    echo(key, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(key, -22, 0.5f, 0.1f);

    Tape pad = song.play("pad", song.chords({{1, "=---------------"}}, 56, 76, 3), WARM_PAD);
    filter(pad, Pass::high, 230);
    filter(pad, Pass::low, {{1, 1000}, {12, 3500}, {13, 2000}, {37, 6000}, {48, 1800}, {49, 6000}});
    song.duck(pad, kick, 0.6f, 0.3);
    song.mix(pad, -27, 0.45f);

    song.finish(arguments[2], -16, {.seconds = 2, .delay = 0.025f, .low = 280, .high = 5500});
}
