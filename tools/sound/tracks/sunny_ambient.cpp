// "Sunny", in the menus and in the game: a beach in A major. The nylon string plays the tune with its feet in the water, the
// off-beats sit in the sand, and a whistle comes along the promenade.
#include "players.h"

int main(int, char** arguments) {
    Song song(92, 40, 3, {{1, "A D A E"}, {5, "A D A E"}, {9, "A F#m7 D E A F#m7 D,E A"}, {17, "D A D A Bm7 F#m7 D E"},
        {25, "A F#m7 D E A F#m7 D,E A"}, {33, "D A D A Bm7 F#m7 E E"}});
    song.swing = 0.12;
    song.loose = 0.009;
    song.dynamics = {{1, -1}, {9, 0}, {17, 0}, {25, 0.5f}, {33, -1}, {40.5f, -1}};

    const std::string sand = "-:2 c#5:2 e5:4 c#5:2 b4:2 a4:4 | -:2 a4:2 c#5:4 a4:2 e4:4 -:2 | -:2 f#4:2 a4:4 d5:2 f#5:4 -:2 | "
        "e5:4 b4:4 g#4:6 -:2 | ";
    Tape nylon = song.play("nylon", song.tune({
        {9, sand + "-:2 c#5:2 e5:4 a5:2 e5:2 c#5:4 | -:2 a4:2 c#5:4 e5:2 c#5:4 -:2 | d5:2 f#5:2 a4:4 b4:2 g#4:2 e4:4 | a4:10 -:6 |"},
        {25, sand + "-:2 c#5:2 e5:4 a5:2 e5:2 c#5:4 | e5:4 c#5:2 a4:4 -:6 | f#5:2 d5:2 a4:4 e5:2 b4:2 g#4:4 | a4:10 -:6 |"}}), NYLON, 0.9f);
    echo(nylon, song.seconds(0.75), 0.2f, 0.12f);
    song.mix(nylon, -18.5f, 0.25f, 0.05f);

    song.mix(song.play("whistle", song.tune({
        {17, "-:4 f#5:4 d5:4 a4:4 | c#5:6 e5:2 a4:8 | -:4 f#5:4 d5:4 f#5:4 | e5:10 -:6 | -:4 d5:4 b4:4 d5:4 | c#5:6 e5:2 a4:8 | "
            "f#4:4 a4:4 d5:4 f#5:4 | e5:12 -:4 |"}}), BREATH, 0.2f), -21, 0.35f, -0.1f);

    Tape off = song.play("offbeat", song.chords({{1, "..5...5...5...5."}, {33, "..5...........5."}}, 57, 74, 3), NYLON, 0.4f);
    song.mix(off, -24.5f, 0.2f, -0.3f);
    Tape keys = song.play("keys", song.chords({{9, "......4.......4."}, {17, "4-------4-------"}, {25, "......4.......4."},
        {33, "4-------4-------"}}, 57, 76, 3), LANTERN_KEYS);
    chorus(keys, 4, 0.7f, 0.5f);
    song.mix(keys, -27, 0.3f, 0.3f);

    Tape shells = song.play("shells", song.tune({{1, "-:8 e5:2 c#5:2 a4:4 | -:8 f#5:2 d5:2 a4:4 | -:8 e5:2 c#5:2 a4:4 | -:8 g#5:2 e5:2 b4:4 |"},
        {8, NAME}, {24, NAME},
        {33, "f#5:4 a5:4 d5:8 | e5:4 c#5:4 a4:8 | f#5:4 a5:4 d5:8 | e5:12 -:4 | f#5:4 d5:4 b4:8 | c#5:4 e5:4 a5:8 | g#5:4 e5:4 b4:8 | " +
            NAME}}), MARIMBA);
    echo(shells, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(shells, -21.5f, 0.4f, 0.2f);

    Notes waves;                                   // one every four bars, as they come in
    for (int bar = 0; bar < 40; bar += 4) waves.push_back({bar * 4. + (bar % 3), 5, 0, 0.8f});
    song.mix(song.play("waves", waves, RAIN), -37, 0.3f);

    lay_carpet(song, {{1, "=---------------"}}, {{1, 2500}, {17, 5000}, {33, 3500}}, -29.5f);
    song.mix(song.play("bass", song.figure({{1, "1-----1-5---...."}, {17, "1-----5-8---5->-"}, {25, "1-----1-5---..>-"},
        {33, "1---------------"}}, 33), UPRIGHT), -21);
    song.mix(song.play("kick", song.beats({{5, "6.......6......."}, {33, ""}}), SOFT_KICK), -27);
    song.mix(song.play("hands", song.beats({{9, "....5..3....5.3."}, {33, ""}}), HAND_DRUM), -30, 0.2f, 0.25f);
    song.mix(song.play("shaker", song.beats({{1, "3.2.4.2."}, {9, "32234223"}, {33, "3.2.4.2."}}), SHAKER), -34, 0.15f, -0.25f);
    song.finish(arguments[2], -16, {.seconds = 1.5f, .delay = 0.02f, .low = 280, .high = 5500});
}
