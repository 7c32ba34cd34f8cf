// Draws sheets to look at: well_sheet FOLDER [THEME…]. states.png: all that can lie over the player's field; ball.png:
// ball mode; skins.png: a played field in every block skin; themes.png: in every theme, or only in those named.
#include "core/looks.h"
#include "core/themes.h"
#include "platform/controls/controls.h"
#include "support/services.h"
#include "support/sheet.h"
#include "ui/field/board_view.h"
#include <cstring>

namespace {
constexpr Vec2 TILE{340, 620};
constexpr std::string_view STACK[] = {".1........2.", "11..3....42.", "1a.33.b..445", "3o.31155.4p5", "2233h1515c55",
    "22k3355114s4", "2qz.3d511r44", "1l2y3.w5n554", ".22334455112"};

struct Stage : PlainScreen {
    BoardView* well;
    Stage() : PlainScreen(TILE) {
        Game.stop();   // a round of its own for each tile
        Net.start();
        Game.start();
        Control& root = scene.root();
        root.set_skin(ui_skin());
        root.add<PictureBox>(load_picture(Palette->backdrop), Fit::cover).set_tint(Palette->backdrop_tint);
        well = &root.add<BoardView>();
        well->set_margin({10, 0, 10, 12});
        Game->round_seed = 7;
        Game->start_local_game();
        frames(5);
        fill();
        Game->active = {1, 0, 4, 3, {}};
        frames(8);
    }
    ~Stage() override {
        scene.root().clear();
        Headless::frame();
    }
    void frames(int count) {
        for (int i = 0; i < count; ++i) frame();
    }
    static void fill() {
        size_t at = Game->field.size() - std::size(STACK) * BoardView::W;
        for (const std::string_view row : STACK)
            for (const char c : row)
                Game->field[at++] = uint8_t(c == '.' ? 0 : c <= '5' ? c - '0' : Protocol::spec_to_num({&c, 1}));
        Game->our_field_changed.emit();
    }
};

class Sheet {
public:
    void add(const Pixels& tile) { _tiles.push_back(tile); }
    void save(const std::string& path) const {
        constexpr int ACROSS = 5;
        const int w = _tiles.front().width, h = _tiles.front().height, count = int(_tiles.size());
        Pixels all(w * std::min(count, ACROSS), h * ((count + ACROSS - 1) / ACROSS));
        for (int i = 0; i < count; ++i)
            for (int y = 0; y < h; ++y)
                std::memcpy(&all.rgba[size_t((i / ACROSS * h + y) * all.width + i % ACROSS * w) * 4],
                    &_tiles[size_t(i)].rgba[size_t(y * w) * 4], size_t(w) * 4);
        ::save(all, path);
    }

private:
    std::vector<Pixels> _tiles;
};

void out(Stage& stage, int frames) {   // the player comes third of five
    for (const int slot : {2, 3, 4, 5}) Net->players[slot] = {.nick = "P"}, Game->opp_fields[slot] = {};
    std::string cells = CosmeticStore::preset_cells("heart");
    std::transform(cells.begin(), cells.end(), Game->field.begin(), [](char c) { return uint8_t(c - '0'); });
    Game->active = {};
    Game->dead = true;
    Game->player_died.emit();
    stage.frames(frames);
}

void draw_states(const std::string& path) {
    const std::function<void(Stage&)> states[] = {
        [](Stage& s) { Game->apply_special_local(18, 0), s.frames(50); },
        [](Stage& s) { Game->apply_special_local(20, 0), s.frames(50); },
        [](Stage&) { Game->targets.cycle(1); },
        [](Stage& s) { Game->set_paused(true), s.well->redraw(); },
        [](Stage& s) { Game->special_lost.emit(6), s.frames(12); },
        [](Stage& s) {   // high up: danger
            for (int i = 0; i < 100; i += 12) Game->field[size_t(i + 5 + 12)] = 4;
            s.frames(60);
        },
        [](Stage& s) {   // every look of garbage
            Settings->mono_garbage = true;
            for (int row = 0; row < 9; ++row)
                std::fill_n(&Game->garbage[size_t((21 - row) * 12)], 12, uint8_t(row < 5 ? row + 1 : 96 + row));
            s.frames(30);
        },
        [](Stage& s) { Settings->next_in_well = true, Game->active.row = 9, s.frames(2); },
        [](Stage& s) { out(s, 70); },
        [](Stage& s) { out(s, 170); },
        [](Stage& s) { out(s, 270); },
    };
    Sheet sheet;
    for (const auto& state : states) {
        const SettingsValues before = *Settings.operator->();
        Stage stage;
        state(stage);
        stage.frames(4);
        sheet.add(stage.picture());
        static_cast<SettingsValues&>(*Settings.operator->()) = before;
    }
    sheet.save(path);
}

void draw_ball_mode(const std::string& path) {
    const std::function<void()> moments[] = {
        [] {},
        [] {
            Game->orbit.balls = {{5.3f, 9.2f, 3, -6}, {9, 12, -3, -6}},
            Game->orbit.caps = {{3, 5, 22}, {7.5f, 7, 24}, {10, 3, 27}}, Game->orbit.shots = 3;
        },
        [] {
            Game->orbit.balls = {{5.3f, 9.2f, 3, -6}}, Game->orbit.bullets = {{5.5f, 8}, {5.5f, 11}},
            Game->laser_fired.emit(8);
        },
    };
    Sheet sheet;
    for (const auto& moment : moments) {
        Stage stage;
        Game->orbit.on = true;
        moment();
        stage.frames(2);
        sheet.add(stage.picture());
    }
    sheet.save(path);
}
}

int main(int count, char** words) {
    const std::string folder = count > 1 ? words[1] : ".";
    const GameServices services;
    Settings->nick = "NOVA";

    std::vector<std::string> themes(words + std::min(count, 2), words + count);
    if (themes.empty()) {
        draw_states(folder + "/states.png");
        draw_ball_mode(folder + "/ball.png");
        Sheet skins;
        for (const auto& [id, name] : CosmeticStore::BLOCK_SKINS) {
            Settings->cos_block = id;
            skins.add(Stage().picture());
        }
        skins.save(folder + "/skins.png");
        Settings->cos_block = "default";
        for (const auto& theme : THEMES) themes.emplace_back(theme.name);
    }
    Sheet sheet;
    for (const std::string& theme : themes) {
        Palette->apply_theme(theme);
        sheet.add(Stage().picture());
    }
    sheet.save(folder + "/themes.png");
}
