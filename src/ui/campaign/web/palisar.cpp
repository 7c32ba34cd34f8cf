// The browser's game has no campaign. Its screen exists, but never shows.
#include "ui/campaign/palisar.h"
#include "ui/campaign/episode_scene.h"

Palisar::Palisar(MainScreen& main) : _main(main), _theme(main) {}
Palisar::~Palisar() = default;
void Palisar::start() {}
void Palisar::build(Control&) {}
bool Palisar::back() { return false; }
float Palisar::scale() const { return 1; }
void Palisar::close() {}
void Palisar::_follow_window() {}
