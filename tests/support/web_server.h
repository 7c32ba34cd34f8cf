// A web server for tests, on the loopback address and on a thread of its own: fetch() finds it whatever the
// test's clock says. It plays files and the answers that a test sets, and remembers what it was asked.
//   WebServer server;
//   server.answer("/version.json", {.body = "{}"});
//   fetch(this, {.url = server.url("/version.json")}, …);
#pragma once
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

class WebServer {
public:
    struct Reply {
        int status = 200;
        std::string body{};
        std::vector<std::string> headers{};   // "Location: /other"
        // nonsense: no HTTP; nothing: accepted and never answered; cut: the last byte is missing; slow: in parts, for
        // more than a second
        enum How { whole, nonsense, nothing, cut, slow } how = whole;
    };
    struct Request {
        std::string method, path, query, body;
        std::vector<std::string> headers;
    };

    explicit WebServer(int port = 0);   // 0: any free one
    ~WebServer();
    std::string url(const std::string& path = "/") const;
    int port() const { return _port; }   // 0: the port was taken

    void answer(const std::string& path, Reply);                 // from now on; several in a row: answers()
    void answers(const std::string& path, std::vector<Reply>);   // one for each request, then the last one for good
    void serve_files(const std::string& folder);                 // for every other path; 404 for what is missing
    std::vector<Request> take_requests();                        // since the last call

private:
    struct Client;
    void _run();
    bool _serve(Client&);
    Reply _reply(const Request&);

    int _port = 0;
    std::mutex _lock;
    bool _stop = false;
    std::string _folder;
    std::map<std::string, std::vector<Reply>> _answers;
    std::vector<Request> _requests;
    std::unique_ptr<class Listener> _listener;
    std::thread _thread;
};
