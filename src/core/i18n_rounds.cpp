// The texts of rounds, rooms and the modes, in all languages. Placeholders keep their order.
#include "core/i18n.h"

static constexpr Translation ROWS[] = {
    {"GAME OVER", "PARTIE TERMINÉE", "SPIEL VORBEI", "FIN DEL JUEGO", "FIM DE JOGO", "PARTITA FINITA", "ИГРА ОКОНЧЕНА", "游戏结束"},
};
constinit const std::span<const Translation> ROUND_TEXTS = ROWS;
