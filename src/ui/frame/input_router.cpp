#include "ui/frame/input_router.h"
#include "ui/frame/main_screen.h"

InputRouter::InputRouter(MainScreen& main) : _main(main) {}
void InputRouter::capture_key(const std::string&, Action<>) {}
void InputRouter::capture_pad(const std::string&, Action<>) {}
bool InputRouter::capturing() const { return {}; }
bool InputRouter::back() { return {}; }
void InputRouter::_first_look(Event&) {}
void InputRouter::_fallback(Event&) {}
