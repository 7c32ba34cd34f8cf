// "Palisar", the campaign: a chase over the roofs in E minor. Heroes of a comic: the brass leaps a fifth and lands on its
// feet, a muted guitar runs ahead, and at half time the city lies below in G major.
#include "players.h"

int main(int, char** arguments) {
    Song song(128, 56, 1, {
        {1, "Em Em C D Em Em Am7 D"}, {9, "Em C G D Em C Am B7"}, {17, "Em9 Em9 Am9 Am9 C D Em Bm7"}, {25, "Em C G D Am C D Em"},
        {33, "G D/F# Em7 Bm7 Cmaj7 G/B Am7 D"}, {41, "Am Am C C D D B7sus4 B7"}, {49, "Em C G D Am C D Em"},
    });
    song.dynamics = {{1, -2}, {8, -1}, {9, 0}, {17, -1}, {25, 0}, {32.5f, 0}, {33, -3.5f}, {40, -3}, {41, -2}, {48, 0}, {49, 0.5f}, {56.5f, 0.5f}};

    const Notes kick = song.beats({{1, "9.....7...9....."}, {8, "9.....7. ........"}, {9, "9...8.5...9....."}, {16, "9...8...9......."},
        {17, "9.....8...9..5.."}, {24, "9...8...9......."}, {25, "9...8.5...9....."}, {32, "9......."}, {33, "7..............."},
        {41, "8.......8......."}, {47, "8...8...8...8..."}, {48, "8.8.8.8. ........"}, {49, "9...8.5...9..5.."}, {56, "9...8...9......."}});
    song.mix(song.play("kick", kick, KICK), -22);
    song.mix(song.play("snare", song.beats({{1, "....5..2....5..."}, {8, "....5... 5.5.6.77"}, {9, "....9..2.2..9..."}, {16, "....9... 5.6.7.88"},
        {17, "....9..2.2..9..3"}, {24, "....9... 5.5.6677"}, {25, "....9..2.2..9..3"}, {32, "....9..."}, {33, "........5......."},
        {40, "........5.3.4.5."}, {41, "..3...3...3...33"}, {47, "4.4.4.4.5.5.5.5."}, {48, "5566667777888899"}, {49, "....9..2.2..9..3"},
        {56, "....9...9......."}}), SNARE), -23.5f, 0.15f);
    song.mix(song.play("toms", song.beats({{16, "........ ..7.6..."}, {17, ""}, {32, "........ 7.67.67."}, {33, ""},
        {56, "........ ..7.8.8."}}), TOM), -27, 0.25f, -0.2f);
    song.mix(song.play("hat", song.beats({{1, "5.3.5.3.5.3.5333"}, {9, "6353635363536.35"}, {17, "6353635363536353"}, {33, "4...4...4...4..."},
        {41, "4.3.4.3."}, {49, "6353635363536.35"}}), HAT), -37, 0.05f, 0.15f);
    song.mix(song.play("crash", {{8 * 4, 4, 0, 0.8f}, {24 * 4, 4, 0, 0.9f}, {32 * 4, 4, 0, 0.7f}, {48 * 4, 4, 0, 1}}, CRASH), -33, 0.3f);
    song.mix(song.play("riser", {{46 * 4, 8, 0, 0.9f}}, RISER), -36, 0.4f);

    Tape bass = song.play("bass", song.figure({{1, "1..1..1.1.8.5.>."}, {9, "1..11.1.5.8.1.>."}, {17, "1.181.15 1.181.>."}, {25, "1..11.1.5.8.1.>."},
        {32, "1..1..8.1......."}, {33, "1-----------5---"}, {41, "1.1.1.1.1.1.1.1."}, {49, "1.11.11.5.8.1.>."}, {56, "1..1..8.1......."}},
            28), NIGHT_BASS,
        {{1, -0.5f}, {9, 0}, {33, -0.9f}, {41, -0.8f}, {48.5f, 0.3f}, {49, 0}});
    song.duck(bass, kick, 0.45f, 0.15);
    song.mix(bass, -21.5f);

    const std::string leap = "e4:3 b4:5 a4:2 g4:2 f#4:2 g4:2 | e4:3 c5:5 b4:2 g4:4 -:2 | d4:3 b4:5 a4:2 b4:2 d5:4 | a4:10 f#4:2 a4:2 -:2 | ";
    const std::string home = "c5:3 e5:5 d5:2 c5:2 a4:4 | e5:6 g5:4 e5:2 c5:2 -:2 | d5:3 f#5:5 e5:2 d5:4 a4:2 | e5:12 -:4 |";
    const Notes theme = song.tune({
        {9, leap + "e4:3 b4:5 a4:2 g4:2 b4:2 e5:2 | g5:6 e5:2 c5:6 -:2 | e5:3 d5:1 c5:4 a4:4 c5:4 | b4:6 d#5:6 -:4 |"},
        {25, leap + home}, {49, leap + home}});
    song.mix(song.play("brass", theme, BRASS, {{9, 0.4f}, {49, 0.8f}}), -20, 0.3f);
    song.mix(song.play("second", moved(theme, 12, 48 * 4), HORIZON_LEAD), -25.5f, 0.35f, 0.2f);
    song.mix(song.play("horns", song.tune({{25,
        "g4:8 e4:8 | g4:8 e4:6 -:2 | g4:8 d4:8 | f#4:8 d4:6 -:2 | a4:8 e4:8 | c5:8 g4:6 -:2 | a4:8 f#4:8 | g4:10 -:6 |"},
        {41, "a4:8 c5:8 | e5:12 -:4 | g4:8 c5:8 | e5:12 -:4 | a4:8 d5:8 | f#5:12 -:4 | e5:8 b4:8 | d#5:12 -:4 |"}}), CELLO, 0.8f), -23, 0.4f, -0.25f);

    Tape guitar = song.play("guitar", song.tune({{17,
        "e5:2 -:2 b4:2 -:1 g4:1 a4:2 b4:4 -:2 | -:8 d5:2 b4:2 a4:2 -:2 | c5:2 -:2 a4:2 -:1 e4:1 g4:2 a4:4 -:2 | -:8 e5:2 c5:2 b4:2 -:2 | "
        "g4:2 -:2 c5:2 -:1 d5:1 e5:2 g5:4 -:2 | f#5:2 -:2 d5:2 -:1 a4:1 b4:2 a4:4 -:2 | e5:4 b4:4 g4:4 b4:4 | d5:6 b4:2 -:8 |"}}), MUTED);
    echo(guitar, song.seconds(0.75), 0.35f, 0.3f);
    song.mix(guitar, -17.5f, 0.25f, 0.15f);

    song.mix(song.play("cello", song.tune({{33,
        "d4:8 b4:8 | a4:12 -:4 | g4:8 b4:8 | f#4:12 -:4 | e4:8 g4:8 | b4:8 d5:8 | c5:8 a4:8 | a4:8 f#4:6 -:2 |"}}),
        CELLO, 1), -20.5f, 0.5f, -0.1f);
    Tape harp = song.play("harp", song.figure({{33, "1.5.8.a.c.a.8.a."}, {41, ""}}, 47), HARP);
    song.mix(harp, -25, 0.5f, 0.25f);

    Tape strings = song.play("strings", song.figure({{1, "8.8a8.8a8.8ac.a."}, {9, "8.c.a.8.c.8.a.c."}, {17, ""}, {25, "8.c.a.8.c.8.a.c."}, {33, ""},
        {41, "88aa88aa88aacca8"}, {49, "8acaca8c8acaca8c"}, {56, "8acaca8c8......."}}, 52), STRINGS, {{1, -0.6f}, {9, -0.3f}, {41, -1}, {48.5f, 0.6f},
            {49, 0}});
    song.mix(strings, -26.5f, 0.3f, 0.2f);
    song.mix(song.play("stabs", song.chords({{1, "7.....6........."}, {8, "7......."}, {9, ""}, {17, "......7....7...."}, {24, "7...7...7.7.7.7."},
        {25, ""}, {49, "7..........5..5."}}, 57, 76, 3), BRASS, -0.3f), -28, 0.3f, -0.2f);
    lay_carpet(song, {{1, "=---------------"}}, {{1, 1200}, {9, 4000}, {17, 2000}, {25, 4500}, {33, 6500}, {41, 1500}, {49, 7000}}, -27.5f);

    Tape glass = song.play("glass", song.tune({{8, NAME}, {24, NAME}, {40, NAME}}), GLASS);
    echo(glass, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(glass, -23.5f, 0.5f, 0.15f);

    song.finish(arguments[2], -16, {.seconds = 2.1f, .delay = 0.025f, .low = 260, .high = 5500});
}
