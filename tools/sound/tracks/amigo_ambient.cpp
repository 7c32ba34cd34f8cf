// "Amigo", in the menus: the funk of the rounds, but slow. Keys play the brass's tune, at first alone, and a ball
// bounces at the end of every phrase.
#include "players.h"

// A ball that is let go: each bounce comes sooner and softer.
static Notes bounce(int bar, float pitch) {
    Notes notes;
    double beat = (bar - 1) * 4 + 2, gap = 0.9;
    for (float force = 0.8f; force > 0.12f; force *= 0.74f, beat += gap, gap *= 0.74) notes.push_back({beat, gap, pitch, force});
    return notes;
}

int main(int, char** arguments) {
    Song song(88, 40, 2, {{1, "Em7 A9 D6 Bm7"}, {17, "G6 F#m7 Em7 A9sus4 G6 F#m7 Em7 A9"}, {25, "Em7 A9 D6 Bm7"},
        {33, "Bm7 E9 G6 A9 Bm7 E9 G6 A9sus4"}});
    song.swing = 0.24;
    song.loose = 0.01;
    song.dynamics = {{1, -0.7f}, {9, 0}, {17, -1}, {25, 0.5f}, {33, -0.3f}, {40.5f, -1}};

    const std::string lazy = "-:2 b4:4 a4:2 b4:2 d5:6 | -:2 c#5:4 b4:2 c#5:2 e5:4 -:2 | ";
    const std::string answer = "d5:2 f#5:4 e5:2 d5:2 b4:2 a4:4 | -:2 a4:4 b4:2 d5:2 b4:4 -:2 | ";
    Tape keys = song.play("keys", song.tune({
        {1, lazy + answer}, {9, lazy + answer + lazy + "f#5:4 e5:2 d5:4 b4:2 a4:4 | b4:10 -:6 |"},
        {25, "-:2 b4:4 a4:2 b4:2 d5:6 | -:2 c#5:4 d5:2 e5:6 -:2 | f#5:4 e5:2 f#5:2 d5:2 b4:6 | -:2 a4:2 b4:2 d5:2 f#5:6 -:2 | " + lazy +
             "d5:2 e5:2 f#5:4 e5:2 d5:4 -:2 | d5:10 -:6 |"}}), LANTERN_KEYS, 1);
    echo(keys, song.seconds(1.5), 0.3f, 0.2f);
    song.mix(keys, -20.5f, 0.35f, 0.05f);

    Notes balls;
    for (auto [bar, pitch] : {std::pair{4, 78.f}, {8, 71.f}, {12, 78.f}, {16, 74.f}, {24, 76.f}, {28, 78.f}, {32, 74.f},
        {36, 76.f}}) std::ranges::copy(bounce(bar, pitch), std::back_inserter(balls));
    Tape ball = song.play("ball", balls, MARIMBA);
    echo(ball, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(ball, -25, 0.4f, -0.3f);

    song.mix(song.play("reed", song.tune({
        {17, "-:4 d5:4 g5:4 f#5:2 e5:2 | e5:6 c#5:2 a4:6 -:2 | -:4 b4:4 e5:4 d5:2 b4:2 | d5:6 b4:2 a4:6 -:2 | -:4 b4:2 d5:2 g5:4 f#5:2 e5:2 | "
             "c#5:4 e5:2 c#5:2 a4:6 -:2 | -:4 d5:4 b4:4 a4:2 g4:2 | a4:4 b4:2 c#5:8 -:2 |"}}), REED_PIPE, -0.5f), -21.5f, 0.4f, -0.1f);

    Tape comping = song.play("comping", song.chords({{3, "..6-----....4---"}, {17, "5---------------"}, {25, "..6-----....4---"},
        {33, "5-------..4-----"}}, 54, 71, 3), LANTERN_KEYS, -0.4f);
    filter(comping, Pass::bell, 450, 0, -5);
    chorus(comping, 5, 0.6f, 0.5f);
    song.mix(comping, -25.5f, 0.3f, 0.2f);

    Tape name = song.play("name", song.tune({
        {20, NAME},
        {33, "-:8 f#5:4 d5:4 | b4:8 -:8 | -:8 d5:4 b4:4 | c#5:8 -:8 | -:8 f#5:4 a5:4 | g#5:8 -:8 | -:8 d5:4 g5:4 | " + SLOW_NAME}}), GLASS);
    echo(name, song.seconds(0.75), 0.45f, 0.35f);
    song.mix(name, -23.5f, 0.5f, 0.15f);

    lay_carpet(song, {{3, "=---------------"}}, {{1, 2500}, {17, 5000}, {25, 3000}, {33, 6000}}, -28);
    song.mix(song.play("bass", song.figure({{5, "1-----..8.1-5-.. 1-----..5.3-2->-"}, {17, "1-------5-----1- 1-------5---3->-"},
        {25, "1-----..8.1-5->- 1---3-..5.8-7-5-"},
        {33, "1-----..5-5---.."}}, 33), ROUND_BASS), -21.5f);
    song.mix(song.play("kick", song.beats({{5, "7......4..6....."}, {17, ""}, {25, "7......4..6....."}, {33, "7..............."}}), SOFT_KICK), -26);
    song.mix(song.play("brush", song.beats({{5, "....5..2....5..."}, {17, "............4..."}, {25, "....5..2.2..5..."},
        {33, ""}}), BRUSH), -29, 0.3f);
    song.mix(song.play("shaker", song.beats({{5, "..2...3."}, {9, "3.224.23"}, {33, "..2...3."}}), SHAKER), -32, 0.2f, -0.2f);
    song.finish(arguments[2], IN_MENUS, {.seconds = 2.2f, .delay = 0.025f, .low = 250, .high = 5500});
}
