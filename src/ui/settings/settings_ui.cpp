#include "ui/settings/settings_ui.h"
#include "ui/frame/main_screen.h"

SettingsUI::SettingsUI(MainScreen& main) : _main(main) {}
void SettingsUI::build(Control&) {}
void SettingsUI::opened() {}
bool SettingsUI::back() { return {}; }
void SettingsUI::open_tab(const std::string&) {}
