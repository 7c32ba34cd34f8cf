#include "ui/people/profile_card.h"
#include "core/this_player.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/kit.h"
#include "ui/kit/layers.h"
#include "ui/people/player_card.h"
#include "ui/shell/shell.h"

PlayerCard* ProfileCard::card() const { return static_cast<PlayerCard*>(_open.get()); }
void ProfileCard::close() {
    if (_open) _open->remove();
}
void ProfileCard::show_card(int slot, Vec2 at, bool in_game, Rect over) {
    if (!Net->is_native() || !Net->is_connected_to_server() || slot <= 0) return;
    // The card is open already, and the pointer only moves on the button that opened it
    if (in_game && card() && card()->slot() == slot && card()->hovers()) return;
    const auto player = Net->players.find(slot);
    std::string nick = player == Net->players.end() ? "" : player->second.nick;
    if (nick.empty() && slot == Net->our_slot) nick = this_player().nick;
    if (nick.empty()) return;
    // The shell has a page for every player
    if (!in_game && shell_is_front() && _main.shell->showing()) return _main.shell->go("who/" + trim(plain_text(nick)));
    close();
    auto& card =
        _main.popups->open<PlayerCard>(Layer::PLAYER_CARD, _main, slot, nick, PlayerCard::Place{at, in_game, over});
    _open = Weak<Popup>(card);
    Net->whois_result.connect(&card, &PlayerCard::on_whois);
    Net->send_whois_query(nick);
    if (!in_game && scene.steering()) later(&card, [&card] { focus_first(card); });
}
