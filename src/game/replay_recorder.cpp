#include "base/jobs.h"
#include "game/replay.h"
#include "base/clock.h"
#include "base/counters.h"
#include "base/encoding.h"
#include "base/log.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/files.h"
#include "platform/system/window.h"
#include <algorithm>

namespace {
constexpr int FORMAT = 2;
constexpr int FIELD_MS = 80, BALLS_MS = 50;   // between two samples of one seat
constexpr size_t LEAST_EVENTS = 6;
constexpr double FULL = 0.99;      // of what a file may hold; the rest is for its head
constexpr int SHORT_MS = 10'000;   // shorter rounds are the first to be deleted

Counter rep_events("rep_events");

template <class T> Map seat_map(const std::map<int, T>& values) {
    Map out;
    for (auto& [seat, value] : values) out.set(std::to_string(seat), value);
    return out;
}
double cells(float value) { return std::round(double(value) * 1000) / 1000; }   // short numbers
}

ReplayDeck::ReplayDeck() {
    // `Game` connected its handlers earlier, so it has begun or ended the round before the recorder hears of that.
    Net->newgame.connect(this, &ReplayDeck::_open);
    Net->endgame.connect(this, &ReplayDeck::_close);
    Net->state_changed.connect(this, [this](ConnState state) {
        if (state == ConnState::DISCONNECTED) _close();
    });
    window.closing.connect(this, &ReplayDeck::_close);
    Net->player_won.connect(this, [this](int seat) {
        if (recording) _tape.head.set("winner", seat);
    });
    Net->raid_state.connect(this, [this] {
        if (recording) _tape.head.set("raid", true);
    });
    Game->game_ended.connect(this, [this](bool we_won) {
        if (!recording || !_seated()) return;
        _tape.head.set("won", we_won);
        if (we_won) _tape.head.set("winner", Net->our_slot);
    });

    Game->our_field_changed.connect(this, [this] { _sample(_own_seat()); });
    Game->opp_field_changed.connect(this, [this](int seat) { _sample(seat); });
    Game->lines_event.connect(this, [this] {
        if (recording) later(this, [this] { _sample(_own_seat(), true); });
    });
    Net->player_lost.connect(this, &ReplayDeck::_record_death);
    Game->player_died.connect(this, [this] { _record_death(_own_seat()); });

    Net->special_received.connect(this, [this](int to, int code, int from) {
        if (!_seated() || from != Net->our_slot) _record("sp", {{"to", to}, {"c", code}, {"fr", from}});
    });
    Game->attack_made.connect(this, [this](int to, int code) {
        if (_seated()) _record("sp", {{"to", to}, {"c", code}, {"fr", Net->our_slot}});
    });

    Net->vs_state.connect(this, [this](int round) {
        _record("vs", {{"r", round}, {"hp", seat_map(Net->vs_hp)}, {"w", seat_map(Net->vs_wins)}});
    });
    Net->vs_event.connect(this, [this](const std::string& kind, int seat, int amount) {
        _record("ve", {{"n", kind}, {"s", seat}, {"a", amount}});
    });
    Net->vs_fx.connect(this,
        [this](const std::string& kind, int seat, int ms) { _record("vx", {{"n", kind}, {"s", seat}, {"ms", ms}}); });
    Net->vs_char_changed.connect(
        this, [this](int seat, const std::string& key) { _record("vc", {{"s", seat}, {"key", key}}); });
    Net->vs_costume_changed.connect(
        this, [this](int seat, const std::string& key) { _record("vk", {{"s", seat}, {"key", key}}); });
    Net->vs_meter_state.connect(this, [this](int seat, float part) { _record("vm2", {{"s", seat}, {"f", part}}); });
    Game->tricks.meter_changed.connect(this, [this](float part) {
        if (_seated()) _record("vm2", {{"s", Net->our_slot}, {"f", part}});
    });
    Net->vs_round_over.connect(
        this, [this](int round, int winner, int ms) { _record("vr", {{"r", round}, {"w", winner}, {"d", ms}}); });
    Net->vs_match_over.connect(this, [this](int winner) { _record("vm", {{"w", winner}}); });

    _recorder = each_frame(this, [this](float) {
        // We have left the room, or play alone
        if (!Net->round_runs || !Net->shows_server_table()) return _finish();
        _sample_late();
        _sample_balls();
    });
    _recorder.stop();
    _player = each_frame(this, [this](float seconds) { _advance(seconds); });
    _player.stop();
    // A local game has replaced the replay's table by its own
    Game->game_started.connect(this, [this] {
        if (_loaded() && Game->local_game) _let_go();
    });
}
ReplayDeck::~ReplayDeck() { stop(); }

int ReplayDeck::_own_seat() { return Net->is_spectating ? 0 : Net->our_slot; }
bool ReplayDeck::_seated() { return !Net->is_spectating && Net->our_slot > 0; }

void ReplayDeck::_open(const Map& config) {
    if (playing || !Settings->record_replays) return;
    _tape = {.started_ms = now_ms()};

    Map players;
    for (auto& [seat, player] : Net->players)
        players.set(std::to_string(seat), Map{{"nick", player.nick}, {"team", player.team}});
    if (_seated()) players.set(std::to_string(Net->our_slot), Map{{"nick", own_nick()}, {"team", Net->team}});
    _tape.head = {{"v", FORMAT}, {"date", int64_t(unix_time())}, {"mode", Net->mode}, {"server", Settings->last_host},
        {"config", config}, {"players", players}, {"winner", 0}, {"channel", Net->current_channel},
        {"seat", _seated() ? Net->our_slot : 0}, {"raid", Net->raid_active}, {"ball_mode", Net->ball_mode},
        {"ball_slot", _own_seat()}, {"versus", Net->versus_mode},
        {"vs_seats", List(Net->vs_seats.begin(), Net->vs_seats.end())}, {"vs_chars", seat_map(Net->vs_chars)},
        {"vs_costumes", seat_map(Net->vs_costumes)},
        {"vs_open", Map{{"r", Net->vs_round}, {"hp", seat_map(Net->vs_hp)}, {"w", seat_map(Net->vs_wins)}}}};
    recording = true;
    _recorder.start();

    if (Game->field != Field{}) _sample(_own_seat());   // rows that the round begins with
    for (auto& [seat, board] : Game->opp_fields)
        if (board != Field{}) _sample(seat);
}

void ReplayDeck::_record(const char* kind, const Map& payload) {
    // A game of our own has begun meanwhile
    if (!recording || !Net->shows_server_table() || _tape.full >= FULL) return;
    Map event{{"k", kind}, {"t", now_ms() - _tape.started_ms}};
    for (auto& [key, value] : payload) event.set(key, value);
    _tape.full += ReplayFiles::share_of_most(to_json(event) + ',');
    _tape.events.push_back(std::move(event));
}

void ReplayDeck::_sample(int seat, bool always) {
    if (!recording || seat <= 0) return;
    const auto last = _tape.sampled.find(seat);
    if (!always && last != _tape.sampled.end() && now_ms() - last->second < FIELD_MS) {
        _tape.late.insert(seat);
        return;
    }
    _tape.late.erase(seat);
    const auto opponent = Game->opp_fields.find(seat);
    if (seat != _own_seat() && opponent == Game->opp_fields.end()) return;
    const Field& board = seat == _own_seat() ? Game->field : opponent->second;
    _tape.sampled[seat] = now_ms();
    _record("f", {{"s", seat}, {"b", to_base64({reinterpret_cast<const char*>(board.data()), board.size()})}});
}
void ReplayDeck::_sample_late() {
    for (const int seat : std::set(_tape.late)) _sample(seat);
}

void ReplayDeck::_sample_balls() {
    if (!Game->orbit.on || now_ms() - _tape.balls_ms < BALLS_MS) return;
    _tape.balls_ms = now_ms();
    List balls, paddle, caps, bullets;
    for (auto& ball : Game->orbit.balls) balls.push_back(Map{{"x", cells(ball.x)}, {"y", cells(ball.y)}});
    for (auto& cell : Game->piece_cells()) paddle.push_back(List{cell.col - 1, cell.row - 1});
    for (auto& cap : Game->orbit.caps) caps.push_back(List{cells(cap.x), cells(cap.y), cap.code});
    for (auto& bullet : Game->orbit.bullets) bullets.push_back(List{cells(bullet.x), cells(bullet.y)});
    _record("b", {{"s", _own_seat()}, {"b", balls}, {"l", Game->orbit.balls_left},
                     {"p", Map{{"t", Game->active.type}, {"c", paddle}}}, {"cp", caps}, {"bu", bullets}});
}

void ReplayDeck::_record_death(int seat) {
    if (!recording || seat <= 0 || !_tape.dead.insert(seat).second) return;   // some servers tell us of our own
    Map payload{{"s", seat}};
    if (!Net->versus_mode && !Net->raid_active) {
        if (const Finisher finisher = finisher_of(seat); !finisher.style.empty()) {
            const auto by = Net->players.find(finisher.by);
            const std::string name = by != Net->players.end()     ? by->second.nick
                                   : finisher.by == Net->our_slot ? Net->nick
                                                                  : "";
            payload.set("ko", finisher.style);
            payload.set("by", finisher.by);
            payload.set("byn", plain_text(name));
        }
    }
    _record("d", payload);
    _sample(seat, true);
}

void ReplayDeck::_close() {
    if (!recording) return;
    _sample(_own_seat(), true);
    for (auto& [seat, board] : Game->opp_fields) _sample(seat, true);
    _finish();
}
void ReplayDeck::_finish() {
    recording = false;
    _recorder.stop();
    if (_tape.events.size() >= LEAST_EVENTS) _save();
    _tape = {};
}

void ReplayDeck::_save() {
    const int64_t date = ReplayFiles::claim_date(_tape.head["date"].integer64());
    last_saved_path = ReplayFiles::path_of(date);
    rep_events.add(int64_t(_tape.events.size()));
    _tape.head.set("date", date);
    _tape.head.set("duration_ms", now_ms() - _tape.started_ms);
    _tape.head.set("events", std::move(_tape.events));
    _in_folder([document = std::move(_tape.head), path = last_saved_path] {
        const int64_t from = now_ms();
        if (!ReplayFiles::write(path, document)) {
            log_warning("%s could not be saved", path);
            remove_file(path);   // the empty file that claimed the name
            return std::string();
        }
        // With a clock that stands in the past, this replay would look like the oldest
        std::vector<ReplayRecord> others = ReplayFiles::records();
        std::erase_if(others, [&path](const ReplayRecord& record) { return record.path == path; });
        // Rounds of a few seconds go first: a server that starts them without end would take all others with them
        std::stable_partition(
            others.begin(), others.end(), [](auto& record) { return record.duration_ms >= SHORT_MS; });
        ReplayFiles::prune(others, ReplayFiles::KEPT - 1);
        log_info("[replay] saved %d events + pruned in %dms (off main thread)", document["events"].list().size(),
            now_ms() - from);
        return path;
    });
}

void ReplayDeck::_in_folder(std::function<std::string()> work, std::function<void(const std::string&)> done) {
    struct Outcome {
        std::string path;
        std::vector<ReplayRecord> records;
    };
    save_job(
        this,
        [work] {
            std::string path = work();
            return Outcome{std::move(path), ReplayFiles::records()};
        },
        [this, done, changes = ++_changes](const Outcome& now) {
            if (changes == _changes) _list = now.records;
            else _list.reset();
            list_changed.emit();
            done(now.path);
        });
}

std::vector<ReplayRecord> ReplayDeck::list() {
    if (!_list) _list = ReplayFiles::records();
    return *_list;
}
void ReplayDeck::_list_changed() {
    _list.reset();
    ++_changes;
    list_changed.emit();
}
bool ReplayDeck::set_favorite(const std::string& path, bool on) {
    const bool kept = ReplayFiles::change(path, "fav", on);
    _list_changed();
    return kept;
}
void ReplayDeck::set_web_url(const std::string& path, const std::string& url) {
    ReplayFiles::change(path, "web_url", url);
    _list_changed();
}
void ReplayDeck::remove(const std::string& path) {
    remove_file(path);
    _list_changed();
}
