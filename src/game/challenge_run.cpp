#include "game/challenge_run.h"
#include "core/settings.h"
#include "game/game.h"
#include <algorithm>

bool ChallengeRun::_answers() const { return _answered && _answered.mode == _game.solo_mode; }

void ChallengeRun::begin() {
    if (_game.solo().code.empty()) return;
    if (_answers()) seed = _answered.seed;
    else if (_game.round_seed) seed = std::max(1, int(_game.round_seed & INT32_MAX));
    else seed = Random().range(1, INT32_MAX);
    _game.seed_random(uint32_t(seed));

    if (_game.solo_mode != "map" || !_answers() || _answered.map.empty()) return;
    const List& maps = _game.map.all();
    const auto is_named = [this](const Value& one) { return one["name"].text() == _answered.map; };
    const auto named = std::find_if(maps.begin(), maps.end(), is_named);
    if (named != maps.end()) _game.map.choose(named->map());
    else _answered = {};   // scores on different maps can't be compared
}

bool ChallengeRun::turns_srs() const {
    if (_game.solo().classic_turns) return false;
    return _answers() ? _answered.srs : Settings->solo_rotation == "srs";
}

bool ChallengeRun::ready() const {
    if (!seed || _game.solo().code.empty()) return false;
    const SoloGoal goal = _game.solo().goal(_game);
    return goal.of ? goal.done >= goal.of : _game.score > 0;
}
std::string ChallengeRun::map() const { return _game.map.score_key.empty() ? "" : _game.map.name; }
