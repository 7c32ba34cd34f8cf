#include "ui/campaign/palisar.h"
#include "core/audio.h"
#include "core/settings.h"
#include "core/web_lite.h"
#include "game/episode.h"
#include "game/game.h"
#include "platform/system/files.h"
#include "ui/campaign/briefing.h"
#include "ui/campaign/bumper.h"
#include "ui/campaign/campaign_kit.h"
#include "ui/campaign/episode_scene.h"
#include "ui/campaign/result.h"
#include "ui/campaign/season.h"
#include "ui/campaign/wipe.h"
#include "ui/connect/full_game.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/film.h"
#include "ui/kit/layers.h"
#include "ui/play/round_flow.h"
#include "ui/solo/solo_start.h"

static constexpr int CARD_MS = 10000;

Palisar::Palisar(MainScreen& main) : _main(main), _theme(main) {
    main.screens->rebuilt.connect(this, [this] {   // the game's screen was built anew, without the mission's picture
        if (!_mission.scene) return;
        _add_scene();
        if (!_mission.pause && Game->paused && _mission.leg != Leg::over) _open_pause();
    });
    main.first_look.connect(this, &Palisar::_press);
    scene.resized.connect(this, [this] { _new_size.ask(); });
}
Palisar::~Palisar() = default;

// ---- Coming and going

void Palisar::start() {
    if (only_in_full_game(*_main.popups, WebLite::solo_out("palisar"))) return;
    _main.solo->leave_server();
    _main.round->set_lead(nullptr);
    _main.round->set_lead(this);
    _visit.open = true;
    _theme.wear("Palisar");
    ep = 0;
    for (int i = 0; i < Episode::count(); ++i)
        if (Episode::unlocked(i)) ep = i;
    squad = Episode::squad_of(ep);
    const Fn enter = [this] {
        if (!_opens_first_time([this] { briefing(0); })) show_season();
    };
    if (Settings->palisar_intro_seen || !file_exists(OPENING)) return enter();
    Settings->palisar_intro_seen = true;   // saved before the film: it never begins a second time by itself
    Settings->save_settings();
    _play({OPENING}, enter);
}

void Palisar::exit() { _main.screens->show_front(); }   // which calls close()
void Palisar::close() {
    if (!std::exchange(_visit.open, false)) return;
    _wait.stop();
    if (_visit.curtain) _visit.curtain->remove();
    _visit = {};
    _end_mission();
    if (panel()) panel()->clear();
    _theme.give_back();
}

float Palisar::scale() const { return menu_scale(); }
bool Palisar::back() {
    if (_visit.curtain) return true;
    if (_visit.page == Page::season) exit();
    else if (_visit.page == Page::film || _visit.page == Page::card) go_on();
    else show_season();
    return true;
}

// ---- Pages

void Palisar::_show(Page page) {
    _end_mission();
    _visit.page = page;
    _wait.stop();
    if (panel()) _fill();
    _main.screens->show(*this);
    // A film has led there, and the next press still means that
    if (acts_by_itself() && (page == Page::season || page == Page::briefing)) scene.came_by_itself(*panel());
    if (page != Page::film) Audio->crossfade_track(CampaignKit::MENU_MUSIC);
}

static std::pair<bool, bool> window_shape() { return {CampaignKit::is_narrow(), phone_lies_flat()}; }
void Palisar::_fill() {
    panel()->clear();
    build(*panel());
    later(panel(), [this] {   // later: the page may choose a focus itself
        if (!scene.focus()) focus_first(*panel());
    });
}
void Palisar::_follow_window() {   // pages have other places for their parts on a turned phone
    const bool stays = _visit.page == Page::none || _visit.page == Page::film || _visit.shape == window_shape();
    if (!stays && panel()) _fill();
}

void Palisar::build(Control& panel) {
    _visit.shape = window_shape();
    switch (_visit.page) {
        case Page::none: return;
        case Page::film:
            // The last film is over, and a wipe closes over the black screen
            if (_visit.clips.empty()) panel.add<Drawing>([](Canvas& c) { c.fill({{}, c.size()}, {0, 0, 0}); });
            else
                panel.add<Film>(
                         _visit.clips, [this] { go_on(); }, std::exchange(_visit.film_delay, 0))
                    .began.connect(this, [this](const std::string& clip) {
                        while (!_visit.clips.empty() && _visit.clips.front() != clip)
                            _visit.clips.erase(_visit.clips.begin());
                    });
            return;
        case Page::season: panel.add<SeasonView>(*this); return;
        case Page::briefing: panel.add<BriefingView>(*this); return;
        case Page::card: panel.add<CardView>(*this); return;
        case Page::result: panel.add<ResultView>(*this);
    }
}

void Palisar::go_on() {
    _wait.stop();
    _visit.clips.clear();
    if (const Fn after = std::exchange(_visit.after, {})) after();
}

void Palisar::_play(std::vector<std::string> clips, Fn after, int delay_ms) {
    std::erase_if(clips, [](const std::string& clip) { return !file_exists(clip); });
    if (clips.empty()) return after();
    _visit.clips = std::move(clips);
    _visit.after = std::move(after);
    _visit.film_delay = delay_ms;
    _show(Page::film);
}
void Palisar::_show_card(Card shown, Fn after) {
    card = std::move(shown);
    _visit.after = std::move(after);
    _show(Page::card);
    Audio->play_sfx(card.sting);
    _wait = after_ms(this, CARD_MS, [this] { go_on(); });
}
void Palisar::_title(Fn after) {
    auto& bumper = _main.add<Bumper>([this, after] {
        _visit.curtain = {};
        after();
    });
    bumper.set_level(Layer::CAMPAIGN_TRANSITION);
    _visit.curtain = bumper;
}
void Palisar::_wipe(float hold, Fn covered, Fn open) {
    if (_visit.curtain) {
        _visit.next_wipe = [this, hold, covered, open] { _wipe(hold, covered, open); };
        return;
    }
    auto& wipe = _main.add<Wipe>(Wipe::style_of(ep), hold, std::move(covered), [this, open] {
        _visit.curtain = {};
        if (open) open();
        if (const Fn next = std::exchange(_visit.next_wipe, {})) next();
    });
    wipe.set_level(Layer::CAMPAIGN_TRANSITION);
    _visit.curtain = wipe;
}

// ---- Episodes

void Palisar::show_season() {
    const std::vector<std::string> usual = Episode::squad_of(ep);
    const bool fits = squad.size() == usual.size() && std::is_permutation(squad.begin(), squad.end(), usual.begin());
    if (!fits && !Episode::episode(ep)["assemble"].flag()) squad = usual;
    _show(Page::season);
}
// The team with which the player last started this mission, else the usual one.
static std::vector<std::string> team_for(int ep, int mi) {
    const std::vector<std::string> usual = Episode::squad_of(ep, mi),
                                   kept =
                                       Episode::texts(Settings->episode_teams[Episode::mission(ep, mi)["id"].text()]);
    const bool known = std::all_of(kept.begin(), kept.end(), Episode::in_squad)
                    && std::set(kept.begin(), kept.end()).size() == usual.size();
    return known && kept.size() == usual.size() ? kept : usual;
}
void Palisar::briefing(int mission) {
    mi = mission;
    brief = {};
    if (Episode::episode(ep)["assemble"].flag()) squad = team_for(ep, mi);
    _show(Page::briefing);
}
void Palisar::next_mission() { briefing(mi + 1); }

void Palisar::switch_episode(int by) {
    ep = std::clamp(ep + by, 0, Episode::count() - 1);
    squad = Episode::squad_of(ep);
    if (!_opens_first_time([this] { show_season(); })) show_season();
}
bool Palisar::_opens_first_time(Fn after) {
    const std::string id = Episode::episode(ep)["id"].text();
    if (!Episode::unlocked(ep) || Settings->episode_seen.has(id)) return false;
    Settings->episode_seen.set(id, true);
    Settings->save_settings();
    _play(Episode::texts(Episode::episode(ep)["cold_open"]), [this, after] { _title(after); });
    return true;
}
void Palisar::watch(const std::vector<std::string>& clips, bool with_title) {
    _play(clips, [this, with_title] { with_title ? _title([this] { show_season(); }) : show_season(); });
}

// Each wipe waits for the one before it: where films are missing, all of them are asked for at once.
void Palisar::play_ending() {
    const Map& e = Episode::episode(ep);
    const bool last = e.has("tbc_title");
    const Card end{e["tbc_title"].text("TO BE CONTINUED..."), e["tbc"].text(), e["tbc_art"].text("stage_hangar.jpg"),
        last ? "ep_sting_win" : "ep_sting_tbc"},
        next{e["next_title"].text("NEXT TIME ON PALISAR"), e["next_time"].text(), e["next_art"].text("keyart_e1.jpg"),
            "ep_sting_next"};
    const Fn leave = [this] {
        ep + 1 < Episode::count() && Episode::unlocked(ep + 1) ? switch_episode(1) : show_season();
    };
    const Fn teaser = [this, next, leave] { _wipe(1.2f, [this, next, leave] { _show_card(next, leave); }); };
    const Fn psa = [this, clip = e["psa"].text(), teaser] {
        _wipe(2, [this, clip, teaser] { _play({clip}, teaser, int(1000 * Wipe::rest_of(2))); });
    };
    _play({e["escape"].text(), e["epilogue"].text()},
        [this, end, psa] { _wipe(0.8f, [this, end, psa] { _show_card(end, psa); }); });
}
