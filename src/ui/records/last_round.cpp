#include "ui/records/last_round.h"

LastRound::LastRound(MainScreen& main) : _main(main) {}
