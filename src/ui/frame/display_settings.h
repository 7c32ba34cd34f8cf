// The player's display choices as the window has them: frame-rate cap, vsync, full screen, size and scale.
#pragma once
#include "base/owner.h"
#include <vector>

class MainScreen;

class DisplaySettings : public Owner {
public:
    static constexpr int FPS_CAP_VALUES[] = {0, 30, 60, 120, 144, 240};   // 0: the screen's own rate
    explicit DisplaySettings(MainScreen&);

    void apply_fps_cap(), apply_vsync();
    void set_fullscreen(bool), toggle_fullscreen();
    int auto_fps_ceiling() const;

private:
    MainScreen& _main;
};
