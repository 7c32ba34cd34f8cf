// A mission: the wipe that hides its launch, the opening lines, the count, a pause with its objectives, and what it
// earns.
#include "core/audio.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/episode.h"
#include "game/game.h"
#include "game/mission_log.h"
#include "game/mission_texts.h"
#include "platform/system/files.h"
#include "ui/campaign/campaign_kit.h"
#include "ui/campaign/episode_scene.h"
#include "ui/campaign/palisar.h"
#include "ui/campaign/scene_view.h"
#include "ui/campaign/wipe.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/version_check.h"
#include "ui/kit/film.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"
#include "ui/play/game_view.h"
#include "ui/play/key_card.h"
#include "ui/records/achievements.h"
#include "ui/records/records.h"

using CampaignKit::SIGNAL;

static constexpr int BOWS_MS = 2200;     // how long the picture shows a mission's end before the result comes
static constexpr int SPEECH_MS = 1000;   // how long a villain speaks at least
static constexpr float WIPE_HOLDS = 0.3f;

// ---- From the briefing to GO

void Palisar::start_mission() {
    if (_visit.curtain) return;
    _wipe(WIPE_HOLDS, [this] { _launch(); }, [this] { _begin_intro(); });
}

void Palisar::_launch() {
    _end_mission();
    const Map record = Episode::mission(ep, mi);
    Game->mission.start(record, squad);
    Game->mission.hold(-1, "launch");   // until GO
    _mission.rules = Runner::running();
    _mission.scene = std::make_unique<EpisodeScene>(record, squad);
    _mission.leg = Leg::intro;
    _visit.page = Page::none;
    panel()->clear();
    _main.screens->show_game();
    _add_scene();
    const std::string boss = "assets/audio/music/palisar_boss.ogg";
    Audio->crossfade_track(
        record["type"].text() == "showdown" && file_exists(boss) ? boss : Episode::episode(ep)["music"].text());
}
void Palisar::_add_scene() {
    _mission.view = _main.game_view->play_area->add<SceneView>(*_mission.scene, *_main.game_view);
}

void Palisar::_begin_intro() {
    if (_mission.scene) _mission.scene->begin_intro([this] { _count(); });
}
void Palisar::_count() {
    auto& count = _main.add<GoCount>([this] {
        _mission.leg = Leg::play;
        Game->mission.release("launch");
    });
    count.set_level(Layer::CALL_WORDS);
    _mission.counting = count;
}
// A press ends the opening line that is being said, or a villain's speech for which the round waits. The speech begins
// while the player steers a piece, so presses don't count at once.
void Palisar::_press(Event& e) {
    const bool speech = _mission.leg == Leg::play && Game->mission.held();
    if ((_mission.leg != Leg::intro && !speech) || !_mission.scene || !_mission.scene->line || scene.modal()) return;
    if (KeyCard::is_pause_key(e) || !any_press(e)) return;
    if (1000 * _mission.scene->age(_mission.scene->line_start) > (speech ? SPEECH_MS : DEAF_MS))
        _mission.scene->hurry();
    if (e.kind != Event::press) e.used = true;   // a pointer's press also reaches the button beneath
}

// ---- Pause

bool Palisar::pause() {
    if (!_mission.rules) return false;
    if (_mission.rules->done || !Game->in_game) return true;
    Game->set_paused(true);
    Audio->play_sfx("spec_blip");
    _open_pause();
    return true;
}
void Palisar::_open_pause() {
    auto& panel = _main.popups->open<Dialog>(Layer::PAUSE, std::string("PAUSED"), SIGNAL, Action<>(this, [] {
        Audio->play_sfx("spec_blip");
        Game->set_paused(false);
    }));
    _mission.pause = panel;
    panel.first_look.connect(&panel, [&panel](Event& e) {
        if (!KeyCard::is_pause_key(e)) return;
        e.used = true;
        panel.dismiss();
    });
    Control& lines = panel.content();
    add_wrapped(lines, fmt("%s  ·  MISSION OBJECTIVES", upper(_mission.rules->cfg["title"].text())),
        strong_ink(phone_or(17, 15)))
        .set_align(Align::center);
    for (const MissionTexts::Objective& one : MissionTexts::objectives(*_mission.rules)) {
        const bool lost = one.state == MissionTexts::Objective::lost, ok = one.state == MissionTexts::Objective::ok;
        auto& row = lines.add<Row>(12);
        row.add<Label>(std::string("★"), Ink{.size = 24, .color = lost ? Color{0.45f, 0.45f, 0.5f} : SIGNAL})
            .place(Align::start, Align::start);
        auto& words = row.add<Column>(2);
        words.expand();
        add_wrapped(words, one.title, strong_ink(phone_or(19, 17)));
        add_wrapped(words, one.detail,
            {.size = phone_or(17, 15),
                .color = lost ? Color{1, 0.45f, 0.45f}
                       : ok   ? Color{0.45f, 1, 0.55f}
                              : Color{1, 1, 1, 0.78f}});
    }
    panel.button(std::string("RESUME"), SIGNAL).pressed.connect(&panel, &Popup::dismiss);
    panel.button(std::string("QUIT MISSION"), Palette->NEON_CYAN).pressed.connect(&panel, [this, &panel] {
        panel.remove();
        show_season();   // which ends the mission
    });
}

bool Palisar::leave() {
    if (_mission.leg != Leg::over) return false;   // the front screen comes next and closes the campaign
    _show_result();
    return true;
}
void Palisar::_show_result() {
    const ActsByItself unasked;   // also if the player wants to leave: he didn't ask for the result
    _show(Page::result);
    if (!result.won) Audio->play_sfx("ep_sting_lose");
}

// ---- The end

// Ends the round, and removes everything that showed the mission.
void Palisar::_end_mission() {
    if (!_mission.rules) return;
    for (const Weak<Control>& shown : {_mission.view, _mission.counting, _mission.pause})
        if (shown) shown->remove();
    if (Runner::running() == _mission.rules) {
        if (!_mission.rules->done) _log("quit");
        if (Game->local_game) Game->abort_game();
    }
    _wait.stop();
    _mission = {};
}
void Palisar::_log(std::string_view what) const {
    MissionLog::write(MissionLog::line(what, *_mission.rules, version_text()));
}

bool Palisar::round_over(bool) {
    if (!_mission.rules) return false;
    _mission.leg = Leg::over;
    if (_mission.pause) _mission.pause->remove();
    _record();
    _log(_mission.rules->won ? "won" : "failed");
    _wait = after_ms(this, BOWS_MS, [this] { _show_result(); });
    return true;
}

void Palisar::_record() {
    const std::string id = _mission.rules->cfg["id"].text();
    const int level = _mission.rules->cfg["difficulty"].integer(), stars = _mission.rules->stars;
    result = {.won = _mission.rules->won,
        .bonus = stars == 3 || (stars == 2 && _mission.rules->fell > 0),
        .stars = stars,
        .fell = _mission.rules->fell,
        .level = level,
        .why = MissionTexts::fail_reason(*_mission.rules)};
    if (!_mission.rules->won) return;
    Settings->episode_stars.set(id, std::max(Settings->episode_stars[id].integer(), stars));
    if (level > Settings->episode_medals[id].integer(-1)) {
        Settings->episode_medals.set(id, level);
        result.new_medal = level >= CampaignKit::SILVER;
    }
    Settings->save_settings();
    _main.records->achievements->credit_solo(Game->total_lines);
    if (level == CampaignKit::GOLD && id == Episode::finale_mission_id())
        _main.records->achievements->grant("palisar_expert");
}
