#include "ui/lobby/entrances.h"
#include "base/clock.h"
#include "base/kept_small.h"
#include "core/audio.h"
#include "core/cosmetics.h"
#include "core/palette.h"
#include "core/room_name.h"
#include "game/replay.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_view.h"

Entrances::Entrances(MainScreen& main) : _main(main) {
    Net->flair_changed.connect(this, &Entrances::_on_flair);
    Net->player_won.connect(this, &Entrances::_on_won);
    Net->logged_in.connect(this, [this] {
        _logged_in_ms = now_ms();
        _waiting.clear();
    });
    Net->channel_changed.connect(this, &Entrances::_on_room);
}

static bool within(const std::map<std::string, int64_t>& times, const std::string& key, int64_t ms) {
    const auto found = times.find(key);
    return found != times.end() && now_ms() - found->second < ms;
}

// ---- Other players. Those who were in the room before us arrive with the login, and aren't announced.

void Entrances::on_joined(int seat, const std::string& nick) {
    if (seat == Net->our_slot || now_ms() - _logged_in_ms < SETTLING_MS
        || within(_gone, person_key(nick), ENTRANCE_RETURN_MS))
        return;
    _waiting[seat] = now_ms();
    _on_flair(seat);
}
void Entrances::on_left(int seat, const std::string& nick) {
    _waiting.erase(seat);
    if (const std::string key = person_key(nick); !key.empty()) kept_small(_gone, key)[key] = now_ms();
}
void Entrances::_on_flair(int seat) {
    const auto since = _waiting.find(seat);
    if (since == _waiting.end()) return;
    const Table& table = Net->server_table();
    const auto flair = table.flair.find(seat);
    const std::string entrance =
        flair == table.flair.end() ? "none" : CosmeticStore::entrance_of(flair->second.entrance);
    const bool late = now_ms() - since->second > FLAIR_WITHIN_MS;
    if (!late && entrance == "none") return;   // the server may still tell which line the player has chosen
    _waiting.erase(since);
    if (const auto player = table.players.find(seat); !late && player != table.players.end())
        _post(player->second.nick, entrance, seat);
}

// ---- Our own

static bool is_match_room(const std::string& room) {   // true for "pugilox-12", a room that was made for one match
    const size_t dash = room.rfind('-');
    return room.starts_with("pugilox") && dash != room.npos && whole_number(room.substr(dash + 1));
}
void Entrances::_on_room() {
    const std::string before = std::exchange(_room, room_key(Net->current_channel));
    if (!before.empty()) kept_small(_left, before)[before] = now_ms();
    _gone.clear();
    _own.stop();
    const std::string entrance = Cosmetics->entrance();
    if (_room.empty() || is_match_room(_room) || within(_left, _room, ENTRANCE_RETURN_MS) || entrance == "none") return;
    _own = after_ms(this, OWN_AFTER_MS, [this, entrance] {
        if (Net->is_connected_to_server() && Net->server_table().our_slot > 0)
            _post(own_nick(), entrance, Net->server_table().our_slot);
    });
}

void Entrances::_post(const std::string& nick, const std::string& entrance, int seat) {
    const Markup line =
        CosmeticStore::entrance_markup(entrance, Protocol::strip_codes(nick), Palette->player_accent(seat).hex(), -1);
    if (!line.code.empty()) _main.chat->say(line, Tone::join);
}

void Entrances::_on_won(int seat) const {
    const Table& table = Net->server_table();
    if (seat <= 0 || seat == table.our_slot || Replay->playing || !Net->is_connected_to_server()) return;
    const auto flair = table.flair.find(seat);
    const std::string sting = flair == table.flair.end() ? "none" : CosmeticStore::sting_of(flair->second.sting);
    if (sting != "none") Audio->play_sfx("sting_" + sting);
}
