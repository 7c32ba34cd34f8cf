// "Cracktro", in the menus: the demo still runs, but everybody has gone to bed. The hero's tune at half its speed, on one
// narrow pulse that the echo carries from wall to wall.
#include "players.h"

int main(int, char** arguments) {
    Song song(84, 36, 0, {{1, "Am7 F6 C6 G6"}, {5, "Am7 F6 C6 G6 Am7 F6 Em7 Am7"}, {13, "Dm7 G6 C6 Am7 Dm7 G6 Am7 Em7"},
        {21, "Am7 F6 C6 G6 Am7 F6 Em7 Am7"}, {29, "F6 G6 Am7 Am7 F6 G6 Em7 Em7"}});
    song.loose = 0.001;
    song.dynamics = {{1, -1}, {5, 0}, {13, -1}, {21, 0.5f}, {29, -1}, {36.5f, -1}};

    const std::string tune = "a4:6 e5:10 | c5:8 a4:4 -:4 | g4:6 e5:6 d5:4 | d5:8 b4:4 -:4 | ";
    Tape pulse = song.play("pulse", song.tune({
        {5, tune + "a4:6 e5:6 d5:4 | c5:6 d5:2 f5:4 -:4 | d5:4 b4:4 g4:8 | a4:10 -:6 |"},
        {21, tune + "e5:6 g5:6 e5:4 | f5:6 d5:2 c5:4 -:4 | b4:4 d5:4 g4:8 | a4:10 -:6 |"}}), CHIP_PULSE, -0.9f);
    echo(pulse, song.seconds(0.75), 0.5f, 0.35f);
    song.mix(pulse, -21, 0.35f);

    Tape square = song.play("square", song.tune({
        {13, "-:4 f5:4 d5:8 | b4:8 d5:4 -:4 | -:4 e5:4 c5:8 | g4:8 a4:4 -:4 | -:4 f5:4 d5:8 | b4:4 d5:4 g5:4 -:4 | e5:8 c5:8 | "
            "b4:12 -:4 |"}}), CHIP, -1.4f);
    echo(square, song.seconds(1), 0.45f, 0.3f);
    song.mix(square, -21.5f, 0.4f, -0.1f);

    Tape roll = song.play("roll", rolled(song.chords({{1, "....4-------...."}, {13, "4-----------...."}, {21, "4-------....3---"},
        {29, "4-------........"}}, 57, 76, 3), 1 / 8.), CHIP_ARPEGGIO, {{1, -2}, {13, -1.2f}, {21, -1.6f}, {29, -1}});
    echo(roll, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(roll, -28, 0.4f, 0.2f);

    Tape name = song.play("name", song.tune({{4, "-:8 b5:2 a5:2 e5:2 d5:2 |"}, {29, "-:16 | -:8 b5:2 a5:2 e5:2 d5:2 | -:16 | -:4 c5:2 e5:2 a5:8 | "
        "-:16 | -:8 b5:2 a5:2 e5:2 d5:2 |"}}), GLASS);
    echo(name, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(name, -24, 0.5f, 0.15f);

    lay_carpet(song, {{1, "=---------------"}}, {{1, 1500}, {13, 3500}, {21, 2000}, {29, 5000}}, -28);
    song.mix(song.play("bass", song.figure({{1, "1---------------"}, {5, "1-------..1-5---"}, {13, "1-------5-----1-"}, {21, "1-----1-..1-5->-"},
        {29, "1---------------"}}, 33), CHIP_BASS, -1.8f), -22);
    song.mix(song.play("kick", song.beats({{5, "7.........5....."}, {13, ""}, {21, "7.........5....."}, {29, ""}}), SOFT_KICK), -27);
    song.mix(song.play("hiss", song.beats({{5, "....4.......4..."}, {13, "..2...3."}, {21, "..2.4...2...4.2."}, {29, ""}}), CHIP_HAT), -33, 0.4f);
    song.finish(arguments[2], -16, {.seconds = 2.8f, .delay = 0.03f, .low = 250, .high = 5000});
}
