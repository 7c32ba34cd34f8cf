#include "ui/frame/main_screen.h"
#include "core/audio.h"
#include "core/looks.h"
#include "core/palette.h"
#include "core/patch_loader.h"
#include "core/settings.h"
#include "ui/campaign/palisar.h"
#include "ui/connect/carousel.h"
#include "ui/connect/channel_browser.h"
#include "ui/connect/channel_list.h"
#include "ui/connect/connect_screen.h"
#include "ui/connect/connection.h"
#include "ui/connect/host_game.h"
#include "ui/connect/identify.h"
#include "ui/connect/reconnect.h"
#include "ui/connect/update_prompt.h"
#include "ui/fight/pugilox.h"
#include "ui/fight/training.h"
#include "ui/frame/dev_modes.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/first_run.h"
#include "ui/frame/input_router.h"
#include "ui/frame/memory_watch.h"
#include "ui/frame/perf_spikes.h"
#include "ui/frame/screens.h"
#include "ui/frame/server_links.h"
#include "ui/frame/taskbar_flash.h"
#include "ui/frame/toasts.h"
#include "ui/frame/version_check.h"
#include "ui/help/nudges.h"
#include "ui/help/tips.h"
#include "ui/help/tutorial_practice.h"
#include "ui/kit/layers.h"
#include "ui/kit/osk.h"
#include "ui/kit/popups.h"
#include "ui/kit/scenes/backdrop.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/lobby.h"
#include "ui/lobby/motd.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/roster.h"
#include "ui/lobby/scrollback.h"
#include "ui/people/people.h"
#include "ui/play/game_over.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"
#include "ui/play/raid_hud.h"
#include "ui/play/room_controls.h"
#include "ui/play/round_flow.h"
#include "ui/play/touch_calibration.h"
#include "ui/records/records.h"
#include "ui/settings/settings_ui.h"
#include "ui/settings/gfx_quality.h"
#include "ui/settings/options.h"
#include "ui/shell/shell.h"
#include "ui/solo/daily.h"
#include "ui/solo/journey.h"
#include "ui/solo/solo_start.h"
#include "ui/solo/two_players.h"
#include "ui/trials/zodiac_trials.h"

template <class T> static void create(std::unique_ptr<T>& part, MainScreen& main) {
    if constexpr (std::is_constructible_v<T, MainScreen&>) part = std::make_unique<T>(main);
    else part = std::make_unique<T>();
}

MainScreen::MainScreen() {
    gfx_preset_upgrade();
    if (Palette->theme_locked(Settings->theme)) {
        Settings->theme = "Synthwave";
        Settings->save_settings();
        Palette->apply_theme(Settings->theme);   // replaces the saved theme, which the services have applied
    }
    set_skin(ui_skin());

    const auto all = [this](auto&... parts) { (create(parts, *this), ...); };
    all(backdrop, popups, screens, toasts, input_router, display, taskbar);
    all(connection, reconnect, identify, channel_list, round, room_controls);
    all(game_view, game_over, raid_hud, ingame_chat, calibration);
    all(lobby, chat, chat_composer, pm_convos, scrollback, roster, friends, motd);
    all(connect_screen, host_game, channel_browser, carousel, solo, daily);
    all(pugilox, training, trials, palisar, journey, two_players, lessons);
    all(options, settings_ui, records, people, shell);
    all(first_run, links, version_check, update_prompt, spikes, dev, memory_watch, tips, nudges);

    for (Screen* screen : std::initializer_list<Screen*>{game_view.get(), lobby.get(), connect_screen.get(),
             settings_ui.get(), shell.get(), trials.get(), palisar.get(), two_players.get()})
        screens->add(*screen);
    screens->build();
    add<Osk>(*this);
    add<FocusRing>().set_level(Layer::FOCUS_RING);

    Settings->problem_changed.connect(this, &MainScreen::_tell_problem);
    after_ms(this, PatchPacks::GOOD_START_MS, [] { PatchLoader->mark_ok(); });
    after_frames(this, 2, [] { Audio->prewarm(); });   // later, so as not to delay the first picture
}
MainScreen::~MainScreen() { clear(); }   // removes the controls before the controllers that they use

void MainScreen::start() {
    screens->show_front();
    _tell_problem();
    first_run->offer();
    links->open_arguments();
    dev->start_from_arguments();
    version_check->check();
}
void MainScreen::_tell_problem() {
    if (const std::string problem = Settings->problem(); !problem.empty())
        popups->show_info_popup("Your settings", problem);
}
