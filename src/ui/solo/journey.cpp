#include "ui/solo/journey.h"
#include "core/audio.h"
#include "game/game.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/play/game_view.h"
#include "ui/solo/journey_curtain.h"

Journey::Journey(MainScreen& main) : _main(main), _theme(main) {
    Game->journey.advanced.connect(this, &Journey::_on_advanced);
    Game->game_started.connect(this, [this] {
        if (Game->solo_mode != "journey") _end();
    });
    main.screens->switched.connect(this, [this] {
        if (!_main.game_view->showing()) _end();
    });
}

void Journey::_on_advanced(
    int stage, const std::string& map, const std::string& theme, int seconds, const std::string& track) {
    // On another screen the journey goes on without a curtain
    if (stage > 1 && !_main.game_view->showing()) return Game->journey.enter_stage();
    if (_curtain) _curtain->remove();
    const auto arrive = [this, theme, track] {
        _theme.wear(theme);
        Audio->crossfade_track(track);
        Game->journey.enter_stage();
    };
    _curtain = _main.add<JourneyCurtain>(JourneyCurtain::Stage{stage, seconds, map, theme}, arrive);
    Audio->play_sfx("levelup");
}
void Journey::_end() {
    if (_curtain) _curtain->remove();
    _theme.give_back();
}
