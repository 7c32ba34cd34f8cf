// The player's records in the whole game, on a server whose lines the test writes. `told` holds what the player was
// told.
#pragma once
#include "game/replay.h"
#include "support/online_fixture.h"
#include "ui/frame/toasts.h"
#include "ui/records/records.h"

using Lines = std::vector<std::string>;

struct RecordsTest : OnlineTest {
    RecordsTest() {
        server.on_line = [](auto&, auto&) { return true; };   // the test is the server
        main->toasts->inbox_changed.connect(&ear, [this] {
            const Notice& now = main->toasts->inbox[0];
            told.push_back(now.glyph + " " + now.text);
        });
    }
    void connect(const std::string& room = "arcade") {   // seat 1, with Bob and Cid
        Net->connect_to_server("127.0.0.1", server.port(), "Ann", "", Protocol::MODE_ZELVARIN);
        ASSERT_TRUE(wait_until([] { return Net->our_slot == 1; }));
        Net->my_channel.emit(room);
        say({"user 2 Bob", "user 3 Cid"});
        sent();
    }
    void settle() {   // long enough for every line to arrive
        for (int i = 0; i < 20; ++i) {
            frame();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
    }
    void say(const Lines& lines) {
        for (const auto& line : lines) server.send("Ann", line);
        settle();
    }
    Lines sent(const char* keyword = "") {   // since the last call
        settle();
        Lines out;
        for (const auto& line : server.take_lines("Ann"))
            if (line.starts_with(keyword)) out.push_back(line);
        return out;
    }
    void begin_round() { say({"newgame on 1 2 1 off 1 0 18 0 0 0 0 0 0 0 0 0 0 0"}); }
    void drop() {
        server.drop("Ann");
        ASSERT_TRUE(wait_until([] { return !Net->is_connected_to_server(); }));
    }
    Lines take_told() { return std::exchange(told, {}); }

    Lines told;
};
