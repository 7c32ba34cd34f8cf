#include "ui/shell/pages/settings_pictures.h"
#include "core/cosmetics.h"
#include "core/looks.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/themes.h"
#include "platform/system/files.h"
#include "platform/system/input.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/fx_shapes.h"
#include "ui/kit/kit.h"
#include "ui/kit/scenes/banner_art.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/play/touch_input.h"
#include "ui/settings/options.h"
#include "ui/shell/shell.h"

namespace {

// Size of a drawing, which stands in the middle of its tile; its ground is drawn up to the tile's sides
constexpr Vec2 SIZE{88, 56};

Color ground() { return classic_chrome() ? Color{0.87f, 0.89f, 0.93f} : Color{0.05f, 0.03f, 0.11f}; }
Color faint() { return Palette->TEXT_BRIGHT.alpha(0.16f); }

void draw_cell(Canvas& c, Vec2 at, float side, Color color) {
    c.box({at.x, at.y, side - 1, side - 1}, {.fill = color, .edge = color.lighter(0.35f), .radius = 1.5f, .border = 1});
}

void draw_tip(Canvas& c, Vec2 at, float to) {   // the tip of an arrow; to: -1 points left, 1 right
    c.polygon(std::array{at, Vec2{at.x - to * 6, at.y - 4}, Vec2{at.x - to * 6, at.y + 4}}, Palette->NEON_CYAN);
}

// ---- A picture for each group

// A piece that falls into its gap, with all effects that are on
void draw_game_feel(Canvas& c) {
    constexpr float CELL = 8, FOOT = 52;
    constexpr int GAP = 5, SIDE = 14;   // columns
    constexpr std::pair<int, int> PIECE[] = {{-1, 0}, {0, 0}, {1, 0}, {0, 1}};
    const bool effects = Settings->effects_enabled;
    const Color color = Palette->block_color(1);
    for (int column = GAP - SIDE; column <= GAP + SIDE; ++column)
        for (int row = 1; row <= 2; ++row) {
            const int off = std::abs(column - GAP);
            if (off > (row == 2 ? 1 : 0))
                draw_cell(c, {float(column) * CELL, FOOT - float(row) * CELL}, CELL,
                    Palette->block_color(2 + (column + row + SIDE) % 4).darker(0.25f));
        }
    for (const auto& [x, y] : PIECE) {
        const Vec2 falling{float(GAP + x) * CELL, 10 + float(y) * CELL},
            landed{falling.x, FOOT - 2 * CELL + float(y) * CELL};
        if (effects && Settings->fx_ghost) c.outline({landed.x + 1, landed.y + 1, CELL - 3, CELL - 3}, color, 1);
        if (effects && Settings->fx_hard_drop && y == 0) c.fill({falling.x + 1, 0, CELL - 3, 10}, color.alpha(0.35f));
        draw_cell(c, falling, CELL, color);
    }
}

// The four keys for pieces, arranged as on the keyboard: turn above; left, down, right below
void draw_keys(Canvas& c) {
    constexpr struct {
        const char* action;
        Vec2 at;
    } CAPS[] = {{"rotate_cw", {31, 4}}, {"move_left", {3, 29}}, {"soft_drop", {31, 29}}, {"move_right", {59, 29}}};
    for (const auto& [action, at] : CAPS) {
        constexpr std::pair<Key, const char*> ARROWS[] = {
            {Key::up, "↑"}, {Key::left, "←"}, {Key::down, "↓"}, {Key::right, "→"}};
        const Key key = Key(Settings->keycode_for(action));
        std::string sign = key_name(key);
        for (const auto& [arrow, drawn] : ARROWS)
            if (key == arrow) sign = drawn;
        c.box(
            {at.x, at.y, 26, 23}, {.fill = faint(), .edge = Palette->NEON_CYAN.alpha(0.8f), .radius = 4, .border = 1});
        c.text(at + Vec2{2, 16}, sign, {.size = utf8_length(sign) > 2 ? 8.f : 13.f, .color = Palette->TEXT_BRIGHT},
            Align::center, 22);
    }
}
void draw_touch(Canvas& c) {
    const Color color = Palette->NEON_CYAN;
    const auto spot = [&c, color](Vec2 at, float radius) {
        c.disc(at, radius, color.alpha(0.3f));
        c.disc(at, radius * 0.55f, color);
    };
    const int scheme = Settings->touch_scheme;
    if (scheme == TouchInput::zones)
        for (const float x : {3.f, 31.f, 59.f}) {
            c.box({x, 5, 26, 46},
                {.fill = color.alpha(x == 31 ? 0.3f : 0.12f), .edge = color.alpha(0.7f), .radius = 4, .border = 1});
            if (x == 31) spot({44, 28}, 7);
        }
    else if (scheme == TouchInput::buttons)
        for (const Vec2 at : {Vec2{34, 6}, {19, 21}, {49, 21}, {34, 36}})
            c.box({at.x, at.y, 15, 15}, {.fill = color.alpha(0.25f), .edge = color, .radius = 3, .border = 1});
    else {   // touch: a finger that drags the piece, or taps a marked place
        for (int x = 0; x < 4; ++x) draw_cell(c, {28 + float(x) * 8, 8}, 8, Palette->block_color(1));
        if (scheme == TouchInput::assist)
            for (int x = 0; x < 4; ++x) c.outline({29 + float(x) * 8, 41, 5, 5}, Palette->block_color(1), 1);
        else {
            c.line({14, 30}, {74, 30}, color.alpha(0.6f), 2);
            for (const float to : {-1.f, 1.f}) draw_tip(c, {44 + to * 34, 30}, to);
        }
        spot({44, scheme == TouchInput::assist ? 43.f : 30.f}, 8);
    }
}

// The CPU players of solo games: the better they are, the angrier they look
void draw_bot(Canvas& c) {
    const int level = std::clamp(Settings->bot_difficulty, 1, 5);
    const Color colors[] = {good_color(), Palette->NEON_CYAN, Palette->NEON_YELLOW, Palette->NEON_ORANGE,
        Palette->NEON_MAGENTA},
                color = colors[level - 1];
    c.line({44, 9}, {44, 3}, color, 2);
    c.disc({44, 3}, 2.5f, color);
    c.box({24, 9, 40, 31}, {.fill = color.alpha(0.22f), .edge = color, .radius = 6, .border = 2});
    const float slant = float(level - 2) * 1.3f;
    for (const float side : {-1.f, 1.f}) {
        const Vec2 eye{44 + side * 9, 23};
        c.disc(eye, 4, color);
        c.line(eye + Vec2{side * 6, -5 - slant}, eye + Vec2{-side * 5, -5 + slant}, color, 2.5f, Edge::smooth);
    }
    c.line({36, 33}, {52, 33}, color, 2);
    for (int i = 0; i < 5; ++i) c.fill({24 + float(i) * 8.25f, 46, 7, 4}, i < level ? color : faint());
}

void draw_sound(Canvas& c) {   // bars for music on the left and effects on the right, as high as their volume
    constexpr int FIRST = -8, BARS = 22, MUSIC = 9;
    for (int i = FIRST; i < BARS; ++i) {
        const bool music = i < MUSIC;
        const double loud = music ? Settings->music_volume : Settings->sfx_volume;
        const float wave = 0.62f + 0.38f * std::sin(float(i) * 1.9f + 0.6f), x = 4 + float(i) * 5.7f + (music ? 0 : 3);
        const Color color = music ? Palette->NEON_CYAN : Palette->NEON_MAGENTA;
        c.fill({x, 4, 4, 46}, color.alpha(0.1f));
        const float high = std::max(2.f, 46 * wave * float(loud));
        c.fill({x, 50 - high, 4, high}, color);
    }
}

// A sunset. The lower the graphics quality, the larger its pixels
void draw_quality(Canvas& c) {
    const std::string& quality = Settings->graphics_quality;
    const float pixel = quality == "low" ? 8 : quality == "medium" ? 4 : 1.f;
    const Color sky = Palette->NEON_PURPLE.darker(0.65f), sun = Palette->NEON_YELLOW, low = Palette->NEON_MAGENTA;
    constexpr float SEA = 40;
    for (float y = 0; y < SIZE.y; y += pixel) {
        const float middle = y + pixel / 2, part = middle / SIZE.y;
        c.fill({-SIZE.x, y, 3 * SIZE.x, pixel}, middle < SEA ? sky.mix(low, part * 0.45f) : sky.darker(0.5f));
        const float off = std::abs(middle - 30) / 21;
        if (off >= 1 || middle >= SEA) continue;
        const float half = std::round(21 * std::sqrt(1 - off * off) / pixel) * pixel;
        c.fill({44 - half, y, 2 * half, pixel}, sun.mix(low, std::clamp((middle - 10) / 32, 0.f, 1.f)));
    }
    for (float x = 11 - SIZE.x; x < 2 * SIZE.x; x += 11)
        c.line({44 + (x - 44) * 0.5f, SEA}, {44 + (x - 44) * 2, SIZE.y}, low.alpha(pixel > 4 ? 0.25f : 0.7f),
            pixel > 1 ? 2.f : 1.f);
}

void draw_chat(Canvas& c) {   // in the chosen size of letters
    const float size = std::clamp(float(Settings->chat_font_size) * 0.85f, 9.f, 24.f);
    const auto bubble = [&c](Rect at, Color color) {
        c.box(at, {.fill = color.alpha(0.25f), .edge = color.alpha(0.9f), .radius = 6, .border = 1});
    };
    bubble({4, 5, 52, 27}, Palette->NEON_CYAN);
    c.text({4, 18.5f + size * 0.35f}, "Aa", {.size = size, .color = Palette->TEXT_BRIGHT}, Align::center, 52);
    bubble({36, 37, 48, 15}, Palette->NEON_PINK);
    for (const float x : {52.f, 60.f, 68.f}) c.disc({x, 44.5f}, 2, Palette->TEXT_BRIGHT.alpha(0.8f));
}

void draw_connection(Canvas& c) {   // the line between this device and a server
    const bool again = Settings->auto_reconnect;
    const Color color = again ? good_color() : quiet_color();
    c.box({5, 18, 25, 18}, {.fill = color.alpha(0.2f), .edge = color, .radius = 2, .border = 2});
    c.fill({11, 39, 13, 3}, color);
    for (const float y : {13.f, 25.f, 37.f}) {
        c.box({60, y, 23, 9}, {.fill = color.alpha(0.2f), .edge = color, .radius = 2, .border = 1});
        c.disc({65, y + 4.5f}, 1.5f, color);
    }
    if (!again) return c.line({34, 28}, {41, 28}, color, 2), c.line({49, 28}, {56, 28}, color, 2);
    for (const float to : {-1.f, 1.f}) {
        const float y = 28 - to * 5;
        c.line({45 - to * 10, y}, {45 + to * 6, y}, Palette->NEON_CYAN, 2);
        draw_tip(c, {45 + to * 12, y}, to);
    }
}

void add_theme(Control& to) {
    const Theme* const theme = find_theme(Palette->current_theme);
    for (const std::string_view path : {theme ? theme->preview : "", theme ? theme->backdrop : ""})
        if (!path.empty() && file_exists(path)) {
            to.add<PictureBox>(load_soon(path), Fit::cover).set_radius(5);
            break;
        }
    to.add<Drawing>([](Canvas& c) {
        const float left = std::round(c.size().x / 2) - 32;
        for (int i = 0; i < 5; ++i) draw_cell(c, {left + float(i) * 13, 39}, 12, Palette->block_color(i + 1));
    });
}
void add_looks(Control& to) {   // the player's portrait on his banner
    if (const std::string banner = CosmeticStore::banner_file(Cosmetics->banner()); !banner.empty())
        to.add<PictureBox>(load_soon(banner), Fit::cover).set_radius(5);
    auto& face = to.add<ChatAvatar>(Settings->nick, 44.f);
    face.place(Align::center, Align::center);
}
void add_logo(Control& to) {
    const Theme* const theme = find_theme(Palette->current_theme);
    const PaletteStore::Logo logo = PaletteStore::logo_of(theme ? *theme : *find_theme("Synthwave"));
    auto& sign = to.add<PictureBox>(load_soon(logo.path));
    sign.set_own_tint(logo.tint);
    sign.set_margin(6);
}

constexpr struct {
    std::string_view group;
    void (*draw)(Canvas&);
    void (*add)(Control&) = nullptr;   // adds controls in place of a drawing
} PICTURES[] = {{"appearance", nullptr, add_theme}, {"looks", nullptr, add_looks}, {"gamefeel", draw_game_feel},
    {"controls", draw_keys}, {"gameplay", draw_bot}, {"audio", draw_sound}, {"graphics", draw_quality},
    {"chat", draw_chat}, {"system", draw_connection}, {"about", nullptr, add_logo}};

}

Control& add_group_picture(Control& to, Shell& shell, std::string_view group) {
    auto& frame = to.add<Panel>(Box{.fill = ground(), .radius = classic_chrome() ? 2.f : 5.f});
    frame.set_min_size(SIZE);
    frame.set_clip(true);
    frame.set_pointer(Pointer::ignore);
    for (const auto& picture : PICTURES) {
        if (picture.group != group) continue;
        if (picture.add) {
            picture.add(frame);
            break;
        }
        const auto draw = group == "controls" && is_phone() ? draw_touch : picture.draw;
        auto& drawing = frame.add<Drawing>([draw](Canvas& c) {
            c.set_transform({.shift = {std::round((c.size().x - SIZE.x) / 2), 0}});
            draw(c);
        });
        shell.main.options->follow(drawing, {}, [&drawing](const Value&) { drawing.redraw(); });
    }
    return frame;
}
