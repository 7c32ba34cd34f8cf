#include "ui/connect/host_game.h"
#include "core/maker.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "net/net_server.h"
#include "platform/system/http.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/connect/connection.h"
#include "ui/connect/full_game.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/lobby/chat_view.h"
#include "ui/play/ingame_chat.h"

static constexpr int PORT = Protocol::PORT_ZELVARIN;

HostGame::HostGame(MainScreen& main) : _main(main) {
    // Tells the guests that the game ends; else they would wait for the host
    window.closing.connect(this, &HostGame::stop);
}
HostGame::~HostGame() = default;

// ---- The host

bool is_private(const std::string& a) {
    const int second = int(whole_number(split(a + ".", '.')[1]).value_or(0));
    return a.starts_with("10.") || a.starts_with("192.168.") || (a.starts_with("172.") && second >= 16 && second < 32);
}
static std::string lan_address() {   // a private address if there is one
    std::string found = "127.0.0.1";
    for (const std::string& address : local_addresses()) {
        // 169.254: the device has got no address from its network
        if (address.find(':') != address.npos || address.starts_with("169.254.")) continue;
        if (is_private(address)) return address;
        if (found == "127.0.0.1") found = address;
    }
    return found;
}
bool HostGame::running() const { return _server && _server->is_running(); }
void HostGame::before_end(Action<> go) {
    if (!running() || Net->server_table().players.size() < 2) return go();
    _main.popups->ask("HOST A GAME", "Your game ends for everybody in it.", "DISCONNECT", std::move(go), "CANCEL");
}
int HostGame::port() const { return _server ? _server->port() : 0; }

std::string HostGame::start(int port) {
    const std::string in_use = tr("Couldn't start server on port %d (in use?).", port);
    // Tries the port before the player leaves his room: he would lose it for nothing
    if (port != this->port() && !Listener().listen(port).empty()) return in_use;
    _main.connection->leave();   // this also ends a host that still runs
    if (!_server) {
        _server = std::make_unique<NetServer>();
        _server->log_line.connect(this, [this](const std::string& line, bool told_in_room) {
            if (!told_in_room) _say(line);
        });
    }
    _server->configure(Settings->host_rotation == "srs", Settings->host_specials, Settings->host_speed);
    if (!_server->start(port)) return in_use;
    _address = to_text({lan_address(), _server->port()});
    Settings->last_host = "127.0.0.1";
    Settings->last_port = _server->port();
    Settings->mode = Protocol::MODE_ZELVARIN;
    Net->connect_to_server(Settings->last_host, Settings->last_port, Settings->nick, Settings->team, Settings->mode);
    _main.connection->set_status(tr("Hosting on port %d — connecting…", _server->port()));
    return {};
}
void HostGame::stop() {
    if (!running()) return;
    _server->stop();
    _address.clear();
    _main.chat->say(rich("[color=#9fe7ff][lb]server] %s[/color]", tr("Stopped.")));
}
void HostGame::_say(const std::string& line) {
    const Markup text = rich("[color=#9fe7ff][lb]server] %s[/color]", line);
    _main.chat->say(text);
    _main.ingame_chat->game_chat(text);
}

// ---- The dialog

void HostGame::open_dialog() {
    if (only_in_full_game(*_main.popups, WebLite::solo_out("host"))) return;
    auto& dialog = _main.popups->make_dialog("HOST A GAME", Palette->NEON_CYAN);
    Control& content = dialog.content();
    dialog.set_width(phone_or(600, 480));
    add_wrapped(content, "Your nickname", label_ink());
    auto& nick = add_name_field(content, Settings->nick);
    _add_addresses(content);
    _add_rules(content);
    auto& status = add_wrapped(content, {}, {.size = phone_or(18, 15), .color = Palette->NEON_YELLOW});
    status.set_align(Align::center);
    status.set_visible(false);

    const auto start = [this, &dialog, &nick, &status] {
        const auto say = [&status](Text text) {
            status.set_text(std::move(text));
            status.set_visible(true);
        };
        const std::string name = trim(nick.text());
        if (name.empty()) return say("Enter a nickname.");
        Settings->nick = name;
        Settings->nick_chosen = true;
        Settings->mode = Protocol::MODE_ZELVARIN;
        Settings->save_settings();
        const std::string problem = this->start(dialog_port);
        if (problem.empty()) dialog.remove();
        else say(problem);
    };
    nick.submitted.connect(&dialog, start);
    auto& host = dialog.button("START HOSTING", Palette->NEON_MAGENTA);
    host.pressed.connect(&dialog, start);
    later(&host, [&host] { host.take_focus(); });   // so that Enter starts the host
    dialog.button("CANCEL", Palette->TEXT_DIM).pressed.connect(&dialog, [&dialog] { dialog.dismiss(); });
}

// True for an IP address. The text comes from a foreign service, so nothing else is shown
static bool is_address(std::string_view text) {
    const size_t dots = size_t(std::count(text.begin(), text.end(), '.')),
                 colons = size_t(std::count(text.begin(), text.end(), ':'));
    const bool plain = text.find_first_not_of(colons ? "0123456789abcdefABCDEF:." : "0123456789.") == text.npos;
    return plain && text.size() >= 3 && text.size() <= 45 && (colons ? colons >= 2 : dots == 3);
}

// The addresses of this game, with buttons that share them or copy them to the clipboard.
void HostGame::_add_addresses(Control& to) {
    const std::string lan = lan_address();
    add_wrapped(to, tr("LAN:  %s : %d", lan, PORT), {.size = phone_or(17, 15), .color = Palette->TEXT_BRIGHT});
    auto& internet =
        add_wrapped(to, "Internet:  looking up…", {.size = phone_or(17, 15), .color = Palette->NEON_YELLOW});
    add_wrapped(to, tr("Others connect with Mode = Zelvarin. Internet play needs TCP %d forwarded.", PORT),
        quiet_ink(phone_or(15, 14)));

    const auto hand_out = [](Button& button, const ServerAddress& address, const std::string& invitation) {
        if (share(invitation)) return;
        set_clipboard(to_text(address));
        button.set_text("Copied ✓");
    };
    auto& row = to.add<ButtonRow>();
    auto& copy_lan = row.button(is_phone() ? Text("Share LAN") : Text("Copy LAN"), Palette->NEON_CYAN);
    copy_lan.pressed.connect(&copy_lan, [&copy_lan, hand_out, lan] {
        hand_out(copy_lan, {lan, PORT},
            tr("Join my Zelvarin game! Server %s:%d — pick Zelvarin mode in Connect.", lan, PORT));
    });
    auto& copy_internet = row.button(is_phone() ? Text("Share Internet") : Text("Copy Internet"), Palette->NEON_CYAN);
    const auto found = std::make_shared<std::string>();
    copy_internet.pressed.connect(&copy_internet, [&copy_internet, hand_out, found] {
        if (found->empty()) {
            const std::string text = copy_internet.text();
            copy_internet.set_text("Not ready yet…");
            copy_internet.set_disabled(true);
            return void(after_ms(&copy_internet, 1500,
                [&copy_internet, text] { copy_internet.set_text(text), copy_internet.set_disabled(false); }));
        }
        hand_out(copy_internet, {*found, PORT},
            tr("Join my Zelvarin game! Server %s:%d — pick Zelvarin mode in Connect (host must forward TCP %d).",
                *found, PORT, PORT));
    });

    const auto give_up = [&internet, &copy_internet](Text why) {
        internet.set_text(std::move(why));
        copy_internet.set_visible(false);   // there is no address to copy
    };
    const std::string service = maker_value("ip_service");
    if (service.empty()) return give_up("Internet IP: unavailable");
    fetch(&internet, {.url = service, .timeout_ms = 8000, .most_bytes = 4096},
        [&internet, found, give_up](const Answer& answer) {
            if (answer.outcome == Answer::not_started) return give_up("Internet IP: unavailable");
            const std::string address = trim(answer.body);
            if (answer.outcome != Answer::answered || answer.status != 200 || !is_address(address))
                return give_up("Internet:  unavailable (no connection?)");
            *found = address;
            internet.set_text(tr("Internet:  %s : %d", address, PORT));
        });
}

void HostGame::_add_rules(Control& to) {
    add_wrapped(to, "GAME RULES", {.size = phone_or(16, 14), .color = Palette->NEON_CYAN});
    const struct Rule {
        Text label;
        std::string& setting;
        std::vector<std::string> values, items;
    } rules[] = {
        {"Rotation", Settings->host_rotation, {"classic", "srs"}, {"Classic", "SRS + 7-bag"}},
        {"Specials", Settings->host_specials, {"pure", "classic", "2.0"},
            {"Pure — no specials", "Classic specials", "Zelvarin 2.0 specials"}},
        {"Speed", Settings->host_speed, {"fast", "relaxed"}, {"Fast", "Relaxed (1s piece delay)"}},
    };
    for (const Rule& rule : rules) {
        const auto now = std::find(rule.values.begin(), rule.values.end(), rule.setting);
        auto& choice =
            dialog_option(to, rule.label, rule.items, now == rule.values.end() ? 0 : int(now - rule.values.begin()));
        choice.chosen.connect(&choice, [&setting = rule.setting, values = rule.values](int picked) {
            setting = values[size_t(picked)];
            Settings->save_settings();
        });
    }
    add_wrapped(to, "Applies to games you host. Everyone who joins plays by these rules.", quiet_ink(14));
}
