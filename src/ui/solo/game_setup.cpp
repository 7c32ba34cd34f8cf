#include "ui/solo/game_setup.h"
#include "platform/system/files.h"
#include "ui/kit/popups.h"

void add_mode_picture(Control& to, std::string_view mode) {
    if (!file_exists(fmt("assets/images/cards/%s.png", mode))) return;
    to.add<CardPicture>(std::string(mode)).set_min_size({220, std::min(180.f, scene.size().y * 0.27f)});
}

Strip& add_options(Control& to) { return to.add<Strip>(phone_lies_flat() ? Strip::across : Strip::down, 12); }
Choice& add_option(Strip& options, const char* label, const std::vector<std::string>& items, int picked) {
    auto& part = options.add<Column>(6);
    if (phone_lies_flat()) part.expand();
    return dialog_option(part, tr(label), items, picked);
}
