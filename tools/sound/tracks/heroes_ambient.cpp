// "Heroes", in the menus: the march as a hymn, in turns. A cello sings two bars, a horn far back in the church answers
// with the next two; the trio's long tune they sing together.
#include "players.h"

int main(int, char** arguments) {
    Song song(76, 32, 2, {{1, "D A"}, {3, "D A Bm7 G6 D A Em7 A9sus4"}, {11, "Bm7 F#m7 D A Em7 Bm7 G6 A"}, {19, "G D Em7 G C D Em7 D"},
        {27, "D A Bm7 G6 A9sus4 D"}});
    song.dynamics = {{1, -0.5f}, {3, 0}, {11, -0.5f}, {18, 0}, {19, 0.5f}, {26.5f, 0.5f}, {27, -0.5f}, {32.5f, -0.5f}};

    const std::string hymn = "d4:4 a4:8 f#4:2 a4:2 | c#5:6 b4:2 a4:8 | ";
    song.mix(song.play("cello", song.tune({
        {3, hymn + "-:16 | -:16 | " + hymn + "-:16 | -:16 |"},
        {11, "-:16 | -:16 | d4:4 a4:8 f#4:2 a4:2 | c#5:6 b4:2 e5:8 | -:16 | -:16 | b4:4 d5:4 e5:4 d5:4 | c#5:12 -:4 |"},
        {19, "g4:8 d5:8 | c5:4 b4:2 c5:2 a4:8 | b4:8 e5:8 | d5:4 c5:2 d5:2 b4:8 | c5:6 d5:2 e5:8 | d5:6 e5:2 f#5:8 | g5:4 f#5:4 e5:6 d5:2 | "
            "a4:12 -:4 |"},
        {27, hymn + "d5:6 c#5:2 b4:4 a4:4 | b4:4 a4:4 g4:8 | a4:16 | f#4:12 -:4 |"}}), CELLO, 1.1f),
            -19.5f, 0.45f,
        -0.1f);
    Tape horn = song.play("horn", song.tune({
        {5, "d5:6 c#5:2 b4:4 f#4:4 | b4:6 a4:2 g4:8 | -:16 | -:16 | e5:4 d5:2 b4:2 g4:4 b4:4 | a4:12 -:4 |"},
        {11, "f#4:4 b4:4 d5:8 | c#5:6 b4:2 a4:8 | -:16 | -:16 | g4:4 b4:4 e5:8 | d5:4 c#5:2 d5:2 b4:8 |"},
        {19, "b3:8 b4:8 | a4:8 f#4:8 | g4:12 -:4 | b4:4 a4:4 g4:8 | e4:8 g4:8 | f#4:8 a4:8 | b4:8 g4:8 | f#4:12 -:4 |"}}), BRASS, {{5, -0.3f},
        {19, -1}});
    song.mix(horn, -20.5f, 0.65f, 0.2f);

    Tape harp = song.play("harp", song.figure({{1, "1.5.8.a.c.a.8.5."}, {3, "..5.8.a...9.8.5. ..8.9.a...c.a.8."},
        {19, "1.5.8.9.a.c.a.8. 5.8.9.a.c.a.9.8."}, {27, "..5.8.a...9.8.5."}, {32, "1.5.8.a.c.f....."}}, 45), HARP, 0.3f);
    song.mix(harp, -25, 0.45f, 0.3f);
    Tape choir = song.play("choir", song.chords({{1, "=---------------"}}, 57, 76, 4), CHOIR, 0.2f);
    sing(choir);
    song.mix(choir, -27.5f, 0.6f);
    song.mix(song.play("strings", song.chords({{1, ""}, {11, "5-------4-------"}, {19, "=---------------"}, {27, ""}}, 57, 78, 3),
        STRINGS, -0.3f), -27.5f,
        0.5f, -0.25f);
    song.mix(song.play("bells", song.tune({{2, NAME}, {31, SLOW_NAME}}), GLASS, 0.5f), -23.5f, 0.6f, 0.2f);

    song.mix(song.play("bass", song.tune({
        {1, "d2:16 | c#2:16 |"}, {3, "d2:12 f#2:4 | c#2:12 a2:4 | b2:12 d2:4 | g2:12 d2:4 | f#2:12 d2:4 | c#2:12 e2:4 | e2:12 b2:4 | a2:12 -:4 |"},
        {11, "b2:12 d2:4 | c#2:12 a2:4 | d2:8 f#2:8 | c#2:8 e2:8 | e2:12 g2:4 | f#2:12 d2:4 | g2:8 b2:8 | a2:8 c#2:8 |"},
        {19, "g2:8 d2:8 | f#2:8 a2:8 | e2:8 g2:8 | d2:8 b2:8 | c2:8 e2:8 | d2:8 f#2:8 | e2:8 b2:8 | d2:8 a2:8 |"},
        {27, "d2:16 | c#2:16 | b2:12 d2:4 | g2:16 | a2:16 | d2:16 |"}}), ROUND_BASS, -0.1f), -22);
    song.mix(song.play("drum", song.beats({{1, ""}, {3, "5..............."}, {11, "5.......4......."}, {19, "6.......5....3.."},
        {27, ""}}), BIG_DRUM), -28, 0.5f);
    song.mix(song.play("snare", song.beats({{1, ""}, {11, "........2.2.3..."}, {19, "....3...2.2.3.22"}, {26, ""}}), SNARE), -33, 0.7f, 0.2f);
    song.finish(arguments[2], IN_MENUS, {.seconds = 3.6f, .delay = 0.04f, .low = 230, .high = 5200});
}
