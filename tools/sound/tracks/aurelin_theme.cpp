// "Aurelin", in the game: a golden hall in D major. A fanfare of eight bars whose halves fit over each other: first
// alone, then as a canon of two choirs of brass across the hall, then in G and twice as long, as if the hall itself
// sang it.
#include "players.h"

int main(int, char** arguments) {
    Song song(104, 48, 2, {
        {1, "D A Bm G"},                                 // the doors open; fanfare
        {13, "Em7 F#m7 G A"},                            // four candles
        {17, "Em A F#m Bm G A Bm A"},                    // procession
        {25, "D A Bm G"},                                // canon
        {33, "G G D D Em Em C A"},                       // the hall: half the speed, full strength
        {41, "D A Bm G D A Em7,A D"},                    // canon, everyone
    });
    song.dynamics = {{1, 1}, {4.5f, 0}, {5, -0.5f}, {12.8f, -0.5f}, {13, -2}, {16.8f, -1.5f}, {17, -0.5f}, {25, 0}, {33, 0.5f},
        {47.5f, 0.5f}, {48.5f, -1}};

    const Notes kick = song.beats({{1, "7..............."}, {4, "7.......7...8..."}, {5, "9.......8.....5. 9.......8..5..5."},
        {12, "9.......9......."},
        {13, "5..............."}, {17, "9...6...8...6..."}, {24, "9...9...9...9.9."}, {25, "9.......8.5..5.. 9.....6.8....5.."},
            {32, "9...9...9.9.9.9."},
        {33, "9.....6.9...6..."}, {40, "9...9...9.9.9999"}, {41, "9.....6.8.5..5.. 9.....6.8....5.."}, {48, "9.......7......."}});
    song.mix(song.play("drum", kick, BIG_DRUM), -23, 0.2f);
    song.mix(song.play("snare", song.beats({{1, ""}, {4, "....4...4.4.5567"}, {5, "....7...3.3.7... ....7...3.3.7.33"},
        {12, "....7..........."}, {13, ""}, {16, "........2.3.4567"}, {17, "..3.7.33..3.7.33 ..3.7..3..3.7.3."}, {24, "5.5.7.5.7.7.8899"},
        {25, "....7.3.3.3.7..3 ....7.3.3.5.7.55"}, {32, "....7...6.6.7789"}, {33, "..3.8.33..338.33 ..3.8.33..3.8.5."},
        {40, "..3.8.5.7.7.8899"}, {41, "..3.8.33..3.8.33 ..3.8..3..3.8.55"}, {47, "..3.8...6.6.7.7."}, {48, "8..............."}}), SNARE),
            -26, 0.35f);
    song.mix(song.play("hat", song.beats({{5, "4.2.4.2.4.2.4.22"}, {13, "..3...3."}, {17, "4.2.4.2.4.2.4.22"}, {33, "4.224.224.2.4.22"},
        {48, "4.2.4..."}}), SHAKER), -38, 0.1f, 0.2f);
    song.mix(song.play("crash", {{4 * 4, 4, 0, 0.7f}, {24 * 4, 4, 0, 0.8f}, {32 * 4, 4, 0, 1}, {40 * 4, 4, 0, 0.9f}}, CRASH), -34, 0.4f);

    Tape bass = song.play("bass", song.tune({
        {1, "d2:16 | c#2:16 | b1:12 a1:4 | g1:8 b1:4 a1:2 c#2:2 |"},
        {5, "d2:6 d2:2 f#2:4 e2:2 d2:2 | c#2:6 c#2:2 e2:4 c#2:4 | b1:6 b1:2 d2:4 c#2:2 b1:2 | g1:6 g1:2 b1:4 c#2:4 | "
            "d2:4 a2:4 f#2:4 d2:4 | c#2:4 e2:4 a2:4 c#2:4 | b1:4 f#2:4 d2:4 b1:4 | g2:4 d2:4 b1:4 -:4 |"},
        {13, "e2:16 | f#2:16 | g2:16 | a2:12 a2:2 g2:2 |"},
        {17, "e2:4 f#2:2 g2:2 b2:4 g2:4 | a1:4 b1:4 c#2:4 e2:4 | f#2:6 e2:2 c#2:4 a1:4 | b1:4 c#2:2 d2:2 f#2:4 d2:4 | g2:4 f#2:2 e2:2 d2:4 b1:4 | "
             "c#2:4 b1:4 a1:4 c#2:4 | d2:4 c#2:2 b1:2 f#2:4 b1:4 | a1:4 a1:2 b1:2 c#2:4 e2:4 |"},
        {25, "d2:6 d2:2 a2:4 f#2:2 e2:2 | c#2:6 c#2:2 e2:4 a1:4 | b1:6 b1:2 f#2:4 d2:2 c#2:2 | g1:6 g1:2 d2:4 b1:2 c#2:2 | "
             "d2:4 f#2:4 a2:6 d2:2 | c#2:4 e2:4 a2:6 c#2:2 | b1:4 d2:4 f#2:6 b1:2 | g2:4 d2:4 e2:4 f#2:4 |"},
        {33, "g2:6 d2:2 b1:4 a1:4 | g1:6 g1:2 b1:4 d2:4 | f#2:6 f#2:2 e2:4 d2:4 | d2:6 a1:2 d2:4 f#2:4 | e2:6 b1:2 e2:4 f#2:2 g2:2 | "
             "g2:6 g2:2 f#2:2 e2:2 b1:4 | c2:6 c2:2 e2:4 g2:4 | a2:6 e2:2 c#2:4 a1:4 |"},
        {41, "d2:4 a2:2 d2:2 f#2:4 e2:2 d2:2 | c#2:4 a2:2 c#2:2 e2:4 c#2:4 | b1:4 f#2:2 b1:2 d2:4 c#2:2 b1:2 | g1:4 d2:2 g1:2 b1:4 a1:2 c#2:2 | "
             "d2:6 e2:2 f#2:4 d2:4 | c#2:6 d2:2 e2:4 c#2:4 | e2:4 g2:4 a2:4 a1:4 | d2:8 -:8 |"}}), DEEP_BASS, 0.5f);
    song.duck(bass, kick, 0.3f, 0.15);
    song.mix(bass, -21.5f);

    const std::string call = "d4:3 d4:1 a4:6 b4:2 a4:4 | a4:3 g4:1 e4:4 a4:2 b4:2 c#5:4 | d5:3 c#5:1 b4:6 a4:2 b4:2 -:2 | "
        "d5:4 b4:2 a4:2 g4:6 -:2 | ",
        reply = "f#5:6 e5:2 d5:4 f#5:4 | e5:6 d5:2 c#5:6 -:2 | d5:4 e5:2 f#5:6 e5:2 d5:2 | g5:6 f#5:2 d5:6 -:2 | ",
        end = "f#5:6 e5:2 d5:4 f#5:4 | e5:6 d5:2 c#5:6 -:2 | b4:3 d5:1 g5:4 f#5:2 e5:2 c#5:4 | d5:12 -:4 |";
    Tape brass = song.play("brass", song.tune({{5, call + reply}, {25, call + reply},
        {33, "g4:6 g4:2 d5:8 | d5:4 e5:4 d5:8 | d5:6 c5:2 a4:8 | d5:4 e5:4 f#5:8 | g5:6 f#5:2 e5:8 | e5:4 d5:4 e5:6 -:2 | g5:8 e5:4 d5:4 | "
            "c#5:12 -:4 |"},
        {41, call + end}}), BRASS, {{5, 0.4f}, {33, 0.7f}, {48, 0.5f}});
    echo(brass, song.seconds(1), 0.2f, 0.12f);
    song.mix(brass, -21, 0.4f, -0.15f);
    song.mix(song.play("across", song.tune({
        {3, "-:12 d4:3 d4:1 | g4:6 a4:2 b4:4 -:4 |"},
        {25, "-:16 | -:16 | -:16 | -:16 | " + call},
        {33, "-:16 | g4:3 g4:1 b4:6 a4:2 g4:4 | -:16 | d4:3 d4:1 a4:6 b4:2 a4:4 | -:16 | e4:3 e4:1 b4:6 a4:2 g4:4 | -:16 | "
            "a4:3 b4:1 a4:4 g4:2 f#4:2 e4:4 |"},
        {41, reply + "d4:3 d4:1 a4:6 b4:2 a4:4 | a4:3 g4:1 e4:4 a4:6 -:2 | g4:8 a4:4 g4:4 | f#4:12 -:4 |"}}), BRASS, -0.5f), -23.5f, 0.6f, 0.3f);

    Tape strings = song.play("strings", song.figure({{1, ""}, {5, "8.8.8.8.a.a.9.8. c.c.a.a.9.9.8.8."}, {13, ""},
        {17, "8.9.a.c.a.9.8.c. a.8.9.a.c.a.9.8."}, {25, "8.8.c.8.a.8.9.a. c.c.8.c.a.9.8.9."}, {33, "89acdca989ac8.a. cdfdca98acdca9ac"},
        {41, "8.89a.8.c.a98.a. c.cdc.a.8.9ac.a."}, {48, "8.9.a.c.f......."}},
        45), STRINGS, {{5, -0.5f}, {17, -0.2f}, {33, 0.2f}, {48, 0.2f}});
    song.mix(strings, -28, 0.3f, 0.1f);

    song.mix(song.play("procession", song.tune({
        {21, "d5:3 e5:1 d5:4 b4:8 | c#5:3 d5:1 e5:8 -:4 | d5:4 f#5:8 d5:4 | e5:12 -:4 |"}}), CELLO, 0.8f), -21.5f, 0.4f);

    Tape choir = song.play("choir", song.chords({{1, "=---------------"}, {5, ""}, {13, "=---------------"}, {25, ""},
        {33, "=---------------"}}, 57, 76, 4), CHOIR);
    sing(choir);
    song.mix(choir, -27, 0.6f);

    Tape harp = song.play("harp", song.tune({
        {13, "e5:6 d5:2 b4:4 d5:4 | c#5:6 b4:2 a4:8 | b4:2 c#5:2 d5:4 g5:4 f#5:4 | e5:8 b5:2 a5:2 e5:2 d5:2 |"}, {48, NAME}}), HARP, 0.3f);
    echo(harp, song.seconds(1.5), 0.3f, 0.25f);
    song.mix(harp, -22, 0.5f, 0.1f);

    song.finish(arguments[2], IN_ROUNDS, {.seconds = 2.8f, .delay = 0.035f, .low = 250, .high = 5500});
}
