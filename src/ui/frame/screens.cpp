#include "ui/frame/screens.h"
#include "core/audio.h"
#include "core/looks.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/connect_screen.h"
#include "ui/fight/pugilox.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"
#include "ui/kit/popups.h"
#include "ui/kit/scenes/backdrop.h"
#include "ui/lobby/lobby.h"
#include "ui/play/game_over.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"
#include "ui/records/last_round.h"
#include "ui/records/records.h"
#include "ui/settings/settings_ui.h"
#include "ui/shell/shell.h"

bool shell_is_front() { return Settings->shell_ui; }

Screens::Screens(MainScreen& main) : _main(main) {
    Palette->theme_changed.connect(this, &Screens::rebuild);
    scene.resized.connect(this, [this] {
        if (!_current) return;
        scene.set_content_scale(_current->scale());
        _fit();
    });
}
void Screens::add(Screen& screen) { _all.push_back(&screen); }
void Screens::build() {
    _main.round->changed.connect(this, [this] {
        // The music also changes with a round that the player doesn't watch
        if (_current && _current != _main.game_view.get()) _choose_music();
    });
    _build_all();
}
void Screens::rebuild() { _rebuild.ask(); }
// Builds the screens anew if they don't fit the window. This would close all dialogs, so it waits until the player has
// closed them, even one that opens together with the screen.
void Screens::_fit() {
    const auto fit = [this] {
        if (_current->fits_window()) return;
        _take_apart();
        _build_all();
        // The buttons have moved, so the first presses are not meant for them
        scene.came_by_itself(*_current->panel());
    };
    if (!_current->fits_window()) later(this, [this, fit] { _main.popups->after_dialogs(this, fit); });
}

void Screens::_take_apart() {
    _main.popups->close_all();
    for (Screen* screen : _all)
        if (screen->_panel) screen->_panel->remove();
}
void Screens::_build_all() {
    _main.set_skin(ui_skin());
    for (Screen* screen : _all) {
        auto& panel = _main.add();
        panel.set_visible(screen == _current);
        screen->_panel = panel;
        screen->build(panel);
    }
    if (_current) scene.set_screen(*_current->_panel);
    rebuilt.emit();
}

void Screens::show(Screen& screen) {
    if (_current == &screen || !_main.alive()) return;   // a server's last lines may come while the program ends
    Screen* const last = std::exchange(_current, &screen);
    for (Screen* each : _all) each->_panel->set_visible(each == &screen);
    scene.set_content_scale(screen.scale());
    scene.set_screen(*screen._panel);
    _main.game_over->hide_overlay();
    _main.backdrop->show_lobby_picture(&screen == _main.lobby.get());
    _main.backdrop->set_calm(&screen == _main.game_view.get());
    _choose_music();
    if (last) last->closed();
    screen.opened();
    _fit();   // the phone may have been turned while another screen was open
    if (!scene.focus() && !(scene.modal() && screen.places_focus())) focus_first(*screen._panel);
    // The game's screen takes presses at once, as the player has to play
    if (acts_by_itself() && &screen != _main.game_view.get()) scene.came_by_itself(*screen._panel);
    switched.emit();
}
void Screens::_choose_music() {
    const bool in_game = _current == _main.game_view.get();
    if (_main.round->in_progress && (in_game || shows_room())) Audio->play_music();
    else if (!in_game) Audio->play_ambient();
}
void Screens::show_front() {
    if (!shell_is_front()) return show_connect();
    if (_main.shell->at() == "lobby") _main.shell->go("home");
    show(*_main.shell);
}
void Screens::show_connect() { show(*_main.connect_screen); }
void Screens::show_room() {
    if (!_main.alive() || _main.pugilox->holding_board() || _main.records->last_round->takes_room()) return;
    if (!shell_is_front()) return show_lobby();
    if (_main.shell->shows("lobby")) return;   // opening the page again would take the focus from the player's control
    _main.shell->go("lobby");
    show(*_main.shell);
}
bool Screens::shows_room() const { return _main.lobby->showing() || _main.shell->shows("lobby"); }
void Screens::show_lobby(bool no_channels) {
    _main.lobby->no_channels = no_channels;
    show(*_main.lobby);
}
void Screens::show_game() { show(*_main.game_view); }
void Screens::show_settings(const std::string& tab) {
    if (_current != _main.settings_ui.get()) _settings_of_shell = _current == _main.shell.get();
    show(*_main.settings_ui);
    if (!tab.empty()) _main.settings_ui->open_tab(tab);
}
void Screens::leave_settings() {
    Settings->save_settings();
    if (_settings_of_shell && shell_is_front()) show(*_main.shell);
    else if (Net->is_connected_to_server()) show_room();
    else show_front();
}
