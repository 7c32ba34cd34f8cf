#include "base/encoding.h"
#include "base/format.h"
#include "platform/system/sockets.h"

std::string web_address(const std::string& host, int port, const PageFacts& page) {
    if (host.starts_with("ws://") || host.starts_with("wss://")) return host;
    const std::string url =
        page.secure ? fmt("wss://%s/ws", host) : fmt("ws://%s/", to_text({host, port + WEB_PORT_OFFSET}));
    if (page.token.empty() || page.token == "<null>") return url;
    return url + (url.find('?') == url.npos ? "?t=" : "&t=") + to_url(page.token);
}

ServerAddress read_address(std::string_view typed, int usual_port) {
    const std::string text = trim(typed);
    if (text.find("://") != text.npos) return {text, usual_port};
    const size_t bracket = text.rfind(']'), colon = text.rfind(':');
    // Where there are several colons, as in an IPv6 address, none begins a port
    const bool names_port = colon != text.npos && (bracket != text.npos ? colon > bracket : text.find(':') == colon);
    ServerAddress found{text.substr(0, names_port ? colon : text.npos), usual_port};
    if (names_port && colon + 1 < text.size()) {
        const int64_t port = whole_number(text.substr(colon + 1)).value_or(0);
        found.port = port > 0 && port <= 65535 ? int(port) : 0;
    }
    if (found.host.starts_with('[') && found.host.ends_with(']'))
        found.host = found.host.substr(1, found.host.size() - 2);
    return found;
}

std::string to_text(const ServerAddress& address) {
    if (address.host.find("://") != std::string::npos) return address.host;
    return fmt(address.host.find(':') == std::string::npos ? "%s:%d" : "[%s]:%d", address.host, address.port);
}
