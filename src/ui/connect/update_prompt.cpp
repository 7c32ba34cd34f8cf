#include "ui/connect/update_prompt.h"
#include "core/palette.h"
#include "ui/connect/connect_screen.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/version_check.h"
#include "ui/lobby/lobby.h"
#include "ui/play/round_flow.h"
#include "ui/shell/shell.h"

UpdatePrompt::UpdatePrompt(MainScreen& main) : _main(main), _offer(main.version_check->updater) {
    // The offer only opens over menus. A player who plays, has just lost or writes a line would answer it by accident
    _offer.player_is_busy = [&main] {
        const bool in_menus = main.shell->showing() || main.connect_screen->showing() || main.lobby->showing();
        return main.round->in_progress || !in_menus || scene.typing();
    };
    _offer.show.connect(this, &UpdatePrompt::_open);
    main.version_check->updater.changed.connect(this, &UpdatePrompt::_render);
    main.screens->rebuilt.connect(this, [this] {   // a change of theme has closed the dialog
        if (std::exchange(_offer.open, false)) _open();
    });
}

void UpdatePrompt::_open() {
    _offer.open = true;
    auto& dialog =
        _main.popups->make_dialog("UPDATE AVAILABLE", Palette->NEON_YELLOW, {this, [this] { _offer.close(false); }});
    _dialog = dialog;
    dialog.set_width(460);
    Control& content = dialog.content();
    _message = &add_wrapped(content, {}, {.size = phone_or(19, 15), .color = Palette->TEXT_BRIGHT});
    _bar = &content.add<Progress>();
    _bar->set_look(
        {.track = {.fill = Color{1, 1, 1, 0.08f}, .radius = 4}, .fill = {.fill = Palette->NEON_YELLOW, .radius = 4}});
    _bar->set_min_size({0, 14});
    _choices = &content.add<Column>(8);
    _add_buttons();
    _render();
}

void UpdatePrompt::_render() {
    if (!_dialog) return;
    _message->set_text(_offer.message());
    _bar->set_visible(_offer.step() == UpdateOffer::Step::busy);
    _bar->set_part(_main.version_check->updater.progress);
    if (_offer.step() != _step) _add_buttons();
}

void UpdatePrompt::_add_buttons() {
    _step = _offer.step();
    _choices->clear();
    if (_offer.action_text().empty()) return;
    auto& row = _choices->add<ButtonRow>();
    auto& act = row.button(_offer.action_text(), Palette->NEON_YELLOW, true);
    act.pressed.connect(this, [this] {
        if (_offer.act()) _close(true);
    });
    row.button("Later", Palette->TEXT_DIM).pressed.connect(this, [this] { _close(true); });
    if (!_offer.note().empty())
        add_wrapped(*_choices, _offer.note(), quiet_ink(phone_or(15, 12))).set_align(Align::center);
    later(&act, [&act] { act.take_focus(); });
}

void UpdatePrompt::_close(bool put_off) {
    _offer.close(put_off);
    _dialog->remove();
}
