// A page has WebSockets only: it can't listen, and the browser looks up names itself.
#include "platform/system/sockets.h"
#include "platform/system/system.h"
#include <cerrno>
#include <emscripten.h>
#include <emscripten/websocket.h>

struct Socket {};

// clang-format off
EM_JS(int, page_may_connect, (const char* url), {   // opening what it may not would end the program
    try {
        const to = new URL(UTF8ToString(url));
        return to.protocol === 'wss:' || (to.protocol === 'ws:' && location.protocol !== 'https:');
    } catch (error) {
        return false;
    }
});
// clang-format on

namespace {

int live = 0;

class WebStream : public Stream {
public:
    explicit WebStream(const std::string& url) {
        if (!page_may_connect(url.c_str())) return;
        EmscriptenWebSocketCreateAttributes how{url.c_str(), nullptr, EM_TRUE};
        _socket = emscripten_websocket_new(&how);
        if (_socket <= 0) return;
        _state = connecting;
        ++live;
        emscripten_websocket_set_onopen_callback(_socket, this, _on_open);
        emscripten_websocket_set_onmessage_callback(_socket, this, _on_message);
        emscripten_websocket_set_onerror_callback(_socket, this, _on_error);
        emscripten_websocket_set_onclose_callback(_socket, this, _on_close);
    }
    ~WebStream() override {
        if (_socket <= 0) return;
        close();
        emscripten_websocket_delete(_socket);
    }
    State poll() override { return _state; }
    std::string read() override { return std::exchange(_in, {}); }
    void write(std::string_view bytes) override {
        if (_state == connecting) _out += bytes;
        else if (_state == open)
            emscripten_websocket_send_binary(_socket, const_cast<char*>(bytes.data()), uint32_t(bytes.size()));
    }
    size_t waiting() const override {
        unsigned long long bytes = 0;
        if (_state == open) emscripten_websocket_get_buffered_amount(_socket, &bytes);
        return _out.size() + size_t(bytes);
    }
    void close() override {   // the browser still sends what it has taken
        if (_is_live()) emscripten_websocket_close(_socket, 1000, "");
        _end(closed);
    }
    int error() const override { return _state == failed ? ECONNREFUSED : 0; }
    std::string peer() const override { return {}; }

private:
    bool _is_live() const { return _state == connecting || _state == open; }
    void _end(State state) {
        if (_is_live()) --live;
        _state = state;
    }
    static EM_BOOL _on_open(int, const EmscriptenWebSocketOpenEvent*, void* self) {
        auto& stream = *static_cast<WebStream*>(self);
        stream._state = open;
        if (!stream._out.empty()) stream.write(std::exchange(stream._out, {}));
        return EM_TRUE;
    }
    static EM_BOOL _on_message(int, const EmscriptenWebSocketMessageEvent* event, void* self) {
        static_cast<WebStream*>(self)->_in.append(
            reinterpret_cast<const char*>(event->data), event->isText ? event->numBytes - 1 : event->numBytes);
        return EM_TRUE;
    }
    static EM_BOOL _on_error(int, const EmscriptenWebSocketErrorEvent*, void* self) {
        auto& stream = *static_cast<WebStream*>(self);
        if (stream._state == connecting) stream._end(failed);
        return EM_TRUE;
    }
    static EM_BOOL _on_close(int, const EmscriptenWebSocketCloseEvent*, void* self) {
        auto& stream = *static_cast<WebStream*>(self);
        if (stream._is_live()) stream._end(stream._state == connecting ? failed : closed);
        return EM_TRUE;
    }

    EMSCRIPTEN_WEBSOCKET_T _socket = 0;
    State _state = failed;
    std::string _in, _out;
};

}

int web_streams() { return live; }
std::unique_ptr<Stream> connect_web(const std::string& url) { return std::make_unique<WebStream>(url); }
std::unique_ptr<Stream> connect_tcp(const std::string& host, int port) {
    return connect_web(web_address(host, port, {call_page("zvSecure", {}).flag(), call_page("zvToken", {}).text()}));
}

std::string Listener::listen(int, const std::string&) { return "A web page can't host"; }
std::unique_ptr<Stream> Listener::accept() { return nullptr; }
void Listener::close() {}
bool Listener::listening() const { return false; }
int Listener::port() const { return 0; }

std::string Udp::bind(int, const std::string&) { return "A web page has no UDP"; }
std::optional<Packet> Udp::receive() { return {}; }
void Udp::send(const Packet&) {}
void Udp::close() {}
int Udp::port() const { return 0; }

std::vector<std::string> resolve(const std::string& host) { return {host}; }
std::vector<std::string> local_addresses() { return {}; }
