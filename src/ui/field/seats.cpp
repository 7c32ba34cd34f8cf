#include "ui/field/seats.h"
#include "core/i18n.h"
#include "core/this_player.h"
#include "game/game.h"
#include "net/net.h"

std::string seat_name(int slot) {
    if (slot == 0) return tr("Server");
    // The server may have given the player another name
    if (slot == Net->our_slot) return Game->local_game ? this_player().nick : trim(plain_text(own_nick()));
    const auto player = Net->players.find(slot);
    const std::string name = player == Net->players.end() ? "" : trim(plain_text(player->second.nick));
    return name.empty() ? fmt("P%d", slot) : name;
}
std::string seat_title(int slot, const std::string& name, const std::string& team) {
    const std::string shown = trim(plain_text(team));
    return fmt("%d. %s", Game->targets.number_of(slot), name) + (shown.empty() ? "" : " [" + shown + "]");
}
