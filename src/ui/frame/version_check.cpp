#include "ui/frame/version_check.h"
#include "ui/frame/main_screen.h"

VersionCheck::VersionCheck(MainScreen& main) : _main(main) {}
void VersionCheck::check() {}
std::string version_text() { return VersionCheck::APP_VERSION; }
