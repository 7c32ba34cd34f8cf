// A mission of the campaign, one of the solo modes: who runs it, and what a mission may do to the round.
// Code that shows something the player has to see holds the round meanwhile: nothing moves, and the mission's clock
// stands still. The round goes on once everybody has released it.
#pragma once
#include "base/value.h"
#include "game/round_rules.h"
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct MissionState {   // of one round
    std::shared_ptr<MissionRunner> runner;

protected:
    std::map<std::string, int64_t, std::less<>> _holds;   // by who holds: when the hold ends, -1: once released
    int64_t _held_from_ms = 0;                            // 0: nobody holds
};

class MissionRun : public MissionState {
public:
    using Maker =
        std::function<std::shared_ptr<MissionRunner>(const Map& record, const std::vector<std::string>& squad)>;

    explicit MissionRun(GameRules&);
    void forget() { static_cast<MissionState&>(*this) = {}; }

    Maker make;

    void start(Map record, std::vector<std::string> squad);   // a round of that mission
    const Map& record() const { return _record; }             // of the last one that was started
    void begin();
    void step(int64_t now);
    void rows_cleared(int count, const std::vector<int>& rows);
    bool takes_topout();   // the next member of the squad goes on, or the mission is over anyway

    bool swap(int dir = 1);   // another member of the squad takes point
    void finish(bool won);
    void name_villain(const std::string& id);
    void play_trick(const std::string& trick, int ms);
    void patch(int rows);   // clears so many rows of our board

    void hold(int ms, std::string_view who);   // -1: until released. `who` is any name of its own
    void release(std::string_view who);
    bool held() const { return _held_from_ms != 0; }
    int64_t held_from_ms() const { return _held_from_ms; }
    bool step_hold(int64_t now);   // false: nobody holds any more

private:
    GameRules& _game;
    Map _record;
    std::vector<std::string> _squad;

    void _go_on();
};
