// A second player, in a program of its own: drops every piece in the middle until the connection ends.
#pragma once
#include "platform/system/system.h"
#include "support/main_screen_fixture.h"

class OtherPlayer {
public:
    OtherPlayer(MainScreenTest& ours, int port) : _ours(ours) {
        const std::string folder = program_path().substr(0, program_path().rfind('/'));
        EXPECT_TRUE(_program.start({folder + "/headless_player", fmt("--join=127.0.0.1:%d", port)}));
        EXPECT_TRUE(wait_until([] { return Net->players.size() == 2; }));
    }
    ~OtherPlayer() { leave(); }
    void leave() { _program.stop(); }
    // At his pace. Fault: on a busy machine our game was over before his had begun.
    template <class F> bool wait_until(F done) {
        return _ours.wait_until(
            [&done] {
                std::this_thread::sleep_for(std::chrono::milliseconds(8));
                return done();
            },
            10'000);
    }

private:
    MainScreenTest& _ours;
    Process _program;
};
