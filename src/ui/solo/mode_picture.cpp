#include "ui/solo/mode_picture.h"
#include "platform/system/files.h"
#include "ui/kit/popups.h"

std::string mode_picture(std::string_view mode) { return fmt("assets/images/mode_%s.jpg", mode); }

void add_mode_picture(Control& to, std::string_view mode) {
    const std::string path = mode_picture(mode);
    if (!file_exists(path)) return;
    auto& picture = to.add<PictureBox>(load_soon(path), Fit::cover);
    picture.set_min_size({220, std::min(180.f, scene.size().y * 0.27f)});
    picture.set_radius(6);
}

Strip& add_options(Control& to) { return to.add<Strip>(phone_lies_flat() ? Strip::across : Strip::down, 12); }
Choice& add_option(Strip& options, const char* label, const std::vector<std::string>& items, int picked) {
    auto& part = options.add<Column>(6);
    if (phone_lies_flat()) part.expand();
    return dialog_option(part, tr(label), items, picked);
}
