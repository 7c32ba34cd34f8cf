// What a player chooses in a room for fights, and the tips that show before a match.
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/fight/fighter_picker.h"
#include "ui/fight/pugilox.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/toasts.h"
#include "ui/kit/kit.h"
#include "ui/kit/scrolling.h"
#include "ui/settings/options.h"

// ---- Who fights

void Pugilox::_choose_fighter() {
    const std::string fighter =
        Settings->fighter_random ? Settings->roll_random_fighter() : Settings->preferred_fighter;
    if (!fighter.empty()) Net->send_vs_char(fighter);
}
void Pugilox::pick(const std::string& fighter) {
    Settings->fighter_random = fighter == "random";
    if (Settings->fighter_random) Settings->roll_random_fighter();
    else Settings->preferred_fighter = fighter;
    Settings->save_settings();
    if (Net->versus_mode && !Game->local_vs) Net->send_vs_char(Settings->preferred_fighter);
}

std::string Pugilox::cpu_level_name(int level) {
    static constexpr const char* NAMES[] = {"EASY", "CASUAL", "NORMAL", "HARD", "BRUTAL"};
    return tr(NAMES[std::clamp(level, 1, 5) - 1]);
}

void Pugilox::add_buttons(Control& to) {
    auto& row = to.add<Row>(8);
    auto& fighter = small_button(row, std::string());
    auto& level = small_button(row, std::string());
    for (Button* button : {&fighter, &level}) {
        button->set_min_size({0, phone_or(44, 32)});
        button->set_overflow(Overflow::wrap);
        button->expand();
    }
    const auto show = [&row, &fighter, &level] {
        const std::string own = Net->fighter_of(Net->our_slot);
        const bool seated = Net->versus_mode && !Net->is_spectating;
        row.set_visible(seated);
        fighter.set_text(own.empty() ? tr("CHOOSE FIGHTER") : tr("FIGHTER: %s", upper(own)));
        level.set_visible(seated && Net->vs_lobby_kind == 2);
        level.set_text(tr("CPU: %s", cpu_level_name(Settings->vs_bot_diff)));
    };
    show();
    Net->vs_mode_changed.connect(&row, show);
    Net->vs_lobby_changed.connect(&row, show);
    Net->vs_char_changed.connect(&row, show);
    Net->spectate_state.connect(&row, show);
    _main.options->changed.connect(&row, show);
    fighter.pressed.connect(this, [this] { open_fighter_picker(_main); });
    level.pressed.connect(this, [this, show] {
        const int next = std::clamp(Settings->vs_bot_diff, 1, 5) % 5 + 1;
        _main.options->set("cpu_level", next);
        _main.toasts->notice("🤖", tr("Next match: CPU %s", cpu_level_name(next)), Palette->NEON_CYAN);
        show();
    });
}

// ---- Tips

namespace {

// "press [b]S[/b]", or the button of a connected pad.
Markup press(const char* action) {
    const std::string pad = pads.count() > 0 ? Settings->pad_input_for(action) : "";
    return rich("press [b]%s[/b]", pad.empty() ? key_name(Settings->keycode_for(action)) : Settings->pad_name(pad));
}

}

std::vector<Markup> Pugilox::_tips() {
    const bool touch = is_phone() && pads.count() == 0;
    const Markup super = touch ? rich("tap the [b]SUPER[/b] button") : press("vs_super"),
                 taunt = touch ? rich("tap the [b]TAUNT[/b] button") : press("vs_taunt");
    std::vector<Markup> tips{
        rich("Clear lines to fill your Super meter. When it says SUPER READY, %s.", super),
        rich(
            "Taunt and heal 5 health: %s. For a moment you can fire neither a special nor your Super, and it works once every 15 seconds.",
            taunt),
        rich("Topping out is a knockdown, not a loss: it costs 40 health and clears your well, and the round goes on."),
        rich("Every line of garbage that you send chips your opponent for 2 health."),
        rich(
            "Hits in a row make a combo: the 2nd does +2, the 3rd +3, every one after that +4. It breaks when your opponent clears a line."),
        rich("A Super that lands does 20 damage, and scrambles your opponent's game for a few seconds."),
        rich(
            "A four-line clear fills the Super meter faster than four single ones, and clears back to back are faster still."),
        rich("Watch the meter under your opponent's health: when it is full, their Super is coming."),
        rich("Two round wins take the match. Both fighters start every round on 100 health."),
        rich("A round that runs long goes to sudden death: garbage rises for both."),
        rich("Taunt while you are ahead: the heal is small, and the moment without firing is the risk."),
    };
    if (pads.count() > 0 && (Settings->pad_twin_active("vs_super") || Settings->pad_twin_active("vs_taunt")))
        tips.push_back(rich(
            "During a match, two of your pad's buttons are the Super and the taunt. You can move them in Settings > Controls."));
    return tips;
}
