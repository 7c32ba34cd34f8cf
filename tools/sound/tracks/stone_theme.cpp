// "Stone", in the game: toms and a chant of two notes in E phrygian. Nothing else is carved here; a reed once finds a third
// and a fourth note, and is answered.
#include "players.h"

int main(int, char** arguments) {
    Song song(102, 48, 0, {
        {1, "Em"}, {9, "Em Em F Em Em Em Dm Em"}, {17, "Em F Em Dm Em F G Em"}, {25, "Em Em F Em Am F Dm Em"},
        {33, "Am Am Em Em F F Em Em"}, {41, "Em Em F Em Am F Dm Em"},
    });
    song.loose = 0.007;
    song.dynamics = {{1, 0}, {9, 0}, {17, -0.5f}, {25, 0}, {32.5f, 0}, {33, -1.5f}, {40, -1}, {41, 0.5f}, {48.5f, 0}};

    const Notes drum = song.beats({{1, "9.....6.9......."}, {8, "9.....6.9...7.7."}, {9, "9.....6.9..6...."}, {24, "9...7...9.7.7788"},
        {25, "9..6..6.9..6..6."}, {32, "9..............."}, {33, "7..............."}, {40, "5...6...7.7.8889"}, {41, "9..6..6.9..6..66"}});
    song.mix(song.play("drum", drum, BIG_DRUM), -20.5f, 0.25f);
    Notes toms = song.beats({{1, "....5.5.....5.55"}, {9, "..4.6.55..4.6.5."}, {17, "6.44.6446.44.64."}, {24, "6.44.6446.6.7788"},
        {25, "..456.55..456.55"}, {32, "....6..."}, {33, "........4..4..4."}, {41, "5.456.555.456.55"}});
    for (size_t i = 0; i < toms.size(); ++i) toms[i].pitch = float(i % 3 ? i % 5 == 1 ? 5 : 0 : 3);   // three skins, tuned to the chant
    song.mix(song.play("toms", toms, TOM), -22.5f, 0.3f, 0.1f);
    song.mix(song.play("stones", song.beats({{5, "....6.......6..3"}, {17, "..5..5....5..5.."}, {25, "....6..3....6..3"}, {33, "....5..........."},
        {41, "..3.6..3..3.6..3"}}), WOOD), -29.5f, 0.5f, -0.3f);
    song.mix(song.play("bones", song.beats({{9, "5.3.5.3."}, {25, "53335333"}, {33, "3...4..."}, {41, "53335333"}}), SHAKER), -33, 0.2f, 0.3f);
    song.mix(song.play("claps", song.beats({{25, "............7..."}, {32, ""}, {41, "....7.......7..."}}), CLAP), -28, 0.5f);

    Tape bass = song.play("bass", song.figure({{1, "1---------------"}, {9, "1--.1--.....1-1-"}, {17, "1-----1-1-----1-"},
        {25, "1--.1--.1--.1-5-"}, {32, "1---------------"}, {33, "1---------------"}, {41, "1--.1--.1--.1-5-"}}, 33), DEEP_BASS, 0.8f);
    song.mix(bass, -21);

    const std::string deep = "e4:4 e4:2 e4:2 f4:2 e4:4 -:2 | e4:4 e4:2 e4:2 g4:2 e4:4 -:2 | f4:4 f4:2 f4:2 a4:2 f4:4 -:2 | e4:10 -:6 | ";
    const Notes chant = song.tune({
        {9, deep + "e4:4 e4:2 e4:2 f4:2 e4:4 -:2 | g4:4 g4:2 g4:2 b4:2 g4:4 -:2 | f4:4 f4:2 f4:2 d4:2 f4:4 -:2 | e4:10 -:6 |"},
        {25, deep + "a4:4 a4:2 a4:2 c5:2 a4:4 -:2 | a4:4 a4:2 a4:2 f4:2 a4:4 -:2 | f4:4 f4:2 f4:2 d4:2 f4:4 -:2 | e4:10 -:6 |"},
        {41, deep + "a4:4 a4:2 a4:2 c5:2 a4:4 -:2 | a4:4 a4:2 c5:2 a4:2 f4:4 -:2 | f4:4 f4:2 a4:2 f4:2 d4:4 -:2 | e4:10 -:6 |"}});
    Tape men = song.play("chant", chant, CHOIR, 0.3f);
    Tape low = song.play("low", moved(chant, -12), CHOIR);
    sing(men), sing(low);
    song.mix(men, -19.5f, 0.4f, -0.1f);
    song.mix(low, -22.5f, 0.4f, 0.15f);
    Tape women = song.play("answer", moved(chant, 12, 40 * 4), BREATH, -0.3f);
    song.mix(women, -24.5f, 0.5f, 0.2f);

    Tape reed = song.play("reed", song.tune({
        {17, "b4:6 e5:2 d5:2 b4:4 -:2 | c5:6 a4:2 f4:4 -:4 | g4:4 b4:2 d5:2 e5:4 b4:4 | a4:6 f4:2 d4:4 -:4 | b4:6 e5:2 g5:2 e5:4 -:2 | "
            "f5:6 c5:2 a4:4 -:4 | b4:4 d5:2 g5:2 d5:4 b4:4 | e5:10 -:6 |"},
        {33, "-:8 e5:8 | c5:6 a4:2 e4:8 | -:8 g4:8 | b4:12 -:4 | -:8 a4:8 | c5:6 f5:2 c5:8 | -:8 b4:8 | g4:12 -:4 |"}}), REED_PIPE, 0.2f);
    echo(reed, song.seconds(1), 0.35f, 0.25f);
    song.mix(reed, -20.5f, 0.5f, 0.05f);

    Tape drips = song.play("drips", song.tune({{8, NAME}, {24, NAME}, {40, NAME}, {33, "b5:2 -:14 | -:16 | -:4 e5:2 -:10 | -:16 | "
        "a5:2 -:14 |"}}), GLASS);
    echo(drips, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(drips, -24.5f, 0.7f, -0.2f);

    Tape drone = song.play("drone", song.chords({{1, "=---------------"}}, 52, 71, 3), CELLO, -0.6f);
    filter(drone, Pass::high, 150);
    song.mix(drone, -27.5f, 0.5f);

    song.finish(arguments[2], -16, {.seconds = 3.2f, .delay = 0.03f, .low = 230, .high = 4500});
}
