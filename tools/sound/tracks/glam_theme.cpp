// "Glam", in the game: glam rock in A major, in phrases of twelve bars. A guitar begins alone; then come stomps, claps
// and a singing crowd. Sixteenths are shuffled eighths here, so one written bar sounds like two (126 beats a minute).
#include "players.h"

int main(int, char** arguments) {
    const std::string twelve = "A A D A E,D A,E";
    Song song(63, 28, 3, {{1, "E,D A,E"}, {3, twelve}, {9, twelve}, {15, "D,A E,A D,A Bm,E"}, {19, twelve}, {25, "D,A E,A D,E A,E"}});
    song.swing = 0.33;
    song.dynamics = {{1, -0.5f}, {3, 0}, {15, -2}, {18, -1}, {19, 0.5f}, {25, 0.5f}, {28.8f, 0}};

    const Notes kick = song.beats({{2, "........9...9..."}, {3, "9...9...9...9..."}, {8, "9...9...9......."}, {9, "9...9...9...9..."}, {14, "9...9......."},
        {15, "8.......8......."}, {18, "8...8...8.8.8888"}, {19, "9...9...9...9.5."}, {28, "9...9...9......."}});
    song.mix(song.play("kick", kick, KICK), -21.5f);
    song.mix(song.play("snare", song.beats({{2, "..........9.7.99"}, {3, "..9...9...9...9."}, {8, "..9...9...7.7.99"},
        {9, "..9...9...9...92"}, {14, "..9...9....."}, {15, "......7.......7."}, {18, "..7...7.....7799"}, {19, "..9...9...9...92"},
        {24, "..9...9...7.7.99"}, {25, "..9...9...9...92"}}), SNARE), -24, 0.2f);
    song.mix(song.play("clap", song.beats({{2, "..........8...8."}, {3, "..8...8...8...8."}, {15, "..7...7...7...7."}}), CLAP), -25, 0.25f, 0.1f);
    song.mix(song.play("hat", song.beats({{3, "5.535.53"}, {15, "4...4..."}, {19, "5.535.53"}}), HAT), -34.5f, 0, 0.2f);
    song.mix(song.play("toms", song.beats({{2, "...........7.7.."}, {3, ""}, {8, "........7.76...."}, {9, ""}, {24, "........7.76...."},
        {25, ""}}), TOM), -27, 0.2f, -0.2f);
    song.mix(song.play("crash", {{2 * 4, 2, 0, 0.8f}, {18 * 4, 2, 0, 1}, {24 * 4, 2, 0, 0.8f}}, CRASH), -33, 0.2f);

    Tape bass = song.play("bass", song.figure({{3, "1.113.5.6.5.3.>."}, {7, "1.3.5.3.1.3.5.>."}, {8, "1.3.5.3.5.5.5..."},
        {9, "1.113.5.6.5.3.>."}, {13, "1.3.5.3.1.3.5.>."}, {15, "1---1.5.1---1.>."}, {19, "1.113.5.6.5.3.>."}, {23, "1.3.5.3.1.3.5.>."},
        {25, "1.111.1.1.111.>."}}, 33), NIGHT_BASS);
    song.duck(bass, kick, 0.35f, 0.15);
    song.mix(bass, -21.5f);

    Tape guitar = song.play("guitar", song.chords({{3, "8--.....6-8....."}, {15, "8-------8-------"},
        {19, "8--.8.6-..8.6-.."}, {28, "8--.8.6-8---...."}}, 52, 69, 3), steady(DRIVEN_LEAD), -0.4f);
    filter(guitar, Pass::bell, 450, 0, -4);
    song.mix(guitar, -25, 0.15f, -0.3f);

    const std::string brag = "a4:2 c#5:1 e5:3 c#5:1 a4:1 b4:2 c#5:1 a4:3 -:2 | -:2 e5:2 e5:1 f#5:1 e5:2 c#5:2 a4:2 -:4 | "
        "a4:2 d5:1 f#5:3 d5:1 a4:1 b4:2 d5:1 a4:3 -:2 | -:2 e5:2 e5:1 f#5:1 e5:2 c#5:2 a4:2 -:4 | ",
        bow = "b4:2 e5:1 g#5:3 e5:2 f#5:2 d5:1 a4:3 -:2 | ";
    Tape lead = song.play("lead", song.tune({{1, bow + "a4:2 c#5:2 e5:2 -:10 |"}, {3, brag + bow + "a4:2 c#5:2 e5:2 c#5:2 b4:4 g#4:2 -:2 |"},
        {9, "a4:1 c#5:1 e5:1 a5:3 e5:1 c#5:1 b4:2 c#5:1 e5:3 -:2 | -:2 e5:2 e5:1 f#5:1 e5:2 c#5:2 a4:2 -:4 | "
            "f#5:2 d5:1 a4:3 d5:1 f#5:1 a5:2 f#5:1 d5:3 -:2 | -:2 e5:2 e5:1 f#5:1 e5:2 c#5:2 a4:2 -:4 | " + bow + "a4:2 c#5:2 e5:2 -:10 |"},
        {19, brag + bow + "a4:2 c#5:2 e5:2 a5:2 g#5:4 e5:2 -:2 |"}}), DRIVEN_LEAD, 0.3f);
    echo(lead, song.seconds(0.5), 0.25f, 0.15f);
    song.mix(lead, -20, 0.2f, 0.1f);
    song.mix(song.play("twin", song.tune({{19, "-:16 | -:2 c#5:2 c#5:1 d5:1 c#5:2 a4:2 e4:2 -:4 | -:16 | "
        "-:2 c#5:2 c#5:1 d5:1 c#5:2 a4:2 e4:2 -:4 | g#4:2 b4:1 e5:3 b4:2 d5:2 a4:1 f#4:3 -:2 |"}}), DRIVEN_LEAD), -23.5f, 0.2f, 0.4f);

    const std::string words = "f#4:4 a4:4 c#5:4 a4:4 | g#4:4 b4:4 c#5:4 a4:4 | ";
    Tape crowd = song.play("crowd", song.tune({{15, words + "f#4:4 a4:4 e5:4 c#5:4 | d5:4 b4:4 b4:4 g#4:4 |"}, {25, words +
        "f#4:4 a4:4 g#4:4 b4:4 | c#5:8 b4:4 -:4 |"}}), CHOIR, 0.4f);
    sing(crowd);
    song.mix(crowd, -20, 0.4f);
    song.mix(song.play("piano", song.chords({{3, "..6...6...6...6."}, {15, "6.6.6.6.6.6.6.6."}, {19, "..6...6...6...6."},
        {25, "6.6.6.6.6.6.6.6."}}, 59, 77, 3), FELT_PIANO, 0.6f), -27, 0.15f, 0.3f);
    song.mix(song.play("name", song.tune({{14, "-:8 b5:2 a5:2 e5:2 d5:2 |"},
        {18, NAME}}), XYLOPHONE, 0.8f), -18.5f, 0.3f, -0.2f);

    song.finish(arguments[2], IN_ROUNDS, {.seconds = 1.2f, .delay = 0.02f, .low = 300, .high = 5500});
}
