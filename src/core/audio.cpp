#include "core/audio.h"
#include "base/clock.h"
#include "base/format.h"
#include "base/jobs.h"
#include "core/device.h"
#include "core/palette.h"
#include "core/settings.h"
#include "core/themes.h"
#include "platform/system/files.h"
#include "platform/system/input.h"
#include <algorithm>
#include <set>

namespace {

using Names = std::set<std::string, std::less<>>;

const std::string FOLDER = "assets/audio/sfx/";

// Effects and their files. A theme's set of effects may replace these and add others.
const std::map<std::string, std::string, std::less<>> SFX_FILES = [] {
    std::map<std::string, std::string, std::less<>> files = {{"line", "line_clear.mp3"}, {"tetris", "four_lines.mp3"}};
    for (const char* name : {"move", "rotate", "lock", "drop", "special", "attack", "win", "win_zodiac", "lose",
             "raid_win", "raid_fail", "hull_breach", "message", "game_start", "arc_lightning", "arc_comet",
             "arc_ribbon", "arc_hearts", "spec_crash", "spec_thud", "spec_whoosh", "spec_chime", "spec_rumble",
             "spec_sweep", "spec_dark", "spec_stone", "spec_blip", "spec_warp", "orbit_shot", "orbit_pickup"})
        files[name] = std::string(name) + ".mp3";
    for (const char* name : {"ep_laser_blue", "ep_laser_red", "ep_boom", "ep_radio", "ep_clank", "ep_type", "ep_scuff"})
        files[name] = std::string(name) + ".wav";
    for (const char* name : {"ep_sting_win", "ep_sting_lose", "ep_sting_tbc", "ep_sting_next", "sting_fanfare",
             "sting_coins", "sting_synth", "sting_power", "sting_bells"})
        files[name] = std::string(name) + ".ogg";
    return files;
}();

const Names STINGERS = {"hull_breach", "raid_win", "raid_fail", "win", "win_zodiac", "lose", "sting_fanfare",
    "sting_coins", "sting_synth", "sting_power", "sting_bells", "ep_sting_win", "ep_sting_lose", "ep_sting_tbc",
    "ep_sting_next"};
const std::map<std::string, int, std::less<>> MIN_GAP_MS = {
    {"drop", 55}, {"ep_clank", 140}, {"ep_scuff", 120}, {"ep_type", 45}};
// An effect sounds once within this time: copies, as of pings after a stall, would add up to a bang
constexpr int AT_ONCE_MS = 25;
const Names JITTERED = {"move", "rotate", "lock", "drop", "line", "special", "attack"};

constexpr std::string_view SPECIAL_SND[] = {   // by special, from code 6 on
    "rumble", "sweep", "crash", "sweep", "whoosh", "sweep", "thud", "rumble", "crash", "rumble", "thud", "blip", "dark",
    "stone", "chime", "warp"};

struct Click {
    int gap_ms;
    float gain;
};
const std::map<std::string, Click, std::less<>> CLICKS = {{"move", {35, 0.3f}}, {"hover", {70, 0.16f}},
    {"select", {60, 0.42f}}, {"tab", {60, 0.36f}}, {"back", {60, 0.4f}}, {"toggle_on", {60, 0.38f}},
    {"toggle_off", {60, 0.34f}}};

bool too_soon(std::map<std::string, int64_t, std::less<>>& times, std::string_view name, int gap_ms) {
    int64_t& last = times[std::string(name)];
    if (last > 0 && now_ms() - last < gap_ms) return true;
    last = now_ms();
    return false;
}

template <class Make> Sound made_once(
    std::map<std::string, Sound, std::less<>>& made, std::string_view kind, Make make) {
    const auto known = made.find(kind);
    return known != made.end() ? known->second : made[std::string(kind)] = make(kind);
}

std::string in_set(std::string_view name, bool soft) {
    return FOLDER + (soft ? "sets/set2/" : "sets/set1/") + std::string(name) + ".mp3";
}
std::string in_table(std::string_view name) {
    const auto file = SFX_FILES.find(name);
    return file == SFX_FILES.end() ? "" : FOLDER + file->second;
}
std::string wav_if_there(const std::string& path) {
    const std::string wav = path.substr(0, path.rfind('.')) + ".wav";
    return file_exists(wav) ? wav : path;
}

}

float decibels(double linear) { return linear <= 0.0001 ? -80 : float(20 * std::log10(std::min(linear, 1.0))); }

SoundBoard::SoundBoard() {
    for (Player& player : _pool) player.set_bus(effects);
    _stinger.set_bus(effects);
    _interface.set_bus(effects);
    for (Player& player : _tracks) player.set_bus(music);
    _left.set_pan(-0.85f);
    _right.set_pan(0.85f);
    if (Device::web()) music.set_db(-4);
    Palette->theme_changed.connect(this, &SoundBoard::refresh_music);
}

Sound SoundBoard::load(const std::string& path) {
    const auto known = _files.find(path);
    return known != _files.end() ? known->second : _files[path] = load_sound(path);
}

Sound SoundBoard::_load_sfx(const std::string& path) { return path.empty() ? Sound() : load(wav_if_there(path)); }

Sound SoundBoard::_sound_of(std::string_view name, bool wav_too) {
    if (const Sound sound = _load_sfx(in_set(name, live_theme().soft_sounds))) return sound;
    const std::string path = in_table(name);
    return wav_too ? _load_sfx(path) : path.empty() ? Sound() : load(path);
}

// A free player. If none is free, the one that began first: so short sounds cut off no long one
Player& SoundBoard::_next_player() {
    const auto free =
        std::find_if(std::begin(_pool), std::end(_pool), [](const Player& player) { return !player.playing(); });
    const auto next = free == std::end(_pool) ? std::begin(_pool) : free;
    std::rotate(next, next + 1, std::end(_pool));
    Player& player = *std::prev(std::end(_pool));
    player.set_pitch(1);
    return player;
}

void SoundBoard::play_sfx(std::string_view name, float pitch) {
    const Sound sound = _sound_of(name, true);
    if (!sound) return;
    if (const auto gap = MIN_GAP_MS.find(name); gap != MIN_GAP_MS.end() && too_soon(_played_ms, name, gap->second))
        return;
    Player& player = STINGERS.contains(name) ? _stinger : _next_player();
    player.set_pitch(JITTERED.contains(name) ? pitch * _random.real(0.95f, 1.05f) : pitch);
    player.set_db(decibels(Settings->sfx_volume));
    player.play(sound);
}

void SoundBoard::play_special_sfx(int code) {
    if (Settings->sfx_volume <= 0) return;
    if (code < 6 || code >= 6 + int(std::size(SPECIAL_SND))) return play_sfx("special");
    const std::string_view kind = SPECIAL_SND[code - 6];
    const std::string name = "spec_" + std::string(kind);
    if (too_soon(_played_ms, name, AT_ONCE_MS)) return;
    Sound sound = _sound_of(name, false);
    if (!sound) sound = made_once(_cues, kind, make_cue);
    Player& player = _next_player();
    player.set_db(decibels(Settings->sfx_volume));
    player.play(sound);
}

void SoundBoard::play_cue(std::string_view kind, float volume) {
    if (Settings->sfx_volume <= 0 || too_soon(_played_ms, kind, AT_ONCE_MS)) return;
    Sound sound = _sound_of(kind, false);
    if (!sound) sound = made_once(_cues, kind, make_cue);
    Player& player = _next_player();
    player.set_db(decibels(Settings->sfx_volume * volume));
    player.play(sound);
}

void SoundBoard::play_ui(std::string_view kind) {
    const auto click = CLICKS.find(kind);
    if (!Settings->ui_sounds || Settings->sfx_volume <= 0 || click == CLICKS.end()
        || too_soon(_clicked_ms, kind, click->second.gap_ms))
        return;
    _interface.set_db(decibels(Settings->sfx_volume * click->second.gain));
    _interface.play(made_once(_clicks, kind, make_click));
}

void SoundBoard::play_chat_ping(std::string_view kind) {
    if (!Settings->chat_sounds || Settings->sfx_volume <= 0 || too_soon(_played_ms, kind, AT_ONCE_MS)) return;
    Player& player = _next_player();
    player.set_db(decibels(Settings->sfx_volume * (kind == "join" ? 0.28 : 0.5)));
    player.play(made_once(_pings, kind == "pm" || kind == "join" ? kind : "mention", make_ping));
}

void SoundBoard::play_voice(const std::string& path, float gain) { play_voice_side(path, 0, gain); }

void SoundBoard::play_voice_side(const std::string& path, int side, float gain) {
    const Sound sound = path.empty() ? Sound() : load(path);
    if (!sound) return;   // the clip that plays now goes on
    _voice.set_bus(side_bus(side));
    _voice.set_pitch(_random.real(0.94f, 1.06f));
    _voice.set_db(decibels(Settings->sfx_volume * gain));
    _voice.play(sound);
}

void SoundBoard::announce(std::string_view cue) {
    if (Settings->announcer && !cue.empty()) play_voice(fmt("%s%s.wav", FOLDER, cue));
}

int SoundBoard::voice_busy_ms() const { return _voice.playing() ? _voice.remaining_ms() : 0; }

Bus& SoundBoard::side_bus(int side) { return side == 0 ? effects : side < 0 ? _left : _right; }

void SoundBoard::vibrate(int ms) {
    if (Settings->haptics && Device::mobile()) ::vibrate(ms);
}

void SoundBoard::prewarm() {
    std::set<std::string> paths{track_for("game"), track_for("ambient")};
    for (const char* name : {"drop", "lock", "rotate", "line", "move", "tetris"})
        for (const std::string& path : {in_table(name), in_set(name, false), in_set(name, true)})
            paths.insert(wav_if_there(path));
    for (const char* name : {"special", "attack", "win", "lose", "message"})
        for (const std::string& path : {in_table(name), in_set(name, live_theme().soft_sounds)})
            paths.insert(wav_if_there(path));
    for (const std::string_view kind : SPECIAL_SND) paths.insert(in_table("spec_" + std::string(kind)));
    if (Settings->announcer)
        for (const char* cue : {"ann_quad", "ann_levelup"}) paths.insert(fmt("%s%s.wav", FOLDER, cue));
    for (const std::string& path : paths)   // a job each: the browser runs them between frames
        if (file_size(path) > 0)
            run_job(
                this, [path] { return load_sound(path); },
                [this, path](const Sound& sound) { _files.try_emplace(path, sound); });
}
