// "Cipher", in the menus: F sharp minor, and a pulse that spells the name of the game in Morse code, over and over, every
// five bars. Whoever knows it, hears it; for all others it is a rhythm that never quite repeats.
#include "players.h"

int main(int, char** arguments) {
    Song song(70, 32, 3, {{1, "F#m7 E D6 A"}, {5, "F#m7 E D6 A F#m7 E Bm7 E"}, {13, "D6 A Bm7 F#m7 D6 A E E"}, {21, "F#m7 E D6 A F#m7 E D6 E"},
        {29, "D6 E F#m7 F#m7"}});
    song.loose = 0.003;
    song.dynamics = {{1, -0.5f}, {5, 0}, {13, 0}, {21, 0.5f}, {32.5f, -0.5f}};

    const std::string z = "8--.8--.8.8...", e = "8...", l = "8.8--.8.8...", v = "8.8.8.8--...", a = "8.8--...", r = "8.8--.8...", i = "8.8...",
        n = "8--.8.........";
    Tape code = song.play("code", song.figure({{1, z + e + l + v + a + r + i + n}}, 54), CHIP_PULSE, {{1, -2.5f}, {13, -1.2f}, {21, -2},
        {29, -1}});
    echo(code, song.seconds(0.75), 0.4f, 0.35f);
    song.mix(code, -26, 0.4f, -0.2f);

    const std::string text = "c#5:8 b4:2 a4:6 | b4:6 a4:2 g#4:8 | ";
    Tape glass = song.play("glass", song.tune({
        {5, text + "a4:4 b4:2 d5:4 f#5:6 | e5:6 d5:2 c#5:8 | " + text + "b4:4 c#5:2 d5:6 f#5:4 | b4:12 -:4 |"},
        {21, "c#5:8 b4:2 a4:6 | b4:6 a4:2 g#4:4 e4:4 | f#4:4 a4:2 b4:4 d5:6 | c#5:12 -:4 | " + text +
             "a4:4 b4:2 d5:4 f#5:6 | e5:12 -:4 |"}}), GLASS, 0.8f);
    echo(glass, song.seconds(1.5), 0.3f, 0.2f);
    song.mix(glass, -20, 0.45f, 0.05f);

    song.mix(song.play("breath", song.tune({
        {13, "-:4 f#5:4 e5:2 d5:6 | c#5:8 b4:2 a4:6 | -:4 d5:4 c#5:2 b4:6 | a4:8 c#5:8 | -:4 f#5:4 e5:2 d5:6 | e5:6 d5:2 c#5:8 | "
             "b4:8 d5:4 e5:4 | g#4:12 -:4 |"}}), BREATH, 0.2f), -21, 0.5f, 0.1f);
    Tape name = song.play("name", song.tune({
        {4, NAME}, {20, NAME},
        {29, "f#5:4 e5:4 d5:8 | e5:4 d5:2 c#5:2 b4:8 | c#5:4 b4:4 a4:8 | " + NAME}}), GLASS);
    echo(name, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(name, -23.5f, 0.6f, 0.2f);

    lay_carpet(song, {{1, "=---------------"}}, {{1, 2000}, {13, 6000}, {21, 3500}}, -27);
    song.mix(song.play("keys", song.chords({{5, "4-------....3---"}, {13, "4---3---4---3---"},
        {21, "4-------....3---"}}, 54, 71, 3), LANTERN_KEYS), -26, 0.4f, 0.3f);
    song.mix(song.play("bass", song.figure({{1, "1---------------"}, {5, "1-------5------- 1-------5---3---"},
        {13, "1-----1-5-----8- 1-----1-5---3->-"},
        {21, "1-------5-----1- 1-------5---3---"}}, 33), ROUND_BASS, -0.2f), -22);
    song.mix(song.play("kick", song.beats({{5, "7......."}, {13, ""}, {21, "7.......7....4.."}, {29, ""}}), SOFT_KICK), -27);
    song.mix(song.play("ticks", song.beats({{1, "2.2.3.2.2."}, {13, "3.22."}, {21, "2.2.3.2.2."}}), HAT), -34, 0.3f, 0.3f);
    song.finish(arguments[2], IN_MENUS, {.seconds = 3.2f, .delay = 0.03f, .low = 240, .high = 5000});
}
