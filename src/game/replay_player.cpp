#include "game/replay.h"
#include "net/net.h"
#include <algorithm>

namespace {
constexpr double FINISH_MS = 400;    // after the last moment
constexpr double LINGER_MS = 7000;   // how long the board of a seat that lost stays on view

template <class T, class Read> std::map<int, T> by_seat(const Value& map, Read read) {
    std::map<int, T> out;
    for (auto& [seat, value] : map.map()) out[Value(seat).integer()] = read(value);
    return out;
}
std::map<int, int> numbers(const Value& map) {
    return by_seat<int>(map, [](const Value& value) { return value.integer(); });
}
std::map<int, std::string> texts(const Value& map) {
    return by_seat<std::string>(map, [](const Value& value) { return value.text(); });
}
Vec2 point(const Value& x, const Value& y) { return {float(x.real()), float(y.real())}; }
const Value& at(const Value& list, size_t i) {
    static const Value NONE;
    return i < list.list().size() ? list.list()[i] : NONE;
}

void show_standing(const Value& standing) {
    Net->vs_round = standing["r"].integer();
    Net->vs_hp = numbers(standing["hp"]);
    Net->vs_wins = numbers(standing["w"]);
    // A recording begins before the server has told who fights: its head may name the seats of the match before.
    std::vector<int> seats;
    for (const auto& [seat, health] : Net->vs_hp) seats.push_back(seat);
    const std::vector<int>& known = Net->vs_seats;
    if (!seats.empty() && !std::is_permutation(known.begin(), known.end(), seats.begin(), seats.end()))
        Net->vs_seats = std::move(seats);
}
}   // namespace

// A seek shows the last event of each seat and kind, in the order of these rows; what only lasts a moment is left out.
struct ReplayDeck::Row {
    enum Seek { leave_out, last_of_seat };
    std::string_view kind;
    Seek seek;
    void (*play)(ReplayDeck&, const Map& event);
};
const std::vector<ReplayDeck::Row> ReplayDeck::ROWS = {
    {"f", Row::last_of_seat, [](auto& deck, auto& e) { deck._show_board(e); }},
    {"sp", Row::leave_out,
        [](auto&, auto& e) { Net->special_received.emit(e["to"].integer(), e["c"].integer(), e["fr"].integer()); }},
    {"d", Row::leave_out, [](auto& deck, auto& e) { deck._show_death(e); }},
    {"vc", Row::last_of_seat,
        [](auto&, auto& e) {
            const int seat = e["s"].integer();
            Net->vs_char_changed.emit(seat, Net->vs_chars[seat] = e["key"].text());
        }},
    {"vk", Row::last_of_seat,
        [](auto&, auto& e) {
            const int seat = e["s"].integer();
            Net->vs_costume_changed.emit(seat, Net->vs_costumes[seat] = e["key"].text());
        }},
    {"b", Row::last_of_seat, [](auto& deck, auto& e) { deck._show_balls(e); }},
    {"vs", Row::last_of_seat,
        [](auto&, auto& e) {
            show_standing(e);
            Net->vs_state.emit(Net->vs_round);
        }},
    {"vm2", Row::last_of_seat,
        [](auto&, auto& e) {
            const int seat = e["s"].integer();
            Net->vs_meter_state.emit(seat, Net->vs_meters[seat] = float(e["f"].real()));
        }},
    {"ve", Row::leave_out,
        [](auto&, auto& e) { Net->vs_event.emit(e["n"].text(), e["s"].integer(), e["a"].integer()); }},
    {"vx", Row::leave_out, [](auto&, auto& e) { Net->vs_fx.emit(e["n"].text(), e["s"].integer(), e["ms"].integer()); }},
    {"vr", Row::leave_out,
        [](auto&, auto& e) { Net->vs_round_over.emit(e["r"].integer(), e["w"].integer(), e["d"].integer()); }},
    {"vm", Row::leave_out, [](auto&, auto& e) { Net->vs_match_over.emit(Net->vs_winner = e["w"].integer()); }},
};

bool ReplayDeck::play(const std::string& path) {
    Map document = ReplayFiles::checked(ReplayFiles::read(path));
    if (!document.size()) return false;
    recording = false;   // a recording that runs ends unsaved
    _recorder.stop();
    _tape = {};
    if (Game->local_game) Game->abort_game();   // its table of seats goes, and the replay's covers the server's

    _length = document["duration_ms"].real();
    _document = std::move(document);
    _moments.clear();
    for (const Value& event : (*_document)["events"].list()) {
        const std::string kind = event["k"].text();
        const auto row = std::find_if(ROWS.begin(), ROWS.end(), [&](const Row& row) { return row.kind == kind; });
        _moments.push_back({event["t"].integer(),
            event["s"].integer(kind == "b" ? (*_document)["ball_slot"].integer() : 0), size_t(row - ROWS.begin())});
    }
    _speed = 1;
    Game->replay_out = [this](int seat) { return is_out(seat); };
    Net->give_way = [this] {
        const Table& room = Net->server_table();
        if (room.our_slot <= 0 || room.is_spectating) return;
        stop();
        gave_way.emit();
    };
    restart();
    return true;
}

void ReplayDeck::restart() {
    if (!_loaded()) return;
    _clock = 0;
    _paused = false;
    _begin_round();
}

// Empty boards, nobody out, and the fighting mode as it stood when the round began.
void ReplayDeck::_begin_round() {
    const Map document = *_document;
    Table table;
    const std::string mode = document["mode"].text();
    const auto known = std::find(Protocol::MODES.begin(), Protocol::MODES.end(), mode);
    table.mode = known == Protocol::MODES.end() ? Protocol::MODE_ZELVARIN : mode;
    table.is_spectating = true;
    for (auto& [seat, player] : document["players"].map())
        table.players[Value(seat).integer()] = {player["nick"].text(), player["team"].text()};
    table.versus_mode = document["versus"].flag();
    table.vs_chars = texts(document["vs_chars"]);
    table.vs_costumes = texts(document["vs_costumes"]);
    for (const Value& seat : document["vs_seats"].list()) table.vs_seats.push_back(seat.integer());
    Net->show_table(std::move(table));
    show_standing(document["vs_open"]);

    playing = true;
    playing_raid = document["raid"].flag();
    _next = 0;
    _out.clear();
    ball_state.clear();
    ball_slot = document["ball_slot"].integer();
    _player.start();
    Game->start_networked_game(document["config"].map());
    if (!Net->versus_mode) return;
    Net->vs_char_changed.emit(0, "");   // take every fighter and the standing afresh
    Net->vs_state.emit(Net->vs_round);
}

void ReplayDeck::seek(double ms) {
    if (!_loaded()) return;
    const double target = std::clamp(ms, 0.0, _length);
    _begin_round();
    const Value events = (*_document)["events"];   // handlers may stop the replay
    constexpr size_t NONE = size_t(-1);
    std::vector<std::array<size_t, 8>> latest(ROWS.size());   // event by row and seat
    for (auto& seats : latest) seats.fill(NONE);
    for (; _next < _moments.size() && _moments[_next].ms <= target; ++_next) {
        const Moment& now = _moments[_next];
        const Row& row = ROWS[now.row];
        if (row.seek == Row::last_of_seat) latest[now.row][size_t(now.seat)] = _next;
        if (row.kind == "d") _out[now.seat] = now.ms;
        if (row.kind == "vm") Net->vs_winner = events.list()[_next]["w"].integer();
    }
    _clock = target;
    for (size_t row = 0; row < ROWS.size(); ++row)
        for (const size_t event : latest[row])
            if (playing && event != NONE) ROWS[row].play(*this, events.list()[event].map());
    _remove_fallen();
}

void ReplayDeck::_advance(float seconds) {
    if (!playing || _paused) return;
    _clock += double(seconds) * 1000 * _speed;
    const Value events = (*_document)["events"];
    while (playing && _next < _moments.size() && _moments[_next].ms <= _clock) {
        const size_t now = _next++;
        ROWS[_moments[now].row].play(*this, events.list()[now].map());
    }
    if (!playing) return;
    _remove_fallen();
    if (_next < _moments.size() || _clock < _length + FINISH_MS) return;
    playing = playing_raid = false;
    _player.stop();
    replay_finished.emit();
}

void ReplayDeck::_show_board(const Map& event) {
    const int seat = event["s"].integer();
    const auto board = ReplayFiles::board_of(event["b"]);
    const auto out = _out.find(seat);
    // The last sample of a seat that lost doesn't bring its board back
    if (!board || seat <= 0 || (out != _out.end() && _clock >= out->second + LINGER_MS)) return;
    Game->ensure_opp(seat);
    Game->opp_fields[seat] = *board;
    Game->opp_field_changed.emit(seat);
}

void ReplayDeck::_show_death(const Map& event) {
    const int seat = event["s"].integer();
    _out[seat] = event["t"].real();
    seat_lost.emit(seat);
    if (const std::string style = event["ko"].text(); !style.empty())
        finisher_shown.emit(seat, style, event["by"].integer(), event["byn"].text());
}

void ReplayDeck::_show_balls(const Map& event) {
    const int seat = event["s"].integer(ball_slot);
    SeatBalls& now = ball_state[seat] = {};
    now.left = event["l"].integer();
    now.ptype = event["p"]["t"].integer();
    for (const Value& ball : event["b"].list()) now.balls.push_back(point(ball["x"], ball["y"]));
    for (const Value& cell : event["p"]["c"].list())
        now.pcells.push_back({at(cell, 0).integer(), at(cell, 1).integer()});
    for (const Value& cap : event["cp"].list())
        now.caps.push_back({float(at(cap, 0).real()), float(at(cap, 1).real()), at(cap, 2).integer()});
    for (const Value& bullet : event["bu"].list()) now.bullets.push_back(point(at(bullet, 0), at(bullet, 1)));
}

void ReplayDeck::_remove_fallen() {
    for (const auto& [seat, since] : std::map(_out))   // a handler of the signal may stop the replay
        if (_clock >= since + LINGER_MS && Game->opp_fields.erase(seat)) Game->opp_removed.emit(seat);
}

std::vector<int> ReplayDeck::fallen() const {
    std::vector<std::pair<double, int>> by_time;
    for (const auto& [seat, when] : _out) by_time.push_back({when, seat});
    std::sort(by_time.begin(), by_time.end());
    std::vector<int> seats;
    for (const auto& [when, seat] : by_time) seats.push_back(seat);
    return seats;
}
int ReplayDeck::winner() const {
    if (!_document) return 0;
    const int known = (*_document)["winner"].integer();
    if (known || (*_document)["raid"].flag()) return known;
    int standing = 0;
    for (const auto& [seat, player] : Net->players)
        if (!is_out(seat)) standing = standing ? -1 : seat;
    return std::max(0, standing);
}

void ReplayDeck::stop() {
    if (!_loaded()) return;
    _let_go();
    Net->give_way = [] {};
    Net->show_server_table();
    Game->abort_game();
}
void ReplayDeck::_let_go() {
    playing = playing_raid = false;
    _player.stop();
    _document.reset();
    _moments.clear();
    _out.clear();
    ball_state.clear();
    ball_slot = 0;
    Game->replay_out = nullptr;
}
