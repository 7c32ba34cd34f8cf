#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/themes.h"
#include "core/web_lite.h"
#include <algorithm>

static std::string none_or(CosmeticList list, const std::string& saved) {
    return !WebLite::on() && position_of(list, saved) >= 0 ? saved : "none";
}
static std::string default_or(const std::string& saved) { return WebLite::on() ? "default" : saved; }
static std::string theme_frame() { return std::string(Palette ? live_theme().field_frame : ""); }

int position_of(CosmeticList list, std::string_view id) {
    const auto found = std::find_if(list.begin(), list.end(), [&](const Cosmetic& c) { return c.id == id; });
    return found == list.end() ? -1 : int(found - list.begin());
}
std::string_view id_at(CosmeticList list, int position) {
    return position >= 0 && position < int(list.size()) ? list[size_t(position)].id : std::string_view("none");
}

std::string CosmeticStore::block_skin() const { return theme_frame().empty() ? picked_block_skin() : "default"; }
std::string CosmeticStore::picked_block_skin() const {
    const std::string& skin = Settings->cos_block;
    if (WebLite::on() || (position_of(EARNED_HINTS, skin) >= 0 && !skin_earned(skin))) return "default";
    return skin;
}
bool CosmeticStore::skin_earned(std::string_view skin) const {
    if (skin == "palisar") return Settings->episode_stars.size() > 0;
    if (skin == "daybreak") {
        const std::string finale = finale_mission_id();
        return !finale.empty() && Settings->episode_stars.has(finale);
    }
    const auto& earned = Settings->solo_achv;
    return skin == "cosmic" && std::find(earned.begin(), earned.end(), "zodiac_ascended") != earned.end();
}
std::string CosmeticStore::field_frame() const {
    const std::string own = theme_frame();
    return own.empty() ? none_or(FRAMES, Settings->cos_frame) : own;
}
bool CosmeticStore::frame_covers_all() const {
    return std::find(std::begin(FRAMES_ALL_FIELDS), std::end(FRAMES_ALL_FIELDS), field_frame())
        != std::end(FRAMES_ALL_FIELDS);
}
std::string CosmeticStore::arc_style() const { return default_or(Settings->cos_arc); }
std::string CosmeticStore::clear_fx() const { return default_or(Settings->cos_clear_fx); }
std::string CosmeticStore::eq_style() const { return default_or(Settings->cos_eq_style); }
std::string CosmeticStore::drop_style() const { return default_or(Settings->cos_drop_style); }
std::string CosmeticStore::lock_style() const { return default_or(Settings->cos_lock_style); }
std::string CosmeticStore::ghost_style() const { return default_or(Settings->cos_ghost_style); }
std::string CosmeticStore::spawn_style() const { return default_or(Settings->cos_spawn_style); }
std::string CosmeticStore::emblem() const { return WebLite::on() ? "none" : Settings->cos_emblem; }
std::string CosmeticStore::name_style() const { return none_or(NAME_STYLES, Settings->cos_name_style); }
std::string CosmeticStore::avatar() const { return none_or(AVATARS, Settings->cos_avatar); }
std::string CosmeticStore::banner() const { return none_or(BANNERS, Settings->cos_banner); }
std::string CosmeticStore::garbage_style() const { return none_or(GARBAGE_STYLES, Settings->cos_garbage); }
std::string CosmeticStore::well_style() const { return none_or(WELL_STYLES, Settings->cos_well); }
std::string CosmeticStore::finisher() const { return none_or(FINISHERS, Settings->cos_finisher); }
std::string CosmeticStore::entrance() const { return none_or(ENTRANCES, Settings->cos_entrance); }
std::string CosmeticStore::sting() const { return none_or(STINGS, Settings->cos_sting); }
bool CosmeticStore::win_flourish() const { return !WebLite::on() && Settings->cos_win_flourish; }

int CosmeticStore::name_style_idx() const { return position_of(NAME_STYLES, name_style()); }
int CosmeticStore::avatar_idx() const { return position_of(AVATARS, avatar()); }
int CosmeticStore::banner_idx() const { return position_of(BANNERS, banner()); }
int CosmeticStore::garbage_style_idx() const { return position_of(GARBAGE_STYLES, garbage_style()); }
int CosmeticStore::well_style_idx() const { return position_of(WELL_STYLES, well_style()); }
int CosmeticStore::finisher_idx() const { return position_of(FINISHERS, finisher()); }
int CosmeticStore::entrance_idx() const { return position_of(ENTRANCES, entrance()); }
int CosmeticStore::sting_idx() const { return position_of(STINGS, sting()); }

std::string CosmeticStore::finisher_of(int position) { return std::string(id_at(FINISHERS, position)); }
std::string CosmeticStore::entrance_of(int position) { return std::string(id_at(ENTRANCES, position)); }
std::string CosmeticStore::sting_of(int position) { return std::string(id_at(STINGS, position)); }

std::string CosmeticStore::sticker_file(int position) {
    return position >= 0 && position < int(std::size(STICKERS))
             ? fmt("assets/images/stickers/%s.png", STICKERS[position].id)
             : std::string();
}
std::string CosmeticStore::avatar_file(int position) {
    return position > 0 && position < int(std::size(AVATARS))
             ? fmt("assets/images/avatars/%s.png", AVATARS[position].id)
             : std::string();
}
std::string CosmeticStore::banner_file(int position) { return banner_file(id_at(BANNERS, position)); }
std::string CosmeticStore::banner_file(std::string_view id) {
    return position_of(BANNERS, id) > 0 ? fmt("assets/images/banners/%s.jpg", id) : std::string();
}

Markup CosmeticStore::entrance_markup(
    std::string_view id, const Markup& nick, std::string_view accent_hex, int font_px) {
    static constexpr std::string_view EFFECTS[] = {
        "",
        "[shake rate=18.0 level=6 connected=1][color=#ffe45c]%s[/color][/shake]",
        "[tornado radius=2.5 freq=1.6 connected=1][color=#c9a6ff]%s[/color][/tornado]",
        "[pulse freq=1.2 color=#ffffff60 ease=-2.0][color=#ffd166]%s[/color][/pulse]",
        "[shake rate=9.0 level=4 connected=1][color=#9fd8ff]%s[/color][/shake]",
        "[wave amp=20.0 freq=3.0 connected=1][color=#ffce5a]%s[/color][/wave]",
        "[wave amp=10.0 freq=1.5 connected=1][pulse freq=0.8 color=#d8e6ff40 ease=-1.0][color=#d8e6ff]%s[/color][/pulse][/wave]",
        "[wave amp=16.0 freq=4.0 connected=1][color=#ffa24a]%s[/color][/wave]",
        "[rainbow freq=0.6 sat=0.6 val=1.0][wave amp=14.0 freq=6.0 connected=1]%s[/wave][/rainbow]",
    };
    const int position = position_of(ENTRANCES, id);
    if (position <= 0) return {};
    const std::string words = look_up(ENTRANCE_LINES[position]);
    const size_t blank = words.find(' ');
    const Markup sign = LanguageStore::wrap_emoji({words.substr(0, blank)});
    const std::string line = sign.code + fmt(words.substr(blank), fmt("[color=#%s]%s[/color]", accent_hex, nick.code));
    const std::string size = font_px < 0 ? std::string(ENTRANCE_SIZE) : std::to_string(font_px);
    return {fmt("[font_size=%s][b]%s[/b][/font_size]", size, fmt(EFFECTS[position], line))};
}

const Picture& CosmeticStore::material(int image, int px) {
    auto found = _materials.find({image, px});
    if (found != _materials.end()) return found->second;
    auto source = _material_sources.find(image);
    if (source == _material_sources.end()) {
        const std::string path =
            fmt("assets/images/skins/%s%s.png", MATERIALS[image / 2], image % 2 ? "_spec" : "_tint");
        source = _material_sources.emplace(image, load_pixels(path)).first;
    }
    return _materials[{image, px}] = source->second ? Picture(source->second.scaled(px, px)) : Picture();
}
