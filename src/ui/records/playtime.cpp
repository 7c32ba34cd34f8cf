#include "ui/records/playtime.h"
#include "base/clock.h"
#include "core/month_log.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/window.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/play/round_flow.h"
#include "ui/records/days.h"
#include "ui/records/room_records.h"

namespace {
constexpr int PLAYTIME_CAP_S = 3 * 3600;   // most that one game counts: longer ones were left running, not played
bool plays_online() { return Net->is_connected_to_server() && !Game->local_game; }
void add(Map& record, std::string_view key, int seconds) { record.set(key, record[key].integer() + seconds); }
}

Playtime::Playtime(MainScreen& main) : _main(main) {
    Game->game_started.connect(this, &Playtime::_start);
    Game->game_ended.connect(this, [this] { stop(); });
    Net->state_changed.connect(this, [this](ConnState state) {
        if (state == ConnState::DISCONNECTED && _online) stop();
    });
    main.screens->switched.connect(this, [this] {
        if (!Game->in_game) stop();   // the player has left the game
    });
    window.closing.connect(this, &Playtime::_count);
    window.focus_changed.connect(this, [this] {   // a phone may end a game that lies behind others
        if (!window.focused()) _count();
    });
}

std::string Playtime::mode_label() {
    if (Game->local_vs) return "Pugilox Training";
    if (plays_online()) return RoomRecords::mode_of(Net->current_channel).label;
    if (Game->solo_mode.empty()) return "vs Bots";
    const SoloMode* mode = find_solo_mode(Game->solo_mode);
    return title_case(lower(mode ? mode->label : Game->solo_mode));
}
std::string Playtime::text(int seconds) {
    const int minutes = seconds / 60;
    return minutes >= 60 ? tr("%dh %02dm", minutes / 60, minutes % 60)
         : minutes > 0   ? tr("%dm", minutes)
                         : tr("%ds", seconds);
}
std::string Playtime::week_start() { return local_day((local_date(unix_time()).weekday + 6) % 7); }

void Playtime::_start() {
    stop();
    if (Net->is_spectating || _main.round->watch_mode || Game->replay_out || Game->autopilot.demo) return;
    _from_ms = Game->clock_ms();   // a clock that stands still while the player pauses
    _counted_s = 0;
    _online = plays_online();
    _mode = mode_label();
}

void Playtime::stop() {
    _count();
    _from_ms = 0;
}
void Playtime::_count() {
    if (!_from_ms) return;
    const int all = int(std::min<int64_t>((Game->clock_ms() - _from_ms) / 1000, PLAYTIME_CAP_S)),
              seconds = all - _counted_s;
    if (seconds <= 0) return;
    _counted_s = all;
    Map& record = Settings->playtime;
    add(record, _online ? "online" : "solo", seconds);
    Map modes = record["modes"].map();
    add(modes, _mode, seconds);
    record.set("modes", modes);
    if (const std::string week = week_start(); record["week_start"].text() != week) {
        record.set("week_start", week);
        record.set("week", 0);
    }
    add(record, "week", seconds);
    MonthLog::play_secs(seconds);
    Settings->save_settings();
}

Playtime::Summary Playtime::summary() const {
    const Map& record = Settings->playtime;
    Summary out{.online = record["online"].integer(), .solo = record["solo"].integer()};
    out.total = out.online + out.solo;
    if (record["week_start"].text() == week_start()) out.week = record["week"].integer();
    for (auto& [mode, seconds] : record["modes"].map())
        if (seconds.integer() > out.top_secs) out.top_mode = mode, out.top_secs = seconds.integer();
    return out;
}
