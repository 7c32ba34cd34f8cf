// A game server for tests and demonstrations, on the loopback address. It speaks the native protocol and, on a port
// of its own, that of the TetriNET family. It has rooms with chat, history, polls, topic, ready-up and spectators,
// registered names, ratings and achievements; it relays rounds between real clients, referees fighting matches and
// answers side questions. Other players need no game of their own, and any line can be scripted:
//   GameServer server;
//   server.join("Bob");                                // sits in the lobby before Ann comes
//   Net->connect_to_server("127.0.0.1", server.port(), "Ann", "", Protocol::MODE_ZELVARIN);
//   server.say("Bob", "hi");                           // once Ann is logged in
//   server.act("Bob", "playerlost $");                 // whatever a client can send; "$" is his seat
//   server.send("Ann", "raid 900 1000 1 0 0 0 2");     // from the server itself
//   server.take_lines("Ann");                          // what she sent since the last call
// It runs with the frames of the program, on the main thread.
//
// game_server.cpp          connections, login, scripts, side questions
// game_server_rooms.cpp    rooms, chat, history, polls
// game_server_rounds.cpp   ready-up, rounds, results, fighting matches
#pragma once
#include "base/frame.h"
#include "base/random.h"
#include "base/value.h"
#include "net/protocol_field.h"
#include "platform/system/sockets.h"
#include <map>
#include <set>

class GameServer : public Owner {
public:
    struct Room {
        std::string desc{};
        int pri = 0;
        std::string flags{};             // "idle": chat only
        std::string rules = "classic";   // the words of the room list
        // Configuration of the room's rounds; its words: net_round.cpp
        std::string config = "on 1 2 1 off 1 1 18 0 0 0 0 0 0 0 0 0 0 0 0";
        std::string ladder{};   // "duel|Duel"
        std::string topic{}, pinned{};
        bool versus = false;
        // Of fights: two players who are ready get a room of their own, "ring-1", where the match counts down
        bool pairs = false;
        int count = 0;                      // seconds before each round: "Game starting in 3"
        std::vector<std::string> lines{};   // lines for everybody who comes in: "bmode orbit"
        bool featured = false;
    };

    explicit GameServer(int native_port = 0, int tetrinet_port = 0);   // 0: any free one
    ~GameServer() override;
    int port() const { return _native.port(); }
    int tetrinet_port() const { return _tetrinet.port(); }

    // ---- contents: a test may change them at any time
    std::map<std::string, Room> rooms;   // "lobby", "duel" and "pugilox" are there
    std::vector<std::string> motd;
    std::map<std::string, std::string> passwords;   // of registered nicks, in lower case
    std::map<std::string, Map> profiles;   // public records by lower-case nick; their rating shows in the room too
    std::map<std::string, std::vector<std::string>> achievements;   // by lower-case nick
    std::map<std::string, std::string> answers;   // to side questions ("ladder duel"), in place of the usual answers
    std::vector<std::string> login_lines;         // lines for everybody who logs in: "mylad duel|1500|80|12"

    // ---- players without a game of their own
    // room "": a TetriNET client
    void join(const std::string& nick, const std::string& room = "lobby", const std::string& team = {});
    // "hi", "/msg Ann hi", "/away lunch", "/poll Tea? | yes | no"
    void say(const std::string& nick, const std::string& text);
    void act(const std::string& nick, const std::string& line);

    // ---- scripts
    void send(const std::string& nick, const std::string& line);
    void send_all(const std::string& line);
    std::vector<std::string> take_lines(const std::string& nick);
    std::vector<std::string> nicks() const;           // of all who are logged in
    int match_round(const std::string& room) const;   // of a fight; 0: none runs
    void drop(const std::string& nick);               // the connection breaks
    void kick(const std::string& nick, const std::string& reason);
    void add_profile(const std::string& nick, int rating);   // of a registered player with some games behind him
    void earn(const std::string& nick, const std::string& achievement);
    // Hears each line of a client first. true: the server itself ignores the line
    std::function<bool(const std::string& nick, const std::string& line)> on_line = [](auto&, auto&) { return false; };
    std::string refusal;   // not empty: every login is refused, with this reason
    bool silent = false;   // takes connections and says nothing

private:
    struct Client;
    struct State;   // a room's round, match and history
    struct Said;
    using ClientPtr = std::shared_ptr<Client>;

    // game_server.cpp
    void _pump();
    void _accept(Listener&, bool native);
    void _read(const ClientPtr&);
    void _log_in(const ClientPtr&, std::string nick, const std::string& team);
    void _send_motd(Client&);
    void _send_account(Client&);
    void _answer(const ClientPtr&, const std::string& question);
    std::string _own_answer(const std::string& question) const;
    ClientPtr _find(const std::string& nick) const;
    std::vector<ClientPtr> _in(const std::string& room) const;   // everybody in a room: seats first, in order
    std::vector<ClientPtr> _seated(const std::string& room) const;
    void _tell(const std::string& room, const std::string& line, const Client* but = nullptr);

    // game_server_rooms.cpp
    void _handle(const ClientPtr&, const std::string& line);
    void _chat(const ClientPtr&, const Said&);
    void _command(const ClientPtr&, const std::string& text);
    void _enter(const ClientPtr&, const std::string& room, bool watch = false);
    void _leave(const ClientPtr&, const std::string& to = {});
    void _show_room(Client&);
    void _private(Client& from, const std::string& to, const std::string& text, bool action, bool by_command);
    void _send_history(Client&);
    void _react(const Client&, int id, int emoji, bool on);
    void _handle_poll(const Client&, const std::string& verb, const std::string& rest);
    void _send_poll(Client&);
    void _tell_who(Client&, const std::string& nick);
    void _send_ratings(Client&);
    void _tell_population(const std::string& room);

    // game_server_rounds.cpp
    void _play(const ClientPtr&, const Said&);
    void _send_ready(const std::string& room);
    void _send_winlist(Client&);
    void _count(const std::string& room, int left);
    void _start(const std::string& room);
    void _check_end(const std::string& room);
    void _end(const std::string& room, int winner);
    void _look_for_pairs(const std::string& room), _pair(const ClientPtr&, const ClientPtr&);
    std::string _standing(const std::string& room) const;
    void _send_match(const std::string& room);
    void _hit(const std::string& room, int victim, int amount, const std::string& kind);
    void _fight(const ClientPtr&, const Said&);
    void _strike(const ClientPtr&, const std::string& keyword, int number);

    Listener _native, _tetrinet;
    std::vector<ClientPtr> _clients;
    std::map<std::string, std::shared_ptr<State>> _states;
    std::map<std::string, int> _wins;   // winner list, "pAnn": points
    Random _random;
    Wait _poll;
};
