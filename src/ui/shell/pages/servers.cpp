#include "core/settings.h"
#include "core/web_lite.h"
#include "net/lan_scan.h"
#include "net/net.h"
#include "ui/connect/connection.h"
#include "ui/connect/host_game.h"
#include "ui/connect/server_dialog.h"
#include "ui/connect/server_list.h"
#include "ui/frame/toasts.h"
#include "ui/shell/pages.h"
#include <set>

namespace {

struct Server {   // all that a server's row shows
    std::string id{}, host{}, mode{};
    int port = 0;   // 0: the protocol's usual port
    std::string about{};
    bool here = false;   // we are connected to it
    bool operator==(const Server&) const = default;
};

class ServersPage : public Page {
public:
    explicit ServersPage(Shell&);
    Control* build(Control& head, Control& body) override;
    void opened() override;

private:
    struct Section {
        Text title, button{}, hint{};
        Fn act{};
        std::function<std::string()> status = [] { return std::string(); };
        std::function<std::vector<Server>()> servers;
    };
    Column& _add_section(Control& to, const Section&);
    Control& _add_server(Control& to, const Server&);
    void _add_line(Control& head), _add_direct(Control& to);
    void _scan(), _connect(std::string host, int port, const std::string& mode),
        _connect_typed(TextField&, const std::string& mode);
    std::vector<Server> _listed() const;

    ServerList _list;
    LanScan _lan;
    std::vector<Server> _found;   // on the local network
    bool _scanning = false, _unfolded = !ServerList::available();
    std::string _typed;
};

ServersPage::ServersPage(Shell& shell) : Page(shell) {
    _list.changed.connect(this, [this] { this->shell.refresh(); });
    _lan.found.connect(this, [this](const LanScan::Found& game) {
        if (main.host_game->address() == to_text({game.host, game.port})) return;   // the game that this program hosts
        const std::string name = trim(plain_text(game.name));
        _found.push_back({.host = game.host,
            .mode = Protocol::MODE_ZELVARIN,
            .port = game.port,
            .about = fmt("%s  ·  %s", name.empty() ? tr("Zelvarin host") : name,
                tr("%d/%d players", game.players, game.max > 0 ? game.max : 6))});
        this->shell.refresh();
    });
    _lan.finished.connect(this, [this] {
        _scanning = false;
        this->shell.refresh();
    });
}
void ServersPage::opened() {
    if (ServerList::available()) _list.load();
    if (!_scanning) _scan();   // games found earlier may have ended
}
void ServersPage::_scan() {
    if (!WebLite::solo_out("lan").empty()) return;
    _found.clear();
    _scanning = true;
    _lan.scan();
    shell.refresh();
}

// ---- Known servers

std::vector<Server> recent() {
    std::vector<Server> servers;
    for (const std::string& entry : Settings->recent_servers) {
        const auto [host, mode, port] = ServerDialog::read_recent(entry);
        const std::string address = port > 0 ? to_text({host, port}) : host;
        servers.push_back(
            {.host = host, .mode = mode, .port = port, .about = address + (mode.empty() ? "" : "  ·  " + mode)});
    }
    return servers;
}
std::vector<Server> ServersPage::_listed() const {
    std::vector<Server> servers;
    for (const ListedServer& one : _list.servers) {
        // Older lists have the port in the host's text
        const ServerAddress address = read_address(one.host, one.port);
        servers.push_back({.host = address.host,
            .mode = one.mode,
            .port = address.port,
            .about = fmt("%s  ·  %s  ·  %s  ·  %s ms", one.mode,
                one.country.empty() ? tr("Unknown") : upper(one.country), tr("%s players", one.players), one.ping)});
    }
    return servers;
}
std::vector<Server> marked(std::vector<Server> servers) {   // removes duplicates, and marks the connected server
    std::set<std::string> known;
    for (Server& one : servers) {
        one.id = fmt("%s:%d %s", lower(one.host), one.port, one.mode);
        one.here = Net->is_connected_to_server() && lower(one.host) == lower(Net->last_host)
                && (one.port == 0 || one.port == Net->last_port);
    }
    std::erase_if(servers, [&known](const Server& one) { return !known.insert(one.id).second; });
    return servers;
}
std::string words(ServerList::State state) {
    switch (state) {
        case ServerList::loading: return tr("Loading server list…");
        case ServerList::outdated: return tr("Showing the last list (couldn't refresh it).");
        case ServerList::none: return tr("No servers listed right now.");
        case ServerList::failed: return tr("Couldn't load the server list right now.");
        default: return {};
    }
}

// ---- The page

Control* ServersPage::build(Control& head, Control& body) {
    _add_line(add_head(head));
    if (ServerList::available())
        _add_section(body, {"ONLINE SERVERS", "REFRESH", "Fetch the list again", [this] { _list.load(true); },
                               [this] { return words(_list.state); }, [this] { return _listed(); }});
    show_while(
        _add_section(body, {.title = "RECENT", .servers = recent}), [] { return !Settings->recent_servers.empty(); });

    auto& bar = body.add<Button>();
    bar.name = "direct";
    bar.set_look(padded(small_look(), {14, 8, 14, 8}));
    bar.set_align(Align::start);
    bar.set_min_size({0, press_height()});
    bar.set_tooltip("Type an address, host a game, or look for games on this network");
    bar.pressed.connect(this, [this] {
        _unfolded = !_unfolded;
        shell.refresh();
    });
    follow(
        bar, [this] { return _unfolded; },
        [&bar](bool open) { bar.set_text((open ? "▾   " : "▸   ") + tr("DIRECT IP OR LAN")); });
    auto& drawer = body.add<Column>(12);
    show_while(drawer, [this] { return _unfolded; });
    _add_direct(drawer);
    return nullptr;
}

struct Line {
    std::string text{};
    Color dot{};
    bool connecting = false;
    bool operator==(const Line&) const = default;
};
void ServersPage::_add_line(Control& head) {
    add_live(
        head,
        [this]() -> Line {
            const int ms = Net->latency_ms;
            if (main.connection->under_way()) return {tr("Connecting to %s…", Net->last_host), warn_color(), true};
            if (!Net->is_connected_to_server()) return {tr("Not connected"), Palette->NEON_MAGENTA};
            return {tr("Connected: %s", Net->last_host) + (ms >= 0 ? fmt("  ·  %d ms", ms) : ""),
                ms < 160 ? good_color() : warn_color()};
        },
        [this](Control& to, const Line& line) {
            auto& row = to.add<Row>(8);
            auto& pill = row.add<Panel>(pill_box(line.dot));
            pill.place(Align::end, Align::center);
            auto& words = pill.add<Row>(8);
            auto& dot = words.add<Panel>(Box{.fill = line.dot, .radius = 4});
            dot.set_min_size({8, 8});
            dot.place(Align::center, Align::center);
            words.add<Label>(line.text, strong_ink(13));
            if (line.connecting) row_button(row, "CANCEL").pressed.connect(this, [this] { main.connection->leave(); });
        });
}

Column& ServersPage::_add_section(Control& to, const Section& section) {
    auto& part = to.add<Column>(8);
    auto& head = part.add<Row>(10);
    auto& title = add_caption(head, section.title);
    title.expand();
    title.place(Align::fill, Align::end);
    if (section.act) {
        auto& button = row_button(head, section.button);
        button.set_tooltip(section.hint);
        button.pressed.connect(this, section.act);
    }
    add_live(part, section.status, [](Control& to, const std::string& status) {
        if (!status.empty()) add_note(to, status);
    });
    add_list(
        part, [servers = section.servers] { return marked(servers()); },
        [this](Control& to, const Server& one) -> Control& { return _add_server(to, one); });
    return part;
}
Control& ServersPage::_add_server(Control& to, const Server& one) {
    auto& row = add_row(to, one.here);
    auto& line = row.add<Row>(12);
    auto& words = text_column(line);
    Ink ink = strong_ink(15);
    if (one.here) ink.color = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
    words.add<Label>(one.host, ink).set_overflow(Overflow::cut);
    add_wrapped(words, one.about, quiet_ink(13));
    if (one.here) {
        add_pill(line, "CONNECTED", Palette->NEON_CYAN).place(Align::end, Align::center);
        return row;
    }
    auto& go = row_button(line, "CONNECT", true);
    go.name = "connect " + one.id;
    go.set_tooltip(tr("Connect to %s", one.host));
    go.pressed.connect(&row, [this, one] { _connect(one.host, one.port, one.mode); });
    return row;
}

// ---- An address that the player types, and games nearby

void ServersPage::_add_direct(Control& to) {
    add_caption(to, "CONNECT TO AN ADDRESS");
    auto& line = add_card(to, {12, 10, 12, 10}).add<Flow>(Vec2{10, 10});
    auto& address = line.add<TextField>(_typed);
    address.name = "address";
    address.set_hint("host or host:port");
    address.set_min_size({std::min(phone_or(300, 260), scene.size().x - 60), press_height()});
    auto& modes = line.add<Choice>(std::vector<Item>());
    address.edited.connect(this, [this, &modes](const std::string& text) {
        _typed = text;
        // Games that players host have this port
        if (read_address(text, 0).port == Protocol::PORT_ZELVARIN) modes.set_picked(int(Protocol::MODES.size()) - 1);
    });
    modes.name = "mode";
    std::vector<Item> items;
    for (const auto& mode : Protocol::MODES) items.push_back({.text = std::string(mode)});
    modes.set_items(std::move(items));
    // Starts with our own mode, in which friends host games, until the player has connected to any server
    const std::string usual = Settings->recent_servers.empty() ? Protocol::MODE_ZELVARIN : Settings->mode;
    const auto found = std::find(Protocol::MODES.begin(), Protocol::MODES.end(), usual);
    modes.set_picked(found == Protocol::MODES.end() ? 0 : int(found - Protocol::MODES.begin()));
    modes.set_min_size({130, press_height()});
    const auto connect = [this, &address, &modes] {
        _connect_typed(address, std::string(Protocol::MODES[size_t(modes.picked())]));
    };
    address.submitted.connect(this, connect);
    auto& go = row_button(line, "CONNECT", true);
    go.name = "connect";
    go.pressed.connect(this, connect);
    row_button(line, "HOST A GAME").pressed.connect(this, [this] { main.host_game->open_dialog(); });
    if (!WebLite::solo_out("lan").empty()) return;
    _add_section(to, {"ON YOUR NETWORK", "SCAN", "Look for games hosted on this network", [this] { _scan(); },
                         [this] {
                             return !_found.empty() ? ""
                                  : _scanning       ? tr("Scanning your network…")
                                                    : tr("No games found on your network.");
                         },
                         [this] { return _found; }});
}
void ServersPage::_connect_typed(TextField& field, const std::string& mode) {
    const ServerAddress address = read_address(field.text(), Protocol::default_port(mode));
    if (!address.host.empty() && address.port > 0) return _connect(address.host, address.port, mode);
    main.toasts->status(address.host.empty() ? tr("Type a server address first.")
                                             : tr("Enter a server, such as %s.", "example.org:31457"));
    field.take_focus();
}
void ServersPage::_connect(std::string host, int port, const std::string& mode) {
    const bool known = std::find(Protocol::MODES.begin(), Protocol::MODES.end(), mode) != Protocol::MODES.end();
    const std::string spoken = known ? mode : Protocol::MODE_ZELVARIN;
    main.connection->connect(host, port > 0 ? port : Protocol::default_port(spoken), spoken);
}

}

std::unique_ptr<Page> servers_page(Shell& shell) { return std::make_unique<ServersPage>(shell); }
