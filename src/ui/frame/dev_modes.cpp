#include "ui/frame/dev_modes.h"
#include "ui/frame/main_screen.h"

DevModes::DevModes(MainScreen& main) : _main(main) {}
void DevModes::start_from_arguments() {}
