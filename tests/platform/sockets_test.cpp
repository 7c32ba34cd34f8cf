#include "platform/system/sockets.h"
#include <chrono>
#include <fstream>
#include <functional>
#include <gtest/gtest.h>
#include <sstream>
#include <thread>

namespace {

bool comes(const std::function<bool()>& true_soon) {
    for (int tries = 0; tries < 2000; ++tries) {
        if (true_soon()) return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
}

std::string hex(int port) {
    char text[8];
    std::snprintf(text, sizeof text, "%04X", unsigned(port));
    return text;
}

struct SocketsTest : testing::Test {
    Listener listener;
    std::unique_ptr<Stream> client, server;

    void connect(const std::string& address = "127.0.0.1") {
        ASSERT_EQ(listener.listen(0, address), "");
        client = connect_tcp(address, listener.port());
        ASSERT_TRUE(comes([&] { return client->poll() == Stream::open && (server || (server = listener.accept())); }));
    }
};

TEST(WebAddress, FollowsThePage) {
    struct {
        const char* host;
        PageFacts page;
        const char* address;
    } cases[] = {
        {"play.example.org", {}, "ws://play.example.org:30779/"},
        {"play.example.org", {false, "<null>"}, "ws://play.example.org:30779/"},
        {"play.example.org", {true, ""}, "wss://play.example.org/ws"},
        {"play.example.org", {true, "a b"}, "wss://play.example.org/ws?t=a%20b"},
        {"wss://other.example.org/x", {true, "secret"}, "wss://other.example.org/x"},
    };
    for (const auto& [host, page, address] : cases) EXPECT_EQ(web_address(host, 30777, page), address);
}

TEST(ServerAddress, HostsOfBothFamilies) {
    struct {
        const char* typed;
        ServerAddress meant;
        const char* kept;
    } cases[] = {
        {"play.example.org", {"play.example.org", 31457}, "play.example.org:31457"},
        {" 10.0.0.7:30999 ", {"10.0.0.7", 30999}, "10.0.0.7:30999"},
        {"host:", {"host", 31457}, "host:31457"},
        {"::1", {"::1", 31457}, "[::1]:31457"},
        {"fd00::5", {"fd00::5", 31457}, "[fd00::5]:31457"},
        {"[::1]", {"::1", 31457}, "[::1]:31457"},
        {"[::1]:30999", {"::1", 30999}, "[::1]:30999"},
        {"wss://play.example.org/x", {"wss://play.example.org/x", 31457}, "wss://play.example.org/x"},
    };
    for (const auto& [typed, meant, kept] : cases) {
        EXPECT_EQ(read_address(typed, 31457), meant) << typed;
        EXPECT_EQ(to_text(meant), kept);
        EXPECT_EQ(read_address(kept, 31457), meant) << kept;
    }
    for (const char* wrong : {"host:0", "host:65536", "host:-1", "host:game", "[::1]:99999999999999999999"})
        EXPECT_EQ(read_address(wrong, 31457).port, 0) << wrong;
}

// Fault: a player whose line was dead without a word kept the seat for 16 minutes.
TEST_F(SocketsTest, SilentLinesAreProbed) {
    connect();
    // Local address, remote address, state, queues, timer and its hundredths of a second
    std::ifstream connections("/proc/net/tcp");
    const std::string port = ":" + hex(listener.port());
    int probed = 0;
    for (std::string line; std::getline(connections, line);) {
        std::istringstream words(line);
        std::string number, local, remote, state, queues, timer;
        words >> number >> local >> remote >> state >> queues >> timer;
        if (state != "01" || (!local.ends_with(port) && !remote.ends_with(port))) continue;
        EXPECT_TRUE(timer.starts_with("02:")) << timer;
        EXPECT_LE(std::stol(timer.substr(3), nullptr, 16), 500);
        ++probed;
    }
    EXPECT_GE(probed, 2) << "both ends; another program may use the same port on another address";
}

TEST_F(SocketsTest, LargeTextsArriveWholeAfterClose) {
    connect();
    server->write("greeting that nobody reads");
    std::string text;
    while (client->waiting() == 0) {   // until the system takes no more at once
        const size_t sent = text.size();
        text.resize(sent + (1 << 20));
        for (size_t i = sent; i < text.size(); ++i) text[i] = char(i * 7 + i / 256);
        client->write(std::string_view(text).substr(sent));
    }
    client->close();   // the system still sends the rest
    client = nullptr;
    std::string got;
    EXPECT_TRUE(comes([&] {
        const auto state = server->poll();
        got += server->read();
        return state == Stream::closed;
    }));
    EXPECT_EQ(got.size(), text.size());
    EXPECT_TRUE(got == text);
}

TEST_F(SocketsTest, LastWordsCanBeReadAfterTheEnd) {
    connect();
    EXPECT_EQ(server->peer(), "127.0.0.1");
    server->write("err Server is full!");
    server = nullptr;
    EXPECT_TRUE(comes([&] { return client->poll() == Stream::closed; }));
    EXPECT_EQ(client->read(), "err Server is full!");
    client->write("ignored");
    EXPECT_EQ(client->waiting(), 0u);
}

// Fault: a server that hung up at once counted as unreachable when its latency was measured.
TEST_F(SocketsTest, ShortConnectionsAreSeen) {
    ASSERT_EQ(listener.listen(0, "127.0.0.1"), "");
    client = connect_tcp("127.0.0.1", listener.port());
    ASSERT_TRUE(comes([&] { return (server = listener.accept()) != nullptr; }));
    server = nullptr;
    EXPECT_EQ(client->poll(), Stream::open);
    EXPECT_TRUE(comes([&] { return client->poll() == Stream::closed; }));
}

TEST_F(SocketsTest, FailuresTellTheirNumber) {
    connect();
    const int port = listener.port();
    EXPECT_NE(Listener().listen(port, "127.0.0.1"), "");
    listener.close();
    server = nullptr;
    auto refused = connect_tcp("127.0.0.1", port);
    EXPECT_TRUE(comes([&] { return refused->poll() == Stream::failed; }));
    EXPECT_EQ(refused->error(), ECONNREFUSED);
    for (const auto& [address, bad_port] :
        {std::pair{"no address", 80}, {"127.0.0.1", 0}, {"127.0.0.1", 70000}, {"", 80}})
        EXPECT_EQ(connect_tcp(address, bad_port)->poll(), Stream::failed) << address << " " << bad_port;
    EXPECT_EQ(connect_web("ws://127.0.0.1/")->poll(), Stream::failed);
    EXPECT_EQ(listener.listen(port, "127.0.0.1"), "");   // at once, though old connections linger
}

TEST_F(SocketsTest, BothFamiliesReachOneListener) {
    ASSERT_EQ(listener.listen(0), "");
    for (const char* address : {"127.0.0.1", "::1"}) {
        client = connect_tcp(address, listener.port());
        if (client->error() == EADDRNOTAVAIL) continue;   // a machine without IPv6
        ASSERT_TRUE(comes([&] { return (server = listener.accept()) != nullptr; })) << address;
        EXPECT_EQ(server->peer(), address);
    }
}

TEST(Udp, PacketsKnowTheirSender) {
    Udp host, seeker;
    ASSERT_EQ(host.bind(0, "127.0.0.1"), "");
    ASSERT_EQ(seeker.bind(0, "127.0.0.1"), "");
    seeker.send({"ZVX?", "127.0.0.1", host.port()});
    std::optional<Packet> packet;
    ASSERT_TRUE(comes([&] { return (packet = host.receive()).has_value(); }));
    EXPECT_EQ(packet->bytes, "ZVX?");
    EXPECT_EQ(packet->port, seeker.port());
    host.send({"ZVX!", packet->address, packet->port});
    EXPECT_TRUE(comes([&] { return (packet = seeker.receive()).has_value(); }));
    EXPECT_EQ(packet->bytes, "ZVX!");
    EXPECT_FALSE(seeker.receive());
    EXPECT_FALSE(Udp().receive());
}

TEST(Resolve, FourComesFirst) {
    const auto found = resolve("localhost");
    ASSERT_FALSE(found.empty());
    EXPECT_EQ(found[0], "127.0.0.1");
    EXPECT_EQ(resolve("127.0.0.1"), std::vector<std::string>{"127.0.0.1"});
    EXPECT_TRUE(resolve("").empty());
    for (const auto& address : local_addresses()) EXPECT_FALSE(address.starts_with("127.")) << address;
}

}
