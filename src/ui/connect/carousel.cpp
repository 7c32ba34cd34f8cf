#include "ui/connect/carousel.h"
#include "core/maker.h"
#include "core/option_lists.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/themes.h"
#include "platform/system/files.h"
#include "ui/connect/carousel_picker.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/chrome.h"
#include "ui/settings/options.h"

static constexpr const char* PLAIN_PICTURE = "assets/images/backdrop.jpg";

Carousel::Carousel(MainScreen& main) : _main(main) {}

void Carousel::open(Text title, std::vector<CarouselItem> items, int start) {
    close();
    if (items.empty()) return;
    _picker = Weak<Popup>(_main.popups->open<CarouselPicker>(0, std::move(title), std::move(items), start, _as_grid));
}
void Carousel::close() {
    if (_picker) _picker->remove();
}
bool Carousel::is_open() const { return bool(_picker); }

// ---- Themes

static std::string theme_picture(const Theme& theme) {
    for (const std::string_view path : {theme.preview, theme.backdrop, theme.logo, theme.field_bg})
        if (!path.empty() && file_exists(std::string(path))) return std::string(path);
    return PLAIN_PICTURE;
}

void Carousel::open_themes() {
    std::vector<CarouselItem> items;
    int start = 0;
    for (const std::string& name : Palette->theme_names()) {
        if (name == Settings->theme) start = int(items.size());
        CarouselItem item{
            .picture = theme_picture(*find_theme(name)), .label = name, .locked = Palette->theme_locked(name)};
        if (name == "Classic") item.content = [](Control& to) { window_preview(to, std::string("Classic")); };
        if (item.locked)
            item.choose = [this, name] {
                _main.popups->show_info_popup("🔒 " + name + tr(" — Locked"), theme_unlock_hint(name));
            };
        else item.choose = [this, name] { _wear(name); };
        items.push_back(std::move(item));
    }
    if (Settings->theme == "Random") start = int(items.size());
    items.push_back({.picture = PLAIN_PICTURE, .label = tr("RANDOM"), .choose = [this] { _wear("Random"); }});
    open("CHOOSE THEME", std::move(items), start);
}
void Carousel::_wear(const std::string& theme) {
    close();
    _main.options->set("theme", theme);   // the screens are built anew at the end of the frame
}
