// "Heroes", in the game: a march as marches are built. Two strains in D major, the second darker; a trio in G that is first
// sung and, after a quarrel between high and low, played by everyone.
#include "players.h"

int main(int, char** arguments) {
    Song song(138, 64, 2, {
        {1, "D A D A"},                                      // call
        {5, "D A Bm G D/F# G Em A D A Bm G D/F# G A D"},     // first strain, twice
        {21, "Bm F#m7 G D Em Bm F#7 Bm"},                    // second strain
        {29, "G G Em7 Em7 C D G D G G Em7 Em7 C D G G"},     // trio
        {45, "Em B7 Em D"},                                  // quarrel
        {49, "G G Em7 Em7 C D G D G G Em7 Em7 C D G G,A"},   // trio, everyone
    });
    song.dynamics = {{1, 0}, {5, -0.5f}, {13, 0}, {21, 0}, {28.5f, 0}, {29, -2.5f}, {44, -2}, {45, -0.5f}, {49, 0.5f}, {64.5f, 0.5f}};

    const Notes kick = song.beats({{1, "9.......9......."}, {5, "9.......9......."}, {20, "9.......9.9.9.9."}, {21, "9.....5.9....5.."},
        {28, "9......."}, {29, "5..............."}, {45, "9.......9...9..."}, {49, "9.....5.9....5.."}, {64, "9.......9......."}});
    song.mix(song.play("drum", kick, BIG_DRUM), -22, 0.2f);
    song.mix(song.play("snare", song.beats({{1, "....7.......7.77"}, {4, "....7...5.6.7788"}, {5, "..3.7..3..3.7.33"}, {12, "..3.7...5.5.7.7."},
        {13, "..3.7.33..3.7.33"}, {20, "..3.7...5.5.7788"}, {21, "..338.33..338.33"}, {28, "....8..."}, {29, "........2.2.3..."},
        {37, "..2.3.22..2.3.22"}, {44, "2.2.3.3.4.4.5566"},
        {45, "8...8.558...8.55"}, {48, "5.5.6.6.77778899"}, {49, "..3.8.33..3.8.33"}, {56, "..3.8...5.6.7788"},
            {57, "..3.8.33..3.8.33"}}), SNARE), -25, 0.25f);
    song.mix(song.play("hat", song.beats({{5, "4.3.5.3."}, {29, ""}, {37, "..2...2."}, {45, ""}, {49, "43335333"}}), HAT), -36, 0.05f, 0.2f);
    song.mix(song.play("crash", {{0, 4, 0, 0.7f}, {20 * 4, 4, 0, 0.8f}, {48 * 4, 4, 0, 1}, {56 * 4, 4, 0, 0.8f}}, CRASH), -32.5f, 0.3f);

    Tape bass = song.play("bass", song.figure({{1, "1---....1---...."}, {5, "1---5---1---5->-"}, {20, "1---5---1---...."},
        {21, "1-.15-.11-.15->-"}, {28, "1---5---1-------"}, {29, "1-------5-------"}, {45, "1-1-3-3-5-5-1-1-"}, {49, "1-.15-.11-.15->-"},
        {64, "1---5---1---5---"}}, 33), DEEP_BASS, 0.8f);
    song.duck(bass, kick, 0.3f, 0.15);
    song.mix(bass, -21);

    const std::string flag = "d4:3 d4:1 a4:6 f#4:2 a4:2 -:2 | c#5:3 b4:1 a4:4 e4:6 -:2 | d5:3 c#5:1 b4:4 f#4:4 b4:2 -:2 | d5:6 b4:2 g4:6 -:2 | ";
    const std::string sung = "d5:8 b4:4 g4:4 | d5:12 -:4 | e5:8 b4:4 g4:4 | b4:12 -:4 | c5:4 d5:4 e5:8 | f#5:4 e5:4 d5:8 | b4:6 a4:2 g4:4 b4:4 | "
        "a4:12 -:4 | ",
        higher = "d5:8 b4:4 g4:4 | g5:12 -:4 | g5:8 e5:4 b4:4 | e5:12 -:4 | c5:4 d5:4 e5:8 | d5:4 f#5:4 a4:8 | b4:4 d5:4 b4:8 | g4:12 -:4 | ";
    song.mix(song.play("brass", song.tune({
        {1, "a4:3 a4:1 d5:4 a4:3 a4:1 f#5:4 | e5:12 -:4 | a4:3 a4:1 d5:4 f#5:3 d5:1 a4:4 | e5:12 -:4 |"},
        {5, flag + "f#5:3 e5:1 d5:4 a4:4 d5:2 -:2 | g5:6 d5:2 b4:6 -:2 | e5:3 d5:1 b4:4 g4:4 b4:4 | c#5:6 e5:6 -:4 | " + flag +
            "f#5:3 e5:1 d5:4 a4:4 d5:2 -:2 | g5:6 d5:2 b4:6 -:2 | e5:3 c#5:1 a4:4 c#5:4 e5:4 | d5:10 -:6 |"},
        {49, sung + higher}}), BRASS, {{1, 0.4f}, {49, 0.8f}}), -20, 0.3f, -0.1f);

    song.mix(song.play("low", song.tune({
        {21, "f#4:3 f#4:1 b4:4 d5:4 b4:4 | c#5:3 a4:1 f#4:4 a4:6 -:2 | g4:3 g4:1 b4:4 d5:4 b4:4 | a4:3 f#4:1 d4:4 f#4:6 -:2 | "
            "g4:3 g4:1 b4:4 e5:4 b4:4 | d5:3 b4:1 f#4:4 b4:6 -:2 | a#4:4 c#5:4 e5:4 c#5:4 | b4:10 -:6 |"},
        {45, "e4:2 -:2 e4:2 -:2 g4:2 -:6 | f#4:2 -:2 f#4:2 -:2 b4:2 -:6 | e4:2 -:2 e4:2 -:2 g4:2 -:6 | f#4:4 a4:4 d5:4 -:4 |"}}),
            analog({.wave = &SAW, .voices = 3, .detune = 12, .width = 0.6f, .sub = 0.3f, .level = {0.015f, 0.5f, 0.7f, 0.12f},
            .cutoff = 900, .follow = 0.4f, .sweep = 1.6f, .contour = {0.03f, 0.3f, 0.3f, 0.1f}, .drive = 0.5f})), -20.5f, 0.3f, 0.1f);
    song.mix(song.play("high", song.tune({{45, "-:10 e5:2 g5:2 b5:2 | -:10 d#5:2 f#5:2 b5:2 | -:10 e5:2 g5:2 b5:2 | -:8 b5:2 a5:2 e5:2 d5:2 |"},
        {20, "-:8 b5:2 a5:2 e5:2 d5:2 |"}}), STRINGS, 0.6f), -22.5f, 0.35f, -0.2f);

    song.mix(song.play("cello", song.tune({{29, sung + higher}}), CELLO, 1.1f), -20, 0.45f);
    song.mix(song.play("counter", song.tune({{13, "f#4:8 d4:8 | e4:12 -:4 | f#4:8 d4:8 | g4:8 d4:6 -:2 | a4:8 f#4:8 | b4:8 g4:6 -:2 | a4:8 e4:8 | "
        "f#4:10 -:6 |"},
        {57, "g4:8 d4:8 | b4:12 -:4 | b4:8 g4:8 | g4:12 -:4 | g4:8 c5:8 | a4:8 f#4:8 | g4:8 d4:8 | d4:8 -:8 |"}}), CELLO, 0.8f), -24, 0.4f, 0.3f);

    Tape piccolo = song.play("strings", song.figure({{1, ""}, {5, "8.c.a.c.8.c.a.c."}, {13, "8acacfca 8acacfca"}, {20, "8acacfcaf......."},
        {21, "8.8.8.8.c.c.c.c."}, {28, "8......."}, {29, ""}, {37, "..8...a...c...a."}, {45, "8888aaaa"}, {48, "8acfcfac........"},
        {49, "8acacfca"}, {64, "8acacfcaf......."}}, 50), STRINGS, {{5, -0.4f}, {13, 0}, {21, -0.4f}, {37, -0.8f}, {49, 0.2f}});
    song.mix(piccolo, -26, 0.3f, 0.2f);
    song.mix(song.play("harp", song.figure({{29, "1.5.8.c.a.8.c.8."}, {45, ""}}, 45), HARP), -25.5f, 0.4f, 0.25f);
    song.mix(song.play("bells", song.tune({{44, NAME}, {36, "-:8 a5:4 f#5:4 |"}}), GLASS), -24, 0.5f, 0.2f);
    lay_carpet(song, {{29, "=---------------"}}, {{29, 2500}, {44, 5000}, {49, 7000}}, -28, STRINGS);

    song.finish(arguments[2], -16, {.seconds = 2.3f, .delay = 0.03f, .low = 260, .high = 5500});
}
