// "Stone", in the menus: a cave with an echo of six seconds. A reed tries the two notes of the chant, and waits for the
// answer before it tries a third.
#include "players.h"

int main(int, char** arguments) {
    Song song(54, 24, 0, {{1, "Em Em F Em"}, {5, "Em Em F Em Am F Dm7 Em"}, {13, "Am Am F C Am F Dm7 Em"}, {21, "Em F Dm7 Em"}});
    song.loose = 0.015;
    song.dynamics = {{1, -0.5f}, {5, 0}, {13, 0.5f}, {21, -0.5f}, {24.5f, -0.5f}};

    const std::string chant = "e4:4 e4:2 f4:2 e4:8 | ";
    Tape reed = song.play("reed", song.tune({
        {1, chant + "-:16 | f4:4 f4:2 a4:2 f4:8 |"},
        {5, chant + "-:4 g4:2 a4:2 b4:8 | a4:4 a4:2 c5:2 a4:8 | -:4 b4:2 a4:2 g4:8 | " + chant + "-:4 a4:2 c5:2 f5:8 | "
            "d5:4 c5:2 a4:2 f4:8 | e4:12 -:4 |"},
        {21, "e5:4 e5:2 f5:2 e5:8 | -:4 c5:4 a4:8 | d5:4 a4:4 f4:8 | e4:12 -:4 |"}}), REED_PIPE, 0.5f);
    echo(reed, song.seconds(2), 0.35f, 0.22f, 350, 3500);
    song.mix(reed, -20, 0.5f, 0.05f);

    Tape men = song.play("men", song.tune({{13, "e4:6 a4:10 | c5:6 b4:2 a4:8 | a4:6 c5:10 | g4:12 -:4 | e4:6 a4:10 | c5:6 a4:2 f4:8 | "
        "f4:6 a4:2 d5:8 | b4:12 -:4 |"}}), CHOIR, 0.3f);
    sing(men);
    song.mix(men, -20, 0.6f, -0.1f);

    Notes drops;
    Dice dice{5};
    for (double beat = 1; beat < 94; beat += 3.5 + 1.5 * dice()) drops.push_back({beat, 0.5, float(int(beat * 7) % 8), 0.55f + 0.3f * dice()});
    Tape water = song.play("water", drops, WATER_DROP);
    echo(water, 0.37, 0.4f, 0.4f);
    song.mix(water, -31, 0.9f, 0.3f);
    Tape name = song.play("name", song.tune({{4, NAME}, {12, "-:4 b5:2 -:2 a5:2 -:2 e5:2 d5:2 |"}, {24, "-:10 b5:2 a5:2 e5:2 |"}}), GLASS, 0.6f);
    song.mix(name, -24, 0.9f, -0.25f);
    Tape crystal = song.play("crystal", song.figure({{1, "........c....... ........f......."}, {13, "..8...c...a....."},
        {21, "........c....... ........f......."}}, 59), GLASS, 1.4f);
    echo(crystal, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(crystal, -26.5f, 0.8f, 0.2f);

    lay_carpet(song, {{1, "=---------------"}}, {{1, 2000}, {5, 3500}, {13, 5500}, {21, 2500}}, -27, CELLO);
    song.mix(song.play("deep", song.figure({{1, "1---------------"}}, 33), ROUND_BASS, 0.8f), -20.5f);
    song.mix(song.play("drum", song.beats({{1, "6............... ................"}, {5, "6.........4....."}, {13, "6.....4...4....."},
        {21, "6..............."}}), BIG_DRUM), -26, 0.6f);
    song.mix(song.play("pebbles", song.beats({{5, "..........3.2... ................"}, {13, "....3.......2.2."},
        {21, ""}}), WOOD), -31, 0.8f, -0.35f);
    song.mix(song.play("draught", {{0, 48, 0, 0.8f}, {44, 52, 0, 0.8f}}, RAIN, -1.5f), -39, 0.2f);
    song.finish(arguments[2], IN_MENUS, {.seconds = 6, .delay = 0.05f, .low = 240, .high = 4200});
}
