// "Stone", in the game: a chant of two notes in E phrygian, carved in threes. Two bars call, at first alone, the third
// belongs to the toms. A reed finds more notes, the toms take six bars for themselves, and at the end the mountain
// answers the chant, a bar late.
#include "players.h"

int main(int, char** arguments) {
    Song song(102, 48, 0, {
        {1, "Em"}, {7, "Em Em Em Em F Em Em Em Em Dm F Em"}, {19, "Am Am Em F F Em Am G F Dm Dm Em"},
        {31, "Em Em Em F F Em"}, {37, "Em Em Em Am Am F Em Em Em Dm F Em"}});
    song.loose = 0.007;
    song.dynamics = {{1, 0}, {18.9f, 0}, {19, -0.8f}, {30.9f, -0.8f}, {31, 0.5f}, {37, 0.5f}, {48.5f, 0}};

    const Notes drum = song.beats({{4, "9.....6.9....... 9.....6.9....... 9...6...9.6.6..."},
        {7, "9.....6.9..6.... 9.....6.9..6.... 9...7...9.7.7788"}, {19, "9.....6.9....... 9.....6.9..6.... 9...6...9.6.6..."},
        {31, "9..9..9.....7.7. 9..9..9.....7.7. 9..9..9.9..9..99"}, {37, "9..6..6.9..6..6. 9..6..6.9..6..6. 9.7.7...9.7.7788"}});
    song.mix(song.play("drum", drum, BIG_DRUM), -20.5f, 0.25f);
    Notes toms = song.beats({{3, "6.556.556.556666"}, {4, "....5.5.....5.55 ....5.5.....5.55 6.556.556.556666"}, {7, "..4.6.55..4.6.5. ..4.6.55..4.6.5. 7.667.6676677777"},
        {19, "..4.5.44..4.5.4. ..4.5.44..4.5.44 6.556.5565566666"}, {31, ".56.56.57.677.7. .56.56.57.677.77 .66.66.676677788"},
        {37, "5.456.555.456.55 5.456.555.456.55 8677867786778888"}});
    for (size_t i = 0; i < toms.size(); ++i) toms[i].pitch = i % 3 ? i % 5 == 1 ? 5 : 0 : 3;   // three skins, tuned to the chant
    song.mix(song.play("toms", toms, TOM), -22, 0.3f, 0.1f);
    song.mix(song.play("stones", song.beats({{4, "....6.......6..3"}, {19, "..5..5....5..5.."}, {31, "6..6..6........."},
        {37, "..3.6..3..3.6..3"}}), WOOD), -29.5f, 0.5f, -0.3f);
    song.mix(song.play("bones", song.beats({{7, "5.3.5.3."}, {19, "4.3.5.3."}, {31, "53353353"}, {37, "53335333"}}), SHAKER), -33, 0.2f, 0.3f);
    song.mix(song.play("claps", song.beats({{7, "................ ................ ....7.......7..."}, {31, "........7......."},
        {37, "....7.......7..."}}), CLAP), -28, 0.5f);

    song.mix(song.play("bass", song.figure({{4, "1---------------"}, {7, "1--.1--.....1-1-"},
        {19, "1--.1-5-3-..2-1- 1--.1-3-5-..3->- 1--.1--.....1-1-"}, {31, "1--1--1-....1-1-"},
        {37, "1--.1--.1--.1-5- 1--.1--.1-3-2->- 1--.1--.5-3-2-1-"}}, 33), DEEP_BASS, 0.8f), -21);

    const std::string call = "e4:4 e4:2 e4:2 f4:2 e4:4 -:2 | e4:4 e4:2 e4:2 f4:2 e4:4 -:2 | -:16 | ", turn = "e4:4 e4:2 e4:2 g4:2 e4:4 -:2 | "
        "f4:4 f4:2 f4:2 a4:2 f4:4 -:2 | -:16 | ",
        down = "f4:4 f4:2 f4:2 d4:2 f4:4 -:2 | f4:4 f4:2 a4:2 f4:2 f4:4 -:2 | -:16 | ", up = "a4:4 a4:2 a4:2 c5:2 a4:4 -:2 | "
            "a4:4 a4:2 a4:2 c5:2 a4:4 -:2 | -:16 | ";
    const Notes chant = song.tune({
        {1, call}, {7, call + turn + call + down},
        {31, "-:8 e4:2 -:6 | -:8 e4:2 g4:2 e4:2 -:2 | -:16 | -:8 f4:2 -:6 | -:8 f4:2 a4:2 f4:2 -:2 | -:16 |"},
        {37, call + up + call + "f4:4 f4:2 f4:2 d4:2 f4:4 -:2 | "
             "a4:4 a4:2 c5:2 a4:2 a4:4 -:2 | e4:12 -:4 |"}});
    Tape men = song.play("chant", chant, CHOIR, 0.3f), low = song.play("low", moved(chant, -12), CHOIR);
    sing(men), sing(low);
    song.mix(men, -19, 0.4f, -0.1f);
    song.mix(low, -22, 0.4f, 0.15f);
    song.mix(song.play("answer", later(moved(chant, 12, 36 * 4, 46 * 4), 4), BREATH, -0.3f), -24.5f, 0.5f, 0.2f);

    Tape reed = song.play("reed", song.tune({
        {19, "-:4 e5:4 d5:2 c5:2 b4:4 | c5:6 b4:2 a4:6 -:2 | b4:12 -:4 | -:4 f5:4 e5:2 d5:2 c5:4 | c5:6 d5:2 c5:2 a4:4 -:2 | g4:12 -:4 | "
             "-:4 e5:4 f5:2 e5:2 d5:2 c5:2 | d5:6 c5:2 b4:6 -:2 | a4:12 -:4 | -:4 f5:4 e5:2 d5:2 c5:2 d5:2 | a4:4 c5:2 a4:2 g4:2 f4:4 -:2 | "
             "e4:12 -:4 |"}}), REED_PIPE, 0.2f);
    echo(reed, song.seconds(1), 0.35f, 0.25f);
    song.mix(reed, -20.5f, 0.5f, 0.05f);

    Tape drips = song.play("drips", song.tune({{6, NAME}, {18, NAME}, {36, NAME}}), GLASS);
    echo(drips, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(drips, -24.5f, 0.7f, -0.2f);

    Tape drone = song.play("drone", song.chords({{4, "=---------------"}}, 52, 71, 3), steady(CELLO), -0.6f);
    filter(drone, Pass::high, 150);
    song.mix(drone, -27.5f, 0.5f);

    song.finish(arguments[2], IN_ROUNDS, {.seconds = 3.2f, .delay = 0.03f, .low = 230, .high = 4500});
}
