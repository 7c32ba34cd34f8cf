#include "app/services.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/icons.h"
#include "core/palette.h"
#include "core/patch_loader.h"
#include "core/settings.h"
#include "game/discord_presence.h"
#include "game/episode.h"
#include "game/fighters.h"
#include "game/game.h"
#include "net/net.h"
#include "game/replay.h"
#include "ui/field/ko_finisher.h"

Services::Services() {
    if (!Settings) Settings.start();
    PatchLoader.start();
    Palette.start();
    I18n.start();
    Cosmetics.start();
    Icons.start();
    Audio.start();
    Net.start();
    Game.start();
    Replay.start();
    DiscordPresence.start();

    Settings->fighters = Fighters::roster;
    Settings->costume_exists = [](const std::string& costume) { return Fighters::skin(costume) != nullptr; };
    Net->arenas = Fighters::arenas;
    Net->costume_base = [](const std::string& costume) {
        const FighterSkin* const skin = Fighters::skin(costume);
        return skin ? skin->fighter : std::string();
    };
    Net->own_mastery_tier = [](const std::string& fighter) { return Fighters::own_mastery(fighter).tier; };
    Audio->solo_mode = [] { return Game->in_game && Game->local_game ? Game->solo_mode : std::string(); };
    Cosmetics->finale_mission_id = Episode::finale_mission_id;
    Replay->finisher_of = [](int seat) {
        const KoFinisher::Credit credit = KoFinisher::resolve(seat);
        return ReplayDeck::Finisher{credit.style, credit.by};
    };
    Palette->apply_theme(Settings->theme);
}

Services::~Services() {
    DiscordPresence.stop();
    Replay.stop();
    Game.stop();
    Net.stop();
    Audio->shutdown();
    Audio.stop();
    Icons.stop();
    Cosmetics.stop();
    I18n.stop();
    Palette.stop();
    PatchLoader.stop();
    Settings.stop();
}
