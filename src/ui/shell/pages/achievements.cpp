#include "game/achievements.h"
#include "core/this_player.h"
#include "net/net.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "ui/kit/popups.h"
#include "ui/records/career.h"
#include "ui/records/records.h"
#include "ui/shell/pages.h"
#include "ui/shell/pages/badge_card.h"

namespace {

struct Badge {
    std::string id{};
    enum State { earned, locked, unconfirmed } state = locked;   // unconfirmed: the server has not told
    bool operator==(const Badge&) const = default;
};

class AchievementsPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;
    void opened() override { main.records->career->wanted(); }

private:
    Control& _add_badge(Control& to, const Badge&);
    Control& _add_badges(Control& to, std::vector<Badge> (*read)());
    void _add_themes(Control& to);
};

bool holds(const std::vector<std::string>& ids, std::string_view id) {
    return std::find(ids.begin(), ids.end(), id) != ids.end();
}

std::vector<Badge> offline_badges() {
    std::vector<Badge> badges;
    for (const Achievement& one : SOLO_ACHV)
        badges.push_back({std::string(one.id), holds(this_player().solo_achv, one.id) ? Badge::earned : Badge::locked});
    return badges;
}
std::vector<Badge> online_badges() {
    std::vector<Badge> badges;
    for (const Achievement& one : ACHV) {
        const bool has = holds(Net->my_achv, one.id);
        if (one.id == "old_guard" && !has) continue;   // nobody can earn this badge any more
        badges.push_back({std::string(one.id), !Net->my_achv_known ? Badge::unconfirmed
                                               : has               ? Badge::earned
                                                                   : Badge::locked});
    }
    return badges;
}
std::string count_text() {
    const int online = Net->my_achv_known ? int(ACHV.size()) : 0;
    return tr("%d of %d", int(this_player().solo_achv.size()) + (online ? int(Net->my_achv.size()) : 0),
        int(SOLO_ACHV.size()) + online);
}

Control* AchievementsPage::build(Control& head, Control& body) {
    add_head(head, count_text);
    const bool single = shell.shape().single;
    show_while(add_caption(body, "WITHIN REACH"), [] { return !next_badges(1).empty(); });
    fill_live(
        body.add<Grid>(single ? 1 : 3, Vec2{10, 10}), [single] { return next_badges(single ? 2 : 3); }, add_badge_card);
    auto& solo = add_card(body).add<Column>(10);
    add_wrapped(solo, "On this device — earned here, offline.", quiet_ink(13));
    Control& first = _add_badges(solo, offline_badges);
    auto& online = add_card(body).add<Column>(10);
    auto& words = add_wrapped(online, Text(), quiet_ink(13));
    follow(
        words, [] { return Net->my_achv_known; },
        [&words](bool known) {
            Ink ink = quiet_ink(13);
            if (!known) ink.color = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
            words.set_ink(ink);
            words.set_text(known ? tr("Online — earned on your account.")
                                 : tr("Online — sign in to see which of these you hold."));
        });
    _add_badges(online, online_badges);
    _add_themes(body);
    return first.child_count() > 0 ? &first.child(0) : nullptr;
}

Control& AchievementsPage::_add_badges(Control& to, std::vector<Badge> (*read)()) {
    const float wide = scene.size().x;
    auto& grid = to.add<Grid>(shell.shape().stacked ? (wide < 320 ? 4 : 5) : wide < 1000 ? 10 : 12, Vec2{8, 8});
    fill_live(grid, read, [this](Control& to, const Badge& badge) -> Control& { return _add_badge(to, badge); });
    return grid;
}

Control& AchievementsPage::_add_badge(Control& to, const Badge& badge) {
    constexpr float SIDE = 46;
    const Achievement* const known = find_achievement(badge.id);
    const std::string name = known ? tr(known->name) : badge.id, what = known ? known->description() : "";
    const bool earned = badge.state == Badge::earned;
    const float shine = earned ? 1 : badge.state == Badge::locked ? 0.34f : 0.2f;

    auto& button = to.add<Button>();
    button.name = "badge " + badge.id;
    Look look;
    look.normal.box = Box{.fill = Palette->BG_PANEL.alpha(0.95f),
        .edge = earned ? Palette->NEON_PURPLE : Palette->TEXT_DIM.alpha(badge.state == Badge::locked ? 0.35f : 0.18f),
        .glow = Palette->NEON_PURPLE.alpha(earned && !classic_chrome() ? 0.35f : 0),
        .radius = 6,
        .border = earned ? 2.f : 1.f,
        .inner = 4,
        .glow_size = 8};
    look.hover.box = look.focus.box = look.normal.box;
    look.hover.box->edge = look.focus.box->edge = Palette->NEON_CYAN;
    look.hover.box->border = look.focus.box->border = 2;
    button.set_look(look);
    button.set_min_size({SIDE, is_phone() ? 56.f : 76.f});
    button.expand();
    const std::string art = known ? known->badge() : "";
    if (!art.empty() && file_exists(art)) {
        auto& picture = button.add<PictureBox>(load_soon(art));
        picture.set_own_tint(Color().alpha(shine));
    } else
        button
            .add<Label>(
                known ? std::string(known->glyph) : "★", Ink{.size = 24, .color = Palette->TEXT_BRIGHT.alpha(shine)})
            .set_align(Align::center);
    press_through(button);

    const std::string sign_in =
        badge.state == Badge::unconfirmed ? "\n" + tr("(sign in to see whether you have earned this)") : "";
    button.set_tooltip((earned ? "" : tr("LOCKED") + " · ") + name + (what.empty() ? "" : " — " + what) + sign_in);
    const std::string state = earned                       ? tr("Unlocked")
                            : badge.state == Badge::locked ? tr("Locked")
                                                           : tr("Sign in to see whether you have earned this");
    button.pressed.connect(this,
        [this, name, text = (what.empty() ? "" : what + "\n\n") + state] { main.popups->show_info_popup(name, text); });
    return button;
}

void AchievementsPage::_add_themes(Control& to) {
    add_live(
        to,
        [] {
            const std::vector<std::string> all = Palette->theme_names();
            return std::pair(int(std::count_if(all.begin(), all.end(),
                                 [](const std::string& name) { return !Palette->theme_locked(name); })),
                int(all.size()));
        },
        [](Control& to, const std::pair<int, int>& themes) {
            const auto [have, all] = themes;
            auto& lines = add_card(to).add<Column>(8);
            auto& line = lines.add<Row>(8);
            line.add<Label>("THEMES", strong_ink(14)).expand();
            line.add<Label>(
                tr("%d of %d", have, all), Ink{.size = 13, .color = legible(Palette->NEON_CYAN, Palette->BG_PANEL)});
            if (all > 0) lines.add<Progress>(float(have) / float(all)).set_min_size({0, 8});
            add_wrapped(lines, "Some themes are earned by playing.", small_ink(12));
        });
}

}

std::unique_ptr<Page> achievements_page(Shell& shell) { return std::make_unique<AchievementsPage>(shell); }
