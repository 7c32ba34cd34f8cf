#include "ui/shell/tray.h"
#include "base/utf8.h"
#include "core/maker.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/connect/connection.h"
#include "ui/connect/host_game.h"
#include "ui/connect/identify.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/server_links.h"
#include "ui/frame/toasts.h"
#include "ui/kit/kit.h"
#include "ui/kit/popups.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/motd.h"
#include "ui/lobby/pm_convos.h"
#include "ui/people/friend_rows.h"
#include "ui/people/people.h"
#include "ui/shell/kit.h"
#include "ui/shell/live.h"
#include "ui/shell/shell.h"

static void ask_to_exit(MainScreen& main) {
    std::string question = tr("Close the game?");
    if (Net->is_connected_to_server() && !Net->current_channel.empty())
        question += "\n" + tr("You will leave #%s.", Net->current_channel);
    if (main.host_game->running() && Net->server_table().players.size() > 1)
        question += "\n" + tr("Your game ends for everybody in it.");
    main.popups->ask("EXIT ZELVARIN", question, "EXIT", {&main, [] { quit(); }}, "CANCEL");
}
static std::string friends_tip(const std::vector<FriendRows::Row>& rows) {
    constexpr int MOST = 12;
    std::string names;
    int online = 0;
    for (const auto& row : rows)
        if (row.online && ++online <= MOST) names += "\n" + row.nick;
    if (online == 0) return tr("Your friends list");
    return tr("Online now:") + names + (online > MOST ? "\n" + tr("+%d more", online - MOST) : "");
}

namespace {
struct State {   // all that the menu's rows depend on
    bool connected = false, keeps_names = false, registered = false, identified = false, motd = false;
    int notices = 0, inbox = 0, messages = 0, friends = 0, online = 0;
    std::string nick{}, server{}, friends_tip{};
    bool operator==(const State&) const = default;
};
State state_of(const MainScreen& main) {
    const auto rows = main.people->friend_rows->rows();
    const bool connected = Net->is_connected_to_server();
    return {.connected = connected,
        .keeps_names = Net->keeps_nicks(),
        .registered = Net->nick_registered,
        .identified = Net->nick_identified,
        .motd = main.motd->there(),
        .notices = main.toasts->inbox_unread,
        .inbox = int(main.toasts->inbox.size()),
        .messages = main.pm_convos->unread(),
        .friends = int(std::count_if(rows.begin(), rows.end(), [](const auto& row) { return row.online; })),
        .online = main.friends->presence.online,
        .nick = trim(Settings->nick),
        .server = connected ? Net->last_host : main.links->home_server().host,
        .friends_tip = friends_tip(rows)};
}

void add_who(Control& to, const State& now) {
    auto& head = to.add<Row>(12);
    head.set_margin({4, 4, 4, 8});
    head.add<ChatAvatar>(now.nick, 46.f);
    auto& words = text_column(head);
    words.add<Label>(now.nick, title_ink(18)).set_overflow(Overflow::cut);
    words
        .add<Label>(!now.connected     ? Text("Not connected")
                    : !now.keeps_names ? Text(tr("Connected to %s", now.server))
                    : now.identified   ? Text("Registered name")
                                       : Text("Unregistered name"),
            quiet_ink(13))
        .set_overflow(Overflow::cut);
}
void add_news(SmallWindow tray, const State& now, Shell& shell) {
    MainScreen& main = shell.main;
    const auto jump = [&shell](const char* page) { return [&shell, page] { shell.jump(page); }; };
    add_menu_row(tray, {.text = "Inbox",
                           .value = now.notices > 0 ? tr("%d new", now.notices)
                                  : now.inbox == 0  ? ""
                                                    : std::to_string(now.inbox),
                           .act = jump("inbox"),
                           .lit = now.notices > 0});
    if (now.messages > 0)
        add_menu_row(tray, {.text = now.messages == 1 ? tr("%d new message", 1) : tr("%d new messages", now.messages),
                               .act = [&main] { main.pm_convos->open(main.pm_convos->unread_from()); }});
    add_menu_row(
        tray, {.text = "Friends", .value = now.friends > 0 ? tr("%d online", now.friends) : "", .act = jump("friends")})
        .set_tooltip(now.friends_tip);
    add_menu_row(tray,
        {.text = "Who's online", .value = now.online > 0 ? tr("%d playing", now.online) : "", .act = jump("online")});
    if (now.motd) add_menu_row(tray, {.text = "Message of the day", .act = [&main] { main.motd->read(); }});
}
void add_ways_out(SmallWindow tray, const State& now, Shell& shell) {
    MainScreen& main = shell.main;
    if (!is_browser()) {
        add_menu_row(
            tray, {.text = "Servers", .value = shortened(now.server, 23), .act = [&shell] { shell.jump("servers"); }});
        add_menu_row(tray, {.text = "Classic view",
                               .act =
                                   [&main] {
                                       Settings->shell_ui = false;
                                       Settings->save_settings();
                                       main.screens->show_front();
                                   }})
            .set_tooltip("The original menu");
    }
    if (now.connected)
        add_menu_row(tray, {.text = "Disconnect", .act = [&main] { main.connection->ask_to_leave(); }, .warns = true})
            .set_tooltip("Leave this server");
    if (!is_browser())
        add_menu_row(tray, {.text = "Exit Zelvarin", .act = [&main] { ask_to_exit(main); }, .warns = true})
            .set_tooltip("Close the game");
    else if (const std::string site = site_host(); !site.empty())
        add_menu_row(tray, {.text = tr("Back to %s", site), .act = [] { quit(); }, .warns = true});
}
}

void open_tray(Shell& shell, Control& below) {
    const SmallWindow tray = open_beside(below, shell.main);
    tray.content.set_min_size({std::min(320.f, scene.size().x - 48), 0});
    add_live(
        tray.content, shell.changed, [&shell] { return state_of(shell.main); },
        [&shell, &popup = tray.popup](Control& to, const State& now) {
            const SmallWindow rows{popup, to.add<Column>(4)};
            add_who(rows.content, now);
            add_line(rows.content);
            add_menu_row(rows, {.text = "Profile", .act = [&shell] { shell.jump("career"); }});
            if (now.connected && now.keeps_names && !now.identified)
                add_menu_row(rows, {.text = now.registered ? Text("Identify your name") : Text("Register your name"),
                                       .act = [&main = shell.main] { main.identify->open_dialog(); }});
            add_line(rows.content);
            add_news(rows, now, shell);
            add_line(rows.content);
            add_ways_out(rows, now, shell);
        });
}
