// "Abyss", in the menus: whales. One sings alone; then two voices slide towards each other through B minor, meet on a
// tone, and sink; far above, light still moves on the water.
#include "players.h"

int main(int, char** arguments) {
    Song song(52, 24, 2, {{1, "Bm7 G6 Em7 F#m7 Bm7 G6 A6 F#m7"}, {9, "G6 D6 Em7 Bm7 Bm7 G6 A6 F#m7"}, {17, "Bm7 G6 Em7 F#m7 Bm7 G6 F#m7 Bm7"}});
    song.loose = 0.02;
    song.dynamics = {{1, -0.5f}, {5, 0}, {9, 0}, {17, 0.5f}, {24.5f, -0.5f}};

    const Instrument whale = analog({.wave = &SAW, .voices = 3, .detune = 9, .width = 0.4f, .level = {0.3f, 1, 0.9f, 0.7f}, .cutoff = 1300,
        .follow = 0.4f,
        .sweep = 0.8f, .contour = {0.4f, 2, 0.5f, 0.5f}, .vibrato = 0.2f, .glide = 0.5f});
    const std::string song_of_whales = "f#4:6 b4:10 | d5:6 b4:10 | ";
    Tape first = song.play("first", song.tune({
        {1, song_of_whales + "e5:8 b4:8 | a4:12 -:4 | " + song_of_whales + "c#5:8 e5:8 | c#5:12 -:4 |"},
        {17, "f#4:6 b4:10 | d5:6 b4:4 d5:6 | e5:8 g5:8 | e5:4 c#5:8 -:4 | " + song_of_whales + "a4:8 c#5:8 | b4:12 -:4 |"}}), whale);
    song.mix(first, -19, 0.55f, -0.15f);
    Tape second = song.play("second", song.tune({
        {9, "d5:8 b4:8 | a4:12 -:4 | g4:8 e5:8 | d5:12 -:4 | " + song_of_whales + "e5:8 c#5:8 | a4:12 -:4 |"}, {17, "d4:16 | g4:16 | e4:16 | "
            "f#4:12 -:4 | f#4:16 | g4:16 | f#4:16 | f#4:12 -:4 |"}}), whale, {{9, 0.3f}, {17, -0.6f}});
    song.mix(second, -23, 0.6f, 0.25f);

    Tape light = song.play("light", song.figure({{3, "....8..c........ ..........a....."}, {9, "..8...c...a....."},
        {17, "....8..c........ ..........a..f.."}}, 62), GLASS, 0.8f);
    echo(light, song.seconds(0.75), 0.5f, 0.45f);
    song.mix(light, -26, 0.7f, 0.1f);
    Tape name = song.play("name", song.tune({{8, NAME}, {16, NAME}}), GLASS);
    echo(name, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(name, -24.5f, 0.7f);
    Notes bubbles;
    Dice dice{3};
    for (double beat = 10; beat < 94; beat += 5 + 2 * dice()) for (int i = 0; i < 4; ++i) bubbles.push_back({beat +
        i * 0.13, 0.3, float(i * 2), 0.5f - 0.08f * float(i)});
    song.mix(song.play("bubbles", bubbles, WATER_DROP), -34, 0.6f, 0.35f);
    song.mix(song.play("surf", {{8, 40, 0, 0.8f}, {44, 52, 0, 0.8f}}, RAIN, 0.3f), -36, 0.2f);

    lay_carpet(song, {{3, "=---------------"}}, {{1, 1200}, {5, 3500}, {9, 5500}, {17, 2500}}, -26.5f);
    Tape harp = song.play("harp", song.figure({{9, "1---5---8---c---"}, {17, "1-------8-------"}}, 45), HARP);
    echo(harp, song.seconds(1), 0.35f, 0.3f);
    song.mix(harp, -26, 0.5f, 0.2f);
    song.mix(song.play("deep", song.figure({{3, "1---------------"}}, 35), ROUND_BASS, -0.2f), -21, 0.1f);
    song.finish(arguments[2], IN_MENUS, {.seconds = 4.8f, .delay = 0.05f, .low = 220, .high = 4500});
}
