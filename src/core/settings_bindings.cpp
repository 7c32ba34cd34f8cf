// Which keys and pad buttons play the game. The whole map is made anew from the defaults and the player's own bindings
// whenever one of them or the pads change.
#include "base/format.h"
#include "core/settings.h"
#include "platform/system/files.h"
#include "platform/system/pad_signs.h"
#include "platform/system/system.h"
#include <set>

namespace {

using Inputs = std::map<std::string, std::vector<Input>, std::less<>>;

Input key(Key place) { return {Input::place, int(place)}; }
Input letter(char character) { return {Input::character, character}; }
Input button(int number) { return {Input::pad_button, number}; }
Input axis(int number, float direction) { return {Input::pad_axis, number, direction}; }

const Inputs& default_keys() {
    static const Inputs keys = {
        {"move_left", {key(Key::left)}},
        {"move_right", {key(Key::right)}},
        {"soft_drop", {key(Key::down)}},
        {"hard_drop", {key(Key::space)}},
        {"rotate_cw", {key(Key::up), letter('x')}},
        {"rotate_ccw", {letter('z')}},
        {"next_rotate_cw", {letter('s')}},
        {"next_rotate_ccw", {letter('a')}},
        {"hold_piece", {letter('c'), key(Key::shift)}},
        {"discard_special", {letter('d')}},
        {"revenge", {letter('r')}},
        {"special_fire", {key(Key::enter), key(Key::keypad_enter)}},
        {"attack_1", {letter('1')}},
        {"attack_2", {letter('2')}},
        {"attack_3", {letter('3')}},
        {"attack_4", {letter('4')}},
        {"attack_5", {letter('5')}},
        {"attack_6", {letter('6')}},
        {"far_left", {key(Key::home)}},
        {"far_right", {key(Key::end)}},
        {"emote_wheel", {letter('e')}},
        {"fire_shot", {letter('f')}},
        {"vs_super", {letter('v')}},
        {"vs_taunt", {letter('b')}},
        {"squad_swap", {letter('q')}},
        {"target_prev", {}},
        {"target_next", {}},
    };
    return keys;
}

// A Steam Deck sends arrows, Enter and Escape along with its buttons: one press would count twice. Elsewhere the input
// router drops such echoes, and the keyboard beside a pad goes on to work.
const Inputs& keys_sent_by_pads() {
    static const std::vector<Input> arrows = {key(Key::left), key(Key::right), key(Key::up), key(Key::down)};
    static const Inputs keys = {
        {"move_left", arrows},
        {"move_right", arrows},
        {"soft_drop", arrows},
        {"rotate_cw", arrows},
        {"rotate_ccw", arrows},
        {"ui_left", arrows},
        {"ui_right", arrows},
        {"ui_up", arrows},
        {"ui_down", arrows},
        {"ui_accept", {key(Key::enter), key(Key::keypad_enter), key(Key::space)}},
        {"ui_cancel", {key(Key::escape)}},
    };
    return keys;
}

// Actions that only one mode has. While that mode runs, and as long as the player gives them no button, they borrow the
// button of another action. The blaster's shot takes "up" on the D-pad from the hard drop, which keeps Y.
const std::map<std::string, std::string, std::less<>> TWINS = {
    {"vs_super", "target_next"}, {"vs_taunt", "target_prev"}, {"fire_shot", "hard_drop"}};

std::optional<Input> input_of(std::string_view code) {
    const auto parts = split(code, ':');
    const auto number = parts.size() == 2 ? whole_number(parts[1]) : std::nullopt;
    if (!number) return {};
    if (parts[0] == "btn") return button(int(*number));
    if (parts[0] == "axis") return axis(int(*number), 1);
    return {};
}

std::string code_of(const Input& input) {   // sticks have none: they cannot be bound
    if (input.kind == Input::pad_button) return fmt("btn:%d", input.code);
    const bool trigger = input.code == Pad::left_trigger || input.code == Pad::right_trigger;
    return input.kind == Input::pad_axis && trigger && input.direction > 0 ? fmt("axis:%d", input.code) : "";
}

bool is_fixed(const Input& input) {   // d-pad and sticks always keep their actions
    return code_of(input).empty()
        || (input.kind == Input::pad_button && input.code >= Pad::up && input.code <= Pad::right);
}

Inputs pad_inputs(const Map& own_bindings) {
    const auto& actions = SettingsStore::PAD_ACTIONS;
    const Inputs& defaults = SettingsStore::pad_default_map();
    Inputs inputs = defaults;
    for (const auto& [action, code] : own_bindings) {
        if (std::find(actions.begin(), actions.end(), action) == actions.end()) continue;
        const std::optional<Input> input = input_of(code.text());
        // A button plays one action only. What it does in menus stays
        if (input && !code_of(*input).empty())
            for (const std::string& other : actions) std::erase(inputs[other], *input);
        const auto usual = defaults.find(action);
        inputs[action] = usual == defaults.end() ? std::vector<Input>() : usual->second;
        std::erase_if(inputs[action], [](auto& old) { return !is_fixed(old); });
        if (input) inputs[action].push_back(*input);
    }
    return inputs;
}

}

const std::vector<SteeringValues::ActionLabel> SteeringValues::ACTIONS = {
    {"move_left", "Move Left"},
    {"move_right", "Move Right"},
    {"soft_drop", "Soft Drop"},
    {"hard_drop", "Hard Drop"},
    {"rotate_cw", "Rotate CW"},
    {"rotate_ccw", "Rotate CCW"},
    {"next_rotate_cw", "Rotate Next CW"},
    {"next_rotate_ccw", "Rotate Next CCW"},
    {"hold_piece", "Hold"},
    {"discard_special", "Discard Special"},
    {"revenge", "Revenge (last attacker)"},
    {"special_fire", "Fire Special at Target"},
    {"attack_1", "Special on 1"},
    {"attack_2", "Special on 2"},
    {"attack_3", "Special on 3"},
    {"attack_4", "Special on 4"},
    {"attack_5", "Special on 5"},
    {"attack_6", "Special on 6"},
    {"far_left", "Slam Left"},
    {"far_right", "Slam Right"},
    {"emote_wheel", "Emote Wheel"},
    {"fire_shot", "Fire Blaster (ball modes)"},
    {"vs_super", "Super (Pugilox)"},
    {"vs_taunt", "Taunt (Pugilox)"},
    {"squad_swap", "Swap Squad Lead (Palisar)"},
};

const std::vector<std::string> SettingsStore::PAD_ACTIONS = {"hard_drop", "rotate_cw", "rotate_ccw", "hold_piece",
    "discard_special", "special_fire", "target_prev", "target_next", "revenge", "far_left", "far_right", "emote_wheel",
    "vs_super", "vs_taunt", "fire_shot"};

const std::map<std::string, std::vector<Input>, std::less<>>& SettingsStore::pad_default_map() {
    static const Inputs inputs = {
        {"move_left", {axis(Pad::left_x, -1), button(Pad::left)}},
        {"move_right", {axis(Pad::left_x, 1), button(Pad::right)}},
        {"soft_drop", {axis(Pad::left_y, 1), button(Pad::down)}},
        {"hard_drop", {button(Pad::up), button(Pad::y)}},
        {"rotate_cw", {button(Pad::a)}},
        {"rotate_ccw", {button(Pad::b)}},
        {"hold_piece", {button(Pad::x)}},
        {"discard_special", {axis(Pad::left_trigger, 1)}},
        {"far_left", {button(Pad::left_stick)}},
        {"far_right", {button(Pad::right_stick)}},
        {"target_prev", {button(Pad::left_shoulder)}},
        {"target_next", {button(Pad::right_shoulder)}},
        {"special_fire", {axis(Pad::right_trigger, 1)}},
        {"revenge", {button(Pad::back)}},
    };
    return inputs;
}

void SettingsStore::refresh_input_map() {
    sticks_swapped = pad_swaps_sticks;
    Inputs map = ui_bindings();
    map.insert(default_keys().begin(), default_keys().end());
    for (const auto& [action, code] : keybinds)
        if (map.contains(action)) map[action] = {key(Key(code.integer()))};
    std::set<std::string> letters{"p", "t"};   // break and chat
    for (const auto& [action, inputs] : map)
        for (const Input& input : inputs)
            if (input.kind == Input::character) letters.insert(std::string(1, char(input.code)));
    // A letter also works by its place on the keyboard, unless the letter that is printed there has a task of its own
    for (auto& [action, inputs] : map) {
        if (action.starts_with("ui_")) continue;
        for (size_t i = 0, count = inputs.size(); i < count; ++i) {
            const Key place = Key(inputs[i].code);
            const std::string printed = lower(key_name(place));
            if (inputs[i].kind == Input::character
                && (printed == std::string(1, char(place)) || !letters.contains(printed)))
                inputs.push_back(key(place));
        }
    }
    if (pad_ignores_arrows && has_gamepad() && is_steam_deck())
        for (const auto& [action, keys] : keys_sent_by_pads())
            std::erase_if(map[action], [&keys = keys](const Input& input) {
                return std::find(keys.begin(), keys.end(), input) != keys.end();
            });

    for (const auto& [action, inputs] : pad_inputs(padbinds))
        map[action].insert(map[action].end(), inputs.begin(), inputs.end());
    for (auto& [action, inputs] : map) bindings[action] = std::move(inputs);
}

int SteeringValues::keycode_for(std::string_view action) const {
    if (const Value* own = keybinds.find(action)) return own->integer();
    const auto bound = bindings.find(action);
    if (bound == bindings.end()) return 0;
    const auto key =
        std::find_if(bound->second.begin(), bound->second.end(), [](auto& input) { return input.is_key(); });
    return key == bound->second.end() ? 0 : key->code;
}

void SettingsStore::rebind(std::string_view action, int key) {
    keybinds.set(action, key);
    refresh_input_map();
}

std::string SteeringValues::pad_input_for(std::string_view action) const {
    if (const Value* own = padbinds.find(action)) return own->text() == "none" ? "" : own->text();
    if (const auto twin = TWINS.find(action); twin != TWINS.end()) {
        const std::string shared = pad_input_for(twin->second);
        return action == "fire_shot" && !shared.empty() ? code_of(button(Pad::up)) : shared;
    }
    const Inputs& defaults = SettingsStore::pad_default_map();
    const auto usual = defaults.find(action);
    if (usual == defaults.end()) return "";
    const auto input = std::find_if_not(usual->second.begin(), usual->second.end(), is_fixed);
    return input == usual->second.end() ? "" : code_of(*input);
}

void SettingsStore::pad_rebind(std::string_view action, std::string_view code) {
    std::string old = pad_input_for(action);
    if (pad_twin_active(action)) {
        if (code == old) return;
        old.clear();   // the old button was only borrowed
    }
    for (const std::string& other : PAD_ACTIONS) {
        if (other == action || code.empty()) continue;
        if (pad_twin_active(other) && TWINS.find(other)->second != action) continue;
        if (pad_input_for(other) == code) padbinds.set(other, old.empty() ? "none" : old);
    }
    padbinds.set(action, code.empty() ? "none" : code);
    refresh_input_map();
}

bool SteeringValues::pad_twin_active(std::string_view action) const {
    return TWINS.contains(action) && !padbinds.has(action) && !pad_input_for(action).empty();
}

std::string SteeringValues::pad_name(std::string_view code) {
    static const std::map<int, std::string> BUTTONS = {{Pad::a, "A"}, {Pad::b, "B"}, {Pad::x, "X"}, {Pad::y, "Y"},
        {Pad::back, "View / Select"}, {Pad::start, "Menu / Start"}, {Pad::left_stick, "L3"}, {Pad::right_stick, "R3"},
        {Pad::left_shoulder, "LB"}, {Pad::right_shoulder, "RB"}, {Pad::up, "D-Pad ↑"}, {15, "Share"}, {16, "Paddle 1"},
        {17, "Paddle 2"}, {18, "Paddle 3"}, {19, "Paddle 4"}};
    const auto input = input_of(code);
    if (!input) return "-";
    if (input->kind == Input::pad_axis) return pad_sign(input->code == Pad::left_trigger ? "LT" : "RT");
    const auto name = BUTTONS.find(input->code);
    return name == BUTTONS.end() ? fmt("Button %d", input->code) : pad_sign(name->second);
}

bool SettingsStore::has_gamepad() { return pads.count() > 0; }

bool SettingsStore::is_steam_deck() {
    static std::optional<bool> known;   // a "no" counts only once the graphics adapter is known
    if (known) return *known;
    if (has_env("SteamDeck") || has_env("SteamGamepadUI")) return known.emplace(true);
    const std::string adapter = lower(system_facts()["adapter"].text());
    for (const char* name : {"custom gpu 0405", "custom gpu 0932", "custom gpu 1435", "vangogh", "sephiroth"})
        if (adapter.find(name) != adapter.npos) return known.emplace(true);
    const auto line = [](std::string_view name) {
        return trim(split(read_file(fmt("/sys/devices/virtual/dmi/id/%s", name)).value_or(""), '\n')[0]);
    };
    const std::string product = line("product_name");
    const bool deck = product == "Jupiter" || product == "Galileo" || line("sys_vendor") == "Valve";
    if (deck || !adapter.empty()) known = deck;
    return deck;
}
