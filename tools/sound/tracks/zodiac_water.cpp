// The trials of water: glass carries the chant of the stars, and every note leaves rings. Under it the tide comes in, a
// little higher each time.
#include "zodiac.h"

int main(int, char** arguments) {
    Song song(96, 40, 3, {{1, "F#m7 F#m7 D6 E F#m7 A6 Bm7 C#m7"}, {17, "D6 D6 A6 A6 Bm7 Bm7 E E"}, {25, "F#m7 F#m7 D6 E F#m7 A6 Bm7 C#m7"}});
    song.swing = 0.08;
    song.dynamics = {{1, -0.5f}, {9, 0}, {17, -1}, {25, 0}, {33, 0.5f}, {40.5f, 0}};

    const Notes kick = song.beats({{1, "7.........5....."}, {9, "8.....5...7....."}, {17, "6..............."}, {25, "8.....5...7..5.."}});
    song.mix(song.play("kick", kick, SOFT_KICK), -22.5f);
    song.mix(song.play("snare", song.beats({{9, "....6.......6..2"}, {17, ""}, {24, "........4.4.5.66"},
        {25, "....7..2....7..2"}}), BRUSH), -25.5f, 0.3f);
    Tape drops = song.play("drops", song.beats({{1, "6..5..4...6..5.."}, {17, "6.......  ..4....."}, {25, "6..5..4.5.6..5.4"}}), WATER_DROP);
    echo(drops, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(drops, -31, 0.4f, 0.3f);
    song.mix(song.play("foam", song.beats({{1, "3.2.4.2."}, {9, "32224222"}, {17, "3...4..."}, {25, "32224223"}}), SHAKER), -33, 0.2f, -0.25f);
    Notes tide;
    for (int bar = 0; bar < 40; bar += 4) tide.push_back({bar * 4., 9, 0, 0.5f + 0.012f * float(bar)});
    song.mix(song.play("tide", tide, RAIN, -0.5f), -36, 0.3f);

    Tape glass = song.play("glass", song.tune({{1, "f#4:6 g#4:2 a4:8 | c#5:12 -:4 | a4:6 b4:2 d5:8 | b4:12 -:4 | c#5:6 b4:2 a4:8 | e5:12 -:4 | "
        "d5:6 c#5:2 b4:8 | g#4:12 -:4 |"}, {9, CHANT + RISING},
        {25, CHANT + ASKING + CHANT + "c#5:6 e5:2 f#5:8 | e5:6 d5:2 c#5:6 -:2 | d5:4 f#5:4 b4:8 | g#4:12 -:4 |"}}), GLASS, 1);
    echo(glass, song.seconds(0.75), 0.4f, 0.28f);
    song.mix(glass, -19.5f, 0.4f);
    song.mix(song.play("deep voice", song.tune({{9, BELOW}, {25, BELOW + BELOW}}), CELLO, -0.2f), -24.5f, 0.45f, -0.25f);

    Tape voice = song.play("siren", song.tune({{17, "f#4:4 a4:4 d5:8 | f#5:6 e5:2 d5:8 | e5:8 c#5:8 | a4:12 -:4 | f#4:4 b4:4 d5:8 | "
        "f#5:6 d5:2 b4:8 | e5:8 b4:8 | g#4:12 -:4 |"}}), CHOIR, 0.5f);
    sing(voice);
    song.mix(voice, -19.5f, 0.6f, 0.05f);

    Tape waves = song.play("waves", song.figure({{1, "1.5.8.a.c.a.8.5."}, {17, "1.5.8.c.f.c.8.5."},
        {25, "158a c8a5 8ac8 a85."}}, 49), HARP, 0.2f);
    echo(waves, song.seconds(0.5), 0.35f, 0.25f);
    song.mix(waves, -25, 0.4f, 0.25f);
    song.mix(song.play("name", song.tune({{16, NAME}, {24, "-:8 b5:2 a5:2 e5:2 d5:2 |"}}), MARIMBA), -20, 0.5f, -0.2f);
    lay_carpet(song, {{1, "=---------------"}}, {{1, 1500}, {9, 3500}, {17, 6000}, {25, 3000}, {33, 7000}}, -27);
    song.mix(song.play("bass", song.figure({{1, "1-------5---..>-"}, {17, "1---------------"}, {25, "1-----1-5---..>-"}}, 33), ROUND_BASS), -21);
    song.finish(arguments[2], IN_ROUNDS, {.seconds = 3.2f, .delay = 0.035f, .low = 240, .high = 5200});
}
