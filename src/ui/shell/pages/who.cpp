#include "base/clock.h"
#include "base/encoding.h"
#include "base/number_text.h"
#include "base/utf8.h"
#include "core/cosmetics.h"
#include "core/maker.h"
#include "core/this_player.h"
#include "game/achievements.h"
#include "net/net.h"
#include "platform/system/files.h"
#include "platform/system/system.h"
#include "ui/connect/channel_cards.h"
#include "ui/kit/popups.h"
#include "ui/kit/scenes/banner_art.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/pm_convos.h"
#include "ui/people/challenges.h"
#include "ui/records/ranks.h"
#include "ui/people/people.h"
#include "ui/shell/pages.h"
#include "ui/shell/pages/person.h"
#include "ui/shell/pages/standing.h"
#include "ui/shell/pages/who_record.h"

namespace {

constexpr int LOOKING_MS = 4000, FRESH_MS = 30000;

struct Identity {   // all that the first card shows
    std::string status{}, page{};
    FriendRows::Row way{};
    bool registered = false, veteran = false, befriended = false, muted = false;
    int banner = 0;
    bool online = false, you = false, cpu = false, messages = false, challenges = false;
    bool operator==(const Identity&) const = default;
};

// The page about a player, such as "who/Kelda"; without a name, about ourselves. It asks servers for the player's
// record when it opens. Friends, mutes and the players of our room are known anyway.
class WhoPage : public Page {
public:
    explicit WhoPage(Shell&);
    Control* build(Control& head, Control& body) override;

private:
    void _ask(), _heard();
    Identity _identity() const;
    std::string _status(const FriendRows::Row& place) const;
    void _add_identity(Control& to, const Identity&), _add_actions(Control& to, const Identity&);
    void _add_rank(Control& to), _add_figures(Control& to);
    void _add_finishes(Control& to, const WhoRecord&), _add_ladders(Control& to, const WhoRecord&),
        _add_achievements(Control& to, const WhoRecord&);
    std::string _missing(const char* otherwise) const {
        return _looking.running() ? tr("Looking them up…") : tr(otherwise);
    }

    std::string _nick;
    int64_t _asked_ms = 0;
    bool _asked_where = false;   // our server has been asked where the player is
    Wait _looking;
    Map _whois, _profile;
    WhoRecord _record;   // made from both answers
};

// ---- Answers of servers

WhoPage::WhoPage(Shell& shell) : Page(shell) {
    const auto asked_about = [this](const std::string& nick) { return !_nick.empty() && same_person(nick, _nick); };
    Net->whois_result.connect(this, [this, asked_about](const Map& answer) {
        if (!asked_about(answer["nick"].text())) return;
        _whois = answer;
        _looking.stop();
        _heard();
    });
    Net->profile_result.connect(this, [this, asked_about](const std::string& nick, const Map& answer) {
        if (!asked_about(nick)) return;
        _profile = answer;
        if (!_asked_where) _looking.stop();
        _heard();
    });
    const auto ask_anew = [this] {   // another server may have other answers
        _asked_ms = 0;
        if (this->shell.shows("who")) _ask(), this->shell.refresh();
    };
    Net->logged_in.connect(this, ask_anew);
    Net->disconnected.connect(this, ask_anew);
}
void WhoPage::_heard() {
    _record = WhoRecord::of(_whois, _profile);
    shell.refresh();
}
void WhoPage::_ask() {
    _whois = _profile = {};
    _record = {};
    _asked_ms = now_ms();
    _asked_where = main.pm_convos->possible();
    const std::string home = maker_value("home_server");
    if (_nick.empty() || (!_asked_where && home.empty())) return _looking.stop();
    _looking = after_ms(this, LOOKING_MS, [this] { shell.refresh(); });
    if (_asked_where) Net->send_whois_query(_nick);
    _asked_where ? Net->request_profile(_nick) : Net->request_profile(_nick, home, Protocol::PORT_ZELVARIN);
}

// ---- The page

Control* WhoPage::build(Control& head, Control& body) {
    const std::string nick = trim(plain_text(what().empty() ? this_player().nick : what()));
    if (std::exchange(_nick, nick) != nick || now_ms() - _asked_ms > FRESH_MS) _ask();
    add_head(head);
    if (_nick.empty()) return add_note(body, "No name set"), nullptr;

    add_live(
        body, [this] { return _identity(); }, [this](Control& to, const Identity& now) { _add_identity(to, now); });
    const bool single = shell.shape().single;
    const auto known = [this] { return std::pair(_record, _looking.running()); };
    add_live(body, known, [this, single](Control& to, const auto&) {
        auto& cards = to.add<Strip>(single ? Strip::down : Strip::across, 12.f);
        _add_rank(cards);
        _add_figures(cards);
    });
    add_live(
        body, [this] { return _record; },
        [this](Control& to, const WhoRecord& who) {
            auto& cards = to.add<Column>(12);
            if (!who.finishes.empty()) _add_finishes(cards, who);
            if (!who.ladders.empty()) _add_ladders(cards, who);
            if (!who.achievements.empty()) _add_achievements(cards, who);
        });
    return nullptr;
}

// ---- The first card: who the player is, and what we can do

std::string WhoPage::_status(const FriendRows::Row& place) const {
    const int slot = slot_of_nick(_nick);
    const auto seat = Net->players.find(slot);
    const std::string team = seat == Net->players.end() ? "" : trim(plain_text(seat->second.team)),
                      room = place.chan.empty() ? _record.room : place.chan;
    std::vector<std::string> parts;
    if (_record.online || place.online)
        parts.push_back(tr("Online") + (room.empty() ? "" : " · " + ChannelCards::wire_name(room)));
    else if (_looking.running()) parts.push_back(tr("Looking them up…"));
    else
        parts.push_back(
            _asked_where || is_own_nick(_nick) ? tr("Offline") : tr("Where they are isn't known from here"));
    if (!team.empty()) parts.push_back(tr("Team %s", team));
    if (_record.away) parts.push_back(tr("Away"));
    if (_record.cpu || Net->is_cpu(slot)) parts.push_back(tr("CPU"));
    std::string all;
    for (const std::string& part : parts) all += (all.empty() ? "" : "  ·  ") + part;
    return all;
}
Identity WhoPage::_identity() const {
    const FriendRows::Row place = whereabouts(main, _nick, _record.online ? _record.room : "");
    const bool you = is_own_nick(_nick);
    const int slot = slot_of_nick(_nick);
    const auto flair = Net->flair.find(slot);
    const int banner = you                                                   ? Cosmetics->banner_idx()
                     : flair != Net->flair.end() && flair->second.banner > 0 ? flair->second.banner
                                                                             : _record.banner;
    // Our server has answered that the player isn't there
    const bool gone = _asked_where && !_looking.running() && !_record.online;
    return {.status = _status(place),
        .page = _record.page,
        .way = place,
        .registered = _record.registered,
        .veteran = !_record.finishes.empty(),
        .befriended = main.friends->has(_nick),
        .muted = main.chat->is_muted(_nick),
        .banner = banner,
        .online = _record.online || place.online,
        .you = you,
        .cpu = _record.cpu || Net->is_cpu(slot),
        .messages = main.pm_convos->possible() && !gone,
        .challenges = main.people->challenges->can_challenge(_nick) && !gone};
}

void WhoPage::_add_identity(Control& to, const Identity& now) {
    const bool stacked = shell.shape().stacked;
    auto& card = add_card(to);
    if (PictureBox* const art = BannerArt::add_to(card, id_at(CosmeticStore::BANNERS, now.banner))) {
        art->set_margin({-16, -12, -16, -14});   // up to the card's edges
        card.set_clip(true);
        card.set_min_size({0, 150});
    }
    auto& lines = card.add<Column>(12);
    lines.place(Align::fill, Align::end);
    auto& line = lines.add<Row>(16);
    line.add<ChatAvatar>(_nick, stacked ? 52.f : 64.f).place(Align::start, Align::center);
    auto& words = text_column(line);
    auto& first = words.add<Flow>(Vec2{8, 6});
    auto& name = first.add<Label>(_nick, title_ink(24));
    name.set_overflow(Overflow::cut);
    name.set_min_size({std::min(title_ink(24).font.width(_nick, 24) + 4, 260.f), 0});
    if (now.registered) add_pill(first, "✔ REGISTERED", Palette->NEON_CYAN);
    if (now.veteran) add_pill(first, "🏛 " + tr("HALL OF FAME"), Palette->NEON_YELLOW);
    if (now.befriended) add_pill(first, "★ FRIEND", Palette->NEON_YELLOW);
    if (now.muted) add_pill(first, "MUTED", quiet_color());
    Ink ink = quiet_ink(14);
    if (now.online) ink.color = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
    add_wrapped(words, now.status, ink);
    _add_actions(lines, now);
}
void WhoPage::_add_actions(Control& to, const Identity& now) {
    if (now.cpu || (now.you && now.page.empty())) return;
    auto& line = to.add<Flow>(Vec2{8, 8});
    const auto act = [this, &line](Text text, const char* id, std::function<void(const std::string&)> run) -> Button& {
        auto& button = row_button(line, std::move(text));
        button.name = id;
        button.pressed.connect(&button, [run = std::move(run), nick = _nick] { run(nick); });
        return button;
    };
    if (!now.you) {
        add_way(line, main, now.way);
        if (now.messages) act("MESSAGE", "message", [this](const std::string& nick) { main.pm_convos->open(nick); });
        if (now.challenges)
            act("CHALLENGE", "challenge", [this](const std::string& nick) {
                main.people->challenges->challenge(nick);
            }).set_tooltip(tr("Challenge %s to an unrated Pugilox match", _nick));
        act(now.befriended ? Text("REMOVE FRIEND") : Text("ADD FRIEND"), "friend",
            [this, on = !now.befriended](const std::string& nick) { main.friends->set(nick, on); });
        act(now.muted ? Text("UNMUTE") : Text("MUTE"), "mute", [this, on = !now.muted](const std::string& nick) {
            main.chat->set_muted(nick, on);
            shell.refresh();
        });
    }
    if (!now.page.empty())
        act("FULL PROFILE ↗", "page", [page = now.page](const std::string&) {
            open_url(page);
        }).set_tooltip(shortened(now.page, 200));
}

// ---- Rank and figures

void WhoPage::_add_rank(Control& to) {
    auto& card = add_card(to);
    card.expand();
    auto& lines = card.add<Column>(4);
    lines.add<Label>("RANK", small_ink(12));
    if (_record.rating <= 0) {
        Ink ink = title_ink(24);
        ink.color = quiet_color();
        lines.add<Label>("Unrated", ink);
        return void(add_wrapped(lines, _missing("No rated games this server can show."), quiet_ink(13)));
    }
    if (!_record.tier.empty()) {
        auto& row = lines.add<Row>(10);
        if (const int tier = tier_index(_record.tier); tier >= 0) add_crest(row, tier, 30, _record.rated_games >= 10);
        Ink ink = title_ink(20);
        ink.color = legible(tier_name_color(_record.tier), Palette->BG_PANEL);
        auto& tier = row.add<Label>(upper(tr(_record.tier)), ink);
        tier.set_overflow(Overflow::cut);
        tier.expand();
    }
    lines.add<Label>(std::to_string(_record.rating), title_ink(30));
    std::string about = _record.rated_name ? tr("Registered") : tr("Unregistered");
    if (const int games = _record.rated_games; games > 0)
        about += " · " + (games == 1 ? tr("%d rated game", games) : tr("%d rated games", games));
    add_wrapped(lines, about, quiet_ink(13));
}

void WhoPage::_add_figures(Control& to) {
    auto& card = add_card(to);
    card.expand(2.2f);
    auto& lines = card.add<Column>(8);
    lines.add<Label>(_record.this_visit ? Text("RECORD · THIS SESSION") : Text("RECORD"), small_ink(12));
    const Map& figures = _record.figures;
    if (!figures.has("games"))
        return void(add_wrapped(lines, _missing("No games on record this server can show."), quiet_ink(14)));
    const bool single = shell.shape().single;
    auto& parts = lines.add<Strip>(single ? Strip::down : Strip::across, 16.f);
    auto& grid = parts.add<Grid>(scene.size().x < 1000 ? 2 : 3, Vec2{16, 12});   // the radar needs part of the width
    grid.expand();
    struct {
        const char *key, *label, *unit;
    } rows[] = {{"games", "Games", ""}, {"wins", "Wins", ""}, {"winpct", "Win rate", "%"}, {"ppm", "Pieces / min", ""},
        {"apm", "Attack / min", ""}, {"tetpct", "4Tris", "%"}, {"yield", "Yield", "%"}, {"down", "Downstack", "%"}};
    for (const auto& row : rows)
        if (figures.has(row.key)) add_figure(grid, figures[row.key].text() + row.unit, tr(row.label));
    if (!figures.has("ppm")) return;
    const int games = figures["games"].integer();
    add_radar(parts, radar_axes_for(figures),
        _record.this_visit ? tr("This session · %d games", games) : tr("All-time · %d games", games));
    add_radar_legend(lines, single ? 1 : 2);
}

void WhoPage::_add_ladders(Control& to, const WhoRecord& who) {
    auto& lines = add_card(to).add<Column>(8);
    lines.add<Label>("RANKED LADDERS", small_ink(12));
    auto& grid = lines.add<Grid>(shell.shape().stacked ? 2 : 3, Vec2{18, 10});
    for (const WhoRecord::Ladder& ladder : who.ladders) {
        auto& cell = grid.add<Column>(1);
        cell.expand();
        cell.add<Label>(tr(ladder.name), quiet_ink(13)).set_overflow(Overflow::cut);
        Ink ink = strong_ink(16);
        if (ladder.rating > 0) ink.color = legible(tier_name_color(ladder.tier), Palette->BG_PANEL);
        cell.add<Label>(ladder.rating > 0 ? fmt("%d  %s", ladder.rating, upper(tr(ladder.tier))) : tr("Placement"), ink)
            .set_overflow(Overflow::cut);
    }
}
void WhoPage::_add_achievements(Control& to, const WhoRecord& who) {
    auto& lines = add_card(to).add<Column>(8);
    lines.add<Label>(tr("ACHIEVEMENTS · %d", int(who.achievements.size())), small_ink(12));
    auto& badges = lines.add<Flow>(Vec2{8, 8});
    for (const std::string& id : who.achievements) {
        const Achievement* const known = find_achievement(id);
        const std::string name = known ? tr(known->name) : id;
        auto& badge = badges.add<Button>();
        badge.set_look(flat_look(Palette->TEXT_BRIGHT));
        badge.set_min_size({52, 52});
        badge.set_tooltip(name);
        badge.add<PictureBox>(known && file_exists(known->badge()) ? load_soon(known->badge()) : Picture())
            .set_radius(6);
        press_through(badge);
        badge.pressed.connect(this, [this, name] { main.popups->show_info_popup(name, "Unlocked"); });
    }
}
void WhoPage::_add_finishes(Control& to, const WhoRecord& who) {
    constexpr size_t SHOWN = 3;
    constexpr const char* PICTURE = "assets/images/badges/old_guard.jpg";
    auto& line = add_card(to).add<Row>(16);
    if (file_exists(PICTURE)) {
        auto& picture = line.add<PictureBox>(load_soon(PICTURE));
        picture.set_min_size(shell.shape().stacked ? Vec2{64, 64} : Vec2{84, 84});
        picture.place(Align::start, Align::start);
    }
    auto& lines = line.add<Column>(6);
    lines.expand();
    const Color gold = legible(Palette->NEON_YELLOW, Palette->BG_PANEL);
    Ink caption = strong_ink(13), place = title_ink(22);
    caption.color = place.color = gold;
    lines.add<Label>("HALL OF FAME", caption);
    add_wrapped(lines, "Played here back in the day. Best finishes on the old winlists:", quiet_ink(13));
    for (size_t i = 0; i < std::min(SHOWN, who.finishes.size()); ++i) {
        const WhoRecord::Finish& one = who.finishes[i];
        auto& row = lines.add<Row>(12);
        auto& rank = row.add<Label>("#" + with_commas(one.rank), place);
        rank.set_min_size({92, 0});
        rank.set_align(Align::end);
        auto& words = text_column(row);
        words.add<Label>(one.list, strong_ink(14)).set_overflow(Overflow::cut);
        words.add<Label>(tr("as %s · of %s", one.nick, with_commas(one.of)), quiet_ink(13)).set_overflow(Overflow::cut);
    }
    if (who.finishes.size() <= SHOWN) return;
    auto& more = lines.add<Flow>(Vec2{6, 4});
    more.add<Label>(tr("…and %d more on the", int(who.finishes.size() - SHOWN)), quiet_ink(13));
    const std::string page = !who.page.empty() ? who.page : site_url("/profile/?nick=" + to_url(_nick));
    auto& link = flat_button(more, "web profile", legible(Palette->NEON_CYAN, Palette->BG_PANEL), 13, page);
    link.set_focus_mode(Focus::all);
    link.set_disabled(page.empty());
    link.pressed.connect(&link, [page] { open_url(page); });
}

}

std::unique_ptr<Page> who_page(Shell& shell) { return std::make_unique<WhoPage>(shell); }
