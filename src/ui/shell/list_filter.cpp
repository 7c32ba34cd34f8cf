#include "ui/shell/list_filter.h"
#include "core/audio.h"
#include "ui/kit/kit.h"
#include "ui/shell/kit.h"
#include "ui/shell/live.h"
#include "ui/shell/shell.h"

bool ListFilter::finds(std::initializer_list<std::string_view> texts) const {
    const std::string wanted = lower(trim(words));
    return wanted.empty() || std::any_of(texts.begin(), texts.end(), [&wanted](std::string_view text) {
        return lower(text).find(wanted) != std::string::npos;
    });
}

static void add_chip(Control& to, Shell& shell, ListFilter& filter, const Chip& chip) {
    const auto inside =
        std::find_if(chip.menu.begin(), chip.menu.end(), [&filter](const Chip& one) { return one.key == filter.chip; });
    const bool picked = inside != chip.menu.end(), on = chip.menu.empty() ? chip.key == filter.chip : picked;
    auto& button =
        add_tab(to, chip.menu.empty() ? chip.title : (picked ? upper(inside->title) : chip.title) + "  ▾", true);
    button.name = "filter " + chip.key;
    button.set_group(nullptr);
    button.set_on(on);
    button.set_min_size({0, press_height()});
    button.pressed.connect(
        &button, [&shell, &filter, &button, chip, on, ticked = picked ? int(inside - chip.menu.begin()) + 1 : 0] {
            button.set_on(on);   // the press has toggled the chip; the filter decides how it looks
            const auto choose = [&shell, &filter](const std::string& key) {
                Audio->play_ui(key.empty() ? "toggle_off" : "toggle_on");
                filter.chip = key;
                shell.refresh();
            };
            if (chip.menu.empty()) return choose(on ? "" : chip.key);
            std::vector<Item> items{{.text = "ALL"}};
            for (const Chip& one : chip.menu) items.push_back({.text = one.title});
            open_menu(button, items,
                {&button, [choose, chip](int at) { choose(at > 0 ? chip.menu[size_t(at - 1)].key : ""); }}, ticked);
        });
}

Control& add_chips(Control& to, Shell& shell, ListFilter& filter, std::function<std::vector<Chip>()> chips) {
    return add_live(
        to, shell.changed, [&filter, chips = std::move(chips)] { return std::pair(chips(), filter.chip); },
        [&shell, &filter](Control& to, const auto& now) {
            auto& line = to.add<Flow>(Vec2{6, 6});
            for (const Chip& chip : now.first) add_chip(line, shell, filter, chip);
        });
}
Control& add_filter(
    Control& to, Shell& shell, ListFilter& filter, std::function<std::vector<Chip>()> chips, Text hint) {
    const bool stacked = shell.shape().stacked;
    auto& bar = to.add<Strip>(stacked ? Strip::down : Strip::across, stacked ? 8.f : 10.f);
    auto& choice = add_chips(bar, shell, filter, std::move(chips));
    if (!stacked) choice.expand();
    auto& search = bar.add<TextField>(filter.words);
    search.name = "search";
    search.set_hint(std::move(hint));
    search.set_clearable(true);
    search.set_min_size({stacked ? 0.f : shell.shape().slim ? 180.f : 260.f, press_height()});
    search.place(Align::fill, Align::start);
    search.edited.connect(&shell, [&shell, &filter](const std::string& words) {
        filter.words = words;
        shell.refresh();
    });
    return bar;
}
