#include "base/frame_loop.h"
#include "net/protocol_line.h"
#include "support/net_fuzz.h"
#include "base/encoding.h"
#include "base/frame.h"
#include "net/net.h"
#include "net/net_server.h"
#include "support/memory_stream.h"

using Protocol::parts;

namespace {

// The far end: a native server for the client, a native client for the host.
struct FarEnd {
    std::shared_ptr<Pipe> pipe = std::make_shared<Pipe>();
    Protocol::FrameReader frames{};
    int key = 0;

    void send(std::string_view line) {
        if (line.starts_with('%')) pipe->to_us += line.substr(1);
        else pipe->to_us += Protocol::frame(line, key);
    }
    std::vector<std::string> take(bool& whole) {
        frames.add(std::exchange(pipe->from_us, {}));
        std::vector<std::string> lines;
        for (std::string body; frames.next(body);) lines.push_back(key ? Protocol::sencrypt(-key, body) : body);
        whole &= frames.waiting() == 0 && !frames.oversized();
        return lines;
    }
};

std::string random_word(Random& random) {
    // clang-format off
    static const std::vector<std::string> WORDS = {
        "0", "1", "2", "3", "4", "5", "6", "7", "-1", "22", "23", "28", "40", "255", "100", "2147483647", "-2147483648", "99999999999999999999", "1e9", "+3", "0x1f", "",
        "cs2", "cs-14", "cs", "a", "o", "z", "?", "-", "off", "on", "orbit", "over", "lobby", "#lobby", "Ann", "Bob", "1:1,2:0", "1:2:3:4:5:6", "2:40:12:1:6:4:50:405:120:60:30",
        ":::,,,", "duel|1500|80|12|14|2|300|20", "|||", "duel|1,2,,3", "\x1f", "a=b\x1f=c", "\x18`S31`A2c`P0a12`X123", "\x18`R02ffff00081", "\x18`QAnn\x1fhi", "\x18`M0", "\x18`M1", "\x18`I1",
        "\x18`g1500|350|1|12|3|40|2>3", "\x18`t3|1", "\x18`K2>3", "\x18`K2f", "\x18`Dm", "31m", "5zz", "m11", "$3H", "z", "/msg", "/r", "/identify", "[b]", ":fire:", "\x03\x14\x02", "\xc3\xa9", "\xff", "\xf0\x9f",
    };
    // clang-format on
    switch (random.range(0, 15)) {
        case 0: return std::to_string(int(random.next()));
        case 1: return to_base64("{\"q\": [1, {\"a\": null}]}");
        case 2: return to_base64(WORDS[size_t(random.range(0, int(WORDS.size()) - 1))]);
        case 3: return std::string(size_t(random.range(0, 600)), char(random.range(0, 255)));
        case 4: {
            std::string bytes;
            for (int i = random.range(0, 70); i > 0; --i) bytes += char(random.range(0, 255));
            return bytes;
        }
        case 5:
        case 6:
        case 7:
        case 8: return std::to_string(random.range(0, 6));   // a seat, most of all
        default: return WORDS[size_t(random.range(0, int(WORDS.size()) - 1))];
    }
}

bool holds(const Field& field) {   // only what a field may hold
    return std::all_of(field.begin(), field.end(), [](int cell) { return cell <= 21 || cell == Protocol::CONCRETE; });
}

// What screens do with texts of the network.
void show(const std::string& text) {
    Protocol::msg_hash(text);
    Protocol::find_sticker_idx(text);
    Protocol::name_key(text);
}

class ClientFuzz : public Owner {
public:
    std::string run(std::string_view input) {
        const bool native = input.size() % 4 != 0;
        _wrong.clear();
        NetClient net;
        _listen(net);
        FarEnd server;
        net.dialer = [&server](const std::string&, int) { return std::make_unique<MemoryStream>(server.pipe); };
        net.connect_to_server("127.0.0.1", 1, "Ann", "", native ? Protocol::MODE_ZELVARIN : Protocol::MODE_TETRINET);
        run_frame();
        bool whole = true;
        if (native) {
            server.send("hs 7");
            run_frame();
            for (auto& line : server.take(whole))
                if (line.starts_with("hs ")) server.key = Protocol::agree_key(7, Protocol::first_int(line.substr(3)));
            server.send("playernum 1");
        }
        for (const auto line : parts(input, '\n')) {
            const std::string text(line);
            if (line.starts_with("hs ")) continue;   // the client would agree on a new key
            if (native) server.send(line);
            else server.pipe->to_us += text + '\xff';
        }
        run_frame();
        run_frame();
        if (native) server.take(whole);
        if (!whole) _fail("the client sent a broken frame");
        if (net.our_slot < 0 || net.our_slot > 9) _fail("a seat that no table has");
        for (auto& [seat, part] : net.vs_meters)
            if (!(part >= 0 && part <= 1)) _fail("a meter outside 0 to 1");
        net.disconnect_from_server("done");
        if (!net.players.empty() || net.our_slot != 0) _fail("seats outlived the connection");
        return _wrong;
    }

private:
    void _listen(NetClient& net) {
        const auto text = [](int, const std::string& text) { show(text); };
        net.pline.connect(this, text);
        net.player_joined.connect(this, text);
        net.player_team.connect(this, text);
        net.server_message.connect(this, show);
        net.special_received.connect(this, [this](int, int code, int) {
            if (code < -22 || code > 28) _fail("no such attack");
        });
        net.garbage_mask.connect(this, [this](int, const Field& mask) {
            if (*std::max_element(mask.begin(), mask.end()) > 16) _fail("no such garbage");
        });
        net.field_update.connect(this, [this, &net](int, const std::string& raw) {
            Field field{};
            Protocol::decode_field(field, net.mode, raw);
            if (!holds(field)) _fail("no such block");
        });
        net.newgame.connect(this, [](const Map& config) { to_json(config); });
    }
    void _fail(const char* what) { _wrong = what; }

    std::string _wrong;
};

}

std::string random_input(Random& random) {
    static const std::vector<std::string> KEYWORDS = [] {
        auto words = NetClient::known_messages();
        // Words that a host reads, so that they come more often
        for (const char* word : {"login", "hs", "pline", "privmsg", "sb", "fd", "team", "endgame", "leave"})
            words.emplace_back(word);
        return words;
    }();
    std::string input = random.range(0, 1) ? "" : "user 2 Bob red\nuser 3 Cat\nvsmode 1\n";
    for (int lines = random.range(1, 12); lines > 0; --lines) {
        if (random.range(0, 15) == 0) input += "%";
        input += random.range(0, 30) == 0 ? random_word(random)
                                          : KEYWORDS[size_t(random.range(0, int(KEYWORDS.size()) - 1))];
        const bool numbers = random.range(0, 7) == 0;   // a room's configuration is a long list of them
        for (int words = numbers ? random.range(9, 25) : random.range(0, 8); words > 0; --words)
            input += " " + (numbers ? std::to_string(random.range(-1, 30)) : random_word(random));
        input += "\n";
    }
    return input;
}

std::string fuzz_client(std::string_view input) { return ClientFuzz().run(input); }

std::string fuzz_host(std::string_view input) {
    constexpr int PLAYERS = 3;
    NetServer host;
    std::vector<FarEnd> players(PLAYERS);
    bool whole = true;
    for (auto& player : players) {
        host.add_connection(std::make_unique<MemoryStream>(player.pipe));
        const auto lines = player.take(whole);
        const int k1 = lines.empty() ? 0 : Protocol::first_int(lines[0].substr(3));
        player.send("hs 5");
        player.key = Protocol::agree_key(k1, 5);
        player.send("login Ann (null) 2.19");
        host.pump();
    }
    const auto lines = parts(input, '\n');
    for (size_t i = 0; i < lines.size(); ++i) players[(i + input.size()) % PLAYERS].send(lines[i]);
    host.pump();
    host.pump();
    for (int i = 0; i < PLAYERS; ++i)
        for (auto& line : players[size_t(i)].take(whole)) {
            if (!line.starts_with("pline ")) continue;
            const int from = Protocol::first_int(line.substr(6));
            if (line.starts_with("pline 0 This host ")) continue;   // the host's answer to a command
            if (from < 1 || from > PLAYERS || from == i + 1) return "a chat line of nobody else's: " + line;
            if (Protocol::find_ident_mark(line) >= 0 || Protocol::find_motd_mark(line) >= 0
                || Protocol::find_rating_val(line))
                return "a mark of the server from a player: " + line;
            if (trim(Protocol::rest_after_int(line.substr(6))).starts_with('/'))
                return "a command went to everybody: " + line;
        }
    return whole ? "" : "the host sent a broken frame";
}
