// "Classic", in the game and in its menus: a bossa nova for beige offices in C major. Nylon strings keep time, the keys
// stroll, and a reed takes over when the keys need a cup of coffee.
#include "players.h"

int main(int, char** arguments) {
    Song song(108, 48, 0, {
        {1, "Cmaj9 Cmaj9 Dm9 G13"},                      // the lift arrives
        {5, "Cmaj9 C6 Dm9 G13"},
        {9, "Cmaj9 A7 Dm9 G13 Em7 A7 Dm9,G13 C6"},       // tune
        {17, "Fmaj7 Fm6 Em7 A7 Dm9 G13 C6 G13"},         // reed
        {25, "Cmaj9 A7 Dm9 G13 Em7 A7 Dm9,G13 C6"},      // tune, with the reed below
        {33, "Am9 D9 Am9 D9 Dm9 Dm9 G9sus4 G13"},        // coffee
        {41, "Cmaj9 A7 Dm9 G13 Fmaj7 Em7,A7 Dm9,G13 C6"},
    });
    song.swing = 0.06;
    song.loose = 0.007;
    song.dynamics = {{1, -2.5f}, {9, -0.5f}, {17, -1}, {25, 0}, {33, -3.5f}, {40, -2}, {41, 0.5f}, {48.5f, 0}};

    song.mix(song.play("kick", song.beats({{1, ""}, {5, "6.....4.6.....4."}, {33, "5......."}, {41, "6.....4.6.....4."}}), SOFT_KICK), -26);
    song.mix(song.play("rim", song.beats({{1, ""}, {5, "6..5..6...6..5.."}, {33, "....4.......4..."},
        {41, "6..5..6...6..5.."}}), RIM), -31, 0.25f, 0.15f);
    song.mix(song.play("shaker", song.beats({{1, "4.2.4.2."}, {9, "42234223"}, {33, "3.2.4.2."}, {41, "42234223"}}), SHAKER), -36, 0.1f, -0.25f);
    song.mix(song.play("brush", song.beats({{17, "....4..."}, {33, ""}, {41, "....4..2....4..."}}), BRUSH), -33, 0.2f);

    song.mix(song.play("bass", song.figure({{1, "1-----5-5-----1-"}, {16, "1-----5-1---"}, {17, "1-----5-5-----1-"}, {33, "1-------5-----1-"},
        {41, "1-----5-5-----1-"}, {48, "1-----5-1---...."}}, 35), UPRIGHT), -20.5f, 0.05f);

    Tape nylon = song.play("nylon", song.chords({{1, "6--5..6--.5-..5-"}, {33, "5.......5--.4..."}, {41, "6--5..6--.5-..5-"}}, 52, 71, 4), NYLON);
    filter(nylon, Pass::bell, 400, 0, -3);
    song.mix(nylon, -25, 0.2f, -0.2f);

    const std::string first = "-:2 e5:3 d5:3 b4:4 g4:4 | a4:3 c#5:3 e5:6 -:4 | -:2 f5:3 e5:3 c5:4 a4:4 | b4:3 d5:3 e5:6 -:4 | ";
    Tape keys = song.play("keys", song.tune({
        {9, first + "-:2 g5:3 e5:3 d5:4 b4:4 | c#5:3 a4:3 e4:6 -:4 | f4:3 a4:3 c5:2 b4:4 d5:4 | c5:8 -:8 |"},
        {25, first + "-:2 g5:3 e5:3 d5:2 e5:2 g5:4 | e5:3 c#5:3 a4:6 -:4 | a4:3 c5:3 e5:2 d5:2 b4:2 g4:4 | e5:8 -:8 |"},
        {41, first + "-:2 a4:3 c5:3 e5:4 c5:4 | d5:3 b4:3 g4:2 c#5:4 e5:4 | f5:3 e5:3 c5:2 b4:4 d5:4 | c5:8 -:8 |"}}), LANTERN_KEYS, 0.3f);
    echo(keys, song.seconds(1.5), 0.25f, 0.15f);
    song.mix(keys, -21, 0.25f, 0.1f);

    Tape reed = song.play("reed", song.tune({
        {17, "-:4 a4:2 c5:2 e5:4 c5:4 | d5:6 c5:2 g#4:4 -:4 | -:4 b4:2 d5:2 g5:4 e5:4 | e5:6 c#5:2 a4:4 -:4 | "
            "-:4 a4:2 c5:2 f5:4 e5:2 d5:2 | e5:6 d5:2 b4:4 -:4 | -:2 g4:2 a4:2 c5:2 e5:4 c5:4 | b4:6 d5:4 -:6 |"},
        {25, "g4:12 -:4 | g4:8 e4:4 -:4 | a4:12 -:4 | g4:8 f4:4 -:4 | g4:12 -:4 | g4:8 e4:4 -:4 | c4:8 f4:8 | g4:8 -:8 |"},
        {41, "g4:12 -:4 | g4:8 e4:4 -:4 | a4:12 -:4 | g4:8 f4:4 -:4 | e4:12 -:4 | g4:8 e4:4 -:4 | a4:8 g4:8 | g4:8 -:8 |"}}), REED_PIPE, {{17, 0},
            {25, -1}, {41, -1}});
    song.mix(reed, -22, 0.3f, -0.05f);

    Tape glass = song.play("glass", song.tune({{4, NAME}, {24, NAME}, {33, "-:8 c5:2 e5:2 b5:4 | a5:8 f#5:4 -:4 | -:8 c5:2 e5:2 g5:4 | "
        "f#5:8 e5:4 -:4 | -:8 f5:2 e5:2 c5:4 | a4:12 -:4 | " +
        SLOW_NAME}}), MARIMBA);
    echo(glass, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(glass, -23, 0.35f, 0.25f);

    Tape pad = song.play("pad", song.chords({{1, ""}, {17, "=---------------"}}, 60, 79, 3), WARM_PAD);
    filter(pad, Pass::high, 300);
    song.mix(pad, -31, 0.4f);

    song.finish(arguments[2], -16, {.seconds = 1.3f, .delay = 0.02f, .low = 280, .high = 5500});
}
