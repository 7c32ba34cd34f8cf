// What the zodiac trials, the campaign and the journey need of the rules.
#include "core/themes.h"
#include "game/game.h"
#include "core/palette.h"
#include "game/special_codes.h"
#include "net/net.h"
#include "platform/system/files.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr int MAP_CHUNK = 50, FREEZE_MS = 4200, STAGE_S = 10;

}

// ---- Zodiac trials

void GameRules::_start_story() {
    story = make_story ? make_story(story_stage) : nullptr;
    if (const auto trial = story) trial->begin(*this);
}

// ---- Campaign

void GameRules::_start_episode() {
    episode = make_episode ? make_episode(episode_cfg, episode_squad) : nullptr;
    if (episode_cfg["type"].text() == "showdown" && !bots.empty()) {
        episode_villain(episode_cfg["villain"].text());
    }
    if (const auto runner = episode) runner->begin(*this);
}

void GameRules::episode_villain(const std::string& id) {
    if (bots.empty()) return;
    const std::string name = villain_name ? villain_name(id) : std::string();
    SeatPlayer& seat = Net->players[bots[0]->slot];
    seat.nick = name.empty() ? "VILLAIN" : upper(name);
    seat.team.clear();
}

void GameRules::episode_finish(bool we_won) {
    if (!in_game) return;
    if (!we_won) {
        dead = true;
        if (!end_time_ms) end_time_ms = clock_ms();
        _remove_active();
    }
    end_game(we_won);
}

bool GameRules::episode_swap(int dir) {
    const auto runner = episode;
    return solo_mode == "episode" && runner && in_game && !dead && !paused && !episode_held() && runner->swap_front(dir);
}

void GameRules::episode_fx(const std::string& kind, int ms) {
    if (kind == "overclock" && in_game && !dead) _restart_gravity();
    _start_trick(kind, ms);
}

void GameRules::episode_patch(int rows) {
    for (int i = 0; i < std::min(rows, H) && in_game && !dead; ++i) apply_special_local(Special::CLEAR_LINE, Net->our_slot);
}

bool GameRules::_episode_takes_topout() {
    const auto runner = episode;
    if (solo_mode != "episode" || !runner) return false;
    if (in_game && runner->on_topout(*this)) {
        _episode_knockdown();
        return true;
    }
    return runner->done || !in_game;                         // the mission is over: nothing more to lose
}

void GameRules::_episode_knockdown() {
    _knock_down();
    _vs_fx.clear();
    our_field_changed.emit();
    _spawn_next();
    _restart_gravity();
}

// ---- The campaign's clock stands still while anybody holds it

void GameRules::episode_hold(int ms, std::string_view who) {
    if (!in_game) return;
    const int64_t now = clock_ms();
    if (!_hold_from) _hold_from = now;
    int64_t& end = _holds[std::string(who)];
    end = ms < 0 || end < 0 ? -1 : std::max(end, now + ms);
}

void GameRules::episode_release(std::string_view who) {
    const auto hold = _holds.find(who);
    if (hold == _holds.end()) return;
    _holds.erase(hold);
    if (_holds.empty()) _end_hold();
}

bool GameRules::episode_held() const { return _hold_from != 0; }

bool GameRules::_step_held(int64_t now) {
    if (!_hold_from) return false;
    std::erase_if(_holds, [now](const auto& hold) { return hold.second >= 0 && now >= hold.second; });
    if (!_holds.empty()) return true;
    _end_hold();
    return false;
}

// Gravity and running tricks go on from where they stood; the mission's own clocks have not stopped.
void GameRules::_end_hold() {
    const int64_t now = clock_ms(), held = now - std::exchange(_hold_from, 0);
    _moved_down_ms += held;
    _dropped_ms += held;
    _crosswind_at += held;
    for (auto& [kind, end] : _vs_fx) end += held;
    if (episode) episode->last_ms = now;
}

// ---- Journey: a map a stage, each to be survived ten seconds longer than the last

void GameRules::_start_journey() {
    Random random = round_seed ? Random(round_seed) : Random();
    for (const Value& map : _load_maps()) _journey_order.push_back(map.map());
    random.shuffle(_journey_order);

    for (const Theme& theme : THEMES)
        for (const char* kind : {"ambient", "music"}) {
            if (!Palette || Palette->theme_hidden(theme.name)) continue;
            const std::string track = Palette->theme_track(theme.name, kind);
            const bool known = std::find(_journey_music.begin(), _journey_music.end(), track) != _journey_music.end();
            if (!track.empty() && !known && file_exists(track)) _journey_music.push_back(track);
        }
    random.shuffle(_journey_music);

    _gen_journey_nodes(MAP_CHUNK);
    _advance_journey();
}

void GameRules::_advance_journey() {
    _journey_banked_s += _journey_stage * STAGE_S;
    const int stage = ++_journey_stage;
    const size_t place = size_t(stage - 1);

    map_active = true;
    Field layout;
    if (_journey_order.empty()) layout = _generated_maze();
    else {
        Map map = _journey_order[place % _journey_order.size()];
        if (map["name"].text().empty()) map.set("name", tr("Stage %d", stage));
        _apply_map_rules(map);
        lines_per_level = 2;
        level_inc = 1;
        layout = _map_layout(map["field"].list());
    }
    _journey_pending_field = layout;
    if (stage == 1) _take_journey_field();                   // later ones wait for the closed curtain

    const int64_t resume = clock_ms() + (stage > 1 ? FREEZE_MS : 0);
    _journey_frozen_until = resume;
    _remove_active();
    _buf_rot = 0;
    _dropped_ms = resume;
    _surv_next_ms = resume + _map_sd_secs * int64_t(1000);
    _journey_stage_start_ms = resume;
    _journey_deadline_ms = resume + stage * STAGE_S * int64_t(1000);
    score = _journey_banked_s;
    next_types.clear();
    next_rots.clear();
    _bag.clear();
    _fill_next_queue();

    std::vector<std::string_view> themes;
    for (const Theme& theme : THEMES)
        if (Palette && !Palette->theme_hidden(theme.name)) themes.push_back(theme.name);
    const std::string theme(themes.empty() ? Palette ? Palette->current_theme : "" : themes[place % themes.size()]);
    const std::string track = _journey_music.empty() ? "" : _journey_music[place % _journey_music.size()];
    our_field_changed.emit();
    score_changed.emit(score);
    journey_advanced.emit(stage, map_name, theme, stage * STAGE_S, track);
}

void GameRules::_take_journey_field() {
    _last_sent = field = *std::exchange(_journey_pending_field, std::nullopt);
    garbage = {};
    _remove_active();
}

void GameRules::apply_journey_stage() {
    if (!_journey_pending_field || solo_mode != "journey") return;   // another game may have begun behind the curtain
    _take_journey_field();
    our_field_changed.emit();
}

bool GameRules::journey_frozen() const { return solo_mode == "journey" && clock_ms() < _journey_frozen_until; }

int GameRules::_journey_score() const {
    return _journey_banked_s + int(std::max<int64_t>(0, clock_ms() - _journey_stage_start_ms) / 1000);
}

void GameRules::_gen_journey_nodes(int count) {
    Random random;                                           // the path never repeats
    if (_journey_nodes.empty()) {
        _journey_nodes.push_back({});
        _journey_dir = random.real(0, TAU);
    }
    for (int i = 0; i < count; ++i) {
        _journey_dir += random.real(-1.15f, 1.15f);
        _journey_nodes.push_back(_journey_nodes.back() + Vec2{std::cos(_journey_dir), std::sin(_journey_dir)});
    }
}

GameRules::JourneyWindow GameRules::journey_map_window(int center_stage, int show) {
    while (int(_journey_nodes.size()) < center_stage + 3) _gen_journey_nodes(MAP_CHUNK);
    const int first = std::max(1, center_stage - (show - 3));
    const int last = std::min(first + show - 1, int(_journey_nodes.size()));
    return {{_journey_nodes.begin() + first - 1, _journey_nodes.begin() + last}, center_stage - first, first};
}
