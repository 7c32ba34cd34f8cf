// A running mission as a story: who stands where and does what, shots and bursts on their way, the radio, the banner.
// It takes the runner's events and turns them into that; whoever draws it only reads. So it outlives every rebuild of
// the screens.
//
// It knows no pixels. A shot flies "from his muzzle to her chest", and each view finds those places at its own size.
// Cause comes before effect: a cleared row sends a light to who is on point, then the shots leave, and only when they
// land does the enemy reel. All that follows such a shot waits for it.
//
// episode_scene.cpp   actors, what passes with time, the radio
// scene_events.cpp    what each event of the runner looks and sounds like
#pragma once
#include "base/frame.h"
#include "game/runner.h"
#include "ui/campaign/cast_sheet.h"
#include <optional>

constexpr float NEVER = -99;   // in place of a time of the scene

struct SceneActor {
    std::string id{};   // whose sheet
    Pose pose = Pose::idle;
    float since = 0, entered = 0;   // times of the scene
    float rolled = NEVER, fell = NEVER, flew = NEVER, hurt = NEVER;
    float kick = 0;                  // recoil, falls to 0
    int hp = 0, max = 0, lost = 0;   // as shown: a hit takes its points when it lands. lost: by the last one
    int slot = 0;
    float file = -1;   // of the squad: 0 on point, 1 behind, 2 last, gliding; -1: not placed yet
    bool enemy = false;
};

struct ScenePoint {
    enum At { stage, muzzle, chest, courier, bow, charge, ship, lamp, rocket, mine } at = stage;
    int of = 0;   // an actor, or the number of a charge, a rocket or a mine; a ship's gun from 1, 0: its middle
    Vec2 off{};   // in heights of a character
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
    // between the well's rows and an actor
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
    // of a villain's trick, to the player's well
    struct Bolt {
        ScenePoint from;
        Color color;
        const char* burst;   // where it lands
        float start = 0;
    };
    // Rockets and mines fly by the mission's clock. passed: seconds in the air; stopped: when it was shot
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
        float seconds = 0, passed = 0;   // of the mission's clock
    };

    static constexpr int ENEMY = 10;   // + slot: an enemy among the actors; members are 0, 1, 2
    static constexpr float LIGHT_S = 0.16f, SHOT_S = 0.2f, SHOT_LANDS = 0.1f, BOLT_S = 0.45f, TORPEDO_S = 0.9f,
                           CALLOUT_S = 1, BANNER_S = 1.6f, ROLL_S = 0.25f, ENTER_S = 0.6f, FALL_STAYS = 1.2f,
                           FALL_FADES = 0.6f;

    EpisodeScene(const Map& mission, std::vector<std::string> squad);
    void begin_intro(Fn done);   // the opening lines; done() once, after the last
    void hurry();                // a press: the present line is over
    void take(const MissionEvent&);

    const CastSheet& cast(const std::string& id) const;   // read when first asked for
    const SceneActor* actor(int key) const;
    std::shared_ptr<Runner> runner() const { return Runner::running(); }
    float age(float start) const { return time - start; }
    float line_alpha() const;   // of the line that is said
    // The part of its way that a rocket or a mine has flown
    template <class T> static float way(const T& flying) {
        return std::clamp(flying.passed / flying.seconds, 0.f, 1.f);
    }

    const MissionRecord mission;
    const std::vector<std::string> squad;
    const std::string kind;
    const bool duel, travels;   // travels: the squad walks to a place

    float time = 0;   // seconds; runs on while the game waits
    std::map<int, SceneActor> actors;
    std::vector<SceneActor> leaving;   // fallen, while others already take their places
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
    std::optional<Line> line;   // on the radio now
    float line_start = 0, line_seconds = 0;
    float shake = 0;                                   // strength, falls to 0
    std::map<std::string, float> face_hit, face_pop;   // member: when
    float shown_gap = -1;                              // of a chase, gliding
    // The part of its way that the squad has walked; 1: pinned, it keeps its heads down
    float shown_way = 0, ducks = 0;
    float warned = NEVER, pinged = NEVER, ping_seconds = 1.4f, heard = NEVER, charged = NEVER, breached = NEVER,
          courier_hit = NEVER, throttled = NEVER;
    float phase2 = NEVER, ship_kick = 0, iced = NEVER, shattered = NEVER, clinked = NEVER, darkened = NEVER,
          wrecked = NEVER;
    float locked = NEVER, mirrored = NEVER, blown = NEVER;   // tricks that the player has just felt
    int mirror_dir = 1, gust_dir = 1, ship_gun = 0;
    float strikes_at = 3, struck = NEVER;   // lightning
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
    std::vector<int> _rows;   // cleared last
    bool _gated = true, _intro = false;
    double _clock = 0;   // the mission's, at the last step
    Fn _intro_done;
    Wait _frames;
    Random _random;

    // ---- scene_events.cpp
    void _opening(const MissionEvent&), _enemy(const MissionEvent&), _fire(const MissionEvent&),
        _squad(const MissionEvent&), _rocket(const MissionEvent&), _chase(const MissionEvent&),
        _posts(const MissionEvent&), _showdown(const MissionEvent&), _end(const MissionEvent&);
    int _front() const;
    int _key_of(const std::string& member) const;   // -1: not in the squad
    void _say(std::string text, Color);
    void _call(std::string word, ScenePoint, Color fill, Color ink = {1, 0.93f, 0.22f});
    void _burst(const char* fx, ScenePoint, float size, float after = 0);
    void _shoot(int from, ScenePoint to, Color, int beams = 1, float after = 0);
    void _shake(float least) { shake = std::max(shake, least); }
    void _out_of_well(int to), _into_well(int from);
    void _struck(int member, bool blocked);   // by a torpedo or a turret
    void _hit(const MissionEvent&), _fall(int key, float earlier = 0);
    void _place_enemy(int slot, const std::string& who), _sync_enemies(), _clear_enemies();
    void _trick_shot();

    float _lands = 0;   // when the squad's present shots do
    int _steps = 0;     // on the way
};
