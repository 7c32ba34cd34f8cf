// "Warez", in the menus: a terminal at night. A drone, a fan, glass trills that answer each other, and the riff of the day
// somewhere behind three doors.
#include "players.h"

int main(int, char** arguments) {
    Song song(76, 32, 2, {{1, "Bm7 Bm7 G6 A6"}, {9, "Bm7 Bm7 G6 A6 Bm7 Bm7 Em7 F#m7"}, {17, "G6 G6 Em7 Em7 G6 A6 F#m7 F#m7"},
        {25, "Bm7 Bm7 G6 A6 Bm7 Bm7 Em7 F#m7"}});
    song.dynamics = {{1, -0.5f}, {9, 0}, {17, -0.5f}, {25, 0.5f}, {32.5f, -0.5f}};

    const std::string trill = "f#5:1 e5:1 f#5:1 e5:1 f#5:4 ";
    Tape glass = song.play("glass", song.tune({
        {1, "-:16 | -:4 " + trill + "-:4 | -:16 | -:4 e5:1 c#5:1 e5:1 c#5:1 a4:8 | -:16 | -:4 " + trill + "d5:4 | -:16 | "
            "-:8 b5:2 a5:2 e5:2 d5:2 |"},
        {9, "f#4:6 b4:6 -:4 | f#4:4 d5:8 -:4 | g4:4 b4:4 d5:8 | c#5:10 -:6 | f#4:6 b4:6 -:4 | d5:4 f#5:8 -:4 | e5:4 d5:4 b4:8 | "
            "c#5:4 a4:8 -:4 |"},
        {25, "f#4:6 b4:6 -:4 | " + trill + "d5:4 -:4 | g4:4 b4:4 d5:8 | e5:1 c#5:1 e5:1 c#5:1 e5:6 -:6 | f#4:6 b4:6 -:4 | " + trill + "b4:4 -:4 | "
            "e5:4 d5:4 b4:8 | a4:4 f#4:8 -:4 |"}}), GLASS, 1);
    echo(glass, song.seconds(0.75), 0.45f, 0.3f);
    song.mix(glass, -20.5f, 0.5f);

    Tape breath = song.play("breath", song.tune({{17, "-:4 d5:12 | b4:8 g4:8 | -:4 e5:12 | d5:8 b4:8 | -:4 d5:4 g5:8 | e5:8 c#5:8 | a4:8 c#5:8 | "
        "f#4:12 -:4 |"}}), BREATH);
    echo(breath, song.seconds(1.5), 0.3f, 0.2f);
    song.mix(breath, -21.5f, 0.5f, 0.1f);

    Tape riff = song.play("riff", song.figure({{9, "1-1.8.1- 3.1.5-8. 1-1.5.8- ..3-4-5-"}, {17, ""}, {25, "1-1.8.1- 3.1.5-8. 1-1.5.8- ..3-4-5-"}},
        47), ACID_BASS, {{9, -1.2f}, {16, -0.2f}, {25, -1}, {32, 0}});
    filter(riff, Pass::low, 900);
    echo(riff, song.seconds(0.75), 0.5f, 0.4f);
    song.mix(riff, -28, 0.7f, -0.3f);

    Tape keys = song.play("typing", song.beats({{1, "3.4.2... 5.33.4.. ..2.3.4. ........"}}), WOOD);
    filter(keys, Pass::high, 1200);
    song.mix(keys, -33, 0.4f, 0.35f);
    song.mix(song.play("fan", {{0, 62, 0, 0.8f}, {60, 66, 0, 0.8f}}, RAIN, 0.2f), -35.5f, 0.1f);

    lay_carpet(song, {{1, "=---------------"}}, {{1, 3000}, {9, 4500}, {17, 8000}, {25, 4500}}, -28);
    song.mix(song.play("drone", song.figure({{1, "1---------------"}, {9, "1-------5-------"}, {17, "1---------------"},
        {25, "1-------5-----1-"}}, 35), ROUND_BASS, -0.4f), -22);
    song.mix(song.play("kick", song.beats({{9, "6.......6......."}, {17, ""}, {25, "6.......6....4.."}}), SOFT_KICK), -28);
    song.finish(arguments[2], -16, {.seconds = 3.4f, .delay = 0.03f, .low = 230, .high = 5000});
}
