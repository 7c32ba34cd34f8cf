#include "ui/solo/solo_start.h"
#include "core/device.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "ui/campaign/palisar.h"
#include "ui/connect/carousel.h"
#include "ui/connect/connection.h"
#include "ui/connect/full_game.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/kit/popups.h"
#include "ui/play/raid_hud.h"
#include "ui/play/round_flow.h"
#include "ui/records/solo_badges.h"
#include "ui/solo/daily_board.h"
#include "ui/solo/mode_picture.h"
#include "ui/solo/two_players.h"
#include "ui/trials/zodiac_trials.h"

SoloStart::SoloStart(MainScreen& main) : _main(main) {}

// ---- What to play

void SoloStart::open() {
    std::vector<CarouselItem> items;
    items.push_back({.picture = "assets/badges/solo/solo_centurion.jpg", .label = tr("ACHIEVEMENTS"), .choose = [this] { open_solo_achievements(*_main.popups); }});
    const auto offer = [&](const char* label, const std::string& picture, const Fn& open_dialog) {
        items.push_back({.picture = mode_picture(picture), .label = tr(label), .choose = [this, open_dialog] {
            _main.carousel->close();
            open_dialog();
        }});
    };
    const auto offer_mode = [&](const char* label, const char* mode) {
        offer(label, mode, [this, mode] { show_solo_rules(mode); });
    };
    offer_mode("DAILY PUZZLE", "daily");
    if (Device::mobile()) offer("2 PLAYERS", "versus", [this] { _main.two_players->open(); });
    offer("SPECIALS", "specials", [this] { show_bot_settings(true); });
    offer("PURE", "pure", [this] { show_bot_settings(false); });
    offer("MAP", "map", [this] { show_map_info(); });
    offer("ZODIAC TRIALS", "zodiac", [this] { _main.trials->start(); });
    offer("PALISAR", "palisar", [this] { _main.palisar->start(); });
    offer_mode("JOURNEY", "journey");
    offer_mode("MARATHON", "marathon");
    offer_mode("SURVIVAL", "puresurvival");
    offer_mode("FASTEST 4TRIS", "tetris");
    offer_mode("7-4TRIS", "7tetris");
    offer_mode("QUICK", "quick");
    offer_mode("SPRINT 40L", "sprint");
    offer_mode("ULTRA 2MIN", "ultra");
    offer_mode("SNS RACER", "snsracer");
    _main.carousel->open("CHOOSE GAME TYPE", std::move(items));
}

static std::string todays_puzzle() {
    const DayRecord today = DailyPuzzles::for_today();
    const std::string name = today.puzzle["name"].text(), task = today.puzzle["desc"].text();
    std::string text = fmt("\n\n———\nTODAY  ·  %s  (UTC)\nPuzzle #%d — %s\n%s", today.day, today.puzzle_id + 1, name, task);
    if (DailyBoard::submitted_today()) text += "\n\n✓ Today's score already submitted. Keep playing for practice — you can submit once per UTC day.";
    return text;
}

void SoloStart::show_solo_rules(const std::string& mode) {
    if (only_in_full_game(*_main.popups, WebLite::solo_out(mode))) return;
    const SoloMode* const known = GameRules::find_solo_mode(mode);
    auto& dialog = _main.popups->make_dialog(known ? tr(known->label) : upper(mode), Palette->NEON_MAGENTA, {this, &SoloStart::open});
    if (phone_lies_flat()) dialog.content().set_min_size({std::min(720.f, scene.size().x - 84), 0});
    auto& parts = dialog.content().add<Strip>(phone_lies_flat() ? Strip::across : Strip::down, 16);
    add_mode_picture(parts, mode);
    const std::string rules = known ? tr(known->desc) : "";
    add_wrapped(parts, mode == "daily" ? rules + todays_puzzle() : rules, {.size = phone_or(18, 15), .color = Palette->TEXT_BRIGHT}).expand();
    dialog.button("START", Palette->NEON_CYAN).pressed.connect(&dialog, [this, &dialog, mode] {
        dialog.remove();
        start(mode);
    });
    dialog.button("BACK", Palette->TEXT_DIM).pressed.connect(&dialog, &Popup::dismiss);
}

// ---- Starts

void SoloStart::start(const std::string& mode, bool keep_challenge) {
    if (only_in_full_game(*_main.popups, WebLite::solo_out(mode))) return;
    if (!keep_challenge) Game->solo_challenge = {};
    _begin([&mode] { Game->start_local_game(0, false, mode); });
}
void SoloStart::start_cpu_game(int players, bool specials, bool on_map) {
    Settings->solo_specials = specials;
    Settings->save_settings();
    _begin([=] { Game->start_local_game(players, specials, {}, on_map); });
}
void SoloStart::_begin(const Fn& game) {
    leave_server();
    _main.round->set_lead(nullptr);
    _main.carousel->close();
    _main.raid_hud->clear_outcome();
    game();
    _main.screens->show_game();
}
void SoloStart::leave_server() {
    if (!Net->is_connected_to_server()) return _main.connection->leave();   // it may still be dialling
    _main.connection->user_disconnect = true;
    Net->disconnect_from_server("Playing solo");
    _main.toasts->notice("⏻", tr("Left the server for solo play."), Palette->NEON_CYAN);
}
