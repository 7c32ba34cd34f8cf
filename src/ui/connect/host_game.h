// A game of our own for up to six players: its dialog, and the host that runs inside this program.
#pragma once
#include "base/signals.h"
#include <memory>

class MainScreen;
class NetServer;

class HostGame : public Owner {
public:
    explicit HostGame(MainScreen&);
    ~HostGame() override;
    void open_dialog();
    std::string start(int port);                   // and joins it; the answer is an error for the player, empty on success
    void stop();
    bool running() const;
    int port() const;

private:
    MainScreen& _main;
    std::unique_ptr<NetServer> _server;
};
