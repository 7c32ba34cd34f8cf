#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"

DisplaySettings::DisplaySettings(MainScreen& main) : _main(main) {}
void DisplaySettings::apply_fps_cap() {}
void DisplaySettings::apply_vsync() {}
void DisplaySettings::set_fullscreen(bool) {}
void DisplaySettings::toggle_fullscreen() {}
int DisplaySettings::auto_fps_ceiling() const { return {}; }
