// A second player for tests: joins a host and drops every piece where it is until the connection ends. headless_player --join=ADDRESS:PORT
#include "app/play_screen.h"
#include "app/services.h"
#include "game/game.h"
#include "platform/system/headless.h"
#include <cstdlib>
#include <thread>

int main(int count, char** words) {
    setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);     // so that a test can end it
    Headless display({640, 430});
    const Services services;
    scene.root().add<PlayScreen>(play_options({words + 1, words + count}));
    for (int frames = 0; frames < 60 * 60 && !(frames > 600 && !Net->is_connected_to_server()); ++frames) {
        if (Game->playing && frames % 10 == 0) display.press("hard_drop");
        display.frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    scene.root().clear();
    display.frame();
}
