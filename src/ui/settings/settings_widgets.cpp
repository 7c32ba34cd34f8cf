#include "ui/settings/settings_widgets.h"
#include "core/palette.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/version_check.h"

static int place_of(const std::vector<Option>& options, const std::string& id) {
    const auto found = std::find_if(options.begin(), options.end(), [&](const Option& o) { return o.id == id; });
    return found == options.end() ? 0 : int(found - options.begin());
}

// The options one by one, each applied at once and shown live.
static Popups::Fill stepper(Choice& list, const CosmeticPicker& picker) {
    return [&list, picker](Control& to) {
        auto& line = to.add<Row>(8);
        const auto arrow = [&line](const char* sign) -> Button& {
            auto& button = neon_button(line, std::string(sign), Palette->NEON_MAGENTA);
            button.set_min_size({44, 40});
            return button;
        };
        auto& back = arrow("◄");
        auto& name = line.add<Label>(Text(), Ink{.size = 18});
        name.expand();
        name.set_align(Align::center);
        auto& on = arrow("►");
        auto& frame = preview_frame(to).add();
        frame.place(Align::center, Align::center);
        const auto show = [&name, &frame, picker](int at) {
            name.set_text(tr(picker.options[size_t(at)].name));
            frame.clear();
            cos_preview(frame, picker.preview, picker.options[size_t(at)].id);
        };
        show(std::max(0, list.picked()));
        const auto step = [list = Weak<Choice>(&list), at = std::make_shared<int>(std::max(0, list.picked())), show,
                              picker](int by) {
            const int n = int(picker.options.size());
            do *at = (*at + by + n) % n;
            while (picker.options[size_t(*at)].locked);
            if (list) list->set_picked(*at);   // the page behind may have been built anew
            picker.set(picker.options[size_t(*at)].id);
            show(*at);
        };
        back.pressed.connect(&frame, [step] { step(-1); });
        on.pressed.connect(&frame, [step] { step(1); });
    };
}
Choice& cos_picker(Control& to, Popups& popups, CosmeticPicker picker) {
    add_wrapped(to, picker.label, label_ink());
    std::vector<Item> items;
    for (const Option& option : picker.options) {
        Item item{.text = tr(option.name) + (option.locked ? is_phone() ? "  🔒" : "  ·  " + tr(option.hint) : ""),
            .disabled = option.locked};
        if (!option.picture.empty()) {
            item.icon = load_soon(option.picture);
            item.icon_width = phone_or(30, 24);
        }
        items.push_back(std::move(item));
    }
    auto& row = to.add<Row>(8);
    auto& list = row.add<Choice>(std::move(items));
    list.expand();
    list.set_min_size({0, phone_or(48, 0)});
    list.set_picked(place_of(picker.options, picker.current));
    list.chosen.connect(&list, [picker](int at) { picker.set(picker.options[size_t(at)].id); });
    if (!picker.preview.empty() && !picker.options.empty())
        info_button(row, popups, picker.label, picker.help, stepper(list, picker));
    return list;
}
Button& info_button(Control& to, Popups& popups, Text heading, Text body, Popups::Fill preview) {
    auto& button = flat_button(to, std::string("ⓘ"), Palette->NEON_CYAN, phone_or(22, 17), body);
    button.set_min_size({30, 30});
    button.set_focus_mode(Focus::all);
    button.pressed.connect(
        &button, [&popups, heading, body, preview] { popups.show_info_popup(heading, body, preview); });
    return button;
}

// ---- Updates ----

void follow_update(MainScreen& main, Button& ask, Label& told, Button& get) {
    VersionCheck& check = *main.version_check;
    const auto show = [&told, &get, &check] {   // called again while the update is loading, and when it fails
        const bool found = check.updater.plan_kind != Updater::NONE;
        if (found) told.set_text(check.updater.headline());
        get.set_visible(found);
        get.set_text(check.updater.action_text());
        get.set_disabled(check.updater.busy);
    };
    show();
    check.changed.connect(&get, show);
    get.pressed.connect(&get, [&check] { check.updater.act(); });
    ask.pressed.connect(&ask,
        [&check, &told] { check.check_by_hand({&told, [&told](const std::string& words) { told.set_text(words); }}); });
}
