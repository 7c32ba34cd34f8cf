#include "ui/play/key_card.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/steering.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/pad_signs.h"
#include "platform/system/system.h"
#include "ui/play/touch_input.h"
#include "ui/solo/solo_games.h"

std::string key_sign(std::string_view action) {
    switch (const Key key = Key(steering().keycode_for(action))) {
        case Key::left: return "←";
        case Key::right: return "→";
        case Key::up: return "↑";
        case Key::down: return "↓";
        case Key::enter: return "Enter";
        default: return key_name(key);
    }
}

namespace {

// actions, pad: names of actions, separated by spaces; any other word shows as it stands
struct Use {
    const char *what, *actions, *pad;
};
constexpr Use PLAY[] = {
    {"Move", "move_left move_right", "D-Pad"},
    {"Turn", "rotate_cw rotate_ccw", "rotate_cw rotate_ccw"},
    {"Faster", "soft_drop", "D-Pad"},
    {"Drop", "hard_drop", "hard_drop"},
    {"Hold", "hold_piece", "hold_piece"},
    {"Pause", "Esc", "Start"},
};
constexpr Use SPECIALS[] = {
    {"Special on target", "special_fire", "special_fire"},
    {"Special on yourself", "attack_own", "target_prev special_fire"},
    {"Special on player", "attack_1 – attack_6", "target_next special_fire"},
    {"Special on last attacker", "revenge", "revenge"},
    {"Discard special", "discard_special", "discard_special"},
    {"Full screen", "Alt + Enter", ""},
};
constexpr Use FIGHT[] = {{"Super (Pugilox)", "vs_super", "vs_super"}, {"Taunt (Pugilox)", "vs_taunt", "vs_taunt"}};
constexpr Use ORBIT[] = {{"Fire the blaster", "fire_shot", "fire_shot"}};

// What fingers do on a phone, for each steering().touch_scheme.
constexpr Use DRAG[] = {{"Move", "Swipe", ""}, {"Turn", "Tap", ""}, {"Faster", "Drag down", ""},
    {"Drop", "Flick down", ""}, {"Special on yourself", "Flick up", ""},
    {"Special on player", "Tap the player's field", ""}};
constexpr Use ZONES[] = {{"Move", "Tap or hold a side", ""}, {"Turn", "Swipe up", ""}, {"Faster", "Drag down", ""},
    {"Drop", "Flick down", ""}};
constexpr Use BUTTONS[] = {{"Move", "◀ ▶", ""}, {"Turn", "⟳", ""}, {"Faster", "▼", ""}, {"Drop", "⤓", ""}};
bool by_touch() { return is_phone() && pads.count() == 0; }
std::span<const Use> gestures() {
    if (steering().touch_scheme == TouchInput::zones) return ZONES;
    if (steering().touch_scheme == TouchInput::buttons) return BUTTONS;
    return DRAG;
}

std::vector<std::string> signs_of(const Use& use) {
    if (by_touch()) return {tr(use.actions)};
    std::vector<std::string> signs = split(pads.count() > 0 ? use.pad : use.actions, ' ');
    for (std::string& word : signs) {
        if (word == "attack_own") word = fmt("attack_%d", std::max(1, Net->our_slot));
        if (pads.count() > 0)
            word = bindings.contains(word) ? steering().pad_name(steering().pad_input_for(word)) : pad_sign(word);
        else if (bindings.contains(word)) word = key_sign(word);
    }
    return signs;
}

void add_uses(Control& row, std::span<const Use> uses) {
    auto& table = row.add<Grid>(2, Vec2{16, 8});
    for (const Use& use : uses) {
        if (pads.count() > 0 && !*use.pad) continue;
        table.add<Label>(tr(use.what), Ink{.size = phone_or(16, 14), .color = Palette->TEXT_BRIGHT});
        auto& line = table.add<Row>(5);
        line.place(Align::start, Align::center);
        for (const std::string& sign : signs_of(use)) {
            const bool is_key = sign != "–" && sign != "+";
            auto& place = line.add<Panel>(is_key ? pill_box(Palette->NEON_CYAN) : Box());
            place.add<Label>(sign, Ink{.size = phone_or(15, 13),
                                       .color = is_key ? pill_ink(Palette->NEON_CYAN) : quiet_color(),
                                       .font = I18n->title_font(600)});
        }
    }
}

}

std::vector<KeyCard::Hint> KeyCard::first_keys() {
    std::vector<Use> uses(std::begin(PLAY), std::end(PLAY));
    if (Game->orbit.on) uses.insert(uses.end(), std::begin(ORBIT), std::end(ORBIT));
    if (Game->specials_in_play()) uses.insert(uses.end(), SPECIALS, SPECIALS + 3);
    std::vector<Hint> hints;
    for (const Use& use : uses) {
        std::string keys;
        for (const std::string& sign : signs_of(use)) keys += (keys.empty() ? "" : "  ") + sign;
        hints.push_back({tr(use.what), keys});
    }
    return hints;
}

KeyCard::KeyCard(Ways ways) : Popup(std::move(ways.on_close)) {
    auto& card = add<Panel>(dialog_box(Palette->NEON_CYAN));
    card.place(Align::center, Align::center);
    card.set_pointer(Pointer::stop);
    auto& lines = card.add<Column>(20);
    if (classic_chrome()) lines.set_margin(18);
    auto& logo = lines.add<PictureBox>(load_picture(Palette->logo));
    logo.set_own_tint(Palette->logo_tint);
    logo.set_min_size({320, 84});
    const std::string task = solo_task();
    auto& tables = lines.add<Strip>(Strip::across, 32);
    fit_to_window(tables, [&tables, has_task = !task.empty()] {
        tables.set_way(has_task && phone_is_upright() ? Strip::down : Strip::across);
    });
    tables.place(Align::center, Align::start);
    add_uses(tables, by_touch() ? gestures() : PLAY);
    if (!task.empty()) {
        Label& words = add_wrapped(tables, task, {.size = phone_or(16, 15), .color = Palette->TEXT_BRIGHT});
        words.set_min_size({300, 0});
        words.place(Align::fill, Align::start);
    }
    std::vector<Use> more;
    if (Net->versus_mode) more.assign(std::begin(FIGHT), std::end(FIGHT));
    if (Game->orbit.on) more.assign(std::begin(ORBIT), std::end(ORBIT));
    if (Game->specials_in_play()) more.insert(more.end(), std::begin(SPECIALS), std::end(SPECIALS));
    if (!by_touch() && !more.empty()) add_uses(tables, more);
    auto& buttons = lines.add<Row>(16);
    auto& out = neon_button(buttons, std::move(ways.out), Palette->NEON_MAGENTA);
    out.expand(1);
    out.pressed.connect(this, [this, leave = ways.leave] {
        dismiss();
        leave();
    });
    auto& on = block_button(buttons, "PLAY", Palette->NEON_CYAN);
    on.expand(2);
    on.pressed.connect(this, &KeyCard::dismiss);
    later(this, [&on] { on.take_focus(); });
}

bool KeyCard::is_pause_key(const Event& e) {
    if (e.kind == Event::pad_down) return e.button == Pad::start;
    return e.kind == Event::key_down && !e.repeat
        && (e.key == Key::escape || e.key == Key::pause || e.character == Key('p'));
}
void KeyCard::handle(Event& e) {
    if (!is_pause_key(e)) return Popup::handle(e);
    e.used = true;
    dismiss();
}
