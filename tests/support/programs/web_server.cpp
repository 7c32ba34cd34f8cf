// web_server PORT FOLDER [PATH=STATUS | PATH=nonsense | PATH=nothing]…   on the loopback address, for an hour
#include "support/web_server.h"
#include "base/text.h"
#include <chrono>
#include <cstdio>
#include <filesystem>

int main(int count, char** words) {
    if (count < 3) {
        std::puts("web_server PORT FOLDER [PATH=STATUS | PATH=nonsense | PATH=nothing]...");
        return 2;
    }
    WebServer server(int(whole_number(words[1]).value_or(0)));
    if (!server.port()) {
        std::printf("Port %s is taken\n", words[1]);
        return 1;
    }
    server.serve_files(std::filesystem::absolute(words[2]).string());
    for (int i = 3; i < count; ++i) {
        const auto rule = split(words[i], '=');
        const std::string how = rule.size() > 1 ? rule[1] : "404";
        WebServer::Reply reply{.status = int(whole_number(how).value_or(200))};
        if (how == "nonsense") reply.how = WebServer::Reply::nonsense;
        if (how == "nothing") reply.how = WebServer::Reply::nothing;
        server.answer(rule[0], reply);
    }
    std::printf("%s\n", server.url().c_str());
    std::fflush(stdout);
    std::this_thread::sleep_for(std::chrono::hours(1));
}
