// "Lantern", in the game: a night market in E dorian, as one long wave. Somebody plays a marimba; one by one the
// neighbours put down their baskets and join in, until the whole street hums the tune, half as fast as it is played.
// Then they go home.
#include "players.h"

int main(int, char** arguments) {
    Song song(98, 48, 2, {
        {1, "Em7 Em7 A9 Em7"}, {5, "Em7 A9 Em7 A9 G6 D6 A9 Em7"}, {13, "Em7 A9 Em7 A9 G6 D6 A9 Em7"}, {21, "Bm7 Bm7 Em7 Em7 G6 G6 A9 Bm7"},
        {29, "Em7 Em7 A9 A9 Em7 Em7 A9 Bm7"}, {37, "Em7 A9 Em7 A9 G6 D6 A9 Em7"}, {45, "Em7 Em7 A9 Em7"},
    });
    song.swing = 0.08;
    song.loose = 0.008;
    song.dynamics = {{1, 1.5f}, {5, 0}, {9, -1}, {21, -0.5f}, {29, 0}, {37, 0.5f}, {44.9f, 0.5f}, {45, 0}, {48.5f, 1.5f}};

    const Notes drum = song.beats({{1, ""}, {5, "7.........5....."}, {9, "8..5..6.8..5.... 8..5..6.8.....5."}, {20, "8..5..6.8.6.6..."},
        {21, "8..5..6.8..5..5. 8..5..6.8.5..5.."},
        {28, "8..5..6.8.6.6666"}, {29, "8.....6.8..5..5. 8..5..6.8......."}, {36, "8..5..6.8.6.6666"}, {37, "8..5..6.8..5..5. 8..5..6.8.5..5.."},
        {45, "8..5..6.8......."}, {47, ""}});
    song.mix(song.play("drum", drum, SOFT_KICK), -22.5f);
    song.mix(song.play("hands", song.beats({{1, ""}, {3, "....4.......4..."}, {5, "....5..4....5.4. ....5..4..4.5..."},
        {9, "..4.7..4..4.7.44 ..4.7.4...4.7..4"}, {20, "..4.7..4..5.7788"}, {21, "..4.7.44..4.7.44 ..4.7..4.44.7.4."}, {28, "..4.7..4..5.7788"},
        {29, "..4.7.4...4.7.44 ..4.7..4..4.7.4."}, {36, "..4.7..4..5.7788"}, {37, "..4.7.44..4.7.44 ..4.7..4.44.7.44"},
        {45, "....6..4....5.4."}, {47, "....4.......3..."}}), HAND_DRUM),
        -25.5f, 0.2f, 0.25f);
    song.mix(song.play("shaker", song.beats({{1, ""}, {5, "3.2.5.2."}, {21, "32225222"}, {45, "3.2.4.2."}, {47, ""}}), SHAKER), -34, 0.1f, -0.25f);
    song.mix(song.play("wood", song.beats({{1, ""}, {17, "6..6...6..6.6... 6..6..6...6..6.."}, {45, ""}}), WOOD), -31, 0.25f, -0.1f);
    song.mix(song.play("bowls", {{0, 8, 64, 0.5f}, {20 * 4, 8, 59, 0.6f}, {28 * 4, 8, 64, 0.6f}, {44 * 4, 8, 64, 0.5f}}, GONG), -32, 0.5f, 0.3f);

    song.mix(song.play("bass", song.figure({{1, ""}, {5, "1-----..5---..>-"}, {9, "1-----5-8---..>- 1-----1-3---5->-"},
        {21, "1--1--5-8---5->- 1--5--8-5---3->-"}, {29, "1-----3-5---8->- 1--1--5-3---5->-"}, {37, "1--1--5-8---5->- 1--5--8-5---3->-"},
        {44, "1--1--5-8-------"}, {45, "1-----5-1-------"}, {47, ""}}, 33), UPRIGHT), -20, 0.04f);

    const std::string call = "e4:2 g4:2 b4:2 d5:4 c#5:2 b4:2 a4:2 | c#5:3 b4:1 a4:2 e4:6 -:4 | e4:2 g4:2 b4:2 d5:4 c#5:2 b4:2 a4:2 | "
        "c#5:3 b4:1 a4:2 b4:6 -:4 | ", under = "e3:2 b3:2 -:2 a3:2 b3:2 -:2 d4:2 b3:2 | e3:2 b3:2 -:2 a3:2 g3:4 b3:4 | ",
        under_a = "e3:2 a3:2 -:2 b3:2 c#4:2 -:2 b3:2 a3:2 | e3:2 a3:2 -:2 g3:2 a3:4 c#4:4 | ";
    Tape marimba = song.play("marimba", song.tune({
        {1, "e4:2 b4:2 -:2 b4:2 a4:2 b4:2 -:4 | e4:2 b4:2 -:2 d5:2 c#5:2 b4:2 a4:2 -:2 | e4:2 a4:2 -:2 c#5:2 b4:2 a4:2 -:2 b4:2 | "
            "g4:2 b4:2 -:2 a4:2 g4:2 f#4:2 e4:2 -:2 |"},
        {5, call + "d5:2 e5:2 d5:2 b4:4 a4:2 g4:2 b4:2 | a4:3 b4:1 d5:2 f#5:6 -:4 | e5:2 d5:2 c#5:2 b4:4 c#5:2 a4:2 g4:2 | e4:8 -:8 |"},
        {13, "e4:2 g4:2 b4:2 a4:2 -:8 | -:8 a4:2 b4:2 c#5:4 | e4:2 f#4:2 g4:2 b4:2 -:8 | -:8 c#5:2 b4:2 a4:4 | "
             "g3:2 d4:2 -:2 b3:2 d4:2 -:2 e4:2 d4:2 | f#3:2 d4:2 -:2 b3:2 a3:2 -:2 d4:2 a3:2 | e3:2 c#4:2 -:2 b3:2 a3:2 -:2 c#4:2 e4:2 | "
             "e3:2 b3:2 -:2 a3:2 g3:2 -:2 b3:4 |"},
        {29, under + under_a + under + "e3:2 a3:2 -:2 b3:2 c#4:2 -:2 b3:2 a3:2 | f#3:2 b3:2 -:2 a3:2 b3:2 d4:2 f#4:2 a4:2 |"},
        {37, call + "d5:2 e5:2 d5:2 b4:4 d5:2 g5:2 f#5:2 | f#5:3 e5:1 d5:2 a4:6 -:4 | e5:2 d5:2 c#5:2 b4:4 c#5:2 a4:2 g4:2 | e4:8 -:8 |"},
        {45, "e4:2 b4:2 -:2 b4:2 a4:2 b4:2 d5:2 -:2 | e4:2 b4:2 -:2 a4:2 b4:4 -:4 | e4:2 a4:2 -:2 c#5:2 b4:2 a4:2 -:4 | "
            "g4:2 f#4:2 e4:4 -:8 |"}}), MARIMBA);
    echo(marimba, song.seconds(0.75), 0.25f, 0.15f);
    song.mix(marimba, -19, 0.3f);

    Tape flute = song.play("flute", song.tune({
        {13, "-:8 e5:3 d5:1 b4:4 | c#5:6 e5:2 -:8 | -:8 d5:2 e5:2 g5:4 | e5:6 c#5:2 -:8 |"},
        {31, "-:12 e5:2 f#5:2 | g5:6 f#5:2 e5:4 -:4 |"}, {36, "-:8 d5:2 e5:2 f#5:4 |"},
        {37, "g5:12 f#5:4 | e5:12 -:4 | g5:8 f#5:4 e5:4 | e5:8 c#5:4 -:4 | b4:4 d5:4 g5:8 | f#5:12 -:4 | e5:8 c#5:8 | b4:8 -:8 |"}}), BREATH,
        {{13, 0.2f}, {37, -0.8f}});
    song.mix(flute, -21.5f, 0.4f, 0.15f);

    song.mix(song.play("strings", song.tune({
        {21, "f#4:6 g4:2 a4:4 d5:4 | c#5:3 d5:1 c#5:2 a4:2 b4:6 -:2 | g4:6 a4:2 b4:4 e5:4 | d5:3 e5:1 d5:2 b4:2 g4:6 -:2 | b4:6 c#5:2 d5:4 g5:4 | "
             "f#5:3 e5:1 d5:2 b4:2 d5:6 -:2 | e5:6 d5:2 c#5:4 b4:4 | a4:4 f#4:4 b4:6 -:2 |"}}), STRINGS, 0.4f), -20, 0.4f, -0.1f);

    const Notes hummed = song.tune({
        {29, "e4:4 g4:4 b4:4 d5:8 c#5:4 b4:8 | c#5:6 b4:2 a4:4 e4:12 -:8 | e4:6 f#4:2 g4:4 b4:8 a4:4 b4:4 d5:4 | c#5:8 b4:4 a4:4 | "
            "b4:8 -:8 |"}});
    Tape street = song.play("street", hummed, CHOIR, 0.4f);
    sing(street);
    song.mix(street, -20, 0.45f, -0.15f);
    song.mix(song.play("cello", hummed, CELLO, 0.6f), -22.5f, 0.4f, 0.2f);

    Tape nylon = song.play("nylon", song.chords({{1, ""}, {5, "....5.......4... ....5.....4....."}, {9, "..5...5...5..5.. ..5..5....5...5."},
        {45, "....5.......4..."}, {46, ""}}, 55, 73, 3), NYLON, 0.3f);
    song.mix(nylon, -25.5f, 0.25f, -0.3f);
    Tape harp = song.play("harp", song.figure({{1, ""}, {21, "8.9.a.c.a.9.8.c. f.c.a.9.8.9.a.c."}, {29, ""},
        {37, "..8.c.a...9.c.a. ..c.f.c...a.9.8."}, {45, ""}}, 52), HARP, 0.2f);
    echo(harp, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(harp, -25.5f, 0.4f, 0.3f);

    Tape glass = song.play("lights", song.tune({{12, NAME}, {28, "-:8 f#5:2 a5:2 b5:4 |"}, {44, NAME}, {48, "-:8 e5:2 b5:6 |"}}), GLASS);
    echo(glass, song.seconds(0.75), 0.45f, 0.35f);
    song.mix(glass, -22.5f, 0.5f, 0.1f);

    Tape pad = song.play("pad", song.chords({{1, ""}, {13, "=---------------"}, {45, ""}}, 57, 76, 3), WARM_PAD);
    filter(pad, Pass::high, 250);
    song.mix(pad, -29, 0.5f);

    song.finish(arguments[2], IN_ROUNDS, {.seconds = 1.9f, .delay = 0.025f, .low = 260, .high = 5500});
}
