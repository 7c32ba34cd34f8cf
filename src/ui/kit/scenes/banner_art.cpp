#include "ui/kit/scenes/banner_art.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "platform/system/files.h"

void BannerArt::draw_cover(Canvas& canvas, const Picture& picture, Rect to, Color tint) {
    if (!picture || to.w <= 0 || to.h <= 0) return;
    const Vec2 size = picture.size();
    const float k = std::max(to.w / size.x, to.h / size.y);
    const Vec2 seen{to.w / k, to.h / k};
    canvas.picture(picture.part(Rect((size - seen) * 0.5f, seen)), to, tint);
}

PictureBox* BannerArt::add_to(Control& card, std::string_view id) {
    const std::string path = CosmeticStore::banner_file(id);
    if (path.empty() || !file_exists(path)) return nullptr;
    auto& banner = card.add<PictureBox>(load_soon(path), Fit::cover);
    // A shade in the card's colour keeps the texts legible in every theme
    auto& shade = banner.add<Drawing>([](Canvas& canvas) {
        const auto [w, h] = canvas.size();
        const Color ground = Palette->BG_PANEL.alpha(0.94f), thin = Palette->BG_PANEL.alpha(0.15f);
        const float middle = 0.45f * w;
        canvas.polygon(std::array<Vec2, 4>{{{0, 0}, {middle, 0}, {middle, h}, {0, h}}}, ground);
        canvas.polygon(
            std::array<Vec2, 4>{{{middle, 0}, {w, 0}, {w, h}, {middle, h}}}, std::array{ground, thin, thin, ground});
    });
    for (Control* part : std::initializer_list<Control*>{&banner, &shade}) part->set_pointer(Pointer::ignore);
    banner.set_clip(true);
    return &banner;
}
