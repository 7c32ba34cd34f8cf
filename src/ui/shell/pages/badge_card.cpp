#include "ui/shell/pages/badge_card.h"
#include "core/palette.h"
#include "core/this_player.h"
#include "game/achievements.h"
#include "platform/system/files.h"
#include "ui/kit/kit.h"
#include "ui/shell/kit.h"

std::vector<SoloBadge> solo_badges() {
    std::vector<SoloBadge> badges;
    for (const Achievement& one : SOLO_ACHV) {
        const AchievementProgress now = achievement_progress(one.id);
        const bool earned = std::find(this_player().solo_achv.begin(), this_player().solo_achv.end(), one.id)
                         != this_player().solo_achv.end();
        badges.push_back({std::string(one.id), earned, now.done, now.goal});
    }
    return badges;
}
std::vector<SoloBadge> next_badges(size_t most) {
    std::vector<SoloBadge> badges = solo_badges();
    std::erase_if(badges, [](const SoloBadge& badge) { return badge.earned; });
    const auto part = [](const SoloBadge& badge) { return badge.goal ? double(badge.done) / badge.goal : 0; };
    std::stable_sort(badges.begin(), badges.end(), [&part](auto& a, auto& b) { return part(a) > part(b); });
    badges.resize(std::min(badges.size(), most));
    return badges;
}

Control& add_badge_card(Control& to, const SoloBadge& badge) {
    const Achievement& about = *find_achievement(badge.id);
    auto& card = add_card(to, {12, 10, 14, 12});
    Box box = card.box();
    if (badge.earned) box.edge = Palette->NEON_CYAN.alpha(0.8f);
    card.set_box(box);
    card.set_focus_mode(Focus::all);   // so that keys can scroll to every card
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
