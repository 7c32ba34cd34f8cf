// Games against CPU players: how many and how good, and the designed maps to play on.
#include "core/palette.h"
#include "core/settings.h"
#include "game/game.h"
#include "platform/system/system.h"
#include "ui/field/cell_painter.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/pager.h"
#include "ui/kit/popups.h"
#include "ui/solo/map_summary.h"
#include "ui/solo/game_setup.h"
#include "ui/solo/solo_start.h"

// ---- The map's card

static constexpr float PREVIEW_CELL = 11;

static void add_map_preview(Control& to, const List& rows) {
    const auto draw = [rows](Canvas& c) {
        const FieldGrid grid{{}, PREVIEW_CELL, c.density()};
        const CellPainter painter;
        c.fill(grid.field(), {0, 0, 0});
        for (int row = 1; row <= std::min(int(rows.size()), FieldGrid::H); ++row) {
            const std::string cells = rows[size_t(row - 1)].text();
            for (int col = 1; col <= std::min(int(cells.size()), FieldGrid::W); ++col) {
                const char sign = cells[size_t(col - 1)];
                const int value = sign >= '0' && sign <= '5' ? sign - '0' : Protocol::spec_to_num({&sign, 1});
                if (value > 0) painter.face(c, grid.rect(col, row), col, row, value);
            }
        }
    };
    auto& preview = to.add<Drawing>(draw);
    preview.set_min_size(Vec2{FieldGrid::W, FieldGrid::H} * PREVIEW_CELL);
    preview.place(Align::center, Align::start);
}

void SoloStart::show_map_info(Map map, const Action<>& back) {
    if (map.size()) Game->map.choose(map);
    else map = Game->map.choose_any();
    if (!map.size()) return show_solo_rules("map", back);
    auto& dialog = _main.popups->make_dialog(map["name"].text(tr("Map")), Palette->NEON_MAGENTA, back);
    add_wrapped(
        dialog.content(), tr("designed by %s", map["designer"].text(tr("unknown"))), quiet_ink(phone_or(17, 14)))
        .set_align(Align::center);
    auto& parts = dialog.content().add<Strip>(Strip::across, 24);
    fit_to_window(parts, [&dialog, &parts] {
        dialog.set_width(phone_lies_flat() ? 640 : 0);
        parts.set_way(phone_is_upright() ? Strip::down : Strip::across);
    });
    add_map_preview(parts, map["field"].list());
    auto& rules = parts.add<RichText>(map_summary(map), Ink{.size = phone_or(17, 14), .color = Palette->TEXT_BRIGHT});
    rules.set_overflow(Overflow::wrap);
    rules.expand();

    const auto lead = [&](Text text, Color color, const Fn& to) {
        dialog.button(std::move(text), color).pressed.connect(&dialog, [&dialog, to] {
            dialog.remove();
            to();
        });
    };
    lead("CONTINUE", Palette->NEON_CYAN, [this, map, back] { show_bot_settings(true, map, back); });
    lead("ANOTHER", Palette->NEON_YELLOW, [this, back] { show_map_info({}, back); });
    dialog.button("BACK", Palette->TEXT_DIM).pressed.connect(&dialog, &Popup::dismiss);
}

// ---- CPU players

struct GameKind {
    const char *picture, *about;
};
static GameKind kind_of(bool specials, bool on_map) {
    if (on_map)
        return {"map",
            "Play this original map against CPU bots — everyone starts on the same designed field, "
            "with the map's own block and special mix. Sudden death buries all players over time, so clear fast."};
    if (specials)
        return {"specials",
            "The full Zelvarin game against CPU bots. "
            "Clear lines to collect special blocks — add lines, nuke, bomb, switch fields, clear specials and more — "
            "then fire them at opponents from your inventory bar."};
    return {"pure",
        "Classic Zelvarin against CPU bots, with NO special blocks. "
        "Pure stacking and line-clearing — send garbage by clearing 2+ lines at once and bury the bots first."};
}

void SoloStart::show_bot_settings(bool specials, const Map& map, const Action<>& back) {
    const bool on_map = map.size() > 0;
    const GameKind kind = kind_of(specials, on_map);
    const Action<> to_map(this, [this, map, back] { show_map_info(map, back); });
    auto& dialog = _main.popups->make_dialog(on_map     ? map["name"].text("MAP")
                                             : specials ? tr("SPECIALS")
                                                        : tr("PURE"),
        Palette->NEON_MAGENTA, on_map ? to_map : back);
    auto& pager = dialog.content().add<Pager>();

    auto& about = pager.add_page();
    auto& words = about.add<Strip>(Strip::down, 12);
    fit_to_window(pager, [&pager, &words] {
        const bool flat = phone_lies_flat();
        pager.set_page_size(flat         ? Vec2{640, std::clamp(scene.size().y - 260, 180.f, 220.f)}
                            : is_phone() ? Vec2{540, 400}
                                         : Vec2{520, 300});
        words.set_way(flat ? Strip::across : Strip::down);
    });
    add_mode_picture(words, kind.picture);
    add_wrapped(words, tr(kind.about), {.size = phone_or(17, 14), .color = Palette->TEXT_BRIGHT}).expand();
    add_wrapped(about,
        is_phone() ? Text("Swipe for bot settings  →") : Text("Bot settings  →   (arrows or dots below)"),
        quiet_ink(phone_or(16, 13)))
        .set_align(Align::center);

    auto& page = pager.add_page();
    add_wrapped(page, "CPU OPPONENTS", dialog_ink(Palette->NEON_CYAN)).set_align(Align::center);
    Strip& options = add_options(page);
    const Choice& bots =
        add_option(options, "Bots", {"None", "1 bot", "2 bots", "3 bots", "4 bots", "5 bots"}, Settings->solo_bots);
    const Choice& difficulty = add_option(
        options, "Difficulty", {"Beginner", "Easy", "Normal", "Hard", "Insane"}, Settings->bot_difficulty - 1);
    const Choice& speed =
        add_option(options, "Speed", {"Very slow", "Slow", "Normal", "Fast", "Very fast"}, Settings->bot_speed - 1);

    Button& go = dialog.button("START", Palette->NEON_CYAN);
    go.pressed.connect(&dialog, [this, &dialog, &bots, &difficulty, &speed, specials, on_map] {
        Settings->solo_bots = bots.picked();
        Settings->bot_difficulty = difficulty.picked() + 1;
        Settings->bot_speed = speed.picked() + 1;
        dialog.remove();
        if (on_map && Settings->solo_bots == 0) return start("map");   // a map alone has scores of its own
        start_cpu_game({.bots = Settings->solo_bots, .specials = specials || on_map, .on_map = on_map});
    });
    dialog.button("BACK", Palette->TEXT_DIM).pressed.connect(&dialog, &Popup::dismiss);
    Control& first = *pager.find("window");   // left and right turn the pages at once
    first.input.connect(&dialog, [&go](Event& e) {
        if (!e.presses("ui_accept")) return;
        e.used = true;
        go.press();
    });
    later(&pager, [&first] { first.take_focus(); });
}
