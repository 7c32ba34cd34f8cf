// Sends thousands of lines of each kind, with numbers and names that never repeat, and prints what the game keeps of
// them. So it finds what a server can fill without end, or make slower with each line.
// flood [--only=WORD] [--lines=2000] [--classic]
// Texts that were laid out are kept for a while, so only the later lines count for the bytes.
#include "base/encoding.h"
#include "net/net.h"
#include "support/game_server.h"
#include "support/shots.h"
#include "ui/connect/connection.h"
#include <cstdio>
#include <malloc.h>

namespace {

constexpr int BATCHES = 12, PARTS = 4;
constexpr const char* ROUND = "startgame on 1 2 1 off 1 1 18 0 0 0 0 0 0 0 0 0 0 0 0";

// $i: a number that rises, $s: a seat, $n: a name, $b: one in base 64, $p: a poll, $m: 500 words
const std::vector<std::string> ROOM = {"error $n", "nonsense $n", "user 4 $n $n\nleave 4", "user 4 $n $n\nleave 4 #$n",
    "team $i $n", "away $i 1 $n", "typing $i", "rdy 2 3 $i:1", "specs 1 $n", "mychan $n", "topic $n", "pline 2 $n",
    "pline $i $n", "pline 2 hi\npline 2 \x02", "pline $i \x18`R02ffff00031", "pline $i \x18`Q$n\x1fhi", "pact 2 $n",
    "specpline $n hi", "privmsg Nova $n hi", "privmsg Nova Bob $n", "pmflair $n 3 de", "pmoff $n", "gmsg 2 $n",
    "pline 0 \x18`M0\npline 0 $n\npline 0 \x18`M1", "winlist p$n;10", "vschal $n", "vschalr $n declined",
    "histmsg $i 1 0 $b $b 1", "histrx $i $s $b", "achvpct $n 4", "achv $n", "mylad $n|1500|80|12", "chlad $n|$n",
    "feat 10 big $n Title", "raidnews 1 $n", "raidfell $n", "playernum $s", "pinned $n", "options $n", "chanx $n",
    "whoisr $n\x1fteam=$n", "privmsgself $n hi", "pline $s \x18`t$i|1", "pline 0 \x18`I1", "pline 0 \x18`g$i|80|1|12",
    "pline 2 \x18`K01", "mwait 1 $i $n", "lat $i", "chrules $n", "myachv $n", "myhist $n|$i", "winrank $i 9 1 $n;3",
    "winlist $m", "specs 1 $m", "myachv $m", "chanx $m", "histbegin 9\nhistmsg $i 1 0 $b $b 1\nhistend", "pollst $p",
    "startgame on 1 2 1 off 1 1 18 0 0 0 0 0 0 0 0 0 0 0 0\nendgame"};
const std::vector<std::string> PLAY = {"gb $i ffff", "sb $i $i 6", "sb 0 cs1 2", "al $i 2", "lvl $i 3", "playerlost $i",
    "user 4 $n red\nleave 4", "gmsg 2 $n", "raid $i 1000 1 2 10 20 2", "raidstats 1 $i:3:1", "achv $n"};
const std::vector<std::string> FIGHT = {"vs $i 1 60 1 2 0 0", "vsev hit $i 5", "vsfx $n 3 2000000",
    "vsfx mirror $i 2000000", "vscombo 2 $i 4", "vschar $s $n", "vscostume $s $n", "vsarena $n"};

std::string filled(const std::string& line, int number) {
    const std::string name = fmt("Made_up_%d", number);
    std::string text;
    for (size_t at = 0; at < line.size(); ++at) {
        if (line[at] != '$') text += line[at];
        else if (const char what = line[++at]; what == 'i') text += std::to_string(number);
        else if (what == 's') text += std::to_string(1 + number % 5);
        else if (what == 'p')
            text += to_base64(fmt(R"({"id": %d, "q": "%s", "opts": ["a", "b"], "counts": [1, 2]})", number, name));
        else if (what == 'm')
            for (int i = 0; i < 500; ++i) text += fmt("%d ", number * 10 + i);
        else text += what == 'b' ? to_base64(name) : name;
    }
    return text;
}

void flood(Shots& shots, MainScreen& main, const std::string& kind, const std::vector<std::string>& before) {
    GameServer server;
    for (const char* nick : {"Bob", "Cat"}) server.join(nick);
    main.connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
    shots.wait_until([] { return !Net->current_channel.empty(); });
    for (const std::string& line : before) server.send("Nova", line);
    shots.advance_ms(4000);

    const int lines = int(shots.options.number("lines", 2000));
    std::vector<double> bytes, times;
    for (int batch = 0, number = 0; batch < BATCHES; ++batch) {
        const double from = Shots::worked_ms();
        for (int part = 0; part < PARTS; ++part) {
            for (int i = 0; i < lines / PARTS; ++i, ++number)
                for (const std::string& line : split(filled(kind, number), '\n')) server.send("Nova", line);
            shots.frame();
        }
        shots.frame();
        times.push_back(Shots::worked_ms() - from);
        shots.advance_ms(3000);
        bytes.push_back(double(mallinfo2().uordblks));
    }
    std::printf("%6.0f bytes a line, %5.0f ms, later %5.0f ms: %s%s\n",
        (bytes.back() - bytes[BATCHES / 2]) / lines / (BATCHES / 2 - 1), times.front(), times.back(),
        to_json(Value(kind)).c_str(), Net->is_connected_to_server() ? "" : " (no connection)");
    std::fflush(stdout);
    Net->disconnect_from_server();
    shots.advance_ms(500);
}

}

int main(int count, char** words) {
    Shots shots(count, words);
    Settings->shell_ui = !shots.options.has("classic");
    auto& main = shots.open();
    const std::vector<std::string> fight{"vsmode 1", "vs 1 1 100 0 2 100 0", ROUND};
    const std::pair<const std::vector<std::string>&, std::vector<std::string>> all[] = {
        {ROOM, {}}, {PLAY, {ROUND}}, {FIGHT, fight}};
    for (const auto& [kinds, before] : all)
        for (const std::string& kind : kinds)
            if (shots.wants(kind)) flood(shots, main, kind, before);
}
