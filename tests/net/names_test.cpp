#include "net/names.h"
#include "net/protocol_line.h"
#include "support/memory_stream.h"
#include "support/net_fixture.h"

namespace {
struct NamesTest : NetTest {
    NamesTest() { Net.start(); }
    ~NamesTest() override { Net.stop(); }
    void log_in(const std::string& nick, const std::string& mode, const std::string& given) {
        Settings->nick = nick;
        const auto pipe = std::make_shared<Pipe>();
        Net->dialer = [pipe](auto&, int) { return std::make_unique<MemoryStream>(pipe); };
        Net->connect_to_server("127.0.0.1", 1, nick, "", mode);
        if (!given.empty()) pipe->to_us = Protocol::frame("playernum 1", 0) + Protocol::frame("user 1 " + given, 0);
        frame();
        ASSERT_TRUE(Net->is_connected_to_server());
    }
};
}

// Fault: many places compared names in their own way, and so people muted nobody, or took another player for themselves.
TEST_F(NamesTest, APersonIsKnownHoweverServersWriteTheName) {
    const std::string long_name(80, 'a'), cut(20, 'a'), native = Protocol::MODE_ZELVARIN,
                                                        classic = Protocol::MODE_TETRINET;
    const struct {
        std::string mode, typed, given, other;   // `given`: by native servers; other servers tell nobody his own name
        bool same;
    } cases[] = {
        {native, "Ann", "Ann", "\x0c aNN ", true},
        {native, "Ann", "Ann", "Anna", false},
        {native, "Jörg", "Jorg", "Jorg", true},
        {native, "Jörg", "Jorg", "JÖRG", true},
        {native, "Юрий", "Yurii", "Yurii", true},
        {native, "The Reds", "The_Reds", "the reds", true},
        {native, "Ben", "Ben2", "Ben2", true},
        {native, "Ben", "Ben2", "Ben", false},
        {native, "山田", "Player2", "Player2", true},
        {native, "山田", "Player2", "鈴木", false},
        {native, long_name, cut, cut, true},
        {native, long_name, cut, long_name, false},
        {classic, "The Reds", "", "The_Reds", true},
        {classic, "Jörg", "", "JÖRG", true},
        {classic, "Jörg", "", "Jorg", false},
        {"", "Jörg", "", "Jorg", true},
        {"", "山田", "", "鈴木", false},
        {"", "山 田", "", "山_田", true},
        {"", "Щербаков-Хрущёв", "", "Shcherbakov-Khrushch", true},
        {"", "", "", "", false},
    };
    for (const auto& c : cases) {
        if (c.mode.empty()) Net->disconnect_from_server(), Settings->nick = c.typed;
        else log_in(c.typed, c.mode, c.given);
        EXPECT_EQ(is_own_nick(c.other), c.same) << c.mode << ": " << c.typed << ", " << c.other;
    }
}

// Fault: "山田" logged in as "__", which is no name.
TEST_F(NamesTest, APlayerLogsInByANameThatTheServerCanWrite) {
    const struct {
        std::string typed, native, classic;
    } cases[] = {{"Jörg", "Jorg", "Jörg"}, {" The Reds", "The_Reds", "The_Reds"}, {"山田", "Player", "山田"},
        {"_", "_", "_"}, {"Щербаков-Хрущёв", "Shcherbakov-Khrushch", "Щербаков-Хрущёв"}};
    for (const auto& c : cases) {
        log_in(c.typed, Protocol::MODE_TETRINET, "");
        EXPECT_EQ(Net->nick, c.classic);
        log_in(c.typed, Protocol::MODE_ZELVARIN, "");
        EXPECT_EQ(Net->nick, c.native);
        EXPECT_EQ(registered_nick(), c.native);
        EXPECT_TRUE(is_own_nick(c.native));
    }
    EXPECT_EQ(sent_nick("Щербаков-Хрущёв"), login_nick("Щербаков-Хрущёв"));
    EXPECT_EQ(sent_nick("山田"), "__") << "so that the next word of a line isn't taken for the name";
}
