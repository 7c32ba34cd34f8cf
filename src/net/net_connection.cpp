#include "base/clock.h"
#include "base/counters.h"
#include "base/jobs.h"
#include "base/utf8.h"
#include "net/net_line.h"
#include "platform/system/system.h"
#include <chrono>
#include <cmath>
#include <thread>

namespace {

Counter net_time("net"), net_bytes("net_bytes");

constexpr int64_t DRAIN_BUDGET_US = 5000;   // per frame; the lines that are left wait for the next frame
constexpr size_t MOST_UNREAD = 4 << 20, MOST_UNSENT = 1 << 20, LONGEST_CHAT = 4000;
constexpr char DELIM = '\xff';
// A server's error so shortly before the end of a connection is the reason for that end
constexpr int ERR_COUNTS_MS = 5000;
constexpr int LAT_PROBE_FIRST_MS = 6000, LAT_PROBE_EVERY_MS = 20000;

bool is_address(const std::string& host) {
    return host.find(':') != host.npos || (!host.empty() && host.find_first_not_of("0123456789.") == host.npos);
}
std::string local_ipv4() {
    for (auto& address : local_addresses())
        if (std::count(address.begin(), address.end(), '.') == 3 && !address.starts_with("127.")) return address;
    return "127.0.0.1";
}
std::string from_latin1(std::string_view bytes) {
    std::string text;
    text.reserve(bytes.size());
    for (const char c : bytes)
        if (uint8_t(c) < 128) text += c;
        else (text += char(0xc0 | uint8_t(c) >> 6)) += char(0x80 | (c & 63));
    return text;
}

// Runs in another thread and reads the real clock, since the game's clock stands still in tests.
int time_a_connect(const std::string& address, int port) {
    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    const auto stream = connect_tcp(address, port);
    for (;;) {
        const auto state = stream->poll();
        const auto passed = Clock::now() - start;
        if (state == Stream::open) return int(std::chrono::duration_cast<std::chrono::milliseconds>(passed).count());
        if (state != Stream::connecting || passed > std::chrono::seconds(2)) return -1;
        std::this_thread::sleep_for(std::chrono::microseconds(250));
    }
}

}

struct NetClient::Readers {
    Protocol::FrameReader frames;   // native
    Protocol::LineReader lines;     // TetriNET family
};

NetClient::NetClient() : _readers(std::make_unique<Readers>()) {
    _poll = each_poll(this, [this] { _pump(); });
    _poll.stop();
    _poll_questions = each_poll(this, [this] { _step_questions(); });
    _poll_questions.stop();
}
NetClient::~NetClient() = default;

void NetClient::connect_to_server(const std::string& host, int port, const std::string& p_nick,
    const std::string& p_team, const std::string& p_mode) {
    disconnect_from_server();
    _protocol = p_mode;
    nick = is_native() ? login_nick(p_nick) : utf8_first(without_blanks(trim(p_nick)), MAX_NICK);
    team = _sent_team(p_team);
    if (host != last_host || port != last_port) _earned.clear();
    last_host = host;
    last_port = port;
    static_cast<Session&>(*this) = {};
    static_cast<LastSession&>(*this) = {};
    _clear_seats();
    _table().mode = _protocol;
    _last_server_err.clear();
    _readers->lines.clear();
    _readers->frames.clear();

    if (is_address(host) || is_browser()) {
        _addresses = {host};
        return _dial();
    }
    const int run = _run;
    _set_state(ConnState::CONNECTING);
    if (run != _run) return;   // a handler has ended this attempt
    _look_up = run_job(
        this, [host, resolver = resolver] { return resolver(host); },
        [this, host](const std::vector<std::string>& found) {
            _addresses.assign(found.begin(), found.end());
            if (found.empty()) _addresses = {host};
            _dial();
        });
}

void NetClient::_dial() {
    int error = 0;
    for (; !_addresses.empty(); _addresses.pop_front()) {
        _stream = dialer(_addresses.front(), last_port);
        error = _stream->poll() == Stream::failed ? std::max(_stream->error(), 1) : 0;
        if (error) continue;
        _poll.start();
        return _set_state(ConnState::CONNECTING);
    }
    _stream.reset();
    ++_run;
    _set_state(ConnState::DISCONNECTED);
    connect_failed.emit(fmt("Could not start connection (err %d)", error));
}

bool NetClient::_dial_next() {
    if (_state != ConnState::CONNECTING || _addresses.size() < 2) return false;
    _addresses.pop_front();
    _stream = dialer(_addresses.front(), last_port);
    return _stream->poll() != Stream::failed;
}

void NetClient::_pump() {
    const Timed timed(net_time);
    const int run = _run;
    const auto state = _stream->poll();
    if (state == Stream::connecting) return;
    const bool over = state != Stream::open;
    if (over && _dial_next()) return;
    if (!over && _state == ConnState::CONNECTING) {
        _set_state(ConnState::CONNECTED);
        if (run == _run) _on_connected();
        if (run != _run) return;   // a handler hung up, or dialled anew
    }
    const std::string bytes = _stream->read();
    net_bytes.add(int64_t(bytes.size()));
    if (is_native()) _readers->frames.add(bytes);
    else _readers->lines.add(bytes);
    const bool read_all = _drain();
    if (run != _run) return;
    // A server that never reads or never stops sending would fill the memory
    const bool flooded =
        _readers->frames.waiting() + _readers->lines.waiting() > MOST_UNREAD || _stream->waiting() > MOST_UNSENT;
    if ((over && read_all) || flooded)
        _end(now_ms() - _server_err_ms < ERR_COUNTS_MS && !_last_server_err.empty() ? _last_server_err
             : state == Stream::failed                                              ? "Socket error"
                                                                                    : "Connection closed");
}

bool NetClient::_drain() {   // false: lines are left for the next frame
    const int run = _run;
    const int64_t until = now_us() + DRAIN_BUDGET_US;
    for (std::string message; _next_message(message);) {
        _handle_message(message);
        // When the message has ended the connection, its other lines no longer count
        if (run != _run || now_us() > until) return false;
    }
    return true;
}
bool NetClient::_next_message(std::string& message) {
    if (!(is_native() ? _readers->frames.next(message) : _readers->lines.next(message))) return false;
    message = is_native() ? from_latin1(_key ? Protocol::sencrypt(-_key, message) : message) : to_utf8(message);
    return true;
}

void NetClient::_set_state(ConnState state) {
    if (_state == state) return;
    _state = state;
    state_changed.emit(state);
}

void NetClient::disconnect_from_server(const std::string& reason) { _end(reason); }

void NetClient::_end(const std::string& why) {
    const std::string reason = why;   // a copy, since `why` may be a field that is cleared below
    _table().vs_taunts_ok = vs_challenges_ok = match_wait_ok = away_ok = false;   // before anybody hears of the end
    const int run = ++_run;
    for (Wait* wait : {&_poll, &_look_up, &_next_probe, &_probe}) wait->stop();
    if (_stream) _stream->close();
    _stream.reset();
    const ConnState before = _state;
    drop_refused = !reason.empty() && (reason == _last_server_err || reason.starts_with("Server refused:"));
    _set_state(ConnState::DISCONNECTED);   // listeners still see the seats
    if (before == ConnState::DISCONNECTED || run != _run) return;
    static_cast<Session&>(*this) = {};
    _clear_seats();
    disconnected.emit(reason);
}

void NetClient::_clear_seats() {
    Table& table = _table();
    Table none;
    none.mode = table.mode;
    none.versus_mode = table.versus_mode;   // _versus_off() tells that it ends
    table = std::move(none);
    _versus_off(table);
}

void NetClient::show_table(Table table) {
    if (!_server_table) _server_table = std::move(static_cast<Table&>(*this));
    static_cast<Table&>(*this) = std::move(table);
}
void NetClient::show_server_table() {
    if (!_server_table) return;
    static_cast<Table&>(*this) = std::move(*_server_table);
    _server_table.reset();
}

// ---- login. Native servers speak first and agree on a key.

void NetClient::_on_connected() {
    _next_probe = after_ms(this, LAT_PROBE_FIRST_MS, [this] {
        _next_probe = every_ms(this, LAT_PROBE_EVERY_MS, [this] { _probe_latency(); });
        _probe_latency();
    });
    if (!is_native()) _send_login();
}
void NetClient::_send_login() {
    if (std::exchange(_login_sent, true)) return;
    _stream->write(Protocol::tnet_encrypt_login(nick, local_ipv4(), _protocol == Protocol::MODE_TETRIFAST) + DELIM);
}
void NetClient::_handle_hs(const Line& in) {
    const int k2 = _random.range(1, Protocol::SCRAMBLE_SPAN - 1);
    _key = Protocol::agree_key(in.seat(), k2);
    _send_native(fmt("hs %d", k2), 0);
    if (!std::exchange(_login_sent, true))
        _send_native(fmt("login %s %s 2.19", nick, team.empty() ? "(null)" : team), _key);
}

// ---- sending

void NetClient::_send(std::string line) {
    if (_state != ConnState::CONNECTED || !_stream) return;
    if (is_native()) return _send_native(latin_form(line).substr(0, Protocol::MAX_FRAME - 1), _key);
    std::erase(line, DELIM);   // it would end the line, and no UTF-8 text holds it
    _stream->write(Protocol::one_byte_form(line) + DELIM);
}
void NetClient::_send_native(const std::string& line, int key) {
    if (_stream) _stream->write(Protocol::frame(line, key));
}
std::string NetClient::wire_form(const std::string& text) const {
    if (!is_native()) return text;
    std::string sent;
    for (size_t at = 0; at < text.size();) {   // "Grüße, @Jörg" as "Gruesse, @Jorg", since names lose their accents
        const size_t name = std::min(text.find('@', at), text.size()),
                     end = std::min(text.find(' ', name), text.size());
        sent += text.substr(at, name - at) + without_accents(text.substr(name, end - name));
        at = end;
    }
    // Cut, because servers add the sender's name when they pass a line on
    return latin_form(sent).substr(0, LONGEST_CHAT);
}

// ---- latency: the time that a fresh connection takes, unless the server reports it itself

void NetClient::_probe_latency() {
    if (_latency_pushed || is_browser()) return _next_probe.stop();
    const std::string address = _stream ? _stream->peer() : std::string();
    if (address.empty() || _probe.running()) return;
    _probe = run_job(
        this, [address, port = last_port] { return time_a_connect(address, port); },
        [this](int ms) {
            if (ms < 0 || _latency_pushed) return;
            latency_ms = latency_ms < 0 ? ms : (latency_ms + ms + 1) / 2;
            latency_changed.emit(latency_ms);
        });
}
