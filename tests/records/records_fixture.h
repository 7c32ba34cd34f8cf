// The player's records with a real connection to a scripted server. What the player is told lies in `told`.
#pragma once
#include "core/audio.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "game/replay.h"
#include "support/game_server.h"
#include "support/net_fixture.h"
#include "ui/records/surroundings.h"

using Lines = std::vector<std::string>;

class RecordsTest : public NetTest, public Owner {
protected:
    RecordsTest() {
        Palette.start();
        I18n.start();
        Audio.start();
        Net.start();
        Game.start();
        Replay.start();
        server.on_line = [](auto&, auto&) { return true; };  // the test is the server
        around = {};
        around.notice = [this](const auto& glyph, const auto& text, const auto&...) { told.push_back(glyph + " " + text); };
        around.achievement = [this](const auto& glyph, const auto& title, const auto&...) { told.push_back(glyph + " " + title); };
        around.status = [this](const auto& text) { told.push_back(text); };
        around.join_room = [this](const auto& room) { told.push_back("joins " + room); };
    }
    ~RecordsTest() override {
        around = {};
        Replay.stop();
        Game.stop();
        Net.stop();
        Audio->shutdown();
        Audio.stop();
        I18n.stop();
        Palette.stop();
    }
    void connect(const std::string& room = "arcade") {       // as Ann, seat 1, with Bob and Cid
        Settings->nick = "Ann";
        Net->connect_to_server("127.0.0.1", server.port(), "Ann", "", Protocol::MODE_ZELVARIN);
        ASSERT_TRUE(frames_until([] { return Net->our_slot == 1; }));
        Net->current_channel = room;
        say({"user 2 Bob", "user 3 Cid"});
        sent();
    }
    void say(const Lines& lines) {
        for (const auto& line : lines) server.send("Ann", line);
        settle();
    }
    Lines sent(const char* keyword = "") {                   // since the last call
        settle();
        Lines out;
        for (const auto& line : server.take_lines("Ann"))
            if (line.starts_with(keyword)) out.push_back(line);
        return out;
    }
    void begin_round() { say({"newgame on 1 2 1 off 1 0 18 0 0 0 0 0 0 0 0 0 0 0"}); }
    void drop() {
        server.drop("Ann");
        ASSERT_TRUE(frames_until([] { return !Net->is_connected_to_server(); }));
    }
    Lines take_told() { return std::exchange(told, {}); }

    GameServer server;
    Lines told;
};
