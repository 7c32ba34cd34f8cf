// The browser's game has no trials. Their screen exists, but never shows.
#include "ui/trials/zodiac_trials.h"

ZodiacTrials::ZodiacTrials(MainScreen& main) : _main(main), _theme(main) {}
void ZodiacTrials::start() {}
void ZodiacTrials::build(Control&) {}
bool ZodiacTrials::back() { return false; }
float ZodiacTrials::scale() const { return 1; }
bool ZodiacTrials::round_over(bool) { return false; }
void ZodiacTrials::close() {}
void ZodiacTrials::_refresh() {}
