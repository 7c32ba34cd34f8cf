#include "ui/solo/journey.h"

Journey::Journey(MainScreen& main) : _main(main) {}
