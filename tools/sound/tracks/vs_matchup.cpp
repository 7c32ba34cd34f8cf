// Before a fight: one blow alone, drums gather, then two voices quarrel from left and right, come closer and end on the
// same blow. It plays once, so two empty bars let it fade.
#include "players.h"

int main(int, char** arguments) {
    Song song(140, 24, 1, {{1, "Em Em C D Em Em C D"}, {9, "Em Em C Am C D B7sus4 B7"}, {17, "Em C Am B7sus4 C,D E7sus4 Em Em"}});
    song.dynamics = {{1, -1}, {2, -2.5f}, {8, -0.5f}, {9, -0.5f}, {16, 0}, {17, 0.5f}, {24, 0.5f}};

    const Notes kick = song.beats({{2, "9.....9.....7..."}, {9, "9.....8...8....."}, {16, "9...9...9.9.9.9."}, {17, "9...9...9...9..7"},
        {21, "9.......9......."}, {22, "9..............."}, {23, ""}});
    song.mix(song.play("kick", kick, KICK), -22);
    song.mix(song.play("drum", song.beats({{2, "9.....7.....7..."}, {5, "9..5..7..5..7.55"}, {9, "8.....7........."}, {17, "9.....7.....7..."},
        {21, "9...9...9.9.9.9."}, {22, "9..............."}, {23, ""}}), BIG_DRUM), -22.5f, 0.25f);
    song.mix(song.play("toms", song.beats({{1, ""}, {4, "........5.5.6.77"}, {5, "..4..4.5..4..4.5"}, {8, "5.5.6.6.77778888"}, {9, ""},
        {12, "........5.6.7.88"}, {13, ""}, {20, "........5.6.7.88"}, {21, ""}}), TOM), -24, 0.25f, -0.2f);
    song.mix(song.play("snare", song.beats({{1, ""}, {7, "3.3.3.3.4.4.4.4."}, {8, "4444555566667788"}, {9, "....9..2....9..."},
        {16, "5.5.6.6.77778899"}, {17, "....9..2....9..3"}, {21, "5.6.7.8.77888899"}, {22, "9..............."}, {23, ""}}), SNARE), -23.5f, 0.2f);
    song.mix(song.play("hat", song.beats({{1, ""}, {5, "4..3..3."}, {9, "5353535353535353"}, {22, ""}}), HAT), -37, 0.05f, 0.15f);
    song.mix(song.play("crash", {{8 * 4, 4, 0, 0.8f}, {16 * 4, 4, 0, 0.9f}, {21 * 4, 4, 0, 1}}, CRASH), -32, 0.3f);
    song.mix(song.play("riser", {{6 * 4, 8, 0, 0.8f}, {14 * 4, 8, 0, 0.8f}}, RISER), -36, 0.4f);

    Tape bass = song.play("bass", song.figure({{2, "1--------------- "}, {5, "1..1..1.1..1..1."}, {9, "1.11.11.1.11.1>."}, {17, "1.11.11.1.11.18."},
        {21, "1.1.1.1.1.1.1.1."}, {22, "1-------........"}, {23, ""}}, 28), NIGHT_BASS, {{1, -0.8f}, {8, 0}, {17, 0.3f}});
    song.duck(bass, kick, 0.45f, 0.15);
    song.mix(bass, -21.5f);

    Tape choir = song.play("choir", song.chords({{2, "=---------------"}, {9, ""}, {17, "=---------------"}, {22, "9-------........"}, {23, ""}},
        57, 76, 4), CHOIR);
    sing(choir);
    song.mix(choir, -24, 0.5f);

    const std::string blow = "e5:3 b4:1 e5:2 g5:6 -:4 | ";
    Tape left = song.play("left", song.tune({
        {1, blow}, {9, blow + "-:16 | " + blow + "-:16 | e5:2 g5:4 -:10 | f#5:2 a4:4 -:10 | b4:4 e5:4 b4:4 e5:4 | f#5:8 d#5:6 -:2 |"},
        {17, blow + "-:4 g5:4 e5:4 c5:4 | " + blow + "-:4 f#5:4 e5:4 f#5:4 | e5:4 g5:4 f#5:4 a4:4 | e5:8 -:8 |"}}),
            DRIVEN_LEAD, -0.2f);
    filter(left, Pass::low, 6000);
    song.mix(left, -21, 0.3f, -0.45f);
    song.mix(song.play("right", song.tune({
        {9, "-:16 | b4:3 e4:1 b4:2 g4:6 -:4 | -:16 | e5:3 a4:1 e5:2 c5:6 -:4 | -:8 c5:2 g4:4 -:2 | -:8 d5:2 f#4:4 -:2 | e4:4 b4:4 e4:4 b4:4 | "
            "b4:8 f#4:6 -:2 |"},
        {17, "b3:3 e4:5 g4:2 b4:2 e4:4 | g4:3 c5:5 g4:2 e4:4 -:2 | a4:3 e4:5 g4:2 a4:2 e4:4 | b4:6 b4:6 -:4 | g4:4 c5:4 a4:4 d5:4 | b4:8 -:8 |"}}),
            BRASS, 0.7f),
        -20.5f, 0.3f, 0.45f);
    song.mix(song.play("stabs", song.chords({{1, ""}, {5, "7..............."}, {9, ""}, {17, "7..5..5........."}, {21, "7...7...7...7..."},
        {22, "9-------........"}, {23, ""}}, 52, 71, 3), BRASS),
        -25.5f, 0.3f);
    song.mix(song.play("glass", song.tune({{8, NAME}, {22, "b5:4 a5:4 e5:4 d5:4 |"}}), GLASS), -25, 0.5f);

    song.finish(arguments[2], IN_ROUNDS, {.seconds = 2.4f, .delay = 0.03f, .low = 260, .high = 5500});
}
