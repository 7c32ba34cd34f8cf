// A fight between the wells, as one sees it: both fighters on their arena, above them health, rounds and supers. It
// decides nothing. All of it is read from `Net`, so one that is made in the middle of a match is right at once.
//
// What happens to health shows when the blow lands, not when the rules tell it: an attack winds up first. Hits stop the
// fighters for a moment, and one that decides a round slows them down; wells, bars and words go on as ever.
//
// versus_hud.cpp          places, seats, the order of a frame
// versus_hud_blows.cpp    attacks on their way, hits, supers, taunts; what they shake; voices
// versus_hud_bars.cpp     faces, bars, damage and words
// versus_hud_rounds.cpp   how rounds begin and end
#pragma once
#include "ui/fight/fight_watch.h"
#include <deque>

class Label;
struct Manner;
class VersusArena;
class VersusCutin;
class VersusFx;

class VersusHud : public Moving {
public:
    VersusHud();
    ~VersusHud() override;
    void stage();                                                                  // both wait for their match
    void call_ready();                                                             // a second before it
    Rect own_meter() const;                                                        // when it is full, else empty
    const FighterView& fighter(int side) const { return *_sides[side].fighter; }   // 0: the left one

protected:
    void arrange() override;
    void step(float seconds) override;

private:
    static constexpr float FIGURE = 0.8f;   // how much of his view's height a fighter fills
    enum Weight { jab, knockdown, super };
    // to: a side; in: seconds until it lands
    struct Blow {
        int to;
        float in;
        int damage = 0;
        Weight weight = jab;
        bool decides = false;   // known when it lands
        std::string_view super{};
    };
    // what a round does to a fighter
    struct Body {
        float gathers = 0;                  // seconds that he waits before his blow
        float taunts = 0;                   // seconds left of it
        Vec2 thrown{}, speed{};             // away from the other one, and up; speed: units a second
        bool down = false;                  // stays where he fell
        bool flies = false;                 // and falls hard
        float took_off = 0;                 // speed up
        float hurt = 9;                     // seconds since he was hit
        float away = 0;                     // from the other one, now
        float ghost = 0, ghost_waits = 0;   // the health that drains after a blow
        float flash = 0;                    // of the bar
        int combo = 0;
    };
    struct Side : Body {
        int seat = 0;         // 0: nobody
        std::string gone{};   // the name of a player who has left the seat
        FighterView* fighter = nullptr;
        std::string skin{};
        const Manner* manner = nullptr;   // how he strikes
        Picture mark{};                   // and what is seen of it
        Weak<Control> combo_sign{};
    };
    struct Pop {
        int side, damage;
        float t = 0;
    };
    struct Outcome {
        int winner = 0, round = 0;
        bool match = false;
    };
    // all else that a round leaves behind
    struct Round {
        std::vector<Blow> blows{};
        std::vector<Pop> pops{};
        float stopped = 0, slow = 0;        // seconds left
        std::optional<Outcome> outcome{};   // waits for the blow that brought it
        float outcome_in = 0, break_left = 0;
        const char* break_until = "";   // what comes then
    };

    // ---- versus_hud.cpp
    void _connect();
    void _read_seats(), _tell_twins_apart();
    int _side_of(int seat) const;   // -1: not on the stage
    bool _live() const;
    std::string _name(const Side&) const;
    void _place_fighters();
    float _pace() const;   // of all that a blow can hold
    void _advance(float seconds), _move_fighters(float seconds);
    void _bend(int side);   // by what hit him
    float _lunge(const Side&) const;
    Vec2 _body(int side) const;   // his middle

    Control *_camera, *_front;   // front: bars and words, which no blow shakes
    VersusArena* _arena;
    VersusFx* _fx;
    VersusCutin* _cutin;
    FightWatch _watch;
    Side _sides[2];   // left and right
    Round _now;
    float _floor = 0, _tall = 0, _stride = 0;   // tall: a fighter's view; stride: between both
    bool _low = false;                          // no room above their heads: words stand at their feet

    // ---- versus_hud_blows.cpp
    void _on_attack(int from, int to, int code);
    void _on_event(const std::string& kind, int seat, int amount);
    void _on_super(const std::string& kind, int seat);
    void _on_taunt(int seat, int ms);
    Blow& _strike(int to);   // the one that is on its way, or a new one
    void _step_blows(float seconds), _land(const Blow&), _fall(int side);
    void _throw_back(const Blow&, float power, bool heavy), _light_up(const Blow&, Vec2 at, float power, bool heavy);
    void _stop_for(float seconds), _shake_by(float units);
    void _step_camera(float seconds);
    void _voice(int side, const std::string& event, bool forced = false);

    float _shake = 0, _zoom = 0, _pan = 0;
    int64_t _voice_ms = 0;
    std::map<std::string, std::deque<int64_t>> _voices;   // by speaker: when he began

    // ---- versus_hud_bars.cpp
    float _bars_height() const, _k() const;
    Rect _meter_rect(int side) const;
    float _health(int side) const;    // 0 to 100, without the blows on their way
    bool _near_end(int side) const;   // one more blow may decide the round
    float _meter(int side) const;
    int _wins(int side) const;
    bool _step_bars(float seconds);   // true: something moved
    void _draw_front(Canvas&);
    void _draw_side(Canvas&, int side), _draw_bar(Canvas&, Rect, int side), _draw_meter(Canvas&, Rect, int side);
    void _on_combo(int seat, int hits, int bonus);
    void _say(const std::string& text, Color, const std::string& below = {}, int ms = 1500, float size = 62);

    Weak<Control> _word;
    float _beat = 0;

    // ---- versus_hud_rounds.cpp
    void _on_state(int round), _on_started();
    void _on_round_over(int round, int winner, int ms);
    void _show_outcome();
    void _begin_round(FighterView::Pose);
    void _stand(FighterView::Pose);
    void _hear_danger() const;
    bool _seated() const;

    int _round = 0;         // as last seen
    bool _over = false;     // the match
    bool _ready = false;    // that was called
    bool _jumped = false;   // a replay goes on somewhere else: nothing is called out
};

std::vector<int> versus_seats();   // at most two; the own one first
std::string match_arena();
std::string seat_skin(int seat);   // who has chosen no fighter gets one by the seat's number
Color on_stage(Color);             // a colour of the theme, light enough for arenas, which are dark in all of them
