#include "ui/records/solo_badges.h"
#include "base/number_text.h"
#include "core/palette.h"
#include "core/this_player.h"
#include "game/achievements.h"
#include "platform/system/system.h"
#include "ui/records/achievements.h"
#include <algorithm>
#include <set>

namespace {
constexpr Color LOCKED{0.32f, 0.32f, 0.4f};

Look tile_look(bool unlocked) {
    const bool classic = classic_chrome();
    const Color fill = classic ? Color{1, 1, 1} : Color{0.07f, 0.05f, 0.13f, 0.9f},
                edge = classic ? Color{0.66f, 0.65f, 0.58f} : Color().alpha(0.12f);
    Look look;
    look.normal.box = Box{.fill = fill,
        .edge = unlocked ? Palette->NEON_CYAN : edge,
        .radius = classic ? 3.f : 10.f,
        .border = 1,
        .inner = 9};
    look.focus.box =
        Box{.fill = Palette->NEON_MAGENTA.alpha(0.18f), .edge = Palette->NEON_MAGENTA, .radius = 10, .border = 3};
    return look;
}

class Tile : public Button {   // takes the focus, so that pads can scroll through all of them
public:
    explicit Tile(bool unlocked) {
        set_look(tile_look(unlocked));
        set_pointer(Pointer::ignore);
        set_min_size({phone_or(132, 124), 0});
        rows = &add<Column>(5);
        rows->set_margin(9);
    }
    Column* rows;

protected:
    float measure_width() const override { return rows->min_width(); }
    float measure_height(float width) const override { return rows->min_height(width); }
    void arrange() override { rows->set_rect({{}, size()}); }
};

void add_line(Control& to, const std::string& text, Ink ink) { add_wrapped(to, text, ink).set_align(Align::center); }

Picture framed(const Picture& badge) {   // cuts off the dark margin around the picture's frame
    constexpr float MARGIN = 8.f / 256;
    const Vec2 size = badge.size();
    return badge ? badge.part({size * MARGIN, size * (1 - 2 * MARGIN)}) : badge;
}
void add_progress(Control& to, std::string_view id) {
    const Ink ink{.size = phone_or(13, 12), .color = Palette->NEON_YELLOW};
    if (id == "solo_daily7") {
        const auto streak = Achievements::streak();
        add_line(to,
            tr("%d / 7 days", std::clamp(streak.days, 0, Achievements::RITUAL_DAYS))
                + (streak.played_today ? "  ✓ " + tr("today") : ""),
            ink);
    }
    const AchievementProgress now = achievement_progress(id);
    if (!now.goal) return;
    auto& bar = to.add<Progress>(float(now.done) / float(now.goal));
    bar.set_look({.track = {.fill = (classic_chrome() ? Color{0, 0, 0} : Color()).alpha(0.1f), .radius = 4},
        .fill = {.fill = Palette->NEON_CYAN, .radius = 4}});
    bar.set_min_size({0, 8});
    add_line(to, tr("%s / %s %s", with_commas(now.done), with_commas(now.goal), tr(now.unit)), ink);
}
}

Control& add_solo_badge(Control& to, std::string_view id, bool unlocked) {
    const Achievement* known = find_achievement(id);
    auto& tile = to.add<Tile>(unlocked);
    auto& picture = tile.rows->add<PictureBox>(known ? framed(load_picture(known->badge())) : Picture());
    picture.set_min_size({60, 60});
    picture.set_radius(9);
    picture.set_own_tint(unlocked ? Color() : LOCKED);
    const std::string name = known ? tr(known->name) : std::string(id);
    add_line(*tile.rows, unlocked ? name : name + " 🔒",
        {.size = phone_or(14, 13), .color = unlocked ? Palette->TEXT_BRIGHT : Palette->TEXT_DIM});
    add_line(*tile.rows, known ? known->description() : "", quiet_ink(12));
    if (!unlocked) add_progress(*tile.rows, id);
    return tile;
}

Dialog& open_solo_achievements(Popups& popups) {
    Dialog& dialog = popups.make_dialog("SOLO ACHIEVEMENTS", Palette->NEON_CYAN);
    const std::set<std::string> earned(this_player().solo_achv.begin(), this_player().solo_achv.end());
    add_line(
        dialog.content(), tr("%d of %d unlocked · kept on this device", earned.size(), SOLO_ACHV.size()), quiet_ink());
    auto& grid = dialog.content().add<Grid>(4, Vec2{8, 8});
    fit_to_window(grid, [&grid] { grid.set_columns(phone_is_upright() ? 2 : 4); });
    for (const Achievement& one : SOLO_ACHV)
        add_solo_badge(grid, one.id, earned.contains(std::string(one.id))).expand();
    dialog.button("CLOSE", Palette->NEON_CYAN).pressed.connect(&dialog, [&dialog] { dialog.remove(); });
    return dialog;
}
