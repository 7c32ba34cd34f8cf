#include "ui/connect/server_browser.h"
#include "core/palette.h"
#include "platform/system/input.h"
#include "ui/connect/server_row.h"

void ServerBrowser::open(Popups& popups, Action<ListedServer> pick) {
    auto& dialog = popups.make_dialog("ONLINE SERVERS", Palette->NEON_CYAN);
    dialog.attach<ServerBrowser>(dialog, std::move(pick));
}

ServerBrowser::ServerBrowser(Dialog& dialog, Action<ListedServer> pick) : _dialog(dialog), _pick(std::move(pick)) {
    Control& content = dialog.content();
    dialog.set_width(phone_or(600, 480));
    _status = &add_wrapped(content, {}, {.size = phone_or(18, 15), .color = Palette->NEON_YELLOW});
    _status->set_align(Align::center);
    _rows = &content.add<Column>(6);
    dialog.button("CLOSE", Palette->TEXT_DIM).pressed.connect(&dialog, [&dialog] { dialog.dismiss(); });
    _list.changed.connect(this, &ServerBrowser::_show);
    _list.load();
}

void ServerBrowser::_show() {
    _status->set_text(_list.status);
    if (_rows->child_count() == int(_list.servers.size())) return;
    _rows->clear();
    for (const ListedServer& one : _list.servers) {
        const std::string about = tr("%s  ·  %s  ·  %s players  ·  %s ms", one.mode,
            one.country.empty() ? tr("Unknown") : one.country, one.players, one.ping);
        add_server_row(*_rows, one.host, about).pressed.connect(this, [this, one] {
            _pick(one);
            _dialog.remove();
        });
    }
    if (pads.count() > 0) later(_rows, [this] { focus_first(*_rows); });
}
