// A journey, one of the solo modes: a map a stage, each to be survived ten seconds longer than the last.
// From the second stage on the round stands still for a moment while screens close a curtain. Behind it they call
// enter_stage(), and the new map's board appears.
#pragma once
#include "base/geometry.h"
#include "base/signals.h"
#include "base/value.h"
#include "net/protocol_field.h"
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class GameRules;

struct JourneyState {   // of one round
protected:
    int _stage = 0;
    int _banked_s = 0;                               // seconds of all stages before this one
    int64_t _stage_start_ms = 0, _deadline_ms = 0;   // of this stage; it begins when the curtain has opened
    std::vector<Map> _maps;                          // in the order of the stages
    std::vector<std::string> _tracks;
    std::optional<Field> _next_field;   // until the curtain is closed
    std::vector<Vec2> _way;             // a point of the drawn way for each stage
    float _way_angle = 0;
};

class JourneyRun : public JourneyState {
public:
    struct Window {
        std::vector<Vec2> points;
        int cur_index = 0, first_stage = 1;
    };

    explicit JourneyRun(GameRules& game) : _game(game) {}
    void forget() { static_cast<JourneyState&>(*this) = {}; }
    void begin();
    void step(int64_t now);
    void enter_stage();                          // shows its board
    bool frozen() const;                         // the curtain hides the board
    int score() const;                           // seconds survived
    std::string clock() const;                   // stage and time left, as text
    Window window(int center_stage, int show);   // a part of the drawn way

    // stage, map, theme, seconds to survive, track
    Signal<int, std::string, std::string, int, std::string> advanced;

private:
    GameRules& _game;

    void _advance();
    void _lay_next_field();
    void _draw_way(int count);   // so many stages further
};
