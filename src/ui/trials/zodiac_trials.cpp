#include "ui/trials/zodiac_trials.h"

ZodiacTrials::ZodiacTrials(MainScreen& main) : _main(main) {}
void ZodiacTrials::start() {}
void ZodiacTrials::build(Control&) {}
void ZodiacTrials::close() {}
