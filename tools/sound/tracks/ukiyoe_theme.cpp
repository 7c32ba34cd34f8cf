// "Ukiyo-e", in the game: five tones and a big drum, like a brush that draws one line again and again. The line begins
// alone; then the drum walks with it, and ends as a wave.
#include "players.h"

int main(int, char** arguments) {
    Song song(96, 48, 1, {
        {1, "Em7 G6 Asus4 Em7 Asus4 Asus4 Dsus2 Em7"},      // brush
        {9, "G6 G6 Em7 Em7 Asus4 Asus4 Dsus2 Dsus2"},    // mist
        {17, "Em7 G6 Asus4 Em7 Em7 G6 Dsus2 Em7"},       // walk
        {25, "G6 G6 Em7 Em7 Asus4 Asus4 Dsus2 Bm7"},     // wind
        {33, "Em7 G6 Asus4 Em7 Em7 G6 Dsus2 Em7"},       // wave
        {41, "Em7 G6 Asus4 Em7 G6 Dsus2 Em7 Em7"},       // it breaks, and runs out
    });
    song.loose = 0.008;
    song.dynamics = {{1, 1}, {9, 0.5f}, {17, -0.5f}, {25, -0.5f}, {33, 0}, {46.9f, 0.5f}, {47, 0}, {48.5f, 0.5f}};

    const Notes drum = song.beats({{5, "8............... ................"}, {9, "6..............."}, {16, "5...5...6...7.8."},
        {17, "9.........6....."}, {24, "9.......7.7.8888"}, {25, "9...5.6...6.5..."}, {32, "9...5.6.7.7.8899"},
        {33, "9..55.6.9.6.5.55"}, {46, "9...9...9.9.9999"}, {47, "9..............."}, {48, ""}});
    song.mix(song.play("drum", drum, BIG_DRUM), -20.5f, 0.25f);
    song.mix(song.play("toms", song.beats({{17, "....4..4....4..."}, {25, "..4.5.44..4.5.4."}, {33, "..4.5.44.54.5.45"},
        {47, ""}}), TOM), -27, 0.3f, 0.3f);
    song.mix(song.play("wood", song.beats({{5, "............5... ................"}, {9, "................ ............4..."},
        {17, "....5.......5..."}, {25, "....5..3....5..."}, {33, "....5..3..5.5..3"}, {47, "........7......."},
        {48, "6...5..4.3.2222."}}), WOOD), -30, 0.5f, -0.3f);
    song.mix(song.play("shaker", song.beats({{17, "4...3..."}, {25, "4.224.22"}, {33, "42324232"}, {47, ""}}), SHAKER), -35, 0.2f, 0.2f);

    song.mix(song.play("bass", song.figure({{5, "1--------------- ................"}, {9, "1---------------"}, {17, "1-------5-----1-"},
        {25, "1---1-.15---1-5-"}, {33, "1-.11-.15-.15-8-"}, {47, "1---------------"}, {48, ""}}, 33), DEEP_BASS, 0.5f), -22);

    const std::string line = "e4:2 b4:6 -:2 a4:2 b4:2 d5:2 | d5:4 b4:4 g4:4 -:4 | ",
        swell = "e4:2 b4:6 -:2 a4:2 b4:2 d5:2 | d5:4 e5:2 d5:2 b4:2 g4:4 -:2 | a4:2 e5:4 d5:2 e5:2 d5:2 a4:4 | b4:6 g4:2 e4:4 -:4 | ";
    const Notes drawing = song.tune({
        {1, line + "a4:2 e5:6 d5:2 a4:4 -:2 | b4:8 -:8 | a4:2 e5:10 -:4 | -:16 | a4:2 e5:4 d5:2 a4:4 -:4 |"},
        {17, line + "a4:2 e5:6 d5:2 a4:4 -:2 | b4:8 -:8 | " + line + "a4:2 d5:4 e5:2 a4:4 -:4 | e4:8 -:8 |"},
        {33, swell + "e5:2 g5:6 e5:2 d5:2 b4:2 g4:2 | d5:4 g5:4 b4:4 g4:4 | a4:2 d5:4 e5:2 d5:2 a4:4 -:2 | e4:8 -:8 | " + swell +
            "d5:2 g5:4 d5:2 b4:2 g4:4 -:2 | a4:2 d5:4 e5:2 d5:2 a4:4 -:2 | e4:12 -:4 |"}});
    Tape strings = song.play("string", drawing, LONG_STRING);
    echo(strings, song.seconds(1.5), 0.25f, 0.18f);
    song.mix(strings, -18.5f, 0.35f, -0.1f);
    song.mix(song.play("octave", moved(drawing, -12, 32 * 4), LONG_STRING), -22, 0.3f, 0.25f);

    Tape flute = song.play("flute", song.tune({
        {9, "-:8 d5:8 | g5:8 e5:4 -:4 | -:8 e5:4 d5:4 | b4:12 -:4 | -:8 e5:8 | d5:8 a4:4 -:4 |"},
        {25, "d5:6 e5:2 g5:8 | e5:4 d5:4 b4:8 | b4:4 e5:6 d5:2 b4:4 | g4:10 -:6 | a4:4 d5:4 e5:8 | e5:2 d5:2 a4:10 -:2 | a4:4 d5:4 e5:6 a4:2 | "
            "b4:10 -:6 |"},
        {41, "b4:12 -:4 | d5:8 b4:8 | e5:12 -:4 | e5:8 -:8 | d5:12 -:4 | d5:8 e5:8 | b4:12 -:4 |"}}), BREATH, {{9, 0}, {41, -0.6f}});
    song.mix(flute, -21, 0.5f, 0.15f);

    Tape harp = song.play("harp", song.figure({{9, "8.......c......."}, {17, "8...c...8...c..."}, {25, "..8.c.8...8.c.8."},
        {33, "..8.c.8.c.8.c.8."}, {47, ""}}, 52), HARP);
    echo(harp, song.seconds(0.75), 0.35f, 0.3f);
    song.mix(harp, -27, 0.4f, 0.3f);
    song.mix(song.play("drops", song.tune({{8, NAME}, {15, "b5:4 a5:4 e5:4 d5:4 |"}, {48, NAME}}), GLASS), -24, 0.6f, 0.2f);

    Tape pad = song.play("pad", song.chords({{5, "=---------------"}}, 52, 71, 3), WARM_PAD);
    filter(pad, Pass::high, 150);
    song.mix(pad, -26.5f, 0.5f);

    song.finish(arguments[2], IN_ROUNDS, {.seconds = 2.6f, .delay = 0.03f, .low = 220, .high = 5000});
}
