#include "base/format.h"
#include "support/web_server.h"
#include "platform/system/files.h"
#include "platform/system/sockets.h"
#include <chrono>

struct WebServer::Client {
    std::unique_ptr<Stream> stream;
    std::string in{};
    bool silent = false;
};

namespace {

std::optional<WebServer::Request> take_request(std::string& in) {
    const size_t end = in.find("\r\n\r\n");
    if (end == in.npos) return {};
    WebServer::Request request;
    size_t length = 0;
    for (std::string& line : split(in.substr(0, end), '\n')) {
        line = trim(line);
        request.headers.push_back(line);
        if (lower(line).starts_with("content-length:"))
            length = size_t(whole_number(trim(line.substr(15))).value_or(0));
    }
    if (in.size() < end + 4 + length) return {};
    const auto words = split(request.headers.front(), ' ');
    request.headers.erase(request.headers.begin());
    request.method = words[0];
    request.path = words.size() > 1 ? words[1] : "/";
    if (const size_t mark = request.path.find('?'); mark != request.path.npos) {
        request.query = request.path.substr(mark + 1);
        request.path.resize(mark);
    }
    request.body = in.substr(end + 4, length);
    in.clear();
    return request;
}

}

WebServer::WebServer(int port) : _listener(std::make_unique<Listener>()) {
    if (!_listener->listen(port, "127.0.0.1").empty()) return;
    _port = _listener->port();
    _thread = std::thread([this] { _run(); });
}

WebServer::~WebServer() {
    {
        const std::lock_guard guard(_lock);
        _stop = true;
    }
    if (_thread.joinable()) _thread.join();
}

std::string WebServer::url(const std::string& path) const { return fmt("http://127.0.0.1:%d%s", _port, path); }

void WebServer::answer(const std::string& path, Reply reply) { answers(path, {std::move(reply)}); }

void WebServer::answers(const std::string& path, std::vector<Reply> replies) {
    const std::lock_guard guard(_lock);
    _answers[path] = std::move(replies);
}

void WebServer::serve_files(const std::string& folder) {
    const std::lock_guard guard(_lock);
    _folder = folder;
}

std::vector<WebServer::Request> WebServer::take_requests() {
    const std::lock_guard guard(_lock);
    return std::exchange(_requests, {});
}

void WebServer::_run() {
    std::vector<std::unique_ptr<Client>> clients;
    while (true) {
        while (auto stream = _listener->accept())
            clients.push_back(std::make_unique<Client>(Client{std::move(stream)}));
        std::erase_if(clients, [this](auto& client) { return !_serve(*client); });
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        const std::lock_guard guard(_lock);
        if (_stop) return;
    }
}

bool WebServer::_serve(Client& client) {   // false: the client has its answer
    if (client.stream->poll() != Stream::open) return false;
    client.in += client.stream->read();
    if (client.silent) return true;
    if (client.in.starts_with('\x16')) {   // somebody tries TLS
        client.stream->write("HTTP/1.1 400 No TLS here\r\n\r\n");
        return false;
    }
    const auto request = take_request(client.in);
    if (!request) return true;
    const Reply reply = _reply(*request);
    if (reply.how == Reply::nothing) return client.silent = true;
    std::string text =
        fmt("HTTP/1.1 %d Answer\r\nContent-Length: %d\r\nConnection: close\r\n", reply.status, reply.body.size());
    for (const std::string& header : reply.headers) text += header + "\r\n";
    text += "\r\n" + reply.body;
    if (reply.how == Reply::cut) text.pop_back();
    if (reply.how == Reply::slow)
        for (const size_t part = text.size() / 4; text.size() > part; text.erase(0, part)) {
            client.stream->write(text.substr(0, part));
            std::this_thread::sleep_for(std::chrono::milliseconds(400));
        }
    client.stream->write(reply.how == Reply::nonsense ? "\x01\x02 this is no web server\n" : text);
    client.stream->close();
    return false;
}

WebServer::Reply WebServer::_reply(const Request& request) {
    const std::lock_guard guard(_lock);
    _requests.push_back(request);
    if (const auto found = _answers.find(request.path); found != _answers.end() && !found->second.empty()) {
        const Reply reply = found->second.front();
        if (found->second.size() > 1) found->second.erase(found->second.begin());
        return reply;
    }
    if (!_folder.empty() && request.path.find("..") == request.path.npos)
        if (const auto bytes = read_file(_folder + request.path)) return {.body = *bytes};
    return {.status = 404, .body = "<html>Not found</html>"};
}
