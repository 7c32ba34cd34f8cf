#include "ui/people/name_prompts.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"
#include "ui/people/people.h"

void NamePrompts::_open(Prompt prompt, std::function<void(std::string)> on_yes, Fn on_no) {
    Dialog& dialog = _main.popups->make_dialog(std::move(prompt.title), Palette->NEON_CYAN);
    add_wrapped(dialog.content(), std::move(prompt.line), quiet_ink()).set_align(Align::center);
    auto& field = add_name_field(dialog.content(), prompt.name);
    field.set_hint("Your name");
    if (!prompt.note.shown.empty())
        add_wrapped(dialog.content(), std::move(prompt.note), small_ink()).set_align(Align::center);
    const auto yes = [&field, on_yes] { on_yes(trim(field.text())); };
    dialog.button(std::move(prompt.yes), Palette->NEON_CYAN).pressed.connect(this, yes);
    dialog.button(std::move(prompt.no), Palette->TEXT_DIM).pressed.connect(this, std::move(on_no));
    field.submitted.connect(this, yes);
    later(&field, [&field] {   // selected, so that typing replaces the old name
        field.take_focus();
        field.select_all();
    });
    _dialog = dialog;
}
void NamePrompts::_close() {
    if (_dialog) _dialog->remove();
}

void NamePrompts::_apply(const std::string& name) {
    if (name.empty()) return;
    const bool other = !same_person(name, Settings->nick);
    Settings->nick = name;
    Settings->nick_chosen = true;
    Settings->save_settings();
    if (other) person_changed.emit();
    _main.people->changed.emit();
}

bool NamePrompts::before_join(Action<> join) {
    const std::string name = lower(trim(Settings->nick));
    if (Settings->nick_prompted_join || (!name.empty() && name != "player")) return false;
    Settings->nick_prompted_join = true;
    Settings->save_settings();
    const auto done = [this, join](const std::string& chosen) { _close(), _apply(chosen), join(); };
    _open({"YOUR NAME", "You are about to join as \"Player\". What should everyone call you?", "JOIN AS THIS",
              "PLAY AS PLAYER", "You can change it any time under Profile."},
        done, [this, join] { _close(), join(); });
    return true;
}

void NamePrompts::edit() {
    const Text note = Net->is_connected_to_server()
                        ? Text("You are connected — this takes effect the next time you connect.")
                        : Text();
    const auto done = [this](const std::string& name) {
        if (!name.empty()) _close(), _apply(name);
    };
    _open({"YOUR NAME", "The name other players see.", "SAVE", "CANCEL", note, Settings->nick}, done,
        [this] { _close(); });
}
