#include "ui/help/nudges.h"

Nudges::Nudges(MainScreen& main) : _main(main) {}
