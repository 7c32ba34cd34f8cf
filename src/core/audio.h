// Sound: effects by name, voices, clicks, and the music of menus and games. Every theme brings its tracks and one of
// two sets of effects. Effects without a file are computed when first needed. A missing track or voice is silent.
//
// audio.cpp         effects, voices, vibration
// audio_music.cpp   music, the danger filter, levels for visualisers
// audio_synth.cpp   the sounds that the game makes itself
#pragma once
#include "base/frame.h"
#include "base/random.h"
#include "base/service.h"
#include "platform/sound/audio.h"
#include <functional>
#include <map>

class SoundBoard : public Owner {
public:
    static constexpr const char* MATCHUP_TRACK = "assets/audio/music/vs_matchup.ogg";

    SoundBoard();
    Bus music, effects;   // videos play on `music`
    // The solo mode that runs; start-up code connects this to the rules
    std::function<std::string()> solo_mode = [] { return std::string(); };

    void play_sfx(std::string_view name, float pitch = 1);
    void play_special_sfx(int code);   // of a special block
    void play_cue(std::string_view kind, float volume = 1);
    void play_ui(std::string_view kind);          // "move", "hover", "select", "tab", "back", "toggle_on", "toggle_off"
    void play_chat_ping(std::string_view kind);   // "pm", "join", "mention"

    void play_voice(const std::string& path, float gain = 1);   // one at a time
    // side: negative left, positive right
    void play_voice_side(const std::string& path, int side, float gain = 1);
    void announce(std::string_view cue);   // "ann_go", "vs_fight" ...
    int voice_busy_ms() const;
    Bus& side_bus(int side);

    void vibrate(int ms);                  // phones
    void prewarm();                        // loads the effects of every game, in the background
    Sound load(const std::string& path);   // kept; empty when missing

    void play_music();                                                   // of the game
    void play_ambient();                                                 // of the menus
    std::string track_for(std::string_view kind) const;                  // "game" or "ambient"
    void refresh_music();                                                // the player has chosen other music
    void crossfade_track(std::string path = {}, float seconds = 1.4f);   // empty: the game's track
    void play_matchup();                                                 // plays once, without repeating
    void stop_music();
    void shutdown();
    void set_music_volume(double volume);   // 0 to 1; the caller keeps it in Settings
    void set_music_danger(bool on);         // muffles the music
    bool is_music_danger() const { return _danger; }
    float music_band(float low_hz, float high_hz) const;   // 0 to 1
    float sfx_band(float low_hz, float high_hz) const;     // 0 to 1

private:
    Sound _load_sfx(const std::string& path);
    Sound _sound_of(std::string_view name, bool wav_too);
    Player& _next_player();
    void _play_track(std::string_view kind, const std::string& path, float factor);
    void _stop_fade();

    std::map<std::string, Sound> _files;
    std::map<std::string, Sound, std::less<>> _cues, _clicks, _pings;      // computed sounds, by kind
    std::map<std::string, int64_t, std::less<>> _played_ms, _clicked_ms;   // when each was last played
    Bus _left{&effects}, _right{&effects};
    Player _pool[8], _stinger, _voice, _interface;   // the pool in the order in which they began
    Random _random;

    Player _tracks[2];   // they take turns in a crossfade
    int _current = 0;
    std::string _kind, _path;   // kind: "game", "ambient", "matchup" or none
    float _factor = 1, _cutoff = 20500;
    bool _danger = false;
    Wait _fade_in, _fade_out, _danger_move;
    Wait _coming;   // a track on its way from the server
};
inline Service<SoundBoard> Audio;

float decibels(double linear);   // 0 to 1
Sound make_cue(std::string_view kind);
Sound make_click(std::string_view kind);
Sound make_ping(std::string_view kind);
