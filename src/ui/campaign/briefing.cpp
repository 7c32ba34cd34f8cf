#include "ui/campaign/briefing.h"
#include "core/audio.h"
#include "core/i18n.h"
#include "core/settings.h"
#include "game/briefing_texts.h"
#include "game/episode.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "ui/campaign/campaign_kit.h"
#include "ui/campaign/palisar.h"
#include "ui/campaign/speech.h"

using namespace CampaignKit;

static constexpr size_t TEAM = 3;
static float text_size() { return phone_or(18, 17); }

static bool is_veteran() {
    const Map& stars = Settings->episode_stars;
    return std::any_of(stars.begin(), stars.end(), [](auto& entry) { return entry.second.integer() > 0; });
}

BriefingView::BriefingView(Palisar& palisar)
    : _p(palisar), _mission(Episode::mission(_p.ep, _p.mi)), _assembles(Episode::episode(_p.ep)["assemble"].flag()),
      _pages{mission, intel, squad} {
    if (!is_veteran()) _pages.insert(_pages.begin() + 1, basics);
    add_ground(*this, picture_path("stage_" + _mission["stage"].text() + ".jpg"), 0.5f);
    auto& card = add_card(*this);
    card.set_max_width(phone_or(1100, 940));
    card.set_margin(phone_or(10, 26));
    auto& parts = card.add<Column>(phone_or(6, 10));
    parts
        .add<Label>(fmt("MISSION %d OF %d  ·  BRIEFING  ·  %s", _p.mi + 1,
                        int(Episode::episode(_p.ep)["missions"].list().size()),
                        Episode::DIFFICULTIES[_mission["difficulty"].integer()].name),
            Ink{.size = 14, .color = PALE, .font = I18n->title_font(600)})
        .set_overflow(Overflow::wrap);
    add_title(parts, upper(_mission["title"].text()), phone_or(28, 36));

    auto& tabs = parts.add<Flow>(Vec2{6, 4});
    tabs.set_focus_group();
    const std::string names[] = {"MISSION", "THE BASICS", "ENEMY INTEL", _assembles ? "THE TEAM" : "THE SQUAD"};
    for (int i = 0; i < int(_pages.size()); ++i) {
        auto& tab = small_button(tabs, fmt("%d  %s", i + 1, names[_pages[size_t(i)]]));
        tab.pressed.connect(this, [this, i] { _turn_to(i); });
        _tabs.push_back(&tab);
    }
    _area = &parts.add<ScrollArea>();
    _area->expand();
    style_scrollbar(*_area);
    attach_scroll_hint(*_area);
    _content = &_area->add<Column>(12);
    _content->set_margin({2, 4, 16, 4});
    parts.add<Drawing>([](Canvas& c) { c.fill({{}, c.size()}, SIGNAL.alpha(0.45f)); }).set_min_size({0, 2});
    _add_actions(parts);
    _fill();
    focus_soon(*_start);
    turn_by_shoulders(*this, [this](int by) {
        if (const int page = _p.brief.page + by; page >= 0 && page < int(_pages.size())) _turn_to(page);
    });
}

void BriefingView::_add_actions(Control& to) {
    auto& parts = to.add<Strip>(is_narrow() ? Strip::down : Strip::across, 12);
    parts.set_focus_group();
    auto& row = parts.add<Row>(12);
    const auto way = [&](const std::string& text, float width, Fn go) {
        auto& button = neon_button(row, text, SIGNAL);
        button.set_min_size({width, phone_or(50, 44)});
        if (is_narrow()) button.expand();
        button.pressed.connect(this, std::move(go));
        return &button;
    };
    way("BACK", 110, [this] {
        Audio->play_sfx("rotate");
        _p.show_season();
    });
    _before = way(std::string("◀"), 60, [this] { _turn_to(_p.brief.page - 1); });
    _after = way(std::string("▶"), 60, [this] { _turn_to(_p.brief.page + 1); });
    _start = &block_button(parts, "", SIGNAL);
    _start->expand();
    _start->set_overflow(Overflow::cut);
    _start->pressed.connect(this, &BriefingView::_go);
}

// ---- Pages ----

void BriefingView::_turn_to(int page) {
    Audio->play_sfx("rotate");
    _p.brief.page = page;
    _area->set_offset({});
    _fill();
    if (!scene.focus()) focus_soon(*_start);   // an arrow that just became dark loses the focus
}

void BriefingView::_fill() {
    int& page = _p.brief.page;
    page = std::clamp(page, 0, int(_pages.size()) - 1);
    _content->clear();
    switch (_pages[size_t(page)]) {
        case mission: _mission_page(); break;
        case basics: _basics_page(); break;
        case intel: _intel_page(); break;
        case squad: _p.brief.squad_seen = true; _squad_page();
    }
    _refresh_actions();
}
// The page to which the big button leads until the squad has been seen. Newcomers go through all pages, as only those
// explain the words.
int BriefingView::_next_page() const {
    const int last = int(_pages.size()) - 1;
    return is_veteran() ? last : std::min(_p.brief.page + 1, last);
}
void BriefingView::_refresh_actions() {
    const bool complete = !_assembles || _p.squad.size() == TEAM, last = _p.brief.page + 1 == int(_pages.size());
    for (size_t i = 0; i < _tabs.size(); ++i)
        _tabs[i]->set_look(flat_look(int(i) == _p.brief.page ? SIGNAL : Color{0.66f, 0.72f, 0.86f}, phone_or(17, 15)));
    _before->set_disabled(_p.brief.page == 0);
    _after->set_disabled(last);
    _start->set_disabled(!complete);
    const Page next = _pages[size_t(_next_page())];
    set_block_text(*_start, std::string(_p.brief.squad_seen ? complete ? "START MISSION" : "PICK THREE"
                                        : next == basics    ? "THE BASICS  ▶"
                                        : next == intel     ? "ENEMY INTEL  ▶"
                                        : _assembles        ? "ASSEMBLE THE TEAM  ▶"
                                                            : "WHO'S ON POINT?  ▶"));
}
void BriefingView::_go() {
    if (!_p.brief.squad_seen) return _turn_to(_next_page());
    Audio->play_sfx("rotate");
    Settings->save_settings();   // the chosen team is among them
    _p.start_mission();
}

void BriefingView::_speak(const std::string& who, const Markup& line) {
    const bool typed = _p.brief.said.insert(line.code).second;
    _content->add<Speech>(who, line, typed);
}
void BriefingView::_section(const std::string& title) {
    auto& head = _content->add<Column>(4);
    head.set_margin({0, 6, 0, 0});
    head.add<Label>(title, Ink{.size = phone_or(16, 15), .color = SIGNAL, .font = I18n->title_font(700)});
    head.add<Drawing>([](Canvas& c) { c.fill({{}, c.size()}, SIGNAL.alpha(0.35f)); }).set_min_size({0, 2});
}
void BriefingView::_bullets(Control& to, const MissionTexts::Lines& lines) {
    for (const Markup& line : lines) {
        auto& row = to.add<Row>(8);
        row.add<Label>(std::string("•"), Ink{.size = text_size(), .color = SIGNAL}).place(Align::start, Align::start);
        auto& text = row.add<RichText>(line, Ink{.size = text_size(), .color = Color{1, 1, 1, 0.9f}});
        text.set_pointer(Pointer::ignore);
        text.expand();
    }
}

void BriefingView::_mission_page() {
    _speak(Episode::squad_of(_p.ep).front(), MissionTexts::mission_speech(_mission));
    _section("HOW TO PLAY");
    _bullets(*_content, MissionTexts::mission_lines(_mission));
    if (is_veteran()) {
        auto& fold = small_button(*_content, std::string(_p.basics_open ? "▾  THE BASICS" : "▸  THE BASICS"));
        fold.place(Align::start, Align::center);
        auto& lines = _content->add<Column>(12);
        _bullets(lines, MissionTexts::basics_lines());
        lines.set_visible(_p.basics_open);
        fold.pressed.connect(this, [this, &fold, &lines] {
            Audio->play_sfx("rotate");
            lines.set_visible(_p.basics_open = !_p.basics_open);
            fold.set_text(std::string(_p.basics_open ? "▾  THE BASICS" : "▸  THE BASICS"));
        });
    }
    _section("STARS");
    const auto star = [this](const Markup& what) {
        _content
            ->add<RichText>(
                rich("[color=#ffb014]★[/color]  %s", what), Ink{.size = text_size(), .color = Color{1, 1, 1, 0.9f}})
            .set_pointer(Pointer::ignore);
    };
    star(rich("Complete the mission"));
    star(rich("Nobody goes down  [color=#9aa6c4](a revive does not undo a fall)[/color]"));
    if (const std::string bonus = _mission["bonus_text"].text(); !bonus.empty()) star(rich("%s", bonus));

    const int medal = medal_of(_mission["id"].text());
    const Markup hard = MissionTexts::keyword("HARD"), expert = MissionTexts::keyword("EXPERT"),
                 gold = rich("[color=#ffc838]gold[/color]");
    auto& row = _content->add<Row>(10);
    row.add<MedalSign>(medal, 28);
    row.add<RichText>(
           medal == GOLD
               ? rich(
                     "[color=#ffc838]GOLD MEDAL[/color] won here (EXPERT). Nothing harder to win - but the stars still count.")
           : medal == SILVER
               ? rich("[color=#cddcf0]SILVER MEDAL[/color] won here (HARD). Win it on %s for the %s.", expert, gold)
               : rich(
                     "MEDALS: win this mission on %s for a [color=#cddcf0]silver medal[/color], on %s for %s (difficulty: the season screen).",
                     hard, expert, gold),
           Ink{.size = text_size(), .color = Color{1, 1, 1, 0.8f}})
        .expand();
}
void BriefingView::_basics_page() {
    _speak(Episode::squad_of(_p.ep).front(), rich("%s", std::string(WELCOME)));
    _bullets(*_content, MissionTexts::basics_lines());
}

void BriefingView::_intel_page() {
    const MissionTexts::Intel about = MissionTexts::intel_of(_mission);
    constexpr Color THREAT{1, 0.3f, 0.38f};
    _speak(Episode::squad_of(_p.ep).front(), MissionTexts::intel_speech(_mission));
    auto& box = _content->add<Panel>(
        Box{.fill = {0.08f, 0.02f, 0.06f, 0.85f}, .edge = THREAT, .radius = 4, .border = 2, .inner = 14});
    auto& row = box.add<Row>(18);
    row.add<Mugshot>(about.id, phone_or(130, 150));
    auto& stats = row.add<Column>(8);
    stats.expand();
    add_wrapped(stats, fmt("VEIL THREAT ASSESSMENT  ·  %s", upper(about.name)),
        {.size = text_size(), .color = THREAT.lighter(0.2f), .font = I18n->title_font(700)});
    for (const std::string& line : about.stats)
        stats.add<RichText>(MissionTexts::colorize(line), Ink{.size = text_size(), .color = Color{1, 1, 1, 0.9f}})
            .set_pointer(Pointer::ignore);
}

// ---- The squad ----

Button& BriefingView::_face(Control& to, const std::string& who, bool lit) {
    const float side = phone_or(92, 84);
    const Color accent = Episode::accent_of(who);
    auto& button = to.add<Button>();
    Look look;
    look.normal.box = Box{.fill = {0, 0, 0, 0.5f}, .edge = accent, .radius = 4, .border = 3, .inner = 4};
    look.hover.box = look.pressed.box = look.focus.box =
        Box{.fill = accent.alpha(0.3f), .edge = accent.lighter(0.4f), .radius = 4, .border = 4, .inner = 4};
    button.set_look(look);
    button.set_min_size({side, side});
    button.place(Align::start, Align::start);
    button.set_tooltip(Episode::name_of(who));
    if (const std::string face = picture_path(who + "_face.png"); file_exists(face))
        button.set_icon(load_soon(face), side - 8);
    if (!lit) button.set_tint({0.5f, 0.5f, 0.58f});
    return button;
}
void BriefingView::_choose(const std::string& focus, Fn change) {
    Audio->play_sfx("rotate");
    const float y = _content->find(focus)->rect_in(*_area).y;
    change();
    if (_assembles && _p.squad.size() == TEAM) {
        List team;
        for (const std::string& who : _p.squad) team.push_back(who);
        Settings->episode_teams.set(_mission["id"].text(), team);
    }
    _fill();
    Control& face = *_content->find(focus);
    face.take_focus();
    // The pressed face stays under the pointer, however long the new texts above it are
    later(&face, [this, &face, y] { _area->set_offset(_area->offset() + Vec2{0, face.rect_in(*_area).y - y}); });
}

void BriefingView::_squad_page() {
    std::vector<std::string>& squad = _p.squad;
    const std::string point = squad.empty() ? "" : squad.front();
    const bool picking = _assembles && squad.size() != TEAM;
    _speak(squad.empty() ? Episode::squad_of(_p.ep).front() : point,
        MissionTexts::member_speech(point, _mission, picking));
    auto& tools = _content->add();
    _bullets(tools.add<Column>(12), MissionTexts::squad_lines(_mission, squad));
    if (_assembles) {
        // Takes the room of the longest lines, so that the faces below stay where they are while the player picks
        auto& longest = tools.add<Column>(12);
        _bullets(longest, MissionTexts::squad_lines(_mission, Episode::everybody()));
        longest.set_tint(CLEAR);
        _section("ASSEMBLE THE TEAM: PICK ANY THREE");
        auto& row = _content->add<Flow>(Vec2{10, 10});
        for (const std::string& who : Episode::everybody()) {
            const auto at = std::find(squad.begin(), squad.end(), who);
            auto& pick = _face(row, who, at != squad.end());
            pick.name = "pick " + who;
            pick.pressed.connect(this, [this, who, &squad] {
                const auto chosen = std::find(squad.begin(), squad.end(), who);
                if (chosen == squad.end() && squad.size() >= TEAM) return;
                _choose("pick " + who, [&squad, chosen, &who] {
                    chosen != squad.end() ? void(squad.erase(chosen)) : squad.push_back(who);
                });
            });
        }
    }
    _section("WHO STARTS ON POINT?");
    auto& choice = _content->add<Strip>(is_narrow() ? Strip::down : Strip::across, 16);
    auto& row = choice.add<Row>(16);
    for (const std::string& who : Episode::everybody()) {
        const auto at = std::find(squad.begin(), squad.end(), who);
        if (at == squad.end()) continue;
        auto& lead = _face(row, who, who == point);
        lead.name = "lead " + who;
        lead.pressed.connect(this, [this, who, &squad] {
            _choose("lead " + who, [&squad, &who] {
                std::rotate(squad.begin(), std::find(squad.begin(), squad.end(), who),
                    std::find(squad.begin(), squad.end(), who) + 1);
            });
        });
    }
    if (!point.empty()) {
        auto& card = choice.add<Column>(4);
        card.expand();
        for (const Markup& line : MissionTexts::member_card(point, _mission["type"].text()))
            card.add<RichText>(line, Ink{.size = text_size(), .color = Color{1, 1, 1, 0.9f}})
                .set_pointer(Pointer::ignore);
    }
}
