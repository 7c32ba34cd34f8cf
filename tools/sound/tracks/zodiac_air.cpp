// The trials of air: the chant of the stars turns in threes. Breath and strings chase each other round the circle, and the
// ground is hardly ever touched.
#include "zodiac.h"

int main(int, char** arguments) {
    Song song(144, 80, 3, {{1, CIRCLE}, {33, "D D D D A A A A Bm Bm Bm Bm C#m C#m C#m C#m"}, {49, CIRCLE}, {65, CIRCLE}}, 3);
    song.dynamics = {{1, -0.5f}, {9, 0}, {33, -1.5f}, {49, 0}, {65, 0.5f}, {80.5f, 0}};

    song.mix(song.play("kick", song.beats({{9, "8..........."}, {25, "8.......6..."}, {33, ""}, {49, "8.......6..."},
        {80, "8..........."}}), SOFT_KICK), -23);
    song.mix(song.play("hands", song.beats({{9, "....5...5..."}, {25, "....5.4.6.4."}, {33, "........4..."}, {49, "....5.4.6.4."},
        {65, "..4.6.4.6.44"}}), HAND_DRUM), -26, 0.3f, 0.2f);
    song.mix(song.play("shaker", song.beats({{1, "4...2.3.2.3."}, {33, "3.......2..."}, {49, "4.224.224.22"}}), SHAKER), -33, 0.15f, -0.2f);
    song.mix(song.play("brush", song.beats({{25, "....5.......  ........5..."}, {33, ""}, {49, "....5...5..."}}), BRUSH), -28, 0.3f);

    const std::string turn = "f#4:4 a4:4 c#5:4 | c#5:6 b4:2 a4:4 | a4:4 d5:4 f#5:4 | e5:6 b4:2 g#4:4 | ", lift = "c#5:4 e5:2 f#5:6 | "
        "e5:6 c#5:2 a4:4 | b4:4 d5:4 f#5:4 | e5:8 -:4 | ", land = "f#5:6 e5:2 c#5:4 | e5:6 c#5:2 a4:4 | d5:4 b4:4 f#4:4 | g#4:8 -:4 | ";
    Tape breath = song.play("breath", song.tune({{1, turn + lift + turn + land}, {49, turn + lift}, {65, turn + lift + turn +
        land}}), BREATH, 0.5f);
    echo(breath, song.seconds(1.5), 0.3f, 0.2f);
    song.mix(breath, -19.5f, 0.4f, 0.05f);
    Tape strings = song.play("strings", song.tune({{17, turn + lift + turn + land}, {57, turn + land}, {65, "c#4:12 | e4:12 | f#4:12 | g#4:12 | a4:12 | c#5:12 | "
        "b4:12 | g#4:8 -:4 | a4:12 | a4:12 | f#4:12 | g#4:12 | a4:12 | c#5:12 | b4:12 | g#4:8 -:4 |"}}), STRINGS, {{17, 0.4f}, {65, -0.2f}});
    song.mix(strings, -20.5f, 0.35f, -0.15f);

    Tape harp = song.play("feathers", song.figure({{1, "8.a.c.f.c.a."}, {25, "8.c.a.f.a.c."}, {33, "8...c...a..."}, {49, "8.a.c.f.c.a."},
        {65, "8acfcaf8acfc"}}, 54), HARP, 0.4f);
    echo(harp, song.seconds(0.75), 0.35f, 0.3f);
    song.mix(harp, -24, 0.4f, 0.3f);

    Tape glass = song.play("glass", song.tune({{8, "-:4 b5:2 a5:2 e5:2 -:2 |"}, {33, "-:4 f#5:4 a5:4 | d5:8 -:4 | -:4 d5:4 f#5:4 | a4:8 -:4 | "
        "-:4 e5:4 a5:4 | c#5:8 -:4 | -:4 c#5:4 e5:4 | a4:8 -:4 | "
        "-:4 f#5:4 b5:4 | d5:8 -:4 | -:4 d5:4 f#5:4 | b4:8 -:4 | -:4 e5:4 g#5:4 | c#5:8 -:4 | -:12 | -:4 b5:2 a5:2 e5:2 -:2 |"}}), GLASS, 0.3f);
    echo(glass, song.seconds(1), 0.45f, 0.35f);
    song.mix(glass, -22, 0.55f, 0.15f);

    Tape choir = song.play("choir", song.chords({{1, "=-----------"}}, 57, 78, 4), CHOIR, 0.2f);
    sing(choir);
    song.mix(choir, -27, 0.6f);
    song.mix(song.play("bass", song.figure({{9, "1-------...."}, {25, "1-----5-8---"}, {33, "1-----------"},
        {49, "1-----5-8---"}}, 33), ROUND_BASS), -21.5f);
    song.mix(song.play("gusts", {{0, 40, 0, 0.8f}, {96, 48, 0, 0.9f}, {190, 46, 0, 0.8f}}, RAIN, -1), -37, 0.3f);
    song.finish(arguments[2], IN_ROUNDS, {.seconds = 2.8f, .delay = 0.03f, .low = 250, .high = 5500});
}
