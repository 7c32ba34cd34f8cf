#include "ui/shell/status_bar.h"
#include "base/clock.h"
#include "core/maker.h"
#include "core/room_name.h"
#include "core/this_player.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_cards.h"
#include "ui/connect/connection.h"
#include "ui/fight/pugilox.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/server_links.h"
#include "ui/frame/toasts.h"
#include "ui/kit/kit.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/client_commands.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/pm_convos.h"
#include "ui/people/people.h"
#include "ui/people/quick_play.h"
#include "ui/shell/kit.h"
#include "ui/shell/pages.h"
#include "ui/shell/rail.h"
#include "ui/shell/shell.h"
#include "ui/shell/tray.h"

namespace {

// ---- The present page, and the way back

struct Crumb {
    std::string text, path{};   // without a path: the present page
    enum { page, to_main_lobby, leave } kind = page;
    bool operator==(const Crumb&) const = default;
};
std::vector<Crumb> crumbs_of(const Shell& shell) {
    const PageKind& kind = page_kind(shell.at());
    if (kind.key == "lobby" && Net->in_room()) {
        const bool elsewhere = ClientCommands::main_lobby_known() && room_key(Net->current_channel) != "lobby";
        std::vector<Crumb> crumbs{elsewhere ? Crumb{"‹ " + tr("LOBBY"), {}, Crumb::to_main_lobby}
                                            : Crumb{"‹ " + tr("LEAVE"), {}, Crumb::leave}};
        // In small windows only the page's head names the room
        if (!shell.shape().stacked && !shell.shape().rail_below) crumbs.push_back({upper(ChannelCards::own_room())});
        return crumbs;
    }
    const size_t stroke = shell.at().find('/');
    const bool about_somebody = kind.key == "who" && stroke != std::string::npos;
    const std::string up = shell.up(), title = about_somebody ? upper(shell.at().substr(stroke + 1)) : shell.title();
    const Crumb back{"‹ " + tr(page_kind(up).title), up};
    if (shell.shape().rail_below && !up.empty()) return {back};   // the page's head shows the title
    std::vector<Crumb> crumbs;
    if (const std::string from = shell.jumped_from(); !from.empty())
        crumbs.push_back({"‹ " + tr(page_kind(from).title), from});
    if (kind.parent == "<") crumbs.push_back(back);
    else if (!kind.parent.empty()) {
        const PageKind& parent = page_kind(kind.parent);
        crumbs.push_back({tr(parent.title), std::string(parent.key)});
    }
    if (kind.parent.empty() && title != tr(kind.title)) crumbs.push_back({tr(kind.title), std::string(kind.key)});
    crumbs.push_back({title});
    return crumbs;
}
void add_crumb(Control& to, Shell& shell, const Crumb& crumb) {
    const bool here = crumb.path.empty() && crumb.kind == Crumb::page;
    if (here) {
        auto& label = to.add<Label>(crumb.text, strong_ink(14));
        label.set_overflow(Overflow::cut);
        return label.expand();
    }
    auto& link = flat_button(to, crumb.text,
        crumb.text.starts_with("‹") ? legible(Palette->NEON_CYAN, Palette->BG_PANEL) : quiet_color(), 14);
    if (shell.shape().rail_below) {   // phones have little room, and some languages long words
        link.set_overflow(Overflow::cut);
        link.set_align(Align::start);
        link.expand();
    }
    link.pressed.connect(&shell, [&shell, crumb] {
        if (crumb.kind == Crumb::leave) shell.main.connection->ask_to_leave();
        else if (crumb.kind == Crumb::to_main_lobby) shell.main.chat_composer->commands->go_main_lobby();
        else crumb.path == shell.up() ? shell.go_up() : shell.go(crumb.path);
    });
}

// ---- The queue for a game

struct Queue {
    std::string room{};
    int waited = 0, left = -1;   // in seconds; left: until a CPU fighter takes the free seat; -1: none will
    bool fight = false;
    bool operator==(const Queue&) const = default;
};
std::optional<Queue> queue_now(const MainScreen& main) {
    if (const auto& fight = main.pugilox->wait.now())
        return Queue{fight->room, int((now_ms() - fight->since_ms) / 1000),
            fight->until_ms < 0 ? -1 : int(std::max<int64_t>(0, fight->until_ms - now_ms() + 999) / 1000), true};
    if (const auto queue = main.people->quick_play->queue()) return Queue{queue->room, queue->waited};
    return {};
}
void show_queue(Control& to, Shell& shell, const std::optional<Queue>& queue) {
    if (!queue) return;
    auto& row = to.add<Row>(4);
    every_ms(&row, 1000, [&shell] { shell.refresh(); });
    std::string tip = queue->room.empty() ? tr("Looking for a game")
                                          : tr("Looking for a game in %s", ChannelCards::display_name(queue->room));
    if (queue->left >= 0)
        tip += "\n" + tr("If no opponent is found in %d:%02d, a CPU match starts.", queue->left / 60, queue->left % 60);
    Look look = padded(small_look(), {10, 4, 10, 4}, 12);
    look.normal.text = warn_color();
    auto& time = row.add<Button>(tr("QUEUED %d:%02d", queue->waited / 60, queue->waited % 60));
    time.name = "queued";
    time.set_look(look);
    time.set_tooltip(tip);
    time.pressed.connect(&time, [&shell, fight = queue->fight] {
        shell.go("lobby");
        if (fight) shell.main.pugilox->wait.show();
    });
    look.normal.text = legible(Palette->NEON_MAGENTA, Palette->BG_PANEL);
    auto& stop = row.add<Button>(shell.shape().stacked ? std::string("✕") : tr("CANCEL"));
    stop.name = "stop waiting";
    stop.set_look(look);
    stop.set_tooltip("Stop looking for a game");
    stop.pressed.connect(&stop, [&shell, fight = queue->fight] {
        fight ? shell.main.pugilox->wait.cancel() : shell.main.people->quick_play->stop_looking();
    });
    for (Control* button : row.children()) button->set_min_size({0, 28});
}

// ---- Players online, and the connection

// True on upright phones, where the other parts of the bar leave as much room as possible to the way back
bool is_tight(const Shell& shell) { return shell.shape().stacked && scene.size().x < 480; }

struct Line {
    std::string text, tip;
    Color dot;
    bool lost = false;   // the site didn't answer, and a press asks again
    bool operator==(const Line&) const = default;
};
Line line_now(const Shell& shell) {
    const MainScreen& main = shell.main;
    const Presence& presence = main.friends->presence;
    const int ms = Net->latency_ms;
    const bool connected = Net->is_connected_to_server();
    if (main.connection->under_way()) return {main.connection->status, {}, warn_color()};
    if (!connected && presence.offline)
        return {tr("Offline"), tr("Can't reach %s. Press to try again.", site_host()), Palette->NEON_MAGENTA, true};
    const std::string host = connected ? Net->last_host : main.links->home_server().host;
    const bool brief = shell.shape().narrow || (is_tight(shell) && !shell.up().empty());
    std::string text = presence.online > 0 ? brief ? std::to_string(presence.online) : tr("%d online", presence.online)
                     : connected           ? host
                     : brief               ? ""   // the dot's colour is enough
                                           : tr("Not connected");
    std::string tip = connected    ? tr("Connected to %s", host)
                    : host.empty() ? tr("Not connected")
                                   : tr("Not connected. Quick Match connects to %s.", host);
    if (connected && ms >= 0) {
        if (!shell.shape().stacked) text += fmt("  ·  %d ms", ms);
        tip += "\n"
             + (ms < 80     ? tr("Ping: %d ms (good)", ms)
                 : ms < 160 ? tr("Ping: %d ms (fair)", ms)
                            : tr("Ping: %d ms (poor)", ms));
    }
    tip += "\n" + (is_browser() ? tr("Press for who is online") : tr("Press to see or change the server"));
    return {text, tip, !connected ? Palette->TEXT_DIM : ms < 160 ? good_color() : warn_color()};
}
Box dot_box(Color c, float side) {
    return {.fill = c, .glow = c.alpha(0.5f * c.a), .radius = side / 2, .glow_size = 4};
}
Panel& add_dot(Control& to, Color c, float side) {
    auto& dot = to.add<Panel>(dot_box(c, side));
    dot.set_pointer(Pointer::ignore);
    dot.set_min_size({side, side});
    dot.place(Align::center, Align::center);
    return dot;
}
void add_line_pill(Control& to, Shell& shell) {
    auto& pill = to.add<Button>();
    pill.name = "line";
    pill.set_look(padded(row_look(), {10, 6, 10, 6}));
    pill.pressed.connect(&shell, [&shell] {
        if (line_now(shell).lost) shell.main.friends->ask_feed();
        else shell.go(is_browser() ? "online" : "servers");
    });
    auto& row = pill.add<Row>(8);
    auto& dot = add_dot(row, CLEAR, 8);
    auto& words = row.add<Label>(Text(), quiet_ink(13));
    press_through(pill);
    const float widest = shell.shape().narrow ? 40 : shell.shape().stacked ? 134 : 254;
    follow(
        pill, shell.changed, [&shell] { return line_now(shell); },
        [&, widest](const Line& line) {
            words.set_text(line.text);
            const bool fits = quiet_ink(13).font.width(line.text, 14) <= widest;
            words.set_overflow(fits ? Overflow::grow : Overflow::cut);
            words.set_min_size({fits ? 0 : widest, 0});
            dot.set_box(dot_box(line.dot, 8));
            pill.set_tooltip(line.tip);
        });
    if (!shell.shape().stacked) return;
    follow(   // in upright windows the queue takes this place
        pill, shell.changed, [&shell] { return !queue_now(shell.main); }, [&pill](bool on) { pill.set_visible(on); });
}

// ---- The player's name

void show_player(Control& to, Shell& shell, const std::string& nick, bool unread) {
    auto& pill = to.add<Button>();
    pill.name = "player";
    pill.set_look(padded(small_look(), {4, 3, shell.shape().narrow ? 4.f : 13.f, 3}, 17));
    pill.set_tooltip("You: profile, inbox, friends");
    auto& row = pill.add<Row>(8);
    auto& face = row.add();
    face.add<ChatAvatar>(nick, 26.f);
    if (unread) {
        auto& dot = add_dot(face, Palette->NEON_PINK, 9);
        dot.place(Align::end, Align::start);
    }
    if (!shell.shape().narrow) {
        auto& name = row.add<Label>(nick, strong_ink(14));
        name.set_overflow(Overflow::cut);
        name.set_min_size({std::min(strong_ink(14).font.width(nick, 14) + 2, shell.shape().stacked ? 90.f : 160.f), 0});
    }
    press_through(pill);
    pill.pressed.connect(&pill, [&shell, &pill] { open_tray(shell, pill); });
}

}

void add_status_bar(Control& to, Shell& shell) {
    auto& bar = to.add<Panel>(Box{.fill = Palette->BG_PANEL.alpha(classic_chrome() ? 1 : 0.78f),
        .edge = Palette->TEXT_DIM.alpha(0.22f),
        .border = {0, 0, 0, 1},
        .inner = {8, 5, 10, 5}});
    bar.set_min_size({0, 46});
    bar.set_focus_group();
    auto& groups = bar.add<Row>(8);
    auto& left = groups.add<Row>(8);
    left.expand();
    auto& toggle = left.add<Button>();
    toggle.name = "rail_toggle";
    toggle.set_look(small_look());
    toggle.set_min_size({44, 34});
    toggle.set_tooltip("Show or hide the navigation bar");
    set_sign(toggle, "menu", 20);
    toggle.pressed.connect(&shell, [&shell] { shell.rail()->set_open(!shell.rail()->open()); });
    auto& place = add_live(
        left, shell.changed, [&shell] { return crumbs_of(shell); },
        [&shell](Control& to, const std::vector<Crumb>& crumbs) {
            auto& row = to.add<Row>(2);
            row.place(Align::fill, Align::center);
            for (size_t i = 0; i < crumbs.size(); ++i) {
                if (i > 0)
                    row.add<Label>(std::string(crumbs[i - 1].text.starts_with("‹") ? "" : "›"), quiet_ink(14))
                        .set_margin({0, 0, 6, 0});
                add_crumb(row, shell, crumbs[i]);
            }
        });
    place.expand();
    auto& middle = groups.add<Row>(10);
    add_line_pill(middle, shell);
    add_live(
        middle, shell.changed, [&shell] { return queue_now(shell.main); },
        [&shell](Control& to, const auto& queue) { show_queue(to, shell, queue); });
    auto& right = groups.add();
    if (!is_tight(shell)) right.expand();   // as wide as the left part, which centres the middle part
    auto& player = add_live(
        right, shell.changed,
        [&shell] {
            return std::pair(
                trim(this_player().nick), shell.main.toasts->inbox_unread + shell.main.pm_convos->unread() > 0);
        },
        [&shell](Control& to, const auto& now) {
            show_player(to, shell, now.first.empty() ? tr("Guest") : now.first, now.second);
        });
    player.place(Align::end, Align::center);
}
