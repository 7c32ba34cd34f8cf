#include "ui/campaign/episode_scene.h"
#include "base/format.h"
#include "core/audio.h"
#include "game/episode.h"
#include "game/game.h"

// Seconds. A line that has waited longer than MOST_WAIT isn't said any more
static constexpr float MOST_FRAME = 1 / 15.f, MOST_WAIT = 6;
// Seconds for which a rocket or mine that was shot keeps its place, for the burst
static constexpr float SHOT_STAYS = 1;

static bool storms(std::string_view stage) {
    for (const char* one : {"storm", "flightdeck", "bridge", "gate", "summit"})
        if (stage == one) return true;
    return false;
}

EpisodeScene::EpisodeScene(const Map& record, std::vector<std::string> members)
    : mission(record), squad(std::move(members)), kind(record["type"].text()), duel(kind == "showdown"),
      travels(kind == "advance" || kind == "stealth") {
    for (size_t i = 0; i < squad.size(); ++i) actors[int(i)] = {.id = squad[i]};
    Game->lines_event.connect(this, [this](int, const std::vector<int>& rows) { _rows = rows; });
    Game->tricks.felt.connect(this, [this](const std::string& what, int dir) {
        if (!runner()) return;
        if (what == "clothesline") {
            locked = time;
            Audio->play_sfx("ep_clank");
        } else if (what == "mirror") mirrored = time, mirror_dir = dir;
        else if (what == "crosswind") blown = time, gust_dir = dir;
    });
    _frames = each_frame(this, [this](float seconds) { _step(std::min(seconds, MOST_FRAME)); });
}

const CastSheet& EpisodeScene::cast(const std::string& id) const {
    const auto known = _cast.find(id);
    return known != _cast.end() ? known->second : _cast.emplace(id, CastSheet(id)).first->second;
}
const SceneActor* EpisodeScene::actor(int key) const {
    const auto found = actors.find(key);
    return found == actors.end() ? nullptr : &found->second;
}

// ---- Poses ----

void EpisodeScene::_pose(int key, Pose pose) {
    const auto found = actors.find(key);
    if (found == actors.end()) return;
    SceneActor& who = found->second;
    if (pose == Pose::hit && !who.enemy) face_hit[who.id] = time;
    // A fallen actor has to get up first
    if (who.pose == Pose::lose && pose != Pose::idle && pose != Pose::lose) return;
    who.pose = pose;
    who.since = time;
}
void EpisodeScene::_force(int key, Pose pose) {
    if (actors.contains(key)) actors[key].pose = Pose::idle;
    _pose(key, pose);
}
void EpisodeScene::_release(int key, float after) {
    _then(after, [this, key] {
        if (const SceneActor* const who = actor(key); who && who->pose == Pose::aim) _pose(key, Pose::idle);
    });
}

// ---- What passes with time ----

void EpisodeScene::_step(float seconds) {
    time += seconds;
    shake = std::max(0.f, shake - 3 * seconds);
    ship_kick = std::max(0.f, ship_kick - 5 * seconds);
    if (time >= strikes_at && storms(mission["stage"].text())) {
        struck = time;
        strikes_at = time + _random.real(4.5f, 9);
        bolt_seed = uint32_t(_random.next());
    }

    _lands = 0;
    const auto rules = runner();
    while (rules && !rules->events.empty()) {
        const MissionEvent event = std::move(rules->events.front());
        rules->events.pop_front();
        take(event);
    }
    std::vector<Fn> due;   // called after the loop: an action may add another one
    std::erase_if(_later, [&](Later& later) {
        if (later.at > time) return false;
        due.push_back(std::move(later.act));
        return true;
    });
    for (const Fn& act : due) act();

    for (auto& [key, who] : actors) {
        who.kick = std::max(0.f, who.kick - 9 * seconds);
        if (who.pose == Pose::hit && cast(who.id).over(Pose::hit, age(who.since))) _pose(key, Pose::idle);
        const bool down = rules && !who.enemy && rules->down.contains(who.id);
        if (down && who.pose != Pose::lose) _pose(key, Pose::lose);
    }
    _fly(seconds);
    _line_up(seconds);
    const auto glide = [seconds](float& shown, float to, float pace) {
        shown += (to - shown) * (1 - std::exp(-pace * seconds));
    };
    if (rules && kind == "chase")
        shown_gap < 0 ? void(shown_gap = float(rules->gap)) : glide(shown_gap, float(rules->gap), 5);
    if (rules && travels) glide(shown_way, float(rules->progress_part()), 3), glide(ducks, rules->pinned ? 1 : 0, 14);
    _drop_old();

    if (line && age(line_start) > line_seconds) {
        line.reset();
        Game->mission.release("radio");
    }
    if (!line && !_waiting.empty() && !_gated) _next_line();
    if (_intro && !line && _waiting.empty()) _end_intro();
}

// Breaks and villains' speeches stop the mission's clock, but not the picture. Whatever the rules time (tricks,
// rockets, mines) moves by that clock.
void EpisodeScene::_fly(float seconds) {
    const auto rules = runner();
    const double now = rules ? rules->clock : 0;
    const float played = rules && !rules->done ? float(now - _clock) : seconds;
    _clock = now;
    trick.passed += played;
    for (Rocket& rocket : rockets)
        if (rocket.stopped <= 0) rocket.passed += played;
    for (Mine& mine : mines)
        if (mine.stopped <= 0) mine.passed += played;
}

// Lines the squad up: the member on point first, then those who stand, then those who are down.
void EpisodeScene::_line_up(float seconds) {
    const auto rules = runner();
    const int front = rules ? rules->front : 0;
    float place = 0;
    const auto put = [&](int key) {
        SceneActor& who = actors[key];
        who.file = who.file < 0 ? place : who.file + (place - who.file) * (1 - std::exp(-14 * seconds));
        ++place;
    };
    const auto is_down = [&](int key) { return rules && rules->down.contains(squad[size_t(key)]); };
    put(front);
    for (const bool down : {false, true})
        for (int key = 0; key < int(squad.size()); ++key)
            if (key != front && is_down(key) == down) put(key);
}

void EpisodeScene::_drop_old() {
    const auto drop = [this](auto& all, float most) {
        std::erase_if(all, [&](auto& one) { return age(one.start) > most; });
    };
    drop(shots, SHOT_S);
    drop(lights, LIGHT_S + 0.1f);
    drop(callouts, CALLOUT_S);
    drop(bolts, BOLT_S + 1);   // a second for the burst
    drop(torpedoes, TORPEDO_S);
    std::erase_if(bursts, [this](const Burst& burst) { return age(burst.start) > fx_strip(burst.fx).seconds(); });
    const auto over = [this](const auto& flying) { return flying.stopped > 0 && age(flying.stopped) > SHOT_STAYS; };
    std::erase_if(
        rockets, [&over](auto& rocket) { return over(rocket) || rocket.passed > rocket.seconds + SHOT_STAYS; });
    std::erase_if(mines, over);
    std::erase_if(leaving, [this](const SceneActor& who) { return age(who.fell) > FALL_STAYS + FALL_FADES; });
    std::erase_if(actors, [this](const auto& entry) {
        const SceneActor& who = entry.second;
        return who.enemy && !duel   // a villain stays in his wreck
            && ((who.fell > 0 && age(who.fell) > FALL_STAYS + FALL_FADES)
                || (who.flew > 0 && age(who.flew) > FALL_FADES));
    });
}

// ---- Radio: one line at a time. While the mission runs, a line for which the game waits goes before the others ----

void EpisodeScene::begin_intro(Fn done) {
    _gated = false;
    _intro = true;
    _intro_done = std::move(done);
}
void EpisodeScene::_end_intro() {
    _intro = false;
    if (const Fn done = std::exchange(_intro_done, nullptr)) done();
}
void EpisodeScene::hurry() {
    if (line) line_seconds = age(line_start);
}

void EpisodeScene::_next_line() {
    constexpr float LEAST = 1.8f, MOST = 7, A_CHARACTER = 1 / 16.f;
    if (!_intro) {
        std::erase_if(_waiting, [this](const Line& waiting) {
            const auto speaker = std::find_if(actors.begin(), actors.end(),
                [&](const auto& entry) { return !entry.second.enemy && entry.second.id == waiting.who; });
            const bool fell =
                speaker != actors.end() && speaker->second.pose == Pose::lose && waiting.came < speaker->second.since;
            return fell || (!waiting.beat && age(waiting.came) > MOST_WAIT);
        });
        std::stable_partition(_waiting.begin(), _waiting.end(), [](const Line& waiting) { return waiting.beat; });
        if (_waiting.empty()) return;
    }
    line = _waiting.front();
    _waiting.erase(_waiting.begin());
    line_start = time;
    line_seconds = float(utf8_length(line->text)) * A_CHARACTER + 0.8f;
    if (line->voice.empty()) Audio->play_sfx("ep_radio");
    else {
        line_seconds = std::max(line_seconds, Audio->load(line->voice).seconds() + 0.5f);
        Audio->play_voice(line->voice);
    }
    line_seconds = std::clamp(line_seconds, LEAST, MOST);
    if (line->beat && !_intro) Game->mission.hold(-1, "radio");   // until it has been said
}
float EpisodeScene::line_alpha() const {
    if (!line) return 0;
    const float passed = age(line_start);
    return std::clamp(passed / 0.12f, 0.f, 1.f) * std::clamp((line_seconds - passed) / 0.25f, 0.f, 1.f);
}
