#include "ui/records/career.h"
#include "core/maker.h"
#include "core/settings.h"
#include "game/replay_files.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"
#include "ui/records/records.h"

using Protocol::name_key;

static constexpr size_t MOST_HISTORY = 30;

struct RecordServer { std::string host; int port; };
static RecordServer native_or_home(RecordServer wanted) {   // who can tell: it itself, or else the maker's
    const bool native = !wanted.host.empty() && wanted.host != "localhost" && wanted.port == Protocol::PORT_ZELVARIN;
    return native ? wanted : RecordServer{maker_value("home_server"), Protocol::PORT_ZELVARIN};
}

// ---- the own record

Career::Career(MainScreen& main) : _main(main) {
    Net->my_profile.connect(this, &Career::_on_profile);
    Net->my_profile_missing.connect(this, [this](const std::string& nick, bool unreachable) {
        if (name_key(nick) != name_key(Settings->nick)) return;
        _force = false;
        _missing = unreachable ? "unreachable" : "unregistered";
        _main.records->changed.emit();
    });
}

void Career::request() {
    const bool online = Net->is_connected_to_server();
    const RecordServer server = native_or_home(online ? RecordServer{Net->last_host, Net->last_port} : RecordServer{trim(Settings->last_host), Settings->last_port});
    if (!server.host.empty()) Net->request_my_profile(Settings->nick, server.host, server.port);
    _main.records->changed.emit();
}
void Career::refresh() {
    _force = true;
    request();
}
void Career::nick_changed() {
    Net->my_rating.reset();
    Net->ladders.clear();
    Net->rating_history.clear();
    Net->my_achv.clear();
    Net->my_achv_known = false;
    _record = {};
    request();
}

void Career::_on_profile(const Map& profile) {
    const std::string nick = profile["nick"].text();
    if (!nick.empty() && name_key(nick) != name_key(Settings->nick)) return;
    _missing.clear();
    const bool forced = std::exchange(_force, false);
    if (forced) {
        Net->my_achv_known = false;
        Net->ladders.clear();
        Net->rating_history.clear();
    }
    if (const Map& rating = profile["rating"].map(); rating.size() && (forced || !Net->my_rating))
        Net->my_rating = Rating{.rating = rating["rating"].integer(), .rd = rating["rd"].integer(), .verified = true, .tier = rating["tier"].text(),
            .games = rating["games"].integer()};
    if (!Net->my_achv_known) {
        Net->my_achv.clear();
        for (const Value& id : profile["achv"].list()) Net->my_achv.push_back(id.text());
        Net->my_achv_known = true;
        Net->achievements_known.emit(Net->my_achv);
    }
    if (profile["games"].integer() > 0) {
        _record = {{"games", profile["games"].integer()}, {"wins", profile["wins"].integer()}, {"lines", profile["cleared"].integer()}, {"tetris", profile["tetris"].integer()}};
        for (const char* key : {"winpct", "ppm", "apm", "tetpct", "yield", "down", "server"}) _record.set(key, profile[key].text());
    }
    if (Net->ladders.empty())
        for (const Value& row : profile["ladders"].list())
            if (row.is_map()) Net->ladders[row["ladder"].text()] = {.rating = row["rating"].integer(), .rd = row["rd"].integer(), .games = row["games"].integer()};
    if (Net->rating_history.empty())
        for (auto& [ladder, points] : profile["history"].map()) {
            std::vector<int> ratings;
            for (const Value& point : points.list())
                if (point.list().size() >= 2) ratings.push_back(point.list()[1].integer());
            if (ratings.size() > MOST_HISTORY) ratings.erase(ratings.begin(), ratings.end() - MOST_HISTORY);
            if (!ratings.empty()) Net->rating_history[ladder] = ratings;
        }
    _main.records->changed.emit();
}

// ---- ladders

LadderBoards::LadderBoards() {
    Net->ladder_result.connect(this, [this](const std::string& ladder, const Map& board) {
        boards[ladder] = board;
        came.emit(ladder);
    });
}
void LadderBoards::ask(const std::string& ladder) {
    if (!ReplayFiles::is_key(ladder)) return;
    if (Net->is_connected_to_server() && Net->is_native()) return Net->request_ladder(ladder);
    if (const std::string home = maker_value("home_server"); !home.empty()) Net->request_ladder(ladder, home, Protocol::PORT_ZELVARIN);
}
