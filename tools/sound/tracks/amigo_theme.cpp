// "Amigo", in the game: funk as trackers played it in D major. The slapped bass leads and bounces like the ball; the brass has
// its say twice, then everybody stops on the one and lets the bass talk.
#include "players.h"

int main(int, char** arguments) {
    Song song(116, 48, 2, {
        {1, "Em9 A9"},                                           // bass and drums
        {5, "Em9 A9 D6 Bm7 Em9 A9 D6 D6"}, {13, "Em9 A9 D6 Bm7 Em9 F#m7 G6 A9"},   // tune, twice
        {21, "E9 E9 G6 A9 E9 E9 G6 F#m7"},                       // stop time
        {29, "Bm7 Bm7 Gmaj7 A6 Bm7 E9 G6 A9sus4"},               // the ball hangs in the air
        {37, "Em9 A9 D6 Bm7 Em9 A9 D6 D6 Em9 A9 Em9 A9"},        // tune, and out as it came
    });
    song.swing = 0.18;
    song.dynamics = {{1, -0.5f}, {5, 0}, {21, -0.5f}, {29, -2}, {36, -0.5f}, {37, 0.5f}, {44.9f, 0.5f}, {45, 0}, {48.5f, -0.5f}};

    const Notes kick = song.beats({{1, "9.....5...9....."}, {5, "9.....5.4.9..5.."}, {21, "9............... ................"},
        {28, "9.......9.9.9.9."}, {29, "8.........6....."}, {36, "8...8...8...8..."}, {37, "9.....5.4.9..5.."}});
    song.mix(song.play("kick", kick, KICK), -22.5f);
    song.mix(song.play("snare", song.beats({{1, "....9..2.2..9..."}, {4, "....9..2.2..9.68"}, {5, "....9..2.2..9..2"}, {12, "....9..2.5.79.79"},
        {13, "....9..2.2..9..2"}, {20, "....9..2....9778"}, {21, "9............... ..........5.6.78"}, {28, "....9...5.6.7.8."},
        {29, "............6..."}, {36, "....7...6.6.7789"}, {37, "....9..2.2..9..2"}, {44, "....9..2.2..9.79"},
        {45, "....9..2.2..9..."}}), SNARE), -23.5f, 0.1f);
    song.mix(song.play("clap", song.beats({{21, "....7.......7..."}, {29, ""}, {37, "....7.......7..."}}), CLAP), -29, 0.2f, -0.1f);
    song.mix(song.play("hat", song.beats({{1, "6.3.6.336.3.6.3."}, {5, "6353635363536.53"}, {21, "..4...4."}, {29, "..4...4...4.5.4."},
        {37, "6353635363536.53"}, {45, "6.3.6.336.3.6.3."}}), HAT), -36.5f, 0, 0.2f);
    song.mix(song.play("open hat", song.beats({{5, "..............6."}, {21, ""}, {37, "......5.......6."}}), OPEN_HAT), -38, 0, 0.2f);

    Tape bass = song.play("bass", song.figure({{1, "1..8.1.7 ..8.5.>. 1..8.1.5 6.7.8.>."}, {5, "1..8.1.. 5.7.8.>. 1..8..1. 5...8.>."},
        {12, "1..8.1.8 5.8.a.8."}, {13, "1..8.1.. 5.7.8.>. 1..8..1. 5...8.>."},
        {21, "1....8.a ..8.7.5. 1..17.8. a.8.7.5."}, {23, "1....8.c ..a.8.5. 1..15.8. 5.8.a.8."}, {25, "1.8a.8.1 .8a.8.7. 1.17.8.. a.8.7.5."},
            {27, "1.8.1.8. 1.8.5.8. 1.3.5.7. 8.7.5.>."},
        {29, "1-----.. ..5.8..."}, {36, "1.1.3.3. 5.5.7.>."}, {37, "1..8.1.8 5.7.8.>. 1..8..18 5.8.a.>."},
            {45, "1..8.1.7 ..8.5.>. 1..8.1.5 6.7.8.>."}}, 33), SLAP_BASS,
        {{1, 0.3f}, {5, 0}, {20.9f, 0}, {21, 0.6f}, {28, 0.8f}, {29, -0.8f}, {36.5f, 0.4f}, {37, 0}});
    song.duck(bass, kick, 0.3f, 0.12);
    song.mix(bass, -20, 0.04f);

    Tape keys = song.play("keys", song.chords({{3, "...6..5. ......4."}, {5, "...6..5. ....5..."}, {21, "6............... ................"},
        {29, "5---------------"}, {37, "...6..5. ..5.5..."}, {45, "...6..5. ......4."}}, 54, 73, 3), LANTERN_KEYS, 0.2f);
    chorus(keys, 4, 0.8f, 0.4f);
    filter(keys, Pass::bell, 450, 0, -4);
    song.mix(keys, -26, 0.2f, -0.2f);

    const std::string first = "-:2 b4:2 g4:2 b4:2 d5:3 b4:3 -:2 | -:2 c#5:2 a4:2 c#5:2 e5:3 c#5:3 -:2 | d5:2 f#5:4 e5:2 d5:2 b4:2 a4:4 | "
        "-:2 b4:2 d5:2 b4:2 f#4:6 -:2 | ",
        home = "-:2 b4:2 g4:2 b4:2 d5:3 b4:3 -:2 | -:2 c#5:2 a4:2 c#5:2 e5:2 g5:4 -:2 | f#5:2 e5:2 d5:4 b4:2 a4:4 -:2 | d5:6 -:10 | ";
    Tape brass = song.play("brass", song.tune({{5, first + home}, {13, first + "-:2 b4:2 d5:2 e5:2 g5:3 e5:3 -:2 | "
        "-:2 a4:2 c#5:2 e5:2 f#5:3 e5:3 -:2 | d5:2 e5:2 g5:4 e5:2 d5:4 -:2 | c#5:3 e5:3 a4:6 -:4 |"},
        {21, "b4:1 -:15 | -:16 | d5:1 -:15 | -:10 c#5:2 e5:1 -:3 | b4:1 -:15 | -:16 | d5:1 -:15 | -:8 a4:2 c#5:2 e5:1 -:3 |"}, {37, first +
            home}}), BRASS, 0.5f);
    echo(brass, song.seconds(0.75), 0.3f, 0.18f);
    song.mix(brass, -21, 0.2f, 0.1f);

    Tape bell = song.play("ball", song.tune({                    // what bounces comes back sooner each time
        {29, "f#5:4 -:4 f#5:3 -:2 f#5:2 -:1 | f#5:1 -:1 d5:6 -:8 | b4:4 -:4 b4:3 -:2 b4:2 -:1 | c#5:1 -:1 e5:6 -:8 | "
            "f#5:4 -:4 f#5:3 -:2 f#5:2 -:1 | g#5:1 -:1 e5:6 -:8 | d5:4 -:4 d5:3 -:2 d5:2 -:1 | " + SLOW_NAME}, {12, NAME},
                 {44, NAME}}), MARIMBA);
    echo(bell, song.seconds(0.75), 0.5f, 0.35f);
    song.mix(bell, -22, 0.3f, -0.1f);

    Tape pad = song.play("pad", song.chords({{13, "=---------------"}, {21, ""}, {29, "=---------------"}, {45, ""}}, 57, 78, 3), WARM_PAD);
    filter(pad, Pass::high, 260);
    song.duck(pad, kick, 0.5f, 0.25);
    song.mix(pad, -29, 0.4f);
    song.mix(song.play("strings", song.tune({{37, "g4:8 b4:6 -:2 | g4:8 a4:6 -:2 | a4:8 f#4:6 -:2 | d4:8 f#4:6 -:2 | g4:8 b4:6 -:2 | "
        "g4:8 a4:6 -:2 | a4:8 f#4:6 -:2 | f#4:8 -:8 |"}}), STRINGS, -0.5f), -27, 0.3f, 0.25f);

    song.finish(arguments[2], -16, {.seconds = 1.4f, .delay = 0.02f, .low = 280, .high = 6000});
}
