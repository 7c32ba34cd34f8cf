// Whom the player met and where: recent servers, recent opponents, wins and losses against each nick.
#include "base/format.h"
#include "core/settings.h"
#include "base/clock.h"
#include "core/nick.h"
#include "core/room_name.h"

namespace {

std::string nick_key(std::string_view nick) { return escaped(kept_key(nick)).text(); }
int games(const Value& record) {
    return record.list().size() < 2 ? 0 : record.list()[0].integer() + record.list()[1].integer();
}

}

void SettingsStore::add_recent_server(std::string_view host, int port, std::string_view mode) {
    const std::string name = trim(host);
    if (name.empty()) return;
    const std::string address = fmt("%s:%d", name, port);
    std::erase_if(recent_servers, [&](auto& entry) { return entry.substr(0, entry.find('|')) == address; });
    recent_servers.insert(recent_servers.begin(), mode.empty() ? address : fmt("%s|%s", address, mode));
    if (recent_servers.size() > RECENT_MAX) recent_servers.resize(RECENT_MAX);
    save_settings();
}

void SettingsStore::add_recent_opponents(const std::vector<std::string>& nicks, std::string_view room) {
    const int64_t now = int64_t(unix_time());
    for (auto given = nicks.rbegin(); given != nicks.rend(); ++given) {   // so that the first one ends in front
        const std::string nick = trim(*given);
        if (nick.empty()) continue;
        std::erase_if(recent_opponents,
            [same = same_nick_as(nick)](const Value& entry) { return !entry.is_map() || same(entry["nick"].text()); });
        recent_opponents.insert(recent_opponents.begin(), Map{{"nick", nick}, {"room", room_name(room)}, {"at", now}});
    }
    if (recent_opponents.size() > RECENT_OPPONENTS_MAX) recent_opponents.resize(RECENT_OPPONENTS_MAX);
    save_settings();
}

void SettingsStore::h2h_add(std::string_view nick, bool won) {
    const std::string key = nick_key(nick);
    if (key.empty()) return;
    const List& old = h2h[key].list();
    const int wins = old.size() < 2 ? 0 : old[0].integer(), losses = old.size() < 2 ? 0 : old[1].integer();
    h2h.set(key, List{wins + won, losses + !won});
    if (h2h.size() <= H2H_MAX) return;
    const Map::Entry* least = nullptr;
    for (const Map::Entry& entry : h2h)
        if (entry.first != key && (!least || games(entry.second) < games(least->second))) least = &entry;
    h2h.erase(std::string(least->first));
}

std::vector<int> SettingsStore::h2h_record(std::string_view nick) const {
    const Value& record = h2h[nick_key(nick)];
    if (games(record) == 0) return {};
    return {record.list()[0].integer(), record.list()[1].integer()};
}

std::string SettingsStore::rival_key() const {
    std::string rival;
    int most = RIVAL_MIN - 1;
    for (const auto& [key, record] : h2h)
        if (games(record) > most) {
            most = games(record);
            rival = key;
        }
    return rival;
}

bool SettingsStore::is_rival(std::string_view nick) const {
    const std::string key = nick_key(nick);
    return !key.empty() && key == rival_key();
}
