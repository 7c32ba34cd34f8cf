#include "ui/shell/tray.h"
#include "base/utf8.h"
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

void open_tray(Shell& shell, Control& below) {
    MainScreen& main = shell.main;
    SmallWindow tray = open_beside(below, main);
    Column& column = tray.content;
    column.set_min_size({std::min(320.f, scene.size().x - 48), 0});

    auto& head = column.add<Row>(12);
    head.set_margin({4, 4, 4, 8});
    head.add<ChatAvatar>(Settings->nick, 46.f);
    auto& words = text_column(head);
    words.add<Label>(trim(Settings->nick), title_ink(18)).set_overflow(Overflow::cut);
    const bool connected = Net->is_connected_to_server();
    words
        .add<Label>(!connected             ? Text("Not connected")
                    : !Net->keeps_nicks()  ? Text(tr("Connected to %s", Net->last_host))
                    : Net->nick_identified ? Text("Registered name")
                                           : Text("Unregistered name"),
            quiet_ink(13))
        .set_overflow(Overflow::cut);

    const auto add = [&tray](MenuRow row) -> Button& { return add_menu_row(tray, std::move(row)); };
    const auto jump = [&shell](const char* page) { return [&shell, page] { shell.jump(page); }; };
    add_line(column);
    add({.text = "Profile", .act = jump("career")});
    if (connected && Net->keeps_nicks() && !Net->nick_identified)
        add({.text = Net->nick_registered ? Text("Identify your name") : Text("Register your name"),
            .act = [&main] { main.identify->open_dialog(); }});
    add_line(column);
    const int notices = main.toasts->inbox_unread;
    add({.text = "Inbox",
        .value = notices > 0                ? tr("%d new", notices)
               : main.toasts->inbox.empty() ? ""
                                            : std::to_string(main.toasts->inbox.size()),
        .act = jump("inbox"),
        .lit = notices > 0});
    if (const int unread = main.pm_convos->unread(); unread > 0)
        add({.text = unread == 1 ? tr("%d new message", unread) : tr("%d new messages", unread),
            .act = [&main] { main.pm_convos->open(main.pm_convos->unread_from()); }});
    const auto rows = main.people->friend_rows->rows();
    const auto friends = std::count_if(rows.begin(), rows.end(), [](const auto& row) { return row.online; });
    const int online = main.friends->presence.online;
    add({.text = "Friends", .value = friends > 0 ? tr("%d online", friends) : "", .act = jump("friends")})
        .set_tooltip(friends_tip(rows));
    add({.text = "Who's online", .value = online > 0 ? tr("%d playing", online) : "", .act = jump("online")});
    if (main.motd->there()) add({.text = "Message of the day", .act = [&main] { main.motd->read(); }});
    add_line(column);
    if (!is_browser()) {
        const std::string server = connected ? Net->last_host : main.links->home_server().host;
        add({.text = "Servers", .value = shortened(server, 23), .act = jump("servers")});
        add({.text = "Classic view",
                .act =
                    [&main] {
                        Settings->shell_ui = false;
                        Settings->save_settings();
                        main.screens->show_front();
                    }})
            .set_tooltip("The original menu");
    }
    if (connected)
        add({.text = "Disconnect", .act = [&main] { main.connection->ask_to_leave(); }, .warns = true})
            .set_tooltip("Leave this server");
    if (!is_browser())
        add({.text = "Exit Zelvarin", .act = [&main] { ask_to_exit(main); }, .warns = true})
            .set_tooltip("Close the game");
}
