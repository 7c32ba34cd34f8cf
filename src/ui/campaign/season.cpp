#include "ui/campaign/season.h"
#include "core/audio.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/episode.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "ui/campaign/campaign_kit.h"
#include "ui/campaign/palisar.h"
#include "ui/kit/scrolling.h"

using namespace CampaignKit;

static int stars_of(const Value& mission) { return Settings->episode_stars[mission["id"].text()].integer(); }

SeasonView::SeasonView(Palisar& palisar)
    : _p(palisar), _episode(Episode::episode(_p.ep)), _open(Episode::unlocked(_p.ep)) {
    const List& missions = _episode["missions"].list();
    while (_next < int(missions.size()) && stars_of(missions[size_t(_next)]) > 0) ++_next;

    // The first or last episode: that arrow is dark and can't keep the focus
    if (_p.ep + _p.turned < 0 || _p.ep + _p.turned >= Episode::count()) _p.turned = 0;

    add_ground(*this, picture_path("stage_perimeter.jpg"), 0.62f);
    const auto [area, column] = scroll_column(*this, phone_or(10, 16), 16);
    const float edge = phone_or(10, 24);
    column.set_margin({edge, edge, edge, edge});
    attach_scroll_hint(area);
    if (!phone_lies_flat()) add_logo(column, phone_or(64, 96));
    auto& card = column.add<Panel>(Box{.fill = NAVY,
        .edge = SIGNAL,
        .glow = Color{0, 0, 0, 0.5f},
        .radius = 6,
        .border = 2,
        .inner = 2,
        .glow_size = 8});
    card.expand();
    const bool beside = phone_lies_flat();   // the art stands beside the words, else above them
    Control* art = beside ? &card.add() : nullptr;
    auto& parts = card.add<Strip>(beside ? Strip::across : Strip::down);
    if (beside) parts.add().expand(4);
    else art = &parts.add();
    _add_art(*art, beside);
    auto& about = parts.add<Column>(phone_or(8, 12));
    about.set_margin({20, 12, 20, 12});
    if (beside) {
        about.expand(6);
        about.place(Align::fill, Align::center);
        _add_head(about);
    } else {
        art->expand();
        art->set_min_size({0, is_narrow() ? 0.55f * scene.size().x : 250});
        auto& head = art->add<Column>(phone_or(4, 6));
        head.place(Align::fill, Align::end);
        head.set_margin({20, 0, 20, 4});
        _add_head(head);
    }
    _add_missions(about, !beside && !is_narrow());
    _add_difficulty(about);
    _add_ways(column);
    _p.turned = 0;
    turn_by_shoulders(*this, [this](int by) { _turn(by); });
}

// Adds the key art, which fades out toward the words: to the right, or down.
void SeasonView::_add_art(Control& to, bool beside) {
    const std::string own = picture_path(_episode["keyart"].text("keyart_e1") + ".jpg");
    auto& art = to.add<PictureBox>(load_soon(file_exists(own) ? own : picture_path("stage_hangar.jpg")), Fit::cover);
    art.set_radius(4);
    art.set_pointer(Pointer::ignore);
    if (!_open) art.set_own_tint({0.35f, 0.35f, 0.45f});
    art.keep_in_view(beside ? Vec2{0.35f, 0.5f} : Vec2{0.5f, 0.5f});
    to.add<Drawing>([beside](Canvas& c) {
          const Vec2 s = c.size();
          const Color dark = NAVY.alpha(0.98f), none = dark.alpha(0);
          const float from = beside ? 0.26f * s.x : std::max(0.3f * s.y, s.y - 260), full = beside ? 0.44f * s.x : s.y;
          const Vec2 aside[] = {{from, 0}, {full, 0}, {full, s.y}, {from, s.y}},
                     down[] = {{0, from}, {0, full}, {s.x, full}, {s.x, from}};
          const Color colors[] = {none, dark, dark, none};
          c.polygon(beside ? aside : down, colors);
          if (beside) c.fill({full, 0, s.x - full, s.y}, dark);
      }).set_pointer(Pointer::ignore);
}

void SeasonView::_add_head(Control& to) {
    auto& row = to.add<Row>(10);
    const auto arrow = [&](const char* sign, int by, bool possible) {
        auto& button = small_button(row, std::string(sign));
        button.set_min_size({phone_or(60, 44), phone_or(48, 34)});
        button.set_disabled(!possible);
        button.pressed.connect(this, [this, by] { _turn(by); });
        if (possible && _p.turned == by) focus_soon(button);
    };
    auto& where = row.add<Label>(fmt("SEASON %d  ·  EPISODE %d", _episode["season"], _episode["number"]),
        Ink{.size = 16, .color = Color{1, 1, 1}, .font = I18n->title_font(700), .outline = 3, .outline_color = INK});
    where.expand();
    where.place(Align::fill, Align::end);   // right above the title
    arrow("◀", -1, _p.ep > 0);
    arrow("▶", 1, _p.ep + 1 < Episode::count());
    add_title(to, upper(_episode["title"].text()), phone_or(28, 34));
    add_wrapped(to, _episode["logline"].text(), {.size = 16, .color = Color{1, 1, 1, 0.92f}});
    if (_open) return;
    const std::string key = Episode::find_mission(_episode["unlock"].text())["title"].text("the last episode");
    add_wrapped(to, fmt("LOCKED - win %s to open this episode.", key),
        {.size = 16, .color = RED, .font = I18n->title_font(700)});
}

void SeasonView::_turn(int by) {
    if (_p.ep + by < 0 || _p.ep + by >= Episode::count()) return;
    Audio->play_sfx("rotate");
    _p.turned = by;
    _p.switch_episode(by);
}

void SeasonView::_add_missions(Control& to, bool across) {
    const List& missions = _episode["missions"].list();
    auto& rows = to.add<Strip>(across ? Strip::across : Strip::down, across ? 16 : 8);
    rows.set_focus_group();
    for (int i = 0; i < int(missions.size()); ++i) {
        const Value& mission = missions[size_t(i)];
        const bool locked = !_open || i > _next;
        const int stars = stars_of(mission);
        auto& item = rows.add<Strip>(across ? Strip::down : Strip::across, across ? 6 : is_narrow() ? 8 : 14);
        if (across) item.expand();
        const std::string title = fmt("%d.  %s", i + 1, upper(mission["title"].text()));
        auto& play =
            i == _next && _open ? block_button(item, title, SIGNAL) : neon_button(item, title, Palette->NEON_CYAN);
        if (!across) play.expand();
        play.set_align(Align::start);
        play.set_overflow(Overflow::cut);
        play.set_min_size({220, 46});
        play.set_disabled(locked);
        play.pressed.connect(this, [this, i] {
            Audio->play_sfx("rotate");
            _p.briefing(i);
        });
        if (_open && !_p.turned && i == (_next < int(missions.size()) ? _next : 0)) focus_soon(play);
        auto& row = item.add<Row>(is_narrow() ? 6 : 14);   // stars and medal
        row.place(Align::center, Align::center);
        auto& state = row.add<Label>(locked      ? "LOCKED"
                                     : stars > 0 ? stars_text(stars)
                                                 : "NEW",
            Ink{.size = stars > 0 && !locked ? 24.f : 16.f,
                .color = stars > 0 ? SIGNAL : Color{1, 1, 1, 0.6f},
                .font = I18n->title_font(700)});
        state.set_min_size({is_narrow() ? 72.f : 86.f, 0});
        state.set_align(Align::center);
        const int medal = medal_of(mission["id"].text());
        auto& sign = row.add<MedalSign>(medal, 32);
        sign.set_tooltip(
            std::string(medal ? medal_name(medal) : "Win it on HARD for a silver medal, on EXPERT for gold"));
    }
}

void SeasonView::_add_difficulty(Control& to) {
    auto& parts = to.add<Strip>(is_narrow() || phone_lies_flat() ? Strip::down : Strip::across, 12);
    parts.set_margin({0, 6, 0, 0});
    auto& row = parts.add<Flow>(Vec2{8, 8});
    auto& label = row.add<Label>(std::string("DIFFICULTY"), strong_ink(14));
    label.set_min_size({is_narrow() ? scene.size().x - 90 : 104, phone_or(is_narrow() ? 0 : 44, 36)});
    auto& about = add_wrapped(parts, "", {.size = 14, .color = Color{1, 1, 1, 0.75f}});
    about.set_min_size({0, 40});   // room for the longest text, so that nothing moves
    if (parts.way() == Strip::across) row.set_min_size({530, 0}), about.expand();
    auto& tabs = row.add<Row>(8);   // wraps as a whole
    tabs.set_focus_group();
    const auto describe = [&about] {
        about.set_text(std::string(Episode::DIFFICULTIES[std::clamp(Settings->episode_difficulty, 0, 3)].text));
    };
    describe();
    for (int i = 0; i < 4; ++i) {
        auto& choice = add_tab(tabs, std::string(Episode::DIFFICULTIES[i].name));
        choice.set_min_size({phone_or(92, 96), phone_or(44, 36)});
        choice.set_on(i == Settings->episode_difficulty);
        choice.toggled.connect(this, [describe, i](bool on) {
            if (!on || i == Settings->episode_difficulty) return;
            Settings->episode_difficulty = i;
            Settings->save_settings();
            Audio->play_sfx("rotate");
            describe();
        });
    }
}

void SeasonView::_add_ways(Control& to) {
    auto& row = to.add<Flow>(Vec2{12, 10}, Align::center);
    const auto way = [&](const std::string& text, Fn go) {
        auto& button = neon_button(row, text, SIGNAL);
        button.set_min_size({130, phone_or(50, 44)});
        button.pressed.connect(this, [go] {
            Audio->play_sfx("rotate");
            go();
        });
    };
    const List& missions = _episode["missions"].list();
    way("BACK", [this] { _p.exit(); });
    if (file_exists(Palisar::OPENING)) way("WATCH OPENING", [this] { _p.watch({Palisar::OPENING}, false); });
    if (_open) way("WATCH COLD OPEN", [this, clips = Episode::texts(_episode["cold_open"])] { _p.watch(clips, true); });
    if (_open && _next == int(missions.size())) way("WATCH ENDING", [this] { _p.play_ending(); });
    _add_medals(row);
}
void SeasonView::_add_medals(Control& to) {
    int stars = 0, medals[] = {0, 0};
    const List& missions = _episode["missions"].list();
    for (const Value& mission : missions) {
        stars += stars_of(mission);
        if (const int medal = medal_of(mission["id"].text())) ++medals[medal - SILVER];
    }
    auto& row = to.add<Row>(8);
    row.place(Align::end, Align::center);
    const Font font = I18n->title_font(700);
    row.add<Label>(
        fmt("%d / %d STARS", stars, 3 * int(missions.size())), Ink{.size = 18, .color = SIGNAL, .font = font});
    for (const int medal : {SILVER, GOLD}) {
        const int count = medals[medal - SILVER];
        row.add<MedalSign>(medal, 26);
        row.add<Label>(fmt("%d", count),
            Ink{.size = 18, .color = count ? medal_color(medal) : Color{1, 1, 1, 0.45f}, .font = font});
    }
}
