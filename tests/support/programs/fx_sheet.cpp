// Draws sheets to look at: fx_sheet FOLDER. garbage.png, finishers.png, arcs.png, backdrops.png, specials.png: each
// style at several moments. wells.png: garbage, specials and backdrops in real wells of several themes and skins.
#include "platform/controls/controls.h"
#include "support/services.h"
#include "support/sheet.h"
#include "ui/field/attack_fx.h"
#include "ui/field/board_view.h"
#include "ui/field/garbage_brand.h"
#include "ui/field/ko_finisher.h"
#include "ui/field/special_icons.h"
#include "ui/field/special_tex.h"
#include "ui/field/well_backdrop.h"

namespace {
constexpr int COLS = Protocol::FIELD_WIDTH, ROWS = Protocol::FIELD_HEIGHT;

void draw_sheet(Vec2 size, const std::string& path, const std::function<void(Canvas&)>& draw) {
    PlainScreen screen(size);
    scene.root().add<Drawing>([&](Canvas& c) {
        c.fill({{}, size}, Palette->BG_DEEP);
        draw(c);
    });
    screen.frame();
    save(screen.picture(), path);
}
void label(Canvas& c, Vec2 at, std::string_view text) { c.text(at, text, {.size = 14, .color = Palette->TEXT_BRIGHT}); }

Field stack() {   // a field that is about to be lost
    Field field{};
    Random random(3);
    for (int row = 5; row < ROWS; ++row)
        for (int col = 0, gap = random.range(0, COLS - 1); col < COLS; ++col)
            if (col != gap && random.range(0, 21 - row) < 12)
                field[size_t(row * COLS + col)] =
                    uint8_t(random.range(0, 40) ? random.range(1, 5) : random.range(6, 21));
    return field;
}
void draw_block(Canvas& c, Rect r, int value) {
    if (value >= 6) return SpecialTex::draw(c, r, value);
    const Color base = Palette->block_color(value);
    c.fill(r, base.darker(0.25f));
    c.fill({r.x, r.y, r.w, r.h * 0.45f}, base.alpha(0.7f));
    c.outline(r.grown(-0.5f), base.lighter(0.35f));
}
void draw_field(Canvas& c, Vec2 at, float cell, const Field& field, int from_row = 0) {
    for (int i = from_row * COLS; i < COLS * ROWS; ++i)
        if (field[size_t(i)])
            draw_block(c, {at + Vec2{float(i % COLS), float(i / COLS)} * cell, {cell - 1, cell - 1}}, field[size_t(i)]);
}

void draw_garbage(Canvas& c) {
    float y = 8;
    for (const auto& styles : {std::span<const std::string_view>(GARBAGE_STYLE_IDS).subspan(1),
             std::span<const std::string_view>(EPISODE_STYLES)})
        for (const auto style : styles) {
            label(c, {8, y + 40}, style);
            float x = 90;
            for (const float cell : {28.f, 28.f, 28.f, 13.f, 48.f}) {
                const int rows = cell > 40 ? 1 : 2, across = cell > 40 ? 4 : 11;
                const double seconds = 100 + double(x) / 200;
                for (int i = 0; i < across * rows; ++i) {
                    const int seed = (20 + i / across) * COLS + i % across;
                    const Rect r{x + float(i % across) * cell, y + float(i / across) * cell, cell - 1, cell - 1};
                    if (i % across == 4) continue;
                    if (i == 2) {
                        draw_block(c, r, 3);
                        continue;
                    }
                    GarbageBrand::draw_cell(c, r, style, 1, seed);
                    GarbageBrand::overlay(c, r, style, seconds, seed);
                }
                x += cell * float(across) + 12;
            }
            y += 66;
        }
}

void draw_finishers(Canvas& c, float cell, std::initializer_list<float> moments) {
    const Field field = stack();
    float y = 24;
    for (size_t i = 1; i < std::size(CosmeticStore::FINISHERS); ++i) {
        const auto id = CosmeticStore::FINISHERS[i].id;
        float x = 8, before = 0;
        auto state = KoFinisher::make(id, field, "Rival", Palette->NEON_MAGENTA);
        for (const float seconds : moments) {
            KoFinisher::step(state, seconds - before);
            before = seconds;
            label(c, {x, y - 6}, std::string(id) + " " + std::to_string(seconds).substr(0, 4));
            draw_field(c, {x, y}, cell, field);
            KoFinisher::draw(c, state, {x, y}, cell);
            x += COLS * cell + 8;
        }
        y += ROWS * cell + 26;
    }
}

void draw_arcs(const std::string& path) {
    constexpr Vec2 TILE{500, 210};
    PlainScreen screen({TILE.x * 3, TILE.y * 6});
    scene.root().add<Panel>(Box{.fill = Palette->BG_DEEP});
    auto& fx = scene.root().add<AttackFx>();
    screen.frame();
    // Arcs fly for the same time, so those that are to be further on are launched earlier.
    struct {
        float seconds;
        int count;
        bool identify;
    } moments[] = {{0.62f, 6, true}, {0.45f, 4, false}, {0.3f, 0, true}};
    float now = 0;
    for (int column = 0; column < 3; ++column) {
        const auto& moment = moments[column];
        while (now < 0.75f - moment.seconds - 0.001f) screen.frame(), now += 1 / 60.f;
        for (int row = 0; row < 6; ++row) {
            const Vec2 at{TILE.x * float(column), TILE.y * float(row)};
            const Color color = PaletteStore::arc_player_color(row + 1);
            fx.launch(at + Vec2{30, 170}, at + Vec2{420, 150}, color, CosmeticStore::ARCS[row].id, moment.count,
                moment.identify);
        }
    }
    while (now < 0.75f) screen.frame(), now += 1 / 60.f;
    save(screen.picture(), path);
}

void draw_backdrops(Canvas& c) {
    const Field field = stack();
    float y = 24;
    for (const char* theme : {"Synthwave", "Classic", "Retro"}) {
        Palette->apply_theme(theme);
        float x = 8;
        for (size_t i = 1; i < std::size(CosmeticStore::WELL_STYLES); ++i)
            for (const bool lite : {false, true}) {
                const float cell = lite ? 10 : 18;
                const Rect r{x, y, cell * COLS, cell * ROWS};
                label(c, {x, y - 6}, CosmeticStore::WELL_STYLES[i].id);
                c.fill(r, Palette->BG_DEEP.darker(0.3f));
                if (!Palette->field_bg.empty()) c.picture(load_picture(Palette->field_bg), r, {1, 1, 1, 0.5f});
                WellBackdrop::draw(c, r, CosmeticStore::WELL_STYLES[i].id, 100.3, cell, lite);
                c.outline(r, Palette->NEON_CYAN.alpha(0.6f));
                draw_field(c, r.at(), cell, field, 18);
                x += r.w + 10;
            }
        y += 18 * ROWS + 28;
    }
    Palette->apply_theme("Synthwave");
}

void draw_specials(Canvas& c) {
    float y = 10;
    for (const char* theme : {"Synthwave", "Classic", "Paper"}) {
        Palette->apply_theme(theme);
        for (const float cell : {14.f, 20.f, 26.f, 31.f, 48.f}) {
            for (int code = 6; code <= 21; ++code)
                SpecialTex::draw(c, {10 + float(code - 6) * (cell + 2), y, cell, cell}, code);
            y += cell + 6;
        }
    }
    Palette->apply_theme("Synthwave");
    y = 10;
    for (int code = 6; code <= 28; ++code) {
        const float x = 840 + float((code - 6) / 12) * 200;
        if (code == 18) y = 10;
        SpecialIcons::draw_icon(c, {x, y, 40, 40}, code, Palette->block_color(code));
        SpecialIcons::draw_icon(c, {x + 44, y + 10, 20, 20}, code, Palette->TEXT_BRIGHT);
        label(c, {x + 72, y + 25}, SpecialIcons::short_name(code));
        y += 44;
    }
    for (int code = 22; code <= 29; ++code) SpecialIcons::draw_capsule(c, {60 + float(code - 22) * 50, 560}, 26, code);
}

void draw_wells(const std::string& path) {   // every row but the upper ones is garbage of another style
    constexpr struct {
        const char *theme, *skin, *backdrop;
    } WELLS[] = {{"Synthwave", "default", "synthwave"}, {"Emerald", "glass", "matrix"}, {"Ukiyo-e", "paper", "none"},
        {"Classic", "default", "starfield"}, {"Cosmos", "crystal", "starfield"}, {"Retro", "default", "soundwave"},
        {"Paper", "rounded", "soundwave"}, {"Crimson", "magma", "none"}};
    constexpr Vec2 SIZE{360, 620};
    constexpr int LINE = 4;
    Pixels all(int(SIZE.x) * LINE, int(SIZE.y) * 2);
    for (int i = 0; i < int(std::size(WELLS)); ++i) {
        Palette->apply_theme(WELLS[i].theme);
        Settings->cos_block = WELLS[i].skin;
        Settings->cos_well = WELLS[i].backdrop;
        PlainScreen screen(SIZE);
        Game.start();
        Game->start_local_game();
        screen.advance_ms(3000);
        Game->field = stack();
        for (int cell = COLS * 9; cell < COLS * ROWS; ++cell) {
            const int row = cell / COLS - 9;
            Game->garbage[size_t(cell)] = uint8_t(!Game->field[size_t(cell)] ? 0
                                                  : row < 3                  ? 1
                                                  : row < 7                  ? row - 1
                                                                             : 94 + row);
        }
        scene.root().add<Panel>(Box{.fill = Palette->BG_DEEP});
        scene.root().add<BoardView>();
        screen.advance_ms(700);
        const Pixels well = screen.picture();
        const int left = i % LINE * well.width, top = i / LINE * well.height;
        for (int y = 0; y < well.height; ++y)
            for (int x = 0; x < well.width; ++x) all.set(left + x, top + y, well.at(x, y));
        scene.root().clear();
        screen.frame();
        Game.stop();
    }
    save(all, path);
}
}   // namespace

int main(int count, char** arguments) {
    const std::string folder = count > 1 ? arguments[1] : ".";
    const GameServices services;
    draw_sheet({1280, 610}, folder + "/garbage.png", draw_garbage);
    draw_sheet({1330, 1590}, folder + "/finishers.png",
        [](Canvas& c) { draw_finishers(c, 13, {0.04f, 0.2f, 0.4f, 0.6f, 0.9f, 1.2f, 1.5f, 1.7f}); });
    draw_sheet(
        {1020, 3000}, folder + "/finishers_large.png", [](Canvas& c) { draw_finishers(c, 26, {0.15f, 0.45f, 0.8f}); });
    draw_arcs(folder + "/arcs.png");
    draw_sheet({1430, 1290}, folder + "/backdrops.png", draw_backdrops);
    draw_sheet({1240, 600}, folder + "/specials.png", draw_specials);
    draw_wells(folder + "/wells.png");
}
