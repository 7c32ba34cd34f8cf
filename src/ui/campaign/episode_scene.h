// The picture of a running mission, as data: who stands where and does what, shots and bursts on their way, the radio,
// the banner. The scene makes all that of the runner's events, and SceneView only draws it. So the scene lives on when
// the screens are built anew.
//
// A scene knows no pixels. A shot flies "from his muzzle to her chest", and the view finds those places at its own
// size. Cause comes before effect: a cleared row sends a light to the member on point, then the shots leave, and the
// enemy reels only when they land. Whatever follows from a shot waits until the shot has landed.
//
// episode_scene.cpp   actors, what passes with time, the radio
// scene_events.cpp    what each event of the runner looks and sounds like
#pragma once
#include "base/frame.h"
#include "game/runner.h"
#include "ui/campaign/cast_sheet.h"
#include <optional>

constexpr float NEVER = -99;   // a time of the scene, for what hasn't happened

struct SceneActor {
    std::string id{};   // of a member, a villain or a kind of enemy
    Pose pose = Pose::idle;
    float since = 0, entered = 0;   // the pose's begin, the actor's entry; all times are the scene's
    float rolled = NEVER, fell = NEVER, flew = NEVER, hurt = NEVER;
    float kick = 0;                  // recoil of a shot, falls to 0
    int hp = 0, max = 0, lost = 0;   // health as shown: a hit counts when it lands. lost: by the last hit
    int slot = 0;
    float file = -1;   // place in the squad's line: 0 on point, 2 last, in between while changing; -1: none yet
    bool enemy = false;
};

struct ScenePoint {
    enum At { stage, muzzle, chest, courier, bow, charge, ship, lamp, rocket, mine } at = stage;
    // Key of an actor, number of a charge, rocket or mine, or of a ship's gun from 1 (0: the ship's middle)
    int of = 0;
    Vec2 off{};   // distance from that place, in heights of a character
};

class EpisodeScene : public Owner {
public:
    struct Shot {
        ScenePoint from, to;
        Color color;
        float start = 0;
    };
    struct Burst {
        std::string fx;
        ScenePoint at;
        float size = 1, start = 0;
    };
    // A light between rows of the well and an actor
    struct Light {
        std::vector<int> rows;
        int to = 0;
        bool comes_in = false;
        float start = 0;
    };
    struct Callout {
        std::string text;
        ScenePoint at;
        Color fill, ink;
        float tilt = 0;
        uint32_t seed = 0;
        float start = 0;
    };
    // A villain's trick on its way to the player's well
    struct Bolt {
        ScenePoint from;
        Color color;
        const char* burst;   // effect with which the bolt lands
        float start = 0;
    };
    // Rockets and mines move by the mission's clock. passed: seconds on the way; stopped: the scene's time of the shot
    // that hit them
    struct Rocket {
        int id = 0;
        ScenePoint from, to;
        float seconds = 1, passed = 0, stopped = 0;
    };
    struct Torpedo {
        int to = 0;
        bool blocked = false;
        float start = 0;
    };
    struct Mine {
        int id = 0;
        float seconds = 1, passed = 0, stopped = 0;
    };
    struct Line {
        std::string who, text, voice;
        bool beat = false;
        float came = 0;
    };
    struct Banner {
        std::string text;
        Color color;
        float start = NEVER;
    };
    struct Trick {
        std::string name, fx;
        Color color;
        float seconds = 0, passed = 0;   // length, and the part that is over, by the mission's clock
    };

    static constexpr int ENEMY = 10;   // key of the enemy in slot 0; the squad's members are 0, 1 and 2
    static constexpr float LIGHT_S = 0.16f, SHOT_S = 0.2f, SHOT_LANDS = 0.1f, BOLT_S = 0.45f, TORPEDO_S = 0.9f,
                           CALLOUT_S = 1, BANNER_S = 1.6f, ROLL_S = 0.25f, ENTER_S = 0.6f, FALL_STAYS = 1.2f,
                           FALL_FADES = 0.6f;

    EpisodeScene(const Map& mission, std::vector<std::string> squad);
    void begin_intro(Fn done);   // says the opening lines, then calls done() once
    void hurry();                // ends the line that is being said
    void take(const MissionEvent&);

    const CastSheet& cast(const std::string& id) const;   // pictures of an actor, read at the first call
    const SceneActor* actor(int key) const;
    std::shared_ptr<Runner> runner() const { return Runner::running(); }
    float age(float start) const { return time - start; }
    float line_alpha() const;   // opacity of the line that is being said
    // The part of the way that a rocket or a mine has behind it
    template <class T> static float way(const T& flying) {
        return std::clamp(flying.passed / flying.seconds, 0.f, 1.f);
    }

    const MissionRecord mission;
    const std::vector<std::string> squad;
    const std::string kind;
    const bool duel, travels;   // against a villain; the squad walks to a place

    float time = 0;   // seconds of the scene; they pass in the player's breaks, too
    std::map<int, SceneActor> actors;
    std::vector<SceneActor> leaving;   // fallen enemies whose slots others have taken already
    std::vector<Shot> shots;
    std::vector<Burst> bursts;
    std::vector<Light> lights;
    std::vector<Callout> callouts;
    std::vector<Bolt> bolts;
    std::vector<Rocket> rockets;
    std::vector<Torpedo> torpedoes;
    std::vector<Mine> mines;
    Banner banner;
    Trick trick;
    std::optional<Line> line;   // the line that is being said on the radio
    float line_start = 0, line_seconds = 0;
    float shake = 0;                                   // how strongly the picture shakes, falls to 0
    std::map<std::string, float> face_hit, face_pop;   // member -> time of the last hit, or of the last great move
    float shown_gap = -1;                              // distance to the courier, gliding after the real one
    // The part of the way that the squad has walked; how low it ducks while pinned, 0 to 1
    float shown_way = 0, ducks = 0;
    float warned = NEVER, pinged = NEVER, ping_seconds = 1.4f, heard = NEVER, charged = NEVER, breached = NEVER,
          courier_hit = NEVER, throttled = NEVER;
    float phase2 = NEVER, ship_kick = 0, iced = NEVER, shattered = NEVER, clinked = NEVER, darkened = NEVER,
          wrecked = NEVER;
    float locked = NEVER, mirrored = NEVER, blown = NEVER;   // when the player last felt those tricks
    int mirror_dir = 1, gust_dir = 1, ship_gun = 0;
    float strikes_at = 3, struck = NEVER;   // the next lightning, and the last one
    uint32_t bolt_seed = 1;

private:
    // ---- episode_scene.cpp
    struct Later {
        float at;
        Fn act;
    };
    void _step(float seconds);
    void _fly(float seconds), _line_up(float seconds), _drop_old();
    void _then(float seconds, Fn act) { _later.push_back({time + seconds, std::move(act)}); }
    void _pose(int key, Pose), _force(int key, Pose), _release(int key, float after);
    void _next_line();
    void _end_intro();

    mutable std::map<std::string, CastSheet> _cast;
    std::vector<Later> _later;
    std::vector<Line> _waiting;
    std::vector<int> _rows;   // of the last clear
    bool _gated = true, _intro = false;
    double _clock = 0;   // the mission's clock at the last step
    Fn _intro_done;
    Wait _frames;
    Random _random;

    // ---- scene_events.cpp
    void _opening(const MissionEvent&), _enemy(const MissionEvent&), _fire(const MissionEvent&),
        _squad(const MissionEvent&), _rocket(const MissionEvent&), _chase(const MissionEvent&),
        _posts(const MissionEvent&), _showdown(const MissionEvent&), _end(const MissionEvent&);
    int _front() const;
    int _key_of(const std::string& member) const;   // -1 for somebody who isn't in the squad
    void _say(std::string text, Color);
    void _call(std::string word, ScenePoint, Color fill, Color ink = {1, 0.93f, 0.22f});
    void _burst(const char* fx, ScenePoint, float size, float after = 0);
    void _shoot(int from, ScenePoint to, Color, int beams = 1, float after = 0);
    void _shake(float least) { shake = std::max(shake, least); }
    void _out_of_well(int to), _into_well(int from);
    void _struck(int member, bool blocked);   // a torpedo or a turret hits that member
    void _hit(const MissionEvent&), _fall(int key, float earlier = 0);
    void _place_enemy(int slot, const std::string& who), _sync_enemies(), _clear_enemies();
    void _trick_shot();

    float _lands = 0;   // when the shots of this frame's clear land
    int _steps = 0;     // that the squad has gone so far
};
