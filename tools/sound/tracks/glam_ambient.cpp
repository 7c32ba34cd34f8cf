// "Glam", in the menus: backstage. Somebody has found the piano; the stomp is down to two fingers on the lid, and the crowd
// is only a memory behind the curtain.
#include "players.h"

int main(int, char** arguments) {
    Song song(86, 36, 3, {{1, "A D A D,E"}, {5, "A D A E A D F#m7,D E"}, {13, "D A E F#m7 D A Bm7 E"}, {21, "A D A E A D F#m7,D E,A"},
        {29, "D A E F#m7 D A Bm7 E9sus4"}});
    song.swing = 0.3;
    song.loose = 0.01;
    song.dynamics = {{1, -1}, {5, 0}, {13, -0.5f}, {21, 0.5f}, {29, -0.5f}, {36.5f, -1}};

    const std::string boots = "a4:2 c#5:2 e5:6 c#5:2 a4:4 | f#4:2 a4:2 d5:6 a4:2 f#4:4 | a4:2 c#5:2 e5:6 c#5:2 e5:4 | b4:6 g#4:2 e4:8 | ";
    Tape piano = song.play("piano", song.tune({{5, boots + "c#5:2 e5:2 a5:6 e5:2 c#5:4 | d5:2 f#5:2 a4:6 f#5:2 d5:4 | c#5:4 a4:4 f#4:4 a4:4 | "
        "b4:10 -:6 |"},
        {21, boots + "c#5:2 e5:2 a5:6 e5:2 c#5:4 | d5:2 f#5:2 a4:6 f#5:2 d5:4 | c#5:4 a4:4 f#5:4 d5:4 | b4:4 g#4:4 a4:8 |"}}), FELT_PIANO, 0.8f);
    song.mix(piano, -19.5f, 0.3f);

    const std::string words = "f#4:4 a4:4 d5:8 | c#5:6 a4:2 e4:8 | g#4:4 b4:4 e5:8 | ";
    Tape crowd = song.play("crowd", song.tune({{13, words + "c#5:12 -:4 | f#4:4 a4:4 d5:8 | c#5:4 e5:4 a4:8 | b4:4 d5:4 f#5:8 | "
        "e5:12 -:4 |"}}), CHOIR);
    sing(crowd);
    song.mix(crowd, -20.5f, 0.7f);

    Tape guitar = song.play("guitar", song.tune({{29, "-:4 f#5:4 d5:4 a4:4 | c#5:12 -:4 | -:4 e5:4 b4:4 g#4:4 | a4:12 -:4 | -:4 f#5:4 d5:4 a4:4 | "
        "e5:12 -:4 | -:4 f#5:4 d5:4 b4:4 | -:16 |"}}), NYLON, 0.8f);
    song.mix(guitar, -20.5f, 0.4f, 0.2f);
    song.mix(song.play("name", song.tune({{4, "-:8 b5:2 a5:2 e5:2 -:2 |"}, {20, "-:8 b5:2 a5:2 e5:2 -:2 |"},
        {36, SLOW_NAME}}), GLASS), -23.5f, 0.6f, -0.2f);

    song.mix(song.play("left hand", song.chords({{1, "5-----4-5---4---"}, {13, "5---------------"}, {21, "5-----4-5---4---"},
        {29, "5-------4-------"}}, 53, 70, 3), FELT_PIANO), -25.5f, 0.3f, -0.25f);
    lay_carpet(song, {{1, "=---------------"}}, {{1, 2000}, {13, 4500}, {21, 3000}}, -28.5f);
    song.mix(song.play("bass", song.figure({{1, "1-------5-----1-"}, {13, "1---------------"}, {21, "1-----1-5-----1-"},
        {29, "1-------5-------"}}, 33), UPRIGHT), -21);
    song.mix(song.play("stomp", song.beats({{1, "7.......7......."}, {13, ""}, {21, "7.......7......."}}), SOFT_KICK), -26);
    song.mix(song.play("lid", song.beats({{1, "....5.......5..3"}, {13, ""}, {21, "....5.......5..3"}}), RIM), -31, 0.4f, 0.2f);
    song.mix(song.play("brush", song.beats({{5, "2.2.4.2.2.2.4.2."}, {13, "....3..."}, {21, "2.2.4.2.2.2.4.2."}}), BRUSH), -30, 0.3f, -0.1f);
    song.mix(song.play("shaker", song.beats({{1, "..2...3."}, {21, "2.3.2.32"}}), SHAKER), -34, 0.2f, 0.3f);
    song.finish(arguments[2], -16, {.seconds = 2.4f, .delay = 0.03f, .low = 250, .high = 5500});
}
