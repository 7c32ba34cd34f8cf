#include "ui/shell/pages/home_hero.h"
#include "base/clock.h"
#include "core/effects.h"
#include "core/maker.h"
#include "core/month_log.h"
#include "core/palette.h"
#include "core/room_name.h"
#include "core/this_player.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_cards.h"
#include "ui/frame/first_run.h"
#include "ui/frame/server_links.h"
#include "ui/kit/popups.h"
#include "ui/kit/scenes/audio_viz.h"
#include "ui/kit/scenes/menu_logo.h"
#include "ui/lobby/friends.h"
#include "ui/play/round_flow.h"
#include "ui/records/achievements.h"
#include "ui/records/career.h"
#include "ui/records/last_round.h"
#include "ui/records/records.h"

static constexpr float GREETING = 0.6f;   // the greeting's part of the width on phones that lie flat

// ---- The people in the main lobby

static std::vector<std::string> people_in_lobby(const MainScreen& main) {
    const std::string home = lower(main.links->home_server(false).host);
    std::vector<std::string> nicks;
    for (const Presence::Server& server : main.friends->presence.servers)
        for (const Presence::Player& player : server.players)
            if (!home.empty() && lower(server.host) == home && room_key(player.room) == "lobby")
                nicks.push_back(player.nick);
    return nicks;
}
int in_home_lobby(const MainScreen& main) { return int(people_in_lobby(main).size()); }
std::string lobby_line(const MainScreen& main) {
    const std::vector<std::string> here = people_in_lobby(main);
    std::string line;
    if (here.size() == 1) line = tr("%s is in #Lobby", here[0]);
    if (here.size() == 2) line = tr("%s and %s are in #Lobby", here[0], here[1]);
    if (here.size() == 3) line = tr("%s, %s and %s are in #Lobby", here[0], here[1], here[2]);
    if (here.size() > 3) line = tr("%s, %s and %d others are in #Lobby", here[0], here[1], int(here.size()) - 2);
    const size_t elsewhere = main.friends->presence.discord.size();
    return elsewhere == 0 ? line : line + (line.empty() ? "" : " · ") + tr("%d on Discord", int(elsewhere));
}

// ---- The frame

HomeHero::HomeHero(Shell& shell) : _shell(shell), _main(shell.main) {
    news.count = [this] { return _news.size(); };
    news.show = [this](int way) { _show_news(way); };
    state.count = [this] { return _lines.size(); };
    state.show = [this](int) { _show_state(); };
}
void HomeHero::build(Control& to) {
    const Shape shape = _shell.shape();
    Box box = card_box();
    box.fill = Palette->BG_PANEL.alpha(1);   // opaque, as the pictures of the news fade into this colour
    box.radius = 10;
    box.inner = 0;
    Box rim = box;   // the border, drawn over the picture
    rim.fill = CLEAR;
    box.border = 0;
    auto& hero = to.add<Panel>(box);
    hero.set_clip(true);
    // A low upright window, as on a tablet: the news get less room than the cards
    const bool squat = shape.stacked && scene.size().y < 700;
    hero.set_min_size({0, shape.tiny ? 84.f : squat ? 132.f : shape.stacked ? 252.f : shape.low ? 180.f : 220.f});
    if (!shape.stacked) hero.expand(shape.tiny ? 0 : 1);
    auto& stage = hero.add();
    if (shape.stacked) stage.anchor({0, 0.5f, 1, 0.5f});
    else stage.anchor({shape.tiny ? 0.5f : 0.36f, 0, shape.tiny ? 0.5f : 0.64f, 1});
    stage.set_visible(!squat);
    follow(
        stage, _shell.changed, [this] { return _main.records->news->all(); },
        [this, &stage](const std::vector<News>& all) {
            _news = all;
            news.begin(stage);
            stage.clear();
            _show_news(0);
            if (_news.size() < 2) return;
            auto& dots = stage.add<Dots>(news);
            dots.place(Align::end, Align::start);
            dots.set_margin({0, 2, 8, 0});
        });
    if (shape.tiny && !shape.slim && is_phone()) {   // the spectrum fills the gap between greeting and news
        auto& spectrum = hero.add<AudioViz>(SpectrumLevels::music, 18);
        spectrum.tint = Palette->NEON_CYAN;
        spectrum.alpha = 0.75f;
        spectrum.height_frac = 0.95f;
        spectrum.anchor({0.56f, 0.1f, 0.1f, 0.8f});
    }
    auto& greeting = hero.add();
    greeting.set_pointer(Pointer::ignore);
    if (shape.stacked) greeting.anchor({0, 0, 1, squat ? 1 : 0.5f});
    else greeting.anchor({0, 0, shape.tiny ? GREETING : 0.42f, 1});
    _add_greeting(greeting);
    auto& edge = hero.add<Panel>(rim);
    edge.set_pointer(Pointer::ignore);
    edge.set_level(1);
}

// ---- The greeting, and a line about the game's state

void HomeHero::_add_greeting(Control& to) {
    const Shape shape = _shell.shape();
    auto& words = to.add<Strip>(shape.tiny ? Strip::across : Strip::down, shape.tiny ? 16.f : 4.f);
    words.set_pointer(Pointer::ignore);
    words.set_margin(shape.tiny ? Sides(16, 8, 8, 8) : Sides(24, 8, 24, 8));
    words.place(Align::fill, Align::center);
    auto& logo = words.add<MenuLogo>();
    logo.set_min_size(shape.tiny ? Vec2{shape.slim ? 0.19f * scene.size().x : 190.f, 50}
                                 : Vec2{0, shape.stacked ? 52.f
                                           : shape.low   ? 66.f
                                                         : 92.f});
    auto& lines = words.add<Column>(2);
    lines.place(Align::fill, Align::center);
    if (shape.tiny) lines.expand();
    const Align side = shape.tiny ? Align::start : Align::center;
    const std::string nick = trim(this_player().nick);
    const bool known = this_player().nick_chosen && !nick.empty();
    const std::string welcome = known ? tr("Welcome back, %s", nick) : tr("Welcome to Zelvarin");
    Ink ink = title_ink(18);
    if (shape.tiny) {   // a long name gets smaller letters, to fit beside the logo
        const float room = GREETING * (scene.size().x - 32) - logo.min_width() - 40;
        ink.size = std::clamp(std::floor(ink.size * room / ink.font.width(welcome, ink.size)), 13.f, ink.size);
    }
    auto& hello = lines.add<Label>(welcome, ink);
    hello.set_align(side);
    hello.set_overflow(Overflow::cut);
    auto& line = lines.add();
    line.set_min_size({0, press_height() - 6});   // all lines have this height, so that nothing around them moves
    follow(
        line, _shell.changed, [this] { return _lines_now(); },
        [this, &line](const std::vector<Line>& now) {
            _lines = now;
            state.begin(line);
            _show_state();
        });
}

std::vector<HomeHero::Line> HomeHero::_lines_now() const {
    std::vector<Line> lines;
    const Color ground = Palette->BG_PANEL;
    const std::vector<LadderRow> ladders = _main.records->career->now().ladders;
    const auto moved = std::find_if(ladders.begin(), ladders.end(),
        [](const LadderRow& row) { return row.games > 0 && row.delta.value_or(0) != 0; });
    if (const int days = Achievements::streak().days; days > 0)
        lines.push_back({fmt("🔥 %d", days), days == 1 ? tr("DAY STREAK - KEEP IT GOING") : tr("DAY STREAK"),
            legible(Palette->NEON_YELLOW, ground)});
    else if (moved != ladders.end())
        lines.push_back({fmt("%d  %+d", moved->rating, *moved->delta), tr("%s RATING", upper(tr(moved->name))),
            legible(*moved->delta > 0 ? Palette->NEON_CYAN : Palette->NEON_MAGENTA, ground)});
    else if (const auto& session = _main.round->session; session.games > 0)
        lines.push_back({std::to_string(session.games),
            session.wins > 0 ? tr("GAMES TODAY · %d WON", session.wins) : tr("GAMES TODAY"),
            legible(Palette->NEON_PINK, ground)});
    const ServerAddress server =
        Net->is_connected_to_server() ? ServerAddress{Net->last_host, Net->last_port} : _main.links->home_server();
    if (const RoundReport* round = _main.records->last_round->report();
        round && !round->room.empty() && round->server == server)
        lines.push_back({{}, tr("Back to %s", ChannelCards::display_name(round->room)), Palette->NEON_CYAN, Line::room,
            round->room});
    if (const std::string people = lobby_line(_main); !people.empty())
        lines.push_back({{}, people + "  ·  " + tr("Join ›"), good_color(), Line::lobby});
    if (const std::string month = MonthLog::prev_key(); _shell.shape().tiny
                                                        && local_date(unix_time()).day <= MonthLog::RECAP_DAYS
                                                        && MonthLog::summary(month).size() > 0)
        lines.push_back({{}, "📅 " + tr("Your %s on Zelvarin  ·  See it ›", tr(MonthLog::month_name(month))),
            legible(Palette->NEON_YELLOW, ground), Line::recap, month});
    if (const std::string hour = busiest_hour(_main); !hour.empty())
        lines.push_back({{}, "🕘 " + tr("Usually busiest around %s your time", hour), quiet_color()});
    if (const std::string page = maker_value("community"); _shell.shape().tiny && !page.empty())
        lines.push_back({{}, tr("Join the Zelvarin Discord ↗"), {0.55f, 0.6f, 1}, Line::community, page});
    if (lines.empty()) lines.push_back({{}, tr("Pick a mode, or press Quick Match."), quiet_color()});
    return lines;
}
void HomeHero::_show_state() {
    if (!state.face || _lines.empty()) return;
    const Line line = _lines[state.at];
    const Align side = _shell.shape().tiny ? Align::start : Align::center;
    state.face->clear();
    auto& row = state.face->add<Row>(8);
    row.place(side, Align::center);
    Ink value = title_ink(18), text = strong_ink(14);
    value.color = line.color;
    if (line.leads_to != Line::nothing) {
        auto& chip = small_button(row, line.text);
        chip.name = "state";
        chip.set_overflow(Overflow::cut);
        chip.expand();
        row.place(Align::fill, Align::center);
        chip.pressed.connect(&chip, [this] { _open(_lines[state.meant()]); });
        return;
    }
    if (!line.value.empty()) row.add<Label>(line.value, value);
    else text.color = line.color;
    row.add<Label>(line.text, text);
    if (effects().ambience == 0) return;
    row.fade_to(0, 0);
    row.fade_to(1, 240, Ease::sine);
}
void HomeHero::_open(const Line& line) {
    if (line.leads_to == Line::room) _shell.play(line.where);
    if (line.leads_to == Line::lobby) _shell.go_home_lobby();
    if (line.leads_to == Line::recap) _shell.go("recap/" + line.where);
    if (line.leads_to == Line::community) open_url(line.where);
}

// ---- News

void HomeHero::_open_news(const News& item) {
    if (!item.url.empty()) open_url(item.url);
    else if (item.release) _main.first_run->show_whats_new();
    else _main.popups->show_info_popup(item.title, item.text);
}
void HomeHero::_show_news(int way) {
    static constexpr const char *DARK[] = {"hoard", "desert", "storm", "clockwork", "jungle"},
                                *BRIGHT[] = {"balloons", "candy", "autumn", "desert", "jungle"};
    const auto& pictures = classic_chrome() ? BRIGHT : DARK;   // pictures for news that have none
    if (!news.face || _news.empty()) return;
    const News& item = _news[news.at];
    const Weak<Control> old = _card;
    auto& card = news.face->add<Button>();
    card.name = "news";
    card.set_look({.normal = {Box(), {}}});
    card.pressed.connect(&card, [this] { _open_news(_news[news.meant()]); });
    // The first item shows the fighters. Not in the light theme, whose dark words need a bright picture
    const bool cover = news.at == 0 && !classic_chrome();
    const std::string drawn = cover ? "cover" : fmt("banners/%s", pictures[news.at % std::size(pictures)]);
    card.add<PictureBox>(item.picture ? item.picture : load_soon(fmt("assets/images/%s.jpg", drawn)), Fit::cover)
        .keep_in_view({0.5f, cover ? 0.69f : 0.5f});
    const bool stacked = _shell.shape().stacked, tiny = _shell.shape().tiny;
    // Fades the picture into the panel where the words stand
    auto& veil = card.add<Drawing>([stacked](Canvas& c) {
        const Vec2 s = c.size();
        const Color dark = Palette->BG_PANEL.alpha(1), none = dark.alpha(0), foot = dark.alpha(0.88f);
        const Vec2 left[] = {{0, 0}, {0.4f * s.x, 0}, {0.4f * s.x, s.y}, {0, s.y}},
                   top[] = {{0, 0}, {s.x, 0}, {s.x, 0.3f * s.y}, {0, 0.3f * s.y}};
        const Color across[] = {dark, none, none, dark}, down[] = {dark, dark, none, none};
        // Drawn twice, which makes the fade's edge invisible
        for (int i = 0; i < 2; ++i) c.polygon(stacked ? top : left, stacked ? down : across);
        const float rise = s.y - std::min(130.f, 0.8f * s.y);
        const Vec2 low[] = {{0, rise}, {s.x, rise}, s, {0, s.y}};
        const Color rising[] = {none, none, foot, foot};
        c.polygon(low, rising);
    });
    veil.set_pointer(Pointer::ignore);
    auto& words = card.add<Column>(2);
    words.set_pointer(Pointer::ignore);
    words.place(Align::fill, Align::end);
    words.set_margin(stacked ? Sides(18, 0, 18, 10) : tiny ? Sides(80, 0, 14, 8) : Sides(150, 0, 24, 16));
    const std::string text = item.date + (item.date.empty() || item.text.empty() ? "" : " · ") + item.text;
    for (auto [line, ink] : {std::pair(item.title, title_ink(tiny      ? 15
                                                             : stacked ? 17
                                                                       : 20)),
             {tiny ? "" : text, strong_ink(14)}}) {
        if (line.empty()) continue;
        auto& label = words.add<Label>(line, ink);
        label.set_overflow(stacked || tiny ? Overflow::cut : Overflow::wrap);
        label.set_max_lines(2);
        label.set_align(stacked ? Align::start : Align::end);
    }
    _card = card;
    if (!old || way == 0) return;
    if (effects().ambience == 0) return old->remove();
    card.fade_to(0, 0);
    card.fade_to(1, 400, Ease::sine);
    card.set_shift({float(way) * 40, 0});
    card.shift_to({}, 400, Ease::cubic_out);
    after_ms(old.get(), 400, [old] {
        if (old) old->remove();
    });
}
