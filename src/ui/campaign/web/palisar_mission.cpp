#include "ui/campaign/palisar.h"

bool Palisar::round_over(bool) { return false; }
bool Palisar::pause() { return false; }
bool Palisar::leave() { return false; }
