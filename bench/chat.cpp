// What a full room costs: 300 rows that come in one by one, are drawn anew in another style, and change their width.
// Run it with GALLIUM_NOOP=1, which leaves out Mesa's software painter.
#include "app/services.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "platform/system/headless.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/popups.h"
#include "ui/lobby/chat_rows.h"
#include "ui/lobby/chat_view.h"
#include <benchmark/benchmark.h>
#include <chrono>

namespace {
struct Room : Headless {
    ScratchFolder folder;
    Services services;
    MainScreen& main = scene.root().add<MainScreen>();
    ChatRows* rows = nullptr;

    Room() {
        set_painting(true);
        settle_in();
        main.start();
        frame();
        while (main.popups->back()) frame();
        Net->our_slot = 1;
        Net->players = {{1, {"Ann"}}, {2, {"Bob"}}, {3, {"Cy"}}};
        for (int i = 0; i < 40; ++i) Net->channels.push_back({.name = fmt("Room%d", i)});
        main.screens->show_lobby();
        for (int i = 0; i < 100; ++i)   // the room's history
            main.chat->add({.slot = -1,
                .nick = i % 2 ? "Bob" : "Cy",
                .text = line(i),
                .key = fmt("h:%d", i + 1),
                .time = 1,
                .id = i + 1});
        for (int i = 0; i < 200; ++i) say(i);
        frame();
        find();
    }
    ~Room() override {
        scene.root().clear();
        frame();
    }
    static std::string line(int i) {
        return fmt(
            "says **something** that takes a while to say, @Ann, so that row %d wraps over several lines; see #Room7 or https://play.example.org/%d :fire:",
            i, i);
    }
    void say(int i) { main.chat->post(2 + i % 2, line(i), false); }
    void find() {
        rows = nullptr;
        scene.root().walk([this](Control& c) { return rows = rows ? rows : dynamic_cast<ChatRows*>(&c), !rows; });
    }
};
// After another style, another theme or a deleted line. Reports the longest frame
void chat_drawn_anew(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    Room room;
    for (auto _ : state) {
        room.main.chat->replay();
        double longest = 0;
        for (int i = 0; i < 12; ++i) {   // older rows are drawn in the frames after the first
            const auto start = Clock::now();
            room.frame();
            longest = std::max(longest, std::chrono::duration<double>(Clock::now() - start).count());
        }
        state.SetIterationTime(longest);
    }
}
BENCHMARK(chat_drawn_anew)->UseManualTime()->Unit(benchmark::kMillisecond);
void chat_window_changes(benchmark::State& state) {
    Room room;
    bool wide = false;
    for (auto _ : state) {
        room.resize({(wide = !wide) ? 1500.f : 1280.f, 860});
        room.frame();
    }
}
BENCHMARK(chat_window_changes)->Unit(benchmark::kMillisecond);
void chat_scrolls(benchmark::State& state) {
    Room room;
    float by = -60;
    for (auto _ : state) {
        if (ScrollArea& area = room.rows->scroll.area();
            area.offset().y + by < 0 || area.offset().y + by > area.furthest().y)
            by = -by;
        room.rows->scroll.area().scroll({0, by});
        room.frame();
    }
}
BENCHMARK(chat_scrolls)->Unit(benchmark::kMillisecond);
void chat_hears_a_line(benchmark::State& state) {
    Room room;
    int i = 0;
    for (auto _ : state) {
        room.say(i++);
        room.frame();
    }
}
BENCHMARK(chat_hears_a_line)->Unit(benchmark::kMillisecond);
}
