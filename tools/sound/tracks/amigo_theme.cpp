// "Amigo", in the game: funk as trackers played it in D major. The slapped bass leads and bounces like the ball; brass and
// keys throw it short answers, and only every other section sings.
#include "players.h"

int main(int, char** arguments) {
    Song song(116, 48, 2, {
        {1, "Em9 A13"},                                  // bass alone with the drums, then the keys
        {9, "Em9 A13 D6 Bm7 Em9 A13 D6 D6"},             // tune
        {17, "G6 F#m7 Em9 A13"},                         // bass and brass in turn
        {25, "Em9 A13 D6 Bm7 Em9 F#m7 G6 A13"},          // tune, higher
        {33, "Bm7 Bm7 Gmaj7 A6 Bm7 E9 G6 A9sus4"},          // the ball hangs in the air
        {41, "Em9 A13 D6 Bm7 Em9 A9 D6 D6,A13"},        // everyone
    });
    song.swing = 0.18;
    song.dynamics = {{1, -2.5f}, {8, -1.5f}, {9, 0}, {17, -1}, {25, 0}, {32, 0}, {33, -3}, {40, -1}, {41, 0.5f}, {48.5f, 0.5f}};

    const Notes kick = song.beats({{1, "9.....5...9....."}, {9, "9.....5.4.9..5.."}, {32, "9..............."}, {33, "8.........6....."},
        {40, "8...8...8...8..."},
        {41, "9.....5.4.9..5.."}});
    song.mix(song.play("kick", kick, KICK), -22.5f);
    song.mix(song.play("snare", song.beats({{1, "....9..2.2..9..."}, {8, "....9..2.2..9.68"}, {9, "....9..2.2..9..2"}, {16, "....9..2.5.79.79"},
        {17, "....9..2.2..9..2"}, {24, "....9..2....9778"}, {25, "....9..2.2..9..2"}, {32, "....9..."}, {33, "............6..."},
            {40, "....7...6.6.7789"},
        {41, "....9..2.2..9..2"}, {48, "....9..2.2..9.79"}}), SNARE), -23.5f, 0.1f);
    song.mix(song.play("clap", song.beats({{17, "....7.......7..."}, {25, ""}, {41, "....7.......7..."}}), CLAP), -30, 0.2f, -0.1f);
    song.mix(song.play("hat", song.beats({{1, "6.3.6.336.3.6.3."}, {9, "6353635363536.53"}, {33, "..4...4...4.5.4."},
        {41, "6353635363536.53"}}), HAT), -36.5f, 0, 0.2f);
    song.mix(song.play("open hat", song.beats({{9, "..............6."}, {33, ""}, {41, "......5.......6."}}), OPEN_HAT), -38, 0, 0.2f);

    Tape bass = song.play("bass", song.figure({
        {1, "1..8.1.7 ..8.5.>. 1..8.1.5 6.7.8.>."}, {9, "1..8.1.. 5.7.8.>. 1..8..1. 5...8.>."}, {16, "1..8.1.8 5.8.a.8."},
        {17, "1.18.1.7 8.a.8.7. 1.......  ......>."}, {25, "1..8.1.. 5.7.8.>. 1..8..1. 5...8.>."},
        {33, "1-----.. ..5.8..."}, {40, "1.1.3.3. 5.5.7.>."}, {41, "1..8.1.8 5.7.8.>. 1..8..18 5.8.a.>."}}, 33), SLAP_BASS, {{1, 0.3f}, {9, 0},
            {17, 0.4f}, {25, 0},
        {33, -0.8f}, {40.5f, 0.4f}, {41, 0}});
    song.duck(bass, kick, 0.3f, 0.12);
    song.mix(bass, -20.5f, 0.04f);

    Tape keys = song.play("keys", song.chords({{1, ""}, {5, "...6..5. ......4."}, {9, "...6..5. ....5..."}, {17, "........ ..5..6.."},
        {25, "...6..5. ....5..."},
        {33, "5---------------"}, {41, "...6..5. ..5.5..."}}, 54, 73, 3), LANTERN_KEYS, 0.2f);
    chorus(keys, 4, 0.8f, 0.4f);
    filter(keys, Pass::bell, 450, 0, -4);
    song.mix(keys, -26, 0.2f, -0.2f);

    const std::string first = "-:2 b4:2 g4:2 b4:2 d5:3 b4:3 -:2 | -:2 c#5:2 a4:2 c#5:2 e5:3 c#5:3 -:2 | d5:2 f#5:4 e5:2 d5:2 b4:2 a4:4 | "
        "-:2 b4:2 d5:2 b4:2 f#4:6 -:2 | ";
    Tape brass = song.play("brass", song.tune({
        {9, first + "-:2 b4:2 g4:2 b4:2 d5:3 b4:3 -:2 | -:2 c#5:2 a4:2 c#5:2 e5:2 g5:4 -:2 | f#5:2 e5:2 d5:4 b4:2 a4:4 -:2 | d5:6 -:10 |"},
        {17, "-:16 | a4:2 -:1 a4:1 c#5:2 e5:2 c#5:4 -:4 | -:16 | g4:2 -:1 g4:1 a4:2 c#5:2 e5:4 -:4 | -:16 | "
            "a4:2 -:1 a4:1 c#5:2 e5:2 f#5:4 -:4 |"},
        {25, first + "-:2 b4:2 d5:2 e5:2 g5:3 e5:3 -:2 | -:2 a4:2 c#5:2 e5:2 f#5:3 e5:3 -:2 | d5:2 e5:2 g5:4 e5:2 d5:4 -:2 | "
            "c#5:3 e5:3 a4:6 -:4 |"},
        {41, first + "-:2 b4:2 g4:2 b4:2 d5:3 b4:3 -:2 | -:2 c#5:2 a4:2 c#5:2 e5:2 g5:4 -:2 | f#5:2 e5:2 d5:4 b4:2 a4:4 -:2 | "
            "d5:6 -:10 |"}}), BRASS, 0.5f);
    echo(brass, song.seconds(0.75), 0.3f, 0.18f);
    song.mix(brass, -21, 0.2f, 0.1f);

    Tape bell = song.play("ball", song.tune({                    // three, two, one: what bounces comes back sooner each time
        {33, "f#5:4 -:4 f#5:3 -:2 f#5:2 -:1 | f#5:1 -:1 d5:6 -:8 | b4:4 -:4 b4:3 -:2 b4:2 -:1 | c#5:1 -:1 e5:6 -:8 | "
             "f#5:4 -:4 f#5:3 -:2 f#5:2 -:1 | g#5:1 -:1 e5:6 -:8 | d5:4 -:4 d5:3 -:2 d5:2 -:1 | " + SLOW_NAME}, {16, NAME},
                 {24, NAME}}), MARIMBA);
    echo(bell, song.seconds(0.75), 0.5f, 0.35f);
    song.mix(bell, -22.5f, 0.3f, -0.1f);

    Tape pad = song.play("pad", song.chords({{25, "=---------------"}}, 57, 78, 3), WARM_PAD);
    filter(pad, Pass::high, 260);
    song.duck(pad, kick, 0.5f, 0.25);
    song.mix(pad, -29, 0.4f);

    song.mix(song.play("high", song.tune({
        {41, "g4:8 b4:6 -:2 | g4:8 a4:6 -:2 | a4:8 f#4:6 -:2 | d4:8 f#4:6 -:2 | g4:8 b4:6 -:2 | g4:8 a4:6 -:2 | a4:8 f#4:6 -:2 | "
            "f#4:8 -:8 |"}}), STRINGS, -0.5f),
        -27, 0.3f, 0.25f);

    song.finish(arguments[2], -16, {.seconds = 1.4f, .delay = 0.02f, .low = 280, .high = 6000});
}
