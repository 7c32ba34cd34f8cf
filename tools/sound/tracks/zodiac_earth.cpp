// The trials of earth: the chant of the stars, as low as it goes, between drums that shake the floor.
#include "zodiac.h"

int main(int, char** arguments) {
    Song song(92, 40, 3, {{1, CIRCLE}, {17, "D D A A Bm Bm C#m C#m"}, {25, CIRCLE}});
    song.dynamics = {{1, 0}, {9, 0}, {17, -1}, {25, 0}, {33, 0.5f}, {40.5f, 0}};

    const Notes drum = song.beats({{1, "9.....9...7....."}, {8, "9...9...9.9.9999"}, {9, "9..7..9...7..7.."}, {16, "9...9...9.9.9999"},
        {17, "9...............  ........7......."}, {24, "7...8...8.8.9999"}, {25, "9..7..9...7..7.."}, {32, "9...9...9.9.9999"},
        {33, "9.77..9.7.7..7.7"}});
    song.mix(song.play("drum", drum, BIG_DRUM), -19.5f, 0.25f);
    song.mix(song.play("toms", song.beats({{1, "..5.6...5...6.55"}, {9, "..556...5.5.6.55"}, {17, "....4.......4.44"}, {25, "..556...5.5.6.55"},
        {33, "5.5565.55.5.6555"}}), TOM), -24.5f, 0.3f, 0.2f);
    song.mix(song.play("stones", song.beats({{1, "....6.......6..."}, {9, "....6..4....6..4"}, {17, "....5..........."},
        {25, "....6..4..4.6..4"}}), WOOD), -30, 0.4f, -0.3f);
    song.mix(song.play("gravel", song.beats({{1, "4.3.5.3."}, {17, "3...4..."}, {25, "43335333"}}), SHAKER), -33, 0.15f, 0.3f);
    song.mix(song.play("clap", song.beats({{9, "............7..."}, {17, ""}, {25, "....7.......7..."}}), CLAP), -27, 0.4f);

    song.mix(song.play("bass", song.figure({{1, "1--1--1---1---5-"}, {17, "1---------------"}, {25, "1--1--1---1---5-"},
        {33, "1--1--18--1--58-"}}, 30), DEEP_BASS, 0.8f), -21);

    const Notes chant = song.tune({{1, CHANT + ASKING + CHANT + RISING}, {25, CHANT + ASKING + CHANT + "c#5:6 e5:2 f#5:8 | e5:6 d5:2 c#5:6 -:2 | "
        "d5:8 f#5:8 | e5:4 c#5:8 -:4 |"}});
    song.mix(song.play("horns", chant, BRASS, 0.2f), -20, 0.35f, 0.1f);
    Tape men = song.play("men", moved(chant, -12), CHOIR, 0.3f);
    sing(men);
    song.mix(men, -21.5f, 0.45f, -0.15f);

    Tape cello = song.play("roots", song.tune({{17, "f#4:8 a4:8 | d5:6 c#5:2 a4:8 | c#5:8 e5:8 | a4:12 -:4 | d5:8 b4:8 | f#4:6 a4:2 b4:8 | "
        "e4:8 g#4:8 | c#5:12 -:4 |"}}), CELLO, 1);
    song.mix(cello, -20.5f, 0.5f);
    song.mix(song.play("crystal", song.tune({{8, "-:8 b5:2 a5:2 e5:2 -:2 |"}, {17, "-:12 a5:4 | -:16 | -:12 e5:4 | -:16 | -:12 f#5:4 | -:16 | "
        "-:8 b5:2 a5:2 e5:2 -:2 |"}}), GLASS, 0.4f), -24, 0.7f, 0.25f);
    Tape ground = song.play("ground", song.chords({{1, "=---------------"}}, 54, 73, 3), steady(CELLO), -0.5f);
    filter(ground, Pass::high, 160);
    song.mix(ground, -27, 0.4f);
    song.finish(arguments[2], IN_ROUNDS, {.seconds = 3, .delay = 0.03f, .low = 230, .high = 5000});
}
