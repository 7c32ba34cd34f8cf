#include "ui/campaign/result.h"
#include "core/audio.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "game/episode.h"
#include "ui/campaign/campaign_kit.h"
#include "ui/campaign/cast_sheet.h"
#include "ui/campaign/palisar.h"
#include "ui/kit/film.h"
#include "ui/kit/scenes/moving.h"
#include "ui/kit/scrolling.h"

using namespace CampaignKit;

namespace {

class SquadAfter : public Moving {   // the squad cheers or mourns; the member who started on point stands nearest
public:
    SquadAfter(const std::vector<std::string>& squad, bool won) : _won(won) {
        set_pointer(Pointer::ignore);
        for (const std::string& id : squad) _squad.emplace_back(id);
    }

protected:
    void step(float seconds) override {
        _seconds += seconds;
        redraw();
    }
    void draw(Canvas& c) override {
        static constexpr struct {
            float x, tall;
        } WIDE[] = {{0.12f, 0.42f}, {0.83f, 0.36f}, {0.94f, 0.36f}},
          NARROW[] = {{0.5f, 0.2f}, {0.2f, 0.17f}, {0.8f, 0.17f}};
        const Vec2 s = size();
        for (size_t i = std::min(_squad.size(), std::size(WIDE)); i-- > 0;) {
            const auto [x, tall] = is_narrow() ? NARROW[i] : WIDE[i];
            const CastSheet& who = _squad[i];
            if (!who) continue;
            const float k = tall * s.y / who.height, at = x * s.x;
            const Pose pose = _won ? Pose::win : Pose::lose;
            if (x > 0.5f) c.set_transform({.scale = {-1, 1}, .pivot = {at, 0}});
            c.picture(who.cell_at(pose, _seconds),
                {Vec2{at, 0.97f * s.y} - Vec2{who.centre_x, who.feet_y} * k, who.cell * k});
            c.set_transform({});
        }
    }

private:
    const bool _won;
    std::vector<CastSheet> _squad;
    float _seconds = 0;
};

}

ResultView::ResultView(Palisar& palisar) : _p(palisar) {
    const Map mission = Episode::mission(_p.ep, _p.mi);
    const bool won = _p.result.won;
    add_ground(*this, picture_path("stage_" + mission["stage"].text() + ".jpg"), 0.55f);
    add<SquadAfter>(_p.squad, won);
    const auto [area, column] = scroll_column(*this, 16, 16);
    column.place(Align::center, Align::center);
    auto& card = add_card(column, won ? SIGNAL : RED);
    card.set_min_size({std::min(660.f, scene.size().x - 40), 0});
    auto& lines = card.add<Column>(10);
    add_title(lines, won ? "MISSION COMPLETE" : "MISSION FAILED", phone_or(34, 42), won ? SIGNAL : RED)
        .set_align(Align::center);
    add_wrapped(lines, upper(mission["title"].text()), {.size = 18, .color = PALE, .font = I18n->title_font(700)})
        .set_align(Align::center);
    if (won) {
        _add_stars(lines);
        _add_medal(lines);
    } else {
        add_wrapped(lines, _p.result.why, {.size = 18, .color = Color{1, 1, 1, 0.95f}}).set_align(Align::center);
        if (const int level = _p.result.level; level > 0)
            add_wrapped(lines,
                fmt("That was %s. EPISODE lets you choose %s.", Episode::DIFFICULTIES[level].name,
                    Episode::DIFFICULTIES[level - 1].name),
                {.size = 16, .color = Color{1, 1, 1, 0.7f}})
                .set_align(Align::center);
    }
    _add_ways(column);
}

void ResultView::_add_stars(Control& to) {
    const auto& r = _p.result;
    auto& row = to.add<Row>(14);
    row.place(Align::center, Align::center);
    for (int i = 0; i < 3; ++i) {   // stars appear one after the other
        auto& star = row.add<Label>(stars_text(i < r.stars, 1),
            Ink{.size = 60, .color = i < r.stars ? SIGNAL : Color{1, 1, 1, 0.3f}, .outline = 4, .outline_color = INK});
        if (i >= r.stars) continue;
        star.set_scale({0, 0});
        after_ms(&star, 250 + 220 * i, [&star] { star.scale_to({1, 1}, 260, Ease::back_out); });
    }
    auto& lines = to.add<Column>(8);
    lines.place(Align::center, Align::start);
    const auto line = [&lines](const std::string& text, bool earned) {
        if (!text.empty())
            lines.add<Label>(
                (earned ? "★  " : "☆  ") + text, Ink{.size = 18, .color = Color{1, 1, 1, earned ? 0.95f : 0.55f}});
    };
    line("Mission complete", true);
    line(r.fell == 0 ? "Nobody went down" : fmt("%d went down", r.fell), r.fell == 0);
    line(Episode::mission(_p.ep, _p.mi)["bonus_text"].text(), r.bonus);
}

void ResultView::_add_medal(Control& to) {
    const int has = medal_of(Episode::mission(_p.ep, _p.mi)["id"].text()),
              now = _p.result.level >= SILVER ? _p.result.level : 0;
    const bool fresh = _p.result.new_medal;
    std::string text = medal_name(now);
    if (fresh) text += "  ·  NEW!";
    if (!now)
        text = has == GOLD   ? "Gold medal already won here"
             : has == SILVER ? "Win it on EXPERT for the gold medal"
                             : "Win it on HARD for a silver medal - EXPERT for gold";
    auto& row = to.add<Row>(12);
    row.place(Align::center, Align::center);
    row.add<MedalSign>(now ? now : has, now ? 34 : 26);
    row.add<Label>(text, Ink{.size = 16, .color = now ? medal_color(now) : Color{1, 1, 1, 0.7f}});
    if (!fresh) return;
    row.fade_to(0, 0);
    after_ms(&row, 900, [&row] {
        Audio->play_sfx("tetris");
        row.fade_to(1, 250);
    });
}

void ResultView::_add_ways(Control& to) {
    auto& row = to.add<Strip>(is_narrow() ? Strip::down : Strip::across, 12);
    row.place(Align::center, Align::start);
    const auto way = [&](const std::string& text, bool first, void (Palisar::*go)()) {
        auto& button = first ? block_button(row, text, SIGNAL) : neon_button(row, text, SIGNAL);
        button.set_min_size({170, phone_or(52, 46)});
        button.pressed.connect(this, [&palisar = _p, go] {
            Audio->play_sfx("rotate");
            (palisar.*go)();
        });
        if (first) focus_soon(button);
    };
    const bool won = _p.result.won, last = _p.mi + 1 >= int(Episode::episode(_p.ep)["missions"].list().size());
    way("EPISODE", false, &Palisar::show_season);
    way("RETRY", !won, &Palisar::start_mission);
    if (won) way(last ? "CONTINUE" : "NEXT MISSION", true, last ? &Palisar::play_ending : &Palisar::next_mission);
}

// ---- Cards ----

CardView::CardView(Palisar& palisar) : _p(palisar) {
    set_pointer(Pointer::stop);
    set_modal(true);
    add_ground(*this, picture_path(_p.card.art), 0.15f);
    add<Drawing>([](Canvas& c) {   // the words stand below the faces, on a ground of their own
        const Vec2 s = c.size(), ground[] = {{0, 0.4f * s.y}, {s.x, 0.4f * s.y}, {s.x, 0.72f * s.y}, {0, 0.72f * s.y}};
        const Color dark{0.02f, 0.03f, 0.08f, 0.9f}, colors[] = {dark.alpha(0), dark.alpha(0), dark, dark};
        c.polygon(ground, colors);
        c.fill({0, 0.72f * s.y, s.x, 0.28f * s.y}, dark);
    })
        .set_pointer(Pointer::ignore);
    auto& lines = add<Column>(phone_or(10, 18));
    lines.place(Align::center, Align::end);
    lines.set_margin({0, 0, 0, phone_or(20, 48)});
    lines.set_min_size({std::min(900.f, 0.84f * scene.size().x), 0});
    auto& title = add_title(lines, _p.card.title, phone_or(38, 56));
    title.set_align(Align::center);
    title.set_scale({1.3f, 1.3f});
    title.scale_to({1, 1}, 450, Ease::back_out);
    if (!_p.card.body.empty())
        add_wrapped(
            lines, _p.card.body, {.size = 21, .color = Color{1, 1, 1, 0.95f}, .outline = 3, .outline_color = INK})
            .set_align(Align::center);
    auto& on = block_button(lines, std::string("CONTINUE"), SIGNAL);
    on.place(Align::center, Align::center);
    on.set_min_size({190, phone_or(52, 46)});
    on.pressed.connect(this, [this] { _p.go_on(); });
    on_any_press(*this, [this] { _p.go_on(); });
    after_ms(this, DEAF_MS, [&on] { focus_soon(on); });
}
