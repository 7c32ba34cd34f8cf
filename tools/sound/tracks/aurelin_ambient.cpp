// "Aurelin", in the menus: embers in the golden hall. The fanfare has become a chorale; a harp keeps the fire in.
#include "players.h"

int main(int, char** arguments) {
    Song song(66, 28, 2, {{1, "D A/C# Bm7 G6"}, {5, "D A/C# Bm7 G6 D/F# G6 Em7 A9sus4"}, {13, "Bm7 F#m7 G6 D Em7 D/F# G6 A"},
        {21, "D A/C# Bm7 G6 D/F# G6 A9sus4 D"}});
    song.loose = 0.01;
    song.dynamics = {{1, -0.5f}, {5, 0}, {13, -0.5f}, {20, 0}, {21, 0.5f}, {28.5f, -0.5f}};

    const std::string ember = "d4:4 a4:8 b4:2 a4:2 | a4:4 e4:4 c#5:8 | d5:6 c#5:2 b4:8 | b4:4 d5:4 g4:8 | ";
    Tape harp = song.play("harp", song.tune({
        {5, ember + "f#4:4 a4:4 d5:8 | b4:4 d5:4 g5:8 | e5:6 d5:2 b4:8 | a4:12 -:4 |"},
        {21, ember + "f#5:6 e5:2 d5:8 | g5:6 e5:2 d5:8 | " + SLOW_NAME + " d5:12 -:4 |"}}), HARP, 0.5f);
    echo(harp, song.seconds(1), 0.25f, 0.15f);
    song.mix(harp, -19, 0.45f);

    Tape fire = song.play("fire", song.figure({{1, "1.5.8.a.c.a.8.5."}, {5, "..5.8.....a.8..."}, {13, "1.5.8.a.c.a.8.5."},
        {21, "..5.8.....a.8..."}}, 50), HARP, -0.3f);
    song.mix(fire, -25.5f, 0.5f, 0.25f);

    song.mix(song.play("cello", song.tune({
        {13, "f#4:8 b4:8 | c#5:6 b4:2 a4:8 | b4:8 d5:8 | a4:12 -:4 | g4:8 b4:8 | d5:6 a4:2 f#4:8 | b4:8 d5:8 | c#5:8 e5:8 |"},
        {21, "f#4:16 | e4:16 | f#4:16 | g4:8 d4:8 | f#4:16 | g4:16 | e4:16 | f#4:12 -:4 |"}}), CELLO, {{13, 0.6f},
            {21, -0.6f}}), -21, 0.5f, -0.2f);

    Tape choir = song.play("choir", song.chords({{1, "=---------------"}}, 57, 76, 4), CHOIR, -0.3f);
    sing(choir);
    song.mix(choir, -27, 0.7f);

    song.mix(song.play("sparks", song.tune({{4, "-:8 b5:2 a5:2 e5:2 d5:2 |"}, {13, "-:16 | -:8 e5:2 a5:6 | -:16 | -:8 f#5:2 a5:6 |"},
        {20, "-:8 b5:2 a5:2 e5:2 -:2 |"}}), GLASS), -25, 0.7f, 0.2f);
    lay_carpet(song, {{1, "=---------------"}}, {{1, 1500}, {13, 4000}, {21, 2500}}, -28);
    song.mix(song.play("bass", song.figure({{1, "1---------------"}, {5, "1-----------5---"}, {13, "1-------5-----1-"},
        {21, "1-----------5---"}}, 35), ROUND_BASS, -0.3f), -22.5f);
    song.mix(song.play("drum", song.beats({{5, "5..............."}, {13, ""}, {21, "5..............."}}), BIG_DRUM), -31, 0.5f);
    song.finish(arguments[2], -16, {.seconds = 3.8f, .delay = 0.04f, .low = 230, .high = 5000});
}
