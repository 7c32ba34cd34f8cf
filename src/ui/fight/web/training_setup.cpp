#include "ui/fight/training.h"

void Training::open() {}
