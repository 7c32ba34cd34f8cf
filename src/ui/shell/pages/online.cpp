#include "base/clock.h"
#include "core/room_name.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/friends.h"
#include "ui/people/friend_rows.h"
#include "ui/people/people.h"
#include "ui/shell/pages.h"
#include "ui/shell/pages/in_parts.h"
#include "ui/shell/pages/person.h"
#include <set>

namespace {

struct Person {   // all that a row shows
    std::string id{}, nick{}, room{}, host{}, kind{}, server{};
    int port = 0;
    // ours: the player is on our server
    bool ours = false, here = false, you = false, befriended = false, playing = false, watching = false, full = false;
    bool operator==(const Person&) const = default;
};
struct ServerPart {
    std::string id{}, title{};   // empty title: there is only one server
    bool operator==(const ServerPart&) const = default;
};

bool is_ours(const Presence::Server& server) {
    return Net->is_connected_to_server() && lower(server.host) == lower(Net->last_host)
        && server.port == Net->last_port;
}

class OnlinePage : public Page {
public:
    explicit OnlinePage(Shell& shell) : Page(shell) {
        fresh = {"Refreshing players…", [this] { _ask(); }};
    }
    Control* build(Control& head, Control& body) override;

private:
    std::vector<Person> _read() const;
    std::vector<ServerPart> _servers();
    bool _shows(const Person&) const;
    Control& _add_person(Control& to, const Person&, bool alone);
    void _join(const Person&), _ask();

    std::vector<Person> _last;   // as the page shows them
    Shared<std::vector<Person>> _people{
        this, changed, [this] { return _last = shell.is_aimed_at() ? in_old_places(_last, _read()) : _read(); }};
    ListFilter _filter;
    InParts _parts{shell};
    Wait _asked;             // runs while the button says REFRESHING
    int64_t _asked_at = 0;   // `Presence::at` when the player asked
};

// The servers that the site knows, and our own server if it is not among them
std::vector<Presence::Server> known_servers(const MainScreen& main) {
    std::vector<Presence::Server> servers = main.friends->presence.servers;
    if (!Net->is_connected_to_server() || std::any_of(servers.begin(), servers.end(), is_ours)) return servers;
    Presence::Server own{
        .host = Net->last_host, .name = Net->last_host, .port = Net->last_port, .rooms = Net->channels};
    std::set<std::string> listed;
    const auto add = [&](const std::string& raw, const std::string& room, bool watching = false) {
        const std::string nick = trim(plain_text(raw));
        if (!nick.empty() && listed.insert(person_key(nick)).second) own.players.push_back({nick, room, watching});
    };
    for (const auto& [seat, player] : Net->server_table().players)
        if (!Net->is_cpu(seat)) add(player.nick, Net->current_channel);
    for (const std::string& nick : Net->spectators) add(nick, Net->current_channel, true);
    for (const auto& [nick, room] : Net->sittings()) add(nick, room);
    servers.push_back(std::move(own));
    return servers;
}

// The people, sorted by server: ours first, then by name. On each server friends come first, then people in full rooms.
std::vector<Person> OnlinePage::_read() const {
    using Place = std::tuple<bool, std::string, bool, bool, int, std::string, std::string>;
    std::vector<std::pair<Place, Person>> all;
    for (const Presence::Server& server : known_servers(main)) {
        const bool ours = is_ours(server);
        std::map<std::string, const Channel*> rooms;
        std::map<std::string, int> crowds;
        for (const Channel& room : server.rooms) rooms[room_key(room.name)] = &room;
        for (const Presence::Player& player : server.players) ++crowds[room_key(player.room)];
        for (const Presence::Player& player : server.players) {
            const std::string room = room_key(player.room), nick = person_key(player.nick);
            const auto known = rooms.find(room);
            const Channel there = known == rooms.end() ? Channel() : *known->second;
            const bool you = ours && is_own_nick(player.nick), befriended = !you && main.friends->has(player.nick);
            all.push_back({{!ours, lower(server.name), !befriended, room.empty(), -crowds[room], room, nick},
                {.id = fmt("%s:%d %s", server.host, server.port, player.nick),
                    .nick = player.nick,
                    .room = room_name(player.room),
                    .host = server.host,
                    .kind = server.kind,
                    .server = server.name,
                    .port = server.port,
                    .ours = ours,
                    // A game that we host ourselves has a single room without a name
                    .here = ours && room == room_key(Net->current_channel) && (!room.empty() || Net->is_builtin_server),
                    .you = you,
                    .befriended = befriended,
                    .playing = there.status != 0,
                    .watching = player.watching,
                    .full = there.max > 0 && there.cur >= there.max}});
        }
    }
    std::stable_sort(all.begin(), all.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    std::vector<Person> people;
    for (auto& [place, one] : all) people.push_back(std::move(one));
    return people;
}
bool OnlinePage::_shows(const Person& one) const {
    if (_filter.chip == "friends" && !one.befriended) return false;
    if (_filter.chip == "ingame" && !one.playing) return false;
    return _filter.finds({one.nick, one.room, ChannelCards::display_name(one.room), one.server});
}
std::vector<ServerPart> OnlinePage::_servers() {
    std::vector<ServerPart> servers;
    for (const Person& one : _people())
        if (_shows(one) && (servers.empty() || servers.back().id != one.server))
            servers.push_back({one.server, upper(one.server)});
    if (servers.size() == 1) servers[0].title.clear();
    return servers;
}

void OnlinePage::_ask() {
    _asked_at = main.friends->presence.at;
    _asked = after_ms(this, 3000, [this] { shell.refresh(); });
    main.friends->ask_feed();
    if (Net->is_connected_to_server()) Net->request_channel_users();
    shell.refresh();
}

std::string age(const MainScreen& main) {
    const int seconds = int(std::max(0., unix_time() - double(main.friends->presence.at)));
    return main.friends->presence.at == 0 ? tr("Updates every 30 seconds while this page is open.")
         : seconds < 60 ? tr("Updated %ds ago. Updates every 30 seconds while this page is open.", seconds)
                        : tr("Updated %dm ago. Updates every 30 seconds while this page is open.", seconds / 60);
}

Control* OnlinePage::build(Control& head, Control& body) {
    _parts.begin();
    _last.clear();
    ask_who_is_where(body, shell);
    auto& line = add_head(head, [this] { return _people().empty() ? "" : tr("%d playing", int(_people().size())); });
    auto& again = row_button(line, Text());
    again.name = "again";
    again.set_tooltip("Ask who is on again, now");
    follow(
        again, [this] { return _asked.running() && _asked_at == main.friends->presence.at; },
        [&again](bool asked) {
            again.set_text(asked ? Text("REFRESHING…") : Text("REFRESH"));
            again.set_disabled(asked);
        });
    again.pressed.connect(this, [this] { _ask(); });
    auto& filter = add_filter(
        head, _filter, [] { return std::vector<Chip>{{"friends", tr("FRIENDS")}, {"ingame", tr("IN A GAME")}}; },
        "Find a player or room…");
    show_while(filter, [this] { return !_people().empty(); });

    auto& list = body.add<Column>(12);
    fill_live(
        list, [this] { return _servers(); },
        [this](Control& to, const ServerPart& server) -> Control& {
            auto& part = to.add<Column>(8);
            if (!server.title.empty()) add_caption(part, server.title);
            add_list(
                part,
                [this, name = server.id] {
                    std::vector<Person> here;
                    for (const Person& one : _people())
                        if (one.server == name && _shows(one)) here.push_back(one);
                    return _parts.of(std::move(here));
                },
                [this, alone = server.title.empty()](
                    Control& to, const Person& one) -> Control& { return _add_person(to, one, alone); });
            return part;
        });
    add_live(
        body, [this] { return std::tuple(int(_people().size()), _servers().empty(), Net->is_connected_to_server()); },
        [this](Control& to, const auto& now) {
            const auto [all, none, connected] = now;
            if (!none) return;
            Control& note = add_note(to, all == 0 ? tr("Nobody is listed right now.")
                                                  : tr("Nobody matches that. Clear the filter to see all %d.", all));
            if (all == 0 && !connected) add_way_to_servers(note, shell);
        });
    auto& foot = add_caption(body, Text());
    follow(foot, [this] { return age(main); }, [&foot](const std::string& text) { foot.set_text(text); });
    return nullptr;
}

// alone: no caption names the server, so the row does
Control& OnlinePage::_add_person(Control& to, const Person& one, bool alone) {
    auto& row = add_row(to, one.you);
    auto& line = row.add<Row>(12);
    line.add<ChatAvatar>(one.nick, 34.f).place(Align::center, Align::center);
    auto& words = text_column(line);
    auto& first = words.add<Row>(8);
    Ink ink = strong_ink(15);
    ink.color = one.you        ? legible(Palette->NEON_CYAN, Palette->BG_PANEL)
              : one.befriended ? legible(Palette->NEON_PINK, Palette->BG_PANEL)
                               : Palette->TEXT_BRIGHT;
    add_name(first, shell, one.nick, ink);
    if (one.befriended && !shell.shape().narrow)   // on narrow windows only the name's colour marks friends
        add_pill(first, "FRIEND", Palette->NEON_PINK);
    std::string place = !one.room.empty() ? ChannelCards::display_name(one.room)
                      : one.here          ? ChannelCards::own_room()
                                          : tr("in the lobby");
    if (!one.room.empty() && (one.watching || one.playing))
        place += "  ·  " + (one.watching ? tr("watching") : tr("in a game"));
    if (alone && !one.server.empty()) place += "  ·  " + tr("on %s", one.server);
    words.add<Label>(place, quiet_ink(13)).set_overflow(Overflow::cut);

    if (one.you || one.here) line.add<Label>(one.you ? Text("YOU") : Text("IN YOUR ROOM"), quiet_ink(13));
    else if (!one.room.empty() || !one.ours) {
        auto& join = row_button(line, one.full ? Text("FULL") : Text("JOIN"), !one.full);
        join.name = "join " + one.nick;
        join.set_disabled(one.full);
        const std::string to_there =
            one.room.empty() ? tr("Connect to %s", one.server) : tr("Go to %s", ChannelCards::display_name(one.room));
        join.set_tooltip(one.full ? tr("That room has no free seat.")
                                  : to_there + (one.ours ? "" : "\n" + tr("Switches to %s", one.server)));
        join.pressed.connect(&row, [this, one] { _join(one); });
    }
    return row;
}
void OnlinePage::_join(const Person& one) {
    main.people->friend_rows->join(
        {.nick = one.nick, .host = one.host, .port = one.port, .kind = one.kind, .chan = one.room, .online = true},
        false);
}

}

std::unique_ptr<Page> online_page(Shell& shell) { return std::make_unique<OnlinePage>(shell); }
