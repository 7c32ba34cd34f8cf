// The browser's game has no journeys: this class does nothing.
#include "ui/solo/journey.h"

Journey::Journey(MainScreen& main) : _main(main), _theme(main) {}
