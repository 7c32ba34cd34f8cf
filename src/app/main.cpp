#include "app/play_screen.h"
#include "app/services.h"
#include "platform/window.h"

int main(int count, char** words) {
    arguments.assign(words + 1, words + count);
    std::unique_ptr<Services> services;
    const int code = run_program("Zelvarin", {1280, 860}, [&services] {
        services = std::make_unique<Services>();
        scene.root().add<PlayScreen>(play_options(arguments));
    });
    scene.root().clear();                          // views end before what they show
    return code;
}
