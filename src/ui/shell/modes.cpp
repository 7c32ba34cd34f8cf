#include "ui/shell/modes.h"
#include "base/clock.h"
#include "core/room_kind.h"
#include "core/settings.h"
#include "core/web_lite.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/server_links.h"
#include "ui/lobby/friends.h"
#include <set>

std::string mode_room(std::string_view mode, const Wishes& w, bool phone) {
    const auto pick = [](bool fast, const char* yes, const char* no) { return std::string(fast ? yes : no); };
    if (mode == "classic") {
        if (w.cpu) return w.srs ? "#SRS-Bot" : pick(w.fast, "#FASTBOT", "#BOT");
        if (w.srs) return w.fast ? "#SRS-FastClean" : pick(w.clean, "#SRS-Clean", "#SRS-Pure");
        return w.fast ? "#FastPure" : pick(phone, "#MobilePure", "#Pure");
    }
    if (mode == "specials") {
        if (w.cpu) return w.srs ? "#SRS-CookiesBot" : pick(w.fast, "#FASTCOOKIESBOT", "#COOKIESBOT");
        if (w.srs) return w.fast ? "#SRS-FastCleanCookies" : pick(w.clean, "#SRS-CleanCookies", "#SRS-Cookies");
        if (w.clean) return pick(w.fast, "#FastCleanGarbage", "#CleanGarbage");
        return w.fast ? "#FastCookies" : pick(phone, "#MobileCookies", "#Cookies");
    }
    if (mode == "sniper") return pick(w.fast, "#FastSniper", "#Sniper");
    if (mode == "chamber") return pick(w.fast, "#FastChamber", "#Chamber");
    if (mode == "maps") return pick(w.fast, "#FastMaps", "#Maps");
    if (mode == "sns") return pick(w.fast, "#FastSnS", "#SnS");
    if (mode == "raid") return pick(w.fast, "#Overdrive", "#Zarerivor");
    if (mode == "versus") return pick(w.cpu, "#PugiloxBot", "#Pugilox");
    return mode == "orbit" ? "#Orbit" : mode == "sprint" ? "#Sprint" : "";
}

static constexpr struct {
    bool Wishes::* wish;
    const char *name, *flag;
} WISHES[] = {{&Wishes::fast, "FAST", "fast"}, {&Wishes::srs, "SRS", "srs"}, {&Wishes::clean, "CLEAN", "clean"},
    {&Wishes::cpu, "VS CPU", "cpu"}};

std::string granted(std::string_view mode, const Wishes& wishes, const std::vector<std::string>& flags) {
    const std::string room = mode_room(mode, wishes, is_phone());
    std::string all;
    for (const auto& [wish, name, flag] : WISHES) {
        Wishes without = wishes;
        without.*wish = false;
        const bool counts = mode_room(mode, without, is_phone()) != room
                         || (wish == &Wishes::clean && lower(room).find("clean") != room.npos)
                         || std::find(flags.begin(), flags.end(), flag) != flags.end();
        if (wishes.*wish && counts) all += (all.empty() ? "" : " · ") + tr(name);
    }
    return all;
}
std::string wished(const Wishes& wishes) {
    std::string all;
    for (const auto& [wish, name, flag] : WISHES)
        if (wishes.*wish) all += (all.empty() ? "" : " / ") + tr(name);
    return all;
}

static bool is_foreign() {   // a server of another protocol, which opens rooms of any name, but has none of our modes
    return Net->is_connected_to_server() && !Net->is_native();
}
QuickRooms quick_match_rooms(const Wishes& wishes) {
    Wishes people = wishes;
    people.cpu = false;
    std::set<std::string> fitting;
    for (const char* mode : {"classic", "specials", "sniper", "chamber", "maps", "sns"})
        for (const bool phone : {false, true}) fitting.insert(room_key(mode_room(mode, people, phone)));
    const auto fits = [&](const Channel& room) {
        const std::string key = room_key(room.name);
        const auto has = [&key](const char* word) { return key.find(word) != key.npos; };
        if (has("bot") || has("lobby") || is_raid_room(key) || room.max >= 20 || (room.max > 0 && room.cur >= room.max))
            return false;
        for (const char* word : {"pugilox", "sprint", "allaround", "orbit"})
            if (has(word)) return false;
        return !people.any() || fitting.contains(key);
    };
    const auto others = [](const Channel& room) {
        return room.cur - (Net->in_room() && same_room(room.name, Net->current_channel));
    };
    const Channel* best = nullptr;
    for (const Channel& room : Net->channels) {
        if (others(room) < 1 || !fits(room)) continue;
        if (!best || others(room) > others(*best)
            || (others(room) == others(*best) && room.status == 0 && best->status != 0))
            best = &room;
    }
    Wishes cpu = wishes;
    cpu.cpu = true;
    return {best ? "#" + room_name(best->name) : mode_room("specials", wishes),
        is_foreign() ? "" : mode_room("specials", cpu, is_phone())};
}

int playing_in(const MainScreen& main, std::string_view room) {
    const std::string key = room_key(room);
    for (const Channel& one : Net->channels)   // the server's own list is newer than the public feed
        if (room_key(one.name) == key) return one.cur;
    int all = 0;
    for (const Presence::Server& server : main.friends->presence.servers)
        for (const Channel& one : server.rooms)
            if (room_key(one.name) == key) all += one.cur;
    return all;
}

bool server_known(const MainScreen& main) {
    return Net->is_connected_to_server() || !main.friends->presence.servers.empty()
        || !main.links->home_server().host.empty();
}
bool only_online(std::string_view room) {
    return room_key(room).find("orbit") != std::string::npos || is_raid_room(room);
}
std::string online_sign(const MainScreen& main) { return server_known(main) ? "" : tr("ONLINE"); }
std::string out_of_reach(const MainScreen& main, std::string_view room) {
    // A press on the room's card tells that only the full game has this room
    if (!WebLite::room_out(room).empty()) return "";
    const bool ours = only_online(room) || room_key(room).starts_with("pugilox");
    if (is_foreign()) return ours ? tr("not on this server") : "";
    return only_online(room) ? online_sign(main) : "";
}
MatchCall match_call(const MainScreen& main) {
    const Presence& now = main.friends->presence;
    if (!server_known(main)) return {tr("Right into a game against the CPU.")};
    if (!now.offline)
        for (const Presence::Waiting& one : now.waiting)
            if (!is_own_nick(one.nick)) return {tr("%s is waiting for a match in #%s", one.nick, one.room), one.room};
    const std::string hour = now.online <= 1 ? busiest_hour(main) : "";
    return {hour.empty() ? tr("Straight into the busiest room that is still waiting.")
                         : tr("Quiet right now. Usually busiest around %s your time.", hour)};
}
std::string busiest_hour(const MainScreen& main) {
    const Presence& presence = main.friends->presence;
    if (presence.busy_hour < 0 || presence.offline) return {};
    const double now = unix_time();
    const Date here = local_date(now), there = utc_date(now);
    const int minutes =
                  (presence.busy_hour * 60 + (here.hour - there.hour) * 60 + here.minute - there.minute + 2 * 1440)
                  % 1440,
              hour = minutes / 60, minute = minutes % 60;
    if (Settings->language != "en") return fmt("%02d:%02d", hour, minute);
    return std::to_string(hour % 12 == 0 ? 12 : hour % 12) + (minute ? fmt(":%02d", minute) : "")
         + (hour < 12 ? " AM" : " PM");
}
