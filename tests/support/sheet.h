// For programs that draw sheets to look at.
#pragma once
#include "platform/system/files.h"
#include "platform/system/headless.h"
#include <filesystem>

struct PlainScreen : Headless {   // a pixel is a unit
    explicit PlainScreen(Vec2 size) : Headless(size) {
        scene.set_content_scale(1 / std::min(size.x / 1280, size.y / 860));
    }
};

// The path counts from the working folder; write_file() alone would count from the player's folder
inline void save(const Pixels& pixels, const std::string& path) {
    write_file(std::filesystem::absolute(path).string(), encode_png(pixels));
}
