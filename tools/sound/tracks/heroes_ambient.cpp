// "Heroes", in the menus: the march as a hymn. What was shouted is now sung by a cello, with a choir behind it and all the
// time in the world.
#include "players.h"

int main(int, char** arguments) {
    Song song(76, 32, 2, {{1, "D D/F# Bm7 G6"}, {5, "D A Bm7 G6 D/F# G6 Em7 A"}, {13, "Bm7 F#m7 G6 D Em7 D/F# A9sus4 A"},
        {21, "D A Bm7 G6 D/F# G6 A D"}, {29, "G6 D/F# Em7 A"}});
    song.dynamics = {{1, -0.5f}, {5, 0}, {13, 0}, {21, 0.5f}, {32.5f, -0.5f}};

    const std::string hymn = "d4:4 a4:8 f#4:2 a4:2 | c#5:6 b4:2 a4:4 e4:4 | d5:6 c#5:2 b4:4 f#4:4 | d5:4 b4:4 g4:8 | ";
    song.mix(song.play("cello", song.tune({{5, hymn + "f#5:6 e5:2 d5:4 a4:4 | g5:6 d5:2 b4:8 | e5:4 b4:4 g4:4 b4:4 | c#5:8 e5:4 -:4 |"},
        {21, hymn + "f#5:6 e5:2 d5:4 f#5:4 | g5:6 d5:2 b4:8 | e5:6 c#5:2 a4:4 c#5:4 | d5:12 -:4 |"}}), CELLO, 1.1f), -19.5f, 0.45f, -0.1f);

    Tape horn = song.play("horn", song.tune({{13, "f#4:4 b4:4 d5:8 | c#5:8 a4:8 | b4:4 d5:4 g5:8 | f#5:8 d5:8 | b4:4 e5:4 g5:8 | "
        "f#5:6 e5:2 d5:8 | " + SLOW_NAME + " e5:12 -:4 |"}}), BRASS, -0.3f);
    song.mix(horn, -20.5f, 0.55f, 0.1f);

    Tape harp = song.play("harp", song.figure({{1, "1.5.8.a.c.a.8.5."}, {5, "..5.8.a...a.8.5."}, {13, "1.5.8.a.c.a.8.5."},
        {29, "1.5.8.a.c.f.c.a."}}, 45), HARP, 0.3f);
    song.mix(harp, -24.5f, 0.45f, 0.3f);
    Tape choir = song.play("choir", song.chords({{1, "=---------------"}}, 57, 76, 4), CHOIR, 0.2f);
    sing(choir);
    song.mix(choir, -27.5f, 0.6f);
    song.mix(song.play("strings", song.chords({{5, "5-------4-------"}, {13, "=---------------"}}, 57, 78, 3), STRINGS, -0.3f), -27.5f, 0.5f,
        -0.25f);
    song.mix(song.play("bells", song.tune({{4, NAME}, {29, "-:8 d5:4 g5:4 | f#5:8 -:8 | -:8 b4:4 e5:4 | -:8 b5:2 a5:2 e5:2 -:2 |"}}), GLASS,
        0.5f), -23.5f, 0.6f, 0.2f);

    song.mix(song.play("bass", song.figure({{1, "1---------------"}, {5, "1-------5-------"}, {13, "1-------5-----1-"}, {21, "1-------5-----1-"},
        {29, "1---------------"}}, 35), ROUND_BASS, -0.1f), -22);
    song.mix(song.play("drum", song.beats({{5, "5..............."}, {13, "5.......4......."}, {21, "6.......5....3.."},
        {29, ""}}), BIG_DRUM), -28, 0.5f);
    song.mix(song.play("snare", song.beats({{13, "........2.2.3..."}, {21, "....3...2.2.3.22"}, {28, ""}}), SNARE), -33, 0.7f, 0.2f);
    song.finish(arguments[2], -16, {.seconds = 3.6f, .delay = 0.04f, .low = 230, .high = 5200});
}
