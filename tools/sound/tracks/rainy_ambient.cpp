// "Rainy", in the menus: a felt piano late in the afternoon. The drops on the sill know only four notes, and by and by the
// hand at the piano takes them over.
#include "players.h"
#include <cmath>

int main(int, char** arguments) {
    Song song(62, 28, 1, {{1, "Am7 D9 Am7 D9"}, {5, "Am7 D9 C6 G6 Am7 D9 Em7 Em7"}, {13, "C6 G6 Am7 D9 C6 Bm7 Em7 Em7"},
        {21, "Am7 D9 C6 G6 Am7 D9 Em7 Am7"}});
    song.swing = 0.1;
    song.loose = 0.014;
    song.dynamics = {{1, -0.5f}, {5, 0}, {13, 0}, {21, 0.5f}, {28.5f, -0.5f}};

    const std::string mumble = "-:2 e5:4 d5:2 c5:2 a4:6 | -:4 a4:2 c5:2 e5:4 d5:4 | -:2 e5:4 g5:2 e5:2 c5:6 | -:4 d5:2 b4:2 g4:8 | ";
    Tape piano = song.play("piano", song.tune({
        {5, mumble + "-:2 e5:4 d5:2 c5:2 a4:6 | -:4 f#5:2 e5:2 d5:8 | b4:4 d5:2 e5:2 g5:8 | b4:12 -:4 |"},
        {21, mumble + "b4:2 a4:2 e4:2 d4:2 c5:4 e5:4 | -:4 f#5:2 e5:2 d5:8 | b4:4 d5:2 b4:2 g4:8 | a4:12 -:4 |"}}), FELT_PIANO, 0.9f);
    filter(piano, Pass::shelf, 1500, 0, 6);
    song.mix(piano, -19.5f, 0.4f);
    Tape hand = song.play("left hand", song.figure({{1, "1---5---8-------"}, {5, "1---5---8---a---"}, {13, "1-5-8-a-c-a-8-5-"},
        {21, "1---5---8---a---"}}, 45), FELT_PIANO, -0.3f);
    filter(hand, Pass::bell, 450, 0, -6);
    song.mix(hand, -24.5f, 0.35f, -0.15f);

    song.mix(song.play("cello", song.tune({
        {13, "g4:8 e4:8 | d4:8 b4:8 | a4:8 c5:8 | a4:6 f#4:2 d4:8 | e4:8 g4:8 | f#4:8 d4:8 | e4:8 g4:8 | b4:12 -:4 |"}}), CELLO, 0.8f), -20.5f,
            0.5f, 0.15f);

    Tape drops = song.play("drops", song.tune({
        {1, "b5:2 -:8 a5:2 -:4 | -:6 e5:2 -:8 | -:2 d5:2 -:8 b5:2 -:2 | -:8 a5:2 -:6 |"}, {8, "-:8 b5:2 -:2 a5:2 -:2 |"}, {12, NAME},
        {13, "-:16 | -:12 b5:2 -:2 | -:6 e5:2 -:8 | -:16 | -:2 b5:2 -:12 | -:10 a5:2 -:4 | -:4 b5:2 -:2 a5:2 -:6 | " + NAME},
            {28, "-:6 b5:2 -:2 a5:2 -:4 |"}}), GLASS, 0.5f);
    echo(drops, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(drops, -24, 0.6f, 0.25f);

    Notes puddle;                                  // real drops, at times nobody can foresee
    Dice dice{7};
    for (double beat = 0; beat < 111; beat += 1.6 + 1.2 * dice())
        puddle.push_back({beat, 0.5, std::round(4 + 4 * dice()), 0.5f + 0.3f * dice()});
    song.mix(song.play("puddle", puddle, WATER_DROP), -34, 0.5f, -0.3f);
    song.mix(song.play("rain", {{0, 58, 0, 0.8f}, {54, 62, 0, 0.8f}}, RAIN), -34, 0.1f);

    lay_carpet(song, {{1, "=---------------"}}, {{1, 2000}, {13, 5000}, {21, 3000}}, -28);
    song.mix(song.play("bass", song.figure({{5, "1---------------"}, {13, "1-------5-------"}, {21, "1-----------5---"}}, 33), ROUND_BASS, -0.5f),
        -23.5f);
    song.finish(arguments[2], -16, {.seconds = 2.8f, .delay = 0.03f, .low = 240, .high = 5000});
}
