// "Prism", in the game: trance in A major, a colour for every chord. Stacked saws sing the theme, light gets through in the
// middle, and the colours come back one by one before everything shines.
#include "players.h"

int main(int, char** arguments) {
    Song song(134, 56, 3, {
        {1, "F#m7 D E A"}, {9, "A E/G# F#m D A E/G# D E"}, {17, "F#m7 D E A"}, {25, "A E/G# F#m D Bm7 E/G# D E"},
        {33, "D D E E F#m7 F#m7 E/G# A"}, {41, "D E F#m A/C# D E Bm7 E"}, {49, "A E/G# F#m D A E/G# D,E A"},
    });
    song.loose = 0.002;
    song.dynamics = {{1, -1}, {8, 0}, {9, 0}, {17, -1}, {25, 0.5f}, {32.5f, 0.5f}, {33, -2.5f}, {40, -2}, {41, -1.5f}, {48, -0.5f}, {49, 0.5f},
        {56.5f, 0.5f}};

    const Notes kick = song.beats({{1, "9...9...9...9..."}, {8, "9...9..."}, {9, "9...9...9...9..."}, {16, "9...9...9......."},
        {17, "9...9...9...9..."}, {24, "9...9..."}, {25, "9...9...9...9..."}, {32, "9......."}, {33, ""},
        {41, "7.......7......."}, {45, "7...7...7...7..."}, {47, "8.8.8.8."}, {48, "88888888........"}, {49, "9...9...9...9..."}});
    song.mix(song.play("kick", kick, KICK), -21.5f);
    song.mix(song.play("clap", song.beats({{1, ""}, {5, "....7.......7..."}, {8, "....7...5.5.6789"}, {9, "....9.......9..."},
        {24, "....7...5.5.6789"}, {25, "....9.......9..."}, {32, "....9..."}, {33, ""}, {45, "....5.......5..."}, {47, "4.4.5.5.6.6.7.7."},
        {48, "77888899........"}, {49, "....9.......9..."}}), CLAP), -25, 0.2f);
    song.mix(song.play("open hat", song.beats({{1, ""}, {5, "..6...6."}, {33, ""}, {45, "..5...5."}, {48, ""},
        {49, "..6...6."}}), OPEN_HAT), -34, 0.05f, 0.1f);
    song.mix(song.play("hat", song.beats({{1, "3.4.3.43"}, {17, "33433343"}, {33, ""}, {41, "3.4.3.43"},
        {49, "33433343"}}), HAT), -36, 0.05f, 0.25f);
    song.mix(song.play("crash", {{8 * 4, 4, 0, 0.8f}, {24 * 4, 4, 0, 0.9f}, {48 * 4, 4, 0, 1}}, CRASH), -33, 0.3f);
    song.mix(song.play("riser", {{22 * 4, 8, 0, 0.6f}, {44 * 4, 14, 0, 0.8f}}, RISER), -34, 0.3f);

    Tape bass = song.play("bass", song.figure({{1, ".111.111"}, {16, ".111.111.1.1...."}, {17, ".111.111"}, {32, "1-------"},
        {33, "1---------------"}, {41, "1-------1-----1-"}, {45, ".111.111"}, {48, "1-------........"},
        {49, ".111.111.118.118"}}, 32), NIGHT_BASS, {{1, -0.6f}, {9, 0}, {33, -1}, {41, -0.8f}, {47, 0.5f}, {49, 0.2f}});
    song.duck(bass, kick, 0.5f, 0.12);
    song.mix(bass, -21);

    const std::string first = "e5:3 c#5:3 a4:2 c#5:3 e5:3 -:2 | b4:3 g#4:3 e4:2 b4:6 -:2 | c#5:3 a4:3 f#4:2 a4:3 c#5:3 -:2 | "
        "d5:3 a4:3 f#4:2 a4:6 -:2 | ";
    const Notes theme = song.tune({
        {9, first + "e5:3 c#5:3 a4:2 c#5:3 e5:3 -:2 | g#5:3 e5:3 b4:2 e5:6 -:2 | f#5:3 d5:3 a4:2 d5:3 f#5:3 -:2 | e5:6 b4:6 -:4 |"},
        {25, first + "f#5:3 d5:3 b4:2 d5:3 f#5:3 -:2 | g#5:3 e5:3 b4:2 e5:6 -:2 | f#5:3 d5:3 a4:2 d5:3 a4:3 -:2 | b4:6 e5:6 -:4 |"},
        {49, first + "e5:3 c#5:3 a4:2 e5:3 a5:3 -:2 | g#5:3 e5:3 b4:2 e5:6 -:2 | f#5:3 d5:3 a4:2 b4:3 g#4:3 -:2 | a4:10 -:6 |"}});
    Tape saws = song.play("saws", theme, BRIGHT_SAWS, {{9, 0}, {25, 0.4f}, {49, 0.5f}});
    song.duck(saws, kick, 0.3f, 0.15);
    echo(saws, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(saws, -19.5f, 0.3f);
    song.mix(song.play("below", moved(theme, -12, 24 * 4), BRIGHT_SAWS, -0.5f), -25.5f, 0.2f);

    Tape light = song.play("light", song.tune({
        {33, "f#4:4 a4:4 d5:8 | f#5:6 e5:2 d5:8 | e5:8 b4:8 | g#4:12 -:4 | a4:4 c#5:4 f#5:8 | e5:6 c#5:2 a4:8 | b4:8 e5:8 | c#5:12 -:4 |"},
        {41, "d5:8 f#5:8 | e5:8 b4:8 | c#5:8 f#5:8 | e5:12 -:4 | d5:8 f#5:8 | e5:8 g#5:8 | f#5:8 d5:8 | b4:4 e5:4 -:8 |"}}), FELT_PIANO, 0.6f);
    echo(light, song.seconds(0.75), 0.4f, 0.25f);
    song.mix(light, -20.5f, 0.5f);

    Tape arp = song.play("colours", song.figure({{1, "8ac8acf8"}, {9, "..8...a...c...8."}, {17, "8ac8acf8 ca8cafca"}, {32, ""}, {37, "8.a.c.a."},
        {41, "8.acf.ac"}, {45, "8ac8acf8 ca8cafca"}, {48, "8acfcacf........"}, {49, "8ac8acf8"}}, 57), GLINT,
        {{1, -1.2f}, {8.5f, 0.8f}, {9, -0.4f}, {17, -0.6f}, {24.5f, 1}, {25, -0.2f}, {37, -1.6f}, {48.5f, 1.2f}, {49, 0}});
    echo(arp, song.seconds(0.75), 0.45f, 0.35f);
    song.duck(arp, kick, 0.4f, 0.2);
    song.mix(arp, -26.5f, 0.3f);

    Tape glass = song.play("name", song.tune({{17, "-:16 | -:8 a4:2 d5:2 f#5:4 | -:16 | -:8 a4:2 c#5:2 e5:4 | -:16 | -:8 a4:2 d5:2 a5:4 | -:16 |"},
        {24, NAME}, {40, NAME}}), GLASS);
    echo(glass, song.seconds(0.75), 0.5f, 0.35f);
    song.mix(glass, -23, 0.5f, 0.15f);

    Tape pad = song.play("pad", song.chords({{1, "=---------------"}}, 56, 77, 4), WARM_PAD, 0.5f);
    filter(pad, Pass::high, 230);
    filter(pad, Pass::low, {{1, 900}, {8.8f, 6000}, {17, 1500}, {25, 6000}, {33, 3000}, {41, 2000}, {48, 8000}});
    song.duck(pad, kick, 0.7f, 0.3);
    song.mix(pad, -26.5f, 0.4f);

    song.finish(arguments[2], -16, {.seconds = 2.2f, .delay = 0.02f, .low = 280, .high = 6000});
}
