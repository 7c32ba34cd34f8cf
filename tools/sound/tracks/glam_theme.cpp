// "Glam", in the game: platform boots in A major. Stomp, clap, a guitar that shows off, and a crowd that knows the words.
// Sixteenths are shuffled eighths here, so a bar of the score is two of the dance (126 beats a minute).
#include "players.h"

int main(int, char** arguments) {
    Song song(63, 28, 3, {
        {1, "A A,D A D,E"}, {5, "A A,D A D,E A A,D F#m,D E,A"}, {13, "D,A E,A D,A Bm,E"}, {17, "A A,D A D,E A A,D F#m,D E,A"},
            {25, "D,A E,A D,E A"},
    });
    song.swing = 0.33;
    song.dynamics = {{1, -0.5f}, {5, 0}, {13, -2}, {16, -1}, {17, 0.5f}, {24, 0.5f}, {25, 0}, {28.8f, 0}};

    const Notes kick = song.beats({{1, "9...9...9...9..."}, {4, "9...9...9.9....."}, {5, "9...9...9...9..."}, {12, "9...9...9......."},
        {13, "8.......8......."}, {16, "8...8...8.8.8888"}, {17, "9...9...9...9.5."}, {28, "9...9...9......."}});
    song.mix(song.play("kick", kick, KICK), -21.5f);
    song.mix(song.play("snare", song.beats({{1, "..9...9...9...9."}, {4, "..9...9.....7.99"}, {5, "..9...9...9...9."}, {12, "..9...9...7.7.99"},
        {13, "......7.......7."}, {16, "..7...7.....7799"}, {17, "..9...9...9...9."}, {24, "..9...9...7.7.99"},
        {25, "..9...9...9...9."}}), SNARE), -24, 0.2f);
    song.mix(song.play("clap", song.beats({{1, "..8...8...8...8."}, {13, "..7...7...7...7."}}), CLAP), -25, 0.25f, 0.1f);
    song.mix(song.play("hat", song.beats({{5, "5.535.53"}, {13, "4...4..."}, {17, "5.535.53"}}), HAT), -34.5f, 0, 0.2f);
    song.mix(song.play("toms", song.beats({{4, "...........7.7.."}, {5, ""}, {12, "........7.76...."}, {13, ""}, {24, "........7.76...."},
        {25, ""}}), TOM), -27, 0.2f, -0.2f);
    song.mix(song.play("crash", {{4 * 4, 2, 0, 0.8f}, {16 * 4, 2, 0, 1}, {24 * 4, 2, 0, 0.8f}}, CRASH), -33, 0.2f);

    Tape bass = song.play("bass", song.figure({{1, "1.111.1.1.111.5."}, {4, "1.111.1.5.5....."}, {5, "1.111.1.1.115.>."}, {13, "1---1.5.1---1.>."},
        {17, "1.111.1.1.115.>."}, {28, "1.111.1.1......."}}, 33), NIGHT_BASS);
    song.duck(bass, kick, 0.35f, 0.15);
    song.mix(bass, -21.5f);

    Tape guitar = song.play("guitar", song.chords({{1, "8--.8.6-..8.6-.."}, {4, "8--.8.6-8.8....."}, {5, "8--.....6-8....."},
        {13, "8-------8-------"}, {17, "8--.8.6-..8.6-.."}, {28, "8--.8.6-8---...."}}, 52, 69, 3), DRIVEN_LEAD, -0.4f);
    filter(guitar, Pass::bell, 450, 0, -4);
    song.mix(guitar, -25, 0.15f, -0.3f);

    const std::string strut = "a4:2 c#5:1 e5:3 c#5:1 a4:1 b4:2 c#5:1 a4:3 -:2 | e4:1 a4:1 c#5:2 e5:2 c#5:2 d5:2 f#5:1 d5:3 -:2 | "
        "a4:2 c#5:1 e5:3 c#5:1 a4:1 b4:2 c#5:1 e5:3 -:2 | f#5:2 e5:1 d5:3 a4:2 b4:4 e5:2 -:2 | ";
    const Notes tune = song.tune({
        {5, strut + "a4:2 c#5:1 e5:3 c#5:1 a4:1 b4:2 c#5:1 a4:3 -:2 | e4:1 a4:1 c#5:2 e5:2 c#5:2 d5:2 f#5:1 a4:3 -:2 | "
            "c#5:2 f#5:1 e5:1 c#5:2 a4:2 f#5:2 d5:2 a4:2 -:2 | g#4:2 b4:1 e5:1 b4:2 g#4:2 a4:4 -:4 |"},
        {17, strut + "e5:2 f#5:1 e5:3 c#5:1 a4:1 b4:2 c#5:1 a4:3 -:2 | e4:1 a4:1 c#5:2 e5:2 c#5:2 d5:2 f#5:1 a4:3 -:2 | "
            "c#5:2 f#5:1 e5:1 c#5:2 a4:2 f#5:2 d5:2 a4:2 -:2 | g#4:2 b4:1 e5:1 b4:2 g#4:2 a4:4 -:4 |"}});
    Tape lead = song.play("lead", tune, DRIVEN_LEAD, 0.3f);
    echo(lead, song.seconds(0.5), 0.25f, 0.15f);
    song.mix(lead, -20, 0.2f, 0.1f);
    Notes twin = song.tune({{17, "-:16 | -:8 f#4:2 a4:1 f#4:3 -:2 | -:16 | a4:2 -:1 f#4:3 -:2 g#4:4 g#4:2 -:2 | -:16 | "
        "-:8 f#4:2 a4:1 f#4:3 -:2 |"}});   // joins in where it matters
    song.mix(song.play("twin", twin, DRIVEN_LEAD), -24, 0.2f, 0.4f);

    const std::string words = "f#4:4 a4:4 c#5:4 a4:4 | g#4:4 b4:4 c#5:4 a4:4 | ";
    Tape crowd = song.play("crowd", song.tune({{13, words + "f#4:4 a4:4 e5:4 c#5:4 | d5:4 b4:4 b4:4 g#4:4 |"}, {25, words +
        "f#4:4 a4:4 g#4:4 b4:4 | e5:4 c#5:4 a4:4 -:4 |"}}), CHOIR, 0.4f);
    sing(crowd);
    song.mix(crowd, -20, 0.4f);
    song.mix(song.play("piano", song.chords({{1, ""}, {5, "..6...6...6...6."}, {13, "6.6.6.6.6.6.6.6."}, {17, "..6...6...6...6."},
        {25, "6.6.6.6.6.6.6.6."}}, 59, 77, 3), FELT_PIANO, 0.6f), -27, 0.15f, 0.3f);
    song.mix(song.play("name", song.tune({{4, "-:11 b5:1 a5:1 e5:1 d5:2 |"}, {16, NAME}}), XYLOPHONE), -23.5f, 0.3f, -0.2f);

    song.finish(arguments[2], -16, {.seconds = 1.2f, .delay = 0.02f, .low = 300, .high = 5500});
}
