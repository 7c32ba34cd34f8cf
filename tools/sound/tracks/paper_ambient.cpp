// "Paper", in the menus: a music box in three, and whoever folds the paper hums along.
#include "players.h"

int main(int, char** arguments) {
    Song song(84, 48, 0, {{1, "C F C G"}, {9, "C Am F G C Am Dm7 G"}, {17, "C Am F G Em Am F,G C"}, {25, "Am Em F C Dm Am D7 G"},
        {33, "C Am F G Em Am F,G C"}, {41, "F C Dm Am F C G G"}}, 3);
    song.loose = 0.008;
    song.dynamics = {{1, -1}, {9, 0}, {25, 0}, {33, 0.5f}, {41, -0.5f}, {48.5f, -1}};

    const std::string fold = "g4:2 e4:2 g4:4 c5:4 | e5:6 c5:2 a4:4 | a4:2 f4:2 a4:4 c5:4 | d5:6 b4:2 g4:4 | ";
    Tape box = song.play("music box", song.tune({{9, fold + "e5:2 c5:2 e5:4 g5:4 | e5:6 c5:2 a4:4 | a4:4 c5:4 f5:4 | d5:8 -:4 |"}, {17, fold +
        "b4:2 g4:2 b4:4 e5:4 | c5:6 e5:2 a4:4 | f5:4 c5:2 b4:4 d5:2 | c5:8 -:4 |"},
        {33, fold + "b4:2 e5:2 g5:4 e5:4 | c5:6 e5:2 a4:4 | f5:4 a4:2 d5:4 b4:2 | c5:8 -:4 |"}}), MUSIC_BOX, 0.3f);
    filter(box, Pass::shelf, 1700, 0, 6);
    song.mix(box, -19.5f, 0.4f, 0.05f);

    song.mix(song.play("hum", song.tune({{25, "e5:8 c5:4 | b4:8 g4:4 | a4:4 c5:4 f5:4 | e5:8 c5:4 | d5:4 f5:4 a4:4 | c5:8 e5:4 | d5:4 c5:4 a4:4 | "
        "b4:8 -:4 |"},
        {33, "e4:12 | c4:8 e4:4 | f4:12 | g4:8 d4:4 | g4:12 | e4:8 c4:4 | f4:6 g4:6 | e4:8 -:4 |"}}), BREATH, {{25, 0.2f},
            {33, -0.5f}}), -21, 0.45f, -0.1f);

    Tape glass = song.play("glass", song.tune({{1, "g5:4 -:4 e5:4 | a5:4 -:4 f5:4 | g5:4 -:4 e5:4 | d5:4 -:4 b4:4 | g5:4 -:4 e5:4 | "
        "a5:4 -:4 f5:4 | g5:4 -:4 e5:4 | -:4 b5:2 a5:2 e5:2 d5:2 |"}, {24, "-:4 b5:2 a5:2 e5:2 d5:2 |"},
        {41, "c5:4 f5:4 a5:4 | g5:8 e5:4 | d5:4 f5:4 a5:4 | e5:8 c5:4 | c5:4 f5:4 a5:4 | g5:8 e5:4 | d5:4 g5:4 b5:4 | "
            "-:4 b5:2 a5:2 e5:2 d5:2 |"}}), GLASS, 0.3f);
    song.mix(glass, -20.5f, 0.5f, 0.2f);

    song.mix(song.play("waltz", song.chords({{1, "....4...3..."}, {9, "....5...4..."}, {25, "5-----------"},
        {33, "....5...4..."}}, 55, 72, 3), NYLON, 0.4f), -28.5f, 0.3f, -0.25f);
    lay_carpet(song, {{9, "=-----------"}}, {{9, 2500}, {25, 5000}, {33, 3000}}, -32);
    song.mix(song.play("bass", song.figure({{1, "1-------...."}, {25, "1-----5-8---"}, {33, "1-------...."}}, 36), UPRIGHT), -20.3f);
    song.mix(song.play("paper", song.beats({{9, "....3...2..."}, {25, "........3..."}, {33, "....3...2.2."},
        {41, ""}}), PAPER), -27.5f, 0.3f, 0.3f);
    song.mix(song.play("scissors", song.beats({{1, "........2.2."}, {17, "..2...2.3.2."}, {25, "........2.2."}}), SCISSORS), -33, 0.3f, -0.35f);
    song.finish(arguments[2], -16, {.seconds = 2, .delay = 0.025f, .low = 260, .high = 5500});
}
