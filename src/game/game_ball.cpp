// The ball mode: balls eat the stack from inside, the falling piece is the bat.
#include "game/game.h"
#include "base/clock.h"

void GameRules::_ball_reset() {
    balls.clear();
    caps.clear();
    bullets.clear();
    balls_changed.emit();
}
void GameRules::_step_ball_modes(float) {}
void GameRules::_bat_balls(int) {}
void GameRules::_sweep_catch(int, int) {}
bool GameRules::_try_seam_tear() { return false; }
void GameRules::_gun_reward(int) {}
void GameRules::_capsule_effect(int) {}

double GameRules::ball_grace_left() const { return 0; }
int GameRules::ball_grace_locks_left() const { return 0; }
bool GameRules::ball_grace_pending() const { return ball_grace_left() > 0 || ball_grace_locks_left() > 0; }
bool GameRules::slow_active() const { return now_ms() < _slow_until_ms; }
bool GameRules::rubber_active() const { return now_ms() < _rubber_until_ms; }
bool GameRules::pierce_active() const { return _pierce_left > 0; }
int GameRules::pierce_left() const { return _pierce_left; }
std::vector<std::array<int, 2>> GameRules::paddle_cells() const {
    std::vector<std::array<int, 2>> out;
    for (const Cell& cell : active_cells()) out.push_back({wrap_col(active.col + cell.x) - 1, active.row + cell.y - 1});
    return out;
}
bool GameRules::fire_shot() { return false; }
int GameRules::fire_col() const { return 6; }
int GameRules::fire_target_row() const { return 0; }
bool GameRules::piece_straddles_seam() const { return false; }
