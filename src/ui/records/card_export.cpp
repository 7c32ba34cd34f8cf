#include "ui/records/card_export.h"
#include "base/clock.h"
#include "base/jobs.h"
#include "base/utf8.h"
#include "core/i18n.h"
#include "core/looks.h"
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

void save(Owner* owner, const Paint& paint, const std::string& stem, std::function<void(std::string)> done,
    std::vector<std::string> folders) {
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
    if (const std::string downloads = downloads_folder(); is_phone() && !downloads.empty())
        folders = {downloads + "/Zelvarin", downloads};
    if (const std::string pictures = pictures_folder(); !is_phone() && !pictures.empty())
        folders = {pictures + "/Zelvarin"};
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
    const std::string name = plain_text(nick);
    std::string out;
    for (size_t at = 0; at < name.size();) {
        const char32_t c = next_character(name, at);
        out += c < 128 && std::isalnum(int(c)) ? char(c) : '_';
    }
    return out.empty() ? "player" : out;
}
static Color night() { return classic_chrome() ? Color{0.035f, 0.035f, 0.045f} : Palette->BG_DEEP; }
Color bright() { return classic_chrome() ? Color{1, 1, 1} : Palette->TEXT_BRIGHT; }
Color readable(Color c) {
    if (classic_chrome()) {   // this theme's accents are made for light panels
        const Hsv hsv = c.hsv();
        c = from_hsv({hsv.hue, std::min(hsv.saturation, 0.65f), 1}, c.a);
    }
    return legible(c, night());
}

Ink soft_rim(Ink ink, float width) {
    constexpr Color NIGHT{0.01f, 0.01f, 0.04f};
    ink.outline = 0.35f * width;
    ink.outline_color = NIGHT.alpha(0.75f);
    ink.shadow = NIGHT.alpha(0.35f);
    ink.shadow_shift = {};
    ink.shadow_width = width - ink.outline;
    return ink;
}
void line(Canvas& c, Vec2 baseline, const std::string& text, const Line& look) {
    constexpr float SMALLEST = 0.42f;   // long texts first get smaller, then they are cut
    const Font font = look.strong ? I18n->title_font(700) : I18n->ui_font();
    const float room = look.width > 0 ? look.width / std::max(1.f, font.width(text, look.size)) : 1;
    const float size = look.size * std::clamp(room, SMALLEST, 1.f);
    c.text(baseline, room < SMALLEST ? font.shorten(text, size, look.width) : text,
        soft_rim({.size = size, .color = readable(look.color), .font = font}, std::max(5.f, size / 4)), look.align);
}
void logo(Canvas& c, Rect room) {
    const Picture picture = load_picture(Palette->logo);
    if (picture)
        c.picture(picture, fitted(picture.size(), room.size(), Fit::inside).moved(room.at()), Palette->logo_tint);
}
void ground(Canvas& c, const std::string& banner, float veil, Color frame) {
    const Rect card({}, SIZE);
    c.fill(card, night());
    const Picture art = load_picture(banner.empty() ? Palette->backdrop : banner);
    if (art)
        c.picture(art, fitted(art.size(), SIZE, Fit::cover),
            banner.empty() ? Color{0.42f, 0.42f, 0.48f} : Color{0.62f, 0.62f, 0.66f});
    c.fill(card, night().alpha(veil));
    c.box(card.grown(-18), {.edge = readable(frame).alpha(0.85f), .radius = 18, .border = 4});
}

}
