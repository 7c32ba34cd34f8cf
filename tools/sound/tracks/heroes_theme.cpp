// "Heroes", in the game: a march in fifths in D major. Strings run ahead, brass carries the flag, and before the last charge
// a cello remembers why.
#include "players.h"

int main(int, char** arguments) {
    Song song(138, 56, 2, {
        {1, "D D G A"}, {9, "D A Bm G D/F# G Em A"}, {17, "Bm F#m7 G D Em D/F# G A"}, {25, "D A Bm G D/F# G A D"},
        {33, "Bm Bm G G D D A A"}, {41, "Em Em Bm Bm G G A A"}, {49, "D A Bm G D/F# G A D"},
    });
    song.dynamics = {{1, -0.5f}, {9, 0}, {17, -1}, {25, 0}, {32.5f, 0}, {33, -2}, {40, -1.5f}, {41, -1.5f}, {48, 0}, {49, 0.5f}, {56.5f, 0.5f}};

    const Notes kick = song.beats({{1, "9.......5......."}, {9, "9.......9......."}, {24, "9...9...9.9.9.9."}, {25, "9.....5.9......."},
        {32, "9......."}, {33, ""}, {41, "6.......6......."}, {48, "8...8...8.8.8888"}, {49, "9.....5.9....5.."}, {56, "9.......9......."}});
    song.mix(song.play("drum", kick, BIG_DRUM), -22, 0.2f);
    song.mix(song.play("snare", song.beats({{1, "5..3533.5..35353"}, {8, "5..35.5.6.7.8888"}, {9, "..3.7..3..3.7.33"}, {16, "..3.7..35.5.7788"},
        {17, "..3.6..3..3.6..3"}, {24, "5.5.6.6.7.7.8899"}, {25, "..3.8.33..3.8.33"}, {32, "....8..."}, {33, ""}, {41, "3..3333.3..33333"},
        {48, "4.4.5.5.66778899"}, {49, "..3.8.33..3.8.33"}, {56, "..3.8...8......."}}), SNARE), -25, 0.25f);
    song.mix(song.play("hat", song.beats({{9, "4.3.5.3."}, {33, ""}, {49, "43335333"}}), HAT), -36, 0.05f, 0.2f);
    song.mix(song.play("crash", {{8 * 4, 4, 0, 0.8f}, {24 * 4, 4, 0, 0.9f}, {48 * 4, 4, 0, 1}}, CRASH), -32.5f, 0.3f);

    Tape bass = song.play("bass", song.figure({{1, "1-------5-------"}, {9, "1---5---1---5->-"}, {17, "1---1---5---8->-"},
        {25, "1-.15-.11-.15->-"}, {32, "1---5---1-------"}, {33, "1---------------"}, {41, "1-------1-------"}, {48, "1---1---1-1-1-1-"},
        {49, "1-.15-.11-.15->-"}, {56, "1---5---1-------"}}, 33), DEEP_BASS, 0.8f);
    song.duck(bass, kick, 0.3f, 0.15);
    song.mix(bass, -21);

    Tape strings = song.play("strings", song.figure({{1, "88c8a8c8 88c8acfc"}, {9, "8.c.a.c.8.c.acfc"}, {17, "88.888.8"},
        {25, "8acacfca 8acacfca"}, {32, "8acacfcaf......."}, {33, ""}, {41, "8.8.8.8.a.a.a.a."}, {48, "8acacfcafcafcfff"}, {49, "8acacfca"},
        {56, "8acacfcaf......."}}, 50), STRINGS, {{1, 0}, {9, -0.4f}, {41, -1}, {48.5f, 0.6f}, {49, 0}});
    song.mix(strings, -25.5f, 0.3f, 0.2f);

    const std::string flag = "d4:3 d4:1 a4:6 f#4:2 a4:2 -:2 | c#5:3 b4:1 a4:4 e4:6 -:2 | d5:3 c#5:1 b4:4 f#4:4 b4:2 -:2 | d5:6 b4:2 g4:6 -:2 | ";
    const Notes march = song.tune({
        {9, flag + "f#5:3 e5:1 d5:4 a4:4 d5:2 -:2 | g5:6 d5:2 b4:6 -:2 | e5:3 d5:1 b4:4 g4:4 b4:4 | c#5:6 e5:6 -:4 |"},
        {25, flag + "f#5:3 e5:1 d5:4 a4:4 d5:2 -:2 | g5:6 d5:2 b4:6 -:2 | e5:3 c#5:1 a4:4 c#5:4 e5:4 | d5:10 -:6 |"},
        {49, flag + "f#5:3 e5:1 d5:4 f#5:4 a4:2 -:2 | g5:6 f#5:2 d5:4 b4:2 -:2 | e5:3 c#5:1 a4:4 e5:4 g5:2 e5:2 | d5:10 -:6 |"}});
    song.mix(song.play("brass", march, BRASS, {{9, 0.4f}, {49, 0.7f}}), -20, 0.3f, -0.1f);
    song.mix(song.play("horns", song.tune({
        {25, "f#4:8 d4:8 | e4:12 -:4 | f#4:8 d4:8 | g4:8 d4:6 -:2 | a4:8 f#4:8 | b4:8 g4:6 -:2 | a4:8 e4:8 | f#4:10 -:6 |"},
        {49, "f#4:8 d4:8 | e4:12 -:4 | f#4:8 d4:8 | g4:8 d4:6 -:2 | a4:8 f#4:8 | b4:8 g4:6 -:2 | a4:8 e4:8 | f#4:10 -:6 |"}}), CELLO, 0.8f),
            -24.5f, 0.4f, 0.3f);

    song.mix(song.play("ride", song.tune({
        {17, "b4:6 d5:2 f#5:6 -:2 | e5:4 c#5:4 a4:6 -:2 | b4:6 d5:2 g5:6 -:2 | f#5:4 d5:4 a4:6 -:2 | g4:4 b4:4 e5:6 -:2 | f#5:4 d5:4 a4:6 -:2 | "
            "b4:4 d5:4 g5:4 d5:4 | e5:8 c#5:6 -:2 |"}}), HORIZON_LEAD, 0.2f), -21, 0.35f);
    song.mix(song.play("cello", song.tune({
        {33, "f#4:8 b4:8 | d5:6 c#5:2 b4:8 | b4:8 g4:8 | d4:12 -:4 | f#4:8 a4:8 | d5:6 e5:2 f#5:8 | e5:8 c#5:8 | a4:12 -:4 |"},
        {41, "g4:8 b4:8 | e5:8 b4:8 | f#4:8 b4:8 | d5:12 -:4 | b4:8 d5:8 | g5:12 -:4 | e5:8 a4:8 | c#5:8 e5:8 |"}}), CELLO, 1.2f), -20.5f, 0.5f,
            -0.1f);

    Tape harp = song.play("harp", song.figure({{33, "1.5.8.c.a.8.c.8."}, {41, ""}}, 45), HARP);
    song.mix(harp, -25, 0.5f, 0.25f);
    song.mix(song.play("bells", song.tune({{8, NAME}, {24, NAME}, {40, NAME}}), GLASS), -23.5f, 0.5f, 0.2f);
    song.mix(song.play("stabs", song.chords({{1, "7.......5...5..."}, {8, "7......."}, {9, ""}, {17, "7..7..7....."}, {24, "7...7...7.7.7.7."},
        {25, ""}, {49, "7..........5..5."}}, 57, 76, 3), BRASS), -27.5f, 0.3f, 0.2f);

    Tape choir = song.play("choir", song.chords({{33, "=---------------"}}, 57, 76, 4), CHOIR);
    sing(choir);
    song.mix(choir, -28, 0.5f);

    song.finish(arguments[2], -16, {.seconds = 2.3f, .delay = 0.03f, .low = 260, .high = 5500});
}
