// A round from its first piece to the next round: own well, side panel and opponents over the theme's backdrop.
// Alone it is played against CPU players; with a server, whenever a second player is there.
#pragma once
#include "app/round_fx.h"
#include "net/net_server.h"
#include "platform/controls.h"

struct PlayOptions {
    int cpu_players = 5;
    bool specials = true;
    bool host = false;                             // for other players on this network
    std::string join{};                            // "address" or "address:port" of such a host
    int port = Protocol::PORT_ZELVARIN;
};
PlayOptions play_options(const std::vector<std::string>& arguments);

class PlayScreen : public Control {
public:
    explicit PlayScreen(PlayOptions);

    int port() const { return _server ? _server->port() : 0; }   // where others join
    Signal<> round_over;

private:
    static constexpr int PAUSE_MS = 6000;          // between two rounds

    bool _online() const { return _options.host || !_options.join.empty(); }
    void _build();
    void _connect();
    void _start_round();
    void _on_ended(bool we_won);
    void _on_event(Event&);
    void _say(std::string title, std::string line);

    PlayOptions _options;
    std::unique_ptr<NetServer> _server;
    std::unique_ptr<RoundFx> _fx;
    Label *_title = nullptr, *_line = nullptr;
    Control* _message = nullptr;
    Wait _next_round;
};
