// lone_host PORT [pure|classic|2.0] [relaxed] [srs]   the built-in host without a player of its own, on the loopback
// address, for an hour
#include "base/frame_loop.h"
#include "base/text.h"
#include "net/net_server.h"
#include <algorithm>
#include <cstdio>
#include <thread>

int main(int count, char** words) {
    const std::vector<std::string> rules(words + std::min(count, 2), words + count);
    const auto has = [&](const char* rule) { return std::find(rules.begin(), rules.end(), rule) != rules.end(); };
    NetServer server;
    server.configure(has("srs"),
        has("pure")      ? "pure"
        : has("classic") ? "classic"
                         : "2.0",
        has("relaxed") ? "relaxed" : "fast");
    server.log_line.connect(&server, [](const std::string& line) {
        std::puts(line.c_str());
        std::fflush(stdout);
    });
    if (!server.start(count > 1 ? int(whole_number(words[1]).value_or(0)) : Protocol::PORT_ZELVARIN, "127.0.0.1"))
        return 1;
    const auto end = std::chrono::steady_clock::now() + std::chrono::hours(1);
    while (std::chrono::steady_clock::now() < end) {
        run_frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
}
