#include "base/clock.h"
#include "base/number_text.h"
#include "core/cosmetics.h"
#include "core/settings.h"
#include "game/fighters.h"
#include "game/replay.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/identify.h"
#include "ui/kit/rank_crest.h"
#include "ui/kit/scenes/banner_art.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/lobby.h"
#include "ui/people/friend_rows.h"
#include "ui/people/name_prompts.h"
#include "ui/people/people.h"
#include "ui/play/round_flow.h"
#include "ui/records/achievements.h"
#include "ui/records/card_post.h"
#include "ui/records/career.h"
#include "ui/records/playtime.h"
#include "ui/records/records.h"
#include "ui/records/room_records.h"
#include "ui/records/share_card.h"
#include "ui/shell/option_rows.h"
#include "ui/shell/pages.h"
#include "ui/shell/pages/standing.h"

namespace {

constexpr int ASKING_MS = 1500;   // how long the button REFRESH shows that it is asking

class CareerPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;
    void opened() override { main.records->career->wanted(); }

private:
    void _add_refresh(Control& to);
    void _add_name(Control& to), _add_picture(Control& to), _add_buttons(Control& to), _add_identity(Control& to);
    void _add_rank(Control& to), _add_record(Control& to), _add_ladders(Control& to);
    void _add_online(Control& to), _add_modes(Control& to), _add_device(Control& to);
    ShareCard _card();
    std::string _standing();

    Shared<CareerRecord> _career{this, changed, [this] { return main.records->career->now(); }};
    int64_t _asked_ms = -ASKING_MS;
    // False while the page opens, as unlocking the passwords takes a moment the first time
    bool _reads_passwords = false;
    std::string _mode;   // the mode that BY MODE shows; empty: all modes
};

std::string typed_nick() { return trim(Settings->nick); }
void add_part(std::string& line, const std::string& part) { line += (line.empty() ? "" : "  ·  ") + part; }

ShareCard CareerPage::_card() {
    const CareerRecord& career = _career();
    ShareCard card{.nick = typed_nick(),
        .tier = career.crest(),
        .rating = career.rating,
        .games = career.online["games"].integer(),
        .wins = career.online["wins"].integer(),
        .registered = career.verified,
        .banner = Cosmetics->banner(),
        .mastery = Fighters::own_best_mastery().title};
    if (const LadderRow* best = career.best()) card.best = {best->name, best->rating, best->tier};
    if (card.games > 0) card.axes = radar_axes_for(career.online);
    return card;
}

Control* CareerPage::build(Control& head, Control& body) {
    const Shape shape = shell.shape();
    const Strip::Way way = shape.single ? Strip::down : Strip::across;
    const bool picture = !shape.stacked && !shape.low && !typed_nick().empty();
    _add_refresh(add_head(head));
    auto& top = body.add<Strip>(way, 12.f);
    if (picture) _add_picture(top);
    else _add_name(top);
    _add_identity(top);

    add_caption(body, "STATS");
    auto& stats = body.add<Strip>(way, 12.f);
    if (!picture) _add_rank(stats);
    _add_record(stats);
    add_live(
        body,
        [this] {
            const std::string& missing = main.records->career->missing();
            std::string note = _career().cached_at > 0
                                 ? tr("Last updated %s - connect for the latest.", FriendRows::ago(_career().cached_at))
                                 : "";
            // Without any known server, there is no record to miss
            if (missing.empty() || missing == "nowhere") return note;
            if (!note.empty()) note += "\n";
            return note
                 + (missing == "unregistered"
                         ? tr("No online record for %s. Register the name (Profile, Nick password) to keep one.",
                               typed_nick())
                         : tr("Couldn't reach the server for your online record. Try REFRESH again in a moment."));
        },
        [](Control& to, const std::string& note) {
            if (!note.empty()) add_wrapped(add_card(to, {14, 9, 14, 10}), note, quiet_ink(13));
        });
    _add_ladders(body);
    return body.find("name");
}

void CareerPage::_add_refresh(Control& to) {
    auto& refresh = row_button(to, "REFRESH");
    refresh.name = "refresh";
    refresh.set_tooltip("Ask the server for your record, rating and ladders again");
    const auto show = [this, &refresh] {
        const int left = int(_asked_ms + ASKING_MS - now_ms());
        refresh.set_text(left > 0 ? Text("REFRESHING…") : Text("REFRESH"));
        return left;
    };
    refresh.pressed.connect(this, [this, &refresh, show] {
        _asked_ms = now_ms();
        main.records->career->refresh();
        after_ms(&refresh, show(), show);
    });
    if (const int left = show(); left > 0) after_ms(&refresh, left, show);
}

// ---- The player's profile

void CareerPage::_add_picture(Control& to) {   // the player's card, as others see it
    constexpr float SHAPE = CardExport::SIZE.x / CardExport::SIZE.y;
    const float height = std::clamp(0.36f * scene.size().y, 220.f, 340.f);
    auto& column = to.add<Column>(10);
    column.place(Align::start, Align::start);
    auto& room = column.add();
    room.set_min_size({height * SHAPE, height});
    add_live(
        room, [this] { return _card(); },
        [](Control& to, const ShareCard& card) {
            auto& picture = to.add<PictureBox>();
            Target& target = picture.attach<Target>();
            target.paint(CardExport::SIZE, [card](Canvas& c) { card.draw(c); });
            picture.set_picture(target.picture());
            picture.set_radius(classic_chrome() ? 3.f : 10.f);
        });
    _add_buttons(column);
}

std::string CareerPage::_standing() {
    const CareerRecord& career = _career();
    std::string line;
    if (career.crest() >= 0 && career.rating > 0) add_part(line, fmt("%s %d", upper(tr(career.tier)), career.rating));
    else if (career.crest() == RankCrest::TIER_PLACEMENT) add_part(line, tr("Placement"));
    if (const LadderRow* best = career.best()) add_part(line, tr("best %s %d", tr(best->name), best->rating));
    if (const int games = career.online["games"].integer(); games > 0)
        add_part(line, tr("%d games · %d wins", games, career.online["wins"].integer()));
    return line;
}
void CareerPage::_add_name(Control& to) {
    auto& card = add_card(to);
    card.expand();
    card.set_clip(true);
    add_live(
        card, [] { return Cosmetics->banner(); },
        [](Control& to, const std::string& banner) {
            if (PictureBox* const art = BannerArt::add_to(to, banner)) art->set_margin({-16, -12, -16, -14});
        });
    auto& lines = card.add<Column>(12);
    auto& line = lines.add<Row>(14);
    add_live(
        line, [] { return typed_nick(); },
        [](Control& to, const std::string& nick) { to.add<ChatAvatar>(nick, 60.f); });
    add_live(
        line, [this] { return _career().crest(); },
        [](Control& to, int crest) {
            if (crest >= RankCrest::TIER_PLACEMENT) add_crest(to, crest, 40).place(Align::center, Align::center);
        });
    auto& words = text_column(line);
    auto& name = words.add<Label>(Text(), title_ink(24));
    name.set_overflow(Overflow::cut);
    follow(
        name, typed_nick, [&name](const std::string& nick) { name.set_text(nick.empty() ? tr("No name set") : nick); });
    auto& standing = add_wrapped(words, Text(), strong_ink(14));
    follow(
        standing, [this] { return std::pair(_standing(), _career().crest()); },
        [&standing](const std::pair<std::string, int>& now) {
            Ink ink = quiet_ink(14);
            if (now.second >= 0) ink.color = crest_color(now.second);
            standing.set_ink(ink);
            standing.set_text(now.first);
        });
    _add_buttons(lines);
}

void CareerPage::_add_buttons(Control& to) {
    auto& line = to.add<Flow>(Vec2{6, 6});
    auto& name = row_button(line, "CHANGE NAME");
    name.name = "name";
    name.pressed.connect(this, [this] { main.people->name_prompts->edit(); });
    if (typed_nick().empty()) return;
    auto& view = row_button(line, "VIEW AS OTHERS SEE YOU");
    view.set_tooltip("Your player page, the one other players open");
    view.pressed.connect(this, [this] {   // the page is found by the nick as servers write it: "Jorg" for "Jörg"
        shell.go("who/" + (Net->is_connected_to_server() ? Net->nick : registered_nick()));
    });
    auto& month = row_button(line, "MY MONTH");
    month.set_tooltip("Your month on Zelvarin as a picture to post");
    month.pressed.connect(this, [this] { shell.go("recap"); });
    auto& share = row_button(line, "SHARE MY CARD");
    share.name = "share";
    share.set_tooltip("Save a picture of your rank, ladders and stats to post");
    share.pressed.connect(this, [this, &share] { main.records->posting->post(share, _card()); });
}

void CareerPage::_add_identity(Control& to) {
    auto& card = add_card(to, {8, 12, 8, 10});
    card.expand(1.25f);
    card.place(Align::fill, Align::start);
    auto& lines = card.add<Column>(2);
    lines.add<Label>("IDENTITY", small_ink(12)).set_margin({8, 0, 0, 4});
    const auto row = [this, &lines](
                         const char* name, Text label, Text hint, std::function<std::string()> value, Fn act) {
        add_live(lines, std::move(value),
            [name, label = std::move(label), hint = std::move(hint), act = std::move(act)](
                Control& to, const std::string& now) {
                auto& button = add_setting(to, label, hint, now);
                button.name = name;
                button.pressed.connect(&button, act);
            });
    };
    row(
        "team", "Team", "Teammates' garbage passes through you.",
        [] {
            const std::string team = trim(plain_text(Net->is_connected_to_server() ? Net->team : Settings->team));
            return team.empty() ? tr("None") : team;
        },
        [this] { main.lobby->ask_for_team(); });
    after_ms(&card, 250, [this] { _reads_passwords = true, shell.refresh(); });
    row(
        "password", "Nick password", "Identifies you automatically on connect.",
        [this] {
            return !_reads_passwords                                                    ? ""
                 : Settings->get_nick_cred(Settings->last_host, Settings->nick).empty() ? tr("No password saved")
                                                                                        : tr("Password saved");
        },
        [this] { main.identify->open_dialog(); });
    row(
        "mutes", "Muted players", "Hidden from chat and the partyline.",
        [] { return std::to_string(Settings->muted_nicks.size()); }, [this] { shell.go("mutes"); });
    row(
        "replays", "Replays", "Watch a game back, or keep one.",
        [] { return tr("%d saved", int(Replay->list().size())); }, [this] { shell.go("replays"); });
}

// ---- The player's record

void CareerPage::_add_rank(Control& to) {
    auto& card = add_card(to);
    card.expand();
    add_live(
        card, [this] { return _career(); },
        [](Control& to, const CareerRecord& now) {
            auto& lines = to.add<Column>(5);
            lines.add<Label>("RANK", small_ink(12));
            if (now.rating <= 0) {
                lines.add<Label>("Unrated", Ink{.size = 24, .color = quiet_color()});
                return void(add_wrapped(lines, "Play a few rated games and a rank appears here.", small_ink(12)));
            }
            auto& line = lines.add<Row>(10);
            add_crest(line, now.crest(), 34);
            Ink ink = title_ink(20);
            ink.color = crest_color(now.crest());
            line.add<Label>(upper(tr(now.tier)), ink).place(Align::start, Align::center);
            lines.add<Label>(std::to_string(now.rating), title_ink(30));
            if (now.rd > 0)
                lines.add<Label>(now.rd >= 110 ? Text("Provisional — still settling") : Text("Settled"), small_ink(12));
            if (now.history.size() > 1) {
                const int count = int(now.history.size()), change = now.history.back() - now.history.front();
                auto& line = add_sparkline(lines, now.history, {0, 38});
                line.set_pointer(Pointer::stop);
                line.set_tooltip(tr("Your overall after each of your last %d rated games", count));
                lines.add<Label>(tr("Last %d games: %s", count, change < 0 ? fmt("−%d", -change) : fmt("+%d", change)),
                    small_ink(12));
            }
            if (now.span.goes_on()) {
                add_way_bar(lines, now.span, 6);
                lines.add<Label>(now.span.to_next(), small_ink(12));
            } else if (!now.span.note.empty()) add_wrapped(lines, now.span.note, small_ink(12));
            add_wrapped(lines, "Across every room. Each ladder is on the RANKED tab.", small_ink(12));
        });
}

void CareerPage::_add_record(Control& to) {
    const bool narrow = shell.shape().stacked || scene.size().x < 1000;   // the figures have no room beside the radar
    auto& card = add_card(to);
    card.expand(2);
    auto& all = card.add<Column>(12);
    auto& parts = all.add<Strip>(narrow ? Strip::down : Strip::across, 18.f);
    auto& figures = parts.add<Column>(14);
    figures.expand();
    figures.place(Align::fill, Align::start);
    _add_online(figures);
    _add_modes(figures);
    _add_device(figures);
    const auto online = [this] { return _career().online; };
    add_live(parts, online, [](Control& to, const Map& record) {
        if (const int games = record["games"].integer(); games > 0)
            add_radar(to, radar_axes_for(record), tr("All-time · %d games", games));
    }).place(Align::center, Align::center);
    add_live(all, online, [narrow](Control& to, const Map& record) {
        if (record["games"].integer() > 0) add_radar_legend(to, narrow || is_phone() ? 1 : 2);
    });
}
void CareerPage::_add_online(Control& to) {
    add_live(
        to, [this] { return _career().online; },
        [](Control& to, const Map& record) {
            const int games = record["games"].integer();
            if (games <= 0) return;
            auto& lines = to.add<Column>(6);
            lines.add<Label>("ONLINE", small_ink(12));
            auto& grid = lines.add<Grid>(3, Vec2{14, 6});
            add_figure(grid, with_commas(games), "Games");
            add_figure(grid, with_commas(record["wins"].integer()), "Wins");
            add_figure(grid, record["winpct"].text("0") + "%", "Win rate");
            std::string rates;
            const auto add = [&rates](const std::string& part) { rates += (rates.empty() ? "" : " · ") + part; };
            if (const std::string ppm = record["ppm"].text(); !ppm.empty()) add(tr("%s pieces/min", ppm));
            if (const std::string apm = record["apm"].text(); !apm.empty()) add(tr("%s attack/min", apm));
            if (const int cleared = record["lines"].integer(); cleared > 0) add(tr("%d lines cleared", cleared));
            if (!rates.empty()) add_wrapped(lines, rates, small_ink(12));
        });
}

void CareerPage::_add_modes(Control& to) {
    struct Modes {
        std::vector<std::pair<std::string, std::string>> all{};   // keys and labels
        std::string shown{};
        int games = 0, wins = 0, streak = 0, best = 0;
        bool operator==(const Modes&) const = default;
    };
    add_live(
        to,
        [this] {
            Modes now{.all = {{"", tr("ALL")}}, .streak = Settings->win_streak, .best = Settings->best_win_streak};
            const auto modes = main.records->rooms->mode_rows();
            for (const RoomRecords::Mode& mode : modes) {
                now.all.push_back({mode.key, tr(upper(mode.label))});
                if (mode.key == _mode) now.shown = _mode;
            }
            for (const RoomRecords::Mode& mode : modes)
                if (now.shown.empty() || mode.key == now.shown) now.games += mode.games, now.wins += mode.wins;
            return now;
        },
        [this](Control& to, const Modes& now) {
            if (now.all.size() == 1 && now.best <= 0) return;
            auto& lines = to.add<Column>(6);
            lines.add<Label>("BY MODE", small_ink(12));
            auto& chips = lines.add<Flow>(Vec2{6, 6});
            for (const auto& [key, label] : now.all) {
                auto& chip = add_tab(chips, label, true);
                chip.name = "mode " + key;
                chip.set_min_size({0, press_height()});
                chip.set_on(key == now.shown);
                chip.pressed.connect(this, [this, key = key] {
                    _mode = key;
                    shell.refresh();
                });
            }
            auto& grid = lines.add<Grid>(shell.shape().stacked || scene.size().x < 1000 ? 3 : 5, Vec2{14, 6});
            add_figure(grid, with_commas(now.games), "Games");
            add_figure(grid, with_commas(now.wins), "Wins");
            add_figure(grid, now.games > 0 ? fmt("%d%%", 100.0 * now.wins / now.games) : "-", "Win rate");
            add_figure(grid, std::to_string(now.streak), "Current streak");
            add_figure(grid, std::to_string(now.best), "Best streak");
            add_wrapped(
                lines, "Online games played on this device. Streaks count wins in a row, any room.", small_ink(12));
        });
}

void CareerPage::_add_device(Control& to) {
    struct Device {
        int games = 0, lines = 0, days = 0, minutes = 0, week = 0, session = 0;
        bool operator==(const Device&) const = default;
    };
    add_live(
        to,
        [this] {
            const Playtime::Summary time = main.records->playtime->summary();
            return Device{Settings->solo_games, Settings->solo_lines_total, Achievements::streak().days,
                time.total / 60, time.week / 60, main.round->session.games};
        },
        [this](Control& to, const Device& now) {
            auto& lines = to.add<Column>(6);
            const auto figure = [](Control& grid, int number, Text label) {
                add_figure(grid, number > 0 ? with_commas(number) : "—", std::move(label));
            };
            lines.add<Label>("ON THIS DEVICE", small_ink(12));
            auto& grid = lines.add<Grid>(3, Vec2{14, 6});
            figure(grid, now.games, "Solo games");
            figure(grid, now.lines, "Lines");
            figure(grid, now.days, "Day streak");
            if (now.minutes > 0) {
                const Playtime::Summary time = main.records->playtime->summary();
                std::string facts;
                if (time.week > 0) add_part(facts, tr("%s this week", Playtime::text(time.week)));
                add_part(facts, tr("%s online · %s solo", Playtime::text(time.online), Playtime::text(time.solo)));
                if (!time.top_mode.empty())
                    add_part(facts, tr("most: %s, %s", tr(time.top_mode), Playtime::text(time.top_secs)));
                auto& line = lines.add<Row>(16);
                auto& total = line.add<Column>(0);
                total.add<Label>(Playtime::text(time.total), title_ink(19));
                total.add<Label>("Played", small_ink(12));
                auto& words = add_wrapped(line, facts, small_ink(12));
                words.expand();
                words.place(Align::fill, Align::center);
            }
            if (now.session == 0) return;
            const auto& session = main.round->session;
            lines.add<Label>("THIS SESSION", small_ink(12));
            auto& played = lines.add<Grid>(3, Vec2{14, 6});
            add_figure(played, with_commas(session.games), "Played");
            add_figure(played, with_commas(session.wins), "Won");
            add_figure(played, with_commas(session.lines), "Lines");
        });
}

void CareerPage::_add_ladders(Control& to) {
    auto& line = add_card(to).add<Row>(12);
    auto& words = text_column(line);
    words.add<Label>("RANKED LADDERS", small_ink(12));
    auto& now = add_wrapped(words, Text(), strong_ink(14));
    follow(
        now,
        [this]() -> std::string {
            const std::vector<LadderRow>& all = _career().ladders;
            const LadderRow* const best = _career().best();
            if (!best) return tr("No ladder played yet.");
            const std::string tier = upper(tr(best->tier)), name = tr(best->name);
            const auto played =
                std::count_if(all.begin(), all.end(), [](const LadderRow& row) { return row.games > 0; });
            return (best->games == 1 ? tr("Best: %s, %d %s (1 game)", name, best->rating, tier)
                                     : tr("Best: %s, %d %s (%d games)", name, best->rating, tier, best->games))
                 + "  ·  " + tr("%d of %d ladders played", int(played), int(all.size()));
        },
        [&now](const std::string& text) { now.set_text(text); });
    row_button(line, "ALL LADDERS ›").pressed.connect(this, [this] { shell.go("ranked"); });
}

}

std::unique_ptr<Page> career_page(Shell& shell) { return std::make_unique<CareerPage>(shell); }
