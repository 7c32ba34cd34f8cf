#include "ui/settings/shell_options.h"
#include "ui/frame/main_screen.h"

ShellOptions::ShellOptions(MainScreen& main) : _main(main) {}
void ShellOptions::set(const std::string&, const Value&) {}
Map ShellOptions::snapshot() const { return {}; }
void ShellOptions::flush() {}
