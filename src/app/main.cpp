#include "app/play_screen.h"
#include "app/services.h"
#include "core/audio.h"
#include "core/patch_loader.h"
#include "core/settings.h"
#include "platform/system/window.h"

// --frames=N ends the program after so many: for measuring its start, and for checks without a display.
static int frames_asked() {
    for (const std::string& word : arguments)
        if (word.starts_with("--frames=")) return int(whole_number(word.substr(9)).value_or(0));
    return 0;
}

int main(int count, char** words) {
    arguments.assign(words + 1, words + count);
    Settings.start();                              // before the window, which has to know its renderer
    window.compatible = Settings->renderer == "gl";
    auto& services = *new std::unique_ptr<Services>;   // in the browser the game goes on when main() has ended
    const int code = run_program("Zelvarin", {1280, 860}, [&services] {
        window.set_min_pixels({640, 430});
        services = std::make_unique<Services>();
        if (Settings->start_fullscreen) Settings->apply_fullscreen();
        scene.root().add<PlayScreen>(play_options(arguments));
        after_ms(&scene.root(), PatchPacks::GOOD_START_MS, [] { PatchLoader->mark_ok(); });
        after_frames(&scene.root(), 2, [] { Audio->prewarm(); });   // the first picture comes first
        if (const int frames = frames_asked()) after_frames(&scene.root(), frames, [] { quit(); });
    });
    scene.root().clear();                          // views end before what they show
    services.reset();
    return code;
}
