// The last floor of the campaign: three, three and two in B minor. Low brass stamps, and the heroes' tune hangs upside down:
// what leapt a fifth falls one.
#include "players.h"

int main(int, char** arguments) {
    Song song(150, 64, 2, {
        {1, "Bm Bm G A Bm Bm Em F#7"}, {9, "Bm G Em F#7 Bm G A F#7"}, {17, "Bm A G F#m Em D A A"}, {25, "Bm G Em F#7 Em G F#7 Bm"},
        {33, "G G D D Em Em Bm A"}, {41, "Em Em G G A A F#7sus4 F#7"}, {49, "Bm G Em F#7 Em G F#7 Bm"}, {57, "Bm Bm G A Bm Bm Em A"},
    });
    song.dynamics = {{1, -1}, {8, -0.5f}, {9, 0}, {17, -1}, {25, 0}, {32.5f, 0}, {33, -4}, {40, -3.5f}, {41, -2.5f}, {48, 0}, {49, 0.5f},
        {56.5f, 0.5f}, {57, -0.5f}};

    const Notes kick = song.beats({{1, "9.....9.....7..."}, {9, "9.....9.....7..."}, {16, "9.....9.9.9.9.9."}, {17, "9..9..9.9..9..7."},
        {24, "9...9...9.9.9.9."},
        {25, "9.....9.....7..."}, {32, "9......."}, {33, ""}, {41, "7.....7.....7..."}, {48, "8.8.8.8.8.8.8.8."}, {49, "9.....9.....7..7"},
            {56, "9......."},
        {57, "9.....9.....7..."}});
    song.mix(song.play("kick", kick, KICK), -22);
    song.mix(song.play("drum", song.beats({{1, "9.....9.....9..."}, {9, ""}, {25, "9.....9.....9..."}, {33, "8..............."},
        {41, "8.....8.....8..."}, {49, "9.....9.....9..."}}), BIG_DRUM), -25.5f, 0.25f);
    song.mix(song.play("snare", song.beats({{1, ""}, {8, "5.5.5.5.66667788"}, {9, "....9..2....9..2"}, {16, "....9... 5566 7788"},
        {17, "....9..2....9..."},
        {24, "5.5.6.6.7.7.8899"}, {25, "....9..2....9..2"}, {32, "....9..."}, {33, ""}, {41, "..3..3..3..3..33"}, {48, "4455556666778899"},
        {49, "....9..2.2..9..3"}, {57, "....7.......7..."}, {64, "....7...5566 7788"}}), SNARE), -24, 0.15f);
    song.mix(song.play("hat", song.beats({{1, "5..4..4.5..4..4."}, {9, "5334334353343343"}, {33, ""}, {41, "4..3..3."}, {49, "5334334353343343"},
        {57, "5..4..4."}}), HAT),
        -37, 0.05f, 0.15f);
    song.mix(song.play("crash", {{8 * 4, 4, 0, 0.8f}, {24 * 4, 4, 0, 0.9f}, {48 * 4, 4, 0, 1}, {56 * 4, 4, 0, 0.7f}}, CRASH), -33, 0.3f);
    song.mix(song.play("riser", {{46 * 4, 8, 0, 0.9f}}, RISER), -36, 0.4f);

    Tape bass = song.play("bass", song.figure({{1, "1--1--1-1--1--5-"}, {9, "1.11.11.1.11.15."}, {17, "1-.1-.8-1-.1-.>-"}, {25, "1.11.11.1.11.15."},
        {32, "1--1--1-1-------"},
        {33, "1---------------"}, {41, "1..1..1.1..1..1."}, {49, "1.11.11.1.11.15."}, {57, "1--1--1-1--1--5-"}}, 28), NIGHT_BASS,
        {{1, -0.4f}, {9, 0}, {33, -0.9f}, {41, -0.6f}, {48.5f, 0.4f}, {49, 0.1f}});
    song.duck(bass, kick, 0.4f, 0.14);
    song.mix(bass, -21);

    song.mix(song.play("stamp", song.chords({{1, "9-.8-.8-9-.8-.7-"}, {9, "8-.7-.7-........"}, {17, "8-.7-.7-8-.7-.6-"}, {25, "8-.7-.7-........"},
        {33, ""},
        {41, "7..6..6.7..6..6."}, {49, "9-.8-.8-9-.8-.7-"}, {57, "9-.8-.8-9-.8-.7-"}}, 47, 64, 3), BRASS, {{1, -0.3f}, {41, -1}, {48.5f, 0.3f},
            {49, 0}}), -24, 0.2f, -0.15f);

    const std::string fall = "f#5:3 b4:5 c#5:2 d5:2 e5:2 d5:2 | g5:3 b4:5 d5:2 b4:4 -:2 | e5:3 g4:5 a4:2 b4:2 e5:4 | c#5:10 a#4:4 -:2 | ";
    const std::string end = "g5:3 b4:5 c#5:2 d5:2 e5:4 | d5:3 g4:5 b4:2 d5:4 -:2 | c#5:3 f#5:5 e5:2 c#5:2 a#4:4 | b4:12 -:4 |";
    const Notes theme = song.tune({
        {9, fall + "f#5:3 b4:5 c#5:2 d5:2 f#5:4 | g5:6 d5:2 b4:6 -:2 | e5:3 c#5:5 a4:4 e5:4 | c#5:6 a#4:6 -:4 |"}, {25, fall + end},
            {49, fall + end}});
    Tape lead = song.play("lead", theme, DRIVEN_LEAD, -0.4f);
    filter(lead, Pass::low, 5500);
    song.mix(lead, -20.5f, 0.3f, 0.1f);
    song.mix(song.play("horns", moved(theme, -12, 24 * 4), CELLO, 1.2f), -24.5f, 0.35f, -0.25f);

    song.mix(song.play("strings", song.figure({{1, ""}, {17, "8ac8ac8a 8ac8aca8"}, {25, ""}, {41, "8.8.a.a.8.8.a.a."}, {48, "8ac8acfc afcafcff"},
        {49, "8ac8ac8a"}, {56, "8ac8ac8a8......."}, {57, ""}}, 47), STRINGS, {{17, 0}, {41, -1}, {48.5f, 0.5f}, {49, 0}}), -25, 0.3f, 0.2f);
    song.mix(song.play("call", song.tune({{17,
        "b4:6 d5:2 f#5:6 -:2 | e5:6 c#5:2 a4:6 -:2 | d5:6 b4:2 g4:6 -:2 | c#5:6 a4:2 f#4:6 -:2 | g4:4 b4:4 e5:6 -:2 | f#5:6 d5:2 a4:6 -:2 | c#5:6 e5:6 -:4 |"}}),
        HORIZON_LEAD), -21, 0.35f);

    Tape choir = song.play("choir", song.chords({{1, ""}, {25, "=---------------"}, {49, "=---------------"}, {57, ""}}, 57, 76, 3), CHOIR);
    sing(choir);
    song.mix(choir, -27.5f, 0.5f);
    Tape solo = song.play("solo", song.tune({{33, "d5:8 b4:8 | g4:16 | a4:8 f#4:8 | d5:12 -:4 | e5:8 b4:8 | g4:16 | f#4:8 b4:8 | c#5:12 -:4 |"}}),
        CHOIR, 0.5f);
    sing(solo);
    song.mix(solo, -20.5f, 0.5f);
    song.mix(song.play("harp", song.figure({{33, "1..5..8.a..8..5."}, {41, ""}}, 45), HARP), -25, 0.5f, 0.2f);
    lay_carpet(song, {{9, "=---------------"}, {57, ""}}, {{9, 2500}, {33, 5000}, {41, 1500}, {49, 5000}}, -29);

    Tape glass = song.play("glass", song.tune({{24, NAME}, {40, NAME}, {64, NAME}}), GLASS);
    echo(glass, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(glass, -23.5f, 0.5f, 0.15f);

    song.finish(arguments[2], -16, {.seconds = 2, .delay = 0.025f, .low = 260, .high = 5000});
}
