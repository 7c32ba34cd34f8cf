#include "app/services.h"
#include "core/settings.h"
#include "platform/system/window.h"
#include "ui/frame/boot.h"
#include "ui/frame/main_screen.h"

int main(int count, char** words) {
    arguments.assign(words + 1, words + count);
    Settings.start();                              // before the window, which has to know its renderer
    window.compatible = Settings->renderer == "gl";
    auto& services = *new std::unique_ptr<Services>;   // in the browser the game goes on when main() has ended
    const int code = run_program("Zelvarin", {1280, 860}, [&services] {
        scene.root().add<Boot>(Action<>(&scene.root(), [&services] {
            services = std::make_unique<Services>();
            scene.root().add<MainScreen>().start();
        }));
        // --frames=N ends the program after so many: for measuring its start, and for checks without a display
        if (const auto frames = whole_number(argument("--frames").value_or(""))) after_frames(&scene.root(), int(*frames), [] { quit(); });
    });
    scene.root().clear();                          // views end before what they show
    services.reset();
    return code;
}
