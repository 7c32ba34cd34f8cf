// The stage between the wells: both fighters in their arena, above them health, rounds and supers. The stage decides
// nothing and reads everything from `Net`, so a stage that is made in the middle of a match is right at once.
//
// A blow shows later than the rules tell it, because the attacker winds up first; lost health shows when the blow lands.
// Each hit stops both fighters for a moment, and a hit that decides the round slows them down. Wells, bars and words go
// on as ever.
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
    void stage();             // before a match: both fighters wait
    void call_ready();        // "READY?", a second before the match
    Rect own_meter() const;   // the player's super meter while it is full, else empty
    const FighterView& fighter(int side) const { return *_sides[side].fighter; }   // 0: the left one

protected:
    void arrange() override;
    void step(float seconds) override;

private:
    static constexpr float FIGURE = 0.8f;   // part of the view's height that a fighter fills
    enum Weight { jab, knockdown, super };
    // an attack on its way. to: the side that it hits; in: seconds until it lands
    struct Blow {
        int to;
        float in;
        int damage = 0;
        Weight weight = jab;
        bool decides = false;   // the round; known when the blow lands
        std::string_view super{};
    };
    // what a round does to a fighter
    struct Body {
        float gathers = 0;                  // seconds for which the fighter stays wound up before a super's blow
        float taunts = 0;                   // seconds until the taunt ends
        Vec2 thrown{}, speed{};             // away from the opponent, and up; speed: units a second
        bool down = false;                  // the fighter has lost the round and stays on the floor
        bool flies = false;                 // thrown into the air by a heavy blow
        float took_off = 0;                 // upward speed at the start of the flight
        float hurt = 9;                     // seconds since the last hit
        float away = 0;                     // distance from the own place, as drawn last
        float ghost = 0, ghost_waits = 0;   // health that drains after a blow
        float flash = 0;                    // seconds for which the health bar stays white
        int combo = 0;
    };
    struct Side : Body {
        int seat = 0;         // 0: nobody
        std::string gone{};   // the name of a player who has left the seat
        FighterView* fighter = nullptr;
        std::string skin{};
        const Manner* manner = nullptr;   // how the fighter strikes
        Picture mark{};                   // pictures of the blow
        Weak<Control> combo_sign{};
    };
    // a number that rises from a fighter; damage below 0: health that came back
    struct Pop {
        int side, damage;
        float t = 0;
    };
    struct Outcome {
        int winner = 0, round = 0;
        bool match = false;
    };
    // everything else that belongs to a round; made anew for each
    struct Round {
        std::vector<Blow> blows{};
        std::vector<Pop> pops{};
        float stopped = 0, slow = 0;            // seconds for which fighters stand still, and are slow
        std::optional<Outcome> outcome{};       // shown once the blow that decided the round has landed
        float outcome_in = 0, break_left = 0;   // seconds
        const char* break_until = "";           // what the count leads to: "NEXT ROUND"
    };

    // ---- versus_hud.cpp
    void _connect();
    void _read_seats(), _tell_twins_apart();
    int _side_of(int seat) const;   // -1: that seat doesn't fight
    bool _live() const;
    std::string _name(const Side&) const;
    void _place_fighters();
    float _pace() const;   // speed of all that a blow stops or slows down
    void _advance(float seconds), _move_fighters(float seconds);
    void _bend(int side);   // leans and squeezes a fighter who was hit
    float _lunge(const Side&) const;
    Vec2 _body(int side) const;   // the middle of a fighter

    Control *_camera, *_front;   // camera: all that a blow shakes; front: bars and words
    VersusArena* _arena;
    VersusFx* _fx;
    VersusCutin* _cutin;
    FightWatch _watch;
    Side _sides[2];   // left and right
    Round _now;
    float _floor = 0, _tall = 0, _stride = 0;   // y of the floor; height of a fighter's view; distance between both
    bool _low = false;                          // there is no room above the heads: words stand at the feet

    // ---- versus_hud_blows.cpp
    void _on_attack(int from, int to, int code);
    void _on_event(const std::string& kind, int seat, int amount);
    void _on_super(const std::string& kind, int seat);
    void _on_taunt(int seat, int ms);
    Blow& _strike(int to);   // the blow that is on its way to that side, or a new one
    void _step_blows(float seconds), _land(const Blow&), _fall(int side);
    void _throw_back(const Blow&, float power, bool heavy), _light_up(const Blow&, Vec2 at, float power, bool heavy);
    void _stop_for(float seconds), _shake_by(float units);
    void _step_camera(float seconds);
    void _voice(int side, const std::string& event, bool forced = false);

    float _shake = 0, _zoom = 0, _pan = 0;
    int64_t _voice_ms = 0;
    std::map<std::string, std::deque<int64_t>> _voices;   // by speaker: when the last voices began

    // ---- versus_hud_bars.cpp
    float _bars_height() const, _k() const;
    Rect _meter_rect(int side) const;
    float _health(int side) const;    // 0 to 100; blows that haven't landed don't count yet
    bool _near_end(int side) const;   // one more blow may end the round
    float _meter(int side) const;
    int _wins(int side) const;
    bool _step_bars(float seconds);   // false: nothing has moved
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

    int _round = 0;         // as last seen; 0: none
    bool _over = false;     // the match has ended
    bool _ready = false;    // "READY?" was called
    bool _jumped = false;   // a replay goes on at another moment: no announcements
};

std::vector<int> versus_seats();   // at most two; the own seat first
std::string match_arena();         // as the server names it, or one that stays for the whole match
std::string seat_skin(int seat);   // of a player without a choice: by the seat's number
Color on_stage(Color);             // the theme's colour, light enough for arenas, which are dark in every theme
