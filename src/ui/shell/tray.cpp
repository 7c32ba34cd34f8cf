#include "ui/shell/tray.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/window.h"
#include "ui/connect/connection.h"
#include "ui/connect/identify.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/kit/kit.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/pm_convos.h"
#include "ui/people/friend_rows.h"
#include "ui/people/people.h"
#include "ui/shell/kit.h"
#include "ui/shell/shell.h"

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
    words.add<Label>(!connected ? Text("Not connected") : Net->nick_identified ? Text("Registered name") : Text("Unregistered name"), quiet_ink(13));

    const auto add = [&tray](MenuRow row) { add_menu_row(tray, std::move(row)); };
    const auto go = [&shell](const char* page) { return [&shell, page] { shell.go(page); }; };
    add_line(column);
    add({.text = "Profile", .act = go("career")});
    if (connected && !Net->nick_identified)
        add({.text = Net->nick_registered ? Text("Identify your name") : Text("Register your name"), .act = [&main] { main.identify->open_dialog(); }});
    add_line(column);
    const int news = main.toasts->inbox_unread;
    add({.text = "Inbox", .value = news > 0 ? tr("%d new", news) : "", .act = go("inbox")});
    if (const int unread = main.pm_convos->unread(); unread > 0)
        add({.text = unread == 1 ? tr("%d new message", unread) : tr("%d new messages", unread), .act = go("lobby")});
    const auto rows = main.people->friend_rows->rows();
    const auto friends = std::count_if(rows.begin(), rows.end(), [](const auto& row) { return row.online; });
    const int online = main.friends->presence.online;
    add({.text = "Friends", .value = friends > 0 ? tr("%d online", friends) : "", .act = go("friends")});
    add({.text = "Who's online", .value = online > 0 ? tr("%d playing", online) : "", .act = go("online")});
    add_line(column);
    add({.text = "Classic view", .act = [&main] {
        Settings->shell_ui = false;
        Settings->save_settings();
        main.screens->show_front();
    }});
    if (connected) add({.text = "Disconnect", .act = [&main] { main.connection->leave(); }, .warns = true});
    add({.text = "Exit Zelvarin", .act = [] { quit(); }, .warns = true});
}
