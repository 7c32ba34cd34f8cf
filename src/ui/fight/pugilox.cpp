#include "ui/fight/pugilox.h"

Pugilox::Pugilox(MainScreen& main) : _main(main) {}
