#include "net/lan_scan.h"
#include "base/clock.h"
#include "base/format.h"
#include "net/protocol_field.h"
#include "net/protocol_line.h"

namespace {

constexpr size_t MOST_HOSTS = 100;
constexpr const char *QUESTION = "ZVX?", *ANSWER = "ZVX!";

std::optional<LanScan::Found> read_answer(const Packet& packet) {   // "ZVX! 30777 2 6 Ann's host"
    std::string text = packet.bytes;
    std::replace_if(text.begin(), text.end(), [](char c) { return uint8_t(c) < 32 || uint8_t(c) > 126; }, ' ');
    if (!trim(text).starts_with(ANSWER) || packet.address.empty() || packet.address.starts_with("0.")) return {};
    const Protocol::Words words(text);
    LanScan::Found host{packet.address, words.number(1, Protocol::PORT_ZELVARIN), words.number(2), words.number(3, 6)};
    if (host.port < 1 || host.port > 65535) return {};
    for (auto& word : words.from(4)) host.name += (host.name.empty() ? "" : " ") + word;
    return host;
}

}

std::vector<std::string> LanScan::broadcast_addresses(const std::vector<std::string>& local) {
    std::vector<std::string> addresses = {"255.255.255.255"};
    for (auto& address : local)
        if (std::count(address.begin(), address.end(), '.') == 3 && !address.starts_with("127.")
            && !address.starts_with("169.254."))
            addresses.push_back(address.substr(0, address.rfind('.')) + ".255");
    return addresses;
}

void LanScan::scan(int duration_ms) {
    _reported.clear();
    _udp.bind();
    if (!targets.empty())
        for (auto& target : targets) _udp.send({QUESTION, target.address, target.port});
    else
        for (auto& address : broadcast_addresses(local_addresses()))
            _udp.send({QUESTION, address, Protocol::LAN_DISCOVERY_PORT});
    _until = now_ms() + duration_ms;
    _poll = each_poll(this, [this] { _frame(); });
}
void LanScan::_frame() {
    const Weak<LanScan> alive(this);
    while (const auto packet = _udp.receive()) {
        const auto host = read_answer(*packet);
        if (!host || _reported.size() >= MOST_HOSTS || !_reported.insert(fmt("%s:%d", host->host, host->port)).second)
            continue;
        found.emit(*host);
        if (!alive) return;
    }
    if (now_ms() < _until) return;
    _poll.stop();
    _udp.close();
    finished.emit();
}
