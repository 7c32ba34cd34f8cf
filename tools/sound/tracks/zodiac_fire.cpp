// The trials of fire: the chant of the stars, shouted by driven saws over a drum that runs ahead.
#include "zodiac.h"

int main(int, char** arguments) {
    Song song(132, 56, 3, {{1, CIRCLE}, {25, "D E F#m F#m D E C#m C#7"}, {33, CIRCLE}, {41, "D D E E F#m F#m C#m C#7"},
        {49, CIRCLE}});
    song.dynamics = {{1, -0.5f}, {9, 0}, {25, -0.5f}, {33, 0.5f}, {40.9f, 0.5f}, {41, -2}, {48, -0.5f}, {49, 0.5f}, {56.5f, 0}};

    const Notes kick = song.beats({{1, "9..9..9.9..9..9."}, {8, "9..9..9.9.9.9999"}, {9, "9.....9.9..9...."}, {24, "9...9...9.9.9999"},
        {25, "9...9...9...9..."}, {32, "9...9..."}, {33, "9..9..9.9..9..9."}, {41, "8..............."}, {47, "8...8...8...8..."},
        {48, "8.8.8.8.88888888"}, {49, "9..9..9.9..9..9."}});
    song.mix(song.play("kick", kick, KICK), -21.5f);
    song.mix(song.play("snare", song.beats({{5, "....7.......7..."}, {8, "....7...7.7.8899"}, {9, "....9..2....9..3"}, {24, "....9...7.7.8899"},
        {25, "....8.......8..."}, {32, "....8...7.7.8899"}, {33, "....9..3.3..9..3"}, {41, ""}, {47, "4.4.5.5.5.5.6.6."}, {48, "6.6.7.7.88889999"},
        {49, "....9..3.3..9..3"}}), SNARE), -24, 0.15f);
    song.mix(song.play("toms", song.beats({{1, "7..6..7.5..6..5."}, {9, ""}, {33, "..5..5....5..5.5"}, {41, "....5..5....5.5."}, {48, ""},
        {49, "..5..5....5..5.5"}}), TOM), -26, 0.25f, 0.25f);
    song.mix(song.play("hat", song.beats({{9, "4.3.4.34"}, {41, ""}, {49, "43344334"}}), HAT), -36, 0.05f, -0.2f);
    song.mix(song.play("crash", {{8 * 4, 4, 0, 0.8f}, {32 * 4, 4, 0, 0.9f}, {48 * 4, 4, 0, 1}}, CRASH), -33, 0.3f);

    Tape bass = song.play("bass", song.figure({{1, "1.1.1.1.1.1.1.1."}, {9, "1.111.111.111.5."}, {25, "1.1.8.1.1.1.8.>."},
        {33, "1.111.111.111.8."}, {41, "1---------------"}, {48, "1.1.1.1.11111111"}, {49, "1.111.111.118.>."}}, 30), NIGHT_BASS, {{1, -0.8f},
        {9, 0}, {41, -0.5f}, {49, 0.3f}});
    song.duck(bass, kick, 0.4f, 0.12);
    song.mix(bass, -21);
    Tape guitar = song.play("embers", song.chords({{9, "7-------7---7---"}, {25, "7-.7-.7-.7-.7---"}, {33, "8-------8---8---"}, {41, ""},
        {49, "8-------8-.8-.8-"}}, 54, 71, 3), steady(DRIVEN_LEAD), -0.6f);
    filter(guitar, Pass::bell, 450, 0, -4);
    song.mix(guitar, -25.5f, 0.15f, -0.3f);

    Tape lead = song.play("lead", song.tune({{9, CHANT + ASKING + CHANT + RISING},
        {33, CHANT + RISING}, {49, CHANT + "c#5:6 e5:2 f#5:8 | e5:6 d5:2 c#5:6 -:2 | d5:4 f#5:4 d5:4 b4:4 | g#4:4 c#5:8 -:4 |"}}), DRIVEN_LEAD, 0.3f);
    echo(lead, song.seconds(0.75), 0.3f, 0.2f);
    song.mix(lead, -20, 0.25f, 0.1f);
    song.mix(song.play("call", moved(song.tune({{1, CHANT + ASKING}}), -12), DRIVEN_LEAD), -21, 0.25f, -0.1f);

    Tape choir = song.play("choir", song.chords({{25, "8-----7-----6---"}, {33, ""}, {41, "=---------------"}}, 57, 77, 4), CHOIR, 0.4f);
    sing(choir);
    song.mix(choir, -24.5f, 0.45f);
    Tape sparks = song.play("sparks", song.tune({{24, NAME}, {41, "a5:4 f#5:4 d5:8 | -:16 | g#5:4 e5:4 b4:8 | -:16 | a5:4 f#5:4 c#5:8 | -:16 | "
        "g#5:4 e5:4 c#5:8 | -:16 |"}}), GLASS);
    echo(sparks, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(sparks, -23, 0.5f, 0.2f);
    song.finish(arguments[2], IN_ROUNDS, {.seconds = 1.9f, .delay = 0.02f, .low = 280, .high = 5500});
}
