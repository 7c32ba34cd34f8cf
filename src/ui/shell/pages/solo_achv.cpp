#include "ui/shell/pages.h"
#include "ui/shell/pages/badge_card.h"

namespace {

class SoloAchievementsPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;
};

Control* SoloAchievementsPage::build(Control& head, Control& body) {
    add_head(head, [] {
        const std::vector<SoloBadge> all = solo_badges();
        return tr("%d of %d unlocked",
            std::count_if(all.begin(), all.end(), [](const SoloBadge& one) { return one.earned; }), int(all.size()));
    });
    fill_live(body.add<Grid>(shell.shape().single ? 1 : 3, Vec2{10, 10}), solo_badges, add_badge_card);
    return nullptr;
}

}

std::unique_ptr<Page> solo_achv_page(Shell& shell) { return std::make_unique<SoloAchievementsPage>(shell); }
