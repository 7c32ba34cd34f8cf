#include "net/net_server.h"
#include "net/protocol_line.h"
#include "support/memory_stream.h"
#include "support/net_fixture.h"

namespace {

// A native client that sends what a test wants, and remembers what it got.
class Peer : public Owner {
public:
    Peer(int port, const std::string& login) : _stream(connect_tcp("127.0.0.1", port)), _login(login) {
        _poll = each_poll(this, [this] { _step(); });
    }
    void send(const std::string& line) { send_bytes(Protocol::frame(line, _key)); }
    void send_bytes(const std::string& bytes) { _stream->write(bytes); }
    bool has(const std::string& line) const { return std::find(lines.begin(), lines.end(), line) != lines.end(); }
    bool is_open() const { return _open; }
    int slot() const {
        for (auto& line : lines)
            if (line.starts_with("playernum ")) return line[10] - '0';
        return 0;
    }

    std::vector<std::string> lines;
    bool reads = true;

private:
    void _step() {
        if (!reads) return;
        _open = _stream->poll() <= Stream::open;
        _frames.add(_stream->read());
        for (std::string body; _frames.next(body);) {
            const std::string line = _key ? Protocol::sencrypt(-_key, body) : body;
            lines.push_back(line);
            if (!line.starts_with("hs ") || _login.empty()) continue;
            send("hs 5");
            _key = Protocol::agree_key(Protocol::first_int(line.substr(3)), 5);
            send(_login);
        }
    }

    std::unique_ptr<Stream> _stream;
    std::string _login;
    Protocol::FrameReader _frames;
    int _key = 0;
    bool _open = true;
    Wait _poll;
};

class NetServerTest : public NetTest {
protected:
    NetServerTest() {
        server.discovery_port = 0;
        EXPECT_TRUE(server.start(0, "127.0.0.1"));
        server.log_line.connect(&owner, [this](const std::string& line) { log.push_back(line); });
    }
    Peer& join(const std::string& nick, const std::string& team = "(null)") {
        auto& peer = *peers.emplace_back(std::make_unique<Peer>(server.port(), "login " + nick + " " + team + " 2.19"));
        EXPECT_TRUE(frames_until([&] { return peer.has("srvcaps builtin") || !peer.is_open(); }));
        settle();
        return peer;
    }
    std::shared_ptr<Pipe> join_unread() {   // takes the next seat, and then reads nothing
        auto pipe = std::make_shared<Pipe>();
        server.add_connection(std::make_unique<MemoryStream>(pipe));
        pipe->to_us = Protocol::frame("login Unread (null) 2.19", 0);
        settle();
        pipe->from_us.clear();
        pipe->reads = false;
        return pipe;
    }
    void forget() {
        for (auto& peer : peers) peer->lines.clear();
    }
    // What `reader` receives when `from` sends a line
    std::vector<std::string> after(Peer& from, const std::string& line, Peer& reader) {
        forget();
        from.send(line);
        settle();
        return reader.lines;
    }

    Owner owner;
    NetServer server;
    std::vector<std::string> log;
    std::vector<std::unique_ptr<Peer>> peers;
};
using Lines = std::vector<std::string>;

}

TEST_F(NetServerTest, SeatsAndNames) {
    for (int slot = 1; slot <= 6; ++slot) EXPECT_EQ(join("Player").slot(), slot);
    EXPECT_TRUE(peers[0]->has("user 2 Player2 "));
    EXPECT_TRUE(peers[5]->has("user 6 Player6 ")) << "a taken name gets a number";
    EXPECT_TRUE(join("Late").has("err Server is full!"));
    peers[2]->send("leave");
    settle();
    EXPECT_TRUE(peers[0]->has("leave 3"));
    EXPECT_EQ(join("AVeryLongNameOfTwentyFour").slot(), 3);
    EXPECT_TRUE(peers[0]->has("user 3 AVeryLongNameOfTwent ")) << peers[0]->lines.back();
    EXPECT_TRUE(join("\x01").has("err Bad login"));
}

TEST_F(NetServerTest, NobodySpeaksForOthers) {
    Peer &ann = join("Ann"), &bob = join("Bob"), &cat = join("Cat");
    const struct {
        std::string line;
        bool passes;
    } cases[] = {
        {"pline 2 hi", true},
        {"pline 3 hi", false},
        {"pline", false},
        {"sb 0 2 14", true},
        {"sb 0 a 2", true},
        {"sb 0 cs2 2", true},
        {"sb 0 3 14", false},
        {"fd 2 31m", true},
        {"fd 1 31m", false},
        {"al 2 4", true},
        {"gb 2 00", false},
        {"playerlost 1", false},
        {"lvl 2 3", true},
        {"pline 2 \x18`Dm", false},
        {"pline 2 \x18`I1", false},
        {"pline 2 \x18`M0", false},
        {"pline 2 \x18`g1|2|3|4", false},
        {"gmsg 2 \x18`t3|1", false},
        {"pline 2 \x18`K2>3", false},
        {"pline 2 \x18`K23", true},
        {"pline 2 \x18`S31", true},
    };
    for (auto& [line, passes] : cases) {
        EXPECT_EQ(after(bob, line, ann), passes ? Lines{line} : Lines{}) << line;
        EXPECT_EQ(cat.lines, ann.lines) << line;
        EXPECT_EQ(bob.lines, Lines{}) << line;
    }
}

TEST_F(NetServerTest, PrivateWordsStayPrivate) {
    Peer &ann = join("Ann"), &bob = join("Bob"), &cat = join("Cat");
    EXPECT_EQ(after(ann, "pline 1 /msg BOB hello there", bob), Lines{"privmsg Bob Ann hello there"});
    EXPECT_EQ(ann.lines, Lines{"privmsgself Bob hello there"});
    EXPECT_EQ(after(ann, "pline 1 /r and more", bob), Lines{"privmsg Bob Ann and more"});
    EXPECT_EQ(after(bob, "pline 2 /r thanks", ann), Lines{"privmsg Ann Bob thanks"});
    EXPECT_EQ(after(bob, "privmsg ann Bob hi you", ann), Lines{"privmsg Ann Bob hi you"});
    for (const char* line : {"pline 1 /msg", "pline 1 /msg Bob", "pline 1 /identify secret",
             "pline 1  \x02/register secret", "pact 1 /identify secret", "gmsg 1 /identify secret"})
        EXPECT_EQ(after(ann, line, bob), Lines{}) << line;
    EXPECT_EQ(cat.lines, Lines{});
    after(ann, "pline 1 /Identify secret", bob);
    EXPECT_EQ(ann.lines, Lines{"pline 0 This host doesn't know /identify. It knows /msg and /reply."});
}

TEST_F(NetServerTest, RoundsEndBySides) {
    Peer &ann = join("Ann", "Red"), &bob = join("Bob", "red"), &cat = join("Cat");
    EXPECT_EQ(after(ann, "startgame 1", bob), Lines{"startgame on 1 2 1 off 1 1 18 0 0 0 0 0 0 0 0 0 0 0 0"});
    EXPECT_EQ(after(ann, "startgame 1", bob), Lines{});
    Peer& dan = join("Dan");
    EXPECT_TRUE(dan.has("ingame"));
    EXPECT_EQ(after(cat, "playerlost 3", bob), (Lines{"playerlost 3", "endgame"}))
        << "two of a team are left, and one who only waits";
    EXPECT_EQ(cat.lines, bob.lines) << "the loser learns, too, who fell first";

    after(ann, "startgame 1", bob);
    after(ann, "playerlost 1", bob);
    EXPECT_EQ(after(dan, "playerlost 4", bob), Lines{"playerlost 4"}) << "Cat, who fell in the last round, still plays";
    EXPECT_EQ(after(cat, "leave", bob), (Lines{"leave 3", "endgame"}));
}

// Fault: a round stood still for good when whoever had paused it left.
TEST_F(NetServerTest, NobodyLeavesARoundPaused) {
    Peer &ann = join("Ann"), &bob = join("Bob"), &cat = join("Cat");
    after(ann, "startgame 1", ann);
    EXPECT_EQ(after(bob, "pause", ann), Lines{"pause"});
    EXPECT_EQ(after(bob, "leave", ann), (Lines{"leave 2", "unpause"}));
    after(cat, "pause", ann);
    after(ann, "unpause", ann);
    EXPECT_EQ(after(cat, "leave", ann), Lines{"leave 3"}) << "it went on already";
}

TEST_F(NetServerTest, BadAndSlowConnectionsEnd) {
    Peer& ann = join("Ann");
    auto silent = std::make_unique<Peer>(server.port(), ""), huge = std::make_unique<Peer>(server.port(), "");
    huge->send_bytes("\xffnum 100000 " + std::string(100, 'x'));
    EXPECT_TRUE(frames_until([&] { return !huge->is_open(); }));
    EXPECT_TRUE(silent->is_open());
    advance_ms(10'100);
    EXPECT_TRUE(frames_until([&] { return !silent->is_open(); })) << "handshakes expire";

    const auto bob = join_unread();   // the others go on without him
    const std::string line = "fd 1 " + std::string(4000, '1');
    EXPECT_TRUE(frames_until([&] {
        ann.send(line);
        advance_ms(500);
        return ann.has("leave 2");
    }));
    EXPECT_TRUE(ann.is_open());
}

// Fault: one player who sent a megabyte of chat threw the others out.
TEST_F(NetServerTest, AFloodCostsItsSenderAlone) {
    Peer &ann = join("Ann"), &cat = join("Cat");
    const auto bob = join_unread();   // on a line that is stuck for a moment
    for (int i = 0; i < 1000; ++i) ann.send("pline 1 " + std::string(1000, 'x'));
    EXPECT_TRUE(frames_until([&] { return cat.has("leave 1"); }));
    EXPECT_TRUE(cat.is_open());
    EXPECT_TRUE(bob->open);
    EXPECT_LT(bob->from_us.size(), 100'000u);
}

// Fault: thousands of short lines, again after each new login, made the others' games hear of everything seconds late.
TEST_F(NetServerTest, ShortLinesAndNewLoginsAreBoundedToo) {
    Peer& ann = join("Ann");
    for (int logins = 0; logins < 5; ++logins) {
        Peer& bob = join("Bob");
        for (int i = 0; i < 1000; ++i) bob.send("pline 2 x");
        settle();
        peers.pop_back();
        EXPECT_TRUE(frames_until([&] { return std::count(ann.lines.begin(), ann.lines.end(), "leave 2") > logins; }));
    }
    EXPECT_LT(std::count(ann.lines.begin(), ann.lines.end(), "pline 2 x"), 2000);
}

// Fault: a few silent connections took all places, and nobody could join.
TEST_F(NetServerTest, StrangersKeepNobodyOut) {
    std::vector<std::unique_ptr<Peer>> silent;
    for (int i = 0; i < 60; ++i) silent.push_back(std::make_unique<Peer>(server.port(), ""));
    settle();
    EXPECT_LE(std::count_if(silent.begin(), silent.end(), [](auto& one) { return one->is_open(); }), 24);
    EXPECT_EQ(join("Ann").slot(), 1);
}

// Two players meet, play a round and see each other's fields.
TEST_F(NetServerTest, TwoClientsPlayARound) {
    NetClient ann, bob;
    std::vector<std::string> heard;
    bob.pline.connect(&owner, [&](int slot, const std::string& text) { heard.push_back(fmt("%d %s", slot, text)); });
    bob.newgame.connect(
        &owner, [&](const Map& config) { heard.push_back(config["classic"].text() + config["inventory_cap"].text()); });
    bob.special_received.connect(
        &owner, [&](int to, int code, int from) { heard.push_back(fmt("%d %d %d", to, code, from)); });
    bob.player_lost.connect(&owner, [&](int slot) { heard.push_back(fmt("lost %d", slot)); });
    bob.endgame.connect(&owner, [&] { heard.push_back("end"); });
    Field seen{}, sent{}, field{};
    bob.field_update.connect(&owner, [&](int, const std::string& raw) { Protocol::decode_field(seen, bob.mode, raw); });

    ann.connect_to_server("127.0.0.1", server.port(), "Ann", "The Reds", Protocol::MODE_ZELVARIN);
    ASSERT_TRUE(frames_until([&] { return ann.our_slot == 1 && ann.is_builtin_server; }));
    bob.connect_to_server("localhost", server.port(), "Ann", "", Protocol::MODE_ZELVARIN);
    ASSERT_TRUE(frames_until([&] { return bob.players.size() == 2 && ann.players.size() == 2; }));
    EXPECT_EQ(bob.nick, "Ann2");
    EXPECT_EQ(bob.players[1].team, "The_Reds");

    settle();
    heard.clear();
    ann.send_pline("hé!");
    ann.send_pline("/identify secret");
    ann.send_identify("secret");
    ann.send_startgame(true);
    ann.send_lines_to_all(3, 2);
    ann.send_special(2, 14);
    field[263] = Protocol::CONCRETE;
    field[0] = 5;
    ann.send_field_partial(field, sent);
    ann.send_playerlost();
    EXPECT_TRUE(frames_until([&] { return !heard.empty() && heard.back() == "end"; }));
    EXPECT_EQ(heard, (Lines{"1 he!", "on18", "0 -2 1", "2 14 1", "lost 1", "end"}));
    EXPECT_EQ(ann.wire_form("hé!"), "he!") << "so that reactions find it";
    EXPECT_EQ(seen, field);

    server.stop();
    std::string reason;
    bob.disconnected.connect(&owner, [&](const std::string& why) { reason = why + fmt(" %d", bob.players.size()); });
    EXPECT_TRUE(frames_until([&] { return !bob.is_connected_to_server(); }));
    EXPECT_EQ(reason, "The host has ended the game. 0");
}
