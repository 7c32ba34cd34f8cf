#include "ui/field/round_sounds.h"
#include "base/clock.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "game/game.h"
#include "net/net.h"

static constexpr int QUAD = 4;                                         // rows
static bool is_live() { return Game->playing && !Game->replay_out; }   // the announcer is silent in replays

RoundSounds::RoundSounds() {
    Game->game_started.connect(this, [this] {
        _level = Game->level;
        Audio->play_sfx("game_start");
    });
    Game->piece_locked.connect(this, [] {
        Audio->play_sfx("lock");
        Audio->vibrate(10);
    });
    Game->capsule_caught.connect(this, [] { Audio->play_cue("orbit_pickup"); });
    Game->lines_event.connect(this, &RoundSounds::_on_lines);
    Game->garbage_added.connect(this, &RoundSounds::_on_garbage);
    Game->special_event.connect(this, &RoundSounds::_on_special);
    Game->level_changed.connect(this, &RoundSounds::_on_level);
    Game->player_died.connect(this, &RoundSounds::_on_died);
    Game->game_ended.connect(this, &RoundSounds::_on_ended);
}

void RoundSounds::_on_lines(int count) {
    const bool quad = count >= QUAD;
    Audio->play_sfx(quad ? "tetris" : "line");
    if (quad && is_live()) Audio->announce("ann_quad");
    Audio->vibrate(quad ? 55 : 22);
}
void RoundSounds::_on_garbage(int rows) {
    Audio->vibrate(std::min(24 + 12 * rows, 90));
    Audio->play_cue("thud", std::clamp(0.28f + 0.07f * float(rows), 0.28f, 0.6f));
}
void RoundSounds::_on_special(int code, bool incoming) {
    Audio->play_special_sfx(code);
    if (incoming) Audio->vibrate(40);
}
void RoundSounds::_on_level(int level) {
    const int64_t now = now_ms();
    if (level > _level && is_live() && now - _called_ms >= LEVELUP_CALL_GAP_MS) {
        Audio->announce("ann_levelup");
        _called_ms = now;
    }
    _level = level;
}

void RoundSounds::_on_died() {
    if (!Game->sitting_out) Audio->stop_music();
    Audio->play_sfx("lose");
    Audio->vibrate(140);
}
void RoundSounds::_on_ended(bool we_won) {
    if (!we_won) return;
    Audio->stop_music();
    const std::string& mode = Game->solo_mode;
    if (mode == "episode") return Audio->play_sfx("ep_sting_win");
    if (const std::string sting = Cosmetics->sting();
        sting != "none" && mode.empty() && Net->is_connected_to_server() && !Game->replay_out)
        return Audio->play_sfx("sting_" + sting);
    Audio->play_sfx(mode == "zodiac" ? "win_zodiac" : "win");
}
