// "Classic", in the game and in its menus: a bossa nova for an office, in C major. Nylon strings keep time and keys
// play the tune. A reed leads away to other keys, and a typewriter has two solos.
#include "players.h"

int main(int, char** arguments) {
    Song song(108, 48, 0, {
        {1, "Cmaj9 Cmaj9 Dm9 G13"},                         // the lift arrives
        {5, "Cmaj9 A7 Dm9 G13 Em7 A7 Dm9,G13 C6"},          // tune
        {13, "Cmaj9 A7 Dm9 G13 Em7 A7 Am9,D9 Gmaj7"},       // tune, and out of the door
        {21, "Gm7 C9 Fmaj7 Fmaj7 Fm6 Bb9 Em7,A7 Dm9,G13"},  // reed
        {29, "Cmaj9 A7 Dm9 G13"},                           // two bars each: keys, typewriter, marimba, typewriter
        {37, "Cmaj9 A7 Dm9 G13 Fmaj7 Em7,A7 Dm9,G13 C6"},   // tune, with everyone
        {45, "Fmaj7 Em7 Dm9 G13"},
    });
    song.swing = 0.06;
    song.loose = 0.007;
    song.dynamics = {{1, -1.5f}, {5, -0.5f}, {13, 0}, {21, -1.2f}, {28.8f, -1}, {29, -0.3f}, {37, 0.6f}, {44.8f, 0.5f}, {45, -0.7f}, {48.8f, -1.5f}};

    song.mix(song.play("kick", song.beats({{1, "6.....4.6......."}, {5, "6.....4.6.....4."}, {28, "6.....4.6......."}, {29, "6.....4.6.....4."},
        {44, "6.....4.6......."}}), SOFT_KICK), -26);
    song.mix(song.play("rim", song.beats({{1, "5.....5...5....."}, {5, "6..5..6...6..5.. ..6...5..6..5..."}, {21, "6..5..6...6..5.."},
        {31, ""}, {33, "6..5..6...6..5.."}, {35, ""}, {37, "6..5..6...6..5.. ..6...5..6..5..."}, {45, "5.....5...5....."}}), RIM), -31, 0.25f, 0.15f);
    song.mix(song.play("shaker", song.beats({{1, "4.2.4.2."}, {5, "42234223"}, {45, "4.2.4.2."}}), SHAKER), -36, 0.1f, -0.25f);
    song.mix(song.play("brush", song.beats({{13, "....4..."}, {20, "....4...4.3.4.5."}, {21, "....4..2....4..."}, {28, "....4...4.4.5.55"},
        {29, "....4..."},
        {37, "....5..2....5..."}, {44, "....4...5..4...."}, {45, ""}}), BRUSH), -32.5f, 0.2f);
    song.mix(song.play("typewriter", song.beats({{31, "8.55.58.5.5588.5 8.558.55558....."}, {33, ""}, {35, "858.555.858.5585 55585558555....."},
        {37, ""}}),
        WOOD), -25.5f, 0.15f, 0.1f);
    // A typewriter's bell at the end of a line.
    song.mix(song.play("bell", song.tune({{32, "-:12 b5:4 |"}, {36, "-:12 b5:4 |"}}), XYLOPHONE), -27, 0.3f, 0.25f);

    song.mix(song.play("bass", song.figure({{1, "1-----5-5-----1- 1-----5-5---3-2-"}, {5, "1-----5-5-----1- 1-----5-3---2->-"},
        {11, "1-----1-1-----5- 1-----5-8---7-5-"}, {13, "1-----5-5-----1- 1-----3-5---5->-"}, {19, "1-----1-1-----3- 1-----5-1---...."},
        {21, "1-----5-8-----5- 1-----5-3---2->-"}, {27, "1-----3-1-----3- 1-----3-1---3->-"}, {29, "1-----5-5-----1- 1-----5-3---2->-"},
        {37, "1---1-5-5---5-1- 1---1-5-3---2->-"}, {42, "1-----1-1-----1- 1-----1-1-----1- 1-----5-8---5-3-"},
        {45, "1-----5-5-----1- 1-----5-5---3->-"}}, 35), UPRIGHT), -20.5f, 0.05f);

    Tape nylon = song.play("nylon", song.chords({{1, "6--5..6--.5-..5-"}, {5, "6--5..6--.5-..5- ..6--.5-6--..5-."}, {21, "6--5..6--.5-..5-"},
        {37, "6--5..6--.5-..5- ..6--.5-6--..5-."}, {45, "6--5..6--.5-..5-"}}, 52, 71, 4), NYLON);
    filter(nylon, Pass::bell, 400, 0, -3);
    song.mix(nylon, -25, 0.2f, -0.2f);

    const std::string stroll = "-:2 e5:3 d5:3 e5:2 d5:2 b4:4 | a4:3 b4:3 c#5:6 -:4 | ";
    Tape keys = song.play("keys", song.tune({
        {5, stroll + "-:2 f5:3 e5:3 f5:2 e5:2 c5:4 | b4:3 d5:3 e5:6 -:4 | " + stroll +
            "a4:3 c5:3 e5:2 d5:4 b4:4 | c5:8 -:8 |"},
        {13, "-:2 e5:3 d5:3 e5:2 d5:2 b4:4 | a4:3 b4:3 c#5:2 g5:4 -:4 | -:2 f5:3 e5:3 c5:2 d5:2 e5:4 | d5:3 e5:3 d5:2 b4:4 -:4 | "
             "-:2 g5:3 e5:3 d5:2 e5:2 b4:4 | c#5:3 e5:3 g5:6 -:4 | e5:3 d5:3 c5:2 f#5:2 e5:2 d5:4 | b4:8 -:8 |"},
        {29, "e5:2 d5:1 e5:1 g5:2 e5:2 d5:2 c5:2 b4:4 | c#5:2 b4:1 c#5:1 e5:2 d5:2 c#5:2 a4:4 -:2 |"},
        {37, stroll + "-:2 f5:3 e5:3 f5:2 e5:2 c5:4 | b4:3 d5:3 e5:2 g5:4 -:4 | "
             "-:2 a4:3 c5:3 e5:2 d5:2 c5:4 | d5:3 b4:3 g4:2 c#5:4 e5:4 | f5:3 e5:3 c5:2 b4:4 d5:4 | c5:10 -:6 |"}}), LANTERN_KEYS, 0.3f);
    echo(keys, song.seconds(1.5), 0.25f, 0.15f);
    song.mix(keys, -21, 0.25f, 0.1f);

    Tape reed = song.play("reed", song.tune({
        {13, "g4:12 -:4 | g4:8 e4:4 -:4 | a4:12 -:4 | g4:8 f4:4 -:4 | g4:12 -:4 | g4:8 e4:4 -:4 | g4:8 f#4:8 | g4:10 -:6 |"},
        {21, "-:2 d5:4 c5:2 bb4:2 a4:2 g4:4 | bb4:3 c5:3 d5:6 -:4 | -:2 e5:4 d5:2 c5:2 a4:2 g4:4 | a4:10 -:6 | -:2 d5:4 c5:2 ab4:2 bb4:2 c5:4 | "
             "c5:3 d5:3 f5:6 -:4 | e5:3 d5:3 b4:2 c#5:4 e5:4 | f5:3 e5:3 c5:2 b4:4 -:4 |"},
        {37, "g4:8 b4:4 g4:4 | g4:8 e4:4 -:4 | a4:8 c5:4 a4:4 | g4:8 f4:4 -:4 | e4:8 g4:4 a4:4 | g4:8 e4:4 -:4 | a4:8 g4:8 | g4:10 -:6 |"}}),
        REED_PIPE,
        {{13, -1}, {21, 0}, {37, -1}});
    song.mix(reed, -22, 0.3f, -0.05f);

    Tape marimba = song.play("marimba", song.tune({
        {4, NAME}, {28, "-:12 b4:2 d5:2 |"},
        {33, "g5:2 e5:1 g5:1 e5:2 d5:2 e5:2 d5:2 b4:4 | c#5:2 d5:1 c#5:1 b4:2 g4:2 a4:6 -:2 |"},
        {45, "-:8 c5:2 e5:2 a5:4 | -:8 b4:2 d5:2 g5:4 | -:8 a4:2 c5:2 f5:4 | " + NAME}}), MARIMBA);
    echo(marimba, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(marimba, -23, 0.35f, 0.25f);

    Tape pad = song.play("pad", song.chords({{1, ""}, {13, "=---------------"}, {29, ""}, {37, "=---------------"}}, 60, 79, 3), WARM_PAD);
    filter(pad, Pass::high, 300);
    song.mix(pad, -31, 0.4f);

    song.finish(arguments[2], IN_ROUNDS, {.seconds = 1.3f, .delay = 0.02f, .low = 280, .high = 5500});
}
