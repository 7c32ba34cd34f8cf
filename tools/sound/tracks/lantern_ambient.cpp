// "Lantern", in the menus: lights rise over the river. A harp, at first alone, plays one phrase three times, each time
// a third higher. After that only the water is left, with a few notes of the phrase.
#include "players.h"

int main(int, char** arguments) {
    Song song(60, 28, 2, {{1, "Em7 A9 Em7 A9"}, {5, "Em7 A9 G6 D6 Em7 A9"}, {11, "G6 D6 A9 Em7 G6 A9"}, {17, "Bm7 Em7 G6 A9 Bm7 Em7"},
        {23, "G6 D6 A9 Em7 A9 Bm7"}});
    song.loose = 0.012;
    song.dynamics = {{1, -0.5f}, {5, 0}, {17, 0.5f}, {22, 0.5f}, {23, -0.5f}, {28.5f, -0.5f}};

    const std::string light = "e4:2 g4:2 b4:4 d5:4 c#5:2 b4:2 | c#5:6 b4:2 a4:8 | ";
    Tape harp = song.play("harp", song.tune({
        {1, light}, {5, light + "b4:4 a4:2 g4:2 b4:8 | a4:4 g4:2 f#4:2 a4:8 | " + light},
        {11, "g4:2 b4:2 d5:4 e5:4 d5:2 b4:2 | d5:6 b4:2 a4:8 | c#5:4 b4:2 c#5:2 e5:8 | d5:6 c#5:2 b4:8 | "
             "e4:2 g4:2 b4:4 d5:4 c#5:2 b4:2 | c#5:6 b4:2 e5:8 |"},
        {17, "b4:2 d5:2 f#5:6 g5:2 f#5:2 d5:2 | e5:6 f#5:2 g5:8 | " + light + "d5:6 c#5:2 b4:4 a4:4 | b4:12 -:4 |"}}),
        HARP, 0.8f);
    echo(harp, song.seconds(1.5), 0.25f, 0.15f);
    song.mix(harp, -18.5f, 0.45f);

    Tape lights = song.play("lights", song.tune({
        {3, "-:4 d5:2 e5:2 b5:8 | -:16 |"}, {10, "-:8 g4:2 b4:2 e5:4 |"}, {16, "-:8 a4:2 c#5:2 e5:4 |"},
        {22, "-:8 e5:2 g5:2 b5:4 |"}, {23, "-:16 | -:4 a4:2 b4:2 d5:8 | -:16 | -:4 g4:2 b4:2 e5:8 | -:4 e4:2 a4:2 c#5:8 |"}}), GLASS);
    echo(lights, song.seconds(0.75), 0.45f, 0.35f);
    song.mix(lights, -23.5f, 0.6f, 0.25f);

    song.mix(song.play("flute", song.tune({
        {11, "b4:16 | f#4:12 -:4 | a4:16 | g4:12 -:4 | b4:16 | e4:12 -:4 |"},
        {23, "d5:6 e5:2 d5:8 | f#5:4 e5:2 d5:2 a4:8 | c#5:6 d5:2 e5:8 | b4:12 -:4 | -:16 | -:16 |"}}), BREATH, {{11, -0.6f}, {23, 0.3f}}),
        -21.5f, 0.5f, -0.1f);
    Tape name = song.play("name", song.tune({{4, "-:8 b5:2 a5:2 e5:2 -:2 |"}, {28, SLOW_NAME}}), MARIMBA);
    echo(name, song.seconds(1), 0.4f, 0.3f);
    song.mix(name, -22, 0.6f, 0.15f);

    song.mix(song.play("cello", song.tune({{17, "d4:16 | b3:8 e4:8 | d4:12 e4:4 | e4:8 a3:8 | f#3:8 a3:8 | g3:12 -:4 |"}}), CELLO, -0.1f), -23.5f,
        0.6f, -0.3f);
    song.mix(song.play("bowls", {{8, 10, 64, 0.5f}, {40, 10, 59, 0.5f}, {88, 10, 64, 0.5f}}, GONG), -30, 0.6f, 0.3f);
    lay_carpet(song, {{3, "=---------------"}}, {{1, 2000}, {11, 3500}, {17, 5500}, {23, 2500}}, -27.5f);
    song.mix(song.play("bass", song.tune({
        {3, "e2:16 | a2:12 b2:4 |"}, {5, "e2:16 | c#2:12 a2:4 | b2:16 | a2:12 d2:4 | e2:12 g2:4 | c#2:12 -:4 |"},
        {11, "g2:12 b2:4 | d2:12 f#2:4 | e2:12 c#2:4 | b2:12 e2:4 | g2:12 b2:4 | a2:12 -:4 |"},
        {17, "b2:8 d2:4 f#2:4 | e2:12 g2:4 | g2:8 b2:4 d2:4 | a2:12 c#2:4 | b2:8 d2:8 | e2:12 -:4 |"},
        {23, "g2:16 | f#2:16 | e2:16 | b2:16 | a2:16 | b2:12 d2:4 |"}}), ROUND_BASS, -0.4f), -23);
    song.mix(song.play("hands", song.beats({{1, ""}, {5, "5.......3..3...."}, {11, "5..3....3......."}, {17, "5..3....3..3...."},
        {23, ""}}), HAND_DRUM), -29,
        0.5f, 0.2f);
    song.mix(song.play("river", {{8, 48, 0, 0.8f}, {52, 60, 0, 0.8f}}, RAIN), -40, 0.2f);
    song.finish(arguments[2], IN_MENUS, {.seconds = 3.4f, .delay = 0.04f, .low = 230, .high = 5200});
}
