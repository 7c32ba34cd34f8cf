#include "ui/fight/pugilox.h"

void Pugilox::pick(const std::string&) {}
void Pugilox::add_buttons(Control&) {}
std::string Pugilox::cpu_level_name(int) { return {}; }
