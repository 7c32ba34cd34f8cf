// "Ukiyo-e", in the game: five tones and a big drum. Long strings draw a line, leave it, and let the silence finish it; a
// flute copies the drawing, and at the end both draw the wave together.
#include "players.h"

int main(int, char** arguments) {
    Song song(96, 48, 1, {
        {1, "Em7 Em7 G6 Em7 Em7 Em7 Dsus2 Em7"},
        {9, "Em7 G6 Asus4 Em7 Em7 G6 Dsus2 Em7"},        // string
        {17, "G6 G6 Em7 Em7 Asus4 Asus4 Dsus2 Bm7"},     // flute
        {25, "Em7 G6 Asus4 Em7 Em7 G6 Dsus2 Em7"},       // string and drum
        {33, "Em7 Em7 Asus4 Asus4 G6 G6 Dsus2 Dsus2"},   // mist: half the speed
        {41, "Em7 G6 Asus4 Em7 Em7 G6 Dsus2 Em7"},       // wave
    });
    song.loose = 0.008;
    song.dynamics = {{1, 1}, {8, 0.5f}, {9, 0}, {17, -0.5f}, {25, 0}, {32.5f, 0}, {33, -0.5f}, {40, -0.5f}, {41, 0}, {48.5f, 0}};

    const Notes drum = song.beats({{1, "9............... ................"}, {7, "9.......7...7.7. 7..............."}, {9, "9.........6....."},
        {16, "9..............."}, {17, "8.......5......."}, {24, "8...8...8.8.8888"},
        {25, "9...5.6...6.5..."}, {31, "9...5.6...6.5.66"}, {32, "9..............."}, {33, "6............... ................"},
            {40, "4...5...6.7.8899"}, {41, "9..55.6.9.6.5.55"}, {48, "9..............."}});
    song.mix(song.play("drum", drum, BIG_DRUM), -20.5f, 0.25f);
    song.mix(song.play("toms", song.beats({{1, ""}, {9, "....4..4....4..."}, {16, ""}, {17, "....3.4.....3..."}, {24, ""},
        {25, "..4.5.44..4.5.4."}, {32, ""}, {41, "..4.5.44.54.5.45"}, {48, ""}}), TOM), -27, 0.3f, 0.3f);
    song.mix(song.play("wood", song.beats({{1, "............5... ................"}, {9, "....5.......5..."}, {16, "....6.....6.6.66"},
        {17, "............4..."}, {25, "....5..3....5..."}, {32, "........7......."}, {33, "................ ............4..."},
        {41, "....5..3..5.5..3"}, {48, "........7......."}}), WOOD), -31, 0.5f, -0.3f);
    song.mix(song.play("shaker", song.beats({{17, "4.2.3.2."}, {24, ""}, {25, "4.224.22"}, {32, ""}, {41, "42324232"},
        {48, ""}}), SHAKER), -36, 0.2f, 0.2f);

    Tape bass = song.play("bass", song.figure({{1, "1--------------- ................"}, {9, "1-------5-----1-"}, {16, "1---------------"},
        {17, "1-------5-----1-"}, {25, "1---1-.15---1-5-"}, {32, "1---------------"}, {33, "1---------------"},
        {41, "1-.11-.15-.15-8-"}, {48, "1---------------"}}, 33), DEEP_BASS, 0.5f);
    song.mix(bass, -22);

    const std::string line = "e4:2 b4:6 -:2 a4:2 b4:2 d5:2 | d5:4 b4:4 g4:4 -:4 | a4:2 e5:6 d5:2 a4:4 -:2 | b4:8 -:8 | ";
    const Notes drawing = song.tune({
        {1, "e4:2 b4:10 -:4 | -:16 | g4:2 d5:6 b4:4 -:4 | -:16 | e4:2 b4:10 -:4 | -:16 | a4:2 e5:4 d5:2 a4:4 -:4 |"},
        {9, line + "e4:2 b4:4 d5:2 e5:4 g5:2 e5:2 | d5:4 b4:4 g4:4 -:4 | a4:2 d5:4 e5:2 a4:4 -:4 | e4:8 -:8 |"},
        {25, line + "e5:2 g5:6 e5:2 d5:2 b4:2 g4:2 | d5:4 b4:4 g4:4 -:4 | a4:2 d5:4 e5:2 d5:2 a4:4 -:2 | e4:8 -:8 |"},
        {41, "e4:2 b4:4 d5:2 b4:2 a4:2 b4:2 d5:2 | d5:4 e5:2 d5:2 b4:2 g4:4 -:2 | a4:2 e5:4 d5:2 e5:2 d5:2 a4:4 | b4:6 g4:2 e4:4 -:4 | "
             "e5:2 g5:6 e5:2 d5:2 b4:2 g4:2 | d5:4 g5:4 b4:4 g4:4 | a4:2 d5:4 e5:2 d5:2 a4:4 -:2 | e4:8 -:8 |"}});
    Tape strings = song.play("string", drawing, LONG_STRING);
    echo(strings, song.seconds(1.5), 0.25f, 0.18f);
    song.mix(strings, -18.5f, 0.35f, -0.1f);
    song.mix(song.play("octave", moved(drawing, -12, 24 * 4), LONG_STRING), -22, 0.3f, 0.25f);

    const std::string wind = "d5:6 e5:2 g5:8 | e5:4 d5:4 b4:8 | b4:4 e5:6 d5:2 b4:4 | g4:10 -:6 | ";
    Tape flute = song.play("flute", song.tune({
        {17, wind + "a4:4 d5:4 e5:8 | e5:2 d5:2 a4:10 -:2 | a4:4 d5:4 e5:6 a4:2 | b4:10 -:6 |"},
        {33, "-:8 e5:8 | b4:12 -:4 | -:8 e5:4 d5:4 | a4:12 -:4 | -:8 g5:8 | d5:8 b4:4 -:4 |"},
        {41, "b4:12 -:4 | d5:8 b4:8 | e5:12 -:4 | e5:8 -:8 | b4:12 -:4 | d5:8 b4:8 | d5:8 e5:8 | b4:12 -:4 |"}}), BREATH, {{17, 0}, {41, -0.6f}});
    song.mix(flute, -21.5f, 0.5f, 0.15f);

    Tape harp = song.play("harp", song.figure({{17, "8...c...8...c..."}, {25, "..8.c.8...8.c.8."}, {32, ""}, {41, "..8.c.8.c.8.c.8."},
        {48, ""}}, 52), HARP);
    echo(harp, song.seconds(0.75), 0.35f, 0.3f);
    song.mix(harp, -27, 0.4f, 0.3f);

    song.mix(song.play("drops", song.tune({{8, NAME}, {24, NAME}, {39, "b5:4 a5:4 e5:4 d5:4 |"}}), GLASS), -24, 0.6f, 0.2f);

    Tape pad = song.play("pad", song.chords({{1, "=---------------"}}, 52, 71, 3), WARM_PAD);
    filter(pad, Pass::high, 150);
    song.mix(pad, -26.5f, 0.5f);

    song.finish(arguments[2], -16, {.seconds = 2.6f, .delay = 0.03f, .low = 220, .high = 5000});
}
