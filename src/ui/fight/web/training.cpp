// The browser's game has no fights, so no training starts.
#include "ui/fight/training.h"

Training::Training(MainScreen& main) : _main(main) {}
Training::~Training() = default;
void Training::start_match(int) {}
bool Training::again() { return false; }
void Training::close() {}
