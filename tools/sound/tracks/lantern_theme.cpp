// "Lantern", in the game: a night market in E dorian. Somebody plays a marimba; one by one the neighbours put down their
// baskets and join in, until the whole street hums.
#include "players.h"

int main(int, char** arguments) {
    Song song(98, 48, 2, {
        {1, "Em7 Em7 A9 Em7"}, {9, "Em7 A9 Em7 A9 G6 D6 A9 Em7"}, {17, "Em7 A9 Em7 A9 G6 D6 A9 Em7"}, {25, "Bm7 Bm7 Em7 Em7 G6 G6 A9 Bm7"},
        {33, "Em7 Em7 G6 G6 A9 A9 Em7 Em7"}, {41, "Em7 A9 Em7 A9 G6 D6 A9 Em7"},
    });
    song.swing = 0.08;
    song.loose = 0.008;
    song.dynamics = {{1, 0}, {9, 0}, {17, -0.5f}, {25, 0}, {32.5f, 0}, {33, -1.5f}, {40, -1}, {41, 0.5f}, {48.5f, 0}};

    const Notes drum = song.beats({{1, ""}, {9, "8..5..6.8..5...."}, {24, "8..5..6.8.6.6666"}, {25, "8..5..6.8..5..5."}, {32, "8..............."},
        {33, "6..............."}, {41, "8..5..6.8..5..5."}});
    song.mix(song.play("drum", drum, SOFT_KICK), -22.5f);
    song.mix(song.play("hands", song.beats({{1, ""}, {5, "....5..4....5.4."}, {9, "..4.7..4..4.7.44"}, {24, "..4.7..4..5.7788"},
        {25, "..4.7.44..4.7.44"}, {32, "....7..."}, {33, "........5..4...."}, {41, "..4.7.44..4.7.44"}}), HAND_DRUM), -25.5f, 0.2f, 0.25f);
    song.mix(song.play("shaker", song.beats({{5, "3.2.5.2."}, {17, "32225222"}, {33, "2...4..."}, {41, "32225222"}}), SHAKER), -34, 0.1f, -0.25f);
    song.mix(song.play("wood", song.beats({{17, "6..6...6..6.6..."}, {33, ""}, {41, "6..6...6..6.6..."}}), WOOD), -31, 0.25f, -0.1f);
    song.mix(song.play("bowls", {{0, 8, 64, 0.5f}, {24 * 4, 8, 59, 0.6f}, {32 * 4, 8, 64, 0.6f}}, GONG), -32, 0.5f, 0.3f);

    song.mix(song.play("bass", song.figure({{1, ""}, {9, "1-----1-5---..>-"}, {25, "1--1--5-8---5->-"}, {32, "1---------------"},
        {33, "1-------5-------"}, {41, "1--1--5-8---5->-"}, {48, "1-----5-1-------"}}, 33), UPRIGHT), -20, 0.04f);

    const std::string call = "e4:2 g4:2 b4:2 d5:4 b4:2 a4:2 b4:2 | c#5:4 a4:2 e4:6 -:4 | e4:2 g4:2 b4:2 e5:4 d5:2 b4:2 d5:2 | "
        "c#5:4 b4:2 a4:6 -:4 | ";
    Tape marimba = song.play("marimba", song.tune({
        {1, "e4:2 b4:2 -:2 b4:2 a4:2 b4:2 -:4 | e4:2 b4:2 -:2 d5:2 b4:2 a4:2 -:4 | e4:2 a4:2 -:2 c#5:2 b4:2 a4:2 -:4 | g4:2 b4:2 -:2 e4:6 -:4 | "
            "e4:2 b4:2 -:2 b4:2 a4:2 b4:2 d5:4 | e4:2 b4:2 -:2 d5:2 e5:2 d5:2 b4:4 | e4:2 a4:2 -:2 c#5:2 e5:2 c#5:2 a4:4 | "
            "g4:2 b4:2 -:2 e4:6 -:4 |"},
        {9, call + "d5:2 b4:2 g4:2 b4:4 d5:2 e5:2 d5:2 | f#5:4 d5:2 a4:6 -:4 | e5:2 c#5:2 a4:2 c#5:4 b4:2 a4:2 g4:2 | e4:8 -:8 |"},
        {17, "e4:2 g4:2 b4:2 -:10 | -:8 a4:2 c#5:2 e5:4 | e4:2 g4:2 b4:2 -:10 | -:8 a4:2 c#5:2 e5:4 | d5:2 b4:2 g4:2 -:10 | -:8 a4:2 d5:2 f#5:4 | "
            "e5:2 c#5:2 a4:2 -:10 |"},
        {41, call + "d5:2 b4:2 g4:2 b4:4 d5:2 g5:2 d5:2 | f#5:4 d5:2 a4:6 -:4 | e5:2 c#5:2 a4:2 c#5:4 b4:2 a4:2 g4:2 | e4:8 -:8 |"}}), MARIMBA);
    echo(marimba, song.seconds(0.75), 0.25f, 0.15f);
    song.mix(marimba, -19, 0.3f);

    Tape flute = song.play("flute", song.tune({
        {17, "-:6 b4:2 e5:4 d5:4 | c#5:6 e5:2 -:8 | -:6 d5:2 g5:4 e5:4 | c#5:6 a4:2 -:8 | -:6 b4:2 d5:4 g5:4 | f#5:6 d5:2 -:8 | "
            "-:6 e5:2 c#5:4 a4:4 | b4:10 -:6 |"},
        {41, "g4:8 b4:8 | a4:12 -:4 | b4:8 g4:8 | e4:12 -:4 | g4:8 b4:8 | a4:12 -:4 | g4:8 e4:8 | g4:8 -:8 |"}}), BREATH, {{17, 0.2f},
            {41, -0.8f}});
    song.mix(flute, -21.5f, 0.4f, 0.15f);

    song.mix(song.play("strings", song.tune({
        {25, "f#4:6 b4:2 d5:4 f#5:4 | e5:4 d5:4 b4:6 -:2 | g4:6 b4:2 e5:4 g5:4 | e5:4 d5:4 b4:6 -:2 | d5:6 b4:2 g4:4 b4:4 | d5:4 e5:4 g5:6 -:2 | "
            "e5:6 c#5:2 a4:4 g4:4 | f#4:6 a4:2 b4:6 -:2 |"}}), STRINGS, 0.4f), -20, 0.4f, -0.1f);

    Tape nylon = song.play("nylon", song.chords({{1, ""}, {5, "....5.......4..."}, {9, "..5...5...5..5.."}, {33, "5-------........"},
        {41, "..5...5...5..5.."}}, 55, 73, 3), NYLON, 0.3f);
    song.mix(nylon, -25.5f, 0.25f, -0.3f);
    Tape harp = song.play("harp", song.figure({{25, "8.c.a.c.8.c.a.c."}, {33, "8...c...a...f..."}, {41, "..8.c.a...8.c.a."}}, 52), HARP, 0.2f);
    echo(harp, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(harp, {-25.5f}, 0.4f, 0.3f);

    Tape glass = song.play("lights", song.tune({{16, NAME}, {33, "-:8 g5:4 b5:4 | e5:12 -:4 | -:8 b4:4 d5:4 | g5:12 -:4 | -:8 c#5:4 e5:4 | "
        "a5:12 -:4 | -:16 | " + NAME}}), GLASS);
    echo(glass, song.seconds(0.75), 0.45f, 0.35f);
    song.mix(glass, -22.5f, 0.5f, 0.1f);

    Tape pad = song.play("pad", song.chords({{1, ""}, {17, "=---------------"}}, 57, 76, 3), WARM_PAD);
    filter(pad, Pass::high, 250);
    song.mix(pad, -29, 0.5f);

    song.finish(arguments[2], -16, {.seconds = 1.9f, .delay = 0.025f, .low = 260, .high = 5500});
}
