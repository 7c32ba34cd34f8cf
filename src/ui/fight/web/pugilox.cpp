// The browser's game has no fights: this answers whoever asks about one, and shows nothing.
#include "ui/fight/pugilox.h"
#include "ui/fight/versus_intro.h"
#include "ui/kit/film.h"

Pugilox::Pugilox(MainScreen& main) : wait(main), _main(main) {}
Pugilox::~Pugilox() = default;
void Pugilox::play_film() {}
void Pugilox::count(int) {}
void Pugilox::_look_at_room() {}
