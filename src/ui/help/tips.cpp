#include "ui/help/tips.h"

Tips::Tips(MainScreen& main) : _main(main) {}
