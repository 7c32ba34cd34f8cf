#include "base/encoding.h"
#include "base/text.h"
#include "platform/system/sockets.h"

std::string web_address(const std::string& host, int port, const PageFacts& page) {
    if (host.starts_with("ws://") || host.starts_with("wss://")) return host;
    const std::string url = page.secure ? fmt("wss://%s/ws", host) : fmt("ws://%s:%d/", host, port + WEB_PORT_OFFSET);
    if (page.token.empty() || page.token == "<null>") return url;
    return url + (url.find('?') == url.npos ? "?t=" : "&t=") + to_url(page.token);
}
