#include "base/encoding.h"
#include "base/log.h"
#include "net/lan_scan.h"
#include "net/net_server.h"
#include "net/protocol_line.h"
#include "support/game_server.h"
#include "support/memory_stream.h"
#include "support/net_fixture.h"
#include "support/net_fuzz.h"

namespace {

using Lines = std::vector<std::string>;

// Writes down signals with their arguments: "special_received(0 -2 3)".
class Recorder : public Owner {
public:
    template <class... A> void hear(const char* name, Signal<A...>& signal) {
        signal.connect(this, [this, name](const A&... values) {
            std::string all;
            ((all += (all.empty() ? "" : " ") + spell(values)), ...);
            heard.push_back(std::string(name) + "(" + all + ")");
        });
    }
    Lines take() { return std::exchange(heard, {}); }

    Lines heard;

private:
    static std::string spell(const std::string& text) { return text; }
    static std::string spell(bool flag) { return flag ? "yes" : "no"; }
    static std::string spell(int64_t number) { return std::to_string(number); }
    static std::string spell(int number) { return std::to_string(number); }
    static std::string spell(ConnState state) { return std::to_string(int(state)); }
    static std::string spell(float number) { return fmt("%.2f", number); }
    static std::string spell(const Map& map) { return to_json(map); }
    static std::string spell(const Field& field) {
        return std::to_string(std::count_if(field.begin(), field.end(), [](int cell) { return cell > 0; }));
    }
    static std::string spell(const Channel& c) { return fmt("%s/%d/%d", c.name, c.cur, c.status); }
    static std::string spell(const FeaturedRow& row) {
        return fmt("%s:%s:%s:%d", row.name, row.title, row.blurb, row.flags.size());
    }
    static std::string spell(const WinRank& rank) { return fmt("%d of %d", rank.rank, rank.total); }
    static std::string spell(const ChanLadder& ladder) { return ladder.id + "=" + ladder.name; }
    static std::string spell(const GameStats& row) { return fmt("%d:%d:%.1f", row.slot, row.blk, row.ppm); }
    static std::string spell(const RaidStats& stats) { return fmt("%d%s", stats.dmg, stats.down ? "!" : ""); }
    static std::string spell(const Standing& s) { return fmt("%d/%d/%d/%d", s.rating, s.delta, s.rank, s.mp); }
    template <class T> static std::string spell(const std::vector<T>& list) {
        std::string all;
        for (auto& one : list) all += (all.empty() ? "" : ",") + spell(one);
        return "[" + all + "]";
    }
    template <class K, class T> static std::string spell(const std::map<K, T>& map) {
        std::string all;
        for (auto& [key, value] : map) all += (all.empty() ? "" : ",") + spell(key) + "=" + spell(value);
        return "{" + all + "}";
    }
};
#define HEAR(recorder, net, name) recorder.hear(#name, (net).name)

void hear_everything(Recorder& r, NetClient& net) {
    // clang-format off
    HEAR(r, net, state_changed), HEAR(r, net, connect_failed), HEAR(r, net, disconnected), HEAR(r, net, logged_in);
    HEAR(r, net, latency_changed), HEAR(r, net, server_message);
    HEAR(r, net, player_joined), HEAR(r, net, player_left), HEAR(r, net, player_team), HEAR(r, net, player_moved);
    HEAR(r, net, spectate_state), HEAR(r, net, spectators_changed), HEAR(r, net, ready_state);
    HEAR(r, net, player_away), HEAR(r, net, typing), HEAR(r, net, chan_flags_changed), HEAR(r, net, topic_changed);
    HEAR(r, net, pinned_changed), HEAR(r, net, my_channel), HEAR(r, net, channel_list);
    HEAR(r, net, channel_users_updated), HEAR(r, net, featured_changed), HEAR(r, net, winlist);
    HEAR(r, net, winrank_changed), HEAR(r, net, pline), HEAR(r, net, plineact), HEAR(r, net, gmsg);
    HEAR(r, net, spec_chat), HEAR(r, net, privmsg), HEAR(r, net, privmsg_self), HEAR(r, net, pm_offline);
    HEAR(r, net, pm_flair), HEAR(r, net, motd_block), HEAR(r, net, needs_identify), HEAR(r, net, whois_result);
    HEAR(r, net, quote_hint), HEAR(r, net, react), HEAR(r, net, poll_state), HEAR(r, net, hist_begin);
    HEAR(r, net, hist_msg), HEAR(r, net, hist_react), HEAR(r, net, hist_end), HEAR(r, net, hist_del);
    HEAR(r, net, flair_changed), HEAR(r, net, rating_update), HEAR(r, net, rating_pip);
    HEAR(r, net, achievement_earned), HEAR(r, net, ladders_changed);
    HEAR(r, net, history_changed), HEAR(r, net, chan_ladder_changed), HEAR(r, net, my_profile);
    HEAR(r, net, my_profile_missing), HEAR(r, net, profile_result), HEAR(r, net, ladder_result), HEAR(r, net, newgame);
    HEAR(r, net, ingame), HEAR(r, net, game_paused), HEAR(r, net, player_lost), HEAR(r, net, player_won);
    HEAR(r, net, endgame), HEAR(r, net, field_update), HEAR(r, net, garbage_mask), HEAR(r, net, special_received);
    HEAR(r, net, level_update), HEAR(r, net, game_stats), HEAR(r, net, raid_state), HEAR(r, net, raid_over);
    HEAR(r, net, raid_cast), HEAR(r, net, raid_hit), HEAR(r, net, raid_news), HEAR(r, net, raid_fell);
    HEAR(r, net, raid_stats), HEAR(r, net, vs_mode_changed), HEAR(r, net, vs_state), HEAR(r, net, vs_event);
    HEAR(r, net, vs_fx), HEAR(r, net, vs_round_over), HEAR(r, net, vs_match_over), HEAR(r, net, vs_char_changed);
    HEAR(r, net, vs_costume_changed), HEAR(r, net, vs_arena_changed), HEAR(r, net, vs_meter_state);
    HEAR(r, net, vs_title_changed), HEAR(r, net, vs_waiting), HEAR(r, net, match_waiting);
    HEAR(r, net, vs_lobby_changed), HEAR(r, net, vs_challenge), HEAR(r, net, vs_challenge_reply);
    HEAR(r, net, vs_combo_changed), HEAR(r, net, vs_taunt);
    // clang-format on
}

class NetClientTest : public NetTest {
protected:
    NetClientTest() { hear_everything(recorder, net); }
    void join(const std::string& mode = Protocol::MODE_ZELVARIN) {
        net.connect_to_server(
            "127.0.0.1", mode == Protocol::MODE_ZELVARIN ? server.port() : server.tetrinet_port(), "Ann", "Red", mode);
        ASSERT_TRUE(frames_until([&] { return net.our_slot == 1; }));
        settle();
        recorder.heard.clear();
        server.take_lines("Ann");
    }
    Lines hear(const std::string& line) {   // the signals that a server's line causes
        server.send("Ann", line);
        server.send("Ann", "lat 1");   // a last line, whose signal comes after the others
        frames_until([&] {
            return (!recorder.heard.empty() && recorder.heard.back() == "latency_changed(1)")
                || !net.is_connected_to_server();
        });
        if (!recorder.heard.empty() && recorder.heard.back() == "latency_changed(1)") recorder.heard.pop_back();
        return recorder.take();
    }
    template <class F> Lines sent(F send) {   // what the server gets
        server.take_lines("Ann");
        send();
        settle();
        return server.take_lines("Ann");
    }

    GameServer server;
    Recorder recorder;
    NetClient net;
};

std::string tagged(const std::string& body) { return "\x18`" + body; }

}

TEST_F(NetClientTest, NativeMessages) {
    join();
    const struct {
        std::string line;
        Lines heard;
    } cases[] = {
        {"welcome hi", {"server_message([welcome] hi)"}},
        {"playerjoin 3", {"player_joined(3 )"}},
        {"playerjoin 3 Bob", {}},
        {"user 2 Cat", {"player_joined(2 Cat)"}},
        {"user 2 Cat blue", {"player_team(2 blue)"}},
        {"team 2 green sky", {"player_team(2 green sky)"}},
        {"leave 5 #side", {}},
        {"leave 2 #side", {"player_moved(2 Cat #side)"}},
        {"playerleave 3", {"player_left(3 Bob)"}},
        {"specs 2 Dan Eve", {"spectators_changed([Dan,Eve])"}},
        {"rdy 2 3 1:1,2:0,x", {"ready_state(yes 2 3 {1=yes,2=no})"}},
        {"away 1 1 gone fishing", {"player_away(1 yes gone fishing)"}},
        {"chanx Idle fast", {"chan_flags_changed([idle,fast])"}},
        {"pline 2 hi there", {"pline(2 hi there)"}},
        {"pact 2 waves", {"plineact(2 waves)"}},
        {"specpline Dan well done", {"spec_chat(Dan well done no)"}},
        {"privmsg me Bob hi there", {"privmsg(Bob hi there no)"}},
        {"privmsg Bob hi", {"privmsg(Bob hi no)"}},
        {"privmsgself Bob hi there", {"privmsg_self(Bob hi there no)"}},
        {"gmsg 1 mine", {}},
        {"gmsg 2 theirs", {"gmsg(2 theirs)"}},
        {"whoisr Bob\x1froom=lobby\x1fnothing", {"whois_result({\"nick\":\"Bob\",\"room\":\"lobby\"})"}},
        {"pline 2 " + Protocol::react_tag({1, 9, 0, 3, true}), {"react(2 1 9 0 3 yes)"}},
        {"pline 2 " + Protocol::quote_tag("Ann", "hi"), {"quote_hint(2 Ann hi)"}},
        {"winrank 3 12 1 pAnn", {"winrank_changed(3 of 12)"}},
        {"winrank 0 12 5", {"winrank_changed(0 of 0)"}},
        {"sb 0 cs4 2", {"special_received(0 -4 2)"}},
        {"sb 0 cs-14 2", {"special_received(0 0 2)"}},
        {"sb 0 cs9999999999 2", {"special_received(0 -22 2)"}},
        {"sb 3 2 14", {"special_received(3 14 2)"}},
        {"sb 3 2 -99", {"special_received(3 0 2)"}},
        {"sb 3 o 2", {"special_received(3 14 2)"}},
        {"sb 3 2", {}},
        {"al 4 3", {"special_received(0 -2 4)"}},
        {"al 1 4", {}},
        {"al 4 1", {}},
        {"gb 3 ff", {"garbage_mask(3 8)"}},
        {"pause", {"game_paused(yes)"}},
        {"fd 2 31m", {"field_update(2 31m)"}},
        {"gstats 2 0 2:40:12:1:6:4:50:405:120:60:30,3:1", {"game_stats(2 [2:40:40.5])"}},
        {"vsmode 1", {"vs_mode_changed(yes)"}},
        {"vs 1 2 100 0 -1 0 0", {"vs_state(1)"}},
        {"vsmeter 2 150", {"vs_meter_state(2 1.00)"}},
        {"vstitle 3 9", {"vs_title_changed(3 4)"}},
        {"vschar 2 Jolt Jolt2", {"vs_char_changed(2 jolt)", "vs_costume_changed(2 jolt2)"}},
        {"vsarena dock", {"vs_arena_changed(dock)"}},
        {"mwait 1 30 -", {"match_waiting(yes 30 )"}},
        {"vsmode 0", {"vs_mode_changed(no)"}},
        {"vsmode 0", {}},
        {"raid 900 1000 1 0 0 0 2", {"raid_state(900 1000 1 0 0 0 2)"}},
        {"raid over 1", {"raid_over(yes)"}},
        {"raidnews 1 We won", {"raid_news(yes We won)"}},
        {"raidstats 4 1:20:1,2:5", {"raid_stats(4 {1=20!,2=5})"}},
        {"histmsg 7 99 - " + to_base64("Bob") + " " + to_base64("hé!") + " 3", {"hist_msg(7 99 - Bob hé! 3)"}},
        {"histrset 7 1 " + to_base64("Bob,Cat"), {"hist_react(7 1 [Bob,Cat])"}},
        {"histdel 9 2 77", {"hist_del(9 -1 -1 -1)"}},
        {"pollst " + to_base64("{\"q\":1}"), {"poll_state({\"q\":1})"}},
        {"pollst nonsense", {}},
        {"mylad duel|1500|80|12 solo|1200|80|12|14|2|300", {"ladders_changed({duel=1500/0/-3/-1,solo=1200/14/2/300})"}},
        {"myhist duel|1500,,1510 bad", {"history_changed({duel=[1500,1510]})"}},
        {"chlad duel|Duel", {"chan_ladder_changed(duel=Duel)"}},
        {"feat 3 big duel Duel now\x1fOne against one", {"featured_changed([duel:Duel now:One against one:0])"}},
        {"featx DUEL srs", {"featured_changed([duel:Duel now:One against one:1])"}},
        {"spectate 1", {"spectate_state(yes)"}},
        {"raid", {}},
        {"vs", {}},
        {"rdy", {"ready_state(yes 0 0 {})"}},
    };
    for (auto& [line, heard] : cases) EXPECT_EQ(hear(line), heard) << line;
    EXPECT_EQ(net.our_slot, 0);
    EXPECT_TRUE(net.chan_is_idle());
    EXPECT_FALSE(net.is_cpu(5));
    EXPECT_EQ(log_warnings(), 0);
}

TEST_F(NetClientTest, TetrinetMessages) {
    join(Protocol::MODE_TETRINET);
    const struct {
        std::string line;
        Lines heard;
    } cases[] = {
        {"topic hello", {}},
        {"sb 3 2 14", {"special_received(3 0 14)"}},
        {"sb 3 14 2", {"special_received(3 14 2)"}},
        {"pause 0", {"game_paused(no)"}},
        {"gmsg <Ann> mine", {}},
        {"gmsg <Bob> hé", {"gmsg(<Bob> hé)"}},
        {"f 2 $3H", {"field_update(2 $3H)"}},
        {"pline 2 " + tagged("I1"), {"pline(2 " + tagged("I1") + ")"}},
    };
    for (auto& [line, heard] : cases) EXPECT_EQ(hear(line), heard) << line;
    const Lines round = hear("newgame 0 1 2 1 1 1 18 1111111 aaa 1 1");
    ASSERT_EQ(round.size(), 1u);
    EXPECT_NE(round[0].find("\"piece_set\":\"1111111\""), std::string::npos) << round[0];

    hear("playerjoin 1 Ann");
    hear("pline 1 " + tagged("S21"));
    ASSERT_TRUE(net.flair.contains(1));
    hear("playernum 3");
    EXPECT_FALSE(net.flair.contains(1)) << "whoever gets our old seat looks different";
}

TEST_F(NetClientTest, EveryTetrinetModeLogsIn) {
    for (const char* mode : {Protocol::MODE_TETRINET, Protocol::MODE_TETRIFAST, Protocol::MODE_TSPEC}) {
        join(mode);
        EXPECT_EQ(server.nicks(), Lines{"Ann"}) << mode;
        net.disconnect_from_server();
        settle();
    }
}

// Fault: any player could ask another for his password, or hand out ratings, by writing a mark in the chat.
TEST_F(NetClientTest, MarksOfTheServerDontCountFromPlayers) {
    join();
    for (const char* mark : {"I1", "M0", "M1", "g1500|80|1|12"}) {
        const std::string line = "pline 2 " + tagged(mark);
        EXPECT_EQ(hear(line), Lines{"pline(2 " + tagged(mark) + ")"}) << mark;
    }
    EXPECT_EQ(hear("pline 2 " + tagged("t3|1")), Lines{"rating_pip(2)"});
    EXPECT_EQ(hear("pline 0 " + tagged("I1")), Lines{"needs_identify(yes)"});
    EXPECT_EQ(hear("pline 1 " + tagged("g1500|80|1|12")), Lines{"rating_update(1500 80 yes 12  -1)"});
    EXPECT_EQ(hear("pline 0 " + tagged("M0")), Lines{});
    EXPECT_EQ(hear("pline 0 Welcome"), Lines{});
    EXPECT_EQ(hear("pline 0 " + tagged("M1")), Lines{"motd_block([Welcome])"});
}

TEST_F(NetClientTest, Senders) {
    join();
    Field field{}, last{};
    field[263] = 5;
    const struct {
        const char* what;
        std::function<void()> send;
        Lines lines;
    } native[] = {
        {"chat", [&] { net.send_pline("hi"); }, {"pline 1 hi"}},
        {"action", [&] { net.send_plineact("waves"); }, {"pact 1 waves"}},
        {"identify", [&] { net.send_identify("secret"); }, {"pline 1 /identify secret"}},
        {"private", [&] { net.send_privmsg("Bob", "hi"); }, {"privmsg Bob Ann hi"}},
        {"nobody",
            [&] {
                net.send_privmsg(" ", "hi");
                net.send_identify("");
                net.send_lines_to(2, 0);
                net.send_whois_query("");
            },
            {}},
        {"refused challenge", [&] { net.answer_vs_challenge("Bob", false); }, {"vschalno Bob"}},
        {"end", [&] { net.send_startgame(false); }, {"endgame"}},
        {"field",
            [&] {
                net.send_field_partial(field, last);
                net.send_field_partial(field, last);
            },
            {"fd 1 5cm"}},
        {"special", [&] { net.send_special(2, 14); }, {"sb 2 1 14"}},
        {"rows",
            [&] {
                net.send_lines_to_all(3, 2);
                net.send_lines_to(2, 3);
            },
            {"al 1 3", "sb 2 cs3 1"}},
        {"taunt without leave",
            [&] {
                net.send_vs_taunt();
                net.send_vs_clear(2);
                net.send_vs_meter(1);
            },
            {}},
        {"difficulty", [&] { net.send_vs_bot_diff(9); }, {"vsdiff 5"}},
        {"unknown arena", [&] { net.send_vs_arena("nowhere"); }, {"vsarena -"}},
    };
    sent([&] { net.send_flair_tags(true); });   // else the looks go out in between, for who has just come
    for (auto& c : native) EXPECT_EQ(sent(c.send), c.lines) << c.what;
    const Lines flair = sent([&] {
        net.send_flair_tags(true);
        net.send_flair_tags();
    });
    EXPECT_EQ(flair, Lines{"pline 1 " + tagged("S00")});
    hear("vsmode 1");
    settle();
    EXPECT_EQ(sent([&] {
        net.send_vs_meter(0.996f);
        net.send_vs_meter(1);
    }),
        Lines{"vsmeter 100"});
    Settings->preferred_arena = "random";
    EXPECT_EQ(sent([&] { net.send_ready(false); }), Lines{"ready 0"}) << "only who is ready has an arena chosen";
    EXPECT_EQ(sent([&] { net.join_channel("side"); }).front(), "pline 1 /join #side");
    net.send_team("A team name with twenty");
    EXPECT_EQ(recorder.take().back(), "player_team(1 A_team_name_with)");

    net.disconnect_from_server();
    settle();
    join(Protocol::MODE_TETRINET);
    last = {};
    Field special{};
    special[0] = 6;
    const struct {
        const char* what;
        std::function<void()> send;
        Lines lines;
    } tetrinet[] = {
        {"no passwords",
            [&] {
                net.send_identify("secret");
                net.send_pline("/Identify secret");
                net.send_pline(" /register secret");
            },
            {}},
        {"native only",
            [&] {
                net.send_typing();
                net.send_ready(true);
                net.send_garbage_mask(field);
                net.request_history();
            },
            {}},
        {"field", [&] { net.send_field_partial(field, last); }, {"f 1 &>H"}},
        {"field with a special",
            [&] {
                last = {};
                net.send_field_partial(special, last);
            },
            {"f 1 a" + std::string(263, '0')}},
        {"start", [&] { net.send_startgame(false); }, {"startgame 0 1"}},
        {"the usual looks", [&] { net.send_flair_tags(true); }, {}},
        {"game chat",
            [&] {
                net.send_gmsg("hé");
                net.send_gmsg("é🔥");
            },
            {"gmsg <Ann> hé", "gmsg <Ann> é🔥"}},
        {"special",
            [&] {
                net.send_special(2, 14);
                net.send_lines_to_all(3, 2);
            },
            {"sb 2 o 1", "sb 0 cs2 1"}},
    };
    for (auto& c : tetrinet) EXPECT_EQ(sent(c.send), c.lines) << c.what;
    last = {};
    net.disconnect_from_server();
    net.send_field_partial(field, last);
    EXPECT_EQ(last, Field{}) << "what could not go out is still to be sent";
}

TEST_F(NetClientTest, ConnectionsEndWithAReason) {
    server.refusal = "Banned";
    net.connect_to_server("127.0.0.1", server.port(), std::string(25, 'n'), "", Protocol::MODE_ZELVARIN);
    EXPECT_EQ(net.nick.size(), 20u);
    ASSERT_TRUE(frames_until([&] { return net.get_state() == ConnState::DISCONNECTED; }));
    EXPECT_EQ(recorder.take(), (Lines{"state_changed(1)", "state_changed(2)", "server_message(Banned)",
                                   "state_changed(0)", "disconnected(Banned)"}));
    EXPECT_TRUE(net.drop_refused);

    net.connect_to_server("127.0.0.1", server.tetrinet_port(), "Ann", "", Protocol::MODE_TETRINET);
    ASSERT_TRUE(frames_until([&] { return net.get_state() == ConnState::DISCONNECTED; }));
    EXPECT_EQ(recorder.take().back(), "disconnected(Server refused: Banned)");

    server.refusal.clear();
    join();
    net.state_changed.connect_once(
        &recorder, [&](ConnState) { EXPECT_FALSE(net.players.empty()) << "listeners still see the seats"; });
    net.disconnect_from_server("You left");
    net.disconnect_from_server("Again");
    EXPECT_EQ(recorder.take(), (Lines{"state_changed(0)", "disconnected(You left)"}));
    EXPECT_TRUE(net.players.empty());
    EXPECT_FALSE(net.drop_refused);

    net.connect_to_server("not an address 300.300", 1, "Ann", "", Protocol::MODE_ZELVARIN);
    frames_until([&] { return net.get_state() == ConnState::DISCONNECTED; });
    EXPECT_TRUE(recorder.take().back().starts_with("connect_failed(Could not start connection (err "));
}

TEST_F(NetClientTest, TriesEveryAddress) {
    // Nobody listens on the first two
    net.resolver = [](const std::string&) { return Lines{"127.0.0.3", "127.0.0.2", "127.0.0.1"}; };
    net.connect_to_server("game.example", server.port(), "Ann", "", Protocol::MODE_ZELVARIN);
    ASSERT_TRUE(frames_until([&] { return net.our_slot == 1; }));
    EXPECT_EQ(std::count(recorder.heard.begin(), recorder.heard.end(), "state_changed(1)"), 1);
    EXPECT_EQ(net.last_host, "game.example");
}

// Fault: lines that came in one piece were handled after one of them had ended the connection, and changed the next
// one.
TEST_F(NetClientTest, NothingCountsAfterTheEnd) {
    join();
    net.topic_changed.connect_once(
        &recorder, [&] { net.connect_to_server("127.0.0.1", server.port(), "Bea", "", Protocol::MODE_ZELVARIN); });
    server.send("Ann", "topic x");
    server.send("Ann", "user 5 Ghost");
    server.send("Ann", "err Late");
    ASSERT_TRUE(frames_until([&] { return net.our_slot > 0 && net.nick == "Bea"; }));
    settle();
    EXPECT_FALSE(net.players.contains(5));
    for (auto& line : recorder.heard) EXPECT_EQ(line.find("Late"), line.npos);
}

// Fault: a command that was written after the connection's end crashed the game.
TEST_F(NetClientTest, CommandsWithoutAConnectionAreDropped) {
    join();
    net.disconnect_from_server();
    net.send_pline("/who");
    frame();
    EXPECT_EQ(net.get_state(), ConnState::DISCONNECTED);
}

TEST_F(NetClientTest, JoinsHostsOfTheNewerNetwork) {
    NetServer host;
    host.discovery_port = 0;
    if (!host.start(0, "::1")) GTEST_SKIP() << "no IPv6 here";
    const ServerAddress typed = read_address(fmt("[::1]:%d", host.port()), Protocol::PORT_ZELVARIN);
    net.connect_to_server(typed.host, typed.port, "Ann", "", Protocol::MODE_ZELVARIN);
    EXPECT_TRUE(frames_until([&] { return net.our_slot == 1; }));
}

// Fault: whoever reconnects as soon as the line is gone had the new connection's seats cleared.
TEST_F(NetClientTest, AListenerConnectsAgainAtOnce) {
    join();
    net.state_changed.connect(&recorder, [&](ConnState state) {
        if (state == ConnState::DISCONNECTED && net.nick == "Ann")
            net.connect_to_server("127.0.0.1", server.port(), "Bea", "", Protocol::MODE_ZELVARIN);
    });
    server.drop("Ann");
    ASSERT_TRUE(frames_until([&] { return net.our_slot == 1 && net.nick == "Bea"; }));
    settle();
    EXPECT_TRUE(net.is_connected_to_server());
    EXPECT_EQ(net.players.size(), 1u);
    for (auto& line : recorder.heard) EXPECT_FALSE(line.starts_with("disconnected")) << line;
}

// Fault: a server could freeze the game or fill its memory.
TEST_F(NetClientTest, HostileServersAreBounded) {
    const auto pipe = std::make_shared<Pipe>();
    net.dialer = [&](const std::string&, int) { return std::make_unique<MemoryStream>(pipe); };
    net.connect_to_server("127.0.0.1", 1, "Ann", "", Protocol::MODE_TETRINET);
    frame();
    for (int i = 0; i < 50; ++i) {   // a line without end
        pipe->to_us = std::string(10'000, 'x');
        frame();
    }
    pipe->to_us = "\xffplayernum 1\xff";
    frame();
    EXPECT_EQ(net.our_slot, 1);

    for (int i = 0; i < 2000; ++i)
        pipe->to_us += fmt("feat 1 big room%d\xff", i) + fmt("vsmeter %d 5\xff", i) + fmt("adminip %d x\xff", i);
    frame();
    EXPECT_LE(net.featured.size(), 50u);
    EXPECT_LE(net.vs_meters.size(), 10u);
    EXPECT_LE(net.player_ips.size(), 10u);

    std::set<int> seats;   // what screens and rules keep by seat
    const auto keep = [&seats](int seat) { seats.insert(seat); };
    for (auto* out : {&net.player_lost, &net.player_won}) out->connect(&recorder, keep);
    net.garbage_mask.connect(&recorder, keep);
    net.special_received.connect(&recorder, keep);
    net.level_update.connect(&recorder, keep);
    net.vs_combo_changed.connect(&recorder, keep);
    net.vs_taunt.connect(&recorder, keep);
    for (auto* out : {&net.vs_fx, &net.vs_event})
        out->connect(&recorder, [keep](const std::string&, int seat) { keep(seat); });
    for (int i = 0; i < 200; ++i)
        for (const char* line : {"playerlost %d", "playerwon %d", "gb %d ff", "sb %d a 1", "lvl %d 2",
                 "vsfx mirror %d 9", "vsev kd %d 9", "vscombo %d 2 3", "vstaunt %d 900"})
            pipe->to_us += fmt(line, i) + "\xff";
    frame();
    EXPECT_EQ(seats.size(), 10u);

    pipe->reads = false;   // asks, and never reads the answers
    for (int i = 0; i < 1000 && net.is_connected_to_server(); ++i) {
        for (int asked = 0; asked < 1000; ++asked) pipe->to_us += "ping 12345\xff";
        frame();
    }
    EXPECT_FALSE(net.is_connected_to_server());
    EXPECT_LT(pipe->from_us.size(), 2'000'000u);
}

// Fault: a server could tell achievements without end, and notices, reports and settings were full of them.
TEST_F(NetClientTest, AnAchievementIsEarnedOnce) {
    join();
    EXPECT_EQ(hear("achv champion"), Lines{"achievement_earned(champion)"});
    EXPECT_EQ(hear("achv champion"), Lines());
    for (int i = 0; i < 100; ++i) server.send("Ann", fmt("achv a%d", i));
    EXPECT_EQ(hear("achv last").size(), 29u);
    join();
    EXPECT_EQ(hear("achv another"), Lines()) << "the same server on a new connection";
}

// Fault: a round that was cut off counted as running for good.
TEST_F(NetClientTest, ARoundEndsWithItsRoomToo) {
    join();
    hear("startgame on 1 2 1 off 1 1 18 0 0 0 0 0 0 0 0 0 0 0 0");
    EXPECT_TRUE(net.round_runs);
    hear("endgame");
    EXPECT_FALSE(net.round_runs);
    hear("ingame");
    EXPECT_TRUE(net.round_runs);
    net.join_channel("duel");
    ASSERT_TRUE(frames_until([&] { return net.chan_ladder.id == "duel"; }));
    EXPECT_FALSE(net.round_runs) << "of the other room";
    hear("ingame");
    net.disconnected.connect_once(&recorder, [&] { EXPECT_FALSE(net.round_runs); });
    server.drop("Ann");
    ASSERT_TRUE(frames_until([&] { return !net.is_connected_to_server(); }));
    EXPECT_FALSE(net.round_runs);
}

// Fault: watching a replay broke the live connection, and its seats showed in the replay.
TEST_F(NetClientTest, AnotherRoundOnShow) {
    join();
    Table replay;
    replay.mode = Protocol::MODE_TETRINET;
    replay.is_spectating = true;
    replay.players[4] = {"Old"};
    net.show_table(replay);
    EXPECT_EQ(hear("user 2 Bob"), Lines{});
    EXPECT_EQ(hear("fd 2 31m"), Lines{});
    EXPECT_EQ(hear("pline 2 hi"), Lines{"pline(2 hi)"});
    EXPECT_EQ(net.players.size(), 1u);
    EXPECT_EQ(sent([&] { net.send_pline("hi"); }), Lines{"pline 1 hi"});
    net.show_server_table();
    EXPECT_EQ(net.players[2].nick, "Bob");
    EXPECT_EQ(net.mode, Protocol::MODE_ZELVARIN);

    net.show_table(replay);
    EXPECT_EQ(hear("startgame"), Lines{});
    net.give_way = [&] { net.show_server_table(); };
    EXPECT_EQ(hear("startgame").size(), 1u) << "a round of one's own is worth more than a replay";

    net.show_table(replay);
    server.drop("Ann");
    ASSERT_TRUE(frames_until([&] { return !net.is_connected_to_server(); }));
    EXPECT_EQ(net.players.size(), 1u);
    EXPECT_TRUE(net.server_table().players.empty());
}

TEST_F(NetClientTest, SideQuestions) {
    server.profiles["bob"] = {{"found", true}, {"nick", "Bob"}};
    server.rooms["duel"].desc = "Say \"+OK\" twice";
    server.answers["listchan"] =
        "\"#lobby\" \"Not yet +OK\" 3 6 10 0\n\"#room10\" \"\" 0 6 5 1\n\"#Room2\" \"\" 0 6 5 0\n\"#\" \"\" 0 6 5 0\nbroken\n+OK\n";
    net.request_channels("127.0.0.1", server.port());
    ASSERT_TRUE(frames_until([&] { return !recorder.heard.empty(); }));
    EXPECT_EQ(recorder.take(), Lines{"channel_list([lobby/3/0,Room2/0/0,room10/0/1])"});
    ASSERT_TRUE(frames_until([&] { return !recorder.heard.empty(); }));
    EXPECT_EQ(recorder.take(), Lines{"channel_list([lobby/3/0,Room2/0/0,room10/0/1])"});
    EXPECT_EQ(net.channels[0].rules, Lines{"classic"});

    join();
    net.request_profile("Bob");
    ASSERT_TRUE(frames_until([&] { return !recorder.heard.empty(); }));
    EXPECT_EQ(recorder.take(), Lines{"profile_result(Bob {\"found\":true,\"nick\":\"Bob\"})"});
    net.request_my_profile("Nobody\nlistchan");
    ASSERT_TRUE(frames_until([&] { return !recorder.heard.empty(); }));
    EXPECT_EQ(recorder.take(), Lines{"my_profile_missing(Nobody\nlistchan no)"});
    net.request_featured();
    ASSERT_TRUE(frames_until([&] { return !recorder.heard.empty(); }));
    EXPECT_EQ(
        recorder.take(), Lines{"featured_changed([lobby:LOBBY:For everybody:1,pugilox:PUGILOX:Fighting matches:1])"});
    net.request_channel_users();
    ASSERT_TRUE(frames_until([&] { return !recorder.heard.empty(); }));
    EXPECT_EQ(net.channel_users["lobby"], Lines{"Ann"});
    recorder.take();

    server.silent = true;
    net.request_ladder("duel");
    advance_ms(2900);
    EXPECT_EQ(recorder.take(), Lines{});
    advance_ms(300);
    EXPECT_EQ(recorder.take(), Lines{"ladder_result(duel {})"});
}

TEST_F(NetClientTest, RoomOptions) {
    join();
    hear("options speed=Fast Pieces:7 mode classic");
    const struct {
        const char *name, *value;
    } cases[] = {{"SPEED", "Fast"}, {"pieces", "7"}, {"mode", "classic"}, {"classic", ""}, {"none", ""}};
    for (auto& c : cases) EXPECT_EQ(net.option_value(c.name), c.value) << c.name;
    net.current_channel = "#SRS-duel";
    EXPECT_TRUE(net.is_srs_channel());
}

TEST_F(NetClientTest, Latency) {
    join();
    advance_ms(5000);
    EXPECT_EQ(net.latency_ms, -1);
    advance_ms(1500);
    EXPECT_GE(net.latency_ms, 0);
    recorder.take();
    EXPECT_EQ(hear("lat 35").front(), "latency_changed(35)");
    const auto before = recorder.heard.size();
    advance_ms(45'000);
    EXPECT_EQ(recorder.heard.size(), before) << "the server tells it";
}

// What the scripted server says of a room and its players is what the client reads.
TEST_F(NetClientTest, LifeInARoom) {
    server.add_profile("Ann", 1500);
    server.add_profile("Bob", 1640);
    server.earn("Ann", "veteran");
    server.passwords["ann"] = "secret";
    server.motd = {"Welcome"};
    server.rooms["lobby"].topic = "Cup";
    server.join("Bob", "lobby", "Red");
    server.say("Bob", "first");
    net.connect_to_server("127.0.0.1", server.port(), "Ann", "", Protocol::MODE_ZELVARIN);
    const auto hears = [&](const std::string& start) {
        const bool heard = frames_until([&] {
            return std::any_of(
                recorder.heard.begin(), recorder.heard.end(), [&](auto& line) { return line.starts_with(start); });
        });
        recorder.heard.clear();
        return heard;
    };
    EXPECT_TRUE(hears("history_changed({all="));
    EXPECT_EQ(net.players[1].team, "Red");
    EXPECT_EQ(net.my_rating->tier, "Gold");
    EXPECT_EQ(net.ratings[1].tier, 3);
    EXPECT_EQ(net.ladders["duel"].rating, 1530);
    EXPECT_EQ(net.my_achv, Lines{"veteran"});
    EXPECT_TRUE(net.nick_registered && !net.nick_identified);

    const struct {
        const char* what;
        std::function<void()> happens;
        std::string heard;
    } cases[] = {
        {"identify", [&] { net.send_identify("secret"); }, "needs_identify(no)"},
        {"history", [&] { net.request_history(); }, "hist_msg(1 "},
        {"reaction to it", [&] { net.send_histreact(1, 2, true); }, "hist_react(1 2 [Ann])"},
        {"chat", [&] { server.say("Bob", "hi"); }, "pline(1 hi)"},
        {"command", [&] { server.say("Bob", "/topic Final"); }, "topic_changed(Final)"},
        {"pin", [&] { server.say("Bob", "/pin Rules"); }, "pinned_changed(Rules)"},
        {"away", [&] { server.say("Bob", "/away lunch"); }, "player_away(1 yes lunch)"},
        {"typing", [&] { server.act("Bob", "typing"); }, "typing(1)"},
        {"reaction", [&] { server.say("Bob", Protocol::react_tag({2, 77, 0, 1, true})); }, "react(1 2 77 0 1 yes)"},
        {"private", [&] { server.say("Bob", "/msg Ann hello you"); }, "privmsg(Bob hello you no)"},
        {"to nobody", [&] { net.send_privmsg("Zoe", "hi"); }, "pm_offline(Zoe)"},
        {"poll", [&] { server.say("Bob", "/poll Tea? | yes | no"); },
            R"(poll_state({"id":1,"by":"Bob","q":"Tea?","opts":["yes","no"],"counts":[0,0],"open":true,"mine":-1}))"},
        {"vote", [&] { net.send_pline("/vote 2"); },
            R"(poll_state({"id":1,"by":"Bob","q":"Tea?","opts":["yes","no"],"counts":[0,1],"open":true,"mine":1}))"},
        {"end of it", [&] { server.say("Bob", "/pollend"); },
            R"(poll_state({"id":1,"by":"Bob","q":"Tea?","opts":["yes","no"],"counts":[0,1],"open":false,"mine":1}))"},
        {"whois", [&] { net.send_whois_query("Bob"); }, R"(whois_result({"nick":"Bob","chan":"#lobby")"},
        {"badge", [&] { server.earn("Ann", "champion"); }, "achievement_earned(champion)"},
        {"ready", [&] { server.act("Bob", "ready 1"); }, "ready_state(yes 2 2 {1=yes,2=no})"},
        {"start", [&] { net.send_ready(true); }, "newgame("},
        {"end", [&] { server.act("Bob", "playerlost $"); }, "rating_update(1512 60 yes 12 Gold 20)"},
        {"left", [&] { server.drop("Bob"); }, "player_left(1 Bob)"},
        {"kick", [&] { server.kick("Ann", "Go away"); }, "disconnected(Go away)"},
    };
    for (auto& c : cases) {
        c.happens();
        EXPECT_TRUE(hears(c.heard)) << c.what;
    }
    EXPECT_TRUE(net.drop_refused);
}

// Everything that two game windows do on the scripted server: rooms, ready-up, a watcher, a whole round.
TEST_F(NetClientTest, TwoPlayersAndAWatcher) {
    join();
    NetClient bob, eve;
    bob.connect_to_server("127.0.0.1", server.port(), "Bob", "", Protocol::MODE_ZELVARIN);
    ASSERT_TRUE(frames_until([&] { return bob.our_slot == 2; }));
    eve.connect_to_server("127.0.0.1", server.port(), "Eve", "", Protocol::MODE_ZELVARIN);
    ASSERT_TRUE(frames_until([&] { return eve.our_slot == 3; }));
    for (NetClient* one : {&net, &bob, &eve}) one->join_channel("duel");
    ASSERT_TRUE(
        frames_until([&] { return eve.our_slot == 3 && eve.players.size() == 3 && eve.chan_ladder.id == "duel"; }));
    eve.send_seat_request(true);
    ASSERT_TRUE(
        frames_until([&] { return eve.is_spectating && net.players.size() == 2 && net.spectators == Lines{"Eve"}; }));

    recorder.take();
    net.send_ready(true);
    bob.send_ready(true);
    ASSERT_TRUE(frames_until([&] {
        return std::any_of(
            recorder.heard.begin(), recorder.heard.end(), [](auto& line) { return line.starts_with("newgame"); });
    }));
    recorder.take();
    Field field{}, last{}, seen{};
    field[200] = 3;
    eve.field_update.connect(&recorder, [&](int slot, const std::string& raw) {
        if (slot == 2) Protocol::decode_field(seen, eve.mode, raw);
    });
    bob.send_field_partial(field, last);
    bob.send_playerlost();
    ASSERT_TRUE(frames_until(
        [&] { return std::find(recorder.heard.begin(), recorder.heard.end(), "endgame()") != recorder.heard.end(); }));
    EXPECT_EQ(recorder.heard[1], "player_lost(2)");
    EXPECT_EQ(recorder.heard[2], "player_won(1)");
    EXPECT_EQ(seen, field);
}

TEST_F(NetClientTest, AFightingMatch) {
    join();
    NetClient bob;
    bob.connect_to_server("127.0.0.1", server.port(), "Bob", "", Protocol::MODE_ZELVARIN);
    ASSERT_TRUE(frames_until([&] { return bob.our_slot == 2; }));
    net.join_channel("pugilox");
    bob.join_channel("pugilox");
    ASSERT_TRUE(frames_until(
        [&] { return net.versus_mode && net.vs_taunts_ok && bob.versus_mode && net.players.size() == 2; }));
    net.send_startgame(true);
    ASSERT_TRUE(frames_until([&] { return net.vs_hp == std::map<int, int>{{1, 100}, {2, 100}}; }));
    for (int round = 1; round <= 2; ++round) {
        for (int i = 0; i < 3; ++i) bob.send_vs_knockdown();
        ASSERT_TRUE(frames_until([&] { return net.vs_wins[1] == round || net.vs_winner == 1; })) << round;
        advance_ms(4500);
    }
    EXPECT_EQ(net.vs_winner, 1);
    EXPECT_EQ(net.vs_stats[1].wins, 2);
    net.reset_match_leftovers();
    EXPECT_EQ(net.vs_winner, 0);
    EXPECT_TRUE(net.vs_hp.empty());
}

TEST_F(NetTest, FindsHostsOnTheNetwork) {
    EXPECT_EQ(LanScan::broadcast_addresses({"192.168.1.20", "127.0.0.1", "169.254.3.3", "fe80::1"}),
        (Lines{"255.255.255.255", "192.168.1.255"}));
    NetServer host;
    host.discovery_port = 0;
    ASSERT_TRUE(host.start(0, "127.0.0.1"));
    LanScan scan;
    scan.targets = {{"", "127.0.0.1", host.discovery_port}, {"", "127.0.0.1", host.discovery_port}};
    std::vector<LanScan::Found> found;
    bool finished = false;
    scan.found.connect(&scan, [&](const LanScan::Found& one) { found.push_back(one); });
    scan.finished.connect(&scan, [&] { finished = true; });
    scan.scan();
    ASSERT_TRUE(frames_until([&] { return finished; }));
    ASSERT_EQ(found.size(), 1u) << "each host once";
    EXPECT_EQ(found[0].port, host.port());
    EXPECT_EQ(found[0].name, "Zelvarin host");
    EXPECT_EQ(found[0].max, 6);
    finished = false;
    scan.scan();
    ASSERT_TRUE(frames_until([&] { return finished; }));
    EXPECT_EQ(found.size(), 2u) << "a second search finds the host again";
}

// Fault: what one server had told held for the next one.
TEST_F(NetTest, AServerAfterOthersMeetsAFreshClient) {
    const auto visit = [this](NetClient& net, uint32_t seed) {
        Random random(seed);
        const auto pipe = std::make_shared<Pipe>();
        net.dialer = [pipe](const std::string&, int) { return std::make_unique<MemoryStream>(pipe); };
        net.connect_to_server("127.0.0.1", 1, "Ann", "Red", Protocol::MODE_TETRINET);
        frame();
        for (const std::string& line : {std::string("playernum 1"), random_input(random), random_input(random)})
            for (const std::string_view part : Protocol::parts(line, '\n')) pipe->to_us += std::string(part) + '\xff';
        advance_ms(3000);
        const size_t login = pipe->from_us.find('\xff');
        // The login has a random key
        const std::string sent = pipe->from_us.substr(std::min(login, pipe->from_us.size()));
        const std::string known = fmt("%d %d %d %d %d %d %d", net.ready_count(), net.keeps_nicks(),
            net.is_srs_channel(), net.vs_challenges_ok, net.away_ok, net.achv_pct.size(), net.my_rating.has_value());
        return sent + known + net.vs_skin(1) + net.vs_skin(2) + net.vs_arena + net.ball_mode + net.options_text;
    };
    for (uint32_t seed = 1; seed <= 300; ++seed) {
        Lines told[2];
        for (const bool fresh : {true, false}) {
            NetClient net;
            for (uint32_t before = 1; before <= 3 && !fresh; ++before) visit(net, seed * 1000 + before);
            net.disconnect_from_server("next");
            Recorder recorder;
            hear_everything(recorder, net);
            const std::string seen = visit(net, seed);
            told[fresh] = recorder.take();
            told[fresh].push_back(seen);
        }
        ASSERT_EQ(told[0], told[1]) << "seed " << seed;
    }
}
