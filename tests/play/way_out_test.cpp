// A server may begin and end rounds without pause. Whoever wants to leave such a server gets out all the same.
#include "support/by_input.h"
#include "support/game_server.h"
#include "ui/connect/connection.h"
#include "ui/kit/popups.h"
#include "ui/play/game_view.h"

namespace {

struct WayOut : ByInput {
    GameServer server;

    void come() {
        main->connection->connect("127.0.0.1", server.port(), Protocol::MODE_ZELVARIN);
        ASSERT_TRUE(wait_until([] { return Net->current_channel == "lobby" && Net->our_slot > 0; }));
        advance_ms(1000);
    }
    void say(const std::vector<std::string>& lines) {
        for (const std::string& line : lines) server.send_all(line);
    }

    // One press, or one step towards it
    void press_towards(const std::string& words) {
        const Control& at = *thing(words);
        const Vec2 place = at.rect_in(scene.root()).center();
        if (GetParam() == By::mouse) return click(place);
        if (GetParam() == By::touch) return place.y > scene.size().y - 14 ? swipe_up() : touch(place, place);
        if (GetParam() == By::keys && scene.typing()) return push(Key::tab, {});
        if (steered_to(&at)) return push(Key::enter, Pad::a);
        const Control* const focus = steered();
        const Vec2 way = focus ? place - focus->rect_in(scene.root()).center() : Vec2{0, 100};
        step(way);
        if (steered() == focus) step({way.x == 0 ? 1 : way.x, 0});
    }
    void look_for_the_way_out() {
        const bool points = GetParam() == By::mouse || GetParam() == By::touch;
        for (const char* words : {"Disconnect", "DISCONNECT", "BACK TO THE ROOM"})
            if (thing(words)) return press_towards(words);
        if (!main->game_view->showing()) press_towards(points && thing("LEAVE") ? "LEAVE" : "player");
        else if (points) press_towards("◂");
        else push(Key::escape, Pad::start);
    }
    void leave() {
        for (int presses = 0; Net->is_connected_to_server() && presses < 60; ++presses) {
            look_for_the_way_out();
            advance_ms(300);
        }
    }
    void try_every_server();
};

}

// Faults: each round took the player back to its screen and closed the card that leads out, and each end of a round let
// no press through. Each new seat closed the shell's menu, and each wait for an opponent took the focus from it.
void WayOut::try_every_server() {
    const std::string round = "startgame on 1 2 1 off 1 1 18 0 0 0 0 0 0 0 0 0 0 0 0";
    const struct {
        const char* what;
        int every_ms;
        std::vector<std::string> before, begin, end;
    } cases[] = {{"rounds", 33, {}, {round}, {"endgame"}},
        {"fights", 50, {"vsmode 1", "vs 1 1 100 0 2 100 0"}, {round}, {"vsmatch 2", "endgame"}},
        {"raids", 500, {}, {round, "raid 900 1000 1 0 0 0 2"}, {"raid over 0", "endgame"}},
        {"rounds in other rooms", 300, {}, {"playernum 1", "mychan east", round},
            {"endgame", "playernum 1", "mychan west"}},
        {"waits for opponents", 50, {"vsmode 1"}, {"mwait 1 5 ring"}, {"mwait 0"}}};
    first_start();
    while (main->popups->back()) frame();
    set_frame_ms(33);
    Settings->nick = "Ann";
    server.join("Bob");
    for (const auto& [what, every, before, begin, end] : cases) {
        come();
        say(before);
        bool runs = false;
        Wait turns = every_ms(&ear, every, [&] {
            if (every < 50) say(end), say(begin);
            else say(std::exchange(runs, !runs) ? end : begin);
        });
        advance_ms(2000);
        leave();
        EXPECT_FALSE(Net->is_connected_to_server()) << what;
        turns.stop();
        Net->disconnect_from_server();
        advance_ms(1000);
    }
}

TEST_P(WayOut, IsThereWhateverTheServerDoes) {
    shell = true;
    try_every_server();
}
TEST_P(WayOut, IsThereInTheClassicMenusToo) { try_every_server(); }

INSTANTIATE_TEST_SUITE_P(Play, WayOut, EVERY_WAY, name_of);
