// Draws every kind of control in its states into a picture: control_sheet FILE.png [menu | text] [SCALE]
#include "platform/controls/controls.h"
#include "support/sheet.h"
#include <iostream>

namespace {
Control& group(Control& page, std::string title) {
    auto& panel = page.add<Panel>(Box{.fill = {0.07f, 0.045f, 0.14f}, .radius = 6, .inner = 12});
    auto& column = panel.add<Column>(8);
    column.add<Label>(std::move(title), Ink{12, Color{0.66f, 0.6f, 0.86f}});
    return column;
}
void buttons(Control& page) {
    auto& in = group(page, "Buttons: rest, hover, held, focus, on, disabled, icon, cut, wrapped");
    auto& row = in.add<Flow>(Vec2{8, 8});
    for (const char* name : {"rest", "hover", "held", "focus"}) row.add<Button>(std::string(name)).name = name;
    row.add<Toggle>("on").set_on(true);
    row.add<Button>("disabled").set_disabled(true);
    Pixels red(16, 16);
    for (int i = 0; i < 256; ++i) red.set(i % 16, i / 16, {1, 0.3f, 0.3f});
    row.add<Button>("icon").set_icon(Picture(red));
    auto& cut = row.add<Button>("A text that is too long");
    cut.set_overflow(Overflow::cut);
    cut.set_min_size({90, 0});
    auto& wrapped = row.add<Button>("Two lines of text");
    wrapped.set_overflow(Overflow::wrap);
    wrapped.set_min_size({90, 0});
    auto& checks = in.add<Row>(16);
    checks.add<CheckBox>("off");
    checks.add<CheckBox>("on").set_on(true);
    auto& off = checks.add<CheckBox>("disabled");
    off.set_on(true);
    off.set_disabled(true);
    checks.add<Choice>(std::vector<Item>{{"First"}, {"The longest of them"}, {"Third"}}).set_picked(0);
}
void fields(Control& page) {
    auto& in = group(page, "Text fields: hint, text, secret, clearable, disabled, several lines");
    auto& row = in.add<Row>(8);
    for (int i = 0; i < 5; ++i) {
        auto& field = row.add<TextField>(i ? "Text 👩‍🚀 ok" : "");
        field.expand();
        field.set_hint("Find a room …");
        if (i == 1) field.name = "field";
        field.set_secret(i == 2);
        field.set_clearable(i == 3);
        field.set_disabled(i == 4);
    }
    auto& many = in.add<TextField>(
        "Several lines: this one is long enough to wrap at the end of the field, as one would expect it to do when there is so much to say.\nAnd a second paragraph",
        3);
    many.name = "lines";
}
void values(Control& page) {
    auto& in = group(page, "Sliders, progress, colour picker");
    auto& row = in.add<Row>(16);
    auto& left = row.add<Column>(12);
    left.expand();
    left.add<Slider>(0.f, 100.f, 5.f, 40.f);
    auto& off = left.add<Slider>(0.f, 100.f, 5.f, 70.f);
    off.set_disabled(true);
    left.add<Progress>(0.3f);
    left.add<Progress>(1.f);
    row.add<ColorPicker>(Color{0.2f, 0.7f, 0.9f});
}
void words(Control& page) {
    auto& in = group(page, "Rich text");
    in.add<RichText>(Markup{
        "[i]crossing[color=#ff6ec7] tags[/i] go on[/color], [b]bold[/b], [u]underlined words[/u], [s]struck out[/s], [bgcolor=#552288]a ground[/bgcolor], "
        "[font_size=22]large[/font_size] and [link=1][color=#2ef2ff][u]a link[/u][/color][/link]; [unknown] stays, [lb]b] too. "
        "[outline=4][outline_color=#aa0000]outlined[/outline_color][/outline] 中文文字也可以换行，标点不在行首。"});
    in.add<RichText>(Markup{"[center]— in the middle —[/center][right]at the end[/right]"});
    in.add<RichText>(Markup{
        "[table=4][cell][b]Name[/b][/cell][cell][right][b]Points[/b][/right][/cell][cell][right][b]Lines[/b][/right][/cell][cell][b]Remark[/b][/cell]"
        "[cell]Ann[/cell][cell][right]1200[/right][/cell][cell][right]40[/right][/cell][cell]won[/cell]"
        "[cell]Somebody else[/cell][cell][right]80[/right][/cell][cell][right]4[/right][/cell][cell]a longer remark[/cell][/table]"});
    in.add<RichText>(Markup{
        "[wave amp=20 freq=5]wave[/wave] [shake rate=20 level=6]shake[/shake] [tornado radius=3 freq=2]tornado[/tornado] [pulse freq=1 color=#ff000080]pulse[/pulse] [rainbow freq=0.5 sat=0.6 val=1]rainbow letters[/rainbow]"});
}
void areas(Control& page) {
    auto& in = group(page, "Scroll area, split, grid");
    auto& split = in.add<Split>();
    split.set_min_size({0, 120});
    auto& area = split.add<ScrollArea>();
    auto& rows = area.add<Column>(2);
    for (int i = 0; i < 30; ++i) rows.add<Button>(fmt("Row %d", i + 1)).set_align(Align::start);
    area.set_offset({0, 70});
    auto& grid = split.add<Grid>(3, Vec2{6, 6});
    for (int i = 0; i < 9; ++i)
        grid.add<Panel>(Box{.fill = from_hsv({float(i) / 9, 0.6f, 0.6f}), .radius = 4, .inner = 4})
            .add<Label>(fmt("cell %d", i * i * i * 100));
}
}

int main(int count, char** values_given) {
    const std::string file = count > 1 ? values_given[1] : "controls.png", page_name = count > 2 ? values_given[2] : "";
    const float scale = count > 3 ? float(std::atof(values_given[3])) : 1;
    Headless program(Vec2{1280, 1200} * scale);
    auto& ground = scene.root().add<Panel>(Box{.fill = {0.043f, 0.024f, 0.094f}, .inner = 16});
    auto& page = ground.add<Column>(10);
    buttons(page);
    fields(page);
    values(page);
    words(page);
    areas(page);
    program.frame();
    Control& root = scene.root();
    if (page_name == "menu") {
        root.walk([](Control& c) {
            if (auto* choice = dynamic_cast<Choice*>(&c)) choice->open();
            return true;
        });
    } else if (page_name == "text") {
        root.find("lines")->take_focus();
        program.press(Key::home);
        for (int i = 0; i < 9; ++i) program.send({.kind = Event::key_down, .key = Key::left, .shift = true});
    } else {
        root.find("focus")->take_focus();
        program.send({.kind = Event::pad_axis, .axis = Pad::right_x, .value = 1});
        const Vec2 held = root.find("held")->rect_in(root).center();
        program.send({.kind = Event::press, .finger = 1, .at = held, .button = 1});
        program.send({.kind = Event::move, .at = root.find("hover")->rect_in(root).center()});
        program.send({.kind = Event::pad_down, .button = Pad::left_stick});
    }
    for (int i = 0; i < 30; ++i) program.frame();
    save(program.picture(), file);
    std::cout << "wrote " << file << "\n";
}
