// The browser's game has no journeys: this hears of none and shows nothing.
#include "ui/solo/journey.h"

Journey::Journey(MainScreen& main) : _main(main), _theme(main) {}
