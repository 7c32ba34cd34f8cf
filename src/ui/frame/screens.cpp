#include "ui/frame/screens.h"
#include "core/looks.h"
#include "core/settings.h"
#include "ui/connect/connect_screen.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/lobby.h"
#include "ui/play/game_view.h"
#include "ui/settings/settings_ui.h"

bool shell_is_front() { return false; }

Screens::Screens(MainScreen& main) : _main(main) {}
void Screens::add(Screen& screen) { _all.push_back(&screen); }
void Screens::build() { _build_all(); }
void Screens::rebuild() { _rebuild.ask(); }

void Screens::_take_apart() {
    for (Screen* screen : _all)
        if (screen->_panel) screen->_panel->remove();
}
void Screens::_build_all() {
    for (Screen* screen : _all) {
        auto& panel = _main.add();
        panel.set_visible(screen == _current);
        screen->_panel = panel;
        screen->build(panel);
    }
    rebuilt.emit();
}

void Screens::show(Screen& screen) {
    if (_current == &screen) return;
    Screen* const last = _current;
    _current = &screen;
    for (Screen* each : _all)
        if (each->_panel) each->_panel->set_visible(each == &screen);
    if (last) last->closed();
    if (screen._panel) scene.set_screen(*screen._panel);
    screen.opened();
    switched.emit();
}
void Screens::show_front() { show_connect(); }
void Screens::show_connect() { show(*_main.connect_screen); }
void Screens::show_room() { show_lobby(); }
void Screens::show_lobby(bool no_channels) {
    _main.lobby->no_channels = no_channels;
    show(*_main.lobby);
}
void Screens::show_game() { show(*_main.game_view); }
void Screens::show_settings(const std::string& group) {
    if (_current != _main.settings_ui.get()) _before_settings = _current;
    show(*_main.settings_ui);
    if (!group.empty()) _main.settings_ui->open_tab(group);
}
void Screens::leave_settings() {
    if (_before_settings) show(*_before_settings);
    else show_front();
}
