// "Zodiac", in the game: a ritual in F sharp minor. Six rounds of the same eight bars; with each, one more voice steps into
// the circle, but in the fifth all fall silent except two.
#include "zodiac.h"

int main(int, char** arguments) {
    Song song(100, 48, 3, {
        {1, CIRCLE}, {33, "D D A A Bm Bm C#m C#m"}, {41, "F#m F#m D E F#m A Bm,C#m F#m"}});
    song.dynamics = {{1, -0.5f}, {9, -0.5f}, {17, -1}, {25, 0}, {32.5f, 0}, {33, -1.5f}, {40, -1}, {41, 0}, {48.5f, 0}};

    const Notes drum = song.beats({{1, "9.......5......."}, {9, "9.....6.8......."}, {25, "9..5..6.8...6..."}, {32, "9...9...9.9.9999"},
        {33, "6..............."}, {40, "6...6...7.7.7889"},
        {41, "9..5..6.8..56..."}});
    song.mix(song.play("drum", drum, BIG_DRUM), -21.5f, 0.25f);
    song.mix(song.play("toms", song.beats({{1, ""}, {17, "....4.5.....4.54"}, {24, "....4.5.7.7.8.88"}, {25, "....5.5.6..55.54"}, {33, ""},
        {41, "..4.5.5.6..55.54"}}), TOM), -26, 0.3f, -0.25f);
    song.mix(song.play("hands", song.beats({{9, "....5..3....5.33"}, {33, ""}, {41, "..3.5.33..3.5.33"}}), HAND_DRUM), -29, 0.3f, 0.25f);
    song.mix(song.play("shaker", song.beats({{17, "3.2.5.2."}, {33, "....3..."}, {41, "32225222"}}), SHAKER), -34.5f, 0.2f, 0.1f);
    song.mix(song.play("gong", {{0, 14, 54, 0.7f}, {32 * 4, 14, 54, 0.8f}, {40 * 4, 14, 54, 0.8f}}, GONG), -32, 0.5f);

    Tape bass = song.play("bass", song.figure({{1, "1---------------"}, {17, "1-----1-1---5-1-"}, {33, "1---------------"},
        {41, "1-----1-1--15->-"}}, 30), DEEP_BASS, 0.6f);
    song.duck(bass, drum, 0.3f, 0.2);
    song.mix(bass, -21.5f);

    Tape first = song.play("first", song.tune({{1, CHANT + ASKING}, {9, CHANT + RISING}, {17, CHANT + ASKING}, {25, CHANT + RISING},
        {41, CHANT + "c#5:6 e5:2 f#5:8 | e5:6 d5:2 c#5:6 -:2 | d5:8 g#4:8 | f#4:12 -:4 |"}}), CHOIR, 0.3f);
    sing(first);
    song.mix(first, -18.3f, 0.5f);

    Tape second = song.play("second", song.tune({{9, BELOW}, {17, BELOW}, {25, BELOW},
        {41, "c#4:16 | f#4:8 e4:6 -:2 | f#4:16 | e4:14 -:2 | f#4:16 | c#4:8 a4:6 -:2 | f#4:8 c#4:8 | c#4:12 -:4 |"}}), CELLO, 0.3f);
    song.mix(second, -23.5f, 0.5f, -0.3f);

    Tape third = song.play("third", song.figure({{17, "..8.c.8...8.a.8."}, {33, ""}, {41, "..8.c.8.a.8.c.8."}}, 54), HARP);
    echo(third, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(third, -26.5f, 0.4f, 0.3f);

    Tape fourth = song.play("fourth", song.chords({{25, "7..5..5.....5..."}, {33, ""}, {41, "7..5..5...5.5..."}}, 59, 78, 3), BRASS);
    song.mix(fourth, -27.5f, 0.4f, 0.1f);

    Tape glass = song.play("glass", song.tune({{8, "-:4 b5:2 a5:2 e5:2 d5:2 c#5:4 |"},
        {33, "f#5:8 a5:8 | d5:12 -:4 | e5:8 c#5:8 | a4:12 -:4 | d5:8 f#5:8 | -:4 b5:2 a5:2 e5:2 d5:6 | e5:8 g#5:8 | c#5:12 -:4 |"},
        {25, "-:16 | -:16 | -:8 f#5:2 a5:4 -:2 | -:16 | -:16 | -:8 e5:2 a5:4 -:2 |"}}), GLASS);
    echo(glass, song.seconds(0.75), 0.45f, 0.35f);
    song.mix(glass, -23.5f, 0.5f, 0.15f);

    Tape pad = song.play("pad", song.chords({{1, "=---------------"}}, 55, 76, 3), WARM_PAD);
    filter(pad, Pass::high, 240);
    song.mix(pad, -30, 0.5f);

    song.finish(arguments[2], -16, {.seconds = 3, .delay = 0.03f, .low = 250, .high = 5000});
}
