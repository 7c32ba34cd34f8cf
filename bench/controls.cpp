// What controls cost the processor: a page built anew, a long chat, a screen on which nothing happens.
// Run it with GALLIUM_NOOP=1, which leaves out Mesa's software painter.
#include "platform/controls/controls.h"
#include "platform/system/headless.h"
#include <benchmark/benchmark.h>

namespace {
// 2,000 controls of all common kinds: 200 settings rows of 10.
void add_rows(Control& page) {
    auto& rows = page.add<ScrollArea>().add<Column>(4);
    for (int i = 0; i < 200; ++i) {
        auto& row = rows.add<Row>(8);
        row.add<CheckBox>().set_on(i % 2);
        auto& words = row.add<Column>(2);
        words.expand();
        words.add<Label>(fmt("Setting %d", i), Ink{13});
        words.add<Label>(fmt("What setting %d changes, in a line or two of smaller text", i), Ink{11})
            .set_overflow(Overflow::wrap);
        row.add<Slider>(0.f, 100.f, 5.f, float(i % 100));
        row.add<PictureBox>().set_min_size({16, 16});
        auto& value = row.add<Panel>(Box{.fill = {0.2f, 0.1f, 0.3f}, .radius = 4, .inner = 4});
        value.add<Label>(fmt("%d%%", i % 100), Ink{13});
        row.add<Button>("Reset");
    }
}
void page_of_2000_controls(benchmark::State& state) {
    Headless program;
    program.set_painting(true);
    for (auto _ : state) {
        auto& page = scene.root().add();
        add_rows(page);
        program.frame();   // laid out, drawn and shown
        page.remove();
        program.frame();   // freed
    }
}
BENCHMARK(page_of_2000_controls)->Unit(benchmark::kMillisecond);

struct Chat : Headless {   // 400 wrapped rows
    Column* rows;
    ScrollArea* area;
    Chat() {
        set_painting(true);
        area = &scene.root().add<ScrollArea>();
        area->set_rect({0, 0, 500, 700});
        rows = &area->add<Column>(2);
        for (int i = 0; i < 400; ++i) add_row(i);
        frame();
    }
    void add_row(int i) {
        rows->add<RichText>(Markup{fmt(
            "[b][color=#2ef2ff]Player %d[/color][/b] says something that [i]takes a while[/i] to say, so that the row "
            "wraps over several lines in a narrow window, as the %d rows before it did",
            i, i)});
    }
};
void chat_changes_width(benchmark::State& state) {
    Chat chat;
    float width = 500;
    for (auto _ : state) {
        width = width == 500 ? 620 : 500;
        chat.area->set_rect({0, 0, width, 700});
        chat.frame();
    }
}
BENCHMARK(chat_changes_width)->Unit(benchmark::kMillisecond);
void chat_gets_one_more_row(benchmark::State& state) {
    Chat chat;
    chat.area->keep_end(true);
    int i = 400;
    for (auto _ : state) {
        chat.add_row(i++);
        chat.rows->child(0).remove();
        chat.frame();
    }
}
BENCHMARK(chat_gets_one_more_row)->Unit(benchmark::kMillisecond);
void log_gets_one_more_paragraph(benchmark::State& state) {
    Headless program;
    program.set_painting(true);
    auto& area = scene.root().add<ScrollArea>();
    area.keep_end(true);
    auto& log = area.add<RichText>();
    for (int i = 0; i < 400; ++i)
        log.append(Markup{fmt("[b]Player %d[/b] says something that takes a while to say, so that it wraps", i)});
    program.frame();
    int i = 0;
    for (auto _ : state) {
        log.append(Markup{fmt("[b]Player %d[/b] says something that takes a while to say, so that it wraps", i++)});
        log.drop_first(1);
        program.frame();
    }
}
BENCHMARK(log_gets_one_more_paragraph)->Unit(benchmark::kMillisecond);

void idle_frame_of_2000_controls(benchmark::State& state) {
    Headless program;
    program.set_painting(true);
    add_rows(scene.root());
    program.advance_ms(100);
    int64_t drawn = 0;
    for (auto _ : state) {
        program.frame();
        drawn += draw_callbacks.last() + draw_calls.last();
    }
    state.counters["drawn"] = double(drawn);   // stays 0
}
BENCHMARK(idle_frame_of_2000_controls)->Unit(benchmark::kMicrosecond);
}
