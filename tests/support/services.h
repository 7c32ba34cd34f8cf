// All services that a round on the screen needs, with an empty player's folder. Views have to be removed before them.
#pragma once
#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/replay.h"
#include "net/net.h"
#include "support/scratch_folder.h"

class GameServices {
public:
    GameServices() {
        Settings.start();
        Palette.start();
        I18n.start();
        Cosmetics.start();
        Audio.start();
        Net.start();
        Game.start();
        Replay.start();
    }
    ~GameServices() {
        Replay.stop();
        Game.stop();
        Net.stop();
        Audio->shutdown();
        Audio.stop();
        Cosmetics.stop();
        I18n.stop();
        Palette.stop();
        Settings.stop();
    }
    GameServices(const GameServices&) = delete;

private:
    ScratchFolder _folder;
};
