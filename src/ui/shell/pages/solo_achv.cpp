#include "core/settings.h"
#include "game/achievements.h"
#include "platform/system/files.h"
#include "ui/shell/pages.h"

namespace {

struct Badge {   // all that a card shows
    std::string id{};
    bool earned = false;
    int done = 0, goal = 0;
    bool operator==(const Badge&) const = default;
};

class SoloAchievementsPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;

private:
    static std::vector<Badge> _read();
    Control& _add(Control& to, const Badge&) const;
};

std::vector<Badge> SoloAchievementsPage::_read() {
    std::vector<Badge> badges;
    for (const Achievement& one : SOLO_ACHV) {
        const AchievementProgress now = achievement_progress(one.id);
        const bool earned =
            std::find(Settings->solo_achv.begin(), Settings->solo_achv.end(), one.id) != Settings->solo_achv.end();
        badges.push_back({std::string(one.id), earned, now.done, now.goal});
    }
    return badges;
}

Control* SoloAchievementsPage::build(Control& head, Control& body) {
    add_head(head, [] {
        const std::vector<Badge> all = _read();
        return tr("%d of %d unlocked",
            std::count_if(all.begin(), all.end(), [](const Badge& one) { return one.earned; }), int(all.size()));
    });
    auto& grid = body.add<Grid>(shell.shape().stacked ? 1 : 3, Vec2{10, 10});
    fill_live(grid, _read, [this](Control& to, const Badge& badge) -> Control& { return _add(to, badge); });
    return nullptr;
}
Control& SoloAchievementsPage::_add(Control& to, const Badge& badge) const {
    const Achievement& about = *find_achievement(badge.id);
    auto& card = add_card(to, {12, 10, 14, 12});
    Box box = card.box();
    if (badge.earned) box.edge = Palette->NEON_CYAN.alpha(0.8f);
    card.set_box(box);
    card.set_focus_mode(Focus::all);   // so that keys reach all of them
    card.expand();
    auto& line = card.add<Row>(12);
    auto& picture = line.add<PictureBox>(file_exists(about.badge()) ? load_soon(about.badge()) : Picture(), Fit::cover);
    picture.set_min_size({52, 52});
    picture.set_radius(8);
    picture.place(Align::start, Align::start);
    picture.set_own_tint(Color().alpha(badge.earned ? 1 : 0.38f));
    auto& words = text_column(line);
    words.place(Align::fill, Align::start);
    Ink name = strong_ink(15);
    if (!badge.earned) name.color = quiet_color();
    add_wrapped(words, tr(about.name), name);
    add_wrapped(words, about.description(), quiet_ink(13));
    Ink state = strong_ink(13);
    state.color = legible(badge.earned ? Palette->NEON_CYAN : Palette->NEON_YELLOW, Palette->BG_PANEL);
    if (badge.earned) words.add<Label>("Unlocked", state);
    else if (badge.goal > 0) {
        auto& bar = words.add<Progress>(float(badge.done) / float(badge.goal));
        bar.set_min_size({0, 6});
        bar.set_margin({0, 6, 0, 2});
        words.add<Label>(fmt("%d / %d", badge.done, badge.goal), state);
    }
    return card;
}

}

std::unique_ptr<Page> solo_achv_page(Shell& shell) { return std::make_unique<SoloAchievementsPage>(shell); }
