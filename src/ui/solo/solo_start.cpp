#include "ui/solo/solo_start.h"
#include "core/device.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/connect/carousel.h"
#include "ui/connect/connection.h"
#include "ui/connect/full_game.h"
#include "ui/connect/host_game.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/kit/popups.h"
#include "ui/play/raid_hud.h"
#include "ui/play/round_flow.h"
#include "ui/records/solo_badges.h"
#include "ui/solo/daily.h"
#include "ui/solo/game_setup.h"
#include "ui/solo/solo_games.h"

SoloStart::SoloStart(MainScreen& main) : _main(main) {}

// ---- What to play

void SoloStart::open() {
    std::vector<const SoloGame*> games;
    for (const SoloGame& game : solo_games())
        if (game.place > 0 && (game.id != "versus" || Device::mobile())) games.push_back(&game);
    std::sort(games.begin(), games.end(), [](const SoloGame* a, const SoloGame* b) { return a->place < b->place; });
    std::vector<CarouselItem> items{{.picture = "assets/badges/solo/solo_centurion.jpg",
        .label = tr("ACHIEVEMENTS"),
        .choose = [this] { open_solo_achievements(*_main.popups); }}};
    for (const SoloGame* game : games)
        items.push_back({.label = tr(game->title),
            .choose =
                [this, game] {
                    _main.carousel->close();
                    open_solo_game(_main, game->id, {this, &SoloStart::open});
                },
            .content = [game](Control& to) { to.add<CardPicture>(std::string(game->id), 10); }});
    // Begins at the first game; ACHIEVEMENTS lies before it
    _main.carousel->open("CHOOSE GAME TYPE", std::move(items), 1);
}

static std::string todays_puzzle() {
    const DayRecord today = DailyPuzzles::for_today();
    const std::string name = today.puzzle["name"].text(), task = Daily::task(today.puzzle["desc"].text());
    std::string text =
        tr("\n\n———\nTODAY  ·  %s  (UTC)\nPuzzle #%d — %s\n%s", today.day, today.puzzle_id + 1, name, task);
    if (DailyBoard::submitted_today())
        text +=
            tr("\n\n✓ Today's score already submitted. Keep playing for practice — you can submit once per UTC day.");
    return text;
}

void SoloStart::show_solo_rules(const std::string& mode, const Action<>& back) {
    if (only_in_full_game(*_main.popups, WebLite::solo_out(mode))) return;
    const SoloMode* const known = find_solo_mode(mode);
    auto& dialog = _main.popups->make_dialog(known ? tr(known->label) : upper(mode), Palette->NEON_MAGENTA, back);
    auto& parts = dialog.content().add<Strip>(Strip::down, 16);
    fit_to_window(parts, [&dialog, &parts] {
        const bool flat = phone_lies_flat();
        dialog.set_width(flat ? 720 : 0);
        parts.set_way(flat ? Strip::across : Strip::down);
    });
    add_mode_picture(parts, mode);
    const std::string rules = known ? tr(known->desc) : "";
    add_wrapped(parts, mode == "daily" ? rules + todays_puzzle() : rules,
        {.size = phone_or(18, 15), .color = Palette->TEXT_BRIGHT})
        .expand();
    dialog.button("START", Palette->NEON_CYAN).pressed.connect(&dialog, [this, &dialog, mode] {
        dialog.remove();
        start(mode);
    });
    dialog.button("BACK", Palette->TEXT_DIM).pressed.connect(&dialog, &Popup::dismiss);
}

// ---- Starts

void SoloStart::start(const std::string& mode, bool keep_challenge) {
    if (only_in_full_game(*_main.popups, WebLite::solo_out(mode))) return;
    if (!keep_challenge) Game->challenge.answer({});
    _begin([mode] { Game->start_local_game({.mode = mode}); });
}
void SoloStart::start_cpu_game(const LocalGame& game) {
    Settings->solo_specials = game.specials;
    Settings->save_settings();
    _begin([game] { Game->start_local_game(game); });
}
void SoloStart::_begin(const Fn& game) {
    _main.host_game->before_end({this, [this, game] {
                                     leave_server();
                                     _main.round->set_lead(nullptr);
                                     _main.carousel->close();
                                     _main.raid_hud->clear_outcome();
                                     if (Game->map.chosen().size()) last_map = Game->map.chosen();
                                     game();
                                     _main.screens->show_game();
                                 }});
}
void SoloStart::leave_server() {
    if (!Net->is_connected_to_server()) return _main.connection->leave();   // a login may still be on its way
    _main.connection->user_disconnect = true;
    Net->disconnect_from_server("Playing solo");
    _main.toasts->notice("⏻", tr("Left the server for solo play."), Palette->NEON_CYAN);
}
