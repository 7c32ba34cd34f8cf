// "Ukiyo-e", in the menus: a garden in five tones. Four phrases of three, four, five and six bars begin alike, with two
// bars of water between them. A flute plays the first, a string the second; the third they play together, each in its
// own way. A drop falls every five beats, so it never meets the same note twice.
#include "players.h"

int main(int, char** arguments) {
    Song song(58, 28, 1, {{1, "Em7 Dsus2"}, {3, "Em7 G6 Asus4"}, {6, "Em7 Dsus2"}, {8, "Em7 G6 Asus4 Em7"}, {12, "G6 Dsus2"},
        {14, "G6 Em7 Asus4 Dsus2 Em7"}, {19, "Em7 Asus4"}, {21, "Em7 G6 Asus4 Bm7 Dsus2 Em7"}, {27, "G6 Dsus2"}});
    song.loose = 0.015;
    song.dynamics = {{1, 0.5f}, {3, 0.5f}, {8, 0}, {14, -0.5f}, {19, 0.5f}, {21, 0}, {26.5f, 0}, {27, 0.5f}};

    const std::string thought = "-:2 e4:2 b4:8 a4:2 b4:2 | d5:6 b4:2 a4:2 g4:6 | ";
    song.mix(song.play("flute", song.tune({
        {3, thought + "a4:4 b4:2 a4:2 e4:6 -:2 |"},
        {14, "-:2 e4:2 b4:8 a4:2 b4:2 | d5:6 b4:2 e5:8 | a4:4 b4:2 d5:2 e5:8 | d5:4 e5:2 d5:2 a4:8 | b4:12 -:4 |"},
        {21, thought + "e5:4 d5:2 b4:2 a4:8 | b4:4 a4:2 b4:2 d5:8 | e5:4 d5:2 b4:2 a4:8 | "
            "b4:4 a4:2 g4:2 e4:6 -:2 |"}}),
        BREATH, 0.4f), -20, 0.55f);

    Tape string = song.play("string", song.tune({
        {1, "-:8 e4:2 b4:6 | -:16 |"},
        {8, thought + "a4:2 b4:2 d5:4 e5:8 | d5:2 b4:2 a4:2 g4:2 e4:8 |"}, {13, SLOW_NAME},
        {14, "-:3 e4:1 b4:6 d5:2 a4:1 b4:3 | -:1 d5:5 b4:2 e5:4 d5:2 e5:2 | -:1 a4:3 b4:2 d5:2 e5:2 d5:2 e5:4 | "
             "-:1 d5:3 e5:2 d5:2 b4:1 a4:7 | -:1 b4:11 -:4 |"},
        {20, "-:8 a4:2 e4:6 |"}, {22, "-:12 b4:2 d5:2 | -:12 e5:2 d5:2 | -:12 b4:2 a4:2 | -:12 e5:2 d5:2 |"}, {28, "-:4 b4:4 a4:2 e4:6 |"}}),
        LONG_STRING, 0.3f);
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

    Tape harp = song.play("harp", song.figure({{1, ""}, {3, "1-----8-----c---"}, {6, ""}, {8, "1---8-----5-a---"}, {12, ""},
        {14, "1---8---c---5---"}, {19, ""}, {21, "1---8-a-c---a---"}, {27, ""}}, 45), HARP);
    song.mix(harp, -25, 0.5f, 0.3f);
    song.mix(song.play("gong", {{0, 12, 52, 0.5f}, {44, 12, 55, 0.5f}, {104, 12, 52, 0.6f}}, GONG), -31, 0.6f);
    song.mix(song.play("leaves", song.beats({{1, "2.......1...2... ....1.......2..."}}), SHAKER), -36, 0.6f, 0.3f);

    lay_carpet(song, {{1, "=---------------"}}, {{1, 2500}, {14, 5000}, {21, 3500}}, -26.5f);
    song.mix(song.play("bass", song.tune({{1, "e2:16 | d2:12 -:4 |"}, {3, "e2:16 | g2:8 d2:8 | a2:12 -:4 |"}, {6, "e2:28 -:4"},
        {8, "e2:12 g2:4 | b2:8 g2:8 | a2:8 d2:8 | e2:12 -:4 |"}, {12, "g2:16 | d2:12 -:4 |"},
        {14, "g2:8 d2:8 | e2:12 b1:4 | a1:16 | d2:12 e2:4 | e2:12 -:4 |"}, {19, "e2:16 | a1:12 -:4 |"},
        {21, "e2:12 b1:4 | g2:12 b2:4 | a2:8 e2:8 | b1:12 d2:4 | d2:8 a2:8 | e2:12 -:4 |"}, {27, "g2:16 | d2:12 -:4 |"}}), ROUND_BASS, -0.4f), -23);
    song.mix(song.play("drum", song.beats({{1, ""}, {3, "6..............."}, {6, ""}, {8, "6..............."}, {12, ""},
        {14, "6.........4....."}, {19, ""}, {21, "6.........4....."}, {27, ""}}), BIG_DRUM), -29, 0.6f);
    song.finish(arguments[2], IN_MENUS, {.seconds = 3.8f, .delay = 0.04f, .low = 220, .high = 5000});
}
