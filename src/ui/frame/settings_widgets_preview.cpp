#include "core/i18n.h"
#include "core/palette.h"
#include "ui/field/attack_fx.h"
#include "ui/field/cosmetic_preview.h"
#include "ui/frame/decor.h"
#include "ui/frame/settings_widgets.h"

static void preview_arc(Control& to, const std::string& style) {
    auto& box = to.add();
    box.set_min_size({258, 150});
    box.set_clip(true);
    auto& arcs = box.add<AttackFx>();
    every_ms(&arcs, 950, [&box, &arcs, style] {
        const Rect r = box.rect_in(scene.root());
        const auto at = [&](float x) { return r.at() + Vec2{x * r.w, 0.82f * r.h}; };
        if (r.w >= 8) arcs.launch(at(0.16f), at(0.84f), Palette->NEON_MAGENTA, style);
    });
}
static void preview_name(Control& to, const std::string& style) {
    const Color cyan = Palette->NEON_CYAN;
    const Markup plain = style == "flip" ? flip_name("PlayerName", cyan, 26) : rich("%s", "PlayerName");
    auto& name = to.add<RichText>(Markup{"[center]"} + plain, Ink{.size = 26, .color = cyan});
    name.set_min_size({220, 40});
}
void cos_preview(Control& to, const std::string& category, const std::string& option) {
    if (category == "attack_arc") return preview_arc(to, option);
    if (category == "name_style") return preview_name(to, option);
    if (category == "emblem") {
        const int at = std::max(0, position_of(CosmeticStore::EMBLEMS, option));
        const std::string glyph(CosmeticStore::EMBLEM_GLYPH[size_t(at)]);
        auto& label = to.add<Label>(glyph + (glyph.empty() ? "" : " ") + "PlayerName", Ink{.size = 30, .color = Palette->NEON_YELLOW});
        label.set_min_size({210, 48});
        return label.set_align(Align::center);
    }
    if (category == "avatar") {
        auto& face = to.add<PictureBox>(load_soon(CosmeticStore::avatar_file(position_of(CosmeticStore::AVATARS, option))));
        return face.set_min_size({104, 104});
    }
    to.add<CosmeticPreview>().configure(category, option);
}
