// "Warez", in the game: one riff in B minor, and a filter that tells the story. It starts muffled behind a door, opens,
// screams once, and closes again; twice a thin voice says something over it.
#include "players.h"

int main(int, char** arguments) {
    Song song(132, 56, 2, {
        {1, "Bm"}, {17, "Bm Bm G A"}, {25, "Bm7 Bm7 G A Bm7 Bm7 Em F#m"},
        {33, "G G Em Em G G A F#7"}, {41, "Bm Bm D A Bm Bm G A"}, {49, "Bm7 Bm7 G A Bm7 Bm7 Em F#m"},
    });
    song.loose = 0.001;
    song.dynamics = {{1, -3.5f}, {8, -2}, {9, -1}, {17, 0}, {25, 0}, {32.5f, 0}, {33, -3.5f}, {40, -1.5f}, {41, 0}, {49, 0.5f}, {56, 0}};

    const Notes kick = song.beats({{1, "9...9...9...9..."}, {32, "9...9..."}, {33, ""}, {37, "7......."}, {40, "8...8...8.8.8888"},
        {41, "9...9...9...9..."}, {48, "9...9...9......."},
        {49, "9...9...9...9..5"}});
    song.mix(song.play("kick", kick, KICK), -21.5f);
    song.mix(song.play("clap", song.beats({{1, ""}, {9, "....8.......8..."}, {33, ""}, {40, "....5.5.5.5.6789"}, {41, "....8.......8..."},
        {48, "....8.......8.78"}, {49, "....8.......8..3"}}),
        CLAP), -25, 0.2f);
    song.mix(song.play("hat", song.beats({{1, ""}, {5, "..5...5."}, {9, "3.533.53"}, {33, "....4..."}, {37, "4.4.4.4."},
        {41, "33533353"}}), HAT), -37, 0.05f, 0.15f);
    song.mix(song.play("open hat", song.beats({{17, "..6...6."}, {33, ""}, {41, "..6...6."}}), OPEN_HAT), -37, 0.05f, 0.1f);
    song.mix(song.play("rim", song.beats({{13, "...5..5...5..5.."}, {33, "...4........4..."}, {41, "...5..5...5..5.."}}), RIM), -34, 0.3f, -0.3f);
    song.mix(song.play("riser", {{38 * 4, 8, 0, 0.8f}, {22 * 4, 8, 0, 0.5f}}, RISER), -35, 0.3f);
    song.mix(song.play("crash", {{16 * 4, 4, 0, 0.8f}, {40 * 4, 4, 0, 1}}, CRASH), -34, 0.3f);

    const std::string riff = "1-1.8.1- 3.1.7-8. 1-1.5.8- ..3-4-5-";
    Tape acid = song.play("acid", song.figure({{1, riff}, {33, "1-------5------- 8-------5-------"}, {40, "1.1.1.1.1.1.1.1."},
        {41, riff}}, 35), ACID_BASS,
        {{1, -1.4f}, {9, -0.6f}, {16.8f, 0.6f}, {17, -0.3f}, {25, 0.3f}, {32, 1.1f}, {33, -0.8f}, {40, 0}, {40.9f, 1.8f}, {41, 0.7f}, {46, 1.5f},
            {49, 0.8f}, {56, -0.4f}});
    song.duck(acid, kick, 0.5f, 0.14);
    echo(acid, song.seconds(0.75), 0.25f, 0.1f, 600);
    song.mix(acid, -20.5f, 0.06f);
    song.mix(song.play("sub", song.figure({{1, ""}, {9, "..1-..1-..1-..1-"}, {33, "1---------------"},
        {41, "..1-..1-..1-..1-"}}, 28), DEEP_BASS), -24);

    Tape pad = song.play("pad", song.chords({{1, ""}, {9, "=---------------"}}, 57, 76, 3), WARM_PAD, 0.3f);
    filter(pad, Pass::high, 300);
    filter(pad, Pass::low, {{9, 900}, {25, 4000}, {33, 6000}, {41, 2500}, {56, 5000}});
    song.duck(pad, kick, 0.7f, 0.3);
    song.mix(pad, -27, 0.4f);

    const std::string words = "f#4:6 b4:6 a4:4 | f#4:10 -:6 | g4:4 b4:4 d5:6 -:2 | c#5:8 e5:4 -:4 | ";
    Tape voice = song.play("voice", song.tune({
        {25, words + "f#4:6 b4:6 d5:4 | f#5:10 -:6 | e5:4 g5:4 e5:4 b4:4 | c#5:4 a4:2 f#4:6 -:4 |"},
        {33, "-:8 d5:4 b4:4 | g4:12 -:4 | -:8 e5:4 b4:4 | g4:12 -:4 | -:8 d5:4 b4:4 | d5:6 e5:2 g5:4 -:4 | e5:8 c#5:8 | a#4:10 -:6 |"},
        {49, words + "f#4:6 b4:6 d5:4 | f#5:6 e5:2 d5:4 -:4 | e5:4 g5:4 e5:4 b4:4 | c#5:4 a4:2 f#4:6 -:4 |"}}), HORIZON_LEAD, -0.3f);
    echo(voice, song.seconds(0.75), 0.45f, 0.3f);
    song.mix(voice, -21, 0.35f);

    Tape glass = song.play("terminal", song.tune({{16, NAME}, {24, NAME}, {48, NAME},
        {41, "-:6 f#5:2 d5:2 b4:2 -:4 | -:16 | -:6 f#5:2 d5:2 a4:2 -:4 | -:16 | -:6 f#5:2 d5:2 b4:2 -:4 | -:16 | -:6 g5:2 d5:2 b4:2 -:4 |"}}),
            GLASS);
    echo(glass, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(glass, -24, 0.4f, 0.2f);

    song.finish(arguments[2], -16, {.seconds = 1.8f, .delay = 0.02f, .low = 300, .high = 5500});
}
