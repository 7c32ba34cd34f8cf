#include "ui/kit/scenes/banner_art.h"
#include "core/cosmetics.h"

void BannerArt::draw_cover(Canvas& canvas, const Picture& picture, Rect to, Color tint) {
    if (!picture || to.w <= 0 || to.h <= 0) return;
    const Vec2 size = picture.size();
    const float k = std::max(to.w / size.x, to.h / size.y);
    const Vec2 seen{to.w / k, to.h / k};
    canvas.picture(picture.part(Rect((size - seen) * 0.5f, seen)), to, tint);
}

PictureBox* BannerArt::add_to(Control& card, std::string_view id) {
    const std::string path = CosmeticStore::banner_file(id);
    const Picture picture = path.empty() ? Picture() : load_picture(path);
    if (!picture) return nullptr;
    auto& banner = card.add<PictureBox>(picture, Fit::cover);
    auto& shade = banner.add<Drawing>([](Canvas& canvas) {
        const auto [w, h] = canvas.size();
        const Color top{0, 0, 0, 0.05f}, bottom{0, 0, 0, 0.72f};
        canvas.polygon(std::array<Vec2, 4>{{{0, 0}, {w, 0}, {w, h}, {0, h}}}, std::array{top, top, bottom, bottom});
    });
    for (Control* part : std::initializer_list<Control*>{&banner, &shade}) part->set_pointer(Pointer::ignore);
    banner.set_clip(true);
    return &banner;
}
