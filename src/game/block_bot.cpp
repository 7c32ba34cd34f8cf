#include "game/block_bot.h"

BlockBot::BlockBot(int slot, int difficulty, int) : slot(slot), difficulty(difficulty) {}
