// "Rainy", in the game: a dusty beat in A dorian behind a wet window. The keys mumble the tune half to themselves; drops
// fall into its pauses.
#include "players.h"

int main(int, char** arguments) {
    Song song(82, 40, 1, {
        {1, "Am7 D9 Am7 D9 C6 Bm7 Em7 Em7"},             // rain, then tune from bar 5
        {9, "Am7 D9 Am7 D9 C6 Bm7 Em7 Am7"},             // tune
        {17, "C6 C6 G6 G6 Am7 D9 Bm7 E7"},               // umbrella
        {25, "Am7 D9 Am7 D9 C6 D9 Em7 Em7"},             // the beat goes out for a moment
        {33, "Am7 D9 Am7 D9 C6 Bm7 Em7 Am7"},            // tune, with a reed
    });
    song.swing = 0.28;
    song.loose = 0.01;
    song.dynamics = {{1, 0.5f}, {8.5f, 0}, {9, 0}, {24, 0}, {25, -0.5f}, {31, 0}, {33, 0.5f}, {40.5f, 0}};

    const Notes kick = song.beats({{1, ""}, {5, "8......5..7....."}, {8, "8..............."}, {9, "8......5..7..4.. 8.....4...7....."},
        {16, "8......5........"}, {17, "8......5..7..4.."}, {24, "8......."},
        {25, ""}, {29, "7..............."}, {33, "8......5..7..4.. 8.....4...7....."}});
    song.mix(song.play("kick", kick, SOFT_KICK), -22.5f);
    song.mix(song.play("snare", song.beats({{1, ""}, {5, "....6.......6..2"}, {8, "....6......."}, {9, "....7..2.2..7..."},
        {16, "....7.....3.5.5."}, {17, "....7..2.2..7..2"}, {24, "....7......."}, {25, ""}, {29, "............5..."},
        {32, "............5.55"}, {33, "....7..2.2..7..."}}), BRUSH), -23.5f, 0.15f);
    song.mix(song.play("rim", song.beats({{9, "....5.......5..."}, {25, ""}, {33, "....5.......5..."}}), RIM), -31, 0.2f, -0.1f);
    song.mix(song.play("hat", song.beats({{1, ""}, {5, "4.2.4.2."}, {9, "5.3.5.324.3.5.3."}, {25, "..2...3."},
        {33, "5.3.5.324.3.5.33"}}), HAT), -34.5f, 0.05f, 0.2f);
    song.mix(song.play("shaker", song.beats({{1, "2312322121231232 1232123221321223"}}), SHAKER), -34, 0.2f, -0.3f);
    song.mix(song.play("rain", {{0, 64, 0, 0.8f}, {60, 104, 0, 0.8f}}, RAIN), -39, 0.2f);

    song.mix(song.play("bass", song.figure({{1, ""}, {5, "1-----..1-5-..>-"}, {8, "1-------........"}, {9, "1-----..1-5-..>- 1----.5-..8-5->-"},
        {16, "1-------......>-"}, {17, "1-----..1-5-..>-"}, {24, "1-------........"},
        {25, "1---------------"}, {33, "1-----..1-5-..>- 1----.5-..8-5->-"}, {40, "1-------......>-"}}, 33), UPRIGHT), -20, 0.03f);

    const std::string first = "-:2 e5:3 d5:1 c5:2 a4:6 -:2 | -:4 a4:2 c5:2 e5:4 d5:4 | -:2 e5:3 g5:1 e5:2 c5:6 -:2 | -:4 d5:2 c5:2 a4:8 | ";
    Tape keys = song.play("keys", song.tune({
        {5, "-:4 e5:2 d5:2 c5:4 g4:4 | -:4 d5:2 b4:2 a4:4 f#4:4 | g4:8 -:8 |"},
        {9, first + "-:2 g4:3 a4:1 c5:2 e5:6 -:2 | -:2 f#5:3 d5:1 b4:2 a4:6 -:2 | -:4 g4:2 b4:2 d5:4 b4:4 | a4:10 -:6 |"},
        {33, first + "-:2 g4:3 a4:1 c5:2 e5:6 -:2 | -:2 f#5:3 d5:1 b4:2 d5:6 -:2 | -:2 g5:2 e5:2 d5:2 b4:4 g4:4 | a4:10 -:6 |"}}), LANTERN_KEYS,
            0.5f);
    chorus(keys, 5, 0.7f, 0.5f);
    song.mix(keys, -20.5f, 0.3f);

    Tape comping = song.play("comping", song.chords({{1, "5-------........"}, {9, "5-----4---....3-"}, {17, "5---4-----4---.."},
        {25, "5---------------"}, {33, "5-----4---....3-"}}, 52, 69, 3), FELT_PIANO, -0.5f);
    filter(comping, Pass::bell, 450, 0, -7);
    filter(comping, Pass::low, {{1, 1200}, {9, 3500}, {25, 1500}, {33, 4000}});
    song.mix(comping, -26, 0.3f, -0.2f);

    Tape reed = song.play("reed", song.tune({
        {17, "-:2 c5:2 e5:4 g5:4 e5:4 | c5:6 a4:2 g4:8 | -:2 b4:2 d5:4 g5:4 d5:4 | b4:6 a4:2 g4:8 | -:2 c5:2 e5:4 g5:4 e5:4 | f#5:6 e5:2 d5:8 | "
            "-:2 d5:2 b4:4 a4:4 f#4:4 | g#4:8 b4:6 -:2 |"},
        {33, "c4:8 e4:8 | f#4:12 -:4 | g4:8 e4:8 | f#4:12 -:4 | e4:8 g4:8 | f#4:12 -:4 | e4:8 g4:8 | e4:10 -:6 |"}}), REED_PIPE, {{17, -0.4f},
            {33, -1.2f}});
    song.mix(reed, -21.5f, 0.4f, 0.1f);

    Tape drops = song.play("drops", song.tune({{1, "-:6 b5:2 -:8 | -:10 a5:2 -:4 | -:4 e5:2 -:10 | -:8 d5:2 -:6 |"},
        {8, "-:8 b5:2 a5:2 e5:2 d5:2 |"}, {16, NAME},
        {25, "b5:2 -:8 a5:2 -:4 | -:4 e5:2 -:6 d5:2 -:2 | -:2 b5:2 -:6 a5:2 -:4 | -:6 e5:2 -:4 d5:2 -:2 | b5:2 -:4 g5:2 -:8 | "
            "-:2 a5:2 -:4 e5:2 -:6 | " + NAME + " -:6 b4:2 d5:2 e5:2 -:4 |"}}), GLASS);
    echo(drops, song.seconds(0.75), 0.45f, 0.4f);
    song.mix(drops, -23.5f, 0.5f, 0.2f);

    Tape pad = song.play("pad", song.chords({{1, "=---------------"}}, 57, 76, 3), WARM_PAD);
    filter(pad, Pass::high, 260);
    filter(pad, Pass::low, 4500);
    song.mix(pad, -29, 0.5f);

    song.finish(arguments[2], -16, {.seconds = 2, .delay = 0.025f, .low = 250, .high = 4500});
}
