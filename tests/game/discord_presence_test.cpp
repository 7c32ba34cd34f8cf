#include "base/encoding.h"
#include "base/text.h"
#include "core/maker.h"
#include "core/settings.h"
#include "game/discord_presence.h"
#include "net/net_server.h"
#include "platform/system/files.h"
#include "support/net_fixture.h"
#include <fcntl.h>
#include <fstream>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

// Stands in for the Discord client: listens on its socket, answers every frame and remembers what came.
class FakeDiscord {
public:
    explicit FakeDiscord(const std::string& folder) {
        sockaddr_un address{};
        address.sun_family = AF_UNIX;
        (folder + "/discord-ipc-0").copy(address.sun_path, sizeof address.sun_path - 1);
        ::bind(_listener, reinterpret_cast<sockaddr*>(&address), sizeof address);
        ::listen(_listener, 1);
    }
    ~FakeDiscord() {
        ::close(_client);
        ::close(_listener);
    }
    void poll() {
        if (_client < 0) _client = ::accept4(_listener, nullptr, nullptr, SOCK_NONBLOCK);
        char bytes[4096];
        for (ssize_t size; (size = ::recv(_client, bytes, sizeof bytes, 0)) >= 0;) {
            if (size == 0) {
                gone = true;
                return;
            }
            _data.append(bytes, size_t(size));
        }
        while (_data.size() >= 8 && _data.size() >= 8 + _number(4)) {
            heard.push_back(parse_json(_data.substr(8, _number(4))).value_or(Value()));
            _data.erase(0, 8 + _number(4));
            ::send(_client, "\1\0\0\0\2\0\0\0{}", 10, MSG_NOSIGNAL);
        }
    }
    std::vector<Value> heard;
    bool gone = false;

private:
    size_t _number(size_t at) const { return uint8_t(_data[at]) | size_t(uint8_t(_data[at + 1])) << 8; }
    int _listener = ::socket(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0), _client = -1;
    std::string _data;
};

class DiscordPresenceTest : public NetTest {
protected:
    DiscordPresenceTest() {
        ::setenv("XDG_RUNTIME_DIR", folder.path.c_str(), 1);
        set_maker_values({{"presence_app", "42"}});
        Net.start();
    }
    ~DiscordPresenceTest() override {
        DiscordPresence.stop();
        Net.stop();
        set_maker_values({});
        ::setenv("PATH", path.c_str(), 1);
    }
    std::string path = ::getenv("PATH");
};

TEST_F(DiscordPresenceTest, ShowsWhatThePlayerDoes) {
    FakeDiscord discord(folder.path);
    NetServer server;
    ASSERT_TRUE(server.start(0, "127.0.0.1"));
    DiscordPresence.start();
    const auto next = [&] {   // the next activity, or null
        const size_t before = discord.heard.size();
        frames_until([&] {
            discord.poll();
            return discord.heard.size() > before;
        });
        return discord.heard.size() > before ? discord.heard[before]["args"]["activity"] : Value();
    };
    next();
    ASSERT_EQ(discord.heard.size(), 1u);
    EXPECT_EQ(to_json(discord.heard[0]), R"({"v":1,"client_id":"42"})");
    EXPECT_EQ(
        to_json(next()), R"({"assets":{"large_image":"arena","large_text":"Zelvarin"},"details":"In the menus"})");

    Net->connect_to_server("127.0.0.1", server.port(), "Vex", "", Protocol::MODE_ZELVARIN);
    Net->my_channel.emit("#Lobby");
    EXPECT_EQ(next()["details"].text(), "In the lobby");
    Net->my_channel.emit(" #duel ");
    Net->sniper_mode = true;
    Net->newgame.emit({});
    const Value match = next();
    EXPECT_EQ(match["details"].text(), "In a match — Sniper");
    EXPECT_EQ(match["state"].text(), "#duel · 1 player");
    EXPECT_GT(match["timestamps"]["start"].integer64(), 0);
    Net->endgame.emit();
    Net->spectate_state.emit(true);
    EXPECT_EQ(next()["state"].text(), "#duel");

    Settings->discord_rich_presence = false;
    EXPECT_TRUE(frames_until([&] {
        discord.poll();
        return discord.gone;
    }));
}

// Fault: somebody else's connection that said nothing kept the bridge out for good.
TEST_F(DiscordPresenceTest, OnlyTheTokenOpensTheDoor) {
    const std::string python = folder.path + "/python3";
    std::ofstream(python) << "#!/bin/sh\nread token\necho \"$2 $token $*\" > " << folder.path
                          << "/call\nexec sleep 5\n";
    std::filesystem::permissions(python, std::filesystem::perms::owner_all);
    ::setenv("PATH", (folder.path + ":" + path).c_str(), 1);
    DiscordPresence.start();
    ASSERT_TRUE(frames_until([&] { return read_file("call").value_or("").ends_with('\n'); }));
    const std::string call = *read_file("call");
    const auto words = split(call, ' ');
    EXPECT_EQ(call.find(words[1]), call.rfind(words[1])) << "the token is among the arguments";

    const auto dropped = [&](Stream& stream) {
        return frames_until([&] { return stream.poll() == Stream::closed || stream.poll() == Stream::failed; });
    };
    const int port = int(*whole_number(words[0]));
    const auto silent = connect_tcp("127.0.0.1", port), wrong = connect_tcp("127.0.0.1", port),
               right = connect_tcp("127.0.0.1", port);
    wrong->write("0123456789abcdef\n");
    right->write(words[1] + "\n");
    EXPECT_TRUE(dropped(*silent));
    EXPECT_TRUE(dropped(*wrong));
    std::string heard;
    EXPECT_TRUE(frames_until([&] {
        right->poll();
        heard += right->read();
        return heard.find("In the menus") != heard.npos;
    }));
}
