// The built-in host: a small native server for up to six players. It relays what they send, delivers private
// messages and says when a round is over; every player's own game does the rest.
// No client waits for another one: whoever reads too slowly is dropped.
#pragma once
#include "base/frame.h"
#include "base/random.h"
#include "base/signals.h"
#include "net/protocol_chat.h"
#include "net/protocol_field.h"
#include "platform/system/sockets.h"
#include <map>

class NetServer : public Owner {
public:
    static constexpr int MAX_PLAYERS = 6;

    NetServer();
    ~NetServer() override;

    // specials: "pure", "classic", "2.0"; speed: "fast", "relaxed"
    void configure(bool srs, const std::string& specials, const std::string& speed);
    // port 0: any free one. Tests name an address, so that no other machine reaches them
    bool start(int port, const std::string& address = {});
    void stop();
    bool is_running() const { return _listener.listening(); }
    int port() const { return _listener.port(); }
    int discovery_port = Protocol::LAN_DISCOVERY_PORT;   // UDP; 0: any free one, in tests

    Signal<std::string, bool> log_line;   // true: who came or went, which the room hears anyway

    // Serves a client whose bytes come from somewhere else than a socket; fuzzing does so
    void add_connection(std::unique_ptr<Stream>);
    void pump();

private:
    struct Client;
    using Clients = std::map<int, std::shared_ptr<Client>>;
    struct Allowance {   // bytes that a seat may send to the others; more come with time
        int64_t bytes, at_ms;
    };

    void _answer_discovery();
    void _read_pending(const std::shared_ptr<Client>&);
    void _read_client(int slot);
    void _log_in(const std::shared_ptr<Client>&, std::string_view args);
    void _handle_line(int slot, const std::string& line);
    void _handle_private(int slot, std::string_view keyword, std::string_view args);
    void _handle_command(int slot, const std::string& line);
    int _find_partner(int slot, std::string_view nick) const;   // another player's seat; 0: nobody has that nick
    void _deliver(int slot, int to, std::string_view keyword, std::string_view text);
    void _broadcast(const std::string& line, int but = 0);
    void _start_game();
    void _end_game();
    void _check_endgame();
    void _drop(int slot);

    Listener _listener;
    Udp _udp;
    std::vector<std::shared_ptr<Client>> _pending;
    Clients _clients;                       // by seat
    std::map<int, Allowance> _allowances;   // by seat; who leaves and comes back gets no new one
    bool _playing = false;
    int _paused_by = 0;   // seat of whoever has paused the round; 0: nobody
    bool _srs = false;
    std::string _specials = "2.0";
    int _piece_delay = 0;
    Random _random;
    Wait _poll;
};
