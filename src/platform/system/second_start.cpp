#include "platform/system/second_start.h"
#include "platform/system/crypto.h"
#include "platform/system/files.h"
#include "platform/system/window.h"
#include <cerrno>
#include <fcntl.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

constexpr int PATIENCE_S = 5;   // a game that has only just been started doesn't answer at once
constexpr size_t LONGEST = 4096;

struct Line {   // the connection between two starts of the game; closes when this object ends
    int socket = -1;
    explicit Line(int number) : socket(number) {}
    ~Line() { close(); }
    Line(const Line&) = delete;
    Line& operator=(const Line&) = delete;
    void close() {
        if (socket >= 0) ::close(std::exchange(socket, -1));
    }
    bool same_user() const {   // anybody on this machine may take such a name
        ucred other{};
        socklen_t size = sizeof other;
        return ::getsockopt(socket, SOL_SOCKET, SO_PEERCRED, &other, &size) == 0 && other.uid == ::getuid();
    }
};
Line listener{-1}, caller{-1};

}

bool hand_over_start(const std::string& link) {
    sockaddr_un name{};   // it begins with a zero, so there is no file that a game could leave behind
    name.sun_family = AF_UNIX;
    ("zelvarin-" + sha256(full_path("zelvarin.cfg"))).copy(name.sun_path + 1, sizeof name.sun_path - 1);
    const auto* place = reinterpret_cast<const sockaddr*>(&name);

    Line line{::socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0)};
    if (::bind(line.socket, place, sizeof name) == 0 && ::listen(line.socket, 4) == 0) {
        ::fcntl(line.socket, F_SETFL, O_NONBLOCK);
        std::swap(listener.socket, line.socket);
        return false;
    }
    const timeval patience{PATIENCE_S, 0};
    for (const int way : {SO_RCVTIMEO, SO_SNDTIMEO})
        ::setsockopt(line.socket, SOL_SOCKET, way, &patience, sizeof patience);
    const std::string message = ">" + link.substr(0, LONGEST - 1);   // an empty one would look like the end
    char answer = 0;
    return ::connect(line.socket, place, sizeof name) == 0 && line.same_user()
        && ::send(line.socket, message.data(), message.size(), MSG_NOSIGNAL) > 0
        && ::recv(line.socket, &answer, 1, 0) == 1;
}

void hear_later_starts(Owner* owner, std::function<void(const std::string&)> hear) {
    if (listener.socket < 0) return;
    each_poll(owner, [hear] {
        if (caller.socket < 0)
            caller.socket = ::accept4(listener.socket, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (caller.socket < 0) return;
        std::string message(LONGEST, '\0');
        const ssize_t length = caller.same_user() ? ::recv(caller.socket, message.data(), message.size(), 0) : 0;
        if (length < 0 && errno == EAGAIN) return;
        if (length > 0) ::send(caller.socket, "!", 1, MSG_NOSIGNAL);
        caller.close();
        if (length > 0) hear(message.substr(1, size_t(length) - 1));
    });
    window.closing.connect(owner, [] { listener.close(); });   // from now on, the next start opens a game of its own
}
