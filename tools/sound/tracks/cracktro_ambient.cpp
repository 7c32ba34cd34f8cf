// "Cracktro", in the menus: the demo's tune at half its speed. One narrow pulse plays it, and a second voice goes on
// when the pulse falls asleep. At last only the first notes are left, which sound like knocking.
#include "players.h"

int main(int, char** arguments) {
    Song song(84, 36, 0, {{1, "Am7 F6"}, {3, "Am7 Em7 F6 Dm7 C6 Em7 G6 Em7"}, {11, "Dm7 F6 G6 Em7 C6 Em7 Am7 Em7"},
        {19, "Am7 Em7 F6 Dm7 C6 Em7 G6 Em7"}, {27, "F6 G6 Am7 Am7 F6 Em7 Dm7 G6 A9sus4 Am7"}});
    song.loose = 0.001;
    song.dynamics = {{1, -1}, {3, 0}, {11, -1}, {18.8f, -0.5f}, {19, 1}, {27, -1}, {36.5f, -1.5f}};

    const std::string knock = "a4:4 -:2 a4:2 e5:8 | d5:2 e5:2 d5:6 c5:2 b4:4 | ";
    Tape pulse = song.play("pulse", song.tune({
        {3, knock + "c5:12 b4:2 c5:2 | a4:8 -:8 | " + knock + "d5:14 c5:2 | b4:8 -:8 |"},
        {19, "a4:4 -:2 a4:2 e5:8 | -:16 | c5:6 d5:6 e5:4 | f5:8 -:8 | " + knock + "d5:6 c5:2 b4:8 | -:16 |"},
        {29, "a4:4 -:2 a4:2 -:8 | -:16 | -:16 | -:16 | a4:4 -:2 a4:2 -:8 |"}}), CHIP_PULSE, {{3, -0.9f}, {19, -0.9f}, {29, -1.8f}});
    echo(pulse, song.seconds(0.75), 0.5f, 0.35f);
    song.mix(pulse, -21, 0.35f);

    Tape square = song.play("square", song.tune({
        {11, "f5:6 e5:2 d5:8 | a4:12 -:4 | d5:6 c5:2 b4:8 | a4:4 b4:8 -:4 | e5:6 d5:2 c5:8 | g4:12 -:4 | " + knock},
        {20, "-:4 d5:2 e5:2 g5:4 e5:4 | -:16 | -:8 a4:2 c5:2 d5:4 | -:16 | -:16 | -:16 | -:4 e5:2 d5:2 b4:8 |"}}), CHIP, -1.4f);
    echo(square, song.seconds(1), 0.45f, 0.3f);
    song.mix(square, -21.5f, 0.4f, -0.1f);

    Tape roll = song.play("roll", rolled(song.chords({{1, "4-------........"}, {3, "....4-------...."}, {11, "4-----------...."},
        {19, "4-------....3---"}, {27, "4-----------...."}, {33, "4-------........"}}, 57, 76, 3), 1 / 8.), CHIP_ARPEGGIO, {{1, -2},
        {11, -1.2f}, {19, -1.6f}, {27, -0.8f}, {36, -2}});
    echo(roll, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(roll, -28, 0.4f, 0.2f);
    Tape name = song.play("name", song.tune({{2, NAME}, {31, "-:8 c5:2 e5:2 a5:4 |"}, {35, SLOW_NAME}}), GLASS);
    echo(name, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(name, -24, 0.5f, 0.15f);
    lay_carpet(song, {{1, "=---------------"}}, {{1, 1500}, {3, 2000}, {11, 3500}, {19, 2000}, {27, 5000}}, -28);

    song.mix(song.play("bass", song.tune({
        {1, "a2:16 | f2:16 |"},
        {3, "a2:8 -:2 a2:2 g2:4 | e2:8 -:2 g2:2 e2:4 | f2:8 -:2 f2:2 e2:4 | d2:8 -:2 e2:2 f2:4 | c2:8 -:2 c2:2 e2:4 | e2:8 -:2 g2:2 e2:4 | "
            "g2:8 -:2 d2:2 g2:4 | e2:12 -:4 |"},
        {11, "d2:10 f2:2 a2:4 | f2:12 -:4 | g2:10 d2:2 b1:4 | e2:12 -:4 | c2:10 e2:2 g2:4 | e2:12 -:4 | a2:10 g2:2 e2:4 | e2:12 -:4 |"},
        {19, "a2:6 a2:2 -:4 g2:4 | e2:12 -:4 | f2:6 f2:2 -:4 a2:4 | d2:12 -:4 | c2:6 c2:2 -:4 e2:4 | e2:12 -:4 | g2:6 g2:2 -:4 d2:4 | e2:12 -:4 |"},
        {27, "f2:16 | g2:16 | a2:16 | a2:12 g2:4 | f2:16 | e2:16 | d2:16 | g2:12 -:4 | a2:32 |"}}), CHIP_BASS, -1.8f), -22);
    song.mix(song.play("kick", song.beats({{1, ""}, {3, "7.........5....."}, {11, ""}, {19, "7.....5...5....."}, {27, ""}}), SOFT_KICK), -27);
    song.mix(song.play("hiss", song.beats({{1, ""}, {3, "....4.......4..."}, {11, "..2...3."}, {19, "..2.4...2...4.2."},
        {27, "............3..."}, {35, ""}}),
        CHIP_HAT), -33, 0.4f);
    song.finish(arguments[2], IN_MENUS, {.seconds = 2.8f, .delay = 0.03f, .low = 250, .high = 5000});
}
