// game_server PORT TETRINET_PORT   a server to play on, on the loopback address, for an hour
// Lines on its standard input go to everybody, or to one player: "vsmode 1", "@Ann raid 900 1000 1 0 0 0 2".
#include "support/game_server.h"
#include "base/text.h"
#include <cstdio>
#include <iostream>
#include <mutex>
#include <thread>

int main(int count, char** words) {
    const auto port = [&](int i, int otherwise) { return i < count ? int(whole_number(words[i]).value_or(otherwise)) : otherwise; };
    GameServer server(port(1, Protocol::PORT_ZELVARIN), port(2, Protocol::PORT_TETRINET));
    if (!server.port() || !server.tetrinet_port()) {
        std::puts("A port is taken");
        return 1;
    }
    server.motd = {"Welcome to the test server", "Type /join #duel to play one against one"};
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
                if (line.starts_with('@')) server.send(line.substr(1, line.find(' ') - 1), std::string(Protocol::rest_after_int(line)));
                else server.send_all(line);
            typed.clear();
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    std::quick_exit(0);                                // the other thread still waits for a line
}
