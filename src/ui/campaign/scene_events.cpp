// What each event of a mission looks and sounds like.
#include "base/format.h"
#include "core/audio.h"
#include "game/episode.h"
#include "game/game.h"
#include "ui/campaign/episode_scene.h"
#include "ui/campaign/scene_colors.h"

using At = ScenePoint::At;
using Kind = MissionEvent::Kind;

using namespace SceneColors;

static constexpr Color RED{0.9f, 0.14f, 0.2f}, BLUE{0.16f, 0.26f, 0.78f}, ORANGE{1, 0.55f, 0.1f};

static ScenePoint chest(int of, Vec2 off = {}) { return {At::chest, of, off}; }

void EpisodeScene::take(const MissionEvent& e) {
    switch (e.kind) {
            // clang-format off
        case Kind::begin: case Kind::wave: case Kind::patrol: case Kind::launch: case Kind::guard:
        case Kind::troop: return _opening(e);
        case Kind::enemy_aim: case Kind::enemy_fire: case Kind::enemy_down: case Kind::retreat: case Kind::escaped:
        case Kind::patrol_gone: case Kind::knocked: return _enemy(e);
        case Kind::squad_fire: case Kind::hit: case Kind::crit: case Kind::signature: case Kind::teamup:
        case Kind::air_strike: return _fire(e);
        case Kind::swap: case Kind::front: case Kind::squad_down: case Kind::revive: case Kind::no_revive:
        case Kind::patch: case Kind::jammed: case Kind::pinned: case Kind::unpinned: case Kind::knocked_back:
        case Kind::dodge: return _squad(e);
        case Kind::rocket: case Kind::rocket_hit: case Kind::rocket_down: return _rocket(e);
        case Kind::mine: case Kind::mine_shot: case Kind::mine_hit: case Kind::courier_hit:
        case Kind::throttle: return _chase(e);
        case Kind::charge: case Kind::sonar_warn: case Kind::sonar_ping: case Kind::sonar_clear: case Kind::detected:
        case Kind::torpedo: case Kind::breach: return _posts(e);
        case Kind::trick: case Kind::ice_block: case Kind::ice_shatter: case Kind::phase2:
        case Kind::villain: return _showdown(e);
            // clang-format on
        case Kind::radio:
            if (!e.text.empty()) _waiting.push_back({e.who, e.text, Episode::voice_of(e.text), e.beat, time});
            return;
        case Kind::finish: return _end(e);
        case Kind::advance:   // the figures walk by themselves (see shown_way); here is what a step sounds like
            if (const int more = e.n - std::exchange(_steps, e.n); more > 0) {
                _out_of_well(_front());
                if (more > 1) _call(fmt("+%d!", more), chest(_front(), {0, -0.75f}), BLUE);
                Audio->play_sfx("ep_scuff");
            }
            return;
        case Kind::gap: return;
    }
}

// ---- Building blocks ----

int EpisodeScene::_front() const {
    const auto rules = runner();
    return rules ? rules->front : 0;
}
int EpisodeScene::_key_of(const std::string& member) const {
    const auto at = std::find(squad.begin(), squad.end(), member);
    return at == squad.end() ? -1 : int(at - squad.begin());
}

void EpisodeScene::_say(std::string text, Color color) { banner = {std::move(text), color, time}; }
void EpisodeScene::_call(std::string word, ScenePoint at, Color fill, Color ink) {
    for (const Callout& other : callouts)
        if (other.text == word && age(other.start) < 0.35f) return;
    callouts.push_back({std::move(word), at, fill, ink, _random.real(-0.22f, 0.22f), uint32_t(_random.next()), time});
}
void EpisodeScene::_burst(const char* fx, ScenePoint at, float size, float after) {
    if (fx_strip(fx).strip) bursts.push_back({fx, at, size, time + after});
}
void EpisodeScene::_shoot(int from, ScenePoint to, Color color, int beams, float after) {
    for (int i = 0; i < std::clamp(beams, 1, 3); ++i) {
        const float wait = after + 0.09f * float(i);
        ScenePoint end = to;
        end.off.y += i ? _random.real(-0.04f, 0.04f) : 0;
        shots.push_back({{At::muzzle, from}, end, color, time + wait});
        _burst("flash", {At::muzzle, from}, 0.45f, wait);
    }
    if (actors.contains(from)) actors[from].kick = 1;
}

// Lights between the two pictures: cleared rows go to the squad's shots, and hits on the squad arrive in the well.
void EpisodeScene::_out_of_well(int to) { lights.push_back({_rows, to, false, time}); }
void EpisodeScene::_into_well(int from) { lights.push_back({{GameRules::H}, from, true, time}); }

// ---- Enemies come ----

void EpisodeScene::_place_enemy(int slot, const std::string& who) {
    const MissionEnemy* enemy = nullptr;
    const auto rules = runner();
    if (rules) enemy = rules->enemy_in(slot);
    SceneActor& actor = actors[ENEMY + slot];
    if (actor.fell > 0) leaving.push_back(actor);
    actor = {.id = who,
        .since = time,
        .entered = time,
        .hp = enemy ? enemy->hp : 1,
        .max = enemy ? enemy->max : 1,
        .slot = slot,
        .enemy = true};
    cast(who);
}
void EpisodeScene::_sync_enemies() {
    if (const auto rules = runner())
        for (const MissionEnemy& enemy : rules->enemies)
            if (const SceneActor* const there = actor(ENEMY + enemy.slot);
                enemy.alive && (!there || there->id != enemy.kind || there->fell > 0))
                _place_enemy(enemy.slot, enemy.kind);
}
void EpisodeScene::_clear_enemies() {   // enemies who have just fallen go on falling in `leaving`
    for (const auto& [key, who] : actors)
        if (who.enemy && who.fell > 0) leaving.push_back(who);
    std::erase_if(actors, [](const auto& entry) { return entry.second.enemy; });
}

void EpisodeScene::_opening(const MissionEvent& e) {
    switch (e.kind) {
        case Kind::begin: _sync_enemies(); return _say(upper(mission["title"].text()), SIGNAL);
        case Kind::wave: {
            // The last wave's enemies fall first
            const float after = std::max(0.f, _lands - time) + (e.n > 1 ? 0.7f : 0);
            const auto arrive = [this, e] {
                // The mission may end before the wave arrives
                if (const auto rules = runner(); !rules || rules->done) return;
                _clear_enemies();
                _sync_enemies();
                _say(fmt("WAVE %d OF %d", e.n, e.of), SIGNAL);
                Audio->play_sfx("spec_whoosh");
            };
            return after > 0 ? _then(after, arrive) : arrive();
        }
        case Kind::patrol:
            _clear_enemies();
            _sync_enemies();
            _say(mission["enemy"].text() == "diver" ? "DIVER PATROL!" : "PATROL!", VEIL);
            return Audio->play_sfx("spec_whoosh");
        case Kind::guard: return _place_enemy(e.slot, mission["enemy"].text());
        case Kind::launch: Audio->play_sfx("spec_whoosh"); [[fallthrough]];
        default: return _place_enemy(e.slot, e.text);
    }
}

// ---- What they do ----

void EpisodeScene::_fall(int key, float earlier) {
    const auto found = actors.find(key);
    if (found == actors.end() || found->second.fell > 0) return;
    if (earlier == 0) _pose(key, Pose::lose);
    found->second.fell = time - earlier;
}

void EpisodeScene::_enemy(const MissionEvent& e) {
    const int who = ENEMY + e.slot, front = _front();
    switch (e.kind) {
        case Kind::enemy_aim: return _pose(who, Pose::aim);
        case Kind::enemy_fire:
            _shoot(who, chest(front), VEIL);
            _release(who, 0.3f);
            Audio->play_sfx("ep_laser_red");
            return _then(SHOT_LANDS, [this, front, e] {
                _burst(e.blocked ? "hit_blue" : "hit_red", chest(front), 0.9f);
                if (e.blocked) return;
                _pose(front, Pose::hit);
                _shake(0.35f);
                _into_well(front);
            });
        case Kind::enemy_down:
            return _then(std::max(0.f, _lands - time), [this, who] {
                _fall(who);
                if (!duel) return;
                wrecked = time;
                _burst("explode", chest(who), 1.6f);
                Audio->play_sfx("ep_boom");
            });
        case Kind::retreat: return _fall(who, 0.6f);
        case Kind::patrol_gone: return _fall(who, 1);
        case Kind::escaped:
            if (actors.contains(who)) actors[who].flew = time + 0.25f;
            return _say("GOT THROUGH!", VEIL);
        default:   // an enemy was knocked off his aim
            _burst("hit_blue", chest(who), 0.7f);
            return _pose(who, Pose::hit);
    }
}

// ---- What a cleared row does ----

void EpisodeScene::_fire(const MissionEvent& e) {
    const int front = _front();
    switch (e.kind) {
        case Kind::squad_fire:
            _pose(front, Pose::aim);
            _release(front, 0.9f);
            _out_of_well(front);
            _shoot(front, e.slot < 0 ? ScenePoint{At::courier} : chest(ENEMY + e.slot), SQUAD, e.n, LIGHT_S);
            _lands = time + LIGHT_S + SHOT_LANDS;
            return _then(LIGHT_S, [] { Audio->play_sfx("ep_laser_blue"); });
        case Kind::hit: return _then(std::max(0.f, _lands - time), [this, e] { _hit(e); });
        case Kind::crit: _say("CRITICAL!", SQUAD); return _call("BULLSEYE!", chest(ENEMY + e.slot), BLUE);
        case Kind::signature:
            face_pop[e.who] = time;
            _say(e.text + "!", Episode::accent_of(e.who));
            _pose(front, Pose::aim);
            _release(front, 1.2f);
            _out_of_well(front);
            _lands = time + LIGHT_S + SHOT_LANDS;
            if (actors.contains(front)) actors[front].kick = 1.5f;
            if (e.who == "blastcap" || e.who == "anchor")
                if (const auto rules = runner())
                    for (const MissionEnemy& enemy : rules->enemies)
                        _shoot(front, chest(ENEMY + enemy.slot), {1, 0.6f, 0.2f}, 1, LIGHT_S);
            return Audio->play_sfx("four_lines");
        case Kind::teamup:
            _say(fmt("TEAM-UP: %s!", e.text), SIGNAL);
            for (const std::string& who : {e.who, e.with}) {
                face_pop[who] = time;
                const int key = _key_of(who);
                _pose(key, Pose::aim);
                _release(key, 0.7f);
            }
            _call("TEAM-UP!", {At::stage, 0, {0, -0.4f}}, ORANGE);
            _shake(0.6f);
            return Audio->play_sfx("ep_boom");
        default:
            _say("AIR STRIKE!", Episode::accent_of("updraft"));
            for (const auto& [key, who] : actors)
                if (who.enemy && who.fell < 0) _burst("explode", chest(key), 1);
            _shake(0.5f);
            return Audio->play_sfx("ep_boom");
    }
}

void EpisodeScene::_hit(const MissionEvent& e) {
    const int who = ENEMY + e.slot;
    const auto rules = runner();
    const std::string &how = e.text, member = rules ? rules->front_id() : std::string();
    const bool breach = how == "breach";
    if (breach && member == "blastcap") _call("BOOM!", chest(who), RED);
    else if (breach && member == "anchor") _call("KABOOM!", chest(who), {1, 0.45f, 0.1f});
    else if (how == "longshot") _call("BULLSEYE!", chest(who), BLUE);
    if (breach || how == "grenade" || how == "rally" || how == "splash") {
        _burst("explode", chest(who), breach ? 1.4f : 0.9f);
        _shake(breach ? 0.5f : 0.25f);
        Audio->play_sfx("ep_boom");
    } else _burst("hit_blue", chest(who), 0.9f);
    const auto found = actors.find(who);
    if (found == actors.end()) return;
    SceneActor& actor = found->second;
    actor.lost = std::max(0, actor.hp - e.of);
    actor.hp = std::min(actor.hp, e.of);
    actor.hurt = time;
    if (actor.fell < 0) _pose(who, Pose::hit);
}

// ---- The squad ----

void EpisodeScene::_squad(const MissionEvent& e) {
    const int who = _key_of(e.who);
    const std::string name = upper(Episode::name_of(e.who));
    switch (e.kind) {
        case Kind::front:
            if (actors.contains(who)) actors[who].rolled = time;
            _pose(who, Pose::idle);
            return Audio->play_sfx("ep_scuff");
        case Kind::swap:
            face_pop[e.who] = time;
            _say(name + " ON POINT!", Episode::accent_of(e.who));
            return Audio->play_sfx("spec_whoosh");
        case Kind::squad_down:
            face_hit[e.who] = time;
            _pose(who, Pose::lose);
            _shake(0.6f);
            _say(name + " IS DOWN!", VEIL);
            return Audio->play_sfx("lose");
        case Kind::revive:
            face_pop[e.who] = time;
            _force(who, Pose::win);
            _then(1.6f, [this, who] {
                if (const SceneActor* const actor_there = actor(who); actor_there && actor_there->pose == Pose::win)
                    _pose(who, Pose::idle);
            });
            return _say(name + " IS BACK UP!", SIGNAL);
        case Kind::no_revive: return _say("NO FIELD KITS LEFT", VEIL);
        case Kind::patch:
            // A banner of the same moment says why rows were patched, and stays
            if (banner.start < time) _say("PATCHED UP!", Episode::accent_of("stitch"));
            return;
        case Kind::jammed: warned = pinged = NEVER; return _say("JAMMED!", Episode::accent_of("wavelength"));
        case Kind::pinned: return _say("PINNED DOWN!", VEIL);
        case Kind::unpinned: return _say("RETURNING FIRE", SQUAD);
        case Kind::knocked_back: return _say("KNOCKED BACK!", VEIL);
        default: return _call("WHOOSH!", chest(who, {0, -0.35f}), {0.2f, 0.55f, 0.95f});
    }
}

// ---- Rockets ----

void EpisodeScene::_rocket(const MissionEvent& e) {
    const int front = _front(), from = ENEMY + e.slot;
    if (e.kind == Kind::rocket) {
        _release(from, 0.3f);
        _burst("flash", {At::muzzle, from}, 0.55f);
        rockets.push_back({e.id, {At::muzzle, from}, chest(front), std::max(0.05f, e.seconds)});
        return Audio->play_sfx("spec_whoosh");
    }
    const auto rocket = std::find_if(rockets.begin(), rockets.end(), [&](auto& one) { return one.id == e.id; });
    if (rocket == rockets.end()) return;
    if (e.kind == Kind::rocket_down) {
        const ScenePoint there{At::rocket, e.id};
        rocket->stopped = time;
        _pose(front, Pose::aim);
        _release(front, 0.5f);
        _out_of_well(front);
        _shoot(front, there, SQUAD);
        _burst("explode", there, 0.95f, SHOT_LANDS);
        _call("ZAP!", there, {0.45f, 0.2f, 0.85f}, {0.55f, 1, 1});
        return Audio->play_sfx("ep_boom");
    }
    const ScenePoint to = rocket->to;
    rockets.erase(rocket);
    _burst(e.blocked ? "hit_blue" : "explode", to, e.blocked ? 0.9f : 1.15f);
    if (e.blocked) return;
    _pose(to.of, Pose::hit);
    _shake(0.45f);
    _into_well(to.of);
    Audio->play_sfx("ep_boom");
}

// ---- The chase ----

void EpisodeScene::_chase(const MissionEvent& e) {
    const int front = _front();
    const auto mine = std::find_if(mines.begin(), mines.end(), [&](auto& one) { return one.id == e.id; });
    const ScenePoint there{At::mine, e.id};
    switch (e.kind) {
        case Kind::mine: mines.push_back({e.id, std::max(0.5f, e.seconds)}); return Audio->play_sfx("spec_whoosh");
        case Kind::mine_shot:
            if (mine == mines.end()) return;
            mine->stopped = time;
            _pose(front, Pose::aim);
            _release(front, 0.5f);
            _out_of_well(front);
            _shoot(front, there, SQUAD, 1, LIGHT_S);
            _burst("explode", there, 0.9f, LIGHT_S + SHOT_LANDS);
            _call("SPLASH!", there, {0.1f, 0.45f, 0.85f}, {0.85f, 1, 1});
            return Audio->play_sfx("ep_boom");
        case Kind::mine_hit:
            if (mine != mines.end()) mines.erase(mine);
            _burst(e.blocked ? "hit_blue" : "explode", {At::bow}, e.blocked ? 1 : 1.5f);
            if (e.blocked) return;
            _call("KABOOM!", {At::bow}, {1, 0.45f, 0.1f});
            _pose(front, Pose::hit);
            _shake(0.65f);
            _say("MINE HIT!", VEIL);
            _into_well(front);
            return Audio->play_sfx("ep_boom");
        case Kind::courier_hit:
            courier_hit = time + LIGHT_S + SHOT_LANDS;
            _burst("explode", {At::courier}, 1.5f, LIGHT_S + SHOT_LANDS);
            _call(e.who == "blastcap" ? "BOOM!" : "BULLSEYE!", {At::courier}, RED);
            return _say("COURIER HIT - IT'S SLOWING!", SIGNAL);
        default:
            throttled = time;
            _say("FULL THROTTLE!", Episode::accent_of("updraft"));
            return Audio->play_sfx("spec_whoosh");
    }
}

// ---- Charges, the net that listens, the line ----

void EpisodeScene::_struck(int member, bool blocked) {
    _burst(blocked ? "hit_blue" : "explode", chest(member), blocked ? 1 : 1.3f);
    if (blocked) return;
    _pose(member, Pose::hit);
    _shake(0.6f);
    _into_well(member);
    Audio->play_sfx("ep_boom");
}

void EpisodeScene::_posts(const MissionEvent& e) {
    const int front = _front();
    const bool light = mission["net"].text() == "searchlight";
    switch (e.kind) {
        case Kind::charge:
            charged = time;
            _say(e.n == 1 ? "CHARGE SET!" : fmt("%d CHARGES SET!", e.n), SIGNAL);
            _out_of_well(front);
            _pose(front, Pose::aim);
            _release(front, 0.5f);
            if (e.n >= 2) _call(fmt("x%d!", e.n), {At::charge, e.lines - 1}, RED);
            return Audio->play_sfx("ep_radio");
        case Kind::sonar_warn: warned = time; return Audio->play_sfx("ep_radio");
        case Kind::sonar_ping:
            pinged = time;
            warned = NEVER;
            ping_seconds = e.seconds;
            _say(light ? "SEARCHLIGHT!" : "PING!", light ? LAMP : SONAR);
            return Audio->play_sfx("spec_warp");
        case Kind::sonar_clear: pinged = warned = NEVER; return;
        case Kind::detected:
            heard = time;
            _call("ALERT!", chest(front, {0, -0.62f}), {0.85f, 0.1f, 0.35f}, {0.55f, 1, 1});
            return _say(e.text == "patrol" ? "SPOTTED! ALARM!"
                        : light            ? "SEEN! TURRET FIRE!"
                                           : "HEARD! TORPEDO INBOUND!",
                VEIL);
        case Kind::torpedo:
            if (light) {   // on dry land a turret beside the lamp answers
                for (int i = 0; i < 3; ++i) shots.push_back({{At::lamp}, chest(front), VEIL, time + 0.09f * float(i)});
                _burst("flash", {At::lamp}, 0.8f);
                Audio->play_sfx("ep_laser_red");
                return _then(SHOT_LANDS, [this, front, e] { _struck(front, e.blocked); });
            }
            torpedoes.push_back({front, e.blocked, time});
            _then(TORPEDO_S, [this, front, e] { _struck(front, e.blocked); });
            return Audio->play_sfx("spec_whoosh");
        default: {
            const int left = std::max(0, e.of - e.n);
            _fall(ENEMY + e.slot, 1);
            _burst("explode", chest(front, {0.2f, 0}), 1.5f);
            _call("BREACH!", chest(front, {0.2f, -0.4f}), {0.85f, 0.1f, 0.25f});
            _pose(front, Pose::hit);
            _shake(0.65f);
            breached = time;
            _into_well(front);
            if (left > 0)
                _say(left == 1 ? "LAST SHIELD! HOLD THEM BACK!" : fmt("LINE BREACHED! %d SHIELDS LEFT", left), VEIL);
            Audio->play_sfx("ep_boom");
        }
    }
}

// ---- The villain ----

static Color trick_color(std::string_view fx) {
    static constexpr std::pair<std::string_view, Color> COLORS[] = {{"clothesline", {0.55f, 0.9f, 1}},
        {"crosswind", {0.8f, 0.5f, 1}}, {"mirror", {0.95f, 0.5f, 1}}, {"pounce", {0.6f, 1, 0.6f}},
        {"overclock", {1, 0.55f, 0.3f}}, {"ice_armor", {0.75f, 0.95f, 1}}, {"eclipse", {0.75f, 0.45f, 1}}};
    for (const auto& [name, color] : COLORS)
        if (name == fx) return color;
    return VEIL;
}

void EpisodeScene::_showdown(const MissionEvent& e) {
    const ScenePoint him = phase2 > 0 ? ScenePoint{At::ship} : chest(ENEMY);
    switch (e.kind) {
        case Kind::trick:
            _say(e.text + "!", VEIL);
            trick = {e.text, e.with, trick_color(e.with), e.seconds};
            if (e.with == "eclipse") {
                darkened = time;
                _burst("hit_blue", him, 2);
                _call("ECLIPSE!", {At::stage, 0, {0, -0.5f}}, {0.25f, 0.1f, 0.4f}, {0.85f, 0.6f, 1});
                _shake(0.5f);
            } else if (e.with == "ice_armor") {
                iced = time;
                _burst("hit_blue", him, 1.6f);
                _pose(ENEMY, Pose::aim);
                _release(ENEMY, 0.7f);
            } else _trick_shot();
            return Audio->play_sfx("spec_warp");
        case Kind::ice_block:
            clinked = time;
            _call("CLINK!", him, {0.35f, 0.65f, 0.95f}, {1, 1, 1});
            return Audio->play_sfx("ep_clank");
        case Kind::ice_shatter:
            shattered = time;
            iced = NEVER;
            _call("SHATTER!", him, {0.2f, 0.55f, 0.95f}, {1, 1, 1});
            _say("ICE ARMOR SHATTERED!", ICE);
            _shake(0.5f);
            return Audio->play_sfx("ep_boom");
        case Kind::phase2: {
            phase2 = time;
            const std::string words = e.text.empty() ? mission["phase2_banner"].text("VANTA TAKES THE SKIFF!") : e.text;
            _say(words, VEIL);
            _burst("explode", chest(ENEMY), 1.3f);
            return Audio->play_sfx("ep_boom");
        }
        default:
            _burst("explode", chest(ENEMY), 1.6f);
            _clear_enemies();
            _sync_enemies();
            iced = darkened = NEVER;
            trick = {};
            if (!e.text.empty()) _say(e.text, VEIL);
            _shake(0.6f);
            return Audio->play_sfx("ep_boom");
    }
}
void EpisodeScene::_trick_shot() {
    const bool rides = phase2 > 0;
    const int front = _front();
    const ScenePoint from = rides ? ScenePoint{At::ship, 1 + ship_gun++ % 2} : ScenePoint{At::muzzle, ENEMY};
    if (rides) ship_kick = 1;
    _burst("flash", from, rides ? 0.8f : 0.5f);
    const float leaves = rides ? 0.12f : 0;
    bolts.push_back({from, trick.color, trick.fx == "clothesline" ? "hit_blue" : "explode", time + leaves});
    _then(leaves + BOLT_S, [this] { _shake(0.4f); });
    shots.push_back({from, chest(front), VEIL, time});
    _pose(ENEMY, Pose::aim);
    _release(ENEMY, 0.7f);
    _burst("hit_red", chest(front), 1.1f, SHOT_LANDS);
    _pose(front, Pose::hit);
    _shake(0.4f);
}

// ---- The end ----

void EpisodeScene::_end(const MissionEvent& e) {
    const float after = std::max(0.f, _lands - time) + (e.won ? 0.45f : 0);   // the last shot lands first
    if (!e.won) std::erase_if(_waiting, [this](const Line& waiting) { return waiting.came < time; });
    _then(after, [this, e] {
        for (const auto& [key, who] : std::map(actors))
            if (!who.enemy) _pose(key, who.pose == Pose::lose ? Pose::lose : e.won ? Pose::win : Pose::idle);
        if (e.won && e.text == "caught") _call("GOTCHA!", {At::courier}, ORANGE);
        if (e.won)
            return _say(e.text == "held"     ? "CAUSEWAY HELD!"
                        : e.text == "caught" ? "BOARDED!"
                                             : "MISSION COMPLETE",
                SIGNAL);
        const bool light = mission["net"].text() == "searchlight";
        _say(e.text == "time" || (e.text == "air" && light) ? "OUT OF TIME"
             : e.text == "air"                              ? "OUT OF AIR"
             : e.text == "escaped"                          ? "THE COURIER GOT AWAY"
             : e.text == "overrun"                          ? "THE LINE BROKE"
                                                            : "MISSION FAILED",
            VEIL);
    });
}
