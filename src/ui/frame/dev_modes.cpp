#include "ui/frame/dev_modes.h"
#include "base/clock.h"
#include "base/log.h"
#include "core/maker.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/window.h"
#include "ui/connect/channel_list.h"
#include "ui/fight/training.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/perf_spikes.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/play/round_flow.h"

DevModes::DevModes(MainScreen& main) : _main(main) {
    if (argument("--srsdebug"))
        main.first_look.connect(this, [this](Event& e) {
            if (e.kind != Event::key_down || e.repeat || !e.ctrl || !e.shift || e.character != Key('t')) return;
            _load_practice_board();
            e.used = true;
        });
}
bool DevModes::asked() {
    return argument("--attract") || argument("--tspin") || argument("--perfbench") || argument("--fight")
        || argument("--netbot") || argument("--netwatch");
}
void DevModes::start_from_arguments() {
    if (argument("--attract")) later(this, [this] { start_attract(); });
    if (argument("--tspin")) later(this, [this] { start_tspin_demo(); });
    if (argument("--perfbench")) later(this, [this] { start_perfbench(); });
    if (const auto level = argument("--fight"))
        later(this, [this, level] {
            _main.training->start_match(int(std::clamp<int64_t>(whole_number(*level).value_or(3), 1, 5)));
        });
    if (const auto plays = argument("--netbot")) later(this, [this, plays] { start_netbot(*plays, false); });
    else if (const auto watches = argument("--netwatch"))
        later(this, [this, watches] { start_netbot(*watches, true); });
}

void DevModes::start_attract() {
    Game->autopilot.start_demo(5);
    _main.screens->show_game();
}
void DevModes::start_tspin_demo() {
    Game->autopilot.start_tspin();
    _main.screens->show_game();
}
void DevModes::_load_practice_board() {
    if (!Game->in_game || Net->is_connected_to_server()) return;
    Game->load_tspin();
    _main.toasts->gmsg(rich(
        "[b]SRS T-spin practice[/b] — stand the T up (⟳), slide it into the left of the notch, soft-drop, then ⟳ again to tuck it under the lip. Ctrl+Shift+T resets."));
}

// Plays games on the home server for 75 s, one after the other, drawn as fast as possible.
void DevModes::start_perfbench() {
    window.set_vsync(false);
    window.set_frame_cap(0);
    _main.spikes->toggle_overlay();
    const std::string host = maker_value("home_server");
    if (!host.empty()) Net->connect_to_server(host, Protocol::PORT_ZELVARIN, "perfbench", "", Protocol::MODE_ZELVARIN);
    after_ms(this, 4000, [this] {
        if (Net->is_connected_to_server()) _main.channel_list->join("Rozi");
    });
    every_ms(this, 6000, [this] {
        if (Net->is_connected_to_server() && !Net->current_channel.empty() && !_main.round->in_progress)
            Net->send_startgame(true);
    });
    after_ms(this, 75'000, [] {
        Net->disconnect_from_server("perfbench done");
        quit();
    });
}

// ---- Test clients that play or watch by themselves (--netbot, --netwatch) ----

void DevModes::start_netbot(const std::string& spec, bool watch) {
    const std::vector<std::string> words = split(spec, ':');
    if (words.size() < 4) {
        log_warning("--netbot/--netwatch wants host:port:nick:channel[:games[:mode]]");
        return;
    }
    const std::string &host = words[0], &nick = words[2], &channel = words[3], mode = words.size() > 5 ? words[5] : "";
    const int port = int(whole_number(words[1]).value_or(0));
    _games_left = words.size() > 4 ? int(whole_number(words[4]).value_or(1)) : 1;
    log_info("[NETBOT] %s %s -> %s:%d #%s", watch ? "watching as" : "playing as", nick, host, port, channel);
    Net->connect_to_server(host, port, nick, "", Protocol::MODE_ZELVARIN);
    after_ms(this, 3000, [this, nick, channel, mode, watch] {
        if (!Net->is_connected_to_server()) {
            log_info("[NETBOT] could not connect");
            return quit(2);
        }
        _join(channel, mode, watch);
        _follow_games(nick, watch);
    });
}
void DevModes::_join(const std::string& channel, const std::string& mode, bool watch) {
    if (watch) return Net->send_pline("/watch #" + channel);
    if (!Net->is_builtin_server) _main.channel_list->join(channel);
    Game->autopilot.take_over(mode == "drain"      ? Autopilot::lets_fall
                              : mode == "showcase" ? Autopilot::chases_balls
                                                   : Autopilot::places);
}
void DevModes::_follow_games(const std::string& nick, bool watch) {
    Net->newgame.connect(this, [this, nick] {
        _seen_start = true;
        log_info("[NETBOT] %s: game started", nick);
    });
    Net->ingame.connect(this, [this, nick] {
        _seen_start = true;
        log_info("[NETBOT] %s: joined a game in progress", nick);
    });
    Net->endgame.connect(this, [this, nick] {
        log_info("[NETBOT] %s: game over", nick);
        if (!_seen_start || --_games_left > 0) return;
        after_ms(this, 6000, [nick] {
            log_info("[NETBOT] %s: done", nick);
            quit(0);
        });
    });
    every_ms(this, 2000, [this, nick, watch] {
        if (!Net->is_connected_to_server()) {
            log_info("[NETBOT] %s: connection lost", nick);
            quit(3);
        } else if (!watch && _games_left > 0 && Net->ready_available && !_main.round->in_progress)
            Net->send_ready(true);
    });
}
