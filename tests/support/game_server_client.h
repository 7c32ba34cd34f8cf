// What the server knows of a connection and of a room.
#pragma once
#include "net/protocol_line.h"
#include "support/game_server.h"

struct GameServer::Client {
    std::unique_ptr<Stream> stream;   // null: a player without a game of his own
    bool native = true;
    Protocol::FrameReader frames{};
    std::string in{};   // text that has come, of a side question or a TetriNET client
    int k1 = 0, key = 0;
    bool fast = false;   // TetriFast
    bool gone = false;

    std::string nick{}, team{}, room{};   // no nick: not logged in
    int slot = 0;                         // 0: watches
    bool ready = false, lost = false, away = false;
    Field field{};
    std::string fighter{}, partner{};   // partner: who gets the answer of "/r"
    std::vector<std::string> lines{};   // for take_lines()

    int avatar = 0, rated = 0;   // rated: what the last round changed

    void send(const std::string& line) {
        if (stream) stream->write(native ? Protocol::frame(line, key) : line + '\xff');
    }
    void server_says(const std::string& text) { send("pline 0 " + text); }
};

struct GameServer::Said {   // a line of a client
    explicit Said(const std::string& whole)
        : line(whole), keyword(line.substr(0, line.find(' '))), args(Protocol::rest_after_int(line)),
          text(Protocol::rest_after_int(args)), words(args) {}
    Said(const Said&) = delete;   // the words are parts of it
    template <class... T> bool is(T... keywords) const { return ((keyword == keywords) || ...); }

    const std::string line, keyword, args, text;   // text: behind the seat that the line names
    const Protocol::Words words;
};

struct GameServer::State {
    struct Message {
        int id;
        int64_t at;
        std::string nick, text;
        int avatar;
        std::map<int, std::set<std::string>> reactions{};
    };
    struct Poll {
        int id = 0;
        std::string by{}, question{};
        std::vector<std::string> options{};
        std::map<std::string, int> votes{};
        bool open = true;
    };
    bool playing = false, counts = false;
    bool paired = false;   // made for a match: nobody has to get ready
    int rooms = 0;         // how many rooms were made for pairs
    std::vector<Message> history{};
    int next_id = 1;
    Poll poll{};   // id 0: none yet

    int round = 0;        // of a match; 0: none
    bool pause = false;   // between a match's rounds
    std::map<int, int> health{}, wins{}, combo{}, dealt{}, supers{}, knockdowns{};
};
