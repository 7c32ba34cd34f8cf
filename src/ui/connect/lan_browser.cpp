#include "ui/connect/lan_browser.h"
#include "core/palette.h"
#include "net/protocol_field.h"
#include "ui/connect/full_game.h"
#include "ui/connect/server_row.h"

void LanBrowser::open(Popups& popups, Action<ServerAddress> pick) {
    if (only_in_full_game(popups, WebLite::solo_out("lan"))) return;
    auto& dialog = popups.make_dialog("LAN GAMES", Palette->NEON_CYAN);
    dialog.attach<LanBrowser>(dialog, std::move(pick));
}

LanBrowser::LanBrowser(Dialog& dialog, Action<ServerAddress> pick) : _dialog(dialog), _pick(std::move(pick)) {
    Control& content = dialog.content();
    dialog.set_width(phone_or(600, 480));
    _status = &add_wrapped(content, {}, {.size = phone_or(18, 15), .color = Palette->NEON_YELLOW});
    _status->set_align(Align::center);
    _list = &content.add<Column>(6);
    add_wrapped(content, "Games hosted on your local network show up here. On the host device, tap HOST A GAME.",
        quiet_ink(phone_or(15, 14)));
    dialog.button("RESCAN", Palette->NEON_CYAN).pressed.connect(this, &LanBrowser::_scan);
    dialog.button("CLOSE", Palette->TEXT_DIM).pressed.connect(&dialog, [&dialog] { dialog.dismiss(); });

    _scanner.found.connect(this, &LanBrowser::_show);
    _scanner.finished.connect(this, [this] {
        if (_found == 0) _status->set_text("No LAN games found. Is a host running on this network?");
    });
    _scan();
}

void LanBrowser::_scan() {
    _found = 0;
    _list->clear();
    _status->set_text("Scanning your network…");
    _scanner.scan();
}
void LanBrowser::_show(const LanScan::Found& game) {
    _status->set_text(tr("%d game(s) found — tap one to use it", ++_found));
    const std::string name = trim(plain_text(game.name));
    const ServerAddress address{game.host, game.port > 0 ? game.port : Protocol::PORT_ZELVARIN};
    auto& row = add_server_row(*_list, address.host,
        tr("%s  ·  %d/%d players  ·  Zelvarin", name.empty() ? tr("Zelvarin host") : name, game.players,
            game.max > 0 ? game.max : 6));
    row.pressed.connect(this, [this, address] {
        _pick(address);
        _dialog.remove();
    });
}
