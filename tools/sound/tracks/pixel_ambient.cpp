// "Pixel", in the menus: fireflies in G major. The one on the left still asks, the one on the right still answers, but they
// have moved closer and whisper.
#include "players.h"

int main(int, char** arguments) {
    Song song(80, 36, 1, {{1, "G D/F# Em7 C"}, {5, "G D/F# Em7 C G D Am7 D"}, {13, "Em7 C G D Em7 C Am7 D"}, {21, "G D/F# Em7 C G D C,D G"},
        {29, "C D Bm7 Em7 C D G G"}});
    song.loose = 0.003;
    song.dynamics = {{1, -1}, {5, 0}, {13, -0.5f}, {21, 0.5f}, {29, -0.5f}, {36.5f, -1}};

    Tape left = song.play("left", song.tune({{5, "d5:4 b4:4 g4:4 b4:4 | -:16 | e5:4 d5:4 b4:8 | -:16 | d5:4 b4:4 g5:8 | -:16 | e5:4 c5:4 a4:8 |"},
        {21, "d5:4 b4:4 g4:4 b4:4 | -:16 | e5:4 d5:4 b4:8 | -:16 | d5:4 b4:4 g5:8 | -:16 | e5:4 c5:4 a4:4 f#4:4 | g4:10 -:6 |"}}), CHIP_PULSE,
            -1.4f);
    echo(left, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(left, -21, 0.35f, -0.3f);
    Tape right = song.play("right", song.tune({{6, "-:4 f#5:4 d5:4 a4:4 | -:16 | -:4 g5:4 e5:4 c5:4 | -:16 | -:4 f#5:4 d5:8 | -:16 | "
        "-:4 a4:4 d5:8 |"}, {22, "-:4 f#5:4 d5:4 a4:4 | -:16 | -:4 g5:4 e5:4 c5:4 | -:16 | -:4 f#5:4 d5:8 |"}}), CHIP, -1.6f);
    echo(right, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(right, -21, 0.35f, 0.3f);

    Tape both = song.play("both", song.tune({
        {13, "b4:6 e5:6 g5:4 | e5:8 c5:8 | b4:6 d5:6 g4:4 | a4:12 -:4 | b4:6 e5:6 g5:4 | g5:4 e5:4 c5:8 | c5:6 e5:6 a4:4 | "
            "d5:12 -:4 |"}}), MUSIC_BOX, 0.3f);
    echo(both, song.seconds(1.5), 0.3f, 0.2f);
    song.mix(both, -20, 0.45f);

    Notes flies;                                   // they light up where they like
    Dice dice{11};
    const Notes tones = song.figure({{1, "8ac8acf8"}}, 69);
    for (size_t i = 0; i < tones.size(); ++i) if (dice() > 0.72f) flies.push_back(tones[i]);
    Tape glow = song.play("fireflies", flies, GLASS);
    echo(glow, song.seconds(0.75), 0.45f, 0.4f);
    song.mix(glow, -27, 0.6f, 0.1f);
    Tape name = song.play("name", song.tune({{20, NAME}, {29, "-:4 g5:4 e5:4 c5:4 | f#5:8 a4:8 | -:4 f#5:4 d5:4 b4:4 | e5:8 g4:8 | "
        "-:4 g5:4 e5:4 c5:4 | f#5:8 a5:8 | g5:12 -:4 | " + NAME}}), CHIP, -1.8f);
    echo(name, song.seconds(0.75), 0.45f, 0.35f);
    song.mix(name, -22, 0.45f);

    song.mix(song.play("roll", rolled(song.chords({{1, "....4-------...."}, {13, "..4-------......"},
        {21, "....4-------...."}}, 57, 76, 3), 1 / 8.), CHIP_ARPEGGIO, -2), -29, 0.4f, -0.1f);
    lay_carpet(song, {{1, "=---------------"}}, {{1, 2500}, {13, 5000}, {21, 3000}}, -28);
    song.mix(song.play("bass", song.figure({{1, "1---------------"}, {5, "1-----1-5-------"}, {13, "1-------5-----1-"}, {21, "1-----1-5-----1-"},
        {29, "1---------------"}}, 35), CHIP_BASS, -1.6f), -22);
    song.mix(song.play("kick", song.beats({{5, "6.......5......."}, {13, ""}, {21, "6.......5....4.."}, {29, ""}}), SOFT_KICK), -27);
    song.mix(song.play("crickets", song.beats({{1, "2233.... ........ ..2233.. ........"}}), CHIP_HAT), -35, 0.4f, 0.35f);
    song.finish(arguments[2], -16, {.seconds = 2.4f, .delay = 0.03f, .low = 250, .high = 5500});
}
