#include "ui/records/card_export.h"
#include "base/clock.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/palette.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include <cctype>

namespace CardExport {

namespace {
std::string stamp() {
    const Date now = local_date(unix_time());
    return fmt("%04d%02d%02d-%02d%02d%02d", now.year, now.month, now.day, now.hour, now.minute, now.second);
}
std::string write_first(const std::vector<std::string>& folders, const std::string& name, const std::string& png) {
    for (const std::string& folder : folders)
        if (!folder.empty() && write_file(folder + "/" + name, png)) return full_path(folder + "/" + name);
    return "";
}
}

void save(Owner* owner, const Paint& paint, const std::string& stem, std::function<void(std::string)> done, std::vector<std::string> folders) {
    Target target(1);
    target.paint(SIZE, paint);
    if (folders.empty()) folders = default_dirs();
    const auto write = [pixels = target.pixels(), folders, name = stem + "-" + stamp() + ".png"] {
        return pixels ? write_first(folders, name, encode_png(pixels)) : "";
    };
    save_job(owner, write, std::move(done));
}

std::vector<std::string> default_dirs() {
    std::vector<std::string> folders;
    if (const std::string downloads = downloads_folder(); is_phone() && !downloads.empty()) folders = {downloads + "/Zelvarin", downloads};
    if (const std::string pictures = pictures_folder(); !is_phone() && !pictures.empty()) folders = {pictures + "/Zelvarin"};
    folders.push_back("shares");
    return folders;
}
std::string where_shown(const std::string& path) {
    constexpr std::string_view SHARED = "/storage/emulated/0/";
    if (!is_phone()) return path;
    if (!path.starts_with(SHARED)) return "";
    std::string out;
    for (const std::string& part : split(path.substr(SHARED.size()), '/')) out += (out.empty() ? "" : " › ") + part;
    return out;
}
std::string safe(const std::string& nick) {
    std::string out = plain_text(nick);
    for (char& c : out)
        if (!std::isalnum(uint8_t(c)) && c != '_') c = '_';
    return out.empty() ? "player" : out;
}
std::string site_name() {
    const std::string site = site_url("");
    const size_t scheme = site.find("://");
    return scheme == site.npos ? site : site.substr(scheme + 3);
}

void line(Canvas& c, Vec2 baseline, const std::string& text, const Line& look) {
    const Font font = I18n->ui_font();
    const Ink ink{.size = look.size, .color = look.color, .font = font, .outline = float(std::max(5, int(look.size) / 4)), .outline_color = {0.01f, 0.01f, 0.04f, 0.9f}};
    c.text(baseline, look.width > 0 ? font.shorten(text, look.size, look.width) : text, ink, look.align);
}
void logo(Canvas& c, Rect room) {
    const Picture picture = load_picture(Palette->logo);
    if (picture) c.picture(picture, fitted(picture.size(), room.size(), Fit::inside).moved(room.at()), Palette->logo_tint);
}
void ground(Canvas& c, const std::string& banner, float veil, Color frame) {
    const Rect card({}, SIZE);
    c.fill(card, Palette->BG_DEEP);
    const Picture art = load_picture(banner.empty() ? Palette->backdrop : banner);
    if (art) c.picture(art, fitted(art.size(), SIZE, Fit::cover), banner.empty() ? Color{0.42f, 0.42f, 0.48f} : Color{0.62f, 0.62f, 0.66f});
    c.fill(card, Palette->BG_DEEP.alpha(veil));
    c.box(card.grown(-18), {.edge = frame.alpha(0.85f), .radius = 18, .border = 4});
}

}
