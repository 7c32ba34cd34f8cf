#include "app/key_card.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/window.h"
#include <span>

namespace {

struct Use { const char *what, *actions, *pad; };  // actions: several are separated by a space; other keys as they stand
constexpr Use PLAY[] = {
    {"Move", "move_left move_right", "D-Pad"},
    {"Turn", "rotate_cw rotate_ccw", "A B"},
    {"Faster", "soft_drop", "D-Pad"},
    {"Drop", "hard_drop", "Y"},
    {"Hold", "hold_piece", "X"},
    {"Pause", "Esc", "Start"},
};
constexpr Use SPECIALS[] = {
    {"Special on target", "special_fire", "RT"},
    {"Special on yourself", "attack_own", "LB RT"},
    {"Special on player", "attack_1 – attack_6", "RB RT"},
    {"Special on last attacker", "revenge", "Back"},
    {"Discard special", "discard_special", "LT"},
    {"Full screen", "Alt + Enter", "Alt + Enter"},
};

std::string key_sign(std::string_view action) {
    const int code = Settings->keycode_for(action);
    switch (Key(code)) {
    case Key::left: return "←";
    case Key::right: return "→";
    case Key::up: return "↑";
    case Key::down: return "↓";
    case Key::enter: return "Enter";
    default: return key_name(Key(code));
    }
}

void add_uses(Control& row, std::span<const Use> uses) {
    auto& table = row.add<Grid>(2, Vec2{16, 8});
    const Font font = I18n->title_font(600);
    for (const Use& use : uses) {
        table.add<Label>(tr(use.what), Ink{.size = 14, .color = Palette->TEXT_BRIGHT});
        auto& signs = table.add<Row>(5);
        signs.place(Align::start, Align::center);
        for (std::string word : split(pads.count() > 0 ? use.pad : use.actions, ' ')) {
            if (word == "attack_own") word = fmt("attack_%d", std::max(1, Net->our_slot));
            const std::string sign = bindings.contains(word) ? key_sign(word) : word;
            const bool is_key = word != "–" && word != "+";
            auto& place = signs.add<Panel>(is_key ? pill_box(Palette->NEON_CYAN) : Box());
            place.add<Label>(sign, Ink{.size = 13, .color = is_key ? pill_ink(Palette->NEON_CYAN) : quiet_color(), .font = font});
        }
    }
}

}

KeyCard::KeyCard(bool pauses) : _pauses(pauses) {
    set_visible(false);
    set_modal(true);                               // no key reaches the well beneath it
    first_look.connect(this, &KeyCard::_on_event);
    Game->game_started.connect(this, [this] {      // the next round has come meanwhile
        if (_pauses && visible()) Game->set_paused(true);
    });
    window.focus_changed.connect(this, [this] {
        if (_pauses && !window.focused() && Game->playing) open();
    });
}

void KeyCard::_build() {                           // anew each time: keys, pads and theme may have changed
    clear();
    auto& ground = add<Panel>(Box{.fill = {0, 0, 0, 0.55f}});
    auto& card = ground.add<Panel>(dialog_box(Palette->NEON_CYAN));
    card.place(Align::center, Align::center);
    auto& lines = card.add<Column>(20);
    auto& logo = lines.add<PictureBox>(load_picture(Palette->logo));
    logo.set_min_size({320, 84});
    auto& tables = lines.add<Row>(32);
    add_uses(tables, PLAY);
    add_uses(tables, SPECIALS);
    auto& buttons = lines.add<Row>(16);
    _out = &buttons.add<Button>("Quit");
    _out->set_look(glass_look(Palette->NEON_MAGENTA));
    _out->expand(1);
    _out->pressed.connect(this, [] { quit(); });
    _on = &buttons.add<Button>("PLAY");
    _on->set_look(block_look(Palette->NEON_CYAN));
    _on->expand(2);
    _on->pressed.connect(this, &KeyCard::_close);
}

void KeyCard::open() {
    if (visible()) return;
    _build();
    set_visible(true);
    if (_pauses) Game->set_paused(true);
}

void KeyCard::_close() {
    set_visible(false);
    if (scene.focus()) scene.focus()->drop_focus();
    if (_pauses) Game->set_paused(false);
}

void KeyCard::_on_event(Event& e) {
    const bool is_key = e.kind == Event::key_down && !e.repeat, is_enter = is_key && (e.key == Key::enter || e.key == Key::keypad_enter);
    const bool toggles = (is_key && (e.key == Key::escape || e.key == Key::pause || e.character == Key('p'))) || (e.kind == Event::pad_down && e.button == Pad::start);
    if (is_enter && e.alt) {
        _toggle_fullscreen();
        e.used = true;
    } else if (toggles) {
        if (visible()) _close();
        else open();
        e.used = true;
    } else if (visible() && (e.kind == Event::key_down || e.kind == Event::pad_down || e.kind == Event::pad_axis)) {
        if (e.presses("ui_left")) _out->take_focus();
        else if (e.presses("ui_right")) _on->take_focus();
        else if (e.presses("ui_accept")) (scene.focus() == _out ? _out : _on)->press();
        e.used = true;
    }
}

void KeyCard::_toggle_fullscreen() {
    const bool on = window.mode() != Window::fullscreen;
    window.set_mode(on ? Window::fullscreen : Window::normal);
    if (!on) window.resize({1280, 860});
    Settings->start_fullscreen = on;
    Settings->save_settings();
}
