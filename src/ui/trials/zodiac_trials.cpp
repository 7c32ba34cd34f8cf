#include "ui/trials/zodiac_trials.h"
#include "core/audio.h"
#include "core/settings.h"
#include "game/game.h"
#include "game/zodiac.h"
#include "ui/connect/full_game.h"
#include "ui/field/board_view.h"
#include "ui/field/opponents.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/film.h"
#include "ui/play/game_view.h"
#include "ui/play/round_flow.h"
#include "ui/records/achievements.h"
#include "ui/records/records.h"
#include "ui/solo/solo_start.h"
#include "ui/trials/pantheon_result.h"
#include "ui/trials/zodiac_cutscene.h"
#include "ui/trials/zodiac_map.h"
#include <algorithm>

ZodiacTrials::ZodiacTrials(MainScreen& main) : _main(main), _theme(main) {
    _frames = each_frame(this, [this](float seconds) { _step(seconds); });
    _frames.stop();
    scene.resized.connect(this, [this] { _new_size.ask(); });
    main.screens->rebuilt.connect(this, [this] {
        if (_visit.state != fight) return;
        _show_god(false);   // the game's screen was built anew
        _mark_height();
        Game->trial.progressed.emit(_visit.progress);
    });
    Game->trial.progressed.connect(this, [this](float part) { _visit.progress = part; });
    Game->trial.god_changed.connect(this, [this] {
        if (_visit.state == fight && Game->in_game) _show_god(true);
    });
    Game->trial.angry.connect(this, [this] {
        if (_visit.state != fight || !_main.game_view->showing()) return;
        _main.game_view->opponents->story_god_rage();
        Audio->play_sfx("attack");
    });
}

// ---- Coming and going

void ZodiacTrials::start() {
    if (only_in_full_game(*_main.popups, WebLite::solo_out("zodiac"))) return;
    _main.solo->leave_server();
    _main.round->set_lead(this);
    _theme.wear("Zodiac");
    _cursor = std::min(Settings->zodiac_cleared, Zodiac::GODS - 1);
    if (Settings->zodiac_intro_seen) _show_map();
    else _tell(ZodiacSlides::intro);
    _main.screens->show(*this);
}
void ZodiacTrials::close() {
    const State was = _visit.state;
    if (was == closed) return;
    _soon.stop();
    _frames.stop();
    if (_visit.height) _visit.height->remove();
    _visit = {};
    _refresh();
    _main.game_view->opponents->clear_story_god();
    if (was == fight && Game->in_game && Game->solo_mode == "zodiac") Game->abort_game();
    _theme.give_back();
}

float ZodiacTrials::scale() const { return menu_scale(); }
bool ZodiacTrials::back() {
    if (_visit.state == show) std::exchange(_visit.back, {})();
    else _main.screens->show_front();   // which calls close()
    return true;
}

// ---- What shows

void ZodiacTrials::build(Control& panel) {
    if (_visit.state == map) {
        auto& view = panel.add<ZodiacMap>(std::clamp(Settings->zodiac_cleared, 0, Zodiac::GODS), _cursor,
            Action<int>(this, &ZodiacTrials::_choose), [this] { back(); });
        panel.input.connect(&view, [&view](Event& e) { view.steer(e); });
    } else if (_visit.state == show) {
        auto& view = panel.add();
        _visit.show->build(view);
        panel.input.connect(&view, [this](Event& e) { _on_event(e); });
    }
}
void ZodiacTrials::_refresh() {
    if (!panel()) return;
    panel()->clear();
    build(*panel());
}

void ZodiacTrials::_on_event(Event& e) {
    if (!any_press(e) || e.presses("ui_cancel") || e.key == Key::back) return;   // Escape, B and Back leave the show
    e.used = true;
    if (1000 * _visit.shown_s <= DEAF_MS) return;
    _visit.show->press();
    _step(0);   // at once: what follows is this press's doing
}
void ZodiacTrials::_play(std::unique_ptr<StarShow> next, Fn then, Fn back) {
    _visit.show = std::move(next);
    _visit.back = back ? std::move(back) : then;
    _visit.then = std::move(then);
    _visit.shown_s = 0;
    _visit.state = show;
    _frames.start();
    _refresh();
}
void ZodiacTrials::_step(float seconds) {
    _visit.shown_s += seconds;
    _visit.show->step(seconds);
    if (_visit.show->over()) std::exchange(_visit.then, {})();
}

void ZodiacTrials::_show_map() {
    _frames.stop();
    _visit.show.reset();
    _visit.state = map;
    _refresh();
    if (panel() && acts_by_itself()) scene.came_by_itself(*panel());   // the next press still means the show
}
void ZodiacTrials::_tell(ZodiacSlides::Kind story) {
    _play(std::make_unique<ZodiacSlides>(story), [this, story] {
        if (story == ZodiacSlides::intro && !std::exchange(Settings->zodiac_intro_seen, true))
            Settings->save_settings();
        _show_map();
    });
}
void ZodiacTrials::_choose(int target) {
    if (target < 0) return _tell(target == ZodiacMap::replay_intro ? ZodiacSlides::intro : ZodiacSlides::ending);
    _stage = _cursor = target;
    const bool known = std::exchange(_visit.lost_to, -1) == target;
    _play(
        std::make_unique<ZodiacCutscene>(Zodiac::stage(target), ZodiacCutscene::appears, known), [this] { _fight(); },
        [this] { _show_map(); });
}

// ---- The fight

void ZodiacTrials::_fight() {
    const std::string_view element = Zodiac::stage(_stage).element;
    _frames.stop();
    _visit.show.reset();
    _visit.state = fight;
    _visit.progress = -1;
    _refresh();
    _theme.wear("Zodiac", Zodiac::backdrop_tint_for(element));
    Game->trial.start(_stage);
    _main.screens->show_game();
    _show_god(_stage == Zodiac::PANTHEON);
    _mark_height();
    if (const std::string track = Zodiac::music_for(element); !track.empty()) Audio->crossfade_track(track);
}

// Shows the god beside the well; in the pantheon the one who reigns at the moment.
void ZodiacTrials::_show_god(bool announce) {
    const StarGod& god = Zodiac::stage(Game->trial.god ? Game->trial.god->current_god_idx() : _stage);
    const std::string path = "assets/images/zodiac/" + std::string(god.id);
    _main.game_view->opponents->set_story_god(load_soon(path + ".jpg"), load_soon(path + "_roar.jpg"), god.accent);
    if (announce) _main.game_view->board_view->emote(tr("%s reigns", upper(tr(god.name))));
}

void ZodiacTrials::_mark_height() {
    if (_visit.height) _visit.height->remove();
    const StarGod& god = Zodiac::stage(_stage);
    if (god.win.type != "height") return;
    const BoardView& well = *_main.game_view->board_view;
    auto& mark = _main.game_view->board_view->add<Drawing>([&well, &god](Canvas& c) {
        const Rect field = well.field_rect_local();
        const float y = field.bottom() - field.h * float(god.win.target) / float(GameRules::H), dash = field.w / 24;
        for (float x = field.x; x < field.right(); x += 2 * dash)
            c.fill({x + dash / 2, y - 1.5f, dash, 3}, god.accent.lighter(0.3f).alpha(0.9f));
    });
    mark.set_pointer(Pointer::ignore);
    _visit.height = mark;
}

bool ZodiacTrials::round_over(bool won) {
    if (_visit.state != fight) return false;
    if (_visit.height) _visit.height->remove();
    Achievements& earned = *_main.records->achievements;
    earned.credit_day();
    earned.credit_solo(Game->total_lines);
    const int seconds = Game->score, best = Settings->pantheon_best;
    if (_stage == Zodiac::PANTHEON) Settings->pantheon_best = std::max(best, seconds);
    else if (won) Settings->zodiac_cleared = std::max(Settings->zodiac_cleared, _stage + 1);
    Settings->save_settings();
    if (Settings->zodiac_cleared >= Zodiac::GODS) earned.grant("zodiac_ascended");

    // Later: showing another screen ends the round before the other listeners hear of its end
    _soon = later(this, [this, won, seconds, best] {
        if (_stage == Zodiac::PANTHEON) _play(std::make_unique<PantheonResult>(seconds, best), [this] { _show_map(); });
        else _show_outcome(won);
        _main.screens->show(*this);
    });
    return true;
}

void ZodiacTrials::_show_outcome(bool won) {
    const StarGod& god = Zodiac::stage(_stage);
    if (!won) {
        _visit.lost_to = _stage;
        return _play(std::make_unique<ZodiacCutscene>(god, ZodiacCutscene::stands), [this] { _show_map(); });
    }
    _cursor = std::min(_stage + 1, Zodiac::GODS - 1);
    _play(std::make_unique<ZodiacCutscene>(god, ZodiacCutscene::falls),
        [this] { _stage + 1 < Zodiac::GODS ? _show_map() : _tell(ZodiacSlides::ending); });
}
