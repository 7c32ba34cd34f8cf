// "Aurelin", in the game: a golden hall in D major. A fanfare of eight bars whose halves fit over each other, so that it can
// be sung as a canon: first alone, then by two choirs of brass across the hall.
#include "players.h"

int main(int, char** arguments) {
    Song song(104, 48, 2, {
        {1, "D A/C# Bm G"},                              // the doors open; fanfare
        {17, "Em A F#m Bm G A Bm A"},                    // procession
        {25, "D A/C# Bm G"},                             // canon
        {33, "Bm F#m G D G D/F# A9sus4 A"},                 // candles: half the speed
        {41, "D A/C# Bm G D A/C# Em7,A D"},              // everyone
    });
    song.dynamics = {{1, -3}, {8, -1}, {9, -0.5f}, {17, -1.5f}, {25, 0}, {32.5f, 0}, {33, -4}, {40, -2}, {41, 0.5f}, {48.5f, 0}};

    const Notes kick = song.beats({{1, "8..............."}, {9, "9.......8.....5."}, {17, "9...6...8...6..."}, {24, "9...9..."},
        {25, "9.......8.5..5.."}, {32, "9......."},
        {33, ""}, {37, "6..............."}, {41, "9.....6.8.5..5.."}, {48, "9......."}});
    song.mix(song.play("drum", kick, BIG_DRUM), -23, 0.2f);
    song.mix(song.play("snare", song.beats({{1, ""}, {8, "....4.44........ "}, {9, "....7...3.3.7..."}, {16, "....7...5.5.7.78"},
        {17, "..3.7.33..3.7.33"}, {24, "5.5.7.5.7.7.8899"},
        {25, "....7.3.3.3.7..3"}, {32, "....7..."}, {33, ""}, {40, "....3.3.4.4.5678"}, {41, "..3.8.33..3.8.33"},
            {48, "....8..."}}), SNARE), -26, 0.35f);
    song.mix(song.play("hat", song.beats({{9, "4.2.4.2.4.2.4.22"}, {33, ""}, {41, "4.2.4.224.2.4.22"}}), SHAKER), -38, 0.1f, 0.2f);
    song.mix(song.play("crash", {{8 * 4, 4, 0, 0.7f}, {24 * 4, 4, 0, 0.8f}, {40 * 4, 4, 0, 1}}, CRASH), -34, 0.4f);

    Tape bass = song.play("bass", song.figure({{1, "1---------------"}, {9, "1---1-.15---1-.."}, {17, "1---5---1---5->-"},
        {25, "1---1-.15---1->-"}, {33, "1---------------"},
        {41, "1---1-.15---8->-"}, {48, "1-----1-1-------"}}, 33), DEEP_BASS, 0.5f);
    song.duck(bass, kick, 0.3f, 0.15);
    song.mix(bass, -21.5f);

    const std::string call = "d4:3 d4:1 a4:6 b4:2 a4:4 | a4:4 e4:4 c#5:4 e5:4 | d5:3 c#5:1 b4:8 a4:2 -:2 | b4:4 d5:4 g4:6 -:2 | ",
        reply = "f#5:8 d5:8 | e5:10 c#5:4 -:2 | d5:4 f#5:8 d5:4 | d5:8 b4:6 -:2 | ",
        end = "f#5:6 e5:2 d5:4 a4:4 | e5:10 c#5:4 -:2 | b4:4 g5:4 e5:4 c#5:4 | d5:12 -:4 |";
    const Notes fanfare = song.tune({{9, call + reply}, {25, call + reply}, {41, call + end}});
    Tape brass = song.play("brass", fanfare, BRASS, 0.4f);
    echo(brass, song.seconds(1), 0.2f, 0.12f);
    song.mix(brass, -21, 0.4f, -0.15f);
    Tape across = song.play("across", song.tune({
        {5, "-:16 | -:8 a4:2 e4:2 a4:4 | -:16 | b4:2 g4:2 b4:2 d5:4 -:6 |"},
        {25, "f#4:8 d4:8 | e4:10 -:6 | f#4:8 d4:8 | g4:8 d4:6 -:2 | " + call}, {41, "f#4:8 d4:8 | e4:10 -:6 | f#4:8 d4:8 | g4:8 d4:6 -:2 | "
            "d4:3 d4:1 a4:6 b4:2 a4:4 | a4:4 e4:4 a4:4 -:4 | g4:8 a4:8 | f#4:12 -:4 |"}}), BRASS, -0.5f);
    song.mix(across, -24, 0.6f, 0.3f);

    Tape strings = song.play("strings", song.figure({{1, ""}, {5, "8.8.8.8.c.c.a.a."}, {9, "8.8.8.8.a.a.a.a."}, {17, "8.c.a.c.8.c.a.c."},
        {25, "8.8.c.8.a.8.c.a."}, {33, ""},
        {41, "8.ac8.aca.8.c.a."}}, 45), STRINGS, {{5, -1.2f}, {9, -0.5f}, {17, 0}, {33, 0}, {48, 0.3f}});
    song.mix(strings, -28, 0.3f, 0.1f);

    Tape song_line = song.play("procession", song.tune({
        {17, "b4:6 a4:2 g4:4 b4:4 | c#5:6 b4:2 a4:8 | a4:4 c#5:4 f#5:6 -:2 | f#5:4 e5:2 d5:8 -:2 | d5:6 e5:2 d5:4 b4:4 | c#5:6 d5:2 e5:8 | "
            "d5:4 f#5:8 d5:4 | e5:12 -:4 |"}}), CELLO, 0.8f);
    song.mix(song_line, -21.5f, 0.4f);

    Tape choir = song.play("choir", song.chords({{1, "=---------------"}, {9, ""}, {17, "=---------------"}}, 57, 76, 4), CHOIR);
    sing(choir);
    song.mix(choir, -27.5f, 0.6f);

    Tape harp = song.play("harp", song.tune({
        {33, "f#5:4 d5:4 b4:8 | c#5:4 a4:4 f#4:8 | b4:4 d5:4 g5:8 | f#5:12 -:4 | d5:4 b4:4 g4:8 | a4:4 d5:4 f#5:8 | " + SLOW_NAME +
            " e5:4 c#5:4 a4:8 |"},
        {16, NAME}, {1, "-:8 a4:4 d5:4 | e5:12 -:4 | -:8 b4:4 d5:4 | b4:12 -:4 |"}}), HARP, 0.3f);
    echo(harp, song.seconds(1.5), 0.3f, 0.25f);
    song.mix(harp, -22, 0.5f, 0.1f);

    song.finish(arguments[2], -16, {.seconds = 2.8f, .delay = 0.035f, .low = 250, .high = 5500});
}
