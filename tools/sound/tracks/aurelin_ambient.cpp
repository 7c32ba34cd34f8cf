// "Aurelin", in the menus: embers in the golden hall. The fanfare has become a chorale of four lines, three bars each,
// with a rest to look into the fire. A harp sings it first, then a cello; a stray spark fills the rests.
#include "players.h"

int main(int, char** arguments) {
    const std::string chorale = "D G,Em7 A F#m7 Bm7 D D G,Em7 A G6 D,A D ";
    Song song(66, 28, 2, {{1, "D A9sus4"}, {3, chorale}, {15, "Bm7 G,Em7 A F#m7 G6 D D G,Em7 A G6 D,A D"}, {27, "G6 A9sus4"}});
    song.loose = 0.01;
    song.dynamics = {{1, -1.5f}, {3, -1}, {14.8f, -0.5f}, {15, 1}, {26.5f, 1}, {27, -0.5f}, {28.5f, -1.5f}};

    const std::string lines = "d4:6 a4:10 | b4:6 a4:2 g4:4 e4:4 | a4:12 -:4 | a4:6 b4:2 c#5:8 | d5:10 c#5:2 b4:4 | a4:12 -:4 | "
        "d4:6 a4:10 | b4:6 a4:2 g4:4 b4:4 | c#5:12 -:4 | d5:4 e5:4 g5:8 | f#5:6 d5:2 e5:8 | d5:12 -:4 | ";
    Tape harp = song.play("harp", song.tune({{3, lines},
        {17, "-:8 e5:2 c#5:2 b4:2 a4:2 |"}, {20, "-:8 f#5:2 e5:2 d5:2 a4:2 |"}, {23, "-:8 a5:2 e5:2 c#5:2 a4:2 |"},
        {26, "-:8 a4:2 b4:2 d5:2 f#5:2 |"}}),
        HARP, 0.5f);
    echo(harp, song.seconds(1), 0.25f, 0.15f);
    song.mix(harp, -19, 0.45f);
    song.mix(song.play("cello", song.tune({
        {3, "f#3:16 | g3:8 b3:8 | c#4:12 -:4 | f#3:8 a3:8 | b3:12 d4:4 | f#4:12 -:4 | f#3:16 | g3:8 b3:8 | c#4:12 -:4 | b3:16 | a3:8 c#4:8 | "
            "d4:12 -:4 |"},
        {15, lines}}), CELLO, {{3, -0.6f}, {15, 0.9f}}), -20, 0.5f, -0.2f);

    song.mix(song.play("fire", song.figure({{1, "1.5.8.9.a.c.a.8."}, {3, "..5.8.....9.8..."}, {15, "1.5.8.9.a.9.8.5. ..5.8.9...a.8..."},
        {27, "1.5.8.9.a.c.a.8."}},
        50), HARP, -0.3f), -25.5f, 0.5f, 0.25f);
    Tape choir = song.play("choir", song.chords({{1, "=---------------"}}, 57, 76, 4), CHOIR, -0.3f);
    sing(choir);
    song.mix(choir, -27, 0.7f);
    song.mix(song.play("sparks", song.tune({{2, NAME}, {8, "-:12 e5:2 a5:2 |"}, {14, "-:12 a5:2 f#5:2 |"}, {28, SLOW_NAME}}), GLASS),
        -25, 0.7f, 0.2f);
    lay_carpet(song, {{1, "=---------------"}}, {{1, 1500}, {15, 4000}, {27, 2500}}, -28);

    song.mix(song.play("bass", song.tune({
        {1, "d2:16 | a1:16 |"}, {3, "d2:16 | g2:8 e2:8 | a2:12 g2:4 | f#2:16 | b1:12 a1:4 | d2:12 -:4 | d2:16 | g2:8 e2:8 | a2:12 -:4 | g2:16 | "
            "d2:8 a2:8 | d2:12 -:4 |"},
        {15, "b1:12 a1:4 | g2:8 e2:8 | a2:12 g2:4 | f#2:12 a2:4 | g2:12 b2:4 | d2:12 -:4 | d2:12 f#2:4 | g2:8 e2:8 | a2:12 -:4 | g2:12 b2:4 | "
             "d2:8 a2:8 | d2:12 -:4 |"},
        {27, "g2:16 | a2:16 |"}}), ROUND_BASS, -0.3f), -22.5f);
    song.mix(song.play("drum", song.beats({{1, ""}, {3, "5..............."}, {4, ""}, {15, "5............... ........4......."},
        {27, ""}}), BIG_DRUM), -31, 0.5f);
    song.finish(arguments[2], IN_MENUS, {.seconds = 3.8f, .delay = 0.04f, .low = 230, .high = 5000});
}
