#include "game_fixture.h"
#include "core/settings.h"

GameTest::GameTest() {
    Settings.start();
    Net.start();
    Game.start();
}
GameTest::~GameTest() {
    Game.stop();
    Net.stop();
    Settings.stop();
}
