#include "ui/records/career.h"
#include "base/clock.h"
#include "base/jobs.h"
#include "game/replay_files.h"
#include "net/net.h"
#include "platform/system/files.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/server_links.h"
#include "ui/kit/rank_crest.h"
#include "ui/records/records.h"

// ---- the own record

static constexpr struct {
    const char *id, *name, *room;
} LADDER_ROOMS[] = {{"pure", "Pure", "#Pure"}, {"fastpure", "Fast Pure", "#FastPure"},
    {"specials", "Specials", "#Cookies"}, {"fastspecials", "Fast Specials", "#FastCookies"},
    {"orbit", "Orbit", "#Orbit"}, {"pugilox", "Pugilox", "#Pugilox"}};
static constexpr const char* CACHE = "career_cache.json";

int CareerRecord::crest() const { return tier.empty() ? RankCrest::TIER_UNRANKED : tier_index(tier); }
const LadderRow* CareerRecord::best() const {
    const LadderRow* best = nullptr;
    for (const LadderRow& row : ladders)
        if (row.games > 0 && (!best || row.rating > best->rating)) best = &row;
    return best;
}

Career::Career(MainScreen& main) : _main(main) {
    Net->my_profile.connect(this, &Career::_on_profile);
    Net->my_profile_missing.connect(this, [this](const std::string& nick, bool unreachable) {
        if (!same_person(nick, registered_nick())) return;
        _force = false;
        _missing = unreachable ? "unreachable" : "unregistered";
        _main.records->changed.emit();
    });
    const auto keep = [this] { _changed.ask(); };
    Net->rating_update.connect(this, keep);
    Net->ladders_changed.connect(this, keep);
    Net->history_changed.connect(this, [this, keep] {
        keep();
        _main.records->changed.emit();
    });
}

CareerRecord Career::now() const {
    const Map& kept = _kept();
    bool from_cache = false;
    CareerRecord now{.online = _record};
    std::map<std::string, Standing> standings = Net->ladders;
    std::map<std::string, std::vector<int>> histories = Net->rating_history;
    Rating rating = Net->my_rating.value_or(Rating());
    if (standings.empty())
        for (const auto& [id, row] : kept["ladders"].map()) {
            standings[id] = {.rating = row["rating"].integer(),
                .rd = row["rd"].integer(),
                .games = row["games"].integer(),
                .rank = row["rank"].integer(-3)};
            from_cache = true;
        }
    if (histories.empty())
        for (const auto& [id, points] : kept["hist"].map())
            for (const Value& point : points.list()) histories[id].push_back(point.integer());
    if (now.online.size() == 0 && kept["net"]["games"].integer() > 0) now.online = kept["net"].map(), from_cache = true;
    if (const Map& last = kept["rating"].map(); rating.rating <= 0 && last["rating"].integer() > 0) {
        rating = {.rating = last["rating"].integer(),
            .rd = last["rd"].integer(),
            .verified = last["verified"].flag(),
            .tier = last["tier"].text()};
        from_cache = true;
    }

    int most_points = -1;
    for (const auto& ladder : LADDER_ROOMS) {
        const Standing told = standings[ladder.id];
        LadderRow row{.id = ladder.id,
            .name = ladder.name,
            .room = ladder.room,
            .rating = told.rating,
            .rd = told.rd,
            .games = std::max(0, told.games),
            .history = histories[ladder.id]};
        if (told.has_delta) row.delta = told.delta;
        if (row.games > 0) row.tier = told.rank >= 0 ? rank_idx_name(told.rank) : rating_tier(told.rating);
        row.span = rank_span(row.tier, told.rating, told.mp, rating.verified, told.mp_games);
        most_points = std::max(most_points, told.mp);
        now.ladders.push_back(std::move(row));
    }
    now.history = histories["all"];
    if (rating.rating > 0) {
        now.rating = rating.rating;
        now.rd = rating.rd;
        now.verified = rating.verified;
        now.tier = rating.tier.empty() ? rating_tier(rating.rating) : rating.tier;
        now.span = rank_span(now.tier, now.rating, most_points, now.verified);
    }
    if (from_cache) now.cached_at = kept["at"].integer64();
    return now;
}

// ---- kept for the days without a connection

const Map& Career::_kept() const {
    static const Map NOTHING;
    if (!_cache) _cache = load_json(CACHE).map();
    return (*_cache)["nick"].text() == kept_key(registered_nick()) ? *_cache : NOTHING;
}
void Career::_save() {
    Map now = _kept(), ladders, histories;
    const Map before = now;
    now.set("nick", kept_key(registered_nick()));
    if (const auto& rating = Net->my_rating; rating && rating->rating > 0)
        now.set("rating", Map{{"rating", rating->rating}, {"rd", rating->rd}, {"verified", rating->verified},
                              {"tier", rating->tier}, {"games", rating->games}});
    for (const auto& [id, row] : Net->ladders)
        ladders.set(id, Map{{"rating", row.rating}, {"rd", row.rd}, {"games", row.games}, {"rank", row.rank}});
    for (const auto& [id, points] : Net->rating_history) histories.set(id, List(points.begin(), points.end()));
    if (ladders.size()) now.set("ladders", ladders);
    if (histories.size()) now.set("hist", histories);
    if (_record.size()) now.set("net", _record);
    if (now.size() == 1 || now == before) return;   // there is nothing but the name, or nothing new
    now.set("at", int64_t(unix_time()));
    _cache = now;
    save_job(this, [now] { return save_json(CACHE, now); }, [](bool) {});
}

void Career::request() {
    const ServerAddress home = _main.links->home_server();
    // This server keeps records; built-in hosts and servers of other protocols don't
    if (Net->is_connected_to_server() && Net->is_native() && !Net->is_builtin_server) Net->request_my_profile();
    else if (!home.host.empty()) Net->request_my_profile({}, home.host, home.port);
    else _missing = "nowhere";
    _main.records->changed.emit();
}
void Career::wanted() {
    constexpr int FIRST_PAUSE_MS = 20000, LONGEST_PAUSE_MS = 600000;
    const bool known = Net->my_rating && !Net->ladders.empty() && _record.size();
    if (known || (_asked_ms && now_ms() - _asked_ms < _pause_ms)) return;
    _asked_ms = now_ms();
    _pause_ms = std::clamp(2 * _pause_ms, FIRST_PAUSE_MS, LONGEST_PAUSE_MS);
    request();
}
void Career::refresh() {
    _force = true;
    request();
}
void Career::nick_changed() {
    Net->forget_player();
    _record = {};
    _asked_ms = 0;
    request();
}

void Career::_on_profile(const Map& profile) {
    if (const std::string nick = profile["nick"].text(); !nick.empty() && !same_person(nick, registered_nick())) return;
    _missing.clear();
    Net->take_profile(profile, std::exchange(_force, false));
    if (profile["games"].integer() > 0) {
        _record = {{"games", profile["games"].integer()}, {"wins", profile["wins"].integer()},
            {"lines", profile["cleared"].integer()}, {"tetris", profile["tetris"].integer()}};
        for (const char* key : {"winpct", "ppm", "apm", "tetpct", "yield", "down", "server"})
            _record.set(key, utf8_first(profile[key].text(), LONGEST_NAME));
    }
    _changed.ask();
    _main.records->changed.emit();
}

// ---- ladders

LadderBoards::LadderBoards(MainScreen& main) : _main(main) { Net->ladder_result.connect(this, &LadderBoards::_came); }

const LadderBoards::Board& LadderBoards::board(const std::string& ladder) const {
    static const Board LOADING;
    const auto known = _boards.find(ladder);
    return known == _boards.end() ? LOADING : known->second.board;
}
void LadderBoards::ask(const std::string& ladder, bool again) {
    if (!ladder.empty() && !ReplayFiles::is_key(ladder)) return;
    Known& known = _boards[ladder];
    if (known.asked_ms && now_ms() - known.asked_ms < WAIT_MS) return;
    if (!again && known.came_ms && now_ms() - known.came_ms < STALE_MS) return;
    known.asked_ms = now_ms();
    const ServerAddress home = _main.links->home_server();
    if (Net->is_connected_to_server() && Net->is_native()) Net->request_ladder(ladder);
    else if (!home.host.empty()) Net->request_ladder(ladder, home.host, home.port);
    else _came(ladder, {});   // nobody to ask
}
void LadderBoards::_came(const std::string& ladder, const Map& answer) {
    constexpr size_t MOST_ROWS = 100, MOST_KINDS = 30;
    Board board{.state = answer["ladder"].is_list() ? Board::there : Board::failed};
    for (const Value& row : answer["ladder"].list())
        if (board.rows.size() < MOST_ROWS)
            board.rows.push_back({.nick = trim(plain_text(row["nick"].text())),
                .tier = row["tier"].text(),
                .rating = row["rating"].integer(),
                .games = row["games"].integer()});
    if (const List& kinds = answer["boards"].list(); !kinds.empty()) {
        _kinds.clear();
        for (const Value& kind : kinds)
            if (const std::string id = kind["id"].text();
                _kinds.size() < MOST_KINDS && (id.empty() || ReplayFiles::is_key(id)))
                _kinds.push_back({id, plain_text(kind["name"].text())});
    }
    _boards[ladder] = {.board = std::move(board), .came_ms = now_ms()};
    _main.records->changed.emit();
}
