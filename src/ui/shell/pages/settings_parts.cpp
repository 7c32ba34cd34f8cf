#include "ui/shell/pages/settings_parts.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/settings.h"
#include "core/web_lite.h"
#include "platform/system/system.h"
#include "ui/connect/connection.h"
#include "ui/frame/first_run.h"
#include "ui/frame/screens.h"
#include "ui/frame/version_check.h"
#include "ui/help/nudges.h"
#include "ui/help/tips.h"
#include "ui/help/tutorial_practice.h"
#include "ui/play/touch_calibration.h"
#include "ui/settings/death_fields.h"
#include "ui/settings/key_button.h"
#include "ui/settings/options.h"
#include "ui/settings/settings_widgets.h"
#include "ui/shell/option_rows.h"
#include "ui/shell/pages.h"

// ---- Actions

static bool whole_game() { return !WebLite::on(); }
static bool has_site() { return !site_host().empty(); }
static bool has_community() { return !maker_value("community").empty(); }
static bool has_pad() { return !is_phone() || SettingsStore::has_gamepad(); }
static bool has_keys() { return !is_phone(); }

static int emotes_set() {
    const std::vector<std::string> slots = Options::qc_slots();
    return int(slots.size() - size_t(std::count(slots.begin(), slots.end(), "")));
}

static constexpr ActionRow ACTIONS[] = {
    {"looks", "Design a death field", "Open", "Paint your own, or edit and share one.",
        [](Shell& shell) { DeathFields::show_designer(shell.main); }, whole_game},
    {"gamefeel", "Reset to defaults", "Reset", "Every effect in this group back as it came.",
        [](Shell& shell) { shell.main.options->reset_group("gamefeel"); }, nullptr, nullptr, nullptr,
        [](const Options& options) { return options.is_reset("gamefeel"); }},
    {"controls", "Calibrate touch", "Start", "Measures your own swipes and sets the deadzone from them.",
        [](Shell& shell) { shell.main.calibration->open(); }, is_phone},
    {"controls", "Controller buttons", "Reset", "Every button back to its default.",
        [](Shell& shell) { KeyButton::reset_all(shell.main, true); }, has_pad},
    {"controls", "Keys", "Reset", "Every key back to its default.",
        [](Shell& shell) { KeyButton::reset_all(shell.main, false); }, has_keys},
    {"chat", "Emote wheel", "%d slots", "Eight slots, arranged how you like.", [](Shell& shell) { shell.go("emotes"); },
        nullptr, nullptr, emotes_set},
    {"system", "Classic settings panel", "Open ↗", "Every option, including key capture and the rarer ones.",
        [](Shell& shell) { shell.main.screens->show_settings(); }, whole_game},

    {"about", "How to Play", "Guide", "The rules, specials and controls, in a few pages.",
        [](Shell& shell) { shell.main.first_run->show_tutorial(); }, nullptr, "HELP"},
    {"about", "Interactive Tutorial", "Start", "Hands-on lessons on a real board.",
        [](Shell& shell) { shell.main.lessons->start(); }},
    {"about", "Did you know?", "Hints", "Tips for playing, the menus and the settings.",
        [](Shell& shell) { shell.main.tips->show(); }},
    {"about", "Share Zelvarin", "Share", "Send the game to a friend.",
        [](Shell& shell) { shell.main.nudges->show_share_prompt(); }, Nudges::can_share},

    {"about", "What's new", "Open", "The changes in this version.",
        [](Shell& shell) { shell.main.first_run->show_whats_new(); }, nullptr, "VERSION"},
    {"about", "Website", "Open ↗", "News, downloads, ladders and profiles.", [](Shell&) { open_url(site_url("/")); },
        has_site},
    {"about", "Discord", "Join ↗", "The community server.", [](Shell&) { open_url(maker_value("community")); },
        has_community},
    {"about", "Report a problem", "Report ↗", "Opens the bug form with your version and device filled in.",
        [](Shell&) { open_url(Connection::bug_report_url()); }, has_site},
};
std::span<const ActionRow> action_rows() { return ACTIONS; }
void add_action_row(Control& to, Shell& shell, const ActionRow& row) {
    auto& button = add_action(to, tr(row.label), tr(row.hint), tr(row.action, row.count ? row.count() : 0));
    button.name = row.label;
    button.pressed.connect(&button, [&shell, act = row.act] { act(shell); });
    if (!row.idle) return;
    const Options& options = *shell.main.options;
    shell.main.options->follow(
        button, {}, [&button, &options, idle = row.idle](const Value&) { button.set_disabled(idle(options)); });
}

// ---- Keys and buttons

std::vector<KeySection> key_sections() {
    std::vector<KeySection> all{
        {"MOVEMENT AND DROPS", {"move_left", "move_right", "far_left", "far_right", "soft_drop", "hard_drop"}},
        {"ROTATION AND HOLD", {"rotate_cw", "rotate_ccw", "next_rotate_cw", "next_rotate_ccw", "hold_piece"}},
        {"SPECIALS AND TARGETING", {"special_fire", "attack_1", "attack_2", "attack_3", "attack_4", "attack_5",
                                       "attack_6", "revenge", "discard_special"}},
        {"MODES AND EXTRAS", {}}};
    for (const auto& [action, label] : SettingsStore::ACTIONS)
        if (std::none_of(all.begin(), all.end(), [&action = action](const KeySection& section) {
                return std::find(section.actions.begin(), section.actions.end(), action) != section.actions.end();
            }))
            all.back().actions.push_back(action);
    return all;
}
void add_key_row(Control& to, Shell& shell, const std::string& action, bool pad) {
    auto& line = to.add<Row>(12);
    line.expand();
    line.set_margin({14, 5, 14, 5});
    auto& words = text_column(line);
    add_wrapped(words, KeyButton::label(action), strong_ink(15));
    if (!pad) {
        auto& clash = add_pill(words, Text(), warn_color());
        clash.place(Align::start, Align::center);
        clash.set_tooltip("Both actions fire on this key. Give one of them another key.");
        auto& label = *dynamic_cast<Label*>(&clash.child(0));
        follow(
            clash, shell.changed, [action] { return KeyButton::clash(action); },
            [&clash, &label](const std::string& others) {
                clash.set_visible(!others.empty());
                label.set_text(tr("SAME KEY AS %s", upper(others)));
            });
    }
    auto& button = line.add<KeyButton>(shell.main, action, pad);
    button.name = (pad ? "pad " : "key ") + action;
    button.set_look(small_look());
    button.set_min_size({150, press_height()});
    button.place(Align::end, Align::center);
}

// ---- About

void add_about(Control& to, Shell&) {
    auto& lines = add_card(to).add<Column>(6);
    add_wrapped(lines, tr("Zelvarin  %s", version_text()), strong_ink(16));
    add_wrapped(lines,
        "Clear lines to rain garbage on opponents; collect special blocks and unleash them on rivals (or yourself). Outlast everyone to win.",
        quiet_ink(14));
    add_wrapped(lines, "Made by the Zelvarin team, with free fonts and libraries and the voices of Flite.",
        {.size = 13, .color = legible(Palette->NEON_CYAN, Palette->BG_PANEL)});
}
void add_update_state(Control& to, Shell& shell) {
    auto& cell = to.add<Column>();
    cell.expand();
    auto& ask = add_action(cell, "Check for updates", "Compares this build with the latest release.", "Check");
    auto& place = cell.add<Column>(8);
    place.set_margin({14, 0, 14, 4});
    auto& told = add_wrapped(place, {}, quiet_ink(13));
    auto& get = small_button(place, Text());
    get.place(Align::start, Align::center);
    follow_update(shell.main, ask, told, get);
}
