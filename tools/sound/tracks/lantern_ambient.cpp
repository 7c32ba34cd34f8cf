// "Lantern", in the menus: the market has closed, lights rise over the river. A harp lets them go, one after the other.
#include "players.h"

int main(int, char** arguments) {
    Song song(60, 28, 2, {{1, "Em7 A9 Em7 A9"}, {5, "Em7 A9 G6 D6 Em7 A9 Bm7 Em7"}, {13, "G6 D6 Em7 Bm7 G6 D6 A9sus4 A9"},
        {21, "Em7 A9 G6 D6 Em7 A9 Bm7 Em7"}});
    song.loose = 0.012;
    song.dynamics = {{1, -0.5f}, {5, 0}, {13, 0}, {21, 0.5f}, {28.5f, -0.5f}};

    const std::string call = "e4:2 g4:2 b4:4 d5:4 b4:4 | c#5:4 a4:4 e4:8 | g4:2 b4:2 d5:4 e5:4 d5:4 | f#5:6 d5:2 a4:8 | ";
    Tape harp = song.play("harp", song.tune({{5, call + "e4:2 g4:2 b4:4 e5:4 d5:4 | c#5:4 e5:4 a4:8 | d5:4 b4:4 f#4:4 a4:4 | g4:12 -:4 |"},
        {21, call + "b4:2 d5:2 g5:4 e5:4 d5:4 | c#5:4 e5:4 a4:8 | d5:4 b4:4 f#4:4 a4:4 | e4:12 -:4 |"}}), HARP, 0.8f);
    echo(harp, song.seconds(1.5), 0.25f, 0.15f);
    song.mix(harp, -18.5f, 0.45f);

    Tape rising = song.play("rising", song.figure({{1, "1-5-8-a-c-f-...."}, {5, "........5-8-a-c-"}, {13, "1-5-8-a-c-f-...."},
        {21, "........5-8-a-c-"}}, 50), GLASS);
    echo(rising, song.seconds(0.75), 0.45f, 0.35f);
    song.mix(rising, -26, 0.6f, 0.25f);

    song.mix(song.play("flute", song.tune({{13, "-:4 d5:4 g5:8 | f#5:8 d5:8 | -:4 b4:4 e5:8 | d5:8 b4:8 | -:4 d5:4 g5:8 | f#5:4 d5:4 a4:8 |"},
        {20, "-:4 c#5:4 e5:4 -:4 |"}}), BREATH, 0.2f), -20.5f, 0.5f, -0.1f);
    Tape name = song.play("name", song.tune({{4, "-:8 b5:2 a5:2 e5:2 -:2 |"}, {19, SLOW_NAME}, {28, "-:6 b5:2 a5:2 e5:2 d5:2 -:2 |"}}), MARIMBA);
    echo(name, song.seconds(1), 0.4f, 0.3f);
    song.mix(name, -22, 0.6f, 0.15f);

    song.mix(song.play("cello", song.tune({{21, "g4:16 | e4:16 | d4:16 | f#4:16 | g4:16 | e4:16 | f#4:16 | g4:12 -:4 |"}}), CELLO, -0.3f), -24.5f,
        0.6f, -0.3f);
    song.mix(song.play("bowls", {{0, 10, 64, 0.5f}, {48, 10, 59, 0.5f}, {80, 10, 64, 0.5f}}, GONG), -30, 0.6f, 0.3f);
    lay_carpet(song, {{1, "=---------------"}}, {{1, 2000}, {13, 5000}, {21, 3000}}, -27.5f);
    song.mix(song.play("bass", song.figure({{1, "1---------------"}, {13, "1-------5-------"}, {21, "1-----------5---"}}, 33), ROUND_BASS, -0.4f),
        -23);
    song.mix(song.play("hands", song.beats({{5, "5.......3..3...."}, {13, ""}, {21, "5..3....3..3...."}}), HAND_DRUM), -29, 0.5f, 0.2f);
    song.mix(song.play("river", {{0, 56, 0, 0.8f}, {52, 60, 0, 0.8f}}, RAIN), -40, 0.2f);
    song.finish(arguments[2], -16, {.seconds = 3.4f, .delay = 0.04f, .low = 230, .high = 5200});
}
