#include "ui/people/player_page.h"
#include "core/cosmetics.h"
#include "core/settings.h"
#include "game/achievements.h"
#include "net/net.h"
#include "platform/system/files.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/friends.h"
#include "ui/people/challenges.h"
#include "ui/people/people.h"
#include "ui/records/career.h"
#include "ui/records/radar_chart.h"
#include "ui/records/ranks.h"

using Protocol::name_key;

namespace {

constexpr int LOOKING_MS = 4000;

bool has(const Value& value) { return !value.is_null() && value.text() != "" ; }

std::string stat_text(const Value& value, bool whole) {
    if (!value.is_number()) return value.text();
    const double number = value.real();
    return whole || std::abs(number - std::round(number)) < 0.001 ? fmt("%d", number) : fmt("%.1f", number);
}
List radar_rows(const Map& statistics) {
    List rows;
    for (const RadarAxis& axis : radar_axes_for(statistics)) rows.push_back(Map{{"name", axis.name}, {"v", axis.v}, {"disp", axis.disp}});
    return rows;
}
void add_radar(Map& page, bool session) {
    page.set("radar", radar_rows(page));
    page.set("radar_note", session ? tr("This session · %d games", page["games"].integer()) : tr("All-time · %d games", page["games"].integer()));
}

List ladder_rows(const Value& ladders) {
    List rows;
    for (const Value& row : ladders.list()) {
        if (!row.is_map()) continue;
        const int rating = row["rating"].integer(), games = row["games"].integer();
        rows.push_back(Map{{"id", row["ladder"].text()}, {"name", row["name"].text(row["ladder"].text())}, {"room", ""}, {"rating", rating}, {"rd", row["rd"].integer()},
            {"games", games}, {"placement", games <= 0}, {"tier", games > 0 ? rating_tier(rating) : ""}});
    }
    return rows;
}
List achievement_rows(const Value& ids) {
    List rows;
    for (const Value& value : ids.list()) {
        const std::string id = value.text();
        const Achievement* known = find_achievement(id);
        const std::string art = known ? known->badge() : "";
        rows.push_back(Map{{"id", id}, {"name", known ? std::string(known->name) : id}, {"glyph", known ? std::string(known->glyph) : "★"}, {"desc", ""},
            {"art", !art.empty() && file_exists(art) ? art : ""}, {"have", true}, {"known", true}, {"online", true}});
    }
    return rows;
}

}   // namespace

PlayerPage::PlayerPage(MainScreen& main) : _main(main) {
    Net->whois_result.connect(this, &PlayerPage::_on_whois);
    Net->profile_result.connect(this, &PlayerPage::_on_profile);
}

Map PlayerPage::seed(const std::string& nick) const {
    const std::string key = name_key(nick);
    const auto seat = std::find_if(Net->players.begin(), Net->players.end(), [&](auto& one) { return name_key(one.second.nick) == key; });
    const bool seated = seat != Net->players.end(), native = Net->is_native() && Net->is_connected_to_server();
    const int slot = seated ? seat->first : 0;
    const bool self = key == name_key(Settings->nick) || (slot > 0 && slot == Net->our_slot);
    const auto flair = Net->flair.find(slot);
    const int banner = self ? Cosmetics->banner_idx() : flair == Net->flair.end() ? 0 : flair->second.banner;
    Map page{{"slot", slot}, {"nick", nick}, {"team", seated ? plain_text(seat->second.team) : ""}, {"is_self", self}, {"is_friend", _main.friends->has(nick)},
        {"is_muted", _main.chat->is_muted(nick)}, {"can_challenge", !self && _main.people->challenges->can_challenge(nick)}, {"can_message", !self && native}};
    if (banner > 0) page.set("banner", banner);
    return page;
}

void PlayerPage::open(const std::string& raw) {
    _nick = trim(plain_text(raw));
    if (_nick.empty()) return;
    Map page = seed(_nick);
    page.set("looking", true);
    _show(page);
    const RecordServer server = native_or_home({Net->is_connected_to_server() ? Net->last_host : "", Net->last_port});
    Net->send_whois_query(_nick);
    if (!server.host.empty()) Net->request_profile(_nick, server.host, server.port);
    _no_answer = after_ms(this, LOOKING_MS, [this] {
        if (!_page["looking"].flag()) return;
        Map page = _page;
        page.set("looking", false);
        page.set("offline", true);
        _show(page);
    });
}
void PlayerPage::reseed() {
    if (_nick.empty()) return;
    Map page = _page;
    for (auto& [key, value] : seed(_nick)) page.set(key, value);
    _show(page);
}
void PlayerPage::_show(Map page) {
    _page = std::move(page);
    changed.emit();
}
bool PlayerPage::_asked_about(const std::string& nick) const { return !_nick.empty() && lower(trim(plain_text(nick))) == lower(_nick); }

void PlayerPage::_on_whois(const Map& answer) {
    const std::string nick = plain_text(answer["nick"].text());
    if (!_asked_about(nick)) return;
    Map page = seed(nick);
    for (auto& [key, value] : _page)
        if (!page.has(key)) page.set(key, value);
    for (auto& [key, value] : answer) page.set(key, value);
    page.set("nick", nick);
    for (const char* flag : {"looking", "offline", "no_server"}) page.set(flag, false);
    if (answer.has("ppm") || answer.has("games")) add_radar(page, answer["sess"].text() == "1");
    _show(page);
}

void PlayerPage::_on_profile(const std::string& nick, const Map& profile) {
    if (!_asked_about(nick)) return;
    Map page = _page;
    if (page["presence_unknown"].flag()) page.set("looking", false);
    page.set("public", profile["found"].flag());
    if (!profile["found"].flag()) return _show(page);
    page.set("reg", "1");
    if (const int banner = profile["banner"].integer(); banner > 0 && page["banner"].integer() <= 0) page.set("banner", banner);
    for (const char* key : {"games", "wins", "winpct", "ppm", "apm", "tetpct", "yield", "down"})
        if (!has(page[key]) && profile.has(key)) page.set(key, stat_text(profile[key], std::string_view(key) == "games" || std::string_view(key) == "wins"));
    if (const Map& rating = profile["rating"].map(); !has(page["rating"]) && std::round(rating["rating"].real()) > 0) {
        const int value = int(std::round(rating["rating"].real()));
        page.set("rating", fmt("%d|%s|%d|1", value, rating["tier"].text(rating_tier(value)), rating["games"].integer()));
    }
    page.set("ladders_rows", ladder_rows(profile["ladders"]));
    page.set("achv_rows", achievement_rows(profile["achv"]));
    List veteran;
    for (const Value& entry : profile["veteran"].list())
        if (entry.is_map()) veteran.push_back(entry);
    page.set("veteran", veteran);
    if (has(page["games"]) && !page.has("radar")) add_radar(page, false);
    _show(page);
}
