// The menus: evening light in G major, slow and friendly. Keys ask, the harp answers; the middle wanders through the
// fifths, and the first tune comes home over a falling bass.
#include "players.h"

int main(int, char** arguments) {
    Song song(72, 32, 1, {
        {1, "Gmaj9 Em9 Cmaj9 D9sus4 Bm7 Em9 Am9 D13sus4"},
        {17, "Cmaj9 D/C Bm7 E7sus4,E7 Am9 D9 Gmaj9 Am7,D13sus4"},
        {25, "Gmaj9 D/F# Em9 Em7/D Cmaj9 Bm7 Am9 D9sus4"},
    });
    song.swing = 0.14;
    song.loose = 0.009;
    song.dynamics = {{1, -2}, {8, -1}, {9, 0}, {16, 0}, {17, -2}, {24, -1}, {25, 0.5f}, {30, 0}, {32.5f, -2}};

    Tape keys = song.play("keys", song.tune({
        {1, "-:4 d5:4 b4:2 a4:6 | -:4 b4:2 a4:2 f#4:8 | -:4 e5:4 d5:2 b4:6 | a4:10 -:6 | "
            "-:4 f#5:4 e5:2 d5:6 | -:4 d5:2 e5:2 b4:8 | -:4 c5:2 b4:2 a4:2 e5:6 | d5:10 -:6 |"},
        {9, "-:4 d5:4 b4:2 a4:6 | -:4 b4:2 a4:2 f#4:4 e4:4 | -:2 g4:2 e5:4 d5:2 b4:6 | a4:6 b4:2 d5:4 -:4 | "
            "-:4 f#5:4 e5:2 d5:6 | -:4 g5:2 f#5:2 d5:8 | -:4 e5:2 d5:2 c5:2 b4:6 | a4:10 -:6 |"},
        {25, "-:4 d5:4 b4:2 a4:6 | -:4 b4:2 a4:2 d5:8 | -:4 e5:4 d5:2 b4:6 | g4:10 -:6 | "
             "-:4 g5:4 e5:2 d5:6 | -:4 f#5:2 d5:2 b4:8 | -:4 c5:2 b4:2 a4:2 e5:6 | d5:8 -:8 |"}}), LANTERN_KEYS, 0.3f);
    echo(keys, song.seconds(1.5), 0.3f, 0.2f);
    song.mix(keys, -22, 0.35f);

    Tape comping = song.play("comping", song.chords({
        {1, "6-------4------- 6-------4-----3-"}, {8, "6---------------"}, {9, "6-----3---4----- 6-----3---4---3-"},
        {16, "6-----3---------"}, {17, "6-------4---3---"}, {24, "6-------4-------"}, {25, "6-----3---4----- 6-----3---4---3-"},
        {32, "6---------------"}}, 52, 70, 2), LANTERN_KEYS, -0.3f);
    chorus(comping, 4, 0.5f, 0.5f);
    filter(comping, Pass::bell, 420, 0, -4);
    song.mix(comping, -26, 0.25f);

    Tape harp = song.play("harp", song.figure({
        {1, ""}, {4, "....8.a. c.f.c.a."}, {5, ""}, {9, "5.8.a.c. a.8..... ....8.a. c.a.8.5."}, {17, "1.5.8.a. c.a.8.5."},
        {24, "8.a.c.f. ........"}, {25, "5.8.a.c. a.8...5. 8.a.c.a. 8......."}, {32, "8.a.c.f. ........"}}, 50), HARP, {{1, 0},
        {17, 0.3f}, {32, 0}});
    echo(harp, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(harp, -25, 0.5f, 0.2f);

    Tape flute = song.play("flute", song.tune({
        {17, "-:4 e5:8 g5:4 | f#5:12 -:4 | -:4 d5:8 f#5:4 | e5:8 d5:4 -:4 | -:4 b4:8 e5:4 | f#5:6 e5:2 d5:8 | b4:12 -:4 |"}}),
        BREATH);
    song.mix(flute, -23, 0.5f, -0.1f);

    Tape pad = song.play("pad", song.chords({{1, "=---------------"}}, 60, 82, 3), WARM_PAD, {{1, 0}, {9, -0.3f}, {17, 0.7f},
        {25, 0}});
    filter(pad, Pass::high, 250);
    filter(pad, Pass::bell, 500, 0, -4);
    chorus(pad);
    song.mix(pad, -28.5f, 0.6f);

    song.mix(song.play("cello", song.tune({
        {25, "b3:8 d4:8 | a3:16 | b3:8 g3:8 | b3:16 | e4:8 d4:8 | d4:8 f#4:8 | e4:8 c4:8 | e4:12 -:4 |"}}), CELLO, -0.4f),
        -26, 0.4f, 0.25f);

    Tape glass = song.play("glass", song.tune({{8, NAME}, {24, NAME}}), GLASS);
    echo(glass, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(glass, -27, 0.6f, -0.2f);

    song.mix(song.play("bass", song.figure({
        {1, "1--------------- 1-----------5---"}, {9, "1-----..1-5-..>- 1-------8-5-..>-"}, {17, "1-------5---1->-"},
        {25, "1-----..1-5-..>- 1-------5---..>-"}, {32, "1---------------"}}, 36), ROUND_BASS), -21.5f);

    song.mix(song.play("kick", song.beats({
        {1, ""}, {9, "7.........5..... 7.....4...5....."}, {17, ""}, {21, "7.........5....."},
        {25, "7.........5..... 7.....4...5....."}, {32, "7..............."}}), SOFT_KICK), -27);
    song.mix(song.play("brush", song.beats({
        {1, ""}, {9, "....5.......5..2 ....5.......5..."}, {16, "....5.......4.35"}, {17, ""},
        {25, "....5.......5..2 ....5.......5..."}, {32, "....5..........."}}), BRUSH), -33, 0.4f);
    song.mix(song.play("shaker", song.beats({
        {1, ""}, {5, "..2...3...2...3."}, {9, "3.2.5.2.3.2.5.22"}, {17, "....3.......3..."},
        {25, "3.2.5.2.3.2.5.22"}, {32, "..2...3........."}}), SHAKER), -37, 0.2f, -0.2f);

    song.finish(arguments[2], IN_MENUS, {.seconds = 3.2f, .delay = 0.03f, .low = 220, .high = 5000});
}
