// "Cipher", in the game: everything comes in fives and sevens. Patterns of five and of seven sixteenths run over a beat
// of four, and phrases of five bars are answered by phrases of seven. Glass plays the tune, at first alone; a wire
// spells the game's name in Morse code, five bars long; at last keys play the tune mirrored, over a steady bass drum.
#include "players.h"

int main(int, char** arguments) {
    const std::string plain = "F#m7 E D6 A E F#m7 E D6 A Bm7 D6 E";
    Song song(124, 60, 3, {
        {1, "F#m7 E D6 A E"}, {6, "F#m7 F#m7 D6 D6 Bm7 E E"},   // from bar 6 on the machine starts
        {13, plain},
        {25, "Bm7 Bm7 D6 D6 E"},                             // transmission
        {30, "Bm7 F#m7 D6 A Bm7 E C#7"},                     // a second player joins in
        {37, "F#m7 Bm7 E F#m7 Bm7 F#m7 Bm7 E F#m7 E C#m7 E"},   // the mirror
        {49, plain},
    });
    song.loose = 0.001;
    song.dynamics = {{1, -0.5f}, {12, 0}, {24.9f, 0}, {25, -1}, {29.9f, -0.5f}, {30, 0}, {48, 0}, {49, 0.6f}, {60.5f, 0}};

    const Notes kick = song.beats({{6, "9...9...9...9..."}, {12, "9...9..."},
        {13, "9...9...9...9..."},
        {17, "9...9...9......."}, {18, "9...9...9...9..5"}, {24, "9...9...9......."}, {25, "8..............."}, {29, "8.......8.8.8888"},
        {30, "9...9...9...9..5"}, {36, "9...9..."}, {37, "9...."}, {42, "9......"}, {49, "9...9...9...9..5"}, {60, "9...9...9......."}});
    song.mix(song.play("kick", kick, KICK), -22);
    song.mix(song.play("clap", song.beats({{6, "............5..."}, {12, "....5...5.5.6.78"}, {13, "....7.......7..."},
        {17, "....7.....5.6.78"},
        {18, "....7.......7..3"}, {24, "....7...7......."}, {25, ""}, {30, "....8.......8..3"}, {36, "....8...5..5.678"}, {37, "....8.......8..."},
        {41, "....8.....5.6.78"}, {42, "....8.......8..."}, {48, "....8...7.7.7788"}, {49, "....8.......8..3"}, {53, "....8.....5.6.78"},
        {54, "....8.......8..3"}, {60, "....8...7......."}}), CLAP), -26, 0.2f);
    song.mix(song.play("hat", song.beats({{6, "4.3.4.3"}, {13, "5.324"}, {18, "5.324.3"}, {25, "3...."}, {30, "5.334.3"}, {37, "53..4"},
        {42, "53..4.3"}, {49, "5.324"}, {54, "5.324.3"}}), HAT), -35.5f, 0.05f, 0.2f);
    song.mix(song.play("rim", song.beats({{13, "5...."}, {18, "5......"}, {25, ""}, {30, "5..5..."}, {37, "..5.."}, {42, "...5..5"}, {49, "5..5."},
        {54, "5..5..."}}), RIM), -32, 0.3f, -0.3f);
    song.mix(song.play("crash", {{12 * 4, 4, 0, 0.7f}, {29 * 4, 4, 0, 0.8f}, {48 * 4, 4, 0, 0.9f}}, CRASH), -34, 0.3f);

    Tape bass = song.play("bass", song.figure({{6, "..1...1...1...1. ..1...1...5.3.2."},
        {13, "..1...1...1.1.3. ..1...1...5...>."}, {17, "..1...1.1.2.3.5."}, {18, "..1...1...1.1.3. ..1...1...5...>."}, {24, "..1...1.1-------"},
        {25, "1---------------"}, {29, "1-------1-2-3-4-"}, {30, "1..1..1..1..5.8. 1..1..1..3..2.>."}, {36, "1..1..1.1..3..5."},
        {37, "1..3."}, {42, "1..35.."}, {48, "1...3...5.5.7.7."}, {49, "1.1.8.1.1.1.8.5. 1.1.8.1.1.2.3.>."}, {60, "1.1.8.1.1......."}}, 30),
        NIGHT_BASS, {{1, -0.7f}, {13, 0}, {24.8f, 0}, {25, -1}, {30, 0.2f}, {37, 0}, {49, 0.3f}, {60.8f, 0}});
    song.duck(bass, kick, 0.5f, 0.15);
    song.mix(bass, -21);

    Tape five = song.play("five", song.figure({{6, "8.c.a"}, {25, ""}, {30, "8ac.f"}, {37, "8.c.a"}, {42, ""},
        {49, "8.c.a"}}, 50), GLINT, {{1, -0.6f},
        {12, 0.4f}, {13, -0.3f}, {37, -0.6f}, {49, 0.2f}});
    echo(five, song.seconds(0.75), 0.4f, 0.3f);
    song.duck(five, kick, 0.3f);
    song.mix(five, -27, 0.2f, -0.35f);
    Tape seven = song.play("seven", song.figure({{6, "5..8.a."}, {25, ""}, {30, "5..8.a."}, {37, ""}, {42, "5..8.a."}}, 50), MUTED, 0.3f);
    echo(seven, song.seconds(0.5), 0.35f, 0.25f);
    song.mix(seven, -26.5f, 0.2f, 0.35f);

    const std::string z = "8--.8--.8.8...", e = "8...", l = "8.8--.8.8...", v = "8.8.8.8--...", a = "8.8--...", r = "8.8--.8...", i = "8.8...",
        n = "8--.8.........";
    Tape code = song.play("code", song.figure({{25, z + e + l + v + a + r + i + n}, {30, ""}}, 57), CHIP_PULSE, -1.5f);
    echo(code, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(code, -22.5f, 0.4f);

    const std::string word = "c#5:6 a4:2 f#4:4 a4:4 | b4:6 g#4:2 e4:4 -:4 | ",
        asks = word + "a4:3 b4:3 d5:4 e5:2 f#5:4 | e5:6 d5:2 c#5:4 a4:4 | b4:10 -:6 | ";
    Tape glass = song.play("glass", song.tune({
        {1, asks}, {6, "c#5:6 a4:2 -:8 | c#5:6 a4:2 f#4:4 -:4 |"},   // letter by letter
        {13, asks + word + "a4:3 b4:3 d5:4 e5:2 f#5:4 | e5:3 f#5:3 e5:2 c#5:4 a4:4 | "
             "b4:4 c#5:2 d5:6 f#5:4 | f#5:3 e5:3 d5:4 b4:6 | c#5:2 b4:8 -:6 |"},
        {49, asks + word + "f#5:3 e5:3 d5:4 b4:2 d5:4 | e5:3 f#5:3 e5:2 c#5:4 a4:4 | "
             "b4:4 c#5:2 d5:6 f#5:4 | a4:3 b4:3 a4:4 f#4:6 | g#4:8 -:8 |"}}), GLASS, 0.4f);
    echo(glass, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(glass, -19.5f, 0.3f);

    Tape pulse = song.play("pulse", song.tune({
        {30, "-:2 f#5:2 e5:2 d5:4 c#5:2 b4:2 -:2 | -:2 e5:2 c#5:2 b4:2 a4:6 -:2 | -:2 f#5:2 e5:2 d5:4 b4:2 a4:2 -:2 | "
             "-:2 c#5:2 d5:2 e5:2 c#5:6 -:2 | d5:4 c#5:2 d5:2 f#5:6 -:2 | e5:4 d5:2 b4:2 g#4:6 -:2 | b4:4 c#5:4 f5:6 -:2 |"},
        {53, "-:8 g#4:2 b4:2 e5:2 d5:2 | c#5:4 -:12 |"}}), HORIZON_LEAD, -0.4f);
    echo(pulse, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(pulse, -21, 0.3f);

    const std::string drow = "a4:6 c#5:2 e5:4 c#5:4 | b4:6 d5:2 f#5:4 -:4 | ";
    Tape mirror = song.play("mirror", song.tune({
        {12, NAME},
        {37, drow + "c#5:3 b4:3 g#4:4 f#4:2 e4:4 | f#4:6 g#4:2 a4:4 c#5:4 | b4:10 -:6 | " +
             drow + "c#5:3 b4:3 g#4:4 f#4:2 e4:4 | f#4:3 e4:3 f#4:2 a4:4 c#5:4 | "
             "b4:4 a4:2 g#4:6 e4:4 | e4:3 f#4:3 g#4:4 b4:6 | a4:2 b4:8 -:6 |"}, {60, NAME}}), LANTERN_KEYS, 0.5f);
    echo(mirror, song.seconds(0.75), 0.4f, 0.25f);
    song.mix(mirror, -20, 0.35f, 0.1f);

    Tape pad = song.play("pad", song.chords({{6, "=---------------"}}, 56, 76, 3), WARM_PAD);
    filter(pad, Pass::high, 230);
    filter(pad, Pass::low, {{1, 1000}, {12, 3500}, {13, 2000}, {25, 6000}, {30, 2500}, {37, 4500}, {48, 2500}, {49, 6000}});
    song.duck(pad, kick, 0.6f, 0.3);
    song.mix(pad, -27, 0.45f);

    song.finish(arguments[2], IN_ROUNDS, {.seconds = 2, .delay = 0.025f, .low = 280, .high = 5500});
}
