// Draws sheets to look at: style_sheet FOLDER [SHEET]. Each style of clears, drops, settling, new pieces, ghosts and
// frames in real wells of several themes and skins, at three moments; events.png: what happens to a well; previews.png:
// as pickers show them.
#include "platform/controls/controls.h"
#include "support/services.h"
#include "support/sheet.h"
#include "ui/field/board_view.h"
#include "ui/field/cosmetic_preview.h"

namespace {
struct Looks {
    const char *theme, *skin;
};
constexpr Looks WELLS[] = {{"Synthwave", "default"}, {"Classic", "default"}, {"Emerald", "rounded"}};
constexpr int MOMENTS = 3;
constexpr Vec2 SIZE{260, 460};   // of a well with its frame and title

void copy(const Pixels& from, Rect part, Pixels& to, int left, int top) {
    for (int y = 0; y < int(part.h); ++y)
        for (int x = 0; x < int(part.w); ++x) to.set(left + x, top + y, from.at(int(part.x) + x, int(part.y) + y));
}
struct Well : PlainScreen {
    explicit Well(Looks looks) : PlainScreen(SIZE) {
        Palette->apply_theme(looks.theme);
        Settings->cos_block = looks.skin;
        Game.stop();   // a round of its own for each
        Game.start();
        Game->round_seed = 5;
        Game->start_local_game();
        Game->lesson.no_gravity = true;
        advance_ms(3000);
        Random random(3);
        Game->field = {};
        for (int row = 16; row <= 22; ++row)
            for (int col = 1, gap = random.range(1, 12); col <= 12; ++col)
                if (col != gap && random.range(0, 22 - row) < 4)
                    Game->field[size_t(Protocol::idx(col, row))] = uint8_t(random.range(1, 5));
        Game->active = {1, 0, 5, 4, {}};
        scene.root().add<Panel>(Box{.fill = Palette->BG_DEEP});
        view = &scene.root().add<BoardView>();
        advance_ms(500);
    }
    ~Well() override {
        scene.root().clear();
        frame();
    }
    BoardView* view;
};

struct Case {
    std::string name;
    std::function<void(BoardView&)> begin;
};
// A line for each case; in it the wells one after the other, each at three moments. `part` of the well is shown.
void draw_sheet(
    const std::string& path, const std::vector<Case>& cases, std::array<float, MOMENTS> moments, Rect part) {
    const int across = int(part.w) + 4, down = int(part.h) + 4;
    Pixels all(across * MOMENTS * int(std::size(WELLS)), down * int(cases.size()));
    int left = 0;
    for (const Looks& looks : WELLS) {
        for (size_t i = 0; i < cases.size(); ++i) {
            Well well(looks);
            cases[i].begin(*well.view);
            float now = 0;
            for (int moment = 0; moment < MOMENTS; ++moment) {
                for (; now < moments[size_t(moment)]; now += 1 / 60.f) well.frame();
                copy(well.picture(), part, all, left + moment * across, int(i) * down);
            }
        }
        left += across * MOMENTS;
    }
    save(all, path);
}
template <size_t N>
std::vector<Case> styles(const Cosmetic (&list)[N], std::string& setting, const std::function<void()>& event) {
    std::vector<Case> cases;
    for (const Cosmetic& style : list)
        cases.push_back({std::string(style.id), [&setting, event, id = std::string(style.id)](BoardView&) {
                             setting = id;
                             event();
                         }});
    return cases;
}

const FieldCells PIECE{{5, 15, 2}, {6, 15, 2}, {7, 15, 2}, {6, 14, 2}};
void put_piece() {
    for (const FieldCell& cell : PIECE) Game->field[size_t(Protocol::idx(cell.col, cell.row))] = uint8_t(cell.v);
}

void draw_events(const std::string& path) {
    std::vector<Case> cases;
    for (int code = 6; code <= 18; ++code)
        cases.push_back({"special", [code](BoardView&) { Game->special_event.emit(code, true); }});
    const auto fall = [](int col, int row) { Game->active = {1, 0, col, row, {}}; };
    cases.push_back({"quad", [](BoardView&) { Game->lines_event.emit(4, {19, 20, 21, 22}); }});
    cases.push_back({"combo", [](BoardView&) { Game->clear_notice.emit("3× COMBO", "combo", 3); }});
    cases.push_back({"b2b", [](BoardView&) { Game->clear_notice.emit("BACK-TO-BACK ×4", "b2b", 6); }});
    cases.push_back({"all clear", [](BoardView&) { Game->clear_notice.emit("ALL CLEAR", "allclear", 9); }});
    cases.push_back({"level", [](BoardView&) { Game->level_changed.emit(7); }});
    cases.push_back({"garbage", [](BoardView&) { Game->garbage_added.emit(4); }});
    cases.push_back({"telegraph", [](BoardView&) { Game->trial.column_marked.emit(4, 600); }});
    cases.push_back({"hint", [](BoardView&) { Game->lesson.hint.emit(true, 12, 4); }});
    cases.push_back({"emote", [](BoardView& view) { view.emote("😎"); }});
    cases.push_back({"left", [=](BoardView&) { fall(0, 9), Game->move_blocked.emit(-1, 0); }});
    cases.push_back({"right", [=](BoardView&) { fall(9, 9), Game->move_blocked.emit(1, 0); }});
    cases.push_back(
        {"floor", [=](BoardView&) { fall(6, 21), Game->move_blocked.emit(0, 1), Game->piece_kicked.emit(1, 0); }});
    cases.push_back({"places to tap", [](BoardView&) {
                         Settings->touch_scheme = 3;
                         Game->assist.slots = {{0, 0, 14}, {0, 5, 12}, {1, 9, 12}};
                     }});
    const size_t half = cases.size() / 2;
    draw_sheet(path + "1.png", {cases.begin(), cases.begin() + int(half)}, {0.05f, 0.2f, 0.4f}, {{}, SIZE});
    draw_sheet(path + "2.png", {cases.begin() + int(half), cases.end()}, {0.05f, 0.2f, 0.4f}, {{}, SIZE});
}

void draw_previews(const std::string& path) {
    const std::pair<const char*, CosmeticList> categories[] = {{"block_skin", CosmeticStore::BLOCK_SKINS},
        {"field_frame", CosmeticStore::FRAMES}, {"clear_fx", CosmeticStore::CLEAR_FX},
        {"drop_style", CosmeticStore::DROP_STYLES}, {"lock_style", CosmeticStore::LOCK_STYLES},
        {"ghost_style", CosmeticStore::GHOST_STYLES}, {"spawn_style", CosmeticStore::SPAWN_STYLES}};
    constexpr float WIDTH = 180, HEIGHT = 124;
    Palette->apply_theme("Synthwave");
    Settings->cos_block = "default";
    PlainScreen screen({WIDTH * 10, HEIGHT * 10});
    scene.root().add<Panel>(Box{.fill = Palette->BG_DEEP});
    float top = 0;
    const auto add = [&](float left, const char* category, std::string_view option) {
        auto& preview = scene.root().add<CosmeticPreview>();
        preview.set_min_size({});
        preview.set_rect({left, top, WIDTH - 6, HEIGHT - 6});
        preview.configure(category, std::string(option));
    };
    for (const auto& [category, options] : categories) {
        for (size_t i = 0; i < options.size(); ++i) {
            if (i && i % 10 == 0) top += HEIGHT;
            add(float(i % 10) * WIDTH, category, options[i].id);
        }
        top += HEIGHT;
    }
    add(0, "win_flourish", "on");
    add(WIDTH, "death_field", "random");
    add(WIDTH * 2, "death_field", "preset:heart");
    add(WIDTH * 3, "unknown", "");
    int shot = 0;
    for (const int ms : {60, 90, 200}) {
        screen.advance_ms(ms);
        save(screen.picture(), path + std::to_string(++shot) + ".png");
    }
    scene.root().clear();
    screen.frame();
}
}   // namespace

int main(int count, char** arguments) {
    const std::string folder = count > 1 ? arguments[1] : ".", only = count > 2 ? arguments[2] : "";
    const GameServices services;
    Settings->screen_shake = false;   // so that all tiles lie alike
    Settings->special_glow = false;
    const auto wanted = [&](const char* name) { return only.empty() || only == name; };
    const auto path = [&](const char* name) { return folder + "/" + name + ".png"; };
    const Rect lower{0, 290, SIZE.x, 170}, upper{0, 80, SIZE.x, 110};
    if (wanted("clears"))
        draw_sheet(path("clears"),
            styles(CosmeticStore::CLEAR_FX, Settings->cos_clear_fx,
                [] {
                    Settings->fx_cascade = false;
                    Game->lines_event.emit(2, {18, 20});
                }),
            {0.05f, 0.2f, 0.35f}, lower);
    Settings->cos_clear_fx = "default";
    if (wanted("drops"))
        draw_sheet(path("drops"),
            styles(CosmeticStore::DROP_STYLES, Settings->cos_drop_style,
                [] {
                    put_piece();
                    Game->hard_dropped.emit(PIECE, 9);
                }),
            {0.03f, 0.15f, 0.28f}, {0, 60, SIZE.x, 280});
    if (wanted("settles"))
        draw_sheet(path("settles"),
            styles(CosmeticStore::LOCK_STYLES, Settings->cos_lock_style,
                [] {
                    put_piece();
                    Game->piece_settled.emit(PIECE);
                }),
            {0.03f, 0.08f, 0.13f}, lower);
    if (wanted("spawns"))
        draw_sheet(path("spawns"),
            styles(CosmeticStore::SPAWN_STYLES, Settings->cos_spawn_style, [] { Game->piece_spawned.emit(); }),
            {0.03f, 0.09f, 0.15f}, upper);
    if (wanted("ghosts"))
        draw_sheet(path("ghosts"), styles(CosmeticStore::GHOST_STYLES, Settings->cos_ghost_style, [] {}),
            {0.03f, 0.1f, 0.2f}, {0, 80, SIZE.x, 280});
    Settings->cos_ghost_style = "default";
    if (wanted("frames"))
        draw_sheet(
            path("frames"), styles(CosmeticStore::FRAMES, Settings->cos_frame, [] {}), {0.03f, 0.6f, 1.2f}, {{}, SIZE});
    Settings->cos_frame = "none";
    if (wanted("events")) draw_events(folder + "/events");
    if (wanted("previews")) draw_previews(folder + "/previews");
}
