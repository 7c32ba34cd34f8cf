// "Abyss", in the game: deep dub in B minor. The tune is played through once; then the man at the desk takes over, pulls
// players out of the mix and throws what is left of them overboard, where the echoes keep sinking. Then the bass drum steps on
// every beat, up towards daylight.
#include "players.h"

int main(int, char** arguments) {
    Song song(108, 48, 2, {
        {1, "Bm7 Bm7 Em7 F#m7"},                         // riddim, tune twice
        {21, "Bm7 Bm7 Bm7 Bm7 Em7 Em7 Bm7 Bm7 Em7 Em7 F#m7 F#m7"},   // version
        {33, "G6 A6 Bm7 Bm7 G6 A6 F#m7 F#m7"},           // daylight
        {41, "Bm7 Bm7 Em7 F#m7"},                        // tune
    });
    song.swing = 0.1;
    song.dynamics = {{1, -1}, {5, 0}, {20, 0}, {21, -0.5f}, {32.9f, 0}, {33, 0.5f}, {41, 0.5f}, {48.5f, 0}};

    const Notes kick = song.beats({{1, "........9......."}, {4, "........9.5....."}, {5, "9.......9......."}, {12, "9.......9.5....."},
        {13, "9.......9....5.."}, {20, "9..............."}, {21, "........9......."}, {25, ""}, {27, "........9......."}, {31, "9..............."},
        {33, "9...9...9...9..."}, {40, "9...9...9......."},
        {41, "9.......9....5.."}});
    song.mix(song.play("kick", kick, KICK), -22.5f);
    Tape snare = song.play("snare", song.beats({{1, "........7......."}, {4, "........7..5..5."}, {5, "........8......3"},
        {12, "........8..6..6."}, {13, "........8..3...3"}, {20, "........9......."}, {21, "................ ........8..8..8."},
        {25, "................ ....8..........."}, {29, "........8......."}, {32, "........8..7.7.7"}, {33, "........8......."},
        {36, "........8..5..5."}, {37, "........8......."}, {40, "........8..6.6.6"},
        {41, "........8..3...3"}}), SNARE);
    echo(snare, song.seconds(0.75), 0.5f, 0.3f, 500);
    song.mix(snare, -25, 0.35f);
    song.mix(song.play("hat", song.beats({{1, "..4...4."}, {5, "4.6.4.634.6.4.6."}, {21, "..4...4."}, {25, ""}, {27, "4.6.4.63"},
        {33, "..6...6...6.4.6."},
        {41, "4.634.634.6.4.63"}}), HAT), -35, 0.05f, 0.2f);
    song.mix(song.play("hands", song.beats({{13, "...4..5....4..54"}, {21, ""}, {25, "..5..5..5..5.5.4"}, {29, ""},
        {37, "..4..4..5......."}, {41, "...4..5....4..54"}}), HAND_DRUM), -29.5f, 0.4f, -0.3f);

    Tape bass = song.play("bass", song.figure({{1, "1--.1-3-5-..5-3- 1--.1-3-5-....>-"}, {13, "1--.1-3-5-..5-3- 1--.8-7-5-..3->-"},
        {21, "1--.1-3-5-..5-3- 1--.1-3-5-....>-"},
        {33, "1-1.3-3.5-5.3-2- 1-1.3-3.5-..3->-"}, {41, "1--.1-3-5-..5-3- 1--.8-7-5-....>- 1--.1-3-5-7-5-3- 1--.8-7-5-3-..>-"}}, 34), DEEP_BASS, {{1,
        0.3f}, {21, 0.3f}, {24, 1}, {28, 0}, {33, 0.3f}});
    song.mix(bass, -19);

    Tape stab = song.play("chords", song.chords({{1, "....7..........."}, {5, "....7.......7..."}, {12, "....7..7..7....."},
        {13, "....7.......7..7"}, {20, "....8..........."}, {21, "................ ....9..........."}, {29, "....7.......7..."},
        {32, "....9..........."}, {33, "....7.......7..."}, {40, "....8..........."}, {41, "....7.......7..7"}}, 57, 76, 3), steady(REED_PIPE),
        {{1, -1}, {12, 0.6f}, {13, 0}, {21, 0.8f}, {28, -0.8f}, {33, 0}, {40, 1}, {41, 0.2f}});
    echo(stab, song.seconds(0.75), 0.64f, 0.55f, 350, 2600);
    song.mix(stab, -24, 0.4f, -0.1f);

    const std::string breath = "-:4 f#4:2 b4:4 a4:2 b4:4 | d5:6 b4:2 a4:4 -:4 | ", out = "-:4 g4:2 b4:4 e5:2 d5:4 | c#5:8 a4:4 -:4 | "
    "", back = "-:4 f#5:4 d5:2 b4:4 -:2 | a4:4 b4:2 d5:6 -:4 | -:4 e5:4 d5:2 b4:4 g4:2 | f#4:10 -:6 | ";
    Tape reed = song.play("reed", song.tune({
        {5, breath + out + back + breath + out + "-:4 f#5:4 d5:2 b4:4 -:2 | a4:4 d5:2 f#5:6 -:4 | -:2 g5:4 e5:2 d5:2 b4:4 g4:2 | a4:4 f#4:8 -:4 |"},
        {41, "-:4 f#4:2 b4:4 a4:2 b4:4 | d5:6 b4:2 f#5:4 -:4 | -:4 g4:2 b4:4 e5:2 f#5:4 | e5:4 c#5:4 a4:4 -:4 | "
             "" + breath + "-:4 g5:2 f#5:2 e5:2 d5:2 b4:4 | c#5:10 -:6 |"}}), BREATH, 0.3f);
    echo(reed, song.seconds(1.5), 0.35f, 0.25f, 400, 3500);
    song.mix(reed, -20.5f, 0.35f, 0.1f);
    Tape scraps = song.play("scraps", song.tune({
        {21, "-:4 f#4:2 b4:4 -:6 | -:16 | -:4 f#4:2 b4:4 a4:2 -:4 | -:16 | -:8 e5:2 d5:2 -:4 | -:16 | d5:4 -:12 | -:16 | -:8 e5:2 d5:2 b4:4 | "
             "-:16 | c#5:4 -:12 | -:8 b5:2 a5:2 e5:2 d5:2 |"}}), BREATH, 0.4f);
    echo(scraps, song.seconds(0.75), 0.72f, 0.7f, 400, 3000);   // what the tune leaves in the water
    song.mix(scraps, -21.5f, 0.5f, -0.2f);

    Tape keys = song.play("keys", song.tune({
        {33, "b4:2 d5:2 e5:4 -:2 d5:2 b4:2 -:2 | c#5:2 e5:2 f#5:4 -:2 e5:2 c#5:2 -:2 | d5:2 e5:2 f#5:4 -:2 e5:2 d5:2 b4:2 | a4:6 -:10 | "
             "b4:2 d5:2 e5:4 -:2 g5:2 e5:2 -:2 | c#5:2 e5:2 f#5:4 -:2 e5:2 c#5:2 -:2 | f#5:4 e5:2 c#5:4 a4:4 -:2 | " + NAME},
             {4, NAME}}), LANTERN_KEYS, 0.2f);
    echo(keys, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(keys, -21.5f, 0.5f, 0.2f);

    Tape pad = song.play("pad", song.chords({{1, "=---------------"}}, 57, 76, 3), WARM_PAD);
    filter(pad, Pass::high, 250);
    filter(pad, Pass::low, {{1, 700}, {5, 2000}, {20, 3500}, {21, 800}, {31, 5000}, {33, 4500}, {41, 1500}});
    song.mix(pad, -29, 0.6f);
    song.mix(song.play("whale", {{24 * 4, 6, 59, 0.7f, 52}, {28 * 4, 7, 59, 0.7f, 64}}, analog({.wave = &REED, .level = {1.2f, 1, 1, 2},
        .cutoff = 700, .vibrato = 0.25f, .glide = 3})), -30, 0.8f, -0.3f);

    song.finish(arguments[2], IN_ROUNDS, {.seconds = 3.2f, .delay = 0.04f, .low = 280, .high = 4000});
}
