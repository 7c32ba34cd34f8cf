#include "ui/records/records.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "ui/connect/channel_list.h"
#include "ui/connect/connect_screen.h"
#include "ui/connect/connection.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/taskbar_flash.h"
#include "ui/frame/toasts.h"
#include "ui/kit/popups.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/pm_convos.h"
#include "ui/play/room_controls.h"
#include "ui/play/round_flow.h"
#include "ui/records/achievements.h"
#include "ui/records/auto_ready.h"
#include "ui/records/career.h"
#include "ui/records/challenge_prompt.h"
#include "ui/records/challenges.h"
#include "ui/records/friend_rows.h"
#include "ui/records/name_prompts.h"
#include "ui/records/playtime.h"
#include "ui/records/profile_card.h"
#include "ui/records/quick_play.h"
#include "ui/records/ranks.h"
#include "ui/records/replays.h"
#include "ui/records/rivals.h"
#include "ui/records/room_records.h"
#include "ui/records/surroundings.h"
#include "ui/solo/solo_start.h"

Records::Records(MainScreen& main) {
    _connect(main);
    const auto all = [](auto&... parts) { ((parts = std::make_unique<typename std::decay_t<decltype(parts)>::element_type>()), ...); };
    all(ratings, rooms, playtime, rivals, achievements, career, player_page, ladders, quick_play, auto_ready, friend_rows, challenges);
    challenge_prompt = std::make_unique<ChallengePrompt>(*main.popups, *challenges);
    name_prompts = std::make_unique<NamePrompts>(*main.popups);
    profile_card = std::make_unique<ProfileCard>(*main.popups, *challenges);
    replays = std::make_unique<Replays>(main);

    achievements->remind();
    name_prompts->person_changed.connect(career.get(), &Career::nick_changed);
    friend_rows->join_elsewhere.connect(quick_play.get(), &QuickPlay::join_friend);
}
Records::~Records() { around = {}; }

void Records::_connect(MainScreen& main) {
    around.notice = [&main](auto&&... what) { main.toasts->notice(what...); };
    around.achievement = [&main](auto&&... what) { main.toasts->achievement(what...); };
    around.ritual_nudge = [&main](int days) { main.toasts->ritual_nudge(days); };
    around.status = [&main](const std::string& text) { main.toasts->show_toast(rich("%s", text), Palette->TEXT_DIM); };
    around.chat_line = [&main](const std::string& text) { main.chat->say(rich("%s", text)); };

    around.connect = [&main](const std::string& host, int port, const std::string& mode) { main.connection->connect(host, port, mode); };
    around.join_after_login = [&main](const std::string& room, bool watch) { main.connection->join_after_login(room, watch); };
    around.join_room = [&main](const std::string& room) { main.channel_list->join(room); };
    around.ask_for_server = [&main] { main.connect_screen->open_connect_dialog(); };
    around.play_cpu = [&main] { main.solo->start_cpu_game(Settings->solo_bots, true); };
    around.show_room = [&main] { main.screens->show_room(); };
    around.flash_taskbar = [&main] { main.taskbar->flash(); };
    around.open_chat = [&main](const std::string& nick) { main.pm_convos->open(nick); };
    around.set_friend = [&main](const std::string& nick, bool on) { main.friends->set(nick, on); };
    around.set_muted = [&main](const std::string& nick, bool on) { main.chat->set_muted(nick, on); };

    around.in_round = [&main] { return main.round->in_progress; };
    around.watch_mode = [&main] { return main.round->watch_mode; };
    around.shell_is_front = [] { return shell_is_front(); };
    around.is_moderator = [&main] { return main.room_controls->is_moderator(); };
    around.is_muted = [&main](const std::string& nick) { return main.chat->is_muted(nick); };
    around.session = [&main] {
        const auto& now = main.round->session;
        return Surroundings::Session{now.games, now.wins, now.quad_games, now.lines, now.ppm_sum};
    };
    around.nick_color = [](const std::string& nick) { return std::string(nick_color(nick)); };
    around.add_avatar = [](Control& to, const std::string& nick, float side) { to.add<ChatAvatar>(nick, side).place(Align::start, Align::center); };
    around.friends = [] {
        std::map<std::string, std::string> friends;
        for (const std::string& nick : Settings->friend_nicks) friends[Protocol::name_key(nick)] = nick;
        return friends;
    };

    Net->player_away.connect(this, [this](int seat, bool on) {
        if (on) _away.insert(seat);
        else _away.erase(seat);
    });
    Net->player_left.connect(this, [this](int seat) { _away.erase(seat); });
    Net->disconnected.connect(this, [this] { _away.clear(); });
    around.is_away = [this](int seat) { return _away.contains(seat); };
}
