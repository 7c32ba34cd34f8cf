// CPU players in seats 2 to 6 of offline games: their pace, their rows and specials, and how their game ends.
#include "game/game.h"
#include "core/cosmetics.h"

void GameRules::_setup_bots(int count) { solo_bots = count; }
void GameRules::_tick_bots(float) {}
std::shared_ptr<BlockBot> GameRules::bot_for_slot(int slot) const {
    for (auto& bot : bots)
        if (bot->slot == slot) return bot;
    return nullptr;
}
void GameRules::push_bot(const BlockBot& bot) {
    opp_fields[bot.slot] = bot.field;
    opp_garbage[bot.slot] = bot.garbage;
    opp_field_changed.emit(bot.slot);
}
bool GameRules::bot_strategy(BlockBot&) { return false; }
void GameRules::bot_died(BlockBot&) {}
void GameRules::receive_special(int, int) {}
void GameRules::_attack_bot(BlockBot&, int) {}
void GameRules::_send_rows_to_bots(int) {}
int GameRules::own_garbage_mark() const { return Cosmetics ? garbage_value_for(Cosmetics->garbage_style_idx()) : 1; }
GameRules::Standing GameRules::round_standing() const { return {}; }
int GameRules::_alive_bots() const {
    int alive = 0;
    for (auto& bot : bots) alive += bot->alive;
    return alive;
}
