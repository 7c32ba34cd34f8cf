// "Cartoon", in the menus: on tiptoe past somebody who sleeps. A reed leads, plucked strings follow in its steps, and every
// now and then something falls off a shelf and everybody holds their breath.
#include "players.h"

int main(int, char** arguments) {
    Song song(92, 40, 0, {{1, "C Am Dm G"}, {5, "C Am Dm G"}, {9, "C Am Dm G C C7 F G"}, {17, "Am E Am D7 Dm Am E7 Am"},
        {25, "C Am Dm G C C7 F,G C"}, {33, "F C G C F C D7 G"}});
    song.swing = 0.2;
    song.loose = 0.006;
    song.dynamics = {{1, -1}, {9, 0}, {17, 0}, {25, 0.5f}, {33, -0.5f}, {40.5f, -1}};

    const std::string toes = "e4:2 -:2 g4:2 -:2 c5:2 -:2 e5:4 | c5:2 -:2 a4:2 -:2 e4:4 -:4 | f4:2 -:2 a4:2 -:2 d5:2 -:2 f5:4 | "
        "d5:2 b4:2 g4:2 -:10 | ";
    Tape reed = song.play("reed", song.tune({
        {9, toes + "e4:2 -:2 g4:2 -:2 c5:2 -:2 e5:4 | g5:2 e5:2 c5:2 a#4:2 g4:4 -:4 | a4:2 -:2 c5:2 -:2 f5:2 c5:2 a4:4 | b4:2 d5:2 g4:2 -:10 |"},
        {25, toes + "e4:2 -:2 g4:2 -:2 c5:2 -:2 e5:4 | g5:2 e5:2 c5:2 a#4:2 g4:4 -:4 | a4:2 c5:2 f5:4 d5:2 b4:2 g4:4 | "
            "c5:2 -:2 g4:2 -:2 c5:4 -:4 |"}}), REED_PIPE, 0.3f);
    song.mix(reed, -20, 0.3f, -0.05f);

    song.mix(song.play("bassoon", song.tune({                   // the sleeper turns over
        {17, "e4:4 -:2 c5:2 b4:4 a4:4 | g#4:6 b4:2 e5:4 -:4 | e5:4 -:2 c5:2 b4:4 a4:4 | f#4:6 a4:2 d5:4 -:4 | f5:4 d5:4 a4:4 f4:4 | "
            "e5:4 c5:4 a4:8 | g#4:4 b4:4 d5:4 b4:4 | a4:10 -:6 |"}}), CELLO, 0.9f), -20.5f, 0.35f, 0.1f);

    song.mix(song.play("plucked", song.chords({{1, "5...4...5...4..."}, {8, "5...4..........."}, {9, "5...4...5...4..."}, {16, "5..............."},
        {17, "..4...4...4...4."}, {25, "5...4...5...4..."}, {33, "5..4..5...4.5..."}}, 55, 74, 3), MUTED, 0.4f), -24, 0.25f, 0.25f);

    Tape steps = song.play("xylophone", song.tune({{1, "c5:1 -:3 e5:1 -:3 g5:1 -:3 e5:1 -:3 | a4:1 -:3 c5:1 -:3 e5:1 -:7 |"},
        {5, "c5:1 -:3 e5:1 -:3 g5:1 -:3 e5:1 -:3 | a4:1 -:3 c5:1 -:3 e5:1 -:7 | d5:1 -:3 f5:1 -:3 a5:1 -:3 f5:1 -:3 |"},
        {8, "-:8 b5:1 a5:1 e5:1 d5:1 -:4 |"}, {16, NAME},
        {33, "a5:2 f5:2 c5:4 f5:4 -:4 | g5:2 e5:2 c5:4 e5:4 -:4 | b4:2 d5:2 g5:4 d5:4 -:4 | e5:2 g5:2 c5:4 -:8 | a5:2 f5:2 c5:4 f5:4 -:4 | "
            "g5:2 e5:2 c5:4 e5:4 -:4 | d5:2 f#5:2 a5:4 f#5:4 -:4 | " + NAME}}), XYLOPHONE, 0.5f);
    echo(steps, song.seconds(0.75), 0.25f, 0.2f);
    song.mix(steps, -21.5f, 0.35f, 0.15f);

    lay_carpet(song, {{17, "=---------------"}, {25, ""}, {33, "=---------------"}}, 4500, -28);
    song.mix(song.play("bass", song.figure({{1, "1...5...1...5..."}, {8, "1...5..........."}, {9, "1...5...1...5..."}, {16, "1..............."},
        {17, "1---....5---...."}, {25, "1...5...1...5..."}, {33, "1---5---1---5---"}}, 36), UPRIGHT), -21);
    song.mix(song.play("brush", song.beats({{1, "....3.......3..."}, {9, "....4..2....4..."}, {16, ""}, {17, "............3..."},
        {25, "....4..2....4..."}, {33, "....4.......4..2"}}), BRUSH), -29, 0.25f);
    song.mix(song.play("ticks", song.beats({{1, "4...3...4...3..."}, {16, "4...3..."}, {17, "4.......3......."},
        {25, "4...3...4...3..."}}), WOOD), -32, 0.3f, -0.3f);
    song.mix(song.play("shaker", song.beats({{9, "..3...3...3...33"}, {16, ""}, {25, "..3...3...3...33"},
        {33, "2.3.2.3."}}), SHAKER), -33, 0.2f, 0.3f);
    song.mix(song.play("shelf", {{61, 0.5, 5, 0.9f}, {61.5, 0.25, 2, 0.6f}, {61.75, 0.25, 0, 0.4f}}, TOM), -30, 0.5f, 0.4f);
    song.finish(arguments[2], -16, {.seconds = 1.4f, .delay = 0.02f, .low = 280, .high = 5500});
}
