// What fighters call out: audio/sfx/vs_FIGHTER_EVENT.wav
#include "cries.h"

#include <filesystem>

int main(int, char** arguments) {
    const std::string key = std::filesystem::path(arguments[1]).stem().string().substr(3);
    const size_t gap = key.rfind('_');
    save_voice(cry(key.substr(0, gap), key.substr(gap + 1)), arguments[2]);
}
