#include "ui/shell/pages.h"

Page::Page(Shell& shell) : shell(shell), main(shell.main), changed(shell.changed) {}
std::string Page::what() const {
    const size_t stroke = shell.at().find('/');
    return stroke == std::string::npos ? "" : shell.at().substr(stroke + 1);
}
std::vector<Tab> Page::tabs() const {
    std::vector<Tab> tabs;
    if (!page_kind(shell.at()).tab) return tabs;   // only pages that have a tab show tabs
    for (const PageKind& kind : page_kinds())
        if (kind.tab && &rail_kind(kind.key) == &shell.place()) tabs.push_back({tr(kind.tab), std::string(kind.key)});
    return tabs;
}

static Control& add_tabs(Control& to, Shell& shell, const std::vector<Tab>& tabs) {
    auto& area = to.add<ScrollArea>(ScrollArea::across);
    area.bar().set_visible(false);
    area.expand();
    auto& line = area.add<Row>(6);
    for (const auto& [title, path] : tabs) {
        auto& tab = add_tab(line, title, true);
        tab.name = "tab " + path;
        tab.set_min_size({0, press_height()});
        tab.set_on(path == shell.at());
        tab.pressed.connect(&shell, [&shell, path = path] { shell.go(path); });
        if (tab.on()) later(&tab, [&area, &tab] { area.reveal(tab); });
    }
    return area;
}
Control& Page::add_filter(Control& to, ListFilter& filter, std::function<std::vector<Chip>()> chips, Text hint) const {
    return ::add_filter(to, shell, filter, std::move(chips), std::move(hint));
}
Control& Page::beside_tabs(Control& to, Control& head) const {
    return shell.shape().stacked ? static_cast<Control&>(to.add<Row>(8)) : head;
}
Control& Page::add_head(Control& to, std::function<std::string()> note) const {
    const bool wraps = shell.shape().narrow;
    Control& row = wraps ? static_cast<Control&>(to.add<Flow>(Vec2{10, 8})) : to.add<Row>(10);
    row.set_min_size({0, press_height()});
    const std::vector<Tab> all = tabs();
    // A title, unless the lit tab already has the page's name
    if (std::none_of(all.begin(), all.end(), [this](const Tab& tab) { return tab.path == shell.at(); })) {
        auto& title = row.add<Label>(shell.title(), title_ink(20));
        title.set_overflow(Overflow::cut);
        title.expand();
        if (wraps)
            title.set_min_size({std::min(title_ink(20).font.width(title.text(), 20) + 2, scene.size().x - 40), 0});
    }
    if (all.size() > 1) add_tabs(row, shell, all).set_min_size({wraps ? 0.8f * scene.size().x : 0, 0});
    if (!note) return row;
    Ink ink = quiet_ink(14);
    ink.shadow = Palette->BG_DEEP.alpha(0.9f);   // this text stands on the bare backdrop
    ink.shadow_width = 3;
    auto& words = row.add<Label>(Text(), ink);
    words.place(Align::end, Align::center);
    follow(words, std::move(note), [&words](const std::string& text) {
        words.set_text(text);
        words.set_visible(!text.empty());
    });
    return row;
}
