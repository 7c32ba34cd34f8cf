#include "ui/connect/carousel.h"
#include "ui/frame/main_screen.h"

Carousel::Carousel(MainScreen& main) : _main(main) {}
void Carousel::open_game_types() {}
void Carousel::open_themes() {}
