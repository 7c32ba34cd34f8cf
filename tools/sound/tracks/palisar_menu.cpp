// The campaign's menus: the chase as a cello remembers it, slowly and in G major, while the lights of the city come on.
#include "players.h"

int main(int, char** arguments) {
    Song song(84, 32, 1, {
        {1, "Gmaj9 Em9 Cmaj9 D Gmaj9 Em9 Am9 D9sus4"}, {9, "Gmaj7 Em9 Cmaj9 D Bm7 Em7 Am9 D9sus4"},
        {17, "Cmaj9 D/C Bm7 Em9 Am9 Bm7 Cmaj9 D9sus4"}, {25, "Gmaj7 D/F# Em7 D Cmaj9 G/B Am9 D9sus4"},
    });
    song.swing = 0.1;
    song.loose = 0.008;
    song.dynamics = {{1, -2.5f}, {8, -1}, {9, 0}, {16, 0}, {17, -2}, {24, -1}, {25, 0.5f}, {31, 0}, {32.5f, -2.5f}};

    song.mix(song.play("cello", song.tune({
        {9, "g4:4 d5:8 b4:4 | b4:6 a4:2 g4:8 | g4:4 e5:8 d5:4 | a4:12 -:4 | b4:4 f#5:8 e5:4 | d5:6 b4:2 g4:8 | c5:4 b4:4 a4:4 e5:4 | d5:12 -:4 |"},
        {25, "g4:4 d5:8 b4:4 | a4:6 b4:2 d5:8 | b4:4 g5:8 e5:4 | d5:6 a4:2 f#4:8 | e4:4 e5:8 d5:4 | b4:6 g4:2 d5:8 | c5:4 b4:4 a4:4 e5:4 | d5:12 -:4 |"}}),
        CELLO, 0.9f), -20.5f, 0.45f);

    Tape keys = song.play("keys", song.tune({
        {1, "-:4 d5:2 b4:2 a4:8 | -:16 | -:4 e5:2 d5:2 b4:8 | -:16 | -:4 d5:2 b4:2 a4:8 | -:8 b4:4 d5:4 | c5:6 b4:2 e5:8 | -:16 |"},
        {17, "-:2 e5:2 g5:4 d5:8 | -:2 d5:2 f#5:4 a4:8 | -:2 d5:2 f#5:4 b4:8 | e5:6 f#5:2 b4:8 | -:2 c5:2 e5:4 b4:8 | -:2 d5:2 f#5:4 a4:8 | "
             "g5:6 e5:2 d5:8 | -:16 |"}}), LANTERN_KEYS, 0.3f);
    echo(keys, song.seconds(1.5), 0.3f, 0.25f);
    song.mix(keys, -21.5f, 0.4f, 0.1f);

    Tape comping = song.play("comping", song.chords({{1, "6---------------"}, {9, "6-----3---4-----"}, {16, "6---------------"},
        {17, "6-------4-------"}, {25, "6-----3---4---3-"}, {32, "6---------------"}}, 52, 70, 2), LANTERN_KEYS, -0.4f);
    chorus(comping, 4, 0.5f, 0.5f);
    filter(comping, Pass::bell, 420, 0, -4);
    song.mix(comping, -26.5f, 0.3f);

    Tape harp = song.play("harp", song.figure({{1, ""}, {4, "....8.a.c.f.c.a."}, {5, ""}, {9, "1.5.8.a......... ........c.a.8.5."},
        {17, "1.5.8.a.c.a.8.5."}, {25, "5.8.a.c.a.8...5."}, {32, "8.a.c.f........."}}, 48), HARP);
    echo(harp, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(harp, -25.5f, 0.5f, 0.25f);
    song.mix(song.play("flute", song.tune({{25, "b4:16 | f#5:12 -:4 | e5:16 | f#5:8 d5:8 | g5:16 | d5:12 -:4 | e5:8 c5:8 | a4:12 -:4 |"}}), BREATH),
        -26, 0.5f, -0.25f);
    lay_carpet(song, {{1, "=---------------"}}, {{1, 2500}, {9, 3500}, {17, 6000}, {25, 4500}}, -27.5f);

    Tape glass = song.play("glass", song.tune({{8, NAME}, {24, NAME}}), GLASS);
    echo(glass, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(glass, -25.5f, 0.6f, -0.2f);

    song.mix(song.play("bass", song.figure({{1, "1---------------"}, {9, "1-----..1-5-..>-"}, {17, "1-------5---1->-"}, {25, "1-----..1-5-..>-"},
        {32, "1---------------"}}, 36), ROUND_BASS), -21.5f);
    song.mix(song.play("kick", song.beats({{1, ""}, {9, "7.....4...5....."}, {17, "6..............."}, {25, "7.....4...5....."},
        {32, "7..............."}}), SOFT_KICK), -26.5f);
    song.mix(song.play("brush", song.beats({{1, ""}, {9, "....5..2....5..."}, {17, ""}, {21, "....4.......4..."}, {25, "....5..2....5..2"},
        {32, "....5..........."}}),
        BRUSH), -32.5f, 0.4f);
    song.mix(song.play("shaker", song.beats({{1, ""}, {5, "..2...3...2...3."}, {9, "3.2.5.2.3.2.5.22"}, {17, "....3.......3..."},
        {25, "3.2.5.2.3.2.5.22"}, {32, "..2...3........."}}), SHAKER), -37, 0.2f, -0.2f);

    song.finish(arguments[2], -16, {.seconds = 3, .delay = 0.03f, .low = 220, .high = 5000});
}
