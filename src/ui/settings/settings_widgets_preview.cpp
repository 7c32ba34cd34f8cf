#include "core/palette.h"
#include "core/themes.h"
#include "platform/system/files.h"
#include "ui/field/attack_fx.h"
#include "ui/field/cosmetic_preview.h"
#include "ui/kit/chrome.h"
#include "ui/kit/scenes/audio_viz.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/chat_markup.h"
#include "ui/settings/look_preview.h"
#include "ui/settings/settings_widgets.h"

namespace {
constexpr Vec2 SIZE{268, 184};
constexpr Color GROUND{0.02f, 0.01f, 0.05f};   // dark in every theme

void preview_arc(Control& to, const std::string& style) {
    auto& box = to.add();
    box.set_min_size(SIZE);
    box.set_clip(true);
    auto& arcs = box.add<AttackFx>();
    every_ms(&arcs, 950, [&box, &arcs, style] {
        const Rect r = box.rect_in(scene.root());
        const auto at = [&](float x) { return r.at() + Vec2{x * r.w, 0.82f * r.h}; };
        if (r.w >= 8) arcs.launch(at(0.16f), at(0.84f), Palette->NEON_MAGENTA, style, 1, true);   // as in rounds
    });
}
void preview_name(Control& to, const std::string& style) {
    const Color cyan = Palette->NEON_CYAN;
    auto& name = to.add<RichText>(
        Markup{"[center]"} + name_markup("PlayerName", style, cyan.hex(), 26), Ink{.size = 26, .color = cyan});
    name.set_min_size({220, 40});
}
void preview_emblem(Control& to, const std::string& emblem) {
    const int at = std::max(0, position_of(CosmeticStore::EMBLEMS, emblem));
    const std::string glyph(CosmeticStore::EMBLEM_GLYPH[size_t(at)]);
    auto& label = to.add<Label>(glyph + (glyph.empty() ? "" : " ") + "PlayerName",
        Ink{.size = 30, .color = legible(Palette->NEON_YELLOW, GROUND)});
    label.set_min_size({210, 48});
    label.set_align(Align::center);
}
void preview_avatar(Control& to, const std::string& avatar) {
    auto& face = to.add<PictureBox>(load_soon(CosmeticStore::avatar_file(position_of(CosmeticStore::AVATARS, avatar))));
    face.set_min_size({104, 104});
}
void preview_face(Control& to, const std::string& style) { to.add<ChatAvatar>("PlayerName", 104.f, 0, style); }
void preview_spectrum(Control& to, const std::string& style) {
    auto& bars = to.add<AudioViz>();
    bars.set_min_size({SIZE.x, 90});
    bars.set_style(style);
    bars.height_frac = 0.85f;
    bars.alpha = 0.7f;
}
void preview_flourish(Control& to, const std::string& on) {
    if (on == "true") to.add<CosmeticPreview>().configure("win_flourish", "on");
    else
        to.add<Label>("No celebration", Ink{.size = 14, .color = legible(quiet_color(), GROUND)})
            .set_align(Align::center);
}

// The theme's picture, its logo and its blocks.
std::string first_present(std::initializer_list<std::string_view> paths) {
    for (const std::string_view path : paths)
        if (!path.empty() && file_exists(path)) return std::string(path);
    return {};
}
void preview_theme(Control& to, const std::string& name) {
    auto& card = to.add();
    card.set_min_size(SIZE);
    card.set_clip(true);
    if (name == "Classic") return void(window_preview(card, "Classic"));
    const bool random = name == "Random";
    const Theme* const known = find_theme(name);
    const Theme& theme = known ? *known : *find_theme("Synthwave");
    auto& picture = card.add<PictureBox>(
        load_soon(first_present({theme.preview, theme.backdrop, theme.field_bg, "assets/images/backdrop.jpg"})),
        Fit::cover);
    if (random) picture.set_own_tint({0.45f, 0.45f, 0.55f});
    if (!theme.logo_in_preview) {
        const PaletteStore::Logo logo = PaletteStore::logo_of(theme);
        auto& sign = card.add<PictureBox>(load_soon(logo.path));
        sign.anchor({0.12f, 0.08f, 0.76f, 0.44f});
        sign.set_own_tint(logo.tint);
    }
    if (random) {
        auto& sign = card.add<Label>(std::string("?"), Ink{.size = 40, .color = Palette->TEXT_BRIGHT});
        sign.set_align(Align::center, Align::end);
        return;
    }
    auto& blocks = card.add<Row>(5);
    blocks.place(Align::center, Align::end);
    blocks.set_margin({0, 0, 0, 18});
    for (const Color color : theme.blocks)
        blocks.add<Panel>(Box{.fill = color, .edge = color.lighter(0.35f), .radius = 3, .border = 2})
            .set_min_size({22, 22});
}

constexpr struct {
    std::string_view key;
    void (*make)(Control& to, const std::string& choice);
} PREVIEWS[] = {
    {"theme", preview_theme},
    {"cos_arc", preview_arc},
    {"cos_name_style", preview_name},
    {"cos_emblem", preview_emblem},
    {"cos_avatar", preview_avatar},
    {"chat_avatar_style", preview_face},
    {"cos_eq_style", preview_spectrum},
    {"cos_win_flourish", preview_flourish},
};
constexpr struct {
    std::string_view key;
    const char* category;
} IN_THE_WELL[] = {
    {"cos_block", "block_skin"},
    {"cos_frame", "field_frame"},
    {"cos_clear_fx", "clear_fx"},
    {"cos_drop_style", "drop_style"},
    {"cos_lock_style", "lock_style"},
    {"cos_ghost_style", "ghost_style"},
    {"cos_spawn_style", "spawn_style"},
};
}

bool cos_preview(Control& to, const std::string& key, const std::string& choice) {
    for (const auto& preview : PREVIEWS)
        if (preview.key == key) return preview.make(to, choice), true;
    for (const auto& [well_key, category] : IN_THE_WELL)
        if (well_key == key) return to.add<CosmeticPreview>().configure(category, choice), true;
    if (LookPreview::knows(key)) return to.add<LookPreview>(key, choice), true;
    return false;
}
bool has_preview(std::string_view key) {
    const auto is = [key](const auto& preview) { return preview.key == key; };
    return std::any_of(std::begin(PREVIEWS), std::end(PREVIEWS), is)
        || std::any_of(std::begin(IN_THE_WELL), std::end(IN_THE_WELL), is) || LookPreview::knows(key);
}
