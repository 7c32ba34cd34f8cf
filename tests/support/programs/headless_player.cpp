// A second player for tests: joins a host and drops every piece where it is until the connection ends. headless_player
// --join=ADDRESS:PORT
#include "app/services.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/headless.h"
#include "platform/system/window.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "ui/frame/main_screen.h"
#include <cstdlib>
#include <thread>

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
        for (int frames = 0; frames < 3 * 60 * 60 && !(frames > 600 && !Net->is_connected_to_server()); ++frames) {
            if (Game->playing && frames % 10 == 0) display.press("hard_drop");
            display.frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        scene.root().clear();
        display.frame();
    }
}
