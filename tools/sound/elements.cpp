// The zodiac trials: the chant of the ritual as fire, earth, air and water tell it. Each has its own pace, players and way
// between the verses; chords and tune are the same.
#include "tracks/players.h"
#include <cstring>

namespace {
// Verses from bar 9, 25 and 41 on; the second climbs, the last comes home.
Notes chant(const Song& song) {
    const std::string call = "f#4:6 g#4:2 a4:8 | c#5:6 b4:2 a4:6 -:2 | a4:6 b4:2 d5:4 a4:4 | b4:10 g#4:4 -:2 | ";
    return song.tune({{9, call + "c#5:6 b4:2 a4:8 | e5:6 d5:2 c#5:6 -:2 | d5:6 c#5:2 b4:8 | g#4:12 -:4 |"},
        {25, call + "c#5:6 e5:2 f#5:8 | e5:6 d5:2 c#5:6 -:2 | d5:6 e5:2 f#5:8 | e5:12 -:4 |"},
        {41, call + "c#5:6 e5:2 f#5:8 | e5:6 d5:2 c#5:6 -:2 | d5:8 g#4:8 | f#4:12 -:4 |"}});
}

void sing_name(Song& song) {                       // D E A B, falling
    Tape glass = song.play("name", song.tune({{24, "-:4 b5:2 a5:2 e5:2 d5:2 c#5:4 |"}, {38, "-:4 b5:2 a5:2 e5:2 d5:6 |"}}), GLASS);
    echo(glass, song.seconds(0.75), 0.45f, 0.35f);
    song.mix(glass, -23.5f, 0.5f, 0.15f);
}

void fire(Song& song) {                            // it leaps from one thing to the next
    const Notes kick = song.beats({{1, "9..9..9.9..9..9."}, {8, "9...9...9.9.9.9."}, {9, "9...9...9...9..5"}, {33, "8..............."}, {40, "8.8.8.8.8888...."},
        {41, "9...9...9...9..5"}, {48, "9...9...9......."}});
    song.mix(song.play("kick", kick, KICK), -22);
    song.mix(song.play("snare", song.beats({{1, ""}, {8, "....5...5.6.7788"}, {9, "....9..2....9..2"}, {24, "....9...5.6.7788"}, {25, "....9..2.2..9..3"}, {33, ""},
        {40, "4.4.5.5.66778899"}, {41, "....9..2.2..9..3"}, {48, "....9...5.6.7.8."}}), SNARE), -23.5f, 0.15f);
    song.mix(song.play("hat", song.beats({{1, "5.3.5.3."}, {9, "6353635363536.35"}, {33, "4..............."}, {41, "6353635363536353"}}), HAT), -37, 0.05f, 0.15f);
    song.mix(song.play("crash", {{8 * 4, 4, 0, 0.8f}, {24 * 4, 4, 0, 0.8f}, {40 * 4, 4, 0, 1}}, CRASH), -33, 0.3f);
    Tape bass = song.play("bass", song.figure({{1, "1..1..1.1..1..8."}, {9, "1.11.11.1.118.>."}, {33, "1-------5-------"}, {41, "1.11.11.1.118.>."}}, 30), NIGHT_BASS,
        {{1, -0.6f}, {9, 0}, {33, -0.8f}, {40, 0}});
    song.duck(bass, kick, 0.45f, 0.15);
    song.mix(bass, -21);
    Tape lead = song.play("lead", chant(song), DRIVEN_LEAD);
    filter(lead, Pass::low, 6000);
    song.mix(lead, -20.5f, 0.3f);
    Tape sparks = song.play("sparks", song.figure({{1, "8.c.8a.c8.f.c.a."}, {9, ""}, {17, "8acf8acf cafc8ac8"}, {25, ""}, {41, "8.c.a.8.c.8.a.c."}}, 54), GLINT,
        {{1, -0.5f}, {8, 0.5f}, {17, -0.3f}, {24, 1}, {41, 0}});
    echo(sparks, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(sparks, -26, 0.25f, 0.2f);
    song.mix(song.play("stabs", song.chords({{1, ""}, {5, "7..5..5........."}, {9, ""}, {17, "7..5..5...7....."}, {33, ""}, {41, "7..........5..5."}}, 57, 76, 3), BRASS), -26.5f, 0.3f, -0.2f);
    Tape solo = song.play("solo", song.tune({{33, "f#5:8 d5:8 | a4:12 -:4 | c#5:8 e5:8 | a4:12 -:4 | b4:8 d5:8 | f#4:12 -:4 | e5:8 g#4:8 | c#5:12 -:4 |"}}), HORIZON_LEAD);
    song.mix(solo, -21.5f, 0.4f);
}

void earth(Song& song) {                           // it is in no hurry
    song.mix(song.play("drum", song.beats({{1, "9.......6..5...."}, {9, "9.....5.8......."}, {24, "9...7...8.8.8.8."}, {25, "9..5..5.8....55."}, {33, "7..............."},
        {41, "9..5..5.8....55."}}), BIG_DRUM), -20.5f, 0.25f);
    song.mix(song.play("toms", song.beats({{1, "....5.4.....5.44"}, {9, ""}, {17, "....5.4...5.5.44"}, {33, ""}, {41, "....5.4...5.5.44"}}), TOM), -25, 0.25f, -0.25f);
    song.mix(song.play("wood", song.beats({{1, ""}, {5, "..4...3.4...3.3."}, {33, ""}, {41, "..4...3.4.3.3.3."}}), WOOD), -33, 0.3f, 0.25f);
    song.mix(song.play("shaker", song.beats({{1, "....5......."}, {9, "3...5...3...5.33"}, {33, "....3..........."}, {41, "3.335.3.3.335.33"}}), SHAKER), -31, 0.3f, -0.1f);
    song.mix(song.play("bass", song.figure({{1, "1-------1---5---"}, {33, "1---------------"}, {41, "1---1-5-1---5->-"}}, 30), DEEP_BASS, 0.6f), -20.5f);
    const Notes verse = chant(song);
    song.mix(song.play("lead", verse, CELLO, 1), -19.5f, 0.4f, -0.1f);
    song.mix(song.play("second", moved(verse, -12, 24 * 4), BRASS), -24.5f, 0.4f, 0.25f);
    song.mix(song.play("marimba", song.figure({{1, "8..c..8.a..8..c."}, {9, "8.....c.....8..."}, {17, "8.ca8.c.8.ca8.f."}, {25, "8..c..8.a..8..c."}, {33, ""}, {41, "8.ca8.c.8.ca8.f."}}, 50),
        MARIMBA), -23, 0.3f, 0.2f);
    song.mix(song.play("string", song.tune({{33, "d4:8 f#4:8 | d5:12 -:4 | c#5:8 a4:8 | e4:12 -:4 | f#4:8 b4:8 | d5:12 -:4 | c#5:8 g#4:8 | e4:12 -:4 |"}}), LONG_STRING), -20, 0.5f, 0.1f);
}

void air(Song& song) {                             // hardly there, and everywhere
    song.mix(song.play("kick", song.beats({{1, ""}, {9, "7.....5...6....."}, {33, ""}, {41, "7.....5...6..4.."}}), SOFT_KICK), -25);
    song.mix(song.play("hands", song.beats({{1, ""}, {5, "..3...4...3...43"}, {9, "..3.5..3..3.5.33"}, {33, ""}, {41, "..3.5.33..3.5.33"}}), HAND_DRUM), -27, 0.3f, 0.25f);
    song.mix(song.play("shaker", song.beats({{1, "3.2.4.2.3.2.4.22"}, {9, "3242324232423242"}, {33, "3.......3......."}, {41, "3242324232423242"}}), SHAKER), -35, 0.2f, -0.2f);
    song.mix(song.play("bass", song.figure({{1, "1---------------"}, {9, "1-----..5-1-..>-"}, {33, "1---------------"}, {41, "1-----..5-1-..>-"}}, 33), ROUND_BASS), -21.5f);
    const Notes verse = chant(song);
    song.mix(song.play("lead", verse, BREATH, 0.6f), -19.5f, 0.45f);
    song.mix(song.play("second", moved(verse, 12, 24 * 4), MUSIC_BOX), -25.5f, 0.5f, -0.35f);
    Tape harp = song.play("harp", song.figure({{1, "58acfca8 58acfca8"}, {9, "5.8.a.c.f.c.a.8."}, {17, "58acfca8 8acfjfca"}, {25, "5.8.a.c.f.c.a.8."}, {33, "1...5...8...a..."}, {41, "58acfca8"}}, 45), HARP);
    echo(harp, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(harp, -23.5f, 0.4f, 0.2f);
    Tape voices = song.play("voices", song.tune({{33, "d5:16 | f#5:12 -:4 | e5:16 | c#5:12 -:4 | d5:16 | b4:12 -:4 | g#4:8 c#5:8 | e5:12 -:4 |"}}), CHOIR);
    sing(voices);
    song.mix(voices, -21, 0.6f);
}

void water(Song& song) {                           // waves of three under a beat of four
    song.mix(song.play("kick", song.beats({{1, "7..............."}, {9, "7.......5......."}, {25, "7.....4.5......."}, {33, ""}, {41, "7.....4.5......."}}), SOFT_KICK), -25);
    song.mix(song.play("brush", song.beats({{1, ""}, {9, "....4.......4..2"}, {33, ""}, {41, "....5..2....5..2"}}), BRUSH), -31, 0.4f);
    song.mix(song.play("drops", song.beats({{1, "5.........3..... ......4........."}, {33, "....4........3.. ..3............."}, {41, "5.........3..... ......4........."}}), WATER_DROP),
        -30, 0.6f, -0.3f);
    song.mix(song.play("bass", song.figure({{1, "1---------------"}, {9, "1-----1-----5---"}, {33, "1---------------"}, {41, "1-----1-----5->-"}}, 33), ROUND_BASS), -21.5f);
    const Notes verse = chant(song);
    Tape lead = song.play("lead", verse, GLASS, 0.3f);
    echo(lead, song.seconds(0.75), 0.35f, 0.25f);
    song.mix(lead, -19, 0.45f);
    song.mix(song.play("second", moved(verse, -12, 24 * 4), LANTERN_KEYS), -24, 0.4f, -0.2f);
    Tape waves = song.play("waves", song.figure({{1, "1.5.8.a.5.8.a.c. 8.a.c.f.c.a.8.5."}, {33, "1..5..8..a..c..."}, {41, "1.5.8.a.5.8.a.c. 8.a.c.f.c.a.8.5."}}, 45), HARP, {{1, -0.3f}, {17, 0.3f}, {33, 0}});
    echo(waves, song.seconds(0.75), 0.4f, 0.3f);
    song.mix(waves, -23.5f, 0.5f, 0.2f);
    song.mix(song.play("cello", song.tune({{17, "c#4:16 | f#4:16 | f#4:16 | e4:12 -:4 | a4:16 | c#5:12 -:4 | b4:8 d5:8 | c#5:12 -:4 |"},
        {33, "f#4:8 a4:8 | d5:12 -:4 | c#5:8 a4:8 | e4:12 -:4 | f#4:8 b4:8 | d5:12 -:4 | c#5:8 g#4:8 | e4:12 -:4 |"}}), CELLO, 0.6f), -21, 0.5f, -0.1f);
}

constexpr struct { const char* name; double tempo; void (*play)(Song&); } ELEMENTS[] = {{"fire", 126, fire}, {"earth", 96, earth}, {"air", 112, air}, {"water", 100, water}};
}

int main(int, char** arguments) {
    const auto& element = *std::ranges::find_if(ELEMENTS, [&](auto& element) { return std::strstr(arguments[1], element.name); });
    Song song(element.tempo, 48, 3, {{1, "F#m F#m D E F#m A Bm C#m"}, {33, "D D A A Bm Bm C#m C#m"}, {41, "F#m F#m D E F#m A Bm,C#m F#m"}});
    song.dynamics = {{1, -2}, {8, -1}, {9, 0}, {17, -1}, {25, 0}, {32.5f, 0}, {33, -3.5f}, {40, -2}, {41, 0.5f}, {48.5f, 0.5f}};
    element.play(song);
    sing_name(song);
    lay_carpet(song, {{1, "=---------------"}}, {{1, 1500}, {9, 3500}, {17, 2000}, {25, 4000}, {33, 6000}, {41, 5000}}, -28);
    song.finish(arguments[2], -16, {.seconds = 2.6f, .delay = 0.03f, .low = 250, .high = 5000});
}
