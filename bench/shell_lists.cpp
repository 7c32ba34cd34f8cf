// What long lists cost in the arcade shell: 300 rooms and 300 people, opened, scrolled, and asked again for what
// changed. Run it with GALLIUM_NOOP=1, which leaves out Mesa's software painter.
#include "app/services.h"
#include "base/clock.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "platform/system/headless.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/lobby/friends.h"
#include "ui/shell/shell.h"
#include <benchmark/benchmark.h>

namespace {
struct Lists : Headless {
    ScratchFolder folder;
    Services services;
    MainScreen& main = scene.root().add<MainScreen>();

    explicit Lists(const char* page) {
        set_painting(true);
        settle_in();
        main.start();
        frame();
        while (main.popups->back()) frame();
        Presence::Server server{.host = "one.example", .name = "One"};
        for (int i = 0; i < 300; ++i) {
            Net->channels.push_back({.name = fmt("Room%03d", i),
                .desc = "Pure stacking",
                .cur = 1 + i % 5,
                .max = 6,
                .rules = {"pure", "ranked"}});
            server.players.push_back({fmt("Guest%03d", i), fmt("Room%03d", i / 3)});
        }
        main.friends->presence = {.servers = {server}, .online = 300, .at = int64_t(unix_time())};
        main.shell->go(page);
        for (int i = 0; i < 30; ++i) frame();   // time for the pictures to load
    }
    ~Lists() override {
        scene.root().clear();
        frame();
    }
    ScrollArea& area() {
        ScrollArea* found = nullptr;
        scene.root().walk([&found](Control& c) {
            auto* const area = dynamic_cast<ScrollArea*>(&c);
            if (area && c.visible() && area->furthest().y > 0) found = area;
            return c.visible();
        });
        return *found;
    }
};

void list_opens(benchmark::State& state, const char* page) {
    Lists lists(page);
    for (auto _ : state) {
        lists.main.shell->rebuild_page();
        lists.frame();
    }
}
void list_scrolls(benchmark::State& state, const char* page) {
    Lists lists(page);
    ScrollArea& area = lists.area();
    float by = -30;
    for (auto _ : state) {
        if (area.offset().y + by < 0 || area.offset().y + by > area.furthest().y) by = -by;
        area.scroll({0, by});
        lists.frame();
    }
}
void list_changes(benchmark::State& state, const char* page) {
    Lists lists(page);
    for (auto _ : state) {
        Net->channels[150].cur = 1 + (Net->channels[150].cur + 1) % 5;
        auto& player = lists.main.friends->presence.servers[0].players[150];
        player.watching = !player.watching;
        lists.main.shell->refresh();
        lists.frame();
    }
}
BENCHMARK_CAPTURE(list_opens, rooms, "rooms")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(list_opens, online, "online")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(list_scrolls, rooms, "rooms")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(list_scrolls, online, "online")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(list_changes, rooms, "rooms")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(list_changes, online, "online")->Unit(benchmark::kMillisecond);
}
