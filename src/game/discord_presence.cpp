#include "game/discord_presence.h"
#include "base/clock.h"
#include "base/encoding.h"
#include "base/format.h"
#include "base/log.h"
#include "core/device.h"
#include "core/maker.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/crypto.h"
#include "platform/system/files.h"

namespace {

constexpr float REFRESH_MIN_SPACING = 2;   // seconds
constexpr int RELAUNCH_BACKOFF = 60'000, TOKEN_WITHIN = 5'000;
constexpr size_t LONGEST_TOKEN_LINE = 100;

#ifdef _WIN32
const std::string SCRIPT = "discord_bridge.ps1";
const std::vector<std::vector<std::string>> INTERPRETERS = {{"powershell.exe", "-NoProfile", "-NonInteractive",
    "-ExecutionPolicy", "Bypass", "-WindowStyle", "Hidden", "-File"}};
#else
const std::string SCRIPT = "discord_bridge.py";
const std::vector<std::vector<std::string>> INTERPRETERS = {{"python3"}, {"python"}};
#endif

std::string address(std::string_view host, int port) { return fmt("%s:%d", lower(trim(host)), port); }

}

PresenceBridge::PresenceBridge() : _app(maker_value("presence_app")) {
    if (_app.empty() || Device::mobile() || Device::web()) return;
    Net->state_changed.connect(this, [this] { _changed = true; });
    Net->disconnected.connect(this, [this] {
        _in_match = _spectating = false;
        _room.clear();
        _match_start = 0;
        _changed = true;
    });
    Net->my_channel.connect(this, [this](const std::string& name) {
        _room = trim(name);
        _changed = true;
    });
    Net->newgame.connect(this, [this] {
        _in_match = _changed = true;
        _match_start = int64_t(unix_time());
    });
    Net->ingame.connect(this, [this] {
        _in_match = _changed = true;
        if (_match_start == 0) _match_start = int64_t(unix_time());
    });
    Net->endgame.connect(this, [this] {
        _in_match = false;
        _match_start = 0;
        _changed = true;
    });
    Net->spectate_state.connect(this, [this](bool watching) {
        _spectating = watching;
        _changed = true;
    });
    _names.timeout = 12;
    _names.request_completed.connect(this, [this] {
        _changed = true;
        for (const Value& server : _names.document["servers"].list()) {
            const std::string host = lower(trim(server["host"].text())), name = trim(server["name"].text());
            if (!host.empty()) _server_names[address(host, server["port"].integer())] = name.empty() ? host : name;
        }
    });
    each_frame(this, [this](float seconds) { _step(seconds); });
}

PresenceBridge::~PresenceBridge() { _shut_down(); }

void PresenceBridge::_step(float seconds) {
    if (!Settings->discord_rich_presence) {
        if (_listener.listening()) _shut_down();
        return;
    }
    if (!_listener.listening()) {
        if (!_listener.listen(0, "127.0.0.1").empty()) return;
        _token = to_hex(random_bytes(8));
    }
    if (_bridge && _bridge->poll() != Stream::open) _drop_bridge();
    if (!_bridge) _accept();
    if (!_bridge) return _launch();

    if (Net->is_connected_to_server()) _ask_server_names();
    _pause -= seconds;
    if (_changed && _pause <= 0) _send();
}

void PresenceBridge::_launch() {
    if (now_ms() < _next_launch_ms || _script.running()) return;
    _next_launch_ms = now_ms() + RELAUNCH_BACKOFF;
    const std::string file = "zelvarin_" + SCRIPT;
    const auto script = read_file("assets/bridge/" + SCRIPT);
    if (!script || !write_file(file, *script)) return;
    for (std::vector<std::string> command : INTERPRETERS) {
        command.insert(command.end(), {full_path(file), std::to_string(_listener.port()), _app});
        // Others see the arguments of a program, but not what it reads
        if (_script.start(command, _token + "\n")) return;
    }
}

void PresenceBridge::_accept() {
    if (!_newcomer) {
        _newcomer = _listener.accept();
        if (!_newcomer) return;
        _said.clear();
        _newcomer_until_ms = now_ms() + TOKEN_WITHIN;
    }
    const bool open = _newcomer->poll() == Stream::open;
    _said += _newcomer->read();
    const size_t end = _said.find('\n');
    if (end == _said.npos && open && _said.size() < LONGEST_TOKEN_LINE && now_ms() < _newcomer_until_ms) return;
    if (open && trim(_said.substr(0, end)) == _token) {
        _bridge = std::move(_newcomer);
        _changed = true;
    }
    _newcomer.reset();
}

void PresenceBridge::_drop_bridge() {
    _bridge.reset();
    _last_line.clear();
    _greeted = false;
}

void PresenceBridge::_shut_down() {
    _drop_bridge();
    _newcomer.reset();
    _listener.close();
    _script.stop();
    _next_launch_ms = 0;
}

void PresenceBridge::_send() {
    _changed = false;
    _pause = REFRESH_MIN_SPACING;
    const std::string line = to_json(_activity(), Order::by_key);
    if (line == _last_line) return;
    _last_line = line;
    _bridge->write(line + "\n");
    if (!_greeted) log_info("[DiscordPresence] bridge connected (app_id=%s)", _app);
    _greeted = true;
}

Map PresenceBridge::_activity() const {
    const bool connected = Net->is_connected_to_server();
    const std::string room = room_key(_room) == "lobby" ? "" : _room;
    const size_t seats = Net->players.size();

    std::string details = "In the menus", state, image, caption;
    if (connected && _spectating) {
        details = caption = "Spectating";
        image = "spectating";
        state = room;
    } else if (connected && _in_match) {
        details = caption = "In a match";
        if (Net->raid_active) details += " — Raid";
        else if (Net->sniper_mode) details += " — Sniper";
        image = "playing";
        state = (room.empty() ? "" : room + " · ") + fmt(seats == 1 ? "%d player" : "%d players", seats);
    } else if (connected) {
        details = "In the lobby";
        image = "lobby";
        caption = "Partyline";
        state = room;
    }

    const auto server = _server_names.find(address(Net->last_host, Net->last_port));
    Map assets{{"large_image", "arena"},
        {"large_text", connected && server != _server_names.end() ? "Zelvarin · " + server->second : "Zelvarin"}};
    if (!image.empty()) {
        assets.set("small_image", image);
        assets.set("small_text", caption);
    }
    Map activity{{"assets", assets}, {"details", details}};
    if (!state.empty()) activity.set("state", state);
    if (_in_match && _match_start > 0) activity.set("timestamps", Map{{"start", _match_start}});
    return activity;
}

void PresenceBridge::_ask_server_names() {
    if (_names_asked) return;
    _names_asked = true;
    _names.request(site_url("/servers/api.php"),
        {"User-Agent: Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) Zelvarin/2.0 Safari/537.36"});
}
