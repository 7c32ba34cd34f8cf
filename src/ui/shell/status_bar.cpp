#include "ui/shell/status_bar.h"
#include "core/maker.h"
#include "core/settings.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/connect/connection.h"
#include "ui/frame/main_screen.h"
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

// ---- Where one is

struct Crumb {
    std::string text, path{};                      // no path: one is there
    enum { page, to_main_lobby, leave } kind = page;
    bool operator==(const Crumb&) const = default;
};
std::vector<Crumb> crumbs_of(const Shell& shell) {
    const PageKind& kind = page_kind(shell.at());
    if (kind.key == "lobby" && !Net->current_channel.empty() && Net->is_connected_to_server()) {
        const bool main_lobby = lower(Net->current_channel) == "lobby" || Net->channels.empty();
        std::vector<Crumb> crumbs{main_lobby ? Crumb{"‹ " + tr("LEAVE"), {}, Crumb::leave} : Crumb{"‹ " + tr("LOBBY"), {}, Crumb::to_main_lobby}};
        if (!shell.shape().stacked) crumbs.push_back({upper(ChannelCards::display_name(Net->current_channel))});   // its head tells it, too
        return crumbs;
    }
    const std::string up = shell.up(), title = shell.title();
    const Crumb back{"‹ " + tr(page_kind(up).title), up};
    if (shell.shape().rail_below && !up.empty()) return {back};    // the page's head has the rest
    std::vector<Crumb> crumbs;
    if (kind.parent == "<") crumbs.push_back(back);
    else if (!kind.parent.empty()) crumbs.push_back({tr(page_kind(kind.parent).title), std::string(kind.parent)});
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
    auto& link = flat_button(to, crumb.text, crumb.text.starts_with("‹") ? legible(Palette->NEON_CYAN, Palette->BG_PANEL) : quiet_color(), 14);
    link.pressed.connect(&shell, [&shell, crumb] {
        if (crumb.kind == Crumb::leave) shell.main.connection->leave();
        else if (crumb.kind == Crumb::to_main_lobby) shell.main.chat_composer->commands->go_main_lobby();
        else crumb.path == shell.up() ? shell.go_up() : shell.go(crumb.path);
    });
}

// ---- Who is online

struct Line {
    std::string text, tip;
    Color dot;
    bool operator==(const Line&) const = default;
};
Line line_now(const MainScreen& main, bool narrow) {
    const int online = main.friends->presence.online, ms = Net->latency_ms;
    const bool connected = Net->is_connected_to_server();
    if (Net->get_state() == ConnState::CONNECTING) return {main.connection->status, {}, warn_color()};
    const std::string host = connected ? Net->last_host : maker_value("home_server");
    std::string text = online > 0 ? tr("%d online", online) : connected ? host : tr("Not connected"), tip = connected ? tr("Connected to %s", host) : tr("Not connected");
    if (connected && ms >= 0) {
        if (!narrow) text += fmt("  ·  %d ms", ms);
        tip += "\n" + (ms < 80 ? tr("Ping: %d ms (good)", ms) : ms < 160 ? tr("Ping: %d ms (fair)", ms) : tr("Ping: %d ms (poor)", ms));
    }
    return {text, tip, !connected ? Palette->TEXT_DIM : ms < 160 ? good_color() : warn_color()};
}
Box dot_box(Color c, float side) { return {.fill = c, .glow = c.alpha(0.5f * c.a), .radius = side / 2, .glow_size = 4}; }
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
    pill.pressed.connect(&shell, [&shell] { shell.go("online"); });
    auto& row = pill.add<Row>(8);
    auto& dot = add_dot(row, CLEAR, 8);
    auto& words = row.add<Label>(Text(), quiet_ink(13));
    press_through(pill);
    follow(pill, shell.changed, [&shell] { return line_now(shell.main, shell.shape().stacked); }, [&](const Line& line) {
        words.set_text(line.text);
        dot.set_box(dot_box(line.dot, 8));
        pill.set_tooltip(line.tip + "\n" + tr("Press for who is online"));
    });
}
void show_queue(Control& to, Shell& shell, const std::optional<std::pair<std::string, int>>& queue) {
    if (!queue) return;
    auto& pill = to.add<Panel>(pill_box(warn_color())).add<Row>(6);
    auto& time = pill.add<Label>(tr("QUEUED %d:%02d", queue->second / 60, queue->second % 60), strong_ink(13));
    time.set_tooltip(tr("Looking for a game in %s", ChannelCards::display_name(queue->first)));
    auto& stop = flat_button(pill, std::string("✕"), warn_color(), 13, "Stop looking for a game");
    stop.pressed.connect(&shell, [&shell] { shell.main.people->quick_play->cancel_queue(); });
}

// ---- Who one is

void show_player(Control& to, Shell& shell, const std::string& nick, bool unread) {
    auto& pill = to.add<Button>();
    pill.name = "player";
    pill.set_look(padded(small_look(), {4, 3, 13, 3}, 17));
    pill.set_tooltip("You: profile, inbox, friends");
    auto& row = pill.add<Row>(8);
    auto& face = row.add();
    face.add<ChatAvatar>(nick, 26.f);
    if (unread) {
        auto& dot = add_dot(face, Palette->NEON_PINK, 9);
        dot.place(Align::end, Align::start);
    }
    auto& name = row.add<Label>(nick, strong_ink(14));
    name.set_overflow(Overflow::cut);
    name.set_min_size({std::min(strong_ink(14).font.width(nick, 14) + 2, shell.shape().stacked ? 90.f : 160.f), 0});
    press_through(pill);
    pill.pressed.connect(&pill, [&shell, &pill] { open_tray(shell, pill); });
}

}

void add_status_bar(Control& to, Shell& shell) {
    auto& bar = to.add<Panel>(Box{.fill = Palette->BG_PANEL.alpha(0.78f), .edge = Palette->TEXT_DIM.alpha(0.22f), .border = {0, 0, 0, 1}, .inner = {8, 5, 10, 5}});
    bar.set_min_size({0, 46});
    auto& groups = bar.add<Row>(8);
    auto& left = groups.add<Row>(8);
    left.expand();
    auto& toggle = left.add<Button>();
    toggle.name = "rail_toggle";
    toggle.set_look(small_look());
    toggle.set_min_size({44, 34});
    toggle.set_tooltip("Show or hide the menu");
    set_sign(toggle, "menu", 20);
    toggle.pressed.connect(&shell, [&shell] { shell.rail()->set_open(!shell.rail()->open()); });
    auto& place = add_live(left, shell.changed, [&shell] { return crumbs_of(shell); }, [&shell](Control& to, const std::vector<Crumb>& crumbs) {
        auto& row = to.add<Row>(2);
        row.place(Align::fill, Align::center);
        for (size_t i = 0; i < crumbs.size(); ++i) {
            if (i > 0) row.add<Label>(std::string(crumbs[i - 1].text.starts_with("‹") ? "" : "›"), quiet_ink(14)).set_margin({0, 0, 6, 0});
            add_crumb(row, shell, crumbs[i]);
        }
    });
    place.expand();
    auto& middle = groups.add<Row>(10);
    add_line_pill(middle, shell);
    add_live(middle, shell.changed, [&shell]() -> std::optional<std::pair<std::string, int>> {
        if (const auto queue = shell.main.people->quick_play->queue()) return std::pair(queue->room, queue->waited);
        return {};
    }, [&shell](Control& to, const auto& queue) { show_queue(to, shell, queue); });
    auto& right = groups.add();
    right.expand();
    auto& player = add_live(right, shell.changed, [&shell] {
        return std::pair(trim(Settings->nick), shell.main.toasts->inbox_unread + shell.main.pm_convos->unread() > 0);
    }, [&shell](Control& to, const auto& now) { show_player(to, shell, now.first.empty() ? tr("Guest") : now.first, now.second); });
    player.place(Align::end, Align::center);
}
