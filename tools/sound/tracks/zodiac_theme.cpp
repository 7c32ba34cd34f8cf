// "Zodiac", in the game: a ritual in F sharp minor, with six rounds of one chant. In each round one more voice joins
// in, and other chords stand under the same notes. Every round begins with two beats of silence. The fourth one is
// upside down, as if mirrored in water; in the fifth the chant has half its speed.
#include "zodiac.h"

int main(int, char** arguments) {
    Song song(100, 48, 3, {
        {1, CIRCLE}, {9, "D A Bm7 E F#m C#m Bm E"}, {17, "Bm7 A D E A F#m7 Bm7 C#m"}, {25, "F#m F#m D E F#m A Bm E"},
        {33, "D D A F#m Bm7 D E C#m"}, {41, "D A Bm7 E F#m A Bm,C#m F#m"},
    });
    song.dynamics = {{1, 0}, {9, -1}, {17, -0.5f}, {25, 0}, {33, 0.5f}, {41, 1}, {48.5f, 0}};

    const Notes drum = song.beats({{1, "9.......5......."}, {8, "9......."}, {9, "9.....6.8....... 9.....6.8.....5."}, {16, "9......."},
        {17, "9..5..6.8....... 9.....6.8...6..."}, {24, "9......."}, {25, "9..5..6.8...6... 9..5..6.8..56..."}, {32, "9......."},
        {33, "9..5..6.8...6..5 9..5..9.8...6..."}, {40, "9.......7.7.7889"}, {41, "9..5..6.8..56... 9..5..9.8..56.55"}, {48, "9......."}});
    song.mix(song.play("drum", drum, BIG_DRUM), -21.5f, 0.25f);
    song.mix(song.play("toms", song.beats({{1, ""}, {16, "........6.6.5.66"}, {17, "....4.5.....4.54 ..4...5...4.4..."}, {24, "....4..."},
        {25, "....5.5.6..55.54 ..5.5..56..5.5.5"}, {32, "....5..."}, {33, "..4.5.5.6..55.54 ..5.5..56..55.55"}, {40, "..4.5.5.7.7.8889"},
        {41, "..4.5.5.6..55.54 ..5.5..56..55.55"}, {48, "..4....."}}), TOM), -26, 0.3f, -0.25f);
    song.mix(song.play("hands", song.beats({{1, ""}, {9, "....5..3....5.33 ....5..3..3.5..."}, {16, "....5..."},
        {17, "....5..3....5.33 ..3.5..3..3.5..."}, {24, "....5..."}, {25, "..3.5.33..3.5.33 ..3.5..3.33.5.3."}, {32, "..3.5...5..5.5.."},
        {33, "..3.5.33..3.5.33 ..3.5..3.33.5.3."}, {48, "..3.5..."}}), HAND_DRUM), -29, 0.3f, 0.25f);
    song.mix(song.play("shaker", song.beats({{17, "3.2.5.2."}, {24, "3.2....."}, {25, "32225222"}, {32, "3222...."}, {33, "32225222"},
        {48, "3222...."}}),
        SHAKER), -34.5f, 0.2f, 0.1f);
    song.mix(song.play("gong", {{0, 14, 54, 0.7f}, {24 * 4, 14, 54, 0.8f}, {32 * 4, 14, 54, 0.7f}, {40 * 4, 14, 54, 0.8f}}, GONG), -32, 0.5f);

    Tape bass = song.play("bass", song.tune({
        {1, "f#1:12 f#1:4 | f#1:8 a1:8 | d2:12 a1:4 | e2:12 b1:4 | f#1:12 c#2:4 | a1:12 c#2:4 | b1:12 d2:4 | c#2:8 -:8 |"},
        {9, "d2:6 d2:2 a1:8 | c#2:6 c#2:2 e2:4 c#2:4 | b1:6 b1:2 d2:8 | e2:6 e2:2 b1:8 | f#1:6 f#1:2 a1:8 | c#2:6 c#2:2 g#1:8 | "
            "b1:6 b1:2 d2:4 f#2:4 | e2:8 -:8 |"},
        {17, "b1:4 d2:4 f#2:6 d2:2 | c#2:4 e2:4 a1:6 c#2:2 | d2:4 f#2:4 a1:6 d2:2 | e2:4 b1:4 g#1:6 b1:2 | a1:4 c#2:4 e2:6 a1:2 | "
             "f#1:4 a1:4 c#2:6 e2:2 | b1:4 f#2:4 d2:6 b1:2 | c#2:8 -:8 |"},
        {25, "f#1:4 f#1:2 g#1:2 a1:4 c#2:4 | f#2:4 e2:2 c#2:2 a1:4 f#1:4 | d2:4 d2:2 e2:2 f#2:4 d2:4 | e2:4 d2:2 b1:2 g#1:4 b1:4 | "
             "f#1:4 f#1:2 a1:2 c#2:4 f#2:4 | e2:4 c#2:2 b1:2 a1:4 c#2:4 | b1:4 c#2:2 d2:2 f#2:4 d2:4 | e2:8 -:8 |"},
        {33, "d2:6 a1:2 d2:4 f#2:4 | d2:6 e2:2 f#2:4 d2:4 | c#2:6 b1:2 a1:4 e2:4 | f#2:6 e2:2 c#2:4 a1:4 | b1:6 c#2:2 d2:4 f#2:4 | "
             "d2:6 c#2:2 a1:4 f#1:4 | e1:6 g#1:2 b1:4 e2:4 | c#2:8 -:8 |"},
        {41, "d2:4 d2:2 e2:2 f#2:4 d2:4 | c#2:4 c#2:2 e2:2 a1:4 c#2:4 | b1:4 b1:2 c#2:2 d2:4 f#2:4 | e2:4 d2:2 b1:2 g#1:4 b1:4 | "
             "f#1:4 f#1:2 a1:2 c#2:4 f#2:4 | e2:4 c#2:2 b1:2 a1:4 e2:4 | b1:4 d2:4 c#2:4 g#1:4 | f#1:8 -:8 |"}}), DEEP_BASS, 0.6f);
    song.duck(bass, drum, 0.3f, 0.2);
    song.mix(bass, -21.5f);

    const std::string rising = "c#5:6 e5:2 f#5:8 | e5:6 d5:2 c#5:6 -:2 | d5:6 e5:2 f#5:8 | e5:8 -:8 | ";
    Tape first = song.play("first", song.tune({{1, CHANT + "c#5:6 b4:2 a4:8 | e5:6 d5:2 c#5:6 -:2 | d5:6 c#5:2 b4:8 | g#4:8 -:8 |"},
        {9, CHANT + rising}, {25, CHANT + rising}, {33, "f#4:12 g#4:4 | a4:16 | c#5:12 b4:4 | a4:12 -:4 | a4:12 b4:4 | d5:8 a4:8 | b4:14 -:2 | "
            "g#4:8 -:8 |"},
        {41, CHANT + "c#5:6 e5:2 f#5:8 | "
            "e5:6 d5:2 c#5:6 -:2 | d5:8 g#4:8 | f#4:8 -:8 |"}}), CHOIR, 0.3f);
    sing(first);
    song.mix(first, -18.3f, 0.5f);

    Tape second = song.play("second", song.tune({
        {9, "f#3:8 a3:8 | c#4:12 -:4 | d4:8 b3:8 | e4:12 -:4 | a3:8 c#4:8 | e4:6 d4:2 c#4:8 | b3:6 c#4:2 d4:8 | e4:8 -:8 |"},
        {17, "f#4:4 g#4:2 a4:2 b4:2 a4:6 | c#5:4 d5:2 b4:2 a4:6 -:2 | a4:4 b4:2 c#5:2 d5:4 b4:2 a4:2 | b4:6 a4:2 g#4:8 |"},
        {33, "f#3:14 g#3:2 | a3:16 | c#4:12 b3:4 | a3:12 -:4 | a3:12 b3:4 | d4:8 a3:8 | b3:14 -:2 | g#3:8 -:8 |"},
        {41, "f#3:6 g#3:2 a3:8 | e4:6 d4:2 c#4:8 | b3:6 c#4:2 d4:8 | e4:8 b3:8 | a3:6 b3:2 c#4:8 | c#4:6 b3:2 a3:8 | b3:8 e4:8 | "
            "c#4:8 -:8 |"}}), CELLO, 0.6f);
    song.mix(second, -21.5f, 0.5f, -0.3f);

    Tape third = song.play("third", song.figure({{1, ""}, {17, "..8.c.a...9.a.8. ..c.a.9...8.a.c."}, {24, "..8.c...89acdfca"},
        {25, "..8.9.a...c.a.9. ..c.d.c...a.9.8."}, {32, "..8.9..."}, {33, "8.9.a.c.f.c.a.9. c.a.9.8.9.a.c.f."}, {40, "8.9.a.c."},
        {41, "..8.9.a.c.a.9.8. ..c.a.f...c.a.9."}, {48, "..8.9..."}}, 54), HARP);
    echo(third, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(third, -26, 0.4f, 0.3f);

    Tape water = song.play("water", song.tune({{25, "c#5:6 b4:2 a4:8 | f#4:6 g#4:2 a4:6 -:2 | a4:6 g#4:2 f#4:4 a4:4 | g#4:10 b4:4 -:2 | "
        "f#4:6 d4:2 c#4:8 | c#4:6 d4:2 e4:6 -:2 | f#4:6 e4:2 d4:8 | g#4:8 -:8 |"}}), BRASS, 0.2f);
    song.mix(water, -23, 0.5f, 0.2f);
    Tape fourth = song.play("fourth", song.chords({{1, ""}, {33, "7..5..5.....5..."}, {40, "7..5..5."},
        {41, "7..5..5...5.5... 7..5..5...5..55."}, {48, "7..5..5."}}, 59, 78, 3), BRASS);
    song.mix(fourth, -27.5f, 0.4f, 0.1f);

    Tape glass = song.play("glass", song.tune({{8, NAME}, {32, NAME}, {34, "-:4 f#5:4 a5:8 | -:16 | -:4 c#5:4 f#5:8 | -:16 | -:16 | "
        "-:4 g#5:4 b5:8 |"}}), GLASS);
    echo(glass, song.seconds(0.75), 0.45f, 0.35f);
    song.mix(glass, -23.5f, 0.5f, 0.15f);

    Tape pad = song.play("pad", song.chords({{1, "=---------------"}}, 55, 76, 3), WARM_PAD);
    filter(pad, Pass::high, 240);
    song.mix(pad, -30, 0.5f);

    song.finish(arguments[2], IN_ROUNDS, {.seconds = 3, .delay = 0.03f, .low = 250, .high = 5000});
}
