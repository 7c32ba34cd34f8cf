// "Ukiyo-e", in the menus: a garden in five tones. A flute takes its time, a string answers, and a drop falls every five
// beats, so that it never falls on the same word.
#include "players.h"

int main(int, char** arguments) {
    Song song(58, 28, 1, {{1, "Em7 G6 Em7 Dsus2"}, {5, "Em7 G6 Asus4 Em7 Em7 G6 Dsus2 Em7"}, {13, "G6 Em7 Asus4 Dsus2 G6 Em7 Asus4 Bm7"},
        {21, "Em7 G6 Asus4 Em7 G6 Asus4 Dsus2 Em7"}});
    song.loose = 0.015;
    song.dynamics = {{1, -0.5f}, {5, 0}, {13, 0}, {21, 0.5f}, {28.5f, -0.5f}};

    const std::string path = "-:2 e4:2 b4:8 a4:2 b4:2 | d5:6 b4:2 g4:8 | a4:4 e5:6 d5:2 a4:4 | b4:12 -:4 | ";
    Tape flute = song.play("flute", song.tune({{5, path + "-:2 b4:2 e5:8 d5:2 e5:2 | g5:6 d5:2 b4:8 | a4:4 d5:4 e5:4 a4:4 | g4:12 -:4 |"},
        {21, path + "g5:6 e5:2 d5:8 | e5:4 d5:4 a4:8 | d5:4 e5:4 a4:8 | e4:12 -:4 |"}}), BREATH, 0.4f);
    song.mix(flute, -20, 0.55f);

    Tape string = song.play("string", song.tune({
        {1, "-:8 e4:2 b4:6 | -:16 | -:8 e5:2 d5:2 b4:4 | -:16 |"},
        {13, "d5:4 b4:4 g4:8 | e5:4 b4:4 e4:8 | d5:4 e5:4 a4:8 | -:4 a4:4 e4:8 | g4:2 b4:2 d5:4 g5:8 | e5:4 d5:2 b4:2 e4:8 | " + SLOW_NAME +
            " b4:12 -:4 |"}}), LONG_STRING, 0.3f);
    echo(string, song.seconds(1.5), 0.3f, 0.2f);
    song.mix(string, -20.5f, 0.5f, 0.15f);

    Notes drops;
    constexpr float FALLING[] = {83, 81, 76, 74};
    for (int i = 0; i * 5 < 28 * 4; ++i) drops.push_back({i * 5. + 1, 0.5, FALLING[i % 4], 0.6f});
    Tape drop = song.play("drop", drops, GLASS);
    echo(drop, song.seconds(1), 0.4f, 0.3f);
    song.mix(drop, -27, 0.7f, -0.3f);
    for (Note& note : drops) note.pitch = 0;
    song.mix(song.play("water", drops, WATER_DROP), -36, 0.6f, -0.3f);

    Tape harp = song.play("harp", song.figure({{5, "1-----8-----c---"}, {13, "1---8---c---8---"}, {21, "1-----8-----c---"}}, 45), HARP);
    song.mix(harp, -25, 0.5f, 0.3f);
    song.mix(song.play("gong", {{0, 12, 52, 0.5f}, {48, 12, 55, 0.5f}, {80, 12, 52, 0.6f}}, GONG), -31, 0.6f);
    song.mix(song.play("leaves", song.beats({{1, "2.......1...2... ....1.......2..."}}), SHAKER), -36, 0.6f, 0.3f);

    lay_carpet(song, {{1, "=---------------"}}, {{1, 2500}, {13, 5000}, {21, 3500}}, -26.5f);
    song.mix(song.play("bass", song.figure({{1, "1---------------"}}, 35), ROUND_BASS, -0.4f), -23);
    song.mix(song.play("drum", song.beats({{5, "6..............."}, {13, "................ 5......."},
        {21, "6..............."}}), BIG_DRUM), -29, 0.6f);
    song.finish(arguments[2], -16, {.seconds = 3.8f, .delay = 0.04f, .low = 220, .high = 5000});
}
