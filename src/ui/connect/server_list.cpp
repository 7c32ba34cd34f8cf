#include "ui/connect/server_list.h"
#include "base/clock.h"
#include "base/format.h"
#include "core/maker.h"
#include "core/settings.h"
#include "ui/connect/site_requests.h"
#include "ui/people/quick_play.h"

namespace {

constexpr const char *API = "/servers/api.php", *PAGE = "/servers.php";
constexpr int RETRY_MS = 700;
constexpr size_t MOST = 500;   // most servers that are read; a site may send more

std::string clean(std::string_view text) { return trim(utf8_first(plain_text(text), 100)); }
std::string number_or_mark(const Value& value) { return value.is_null() ? "?" : std::to_string(value.integer()); }

std::vector<ListedServer> stored() {
    std::vector<ListedServer> servers;
    for (const Value& row : Settings->server_list_cache)
        servers.push_back({.host = row["host"].text(),
            .mode = row["mode"].text(),
            .country = row["country"].text(),
            .players = row["players"].text("?"),
            .ping = row["ping"].text("?"),
            .port = row["port"].integer()});
    return servers;
}

// Takes the text before `end` off the page, and `end` with it. False if the text has one of the characters `never`, or
// is shorter than `least`.
bool take(
    std::string_view& page, std::string_view never, std::string_view end, std::string_view& found, size_t least = 0) {
    const size_t length = std::min(page.find_first_of(never), page.size());
    if (length < least || !page.substr(length).starts_with(end)) return false;
    found = page.substr(0, length);
    page.remove_prefix(length + end.size());
    return true;
}

}

ServerList::ServerList() { _fetch.request_completed.connect(this, &ServerList::_come); }
bool ServerList::available() { return !site_url(API).empty(); }

void ServerList::load(bool anew) {
    if (_fetch.is_busy()) return;
    _asked_at = int64_t(unix_time());
    _tries = 0;
    const int64_t age = _asked_at - Settings->server_list_fetched;
    if (!anew && !Settings->server_list_cache.empty() && age >= 0 && age < SettingsStore::SERVER_LIST_TTL)
        return _show(stored());
    servers = stored();
    _say(loading, tr("Loading server list…"));
    _ask_json();
}

void ServerList::_ask_json() {
    if (_fetch.request(site_url(API), site_headers()) == FeedFetch::cannot_connect) _ask_page({});
}
void ServerList::_come(const Answer& json) {
    if (json.outcome != Answer::answered && ++_tries < FETCH_TRIES) {
        _say(loading, tr("Loading server list… (retry %d)", _tries));
        _wait = after_ms(this, RETRY_MS, [this] { _ask_json(); });
        return;
    }
    if (auto found = read_json(_fetch.document)) _keep(std::move(*found));
    else _ask_page(json);
}
void ServerList::_ask_page(const Answer& json) {
    if (!available()) return _say(failed, tr("Couldn't start the request."));
    _wait = fetch(this, {.url = site_url(PAGE), .headers = site_headers(), .timeout_ms = 15000},
        [this, json](const Answer& page) {
            if (page.outcome == Answer::answered && page.status == 200) return _keep(read_page(to_utf8(page.body)));
            if (!Settings->server_list_cache.empty()) {
                _show(stored());
                return _say(outdated, tr("Showing cached list (couldn't refresh)."));
            }
            const std::string site = maker_value("site"), host = site.substr(site.find("://") + 3);
            _say(failed, fmt("%s %s (%s).", tr("Couldn't reach"), host,
                             http_result_name(json.outcome == Answer::answered ? page : json)));
        });
}

void ServerList::_keep(std::vector<ListedServer> found) {
    if (found.empty()) {
        servers.clear();
        return _say(none, tr("No servers listed right now."));
    }
    Settings->server_list_cache.clear();
    for (const ListedServer& one : found)
        Settings->server_list_cache.push_back(Map{{"host", one.host}, {"port", one.port}, {"mode", one.mode},
            {"country", one.country}, {"players", one.players}, {"ping", one.ping}});
    Settings->server_list_fetched = _asked_at;
    Settings->save_settings();
    _show(std::move(found));
}
void ServerList::_show(std::vector<ListedServer> found) {
    servers = std::move(found);
    _say(listed, tr("%d servers — tap one to use it", servers.size()));
}
void ServerList::_say(State now, std::string text) {
    state = now;
    status = std::move(text);
    changed.emit();
}

// ---- Reading

std::optional<std::vector<ListedServer>> ServerList::read_json(const Value& document) {
    if (!document["servers"].is_list()) return {};
    std::vector<ListedServer> found;
    for (const Value& entry : document["servers"].list()) {
        const int port = entry["port"].integer();
        ListedServer one{.host = clean(entry["host"].text()),
            .mode = QuickPlay::mode_of_kind(lower(entry["kind"].text())),
            .country = clean(entry["country"].text()),
            .players = number_or_mark(entry["players"]),
            .ping = number_or_mark(entry["latency"]),
            .port = port > 0 && port <= 65535 ? port : 0};
        if (!one.host.empty() && found.size() < MOST) found.push_back(std::move(one));
    }
    return found;
}

// Each server is a link and four cells. The cells for players and ping have no closing tag between them.
std::vector<ListedServer> ServerList::read_page(std::string_view html) {
    static constexpr std::string_view LINK = "tnet://";
    static constexpr size_t LONGEST = 1000;   // longest row that is read: in a broken page a row may never end
    std::vector<ListedServer> found;
    for (size_t at; (at = html.find(LINK)) != html.npos && found.size() < MOST;) {
        html.remove_prefix(at + LINK.size());
        std::string_view rest = html.substr(0, LONGEST), host, skipped, mode, country, players, ping;
        if (!take(rest, "\"", "\"", host, 1) || !take(rest, ">", ">", skipped)
            || !take(rest, "<", "</a></td><td>", skipped) || !take(rest, "<", "</td><td>", mode)
            || !take(rest, "<", "</td><td>", country) || !take(rest, "<", "<td>", players)
            || !take(rest, "<", "</td>", ping))
            continue;
        found.push_back({.host = clean(host),
            .mode = clean(mode),
            .country = clean(country),
            .players = clean(players),
            .ping = clean(ping)});
        html.remove_prefix(size_t(rest.data() - html.data()));
    }
    return found;
}
