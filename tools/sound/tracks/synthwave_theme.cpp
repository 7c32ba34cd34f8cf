// "Synthwave", in the game: a night drive in E minor. The theme leaps a fifth and falls back by steps; it comes three
// times, each time differently dressed, and between them the song breathes, so that it can run for an hour.
#include "players.h"

int main(int, char** arguments) {
    Song song(112, 56, 1, {
        {1, "Em9 Em9 Cmaj7 Cmaj7 Am9 Am9 Bm7 D/F#"},       // engine
        {9, "Cmaj7 D Bm7 Em7 Cmaj7 D G,D/F# Em,B7"},        // theme
        {17, "Em9 Em9 Cmaj9 Cmaj9 Am9 G/B Cmaj9 D"},        // engine, with a guitar
        {25, "Cmaj7 D Bm7 Em7 Am9 Bm7 Cmaj7,D Em9"},        // theme, higher at its end
        {33, "Gmaj7 A/G Gmaj7 A/G Em9 F#m7 Bm7 Bm7/A"},     // city lights: half the speed, a brighter key
        {41, "Gmaj7 D/F# Em7 D Cmaj7 D B7sus4 B7"},         // the theme in memory, over a falling bass
        {49, "Cmaj7 D Bm7 Em7 Am9 Bm7 Cmaj7 D,B7"},         // theme, everyone
    });
    song.dynamics = {{1, -2}, {8, -1.5f}, {9, 0}, {17, -1}, {25, 0}, {32.5f, 0}, {33, -3.5f}, {41, -3.5f}, {48, -1}, {49, 0.5f},
        {56.5f, 0.5f}};

    const Notes kick = song.beats({
        {1, "9.....6. 9....... 9.....6. 9...4..."}, {8, "9.....6. ........"},
        {9, "9...8...9...8..."}, {16, "9...8...9......."},
        {17, "9...8...9...8..5"}, {24, "9...8...9.5....."},
        {25, "9...8...9...8..."}, {32, "9......."},
        {33, "8....... ..5....."}, {41, "8...7...8...7..."}, {48, "8......."},
        {49, "9...8...9...8..5"}, {56, "9...8...9......."}});
    song.mix(song.play("kick", kick, KICK), -22);
    song.mix(song.play("snare", song.beats({
        {1, "....8..2 .2..8..."}, {8, "....8..2 .2..8.57"},
        {9, "....9..2 ....9..2 ....9..2 .2..9..."}, {16, "....9..2 ....9.68"},
        {17, "....9..2 .2..9..2"}, {24, "....9... 5.5.787."},
        {25, "....9..2 ....9..2 ....9..2 .2..9..."}, {32, "....9..."},
        {33, "........ 7.....2."}, {40, "........ 7...3.5."},
        {41, "....6..2 ....6..."}, {47, "....6..2 ..4.6..."}, {48, "....6... 4.5.6.7."},
        {49, "....9..2 .2..9..2"}, {56, "....9..2 ....9..."}}), SNARE), -23.5f, 0.15f);
    song.mix(song.play("toms", song.beats({
        {8, "........ ..7.6..."}, {9, ""}, {16, "........ ..8.7.6."}, {17, ""}, {32, "........ 7.67.67."}, {33, ""},
        {56, "........ ..7.8.8."}}), TOM), -27, 0.25f, -0.2f);
    song.mix(song.play("hat", song.beats({
        {1, "6.3.6.3.6.3.6.33 6.3.6.3.6.3356.3"}, {9, "6353635363536353 6353635363.36.35"}, {17, "6353635363536.53"},
        {25, "6353635363536353 6353635363.36.35"}, {33, "4...5...4...5.3."},
        {41, "5.3.5.3."}, {45, "53435343"}, {49, "6353635363536353 635363536.536353"}}), HAT), -37, 0.05f, 0.15f);
    song.mix(song.play("open hat", song.beats({
        {9, "..5...5...5...6."}, {17, ".............. 6."}, {25, "..5...5...5...6."}, {33, ""},
        {49, "..6...6...6...6."}}), OPEN_HAT), -37, 0.1f, 0.15f);
    song.mix(song.play("shaker", song.beats({{33, "3.4.6.4.3.4.6.44"}, {49, ""}}), SHAKER), -38, 0.1f, -0.25f);
    song.mix(song.play("crash", {{8 * 4, 4, 0, 0.8f}, {24 * 4, 4, 0, 0.9f}, {32 * 4, 4, 0, 0.8f}, {48 * 4, 4, 0, 1}}, CRASH), -33, 0.3f);
    song.mix(song.play("riser", {{30 * 4, 8, 0, 0.6f}, {46 * 4, 8, 0, 0.9f}}, RISER), -36, 0.4f);

    Tape bass = song.play("bass", song.figure({
        {1, "1.11 ..1. 1.1. 8.>."}, {9, "1.1.8.1. 1.1.8.>. 1.1.8.1. 5.5.8.>."}, {17, "1.118.1. .15.8.>."},
        {25, "1.1.8.1. 1.1.8.>. 1.1.8.1. 5.5.8.>."},
        {33, "1-----1- ----5-8-"}, {41, "1.1.1.1.1.1.1.>."}, {47, "1-----1-1-----1-"}, {48, "1-----1-1-3-5-7-"},
        {49, "1.118.1. 1.118.>."}}, 28), NIGHT_BASS,
        {{1, -0.6f}, {9, 0}, {33, -0.8f}, {41, -0.9f}, {48, 0.3f}, {56, 0.2f}});
    song.duck(bass, kick, 0.5f, 0.16);
    song.mix(bass, -21.5f);

    Tape pad = song.play("pad", song.chords({{1, "=---------------"}}, 55, 77, 4), WARM_PAD, 0.5f);
    filter(pad, Pass::high, 220);
    filter(pad, Pass::bell, 450, 0, -3);
    filter(pad, Pass::low, {{1, 1500}, {8.8f, 5000}, {17, 2500}, {25, 5000}, {33, 7000}, {41, 1200}, {49, 9000}, {56.8f, 5000}});
    chorus(pad);
    song.duck(pad, kick, 0.6f, 0.3);
    song.mix(pad, -26.5f, 0.4f);

    Tape choir = song.play("choir", song.chords({
        {33, "=---------------"}, {41, ""}, {49, "=---------------"}}, 57, 76, 3), CHOIR);
    sing(choir);
    song.duck(choir, kick, 0.4f, 0.3);
    song.mix(choir, -29, 0.5f);

    Tape arp = song.play("arp", song.figure({
        {1, "15 8a c8 a5 8a c8 a8"}, {9, "8.c.a.8. c.8.a.c."}, {17, "15 8a c8 a5 8a c8 a8"}, {33, ""},
        {41, "158a c8a5 8ac8 a8ca"}, {49, "8.c.a.8. c.8.a.c."}}, 52), GLINT,
        {{1, -1}, {8, 0.4f}, {9, -0.2f}, {17, -0.4f}, {24, 0.6f}, {25, -0.2f}, {41, -1.2f}, {48, 1}, {49, 0}});
    echo(arp, song.seconds(0.75), 0.45f, 0.4f);
    song.duck(arp, kick, 0.35f);
    song.mix(arp, -29.5f, 0.25f);

    song.mix(song.play("brass", song.chords({
        {25, "6..5.......5.... 6..5......5.5..."}, {32, ""}, {41, "6.4.5.4."}, {48, "6.5.6.5.7.6.8..."},
        {49, "7..6.......6.... 7..6......6.6..."}}, 59, 79, 3), BRASS,
        {{25, 0}, {40.5f, 0}, {41, -2}, {48.9f, 0.6f}, {49, 0}}), -28.5f, 0.25f);

    const std::string first = "e4:2 b4:6 a4:2 g4:4 -:2 | d4:2 a4:6 g4:2 f#4:4 -:2 | f#4:2 a4:2 b4:2 d5:6 -:4 | b4:8 a4:2 g4:2 -:4 | ";
    const Notes theme = song.tune({
        {9, first + "e4:2 b4:6 c5:2 d5:4 -:2 | e5:2 f#5:6 e5:2 d5:4 -:2 | d5:2 b4:6 a4:6 -:2 | g4:6 a4:2 f#4:6 -:2 |"},
        {25, first + "c5:2 e5:6 d5:2 b4:4 -:2 | d5:2 f#5:6 e5:2 d5:4 -:2 | e5:2 g5:6 f#5:2 e5:2 d5:4 | e5:10 -:6 |"},
        {49, "e4:2 b4:4 c5:2 b4:2 a4:2 g4:2 -:2 | d4:2 a4:4 b4:2 a4:2 g4:2 f#4:2 -:2 | f#4:2 a4:2 b4:2 d5:4 e5:2 d5:2 -:2 | "
             "b4:6 g4:2 a4:2 b4:4 -:2 | c5:2 e5:6 d5:2 b4:4 -:2 | d5:2 f#5:6 e5:2 d5:4 -:2 | e5:2 b4:6 g4:6 -:2 | a4:8 f#4:6 -:2 |"}});
    Tape lead = song.play("lead", theme, HORIZON_LEAD);
    echo(lead, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(lead, -21, 0.3f);

    song.mix(song.play("bells", moved(theme, 12, 48 * 4), GLASS), -27, 0.5f);   // the last time, an octave above shines on it

    Tape cello = song.play("cello", song.tune({
        {25, "g4:8 e4:8 | f#4:8 d4:8 | d4:8 f#4:8 | g4:8 e4:8 | a4:8 g4:8 | f#4:8 a4:8 | b4:8 a4:8 | g4:10 -:6 |"},
        {41, "d4:2 b4:6 a4:2 g4:4 -:2 | d4:2 a4:6 g4:2 f#4:4 -:2 | b3:2 g4:6 f#4:2 e4:4 -:2 | a3:2 f#4:6 e4:2 d4:4 -:2 | "
             "c4:4 e4:4 g4:8 | d4:4 f#4:4 a4:8 | e4:4 a4:4 b4:4 e5:4 | d#5:12 -:4 |"}}), CELLO,
        {{25, 0}, {41, -0.5f}, {48, 1}});
    song.mix(cello, -24, 0.5f, -0.2f);

    Tape glass = song.play("glass", song.tune({
        {5, "-:8 e5:2 b5:4 -:2 | -:16 | -:8 d5:2 a5:4 -:2 | " + NAME}, {24, NAME},
        {33, "-:4 d5:8 b4:4 | c#5:8 a4:4 -:4 | -:4 d5:4 f#5:4 b5:4 | a5:12 -:4 | "
             "-:4 g4:4 b4:4 d5:4 | c#5:8 a4:4 -:4 | -:4 f#4:4 a4:4 d5:4 | " + NAME}}), GLASS);
    echo(glass, song.seconds(0.75), 0.5f, 0.35f);
    song.mix(glass, -24, 0.5f, 0.15f);

    Tape muted = song.play("muted", song.tune({
        {17, "e4:2 -:1 g4:2 -:1 a4:2 b4:4 -:4 | -:8 d5:2 b4:2 a4:2 -:2 | g4:2 -:1 b4:2 -:1 d5:2 e5:4 -:4 | -:8 d5:2 b4:2 g4:2 -:2 | "
             "a4:2 -:1 c5:2 -:1 e5:2 b4:4 -:4 | -:8 b4:2 d5:2 b4:2 -:2 | "
             "g4:2 -:1 a4:2 -:1 b4:2 d5:4 -:4 | -:8 a4:2 f#4:2 d4:4 |"}}), MUTED);
    echo(muted, song.seconds(0.5), 0.3f, 0.25f);
    song.mix(muted, -20, 0.3f, 0.2f);

    song.finish(arguments[2], -16, {.seconds = 2.2f, .delay = 0.025f, .low = 250, .high = 5500});
}
