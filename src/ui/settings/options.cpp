#include "ui/settings/options.h"
#include "base/log.h"
#include "core/audio.h"
#include "core/device.h"
#include "core/i18n.h"
#include "core/os_notify.h"
#include "core/palette.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/window.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/flourishes.h"
#include "ui/kit/scenes/backdrop.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/motd.h"
#include "ui/play/game_view.h"
#include "ui/play/ingame_chat.h"
#include "ui/settings/gfx_quality.h"

// ---- What has to happen after a change. Most options need nothing: whoever draws or plays asks for them each time.

struct Options::Effect {
    std::string_view key;
    void (*then)(MainScreen&) = nullptr;            // runs after the value is stored
    void (Options::*set)(const Value&) = nullptr;   // stores the value itself
};
namespace {
using Then = void (*)(MainScreen&);
constexpr Then REBUILD = [](MainScreen& main) { main.screens->rebuild(); };
constexpr Then RESCALE = [](MainScreen& main) { scene.set_content_scale(main.screens->current()->scale()); };
constexpr Then CHAT = [](MainScreen& main) { main.chat->replay(); };
constexpr Then FLAIR = [](MainScreen&) { Net->send_flair_tags(true); };   // other players see the change at once
}
// clang-format off
const Options::Effect Options::EFFECTS[] = {
    // Screens hear of a new theme by themselves
    {"theme", [](MainScreen& main) { Palette->apply_theme(Settings->theme), theme_wipe(main); }},
    {"language", nullptr, &Options::_set_language},
    {"backdrop_hue", [](MainScreen& main) { main.backdrop->apply_hue(); }},
    {"touch_scheme", [](MainScreen&) { Settings->touch_show_buttons = Settings->touch_scheme == 2; }},
    {"pad_ignores_arrows", [](MainScreen&) { Settings->refresh_input_map(); }},
    {"pad_swaps_sticks", [](MainScreen&) { Settings->refresh_input_map(); }},
    {"cpu_level", [](MainScreen&) { Net->send_vs_bot_diff(Settings->vs_bot_diff); }},

    {"music_pct", [](MainScreen&) { Audio->set_music_volume(Settings->music_volume); }},
    {"music_theme", [](MainScreen&) { Audio->refresh_music(); }},
    {"ui_sounds", [](MainScreen&) { if (Settings->ui_sounds) Audio->play_ui("toggle_on"); }},
    {"announcer", [](MainScreen&) { if (Settings->announcer) Audio->announce("ann_go"); }},

    {"gfx_quality", nullptr, &Options::_set_quality},
    {"crt_effect", [](MainScreen& main) { main.backdrop->apply_crt(); }},
    {"fullscreen", nullptr, &Options::_set_fullscreen},
    {"ui_size", RESCALE}, {"ui_size_touch", RESCALE}, {"rail_slim", REBUILD},
    {"cutout_fill", [](MainScreen&) { Device::apply_cutout(); }},
    {"vsync", [](MainScreen& main) { main.display->apply_vsync(); }},
    {"fps_cap", [](MainScreen& main) { main.display->apply_fps_cap(); }},

    {"modern_chat", CHAT}, {"chat_avatar_style", CHAT}, {"list_font_size", REBUILD}, {"chat_font", REBUILD}, {"partyline_style", REBUILD},
    {"motd_mode", [](MainScreen& main) { main.motd->apply_mode(); }},
    {"chat_sounds", [](MainScreen&) { if (Settings->chat_sounds) Audio->play_chat_ping("mention"); }},
    {"os_notify", [](MainScreen&) { if (Settings->os_notify) OsNotify::on_enabled(); }},

    {"cos_avatar", [](MainScreen& main) { FLAIR(main), CHAT(main); }}, {"cos_emblem", FLAIR}, {"cos_name_style", FLAIR}, {"cos_banner", FLAIR},
    {"cos_garbage", FLAIR}, {"cos_well", FLAIR}, {"cos_finisher", FLAIR}, {"cos_entrance", FLAIR}, {"cos_sting", FLAIR},

    // Not on the pages of the settings
    {"preferred_arena", nullptr, &Options::_set_arena},
    {"fighter_costume", nullptr, &Options::_set_costume},
    {"starred_rooms", nullptr, &Options::_set_starred},
};
// clang-format on
const Options::Effect* Options::_effect(std::string_view key) {
    const auto found =
        std::find_if(std::begin(EFFECTS), std::end(EFFECTS), [key](const Effect& effect) { return effect.key == key; });
    return found == std::end(EFFECTS) ? nullptr : found;
}

// ---- Setting and reading

Options::Options(MainScreen& main) : _main(main) {
    gfx_changed.connect(this, [this] {
        _main.backdrop->apply_bg_effects();
        _main.backdrop->apply_crt();
        _round_soon.ask();
        changed.emit();
    });
    main.display->fullscreen_changed.connect(this, [this] { changed.emit(); });
}
void Options::follow(Owner& owner, std::string_view key, std::function<void(const Value&)> show) {
    const auto refresh = [this, key = std::string(key), show = std::move(show)] { show(value(key)); };
    refresh();
    changed.connect(&owner, refresh);
}

static constexpr std::string_view SLOT = "qc_slot_";

void Options::set(const std::string& key, const Value& value) {
    const OptionRow* const row = option_row(key);
    const Effect* const effect = _effect(key);
    if (key.starts_with(SLOT)) _set_emote(key.substr(SLOT.size()), value);
    else if (effect && effect->set) (this->*effect->set)(value);
    else if (!row) return log_warning("There is no option %s", key);
    // Refused: the control that asked has to show the old value again
    else if (!_store(*row, value)) return changed.emit();
    else {
        if (row->tiers) gfx_refresh_quality();
        if (effect) effect->then(_main);
    }
    _changed(row && (row->kind.is == OptionKind::slider || row->kind.is == OptionKind::color));
}
void Options::_changed(bool soon) {
    if (soon) Settings->save_settings_soon();
    else Settings->save_settings();
    _round_soon.ask();
    changed.emit();
}

static bool is_hex_color(const std::string& text) {
    return text.size() == 6 && text.find_first_not_of("0123456789abcdef") == std::string::npos;
}
bool Options::_offers(const OptionRow& row, const Value& value) {
    if (row.kind.is == OptionKind::color) return value.text().empty() || is_hex_color(value.text());
    if (row.kind.is != OptionKind::list && row.kind.is != OptionKind::cycle) return true;
    const std::vector<Option> all = row.kind.options();
    return std::any_of(
        all.begin(), all.end(), [&value](const Option& option) { return option.id == value.text() && !option.locked; });
}
bool Options::_store(const OptionRow& row, const Value& value) {
    if (!_offers(row, value)) return false;
    const Value before = row.variable.get(*Settings);
    row.variable.set(*Settings, row.kind.range.unit == 1 ? value : Value(value.real() / row.kind.range.unit));
    return !(row.variable.get(*Settings) == before);
}

Value Options::value(std::string_view key) const {
    if (key.starts_with(SLOT)) return qc_slots().at(size_t(whole_number(key.substr(SLOT.size())).value_or(0)));
    if (key == "gfx_quality") return detect_gfx_quality();
    const OptionRow* const row = option_row(key);
    return row ? _for_screen(*row, row->variable.get(*Settings)) : Value();
}
Value Options::_for_screen(const OptionRow& row, const Value& stored) {
    return row.kind.range.unit == 1 ? stored : Value(std::lround(stored.real() * row.kind.range.unit));
}

// The round's screen may lie hidden behind the settings. It is measured and drawn anew when it shows again.
void Options::_refresh_round() {
    if (Control* const screen = _main.game_view->panel())
        screen->walk([](Control& part) {
            part.queue_layout();
            part.redraw();
            return true;
        });
}

// ---- Lists

std::string Options::label(std::string_view key) {
    if (key.starts_with(SLOT)) return tr("Slot %d", whole_number(key.substr(SLOT.size())).value_or(0) + 1);
    const OptionRow* const row = option_row(key);
    return row ? tr(row->label) : std::string(key);
}
static std::vector<Option> emotes() {
    std::vector<Option> all{{"", "— None —", "Leave this slot empty"}};
    for (const auto& emote : IngameChat::catalog()) {
        const auto [emoji, words] = LanguageStore::split_lead_emoji(emote.name.empty() ? emote.label : emote.name);
        all.push_back({std::string(emote.id), emoji.empty() ? words : words + "  " + emoji, std::string(emote.label)});
    }
    return all;
}
std::vector<Option> Options::options(std::string_view key) {
    if (key.starts_with(SLOT)) return emotes();
    const OptionRow* const row = option_row(key);
    return row && row->kind.options ? row->kind.options() : std::vector<Option>();
}
std::string Options::shown(std::string_view key) const {
    const std::string now = value(key).text();
    for (const Option& option : options(key))
        if (option.id == now) return tr(option.name);
    const OptionRow* const row = option_row(key);
    return row && row->kind.is == OptionKind::slider ? tr(row->kind.range.words, value(key).integer()) : now;
}

// ---- Those that need more than storing

void Options::_set_language(const Value& value) {
    I18n->set_language(value.text());
    _main.screens->rebuild();
}
void Options::_set_fullscreen(const Value& value) { _main.display->set_fullscreen(value.flag()); }
void Options::_set_quality(const Value& value) { apply_gfx_preset(value.text()); }
void Options::_set_arena(const Value& value) {
    Settings->preferred_arena = lower(value.text());
    Net->send_vs_arena(Settings->preferred_arena);
}
void Options::_set_costume(const Value& value) {
    if (value.list().size() < 2) return;
    const std::string fighter = lower(value.list()[0].text()), costume = value.list()[1].text();
    if (costume.empty()) Settings->fighter_costumes.erase(fighter);
    else Settings->fighter_costumes.set(fighter, costume);
    const auto chosen = Net->vs_chars.find(Net->our_slot);
    if (Net->versus_mode && chosen != Net->vs_chars.end() && chosen->second == fighter) Net->send_vs_costume(costume);
}
void Options::_set_starred(const Value& value) {
    std::vector<std::string> rooms;
    for (const Value& room : value.list()) {
        const std::string name = room_key(room.text());
        if (!name.empty() && std::find(rooms.begin(), rooms.end(), name) == rooms.end()) rooms.push_back(name);
    }
    Settings->starred_rooms = rooms;
}

std::string Options::renderer_note() const {
    const Map facts = graphics_facts();
    const bool compatible = facts["compatible"].flag(), wanted = Settings->renderer == "gl";
    const auto name = [](bool es) { return es ? "OpenGL ES 3.0" : "OpenGL 3.3"; };
    const std::string runs = tr(
        "Currently running: %s.", name(compatible) + (facts.has("adapter") ? "  ·  " + facts["adapter"].text() : ""));
    return wanted == window.compatible ? runs : runs + "\n" + tr("Restart Zelvarin to switch to %s.", name(wanted));
}

// ---- The emote wheel

std::vector<std::string> Options::qc_slots() {
    const auto usual = IngameChat::default_slots();
    std::vector<std::string> slots =
        Settings->qc_slots.empty() ? std::vector<std::string>(usual.begin(), usual.end()) : Settings->qc_slots;
    slots.resize(QC_SLOTS);
    return slots;
}
void Options::_set_emote(std::string_view slot, const Value& emote) {
    auto slots = qc_slots();
    const auto at = whole_number(slot);
    if (!at || *at < 0 || *at >= int64_t(slots.size())) return;
    slots[size_t(*at)] = emote.text();
    Settings->qc_slots = slots;
}
void Options::reset_emotes() {
    Settings->qc_slots.clear();
    _changed();
}

// ---- Resets

bool Options::resets(const OptionRow& row) {
    constexpr std::string_view KEPT[] = {
        "language", "gfx_quality", "fullscreen", "cutout_fill", "renderer", "cos_entrance"};
    return row.group != "looks" && std::find(std::begin(KEPT), std::end(KEPT), row.key) == std::end(KEPT);
}
Value Options::_usual(const OptionRow& row) {   // on a fresh install
    const bool big = Device::mobile() || SettingsStore::is_steam_deck(), phone_page = SettingsStore::web_phone();
    if (row.key == "touch_split") return phone_page;
    if (big && (row.key == "list_font_size" || row.key == "chat_font")) return phone_page ? 24 : 20;
    return _for_screen(row, SettingsStore::default_value(row.variable.variable));
}
void Options::reset_group(std::string_view group) {
    for (const OptionRow& row : option_rows())
        if (row.group == group && resets(row)) set(std::string(row.key), _usual(row));
}
bool Options::is_reset(std::string_view group) const {
    return std::all_of(option_rows().begin(), option_rows().end(),
        [&](const OptionRow& row) { return row.group != group || !resets(row) || value(row.key) == _usual(row); });
}
