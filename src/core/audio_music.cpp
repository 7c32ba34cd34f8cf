#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/themes.h"
#include "platform/system/http.h"

namespace {

constexpr float SILENT_DB = -60;   // where crossfades begin and end
constexpr float OPEN_HZ = 20500, DANGER_HZ = 900;

float level(Vec2 peak, double volume) {   // as if the volume were full: makes up for a low one, by at most 24 dB
    const double lift = std::clamp(-20 * std::log10(std::clamp(volume, 0.0001, 1.0)), 0.0, 24.0);
    return float(std::clamp((20 * std::log10(peak.length() + 0.00001) + lift + 36) / 42, 0.0, 1.0));
}

}

std::string SoundBoard::track_for(std::string_view kind) const {
    const std::string& own = kind == "game" ? Palette->music : Palette->ambient;
    const std::string &theme = Settings->music_theme, mode = solo_mode();
    if (theme.empty() || theme == Palette->current_theme || !find_theme(theme) || Palette->theme_locked(theme))
        return own;
    if (std::find(MODE_THEMES.begin(), MODE_THEMES.end(), theme) != MODE_THEMES.end()
        && !Cosmetics->skin_earned("palisar"))
        return own;
    // The theme was put on by a mode and stays between the mode's rounds
    const bool worn = Palette->current_theme != Settings->theme && Settings->theme != "Random";
    if (worn || mode == "journey" || mode == "episode" || mode == "zodiac") return own;
    const std::string track = Palette->theme_track(theme, kind == "game" ? "music" : "ambient");
    return track.empty() ? own : track;
}

void SoundBoard::play_music() { _play_track("game", track_for("game"), 1); }
void SoundBoard::play_ambient() { _play_track("ambient", track_for("ambient"), 0.4f); }

void SoundBoard::_play_track(std::string_view kind, const std::string& path, float factor) {
    _stop_fade();
    Player& player = _tracks[_current];
    player.set_db(decibels(Settings->music_volume * factor));   // the player may have been in the middle of a fade
    if (kind == _kind && path == _path && player.playing()) return;
    _kind = kind;
    _path = path;
    _factor = factor;
    _coming = bring_file(this, path, [this, path] { _tracks[_current].loop(load(path)); });
    player.loop(_coming.running() ? Sound() : load(path));
}

void SoundBoard::_stop_fade() {
    _fade_in.stop();
    _fade_out.stop();
    _coming.stop();
    _tracks[1 - _current].stop();
}

void SoundBoard::refresh_music() {
    if (_kind == "ambient") play_ambient();
    else if (_kind == "game" && solo_mode() != "journey") play_music();   // a journey has tracks of its own
}

void SoundBoard::crossfade_track(std::string path, float seconds) {
    if (path.empty()) path = track_for("game");
    if (_kind == "game" && path == _path && _tracks[_current].playing()) return;
    _coming = bring_file(this, path, [this, path, seconds] { crossfade_track(path, seconds); });
    const Sound track = _coming.running() ? Sound() : load(path);
    if (!track) return;
    _stop_fade();
    Player &old = _tracks[_current], &next = _tracks[1 - _current];
    next.set_db(SILENT_DB);
    next.loop(track);
    _current = 1 - _current;
    _kind = "game";
    _path = std::move(path);
    _factor = 1;
    const int ms = int(seconds * 1000);
    const float target = std::max(decibels(Settings->music_volume), SILENT_DB);
    _fade_in = animate(this, {{ms, [&next](float db) { next.set_db(db); }, Ease::sine, SILENT_DB, target},
                                 // The volume may have changed meanwhile
                                 {[this] { set_music_volume(Settings->music_volume); }}});
    _fade_out = animate(
        this, {{ms, [&old](float db) { old.set_db(db); }, Ease::sine, old.db(), SILENT_DB}, {[&old] { old.stop(); }}});
}

void SoundBoard::play_matchup() {
    const Sound track = load(MATCHUP_TRACK);
    if (!track) return;
    _stop_fade();
    Player& player = _tracks[_current];
    if (_kind == "matchup" && player.playing()) return;
    _kind = "matchup";
    _path = MATCHUP_TRACK;
    _factor = 0.9f;
    player.set_db(decibels(Settings->music_volume * _factor));
    player.play(track);
}

void SoundBoard::stop_music() {
    _stop_fade();
    _tracks[_current].stop();
    _kind.clear();
    _path.clear();
}

void SoundBoard::shutdown() {
    stop_music();
    for (Player& player : _pool) player.stop();
    _files.clear();
}

void SoundBoard::set_music_volume(double volume) { _tracks[_current].set_db(decibels(volume * _factor)); }

void SoundBoard::set_music_danger(bool on) {
    if (on == _danger) return;
    _danger = on;
    _danger_move = animate(this, {{on ? 450 : 600, [this](float hz) { music.set_low_pass(_cutoff = hz); }, Ease::linear,
                                      _cutoff, on ? DANGER_HZ : OPEN_HZ},
                                     {[this] {
                                         if (!_danger) music.set_low_pass(0);
                                     }}});
}

float SoundBoard::music_band(float low, float high) const {
    return level(music.peak(low, high), Settings->music_volume * _factor);
}
float SoundBoard::sfx_band(float low, float high) const { return level(effects.peak(low, high), Settings->sfx_volume); }
