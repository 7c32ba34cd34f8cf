#include "ui/connect/server_dialog.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/input.h"
#include "platform/system/system.h"
#include "ui/connect/connection.h"
#include "ui/connect/host_game.h"
#include "ui/connect/lan_browser.h"
#include "ui/connect/server_browser.h"
#include "ui/frame/main_screen.h"

void ServerDialog::open(MainScreen& main) {
    if (main.connection->dialog) main.connection->dialog->remove();
    const auto give_up = [&main] {
        if (Net->get_state() != ConnState::DISCONNECTED && Net->our_slot == 0 && !Net->is_spectating)
            main.connection->leave();
    };
    auto& dialog = main.popups->make_dialog("CONNECT", Palette->NEON_MAGENTA, {main.connection.get(), give_up});
    main.connection->dialog = Weak<Popup>(dialog);
    dialog.attach<ServerDialog>(main, dialog);
}

ServerDialog::ServerDialog(MainScreen& main, Dialog& dialog) : _main(main), _dialog(dialog) {
    constexpr float TWO_COLUMNS = 720;
    Control *left = &dialog.content(), *right = left;
    if (!is_phone()) dialog.set_width(420);
    else {
        auto& columns = dialog.content().add<Strip>(Strip::down, 12);
        left = &columns.add<Column>(6);
        right = &columns.add<Column>(6);
        // Aligns the second column with the first, which has the caption "Server" here
        auto& beside = add_wrapped(*right, std::string(" "), label_ink());
        fit_to_window(columns, [&dialog, &columns, &beside] {
            const bool wide = Dialog::most_width() >= TWO_COLUMNS;
            dialog.set_width(wide ? TWO_COLUMNS : 480);
            columns.set_way(wide ? Strip::across : Strip::down);
            for (Control* column : columns.children()) column->expand(wide);
            beside.set_visible(wide);
        });
    }
    _add_server(*left);
    _add_browsers(*right);
    _add_player(*left);
    add_wrapped(*right, "Team (optional)", label_ink());
    _team = &right->add<TextField>(Settings->team);
    _team->set_max_length(MAX_TEAM);
    _add_mode(*right);
    _add_buttons();
    // A browser's page only reaches servers of this protocol
    if (is_browser()) _fill(Settings->last_host == "localhost" ? "" : Settings->last_host, 0, Protocol::MODE_ZELVARIN);
    else _fill(Settings->last_host, Settings->last_port, Settings->mode);
    for (TextField* field : {_server, _nick, _team}) {
        field->set_min_size({0, phone_or(48, 0)});
        field->submitted.connect(this, &ServerDialog::_connect);
    }
}
void ServerDialog::_add_server(Control& to) {
    add_wrapped(to, "Server", label_ink());
    auto& row = to.add<Row>(8);
    _server = &row.add<TextField>();
    _server->expand();
    auto& recent = neon_button(row, std::string("▼"), Palette->NEON_CYAN);
    recent.name = "recent";
    recent.set_min_size({phone_or(52, 40), phone_or(48, 0)});
    recent.set_tooltip("Recent servers");
    recent.set_disabled(Settings->recent_servers.empty());
    recent.pressed.connect(this, [this, &recent] { _open_recent(recent); });
}
void ServerDialog::_add_browsers(Control& to) {
    auto& row = to.add<ButtonRow>();
    if (ServerList::available())
        row.button("Browse online", Palette->NEON_CYAN).pressed.connect(this, [this] {
            ServerBrowser::open(*_main.popups, {this, [this](const ListedServer& one) {
                                                    // Older lists have the port in the host's text
                                                    const ServerAddress written = read_address(one.host, 0);
                                                    _fill(written.host, one.port > 0 ? one.port : written.port,
                                                        one.port > 0 ? one.mode : "");
                                                }});
        });
    row.button("Find LAN", Palette->NEON_CYAN).pressed.connect(this, [this] {
        LanBrowser::open(*_main.popups,
            {this, [this](const ServerAddress& game) { _fill(game.host, game.port, Protocol::MODE_ZELVARIN); }});
    });
}
void ServerDialog::_add_player(Control& to) {
    add_wrapped(to, "Nickname", label_ink());
    _nick = &add_name_field(to, Settings->nick);
}
void ServerDialog::_add_mode(Control& to) {
    _modes = &dialog_option(to, "Mode", {Protocol::MODES.begin(), Protocol::MODES.end()}, 0);
    _modes->chosen.connect(this, [this] {   // sets the mode's usual port, unless the player has typed another one
        const ServerAddress typed = read_address(_server->text(), 0);
        _fill(typed.host, typed.port == _port_before ? 0 : typed.port, {});
    });
}
void ServerDialog::_add_buttons() {
    _status = &add_wrapped(_dialog.content(), {}, {.size = phone_or(18, 15), .color = Palette->NEON_YELLOW});
    _status->set_align(Align::center);
    _status->set_visible(false);
    _main.connection->status_changed.connect(this, [this] {
        _status->set_text(_main.connection->status);
        _status->set_visible(!_main.connection->status.empty());
    });
    auto& connect = _dialog.button("CONNECT", Palette->NEON_MAGENTA);
    connect.pressed.connect(this, &ServerDialog::_connect);
    _dialog.button("CANCEL", Palette->TEXT_DIM).pressed.connect(&_dialog, &Dialog::dismiss);
    neon_button(_dialog.foot(), "HOST A GAME", Palette->NEON_CYAN).pressed.connect(this, &ServerDialog::_host);
    later(this, [this, &connect] {
        if (pads.count() > 0) connect.take_focus();
        else if (!is_phone()) _nick->take_focus();
    });
}

// ---- The server

ServerDialog::Recent ServerDialog::read_recent(std::string_view entry) {
    const size_t bar = std::min(entry.find('|'), entry.size());
    const std::string_view address = entry.substr(0, bar);
    Recent found{std::string(address), std::string(entry.substr(std::min(bar + 1, entry.size())))};
    const size_t colon = address.rfind(':');   // the last colon, since an IPv6 address has more of them
    if (colon == 0 || colon == address.npos) return found;
    const int64_t port = whole_number(address.substr(colon + 1)).value_or(0);
    found.host = address.substr(0, colon);
    found.port = port > 0 && port <= 65535 ? int(port) : 0;
    return found;
}
void ServerDialog::_open_recent(Button& opener) {
    std::vector<Item> items;
    for (const std::string& entry : Settings->recent_servers) {
        const Recent server = read_recent(entry);
        const bool usual = server.port == 0 || server.port == Protocol::default_port(server.mode);
        items.push_back({.text = (usual ? server.host : to_text({server.host, server.port}))
                               + (server.mode.empty() ? "" : fmt("  (%s)", server.mode))});
    }
    open_menu(opener, std::move(items),
        {this, [this](int picked) {
             const Recent server = read_recent(Settings->recent_servers[size_t(picked)]);
             _fill(server.host, server.port > 0 ? server.port : Settings->last_port, server.mode);
         }});
}

std::string ServerDialog::_mode() const { return Protocol::MODES[size_t(std::max(_modes->picked(), 0))]; }
int ServerDialog::_usual_port() const { return Protocol::default_port(_mode()); }
void ServerDialog::_fill(const std::string& host, int port, const std::string& mode) {
    const auto known = std::find(Protocol::MODES.begin(), Protocol::MODES.end(), mode);
    if (known != Protocol::MODES.end()) _modes->set_picked(int(known - Protocol::MODES.begin()));
    _port_before = _usual_port();
    _server->set_text(port <= 0 || port == _port_before ? host : to_text({host, port}));
}

// ---- The buttons

void ServerDialog::_take_names() {
    Settings->nick = trim(_nick->text());
    Settings->nick_chosen = !Settings->nick.empty();
    Settings->team = _team->text();
}
void ServerDialog::_connect() {
    const auto say = [this](const std::string& text) { _main.connection->set_status(text); };
    const ServerAddress server = read_address(_server->text(), _usual_port());
    _take_names();
    if (Settings->nick.empty()) return say(tr("Enter a nickname."));
    if (server.host.empty() || server.port == 0) return say(tr("Enter a server, such as %s.", "example.org:31457"));
    _main.connection->connect(server.host, server.port, _mode());
    if (Net->get_state() == ConnState::CONNECTING) say(tr("Connecting to %s:%d…", server.host, server.port));
}
void ServerDialog::_host() {
    Settings->nick = trim(_nick->text());
    MainScreen& main = _main;
    _dialog.remove();
    main.host_game->open_dialog();
}
