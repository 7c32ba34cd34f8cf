#include "ui/lobby/client_commands.h"
#include "core/room_name.h"
#include "core/this_player.h"
#include "net/net.h"
#include "net/protocol_line.h"
#include "ui/connect/channel_list.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/motd.h"
#include "ui/people/friend_rows.h"
#include "ui/people/people.h"
#include "ui/people/quick_play.h"
#include "ui/play/ingame_chat.h"
#include "ui/play/round_flow.h"
#include <algorithm>

ClientCommands::ClientCommands(MainScreen& main) : _main(main) {
    Net->channel_list.connect(this, [this](const std::vector<Channel>& rooms) {
        if (!rooms.empty() && std::exchange(_rooms_print_pending, false)) later(this, [this] { print_rooms(); });
    });
}

struct Words {
    std::string command, rest;
};
static Words words_of(const std::string& line) {
    const std::string text = trim(line);
    const size_t end = std::min(text.find(' '), text.size());
    return {lower(text.substr(0, end)), trim(text.substr(end))};
}

bool ClientCommands::run(const std::string& line) {
    const auto [command, rest] = words_of(line);
    const std::string nick = split(rest, ' ')[0];
    if (command == "/motd") _main.motd->asked = true;   // the server answers this command
    else if (command == "/lobby") return go_main_lobby(), true;
    else if (command == "/rooms") return print_rooms(), true;
    else if (command == "/mute" || command == "/unmute") return _mute(command, nick, command == "/mute"), true;
    else if (command == "/friend") return _befriend(nick), true;
    else if (command == "/friends") return print_friends(), true;
    else if (command == "/session") return print_session(), true;
    else if (command == "/muted") {
        std::string all;
        for (const std::string& muted : this_player().muted_nicks) all += (all.empty() ? "" : ", ") + muted;
        return _answer(all.empty() ? tr("You haven't muted anyone.") : tr("Muted: %s", all)), true;
    } else if (command == "/clear") {
        _main.chat->clear();
        _main.ingame_chat->clear();
        return _answer(tr("Chat cleared.")), true;
    }
    return false;
}
void ClientCommands::_answer(const std::string& text) const { _main.chat->say(rich("%s", text), Tone::info); }

// ---- People

void ClientCommands::_mute(const std::string& command, const std::string& nick, bool on) {
    if (nick.empty()) return _answer(tr("Usage: %s <nick>", command));
    if (is_own_nick(nick)) return _answer(tr("You can't mute yourself."));
    if (_main.chat->is_muted(nick) == on)
        return _answer(on ? tr("%s is already muted.", nick) : tr("%s isn't muted.", nick));
    _main.chat->set_muted(nick, on);
}
void ClientCommands::_befriend(const std::string& nick) {
    if (nick.empty())
        return _answer(tr("Usage: /friend <nick> - adds them, or removes them if they are already a friend."));
    if (is_own_nick(nick)) return _answer(tr("You can't add yourself."));
    _main.friends->set(nick, !_main.friends->has(nick));
}
void ClientCommands::print_friends() {
    if (this_player().friend_nicks.empty())
        return _answer(tr("No friends yet. Add one with /friend <nick>, or from their profile card."));
    const auto rows = _main.people->friend_rows->rows();
    const auto online = std::count_if(rows.begin(), rows.end(), [](auto& row) { return row.online; });
    _answer(tr("Friends: %d online of %d", int(online), int(rows.size())));
    for (const auto& row : rows) _answer(fmt("%s %s - %s", row.online ? "●" : "○", plain_text(row.nick), row.where));
}
void ClientCommands::print_session() {
    const auto& now = _main.round->session;
    if (now.games == 0) return _answer(tr("No games finished this session yet."));
    _answer(tr("This session: %d games, %d won (%d%%), %.1f PPM average, %d lines.", now.games, now.wins,
        100. * now.wins / now.games, now.ppm_sum / now.games, now.lines));
}

// ---- Rooms

static Markup note(std::string_view text) { return rich("[color=#8be9fd]* %s[/color]", std::string(text)); }

void ClientCommands::print_rooms() {
    if (!Net->is_connected_to_server()) return _main.chat->say(note("Not connected to a server."));
    std::vector<Channel> rooms = Net->channels;
    if (rooms.empty()) {
        _rooms_print_pending = true;
        Net->request_channels();
        return _main.chat->say(note("Asking the server for its rooms…"));
    }
    std::stable_sort(rooms.begin(), rooms.end(), [](auto& a, auto& b) { return a.cur > b.cur; });
    _main.chat->say(note(tr("Rooms on this server (%d):", int(rooms.size()))));
    for (const Channel& room : rooms) {
        const bool here = same_room(room.name, Net->current_channel);
        const std::string state = here             ? tr("you are here")
                                : room.status != 0 ? tr("in game")
                                : room.cur > 0     ? tr("waiting")
                                                   : "";
        _main.chat->say(rich("  [color=#bd93f9]#%s[/color]  [color=#c0c0d0]%d/%d%s[/color]", room.name, room.cur,
            room.max, state.empty() ? "" : "  ·  " + state));
    }
}
bool ClientCommands::main_lobby_known() {
    return Net->is_native() && !Net->is_builtin_server
        && std::any_of(
            Net->channels.begin(), Net->channels.end(), [](auto& room) { return room_key(room.name) == "lobby"; });
}
void ClientCommands::go_main_lobby() {
    if (!main_lobby_known()) return _main.chat->say(note("There's no main lobby to go to on this server."));
    if (room_key(Net->current_channel) == "lobby") return _main.chat->say(note("You're already in the main lobby."));
    _main.people->quick_play->cancel_queue();
    _main.channel_list->join("lobby");
    _main.screens->show_room();
}
