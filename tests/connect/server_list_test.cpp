#include "base/frame_loop.h"
#include "ui/connect/server_list.h"
#include "base/clock.h"
#include "core/maker.h"
#include "core/settings.h"
#include "platform/system/files.h"
#include "support/scratch_folder.h"
#include "support/web_server.h"
#include "ui/connect/server_dialog.h"
#include <gtest/gtest.h>

namespace {
struct ServerListTest : testing::Test, FakeTime {
    ScratchFolder folder;
    WebServer site;
    ServerList list;

    ServerListTest() {
        Settings.start();
        set_maker_values({{"site", site.url("")}});
    }
    ~ServerListTest() override {
        set_maker_values({});
        Settings.stop();
    }
    std::string load() {
        list.load();
        for (int i = 0; i < 300 && list.status.starts_with("Loading"); ++i) frame();
        return list.status;
    }
    void store(int64_t age) {
        Settings->server_list_cache = {Map{{"host", "old"}}};
        Settings->server_list_fetched = int64_t(unix_time()) - age;
    }
};
constexpr const char* JSON =
    R"({"servers": [{"host": " a.org ", "port": 30777, "kind": "Zelvarin", "country": "Chile", "players": 3, "latency": 41.7},
    {"host": "b.org", "port": 99999, "kind": "other", "players": null}, {"host": "  "}]})";
constexpr const char* HTML =
    R"(<td><a href="tnet://c.org:4000" class=x>c</a></td><td>TetriNET</td><td> Peru </td><td>7<td>80</td>
    <a href="tnet://d.org">d</a></td><td>TetriNET</td><td>Peru</td><td>7</td><td>80</td>)";
}

TEST_F(ServerListTest, ReadsTheSitesListAndKeepsIt) {
    site.answer("/servers/api.php", {.body = JSON});
    EXPECT_EQ(load(), "2 servers — tap one to use it");
    const std::vector<ListedServer> both{
        {.host = "a.org", .mode = "Zelvarin", .country = "Chile", .players = "3", .ping = "41", .port = 30777},
        {.host = "b.org"}};
    EXPECT_EQ(list.servers, both);
    site.take_requests();
    ServerList again;
    again.load();
    EXPECT_EQ(again.servers, both);
    EXPECT_TRUE(site.take_requests().empty());
}

TEST_F(ServerListTest, AnOlderPageAndTheStoredListStandIn) {
    store(1800);
    site.answer("/servers/api.php", {.body = R"({"servers": 3})"});
    site.answer("/servers.php", {.status = 404});
    EXPECT_EQ(load(), "Showing cached list (couldn't refresh).");
    EXPECT_EQ(list.servers.size(), 1u);
    Settings->server_list_cache.clear();
    EXPECT_EQ(load(), "Couldn't reach 127.0.0.1:" + std::to_string(site.port()) + " (HTTP 404).");
    site.answer("/servers.php", {.body = HTML});
    EXPECT_EQ(load(), "1 servers — tap one to use it");
    EXPECT_EQ(list.servers,
        (std::vector<ListedServer>{
            {.host = "c.org:4000", .mode = "TetriNET", .country = "Peru", .players = "7", .ping = "80"}}));
}

TEST_F(ServerListTest, AFreshListIsNotAskedForAndAnEmptyOneChangesNothing) {
    store(1799);
    EXPECT_EQ(load(), "1 servers — tap one to use it");
    EXPECT_TRUE(site.take_requests().empty());
    store(5000);
    site.answer("/servers/api.php", {.body = R"({"servers": []})"});
    EXPECT_EQ(load(), "No servers listed right now.");
    EXPECT_EQ(Settings->server_list_cache.size(), 1u);
}

TEST(ServerDialog, ReadsRecentServers) {
    const struct {
        const char *entry, *host, *mode;
        int port;
    } cases[] = {{"a.org:31458|TSpec", "a.org", "TSpec", 31458}, {"a.org", "a.org", "", 0}, {":5", ":5", "", 0},
        {"fe80::1:30777|Zelvarin", "fe80::1", "Zelvarin", 30777}, {"a.org:99999", "a.org", "", 0}};
    for (const auto& [entry, host, mode, port] : cases) {
        const auto found = ServerDialog::read_recent(entry);
        EXPECT_EQ(found.host, host) << entry;
        EXPECT_EQ(found.mode, mode) << entry;
        EXPECT_EQ(found.port, port) << entry;
    }
}
