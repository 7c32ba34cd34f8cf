#include "ui/campaign/palisar.h"

Palisar::Palisar(MainScreen& main) : _main(main) {}
void Palisar::start() {}
void Palisar::build(Control&) {}
void Palisar::close() {}
