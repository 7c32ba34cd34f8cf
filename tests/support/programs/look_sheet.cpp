// Draws sheets to look at: look_sheet FOLDER. themes1.png to themes3.png: real controls in every state and a well in
// each theme; parts_THEME.png: lists, dialogs, menus; skins.png, frames.png: the well in every block skin and frame
// round all fields.
#include "core/cosmetics.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/themes.h"
#include "platform/controls/controls.h"
#include "support/scratch_folder.h"
#include "support/sheet.h"
#include "ui/field/block_art.h"
#include "ui/kit/field_frame.h"

namespace {
constexpr int COLS = 10, ROWS = 20;
constexpr const char* WELL[ROWS] = {"..........", "...22.....", "....22....", "..........", "..........", "..........",
    "..........", "..........", "..........", "..........", "..........", "..........", "..........", "3.........",
    "333....4..", "1122.554..", "112255a44.", "4442233111", "45o.133122", "5551132442"};

enum State { rest, hover, pressed, focus, disabled, STATES };
constexpr const char* STATE_NAMES[] = {"READY", "hover", "pressed", "focus", "disabled"};

Look held(Look look, State state) {   // shows one state for good
    const Look::State all[] = {look.normal, look.hover, look.pressed, look.focus, look.disabled};
    const Look::State& shown = all[state];
    if (shown.box) look.normal.box = shown.box;
    if (shown.text) look.normal.text = shown.text;
    look.hover = look.pressed = {};
    return look;
}

void draw_cell(Canvas& c, Rect r, int value, const std::string& skin, int col, int row) {
    const Color base = Palette->block_color(value);
    if (Palette->block_style == "bevel") draw_classic_cell(c, r, value);
    else if (skin != "default" && value <= 5) draw_skin_cell(c, r, base, 1, skin, col, row, value);
    else if (Palette->block_style == "cosmic") draw_cosmic_cell(c, r, base, 1, col, row, true);
    else {
        c.fill(r.grown(1), base.alpha(0.2f));
        c.fill(r, base.darker(0.25f));
        c.fill({r.x, r.y, r.w, r.h * 0.45f}, base.alpha(0.7f));
        c.outline(r.grown(-0.5f), base.lighter(0.35f));
    }
}

void draw_well(Canvas& c, Rect field, const std::string& skin) {   // as many rows as fit, from the bottom
    const float side = field.w / COLS;
    const int first = std::max(0, ROWS - int(field.h / side));
    c.fill(field, Palette->BG_DEEP.alpha(0.9f));
    if (!Palette->field_bg.empty()) c.picture(load_picture(Palette->field_bg), field, {1, 1, 1, 0.5f});
    for (int i = 1; i < COLS; ++i)
        c.line({field.x + side * float(i), field.y}, {field.x + side * float(i), field.bottom()},
            Palette->GRID_LINE.alpha(0.18f));
    for (int row = first; row < ROWS; ++row)
        for (int col = 0; col < COLS; ++col) {
            const char cell = WELL[row][col];
            const Rect r{field.x + side * float(col) + 1, field.y + side * float(row - first) + 1, side - 2, side - 2};
            if (cell != '.') draw_cell(c, r, cell == 'a' ? 6 : cell == 'o' ? 14 : cell - '0', skin, col, row);
        }
}

void add_controls(Control& page) {
    auto& lines = page.add<Column>(10);
    const std::pair<Look, const char*> kinds[] = {{block_look(Palette->NEON_CYAN), "READY"},
        {glass_look(Palette->NEON_MAGENTA, true), "Start poll"}, {small_look(true), "JOIN"}};
    for (const auto& [look, name] : kinds) {
        auto& line = lines.add<Row>(10);
        for (int state = 0; state < STATES; ++state) {
            auto& button = line.add<Button>(std::string(state ? STATE_NAMES[state] : name));
            button.set_look(held(look, State(state)));
            button.set_disabled(state == disabled);
            button.expand();
        }
    }
    auto& line = lines.add<Row>(10);
    line.add<Label>(Palette->current_theme, Ink{.size = 17, .font = I18n->title_font(700)}).expand();
    line.add<TextField>("Find a room…").expand(1.4f);
    line.add<CheckBox>().set_on(true);
    line.add<CheckBox>();
    line.add<Choice>(std::vector<Item>{{.text = std::string("Choice")}});
    auto& pills = lines.add<Row>(6);
    const std::pair<const char*, Color> words[] = {{"SRS", Palette->NEON_CYAN}, {"Fast", Palette->NEON_YELLOW},
        {"FRIEND", Palette->NEON_PINK}, {"Ranked", Palette->NEON_PURPLE}, {"WAITING", good_color()},
        {"IN GAME", warn_color()}};
    for (const auto& [word, color] : words)
        pills.add<Panel>(pill_box(color))
            .add<Label>(std::string(word), Ink{.size = 13, .color = pill_ink(color), .font = I18n->title_font(600)});
    pills.add<Panel>(badge_box(Palette->NEON_PINK))
        .add<Label>(std::string("12"), Ink{.size = 11, .color = badge_ink(Palette->NEON_PINK)});
    auto& row = lines.add<Panel>(*row_look().focus.box).add<Row>(10);
    auto& names = row.add<Column>();
    names.add<Label>(std::string("Music"), Ink{.size = 14, .font = I18n->title_font(600)});
    names.add<Label>(std::string("A list row with the focus"), Ink{.size = 12, .color = quiet_color()});
    names.expand();
    auto& slider = row.add<Slider>(0.f, 1.f, 0.1f, 0.6f);
    slider.expand();
    auto& progress = row.add<Progress>(0.4f);
    progress.set_min_size({80, 8});
    progress.place(Align::fill, Align::center);
}

Control& add_tile(Control& parent, Vec2 size) {
    auto& tile = parent.add<Panel>(Box{.fill = Palette->BG_DEEP});
    tile.set_min_size(size);
    tile.set_skin(ui_skin());
    auto& backdrop = tile.add<PictureBox>(load_picture(Palette->backdrop), Fit::cover);
    backdrop.set_tint(Palette->backdrop_tint);
    backdrop.set_clip(true);
    tile.add<Panel>(Box{.fill = Palette->BG_PANEL});
    return tile;
}

void draw_themes(const std::string& folder) {
    for (size_t from = 0; from < THEMES.size(); from += 10) {
        Headless screen({1280, 1250});
        auto& grid = scene.root().add<Grid>(2);
        for (size_t i = from; i < std::min(from + 10, THEMES.size()); ++i) {
            Palette->apply_theme(THEMES[i].name);
            auto& row = add_tile(grid, {640, 250}).add<Row>(14);
            row.set_margin(12);
            auto& well = row.add<Drawing>([name = THEMES[i].name](Canvas& c) {
                Palette->apply_theme(name);
                draw_well(c, {0, 0, 112, 224}, "default");
            });
            well.set_min_size({112, 224});
            auto& controls = row.add<Control>();
            controls.expand();
            add_controls(controls);
        }
        screen.frame();
        screen.frame();
        save(screen.picture(), folder + "/themes" + std::to_string(from / 10 + 1) + ".png");
    }
}

void draw_parts(const std::string& path) {   // what opens over a screen, and lists
    Headless screen({1280, 860});
    auto& page = add_tile(scene.root(), {1280, 860});
    auto& columns = page.add<Row>(24);
    columns.set_margin(24);
    auto& left = columns.add<Column>(12);
    left.expand();
    for (const bool tabs : {true, false}) {
        auto& row = left.add<Row>(6);
        for (const char* name : {"Rooms", "Friends", "Ranked", "Solo"}) {
            auto& tab = row.add<Toggle>(std::string(name));
            tab.set_look(tabs ? tab_look() : chip_look());
            tab.set_group(&row);
            tab.set_on(name[0] == 'F');
            if (name[0] == 'S') tab.set_disabled(true);
        }
    }
    auto& list = left.add<ScrollArea>();
    list.set_min_size({0, 240});
    auto& rows = list.add<Column>(2);
    for (int i = 0; i < 12; ++i) {
        auto& row = rows.add<Button>("Room " + std::to_string(i + 1));
        row.set_look(i == 1 ? held(row_look(), focus) : row_look(i == 3));
        row.set_align(Align::start);
        row.set_min_size({0, 46});
    }
    for (const char* text : {"🎵 Music", "🏆  Ranked match", "Without"}) {
        auto& button = left.add<Button>(std::string(text));
        I18n->emoji_button(button, 20);
    }
    I18n->emoji_row(left, "🌀 A row with its sign", {.size = 14}, 18);
    left.add<RichText>(CosmeticStore::entrance_markup("crash", {"Ann"}, "ff6ec7", 18));
    left.add<Label>(std::string("Привет, мир · 中文 · Ελληνικά · ★ ✦ ♛ ❖ ◆ ♥"), Ink{.size = 16});
    left.add<Label>(std::string("0123456789 mono"), Ink{.size = 16, .font = I18n->mono_font()});
    left.add<Label>(std::string("ZELVARIN Привет"), Ink{.size = 26, .font = I18n->display_font()});
    left.add<Label>(std::string("Arcade shell, strong"), Ink{.size = 18, .font = I18n->shell_font()});

    auto& right = columns.add<Column>(16);
    right.expand();
    auto& dialog = right.add<Panel>(dialog_box(Palette->NEON_CYAN)).add<Column>(16);
    dialog.add<Label>(std::string("Leave the room?"), Ink{.size = 22, .font = I18n->display_font()});
    dialog.add<Label>(std::string("The round goes on without you."), Ink{.color = quiet_color()});
    auto& answers = dialog.add<Row>(12);
    answers.add<Button>(std::string("Stay")).set_look(glass_look(Palette->NEON_CYAN, true));
    answers.add<Button>(std::string("Leave")).set_look(glass_look(Palette->NEON_MAGENTA));
    right.add<Panel>(card_box()).add<Label>(std::string("A card"), Ink{.size = 19, .font = I18n->title_font(700)});
    auto& choice = right.add<Choice>(std::vector<Item>{{.text = std::string("Everybody")},
        {.text = std::string("Friends")}, {.text = std::string("Nobody"), .disabled = true}});
    choice.set_picked(1);
    screen.frame();
    choice.open();
    screen.frame();
    screen.frame();
    save(screen.picture(), path);
}

void draw_looks(const std::string& path, CosmeticList list, bool frames) {
    Headless screen({1280, 860});
    auto& grid = scene.root().add<Grid>(5);
    for (const auto& [id, name] : list) {
        auto& tile = add_tile(grid, {256, 286});
        auto& drawing = tile.add<Drawing>([id = std::string(id), name = std::string(name), frames](Canvas& c) {
            c.text({20, 26}, name, {.size = 16});
            const Rect field{28, 54, 200, 200};
            draw_well(c, field, frames ? "default" : id);
            if (!frames) return;
            const float band = FieldFrame::width(id) * field.w;
            FieldFrame{.id = id, .field = field, .band = {band, band}, .color = Palette->player_accent(1)}.draw(c);
            FieldFrame::draw_round(c, id, {4, 4, 248, 278}, 8, 1, Palette->NEON_CYAN);
        });
        drawing.set_min_size({256, 286});
    }
    screen.frame();
    screen.frame();
    save(screen.picture(), path);
}
}

int main(int count, char** arguments) {
    const std::string folder = count > 1 ? arguments[1] : ".";
    const ScratchFolder player;
    Settings.start();
    Palette.start();
    I18n.start();
    Cosmetics.start();
    draw_themes(folder);
    for (const char* theme : {"Paper", "Classic", "Synthwave"}) {
        Palette->apply_theme(theme);
        draw_parts(folder + "/parts_" + theme + ".png");
    }
    draw_looks(folder + "/skins.png", CosmeticStore::BLOCK_SKINS, false);
    std::vector<Cosmetic> frames;
    for (const auto id : CosmeticStore::FRAMES_ALL_FIELDS) frames.push_back({id, id});
    draw_looks(folder + "/frames.png", frames, true);
    Cosmetics.stop();
    I18n.stop();
    Palette.stop();
    Settings.stop();
}
