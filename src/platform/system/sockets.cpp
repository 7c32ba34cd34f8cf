#include "platform/system/sockets.h"
#include "base/frame.h"
#include "base/text.h"
#include <algorithm>
#include <arpa/inet.h>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <fcntl.h>
#include <ifaddrs.h>
#include <mutex>
#include <net/if.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

struct Socket {
    explicit Socket(int number) : number(number) {}
    ~Socket() {
        if (number >= 0) ::close(number);
    }
    Socket(const Socket&) = delete;
    Socket& operator=(const Socket&) = delete;

    int number;
};

namespace {

constexpr int MOST_A_POLL = 1 << 20;   // bytes read; what else has come waits for the next poll
constexpr std::chrono::seconds CLOSING(2);
using RealTime = std::chrono::steady_clock;   // bytes need real time, whatever a test's clock says

struct Address {
    sockaddr_storage data{};
    socklen_t size = sizeof data;

    Address() = default;
    Address(const sockaddr* from, socklen_t length) : size(length) { std::memcpy(&data, from, length); }
    sockaddr* any() { return reinterpret_cast<sockaddr*>(&data); }
    const sockaddr* any() const { return reinterpret_cast<const sockaddr*>(&data); }
    int port() const {
        const bool six = data.ss_family == AF_INET6;
        return ntohs(six ? reinterpret_cast<const sockaddr_in6*>(&data)->sin6_port
                         : reinterpret_cast<const sockaddr_in*>(&data)->sin_port);
    }
    std::string text() const {
        char host[NI_MAXHOST] = "";
        if (::getnameinfo(any(), size, host, sizeof host, nullptr, 0, NI_NUMERICHOST) != 0) return {};
        const std::string_view name = host;
        // An IPv6 socket shows IPv4 addresses in this form
        return std::string(name.starts_with("::ffff:") && name.find('.') != name.npos ? name.substr(7) : name);
    }
};

std::optional<Address> numeric_address(const std::string& text, int port, int family = AF_UNSPEC) {
    if (port < 0 || port > 65535) return {};
    addrinfo hints{}, *found = nullptr;
    hints.ai_family = family;
    hints.ai_socktype = SOCK_STREAM;
    hints.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV;
    if (::getaddrinfo(text.c_str(), std::to_string(port).c_str(), &hints, &found) != 0) return {};
    const Address address(found->ai_addr, found->ai_addrlen);
    ::freeaddrinfo(found);
    return address;
}

std::shared_ptr<Socket> make_socket(int family, int type) {
    auto socket = std::make_shared<Socket>(::socket(family, type | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    return socket->number < 0 ? nullptr : socket;
}

void set_option(const Socket& socket, int level, int option, int value) {
    ::setsockopt(socket.number, level, option, &value, sizeof value);
}

// Ends a dead connection after some 20 s. The system alone would keep it for two hours, or for a quarter of an hour
// while something is to be sent.
void notice_dead_lines(const Socket& socket) {
    set_option(socket, SOL_SOCKET, SO_KEEPALIVE, 1);
    set_option(socket, IPPROTO_TCP, TCP_KEEPIDLE, 5);   // seconds
    set_option(socket, IPPROTO_TCP, TCP_KEEPINTVL, 5);
    set_option(socket, IPPROTO_TCP, TCP_KEEPCNT, 3);
    set_option(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, 20000);   // ms until what was sent is confirmed
}

int local_port(const std::shared_ptr<Socket>& socket) {
    Address address;
    return socket && ::getsockname(socket->number, address.any(), &address.size) == 0 ? address.port() : 0;
}

bool again(int error) { return error == EAGAIN || error == EWOULDBLOCK || error == EINTR; }

class Backlog {   // bytes that the system has not taken yet
public:
    bool empty() const { return size() == 0; }
    size_t size() const { return _bytes.size() - _sent; }
    void add(std::string_view bytes) { _bytes += bytes; }
    int send(const Socket& socket) {   // the error, or 0
        while (!empty()) {
            const ssize_t done = ::send(socket.number, _bytes.data() + _sent, size(), MSG_NOSIGNAL);
            if (done > 0) _sent += size_t(done);
            else if (errno != EINTR) return again(errno) ? _tidy() : errno;
        }
        return _tidy();
    }

private:
    int _tidy() {
        if (_sent < _bytes.size() / 2) return 0;   // moving the rest each time would be slow
        _bytes.erase(0, _sent);
        _sent = 0;
        return 0;
    }

    std::string _bytes;
    size_t _sent = 0;
};

// Connections that we have closed with bytes still on their way. Closing a socket with unread bytes would make the
// system throw away what it has not delivered yet, so what still comes is read until the other side has closed, too.
struct Closing {
    std::shared_ptr<Socket> socket;
    Backlog out;
    RealTime::time_point until = RealTime::now() + CLOSING;

    bool finished() {
        if (RealTime::now() > until || out.send(*socket) != 0) return true;
        if (!out.empty()) return false;
        ::shutdown(socket->number, SHUT_WR);
        char rest[16384];
        for (int rounds = 0; rounds < 64; ++rounds) {
            const ssize_t got = ::recv(socket->number, rest, sizeof rest, 0);
            if (got <= 0) return got == 0 || !again(errno);
        }
        return false;
    }
};

struct ClosingList {
    std::mutex lock;
    std::vector<Closing> all;
    RealTime::time_point next{};

    void serve() {   // called by every stream's poll()
        const std::lock_guard guard(lock);
        const auto now = RealTime::now();
        if (now < next) return;
        next = now + std::chrono::milliseconds(2);
        std::erase_if(all, [](Closing& one) { return one.finished(); });
    }
    void add(Closing one) {
        if (!one.socket || one.finished()) return;
        const std::lock_guard guard(lock);
        all.push_back(std::move(one));
    }
};
ClosingList& closing() {
    static ClosingList& list = *new ClosingList;   // streams of other threads may end after main()
    return list;
}

Owner program;   // for streams that nobody polls any more
const Wait serving = each_poll(&program, [] { closing().serve(); });

class TcpStream : public Stream {
public:
    explicit TcpStream(int error) : _state(failed), _error(error) {}
    TcpStream(std::shared_ptr<Socket> socket, State state, std::string peer)
        : _socket(std::move(socket)), _state(state), _peer(std::move(peer)) {
        set_option(*_socket, IPPROTO_TCP, TCP_NODELAY, 1);
        notice_dead_lines(*_socket);
    }
    ~TcpStream() override { close(); }

    State poll() override {
        closing().serve();
        if (_state == connecting) {   // "open" shows at least once, even if the other side is gone already
            _finish_connecting();
            return _state;
        }
        if (_state == open) _receive();
        if (_state == open) _send();
        return _state;
    }
    std::string read() override { return std::exchange(_in, {}); }
    void write(std::string_view bytes) override {
        if (_state != open && _state != connecting) return;
        const bool first = _out.empty();
        _out.add(bytes);
        if (_state == open && first) _send();
    }
    size_t waiting() const override { return _out.size(); }
    void close() override {
        if (_state == open || !_out.empty()) closing().add({_socket, std::exchange(_out, {})});
        _end(_state == failed ? failed : closed);
    }
    void cut() override {
        const linger nothing{1, 0};
        if (_socket) ::setsockopt(_socket->number, SOL_SOCKET, SO_LINGER, &nothing, sizeof nothing);
        _end(_state == failed ? failed : closed);
    }
    int error() const override { return _error; }
    std::string peer() const override { return _peer; }

private:
    void _end(State state, int error = 0) {
        _state = state;
        if (error) _error = error;
        _out = {};
        _socket.reset();
    }
    void _finish_connecting() {
        pollfd ready{_socket->number, POLLOUT, 0};
        if (::poll(&ready, 1, 0) <= 0) return;
        int error = 0;
        socklen_t size = sizeof error;
        ::getsockopt(_socket->number, SOL_SOCKET, SO_ERROR, &error, &size);
        if (error && error != ECONNRESET) return _end(failed, error);   // a reset means that there was a connection
        _state = open;
        _send();
    }
    void _receive() {
        char bytes[65536];
        for (int left = MOST_A_POLL; left > 0;) {
            const ssize_t got = ::recv(_socket->number, bytes, sizeof bytes, 0);
            if (got == 0) return _end(closed);
            if (got < 0) {
                if (errno == EINTR) continue;
                if (!again(errno)) _end(closed, errno);
                return;
            }
            _in.append(bytes, size_t(got));
            left -= int(got);
        }
    }
    void _send() {
        if (const int error = _out.send(*_socket)) {
            _receive();   // its last words may explain why
            if (_state == open) _end(closed, error);
        }
    }

    std::shared_ptr<Socket> _socket;
    State _state;
    int _error = 0;
    Backlog _out;
    std::string _in, _peer;
};

}

std::unique_ptr<Stream> connect_tcp(const std::string& address, int port) {
    const auto to = numeric_address(address, port);
    if (!to || port == 0) return std::make_unique<TcpStream>(EINVAL);
    auto socket = make_socket(to->data.ss_family, SOCK_STREAM);
    if (!socket) return std::make_unique<TcpStream>(errno);
    if (::connect(socket->number, to->any(), to->size) == 0)
        return std::make_unique<TcpStream>(std::move(socket), Stream::open, to->text());
    if (errno != EINPROGRESS) return std::make_unique<TcpStream>(errno);
    return std::make_unique<TcpStream>(std::move(socket), Stream::connecting, to->text());
}

std::unique_ptr<Stream> connect_web(const std::string&) { return std::make_unique<TcpStream>(EOPNOTSUPP); }
int web_streams() { return 0; }

std::string Listener::listen(int port, const std::string& address) {
    close();
    int error = EINVAL;
    for (const std::string& from : address.empty() ? std::vector<std::string>{"::", "0.0.0.0"} : std::vector{address}) {
        const auto at = numeric_address(from, port);
        if (!at) break;
        auto socket = make_socket(at->data.ss_family, SOCK_STREAM);
        if (socket) {
            set_option(*socket, SOL_SOCKET, SO_REUSEADDR, 1);   // a host started again gets its port at once
            if (from == "::") set_option(*socket, IPPROTO_IPV6, IPV6_V6ONLY, 0);
            if (::bind(socket->number, at->any(), at->size) == 0 && ::listen(socket->number, 64) == 0) {
                _socket = std::move(socket);
                return {};
            }
        }
        error = errno;
        if (error == EADDRINUSE) break;   // no second try over IPv4: half of the players would not get in
    }
    return std::strerror(error);
}

std::unique_ptr<Stream> Listener::accept() {
    while (_socket) {
        Address from;
        const int number = ::accept4(_socket->number, from.any(), &from.size, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (number >= 0)
            return std::make_unique<TcpStream>(std::make_shared<Socket>(number), Stream::open, from.text());
        if (errno != ECONNABORTED && errno != EINTR) return nullptr;
    }
    return nullptr;
}

void Listener::close() { _socket.reset(); }
bool Listener::listening() const { return _socket != nullptr; }
int Listener::port() const { return local_port(_socket); }

std::string Udp::bind(int port, const std::string& address) {
    close();
    const auto at = numeric_address(address.empty() ? "0.0.0.0" : address, port, AF_INET);
    if (!at) return std::strerror(EINVAL);
    auto socket = make_socket(AF_INET, SOCK_DGRAM);
    if (!socket || ::bind(socket->number, at->any(), at->size) != 0) return std::strerror(errno);
    set_option(*socket, SOL_SOCKET, SO_BROADCAST, 1);
    _socket = std::move(socket);
    return {};
}

std::optional<Packet> Udp::receive() {
    char bytes[65536];
    while (_socket) {
        Address from;
        const ssize_t got = ::recvfrom(_socket->number, bytes, sizeof bytes, 0, from.any(), &from.size);
        if (got >= 0) return Packet{std::string(bytes, size_t(got)), from.text(), from.port()};
        // An earlier packet found nobody; the next may be there
        if (errno != ECONNREFUSED && errno != EINTR) break;
    }
    return {};
}

void Udp::send(const Packet& packet) {
    const auto to = numeric_address(packet.address, packet.port, AF_INET);
    if (_socket && to)
        ::sendto(_socket->number, packet.bytes.data(), packet.bytes.size(), MSG_NOSIGNAL, to->any(), to->size);
}

void Udp::close() { _socket.reset(); }
int Udp::port() const { return local_port(_socket); }

namespace {

void add_once(std::vector<std::string>& to, const std::string& address) {
    if (!address.empty() && std::find(to.begin(), to.end(), address) == to.end()) to.push_back(address);
}

std::vector<std::string> joined(std::vector<std::string> four, const std::vector<std::string>& six) {
    four.insert(four.end(), six.begin(), six.end());
    return four;
}

}

std::vector<std::string> resolve(const std::string& host) {
    addrinfo hints{}, *found = nullptr;
    hints.ai_socktype = SOCK_STREAM;
    if (host.empty() || ::getaddrinfo(host.c_str(), nullptr, &hints, &found) != 0) return {};
    std::vector<std::string> four, six;
    for (const addrinfo* one = found; one; one = one->ai_next)
        add_once(one->ai_family == AF_INET ? four : six, Address(one->ai_addr, one->ai_addrlen).text());
    ::freeaddrinfo(found);
    return joined(std::move(four), six);
}

std::vector<std::string> local_addresses() {
    ifaddrs* found = nullptr;
    if (::getifaddrs(&found) != 0) return {};
    std::vector<std::string> four, six;
    for (const ifaddrs* one = found; one; one = one->ifa_next) {
        if (!one->ifa_addr || !(one->ifa_flags & IFF_UP) || (one->ifa_flags & IFF_LOOPBACK)) continue;
        const int family = one->ifa_addr->sa_family;
        if (family != AF_INET && family != AF_INET6) continue;
        const Address address(one->ifa_addr, family == AF_INET ? sizeof(sockaddr_in) : sizeof(sockaddr_in6));
        add_once(family == AF_INET ? four : six, address.text());
    }
    ::freeifaddrs(found);
    return joined(std::move(four), six);
}
