#include "ui/kit/chrome.h"

static constexpr Color WHITE{1, 1, 1};

TitledWindow add_title_bar(Panel& window, Text title) {
    window.set_clip(true);   // the bar has square corners
    auto& parts = window.add<Column>();
    parts.set_margin(1);   // keeps the window's border visible
    auto& bar = parts.add<Panel>(title_bar_box());
    bar.add<Label>(std::move(title), Ink{.size = phone_or(24, 18), .color = WHITE});
    Control& rest = parts.add();
    rest.expand();
    return {bar, rest};
}

Panel& window_preview(Control& to, Text title) {
    auto& window = to.add<Panel>(
        Box{.fill = {0.925f, 0.914f, 0.847f}, .edge = {0.66f, 0.65f, 0.58f}, .radius = 3, .border = 1, .inner = 3});
    window.set_pointer(Pointer::ignore);
    auto& column = window.add<Column>(4);
    auto& bar = column.add<Panel>(title_bar_box());
    bar.set_pointer(Pointer::ignore);
    auto& words = bar.add<Row>(6);
    auto& name = words.add<Label>(std::move(title), Ink{.size = 13, .color = WHITE});
    name.set_overflow(Overflow::cut);
    name.expand();
    words.add<Label>(std::string("_ □ ✕"), Ink{.size = 11, .color = WHITE.alpha(0.95f)});
    auto& blocks = column.add<Row>(3);
    blocks.expand();
    blocks.place(Align::center, Align::center);
    for (const Color c : {Color{0.475f, 0.475f, 0.627f}, {0.694f, 0.694f, 0.463f}, {0.408f, 0.816f, 0.196f},
             {0.827f, 0.271f, 0.663f}, {0.749f, 0.365f, 0.369f}}) {
        auto& block = blocks.add<Panel>(Box{.fill = c});
        block.set_pointer(Pointer::ignore);
        block.set_min_size({13, 13});
    }
    return window;
}
