#include "game/high_scores.h"
#include "base/format.h"
#include "core/settings.h"
#include "game/game.h"
#include <algorithm>

namespace {

constexpr size_t MOST = 10;
constexpr const char* NO_NAME = "—";

// Lists of the first versions hold bare numbers.
int score_of(const Value& entry) { return entry.is_map() ? entry["score"].integer() : entry.integer(); }

List best_of(List scores, bool lower) {   // the file may have been written by hand
    for (Value& entry : scores) entry = Map{{"name", entry["name"].text(NO_NAME)}, {"score", score_of(entry)}};
    std::stable_sort(scores.begin(), scores.end(), [lower](const Value& a, const Value& b) {
        return lower ? score_of(a) < score_of(b) : score_of(a) > score_of(b);
    });
    if (scores.size() > MOST) scores.resize(MOST);
    return scores;
}

}

std::string HighScores::_key() const { return _game.map.score_key.empty() ? _game.solo_mode : _game.map.score_key; }

List HighScores::all() const { return best_of(Settings->mode_scores[_key()].list(), _game.solo().lower); }

bool HighScores::qualifies() const {
    if (_game.solo_mode.empty() || _game.score <= 0) return false;
    const List scores = all();
    if (scores.size() < MOST) return true;
    const int worst = score_of(scores.back());
    return _game.solo().lower ? _game.score < worst : _game.score > worst;
}

void HighScores::record(const std::string& name, const std::string& before) {
    if (_game.solo_mode.empty()) return;
    std::string shown = trim(name);
    if (shown.empty()) shown = "Player";
    Settings->last_winlist_name = shown;

    List scores = all();
    const auto known = std::find_if(scores.begin(), scores.end(),
        [&](const Value& entry) { return entry["name"].text() == before && score_of(entry) == _game.score; });
    if (!before.empty() && known != scores.end()) scores.erase(known);
    scores.push_back(Map{{"name", shown}, {"score", _game.score}});
    Settings->mode_scores.set(_key(), best_of(std::move(scores), _game.solo().lower));
    Settings->save_settings();
    _game.score_changed.emit(_game.score);
}
