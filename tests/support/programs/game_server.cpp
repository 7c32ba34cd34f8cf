// game_server PORT TETRINET_PORT   a server to play on, on the loopback address, for an hour
// Bea and Cid are always in its lobby, and Rex waits for fights in #pugiloxbot: they get ready when somebody else does,
// lose after a while and answer.
// Lines on its standard input go to everybody, or to one player: "vsmode 1", "@Ann raid 900 1000 1 0 0 0 2".
#include "base/frame_loop.h"
#include "net/protocol_line.h"
#include "support/game_server.h"
#include "base/text.h"
#include <cstdio>
#include <iostream>
#include <mutex>
#include <thread>

namespace {

const std::vector<std::string> GUESTS = {"Bea", "Cid", "Rex"};

bool is_guest(const std::string& nick) { return std::find(GUESTS.begin(), GUESTS.end(), nick) != GUESTS.end(); }

void play_along(GameServer& server, const std::string& nick, const std::string& line) {
    if (is_guest(nick)) return;
    const Protocol::Words words(line);
    if (line == "ready 1")
        for (size_t i = 0; i < GUESTS.size(); ++i) {
            server.act(GUESTS[i], line);
            after_ms(&server, 45'000 + 20'000 * int(i), [&server, i] { server.act(GUESTS[i], "playerlost $"); });
        }
    if (const std::string to(words[1]); words[0] == "privmsg" && is_guest(to))
        after_ms(&server, 1500, [&server, nick, to] { server.say(to, "/msg " + nick + " Good to hear from you!"); });
}

}

int main(int count, char** words) {
    const auto port = [&](int i, int otherwise) {
        return i < count ? int(whole_number(words[i]).value_or(otherwise)) : otherwise;
    };
    GameServer server(port(1, Protocol::PORT_ZELVARIN), port(2, Protocol::PORT_TETRINET));
    if (!server.port() || !server.tetrinet_port()) {
        std::puts("A port is taken");
        return 1;
    }
    server.motd = {"Welcome to the test server", "Type /join #duel to play one against one"};
    server.rooms["lobby"].topic = "Cup on Sunday";
    server.rooms["pugiloxbot"] = {.versus = true, .count = 3, .lines = {"vslobby 2"}};
    for (const std::string& guest : GUESTS) {
        server.add_profile(guest, guest == "Bea" ? 1640 : 1390);
        server.join(guest, guest == "Rex" ? "pugiloxbot" : "lobby");
    }
    server.say("Bea", "Who plays a round?");
    server.on_line = [&](const std::string& nick, const std::string& line) {
        play_along(server, nick, line);
        return false;
    };
    std::printf("127.0.0.1, ports %d and %d\n", server.port(), server.tetrinet_port());
    std::fflush(stdout);

    std::mutex lock;
    std::vector<std::string> typed;
    std::thread([&] {
        for (std::string line; std::getline(std::cin, line);) {
            const std::lock_guard guard(lock);
            typed.push_back(line);
        }
    }).detach();
    const auto end = std::chrono::steady_clock::now() + std::chrono::hours(1);
    while (std::chrono::steady_clock::now() < end) {
        run_frame();
        {
            const std::lock_guard guard(lock);
            for (auto& line : typed)
                if (line.starts_with('@'))
                    server.send(line.substr(1, line.find(' ') - 1), std::string(Protocol::rest_after_int(line)));
                else server.send_all(line);
            typed.clear();
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    std::quick_exit(0);   // the other thread still waits for a line
}
