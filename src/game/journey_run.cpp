#include "game/journey_run.h"
#include "base/clock_text.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/themes.h"
#include "game/game.h"
#include "platform/system/files.h"
#include <algorithm>
#include <cmath>

static constexpr int WAY_CHUNK = 50, CURTAIN_MS = 4200, STAGE_S = 10;

// The tracks of all themes that the player may see, each once.
static std::vector<std::string> all_tracks() {
    std::vector<std::string> tracks;
    for (const Theme& theme : THEMES)
        for (const char* kind : {"ambient", "music"}) {
            if (!Palette || Palette->theme_hidden(theme.name)) continue;
            const std::string track = Palette->theme_track(theme.name, kind);
            const bool known = std::find(tracks.begin(), tracks.end(), track) != tracks.end();
            if (!track.empty() && !known && file_exists(track)) tracks.push_back(track);
        }
    return tracks;
}

void JourneyRun::begin() {
    Random random = _game.round_seed ? Random(_game.round_seed) : Random();
    for (const Value& map : _game.map.all()) _maps.push_back(map.map());
    random.shuffle(_maps);
    _tracks = all_tracks();
    random.shuffle(_tracks);
    _draw_way(WAY_CHUNK);
    _advance();
}

void JourneyRun::step(int64_t now) {
    if (frozen()) return;
    if (now >= _deadline_ms) _advance();
    else _game.set_score(score());
}

void JourneyRun::_advance() {
    _banked_s += _stage * STAGE_S;
    const size_t place = size_t(_stage++);
    _stage_start_ms = _game.clock_ms() + (_stage > 1 ? CURTAIN_MS : 0);
    _deadline_ms = _stage_start_ms + _stage * STAGE_S * int64_t(1000);

    Map map = _maps.empty() ? Map() : _maps[place % _maps.size()];
    if (map.size() && map["name"].text().empty()) map.set("name", tr("Stage %d", _stage));
    _next_field = _game.map.enter(map, _stage_start_ms);
    if (map.size()) {
        _game.lines_per_level = 2;
        _game.level_inc = 1;
    }
    if (_stage == 1) _lay_next_field();   // later fields wait until the curtain is closed
    _game.score = _banked_s;
    _game.deal_anew(_stage_start_ms);

    std::vector<std::string_view> themes;
    for (const Theme& theme : THEMES)
        if (Palette && !Palette->theme_hidden(theme.name)) themes.push_back(theme.name);
    const std::string theme(themes.empty() ? Palette ? Palette->current_theme : "" : themes[place % themes.size()]);
    const std::string track = _tracks.empty() ? "" : _tracks[place % _tracks.size()];
    _game.our_field_changed.emit();
    _game.score_changed.emit(_game.score);
    advanced.emit(_stage, _game.map.name, theme, _stage * STAGE_S, track);
}

void JourneyRun::enter_stage() {
    if (!_next_field) return;   // another game may have begun behind the curtain
    _lay_next_field();
    _game.our_field_changed.emit();
}
void JourneyRun::_lay_next_field() { _game.lay_field(*std::exchange(_next_field, std::nullopt)); }

bool JourneyRun::frozen() const { return _game.clock_ms() < _stage_start_ms; }
int JourneyRun::score() const {
    return _banked_s + int(std::max<int64_t>(0, _game.clock_ms() - _stage_start_ms) / 1000);
}
std::string JourneyRun::clock() const {
    return tr("🗺 Stage %d   ⏱ %s", _stage, clock_text(double(_deadline_ms - _game.clock_ms()) / 1000));
}

// ---- The way that the curtain shows

void JourneyRun::_draw_way(int count) {
    Random random;   // the way never repeats
    if (_way.empty()) {
        _way.push_back({});
        _way_angle = random.real(0, TAU);
    }
    for (int i = 0; i < count; ++i) {
        _way_angle += random.real(-1.15f, 1.15f);
        _way.push_back(_way.back() + Vec2{std::cos(_way_angle), std::sin(_way_angle)});
    }
}

JourneyRun::Window JourneyRun::window(int center_stage, int show) {
    while (int(_way.size()) < center_stage + 3) _draw_way(WAY_CHUNK);
    const int first = std::max(1, center_stage - (show - 3));
    const int last = std::min(first + show - 1, int(_way.size()));
    return {{_way.begin() + first - 1, _way.begin() + last}, center_stage - first, first};
}
