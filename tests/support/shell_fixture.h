// The arcade shell on a scripted server, steered by keys, pad or fingers.
#pragma once
#include "support/online_fixture.h"
#include "ui/records/records.h"
#include "ui/shell/shell.h"

struct ShellTest : OnlineTest {
    ShellTest() {
        close();
        shell = true;
        open_shell();
        for (const char* room : {"Pure", "Cookies", "Sniper"}) server.rooms[room] = {.desc = room, .pri = 1};
        for (const char* nick : {"Bob", "Cid"}) server.join(nick, "Pure");
        server.join("Dee", "Cookies");
    }
    void open_shell() {
        open();
        while (main->popups->back()) frame();
        Settings->nick = "Ann";
    }
    void log_in() {
        main->connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
        ASSERT_TRUE(wait_until([this] { return main->shell->shows("lobby") && !Net->channels.empty(); }));
    }
    void press_pad(int button) {
        send({.kind = Event::pad_down, .button = button});
        send({.kind = Event::pad_up, .button = button});
        frame();
        frame();
    }
    void tap(Control& at) {
        const Vec2 place = at.rect_in(scene.root()).center();
        for (const Event::Kind kind : {Event::press, Event::release})
            send({.kind = kind, .finger = 1, .at = place}), frame();
        frame();
    }
    void drag(Vec2 from, Vec2 to) {
        for (const auto& [kind, at] : {std::pair(Event::press, from), {Event::move, to}, {Event::release, to}})
            send({.kind = kind, .finger = 1, .at = at}), frame();
    }
    std::string focused() const { return scene.focus() ? scene.focus()->name : ""; }
    Control* named(std::string_view name) const { return scene.root().find(name); }
};
