// The built-in host: a small native server for up to six players. It relays what they send, delivers private
// messages and says when a round is over; every player's own game does the rest.
// Nobody here waits for anybody: a client that reads too slowly is dropped.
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

    // "pure", "classic", "2.0"; "fast", "relaxed"
    void configure(bool srs, const std::string& specials, const std::string& speed);
    bool start(int port, const std::string& address = {});   // of one address only, in tests; port 0: any free one
    void stop();
    bool is_running() const { return _listener.listening(); }
    int port() const { return _listener.port(); }
    int discovery_port = Protocol::LAN_DISCOVERY_PORT;   // UDP; 0: any free one, in tests

    Signal<std::string> log_line;
    Signal<> players_changed;

    // Takes a client's bytes as if a socket had brought them; fuzzing needs no sockets.
    void add_connection(std::unique_ptr<Stream>);
    void pump();

private:
    struct Client;
    using Clients = std::map<int, std::shared_ptr<Client>>;

    void _answer_discovery();
    void _read_pending(const std::shared_ptr<Client>&);
    void _read_client(int slot);
    void _log_in(const std::shared_ptr<Client>&, std::string_view args);
    void _handle_line(int slot, const std::string& line);
    void _handle_private(int slot, std::string_view keyword, std::string_view args);
    void _handle_command(int slot, const std::string& line);
    int _find_partner(int slot, std::string_view nick) const;   // 0: nobody else has it
    void _deliver(int slot, int to, std::string_view keyword, std::string_view text);
    void _broadcast(const std::string& line, int but = 0);
    void _start_game();
    void _end_game();
    void _check_endgame();
    void _drop(int slot);

    Listener _listener;
    Udp _udp;
    std::vector<std::shared_ptr<Client>> _pending;
    Clients _clients;   // by seat
    bool _playing = false;
    bool _srs = false;
    std::string _specials = "2.0";
    int _piece_delay = 0;
    Random _random;
    Wait _poll;
};
