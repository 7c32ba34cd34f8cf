// The texts of menus, settings, records and the player's pages, in all languages. Placeholders keep their order.
#include "core/i18n.h"

static constexpr Translation ROWS[] = {
    {"PLAY SOLO", "JOUER SOLO", "SOLO SPIELEN", "JUGAR SOLO", "JOGAR SOLO", "GIOCA DA SOLO", "ОДИНОЧНАЯ ИГРА", "单人游戏"},
};
constinit const std::span<const Translation> MENU_TEXTS = ROWS;
