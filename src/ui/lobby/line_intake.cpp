#include "ui/lobby/line_intake.h"
#include "base/kept_small.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_view.h"

static constexpr int FIRST_WATCHER = -100;
// Tags for servers, which some servers pass on to all players
static constexpr std::string_view FOR_SERVERS[] = {
    Protocol::DEVICE_PREFIX, Protocol::RATING_ID_PREFIX, Protocol::BUILD_PREFIX};

LineIntake::LineIntake(MainScreen& main) : _main(main) {
    const auto hand_on = [this](int seat, const std::string& text, bool action) {
        const bool for_servers = std::any_of(std::begin(FOR_SERVERS), std::end(FOR_SERVERS),
            [&text](auto prefix) { return text.starts_with(Protocol::tag(prefix)); });
        if (!for_servers && (seat <= 0 || seat != Net->server_table().our_slot)) _main.chat->post(seat, text, action);
    };
    Net->pline.connect(this, [hand_on](int seat, const std::string& text) { hand_on(seat, text, false); });
    Net->plineact.connect(this, [hand_on](int seat, const std::string& text) { hand_on(seat, text, true); });
    Net->spec_chat.connect(this, &LineIntake::_on_watcher);
    Net->server_message.connect(
        this, [this](const std::string& text) { _main.chat->say(tnet_markup(text, "#6c5d8a")); });
}

void LineIntake::_on_watcher(const std::string& nick, const std::string& text, bool action) {
    const bool own = is_own_nick(nick);
    if (!own && text.find(Protocol::ESCAPE) == text.npos) _main.chat->post(seat_of_watcher(nick), text, action);
}
int LineIntake::seat_of_watcher(const std::string& nick) {
    const std::string key = person_key(nick);
    const int next = FIRST_WATCHER - int(kept_small(_watchers, key).size());
    return _watchers.try_emplace(key, Watcher{next, nick}).first->second.seat;
}

std::string LineIntake::nick_of(int seat) const {
    if (seat == 0) return tr("Server");
    if (seat < 0) {
        for (const auto& [key, watcher] : _watchers)
            if (watcher.seat == seat) return watcher.nick;
        return tr("spectator");
    }
    const Table& table = Net->server_table();
    if (seat == table.our_slot) return own_nick();
    const auto player = table.players.find(seat);
    return player != table.players.end() && !player->second.nick.empty() ? player->second.nick : fmt("P%d", seat);
}
