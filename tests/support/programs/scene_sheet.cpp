// Draws what lies behind the screens, to look at: scene_sheet FOLDER [THEME] [WIDTHxHEIGHT]. Each theme at three
// moments; then the floating pieces, the spectra, the shimmer of cards and the ceremony of a new rank.
#include "base/clock.h"
#include "core/themes.h"
#include "platform/controls/controls.h"
#include "support/services.h"
#include "support/sheet.h"
#include "ui/kit/scenes/audio_viz.h"
#include "ui/kit/scenes/backdrop.h"
#include "ui/kit/scenes/banner_art.h"
#include "ui/kit/scenes/card_shimmer.h"
#include "ui/kit/scenes/crest_evolve.h"
#include "ui/kit/scenes/floating_pieces.h"
#include "ui/kit/scenes/menu_logo.h"

namespace {
struct Screen : Headless {
    // As on phones
    explicit Screen(Vec2 size) : Headless(size) { scene.set_content_scale(size.y > size.x ? 1.9f : 1); }
    ~Screen() override {
        scene.root().clear();
        frame();
    }
    void shots(const std::string& path, std::initializer_list<int> moments) {
        int now = 0, number = 0;
        for (const int ms : moments) {
            advance_ms(ms - std::exchange(now, ms));
            save(picture(), path + std::to_string(++number) + ".png");
        }
    }
};

void draw_theme(const std::string& folder, std::string_view theme, Vec2 size) {
    Palette->apply_theme(theme);
    Screen screen(size);
    auto& panel = scene.root().add();
    const Backdrop backdrop(panel);
    panel.add<MenuLogo>().anchor({0.25f, 0.05f, 0.5f, 0.2f});
    const std::string name = folder + "/" + std::string(theme) + "_" + std::to_string(int(size.x)) + "_";
    screen.shots(name, {2500, 4100, 9000});
    Game->lines_event.emit(4, {19, 20, 21, 22});
    screen.shots(name + "clear", {50});
}

void draw_pieces(const std::string& folder, Vec2 size) {
    Palette->apply_theme("Synthwave");
    Screen screen(size);
    const Backdrop backdrop(scene.root().add());
    auto& pieces = scene.root().add<FloatingPieces>();
    screen.advance_ms(5500);
    const auto& nearest = pieces.pieces().back();
    pieces.try_pop(nearest.pos);
    screen.shots(folder + "/pieces", {120, 400, 1500});
}

void draw_spectra(const std::string& folder) {
    std::vector<int16_t> noise;
    Random random(3);
    float low = 0;
    for (int i = 0; i < 44100 * 3; ++i)
        noise.push_back(int16_t(12000 * (low += (random.real(-1, 1) - low) * 0.1f) + 3000 * random.real(-1, 1)));
    Player player;
    player.set_bus(Audio->music);
    player.loop(Sound(noise));
    Screen screen({1280, 860});
    scene.root().add<Panel>(Box{.fill = Palette->BG_DEEP});
    auto& grid = scene.root().add<Grid>(3, Vec2{20, 20});
    for (const Cosmetic& style : CosmeticStore::EQ_STYLES) {
        auto& viz = grid.add<AudioViz>();
        viz.set_min_size({400, 200});
        viz.alpha = 0.6f;
        viz.height_frac = 0.85f;
        viz.set_style(std::string(style.id));
    }
    screen.shots(folder + "/spectra", {1500, 1900});
}

void draw_cards(const std::string& folder) {
    Screen screen({1280, 860});
    scene.root().add<Panel>(Box{.fill = Palette->BG_DEEP});
    auto& grid = scene.root().add<Grid>(3, Vec2{20, 20});
    std::vector<CardShimmer*> lights;
    for (int i = 0; i < 9; ++i) {
        auto& card =
            grid.add<Panel>(Box{.fill = Palette->BG_PANEL, .edge = Palette->NEON_CYAN, .radius = 6, .border = 1});
        card.set_min_size({400, 130});
        BannerArt::add_to(card, CosmeticStore::BANNERS[i].id);
        lights.push_back(&card.add<CardShimmer>());
    }
    lights[1]->col = Color().alpha(0.4f);
    lights[1]->set_active(true);
    screen.frame();
    for (CardShimmer* light : lights) light->sweep_global({now_ms(), -200, 2000, 1.2f, 260, 0.9f, Color().alpha(0.4f)});
    screen.shots(folder + "/cards", {350, 600, 900});
}

void draw_ceremony(const std::string& folder, Vec2 size) {
    Screen screen(size);
    const Backdrop backdrop(scene.root().add());
    scene.root().add<CrestEvolve>(5, 6, 1840);
    screen.shots(folder + "/rank", {400, 750, 900, 1200, 2200, 4000});
}
}   // namespace

int main(int count, char** arguments) {
    const std::string folder = count > 1 ? arguments[1] : ".", only = count > 2 ? arguments[2] : "";
    Vec2 size{1280, 860};
    if (count > 3) std::sscanf(arguments[3], "%fx%f", &size.x, &size.y);
    const GameServices services;
    for (const Theme& theme : THEMES)
        if (only.empty() || only == theme.name) draw_theme(folder, theme.name, size);
    if (only.empty() || only == "pieces") draw_pieces(folder, size);
    if (only.empty() || only == "spectra") draw_spectra(folder);
    if (only.empty() || only == "cards") draw_cards(folder);
    if (only.empty() || only == "rank") draw_ceremony(folder, size);
}
