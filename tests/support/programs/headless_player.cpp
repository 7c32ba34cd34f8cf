// A second player for tests: joins a host and, once the other player's first piece has landed, drops every piece where
// it is until the connection ends.
// headless_player --join=ADDRESS:PORT
#include "app/services.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/headless.h"
#include "platform/system/window.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "ui/frame/main_screen.h"
#include <algorithm>
#include <cstdlib>
#include <thread>

// On a busy machine this program may get far more time than the test: its round must not be over before the test plays.
static bool other_one_plays() {
    return std::any_of(
        Game->opp_fields.begin(), Game->opp_fields.end(), [](auto& one) { return one.second != Field{}; });
}

int main(int count, char** words) {
    setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);   // so that a test can end it
    arguments.assign(words + 1, words + count);
    const ScratchFolder folder;
    Headless display({640, 430});
    {
        const Services services;
        Settings->nick = "Other";
        Settings->nick_chosen = true;
        Settings->auto_reconnect = false;
        settle_in();
        scene.root().add<MainScreen>().start();
        bool joined = false;
        for (int frames = 0; joined ? Net->is_connected_to_server() : frames < 60'000; ++frames) {
            joined |= Net->is_connected_to_server();
            if (Game->playing && other_one_plays() && frames % 10 == 0) display.press("hard_drop");
            display.frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        scene.root().clear();
        display.frame();
    }
}
