#include "ui/lobby/friends.h"
#include "ui/frame/main_screen.h"

Friends::Friends(MainScreen& main) : _main(main) {}
bool Friends::has(const std::string&) const { return {}; }
void Friends::set(const std::string&, bool) {}
void Friends::open() {}
