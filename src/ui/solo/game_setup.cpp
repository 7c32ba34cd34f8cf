#include "ui/solo/game_setup.h"
#include "platform/system/files.h"
#include "ui/kit/popups.h"

void add_mode_picture(Control& to, std::string_view mode) {
    if (!file_exists(fmt("assets/images/cards/%s.png", mode))) return;
    auto& picture = to.add<CardPicture>(std::string(mode));
    fit_to_window(picture, [&picture] { picture.set_min_size({220, std::min(180.f, scene.size().y * 0.27f)}); });
}

Strip& add_options(Control& to) {
    auto& options = to.add<Strip>(Strip::down, 12);
    fit_to_window(options, [&options] {
        const bool flat = phone_lies_flat();
        options.set_way(flat ? Strip::across : Strip::down);
        for (Control* part : options.children()) part->expand(flat);
    });
    return options;
}
Choice& add_option(Strip& options, const char* label, const std::vector<std::string>& items, int picked) {
    auto& part = options.add<Column>(6);
    part.expand(phone_lies_flat());
    return dialog_option(part, tr(label), items, picked);
}
