// "Rainy", in the menus: a felt piano late in the afternoon. The drops on the sill know only four notes; by and by the
// hand at the piano takes them over: first at the ends of its lines, then altogether, until both say the same.
#include "players.h"
#include <cmath>

int main(int, char** arguments) {
    Song song(62, 28, 1, {{1, "Am7 D9"}, {3, "Am7 D9 C6 G6 Am7 D9 Em7 Em7"}, {11, "C6 G6 Am7 D9 C6 Em7"}, {17, "Am7 D9 G6 Em7 C6 D9 Em7 Em7"},
        {25, "A9sus4 Am7 A9sus4 Em7"}});
    song.swing = 0.1;
    song.loose = 0.014;
    song.dynamics = {{1, 0.5f}, {3, 0}, {11, 0}, {17, 0.5f}, {24.5f, 0.5f}, {25, 0}, {28.5f, 0.5f}};

    const std::string thought = "-:2 e5:4 d5:2 c5:2 a4:6 | ";
    Tape piano = song.play("piano", song.tune({
        {3, thought + "-:4 a4:2 b4:2 c5:4 e5:4 | -:2 g5:4 e5:2 d5:2 c5:6 | -:4 d5:2 c5:2 b4:8 | " + thought +
            "-:4 f#5:2 e5:2 d5:4 c5:4 | b4:4 d5:2 e5:2 g5:8 | b4:12 -:4 |"},
        {11, "-:2 g5:2 e5:4 b4:2 a4:2 e4:2 d4:2 | -:4 d5:2 e5:2 b4:8 | " + thought + "-:4 f#5:2 e5:2 a4:8 | "
             "-:2 e5:4 d5:2 e5:2 a4:6 | b4:4 e5:2 d5:2 b4:8 |"},
        {17, "e4:4 a4:2 b4:2 e5:8 | -:4 d5:2 e5:2 a4:8 | b4:4 d5:2 e5:2 b4:8 | -:4 b4:2 d5:2 e5:8 | " + thought + "-:4 e5:2 d5:2 a4:8 | "
             "b4:4 a4:2 b4:2 d5:4 e5:4 | b4:12 -:4 |"},
        {25, "b4:4 a4:4 e4:4 d4:4 | -:16 | b4:4 a4:4 e4:4 d4:4 | -:16 |"}}), FELT_PIANO, 0.9f);
    filter(piano, Pass::shelf, 1000, 0, 9);
    song.mix(piano, -19.5f, 0.4f);
    Tape hand = song.play("left hand", song.figure({{1, "1---5---8-------"}, {3, "1---5---8---a--- 1---5---a---8---"},
        {11, "1---5-8-a---8--- 1---5-8-a---8---"}, {17, "1-5-8-9-a-9-8-5- 1-5-8-a-9-8-5---"}, {25, "1---5---8-------"}}, 45), FELT_PIANO, -0.3f);
    filter(hand, Pass::bell, 480, 0, -10);
    song.mix(hand, -25.5f, 0.35f, -0.15f);

    song.mix(song.play("cello", song.tune({
        {17, "c4:8 e4:8 | f#4:12 e4:4 | d4:8 g4:8 | g4:6 f#4:2 e4:8 | e4:8 g4:8 | a4:6 g4:2 f#4:8 | g4:8 b4:8 | e4:12 -:4 |"}}), CELLO, 1), -22,
            0.5f, 0.15f);

    Tape drops = song.play("drops", song.tune({
        {1, "b5:2 -:8 a5:2 -:4 | -:6 e5:2 -:8 |"}, {6, "-:12 b5:2 -:2 |"}, {10, "-:6 b5:2 -:2 a5:2 e5:2 d5:2 |"}, {12, "-:12 b5:2 -:2 |"},
        {14, "-:12 e5:2 -:2 |"}, {16, "-:12 a5:2 -:2 |"}, {18, "-:12 b5:2 -:2 |"}, {20, "-:14 a5:2 |"}, {22, "-:12 e5:2 -:2 |"},
        {24, "-:12 d5:2 -:2 |"}, {25, "b5:4 a5:4 e5:4 d5:4 | -:6 e5:2 -:8 | b5:4 a5:4 e5:4 d5:4 | -:10 b5:2 -:4 |"}}), GLASS, 0.5f);
    echo(drops, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(drops, -24, 0.6f, 0.25f);

    Notes puddle;                                  // drops at random times
    Dice dice{7};
    for (double beat = 0; beat < 111; beat += 1.6 + 1.2 * dice())
        puddle.push_back({beat, 0.5, std::round(4 + 4 * dice()), 0.5f + 0.3f * dice()});
    song.mix(song.play("puddle", puddle, WATER_DROP), -34, 0.5f, -0.3f);
    song.mix(song.play("rain", {{0, 58, 0, 0.8f}, {54, 62, 0, 0.8f}}, RAIN), -34, 0.1f);

    lay_carpet(song, {{1, "=---------------"}}, {{1, 2000}, {11, 3500}, {17, 5500}, {25, 2500}}, -28);
    song.mix(song.play("bass", song.tune({
        {3, "a1:16 | d2:12 -:4 | c2:16 | g2:12 -:4 | a2:8 g2:8 | d2:12 -:4 | e2:16 | e2:12 d2:4 |"},
        {11, "c2:12 e2:4 | g2:12 d2:4 | a2:12 g2:4 | d2:12 -:4 | c2:12 g2:4 | e2:12 -:4 |"},
        {17, "a2:12 e2:4 | d2:12 a2:4 | g2:12 d2:4 | e2:12 b1:4 | c2:12 e2:4 | d2:12 -:4 | e2:8 g2:8 | e2:12 -:4 |"},
        {25, "a1:16 | a1:12 -:4 | a1:16 | e2:12 -:4 |"}}), ROUND_BASS, -0.5f), -23.5f);
    song.finish(arguments[2], IN_MENUS, {.seconds = 2.8f, .delay = 0.03f, .low = 240, .high = 5000});
}
