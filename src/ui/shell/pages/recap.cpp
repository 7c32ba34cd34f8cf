#include "base/clock.h"
#include "core/month_log.h"
#include "core/this_player.h"
#include "ui/records/card_post.h"
#include "ui/records/recap_card.h"
#include "ui/records/records.h"
#include "ui/shell/pages.h"

namespace {

class RecapPage : public Page {   // the path "recap/2026-11" opens the page with this month
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;
    std::string title() const override { return tr("MY MONTH"); }
    // Forgets the picked month when the player leaves the page, but not when the page is built anew
    void closed() override {
        later(this, [this] {
            if (!shell.shows("recap")) _shown.clear(), _asked.clear();
        });
    }

private:
    static std::vector<std::string> _months();   // months with any games, newest first
    void _add_months(Control& to, const std::vector<std::string>& months);
    std::string _shown, _asked;   // _shown: the month that is open; _asked: the month in the path
};

std::vector<std::string> RecapPage::_months() {
    std::vector<std::string> months;
    for (const auto& [key, log] : this_player().month_stats)
        if (MonthLog::summary(key).size() > 0) months.push_back(key);
    std::sort(months.rbegin(), months.rend());
    return months;
}

Control* RecapPage::build(Control& head, Control& body) {
    add_head(head);
    const std::vector<std::string> months = _months();
    if (months.empty()) {
        add_note(body,
            "Your month fills in as you play: games, wins, your best run, the room you played most and the rival you met most. Play a few games and come back.");
        return nullptr;
    }
    if (what() != _asked) _shown = _asked = what();
    if (std::find(months.begin(), months.end(), _shown) == months.end()) _shown = months.front();
    _add_months(head, months);

    const RecapCard card{.summary = MonthLog::summary(_shown), .nick = trim(this_player().nick)};
    constexpr float SHAPE = CardExport::SIZE.x / CardExport::SIZE.y;
    const float height = std::min(std::clamp(scene.size().y * 0.5f, 200.f, 460.f), (scene.size().x - 60) / SHAPE);
    auto& picture = body.add<PictureBox>();
    picture.attach<Target>(1).paint(CardExport::SIZE, [card](Canvas& c) { card.draw(c); });
    picture.set_picture(picture.attached<Target>()->picture());
    picture.set_min_size({height * SHAPE, height});
    picture.set_radius(classic_chrome() ? 3.f : 12.f);
    picture.place(Align::start, Align::start);
    auto& post = row_button(body, "SHARE MY MONTH");
    post.name = "post";
    post.set_tooltip("Save this picture to post it");
    post.place(Align::start, Align::center);
    post.pressed.connect(this, [this, &post, card] { main.records->posting->post(post, card); });
    add_caption(body, "Counted on this device: games here, as they finish.");
    return &post;
}

void RecapPage::_add_months(Control& to, const std::vector<std::string>& months) {
    const std::string now = MonthLog::key_of();
    auto& line = to.add<Flow>(Vec2{6, 6});
    for (const std::string& month : months) {
        std::string words = upper(tr(MonthLog::month_name(month)));
        if (month.substr(0, 4) != now.substr(0, 4)) words += "  " + month.substr(0, 4);
        if (month == now) words += "  ·  " + tr("SO FAR");
        auto& tab = add_tab(line, words, true);
        tab.name = "month " + month;
        tab.set_min_size({0, press_height()});
        tab.set_on(month == _shown);
        tab.pressed.connect(this, [this, month] {
            _shown = month;
            shell.rebuild_page();
        });
    }
}

}

std::unique_ptr<Page> recap_page(Shell& shell) { return std::make_unique<RecapPage>(shell); }
