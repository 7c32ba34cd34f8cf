#include "ui/shell/pages/room_row.h"
#include "base/utf8.h"
#include "core/palette.h"
#include "core/room_kind.h"
#include "core/this_player.h"
#include "core/web_lite.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/server_links.h"
#include "ui/kit/kit.h"
#include "ui/lobby/chat_markup.h"
#include "ui/lobby/friends.h"
#include "ui/records/records.h"
#include "ui/records/room_records.h"
#include "ui/settings/options.h"
#include "ui/shell/kit.h"

// ---- The row's content

static bool has(const std::string& text, std::initializer_list<const char*> words) {
    return std::any_of(words.begin(), words.end(), [&text](const char* word) { return text.find(word) != text.npos; });
}
static std::string kind_of(const std::string& key, const std::string& description) {
    if (has(key, {"bot"})) return "cpu";
    if (has(key, {"fast"})) return "fast";
    if (has(key, {"cookies", "sniper", "chamber"}) || names_one_of(key, ROZI_WORDS)) return "specials";
    if (has(key, {"pure"}) || has(description, {"pure stacking", "no specials"})) return "classic";
    return has(description, {"specials raining", "specials-only"}) ? "specials" : "other";
}
bool RoomRow::is(std::string_view wanted) const { return kind == wanted || (wanted == "fast" && has(key, {"fast"})); }

// The people on our server, by room and nick. The server's own list is newer than the public feed, but only the feed
// tells who watches.
using Sittings = std::map<std::string, std::map<std::string, RoomPerson>>;
static Sittings sittings(const MainScreen& main) {
    Sittings rooms;
    std::set<std::string> watching;
    const auto add = [&](const std::string& room, const std::string& nick) {
        const std::string key = person_key(nick);
        if (!is_own_nick(nick))
            rooms[room_key(room)][key] = {trim(plain_text(nick)), main.friends->has(nick), watching.contains(key)};
    };
    const std::string host = Net->is_connected_to_server() ? Net->last_host : main.links->home_server().host;
    for (const Presence::Server& server : main.friends->presence.servers) {
        if (lower(server.host) != lower(host)) continue;
        for (const Presence::Player& player : server.players)
            if (player.watching) watching.insert(person_key(player.nick));
        for (const Presence::Player& player : server.players)
            if (!player.room.empty() && Net->channel_users_at == 0) add(player.room, player.nick);
    }
    for (const auto& [room, nicks] : Net->channel_users)
        for (const std::string& nick : nicks) add(room, nick);
    return rooms;
}

// All that depends only on a room's name and description. Kept, because rows are read anew after each change of any
// room.
struct RoomLooks {
    std::string title{}, type{}, art{}, kind{};
};
static const RoomLooks& looks_of(const Channel& room) {
    static std::map<std::string, RoomLooks> known;
    if (known.size() > 2000) known.clear();
    RoomLooks& looks = known[room.name + "\n" + room.desc];
    if (!looks.kind.empty()) return looks;
    const std::string description = plain_text(room.desc);
    return looks = {ChannelCards::display_name(room.name), ChannelCards::type_label(room.name, description),
               ChannelCards::art_key(room.name, description), kind_of(room_key(room.name), lower(description))};
}

static RoomRow row_of(const Channel& room, const Sittings& sittings, const Map& records) {
    const std::string key = room_key(room.name);
    const RoomLooks& looks = looks_of(room);
    RoomRow row{.id = room.name,
        .key = key,
        .title = looks.title,
        .type = tr(looks.type),
        .art = looks.art,
        .rules = room.rules,
        .players = room.cur,
        .seats = room.max,
        .playing = room.status != 0,
        .kind = looks.kind};
    row.here = Net->is_connected_to_server() && key == room_key(Net->current_channel);
    const auto& stars = this_player().starred_rooms;
    row.starred = std::find(stars.begin(), stars.end(), key) != stars.end();
    if (const auto there = sittings.find(key); there != sittings.end())
        for (const auto& [name, person] : there->second) row.people.push_back(person);
    std::stable_partition(
        row.people.begin(), row.people.end(), [](const RoomPerson& person) { return person.befriended; });
    // A CPU player alone doesn't make a room active
    const bool cpu = row.kind == "cpu" || std::find(room.rules.begin(), room.rules.end(), "cpu") != room.rules.end();
    row.active = row.here || !row.people.empty() || row.players > int(cpu);
    const Map& played = records[RoomRecords::history_key(room.name)].map();
    if (const int games = played["games"].integer(); games > 0)
        row.history =
            tr("You: %d games · %d wins · last %s", games, played["wins"].integer(), played["last"].text("?"));
    return row;
}
std::vector<RoomRow> room_rows(const MainScreen& main, const std::set<std::string>& unfolded) {
    constexpr size_t MOST = 500;   // a server may list any number
    const Map records = main.records->rooms->merged();
    const Sittings who = sittings(main);
    std::vector<RoomRow> rows;
    for (const Channel& room : Net->channels) {
        rows.push_back(row_of(room, who, records));
        rows.back().unfolded = unfolded.contains(rows.back().key);
    }
    std::stable_sort(rows.begin(), rows.end(), [](const RoomRow& a, const RoomRow& b) {
        return a.players != b.players ? a.players > b.players : a.key < b.key;
    });
    if (rows.size() > MOST) rows.resize(MOST);
    return rows;
}

// ---- The row

static constexpr struct {
    std::string_view word;
    const char* name;
    Color PaletteStore::* color;
} RULES[] = {{"specials", "Specials", &PaletteStore::NEON_MAGENTA}, {"pure", "Pure", &PaletteStore::NEON_CYAN},
    {"sniper", "Sniper", &PaletteStore::NEON_ORANGE}, {"fast", "Fast", &PaletteStore::NEON_YELLOW},
    {"ranked", "Ranked", &PaletteStore::NEON_PURPLE}, {"srs", "SRS", &PaletteStore::NEON_CYAN},
    {"cpu", "vs CPU", &PaletteStore::TEXT_DIM}, {"clean", "Clean garbage", &PaletteStore::TEXT_DIM},
    {"mobile", "Mobile", &PaletteStore::TEXT_DIM}, {"chat", "Chat", &PaletteStore::TEXT_DIM}};

static std::string joined(const std::vector<std::string>& parts, const char* between) {
    std::string all;
    for (const std::string& part : parts) all += (all.empty() ? "" : between) + part;
    return all;
}
static std::vector<std::string> nicks(const RoomRow& row, bool watching) {
    std::vector<std::string> all;
    for (const RoomPerson& one : row.people)
        if (one.watching == watching) all.push_back(one.nick);
    return all;
}
static std::string names(const RoomRow& row) {
    constexpr size_t SHOWN = 3, LONGEST = 12;
    std::string text;
    for (size_t i = 0; i < std::min(SHOWN, row.people.size()); ++i)
        text += (i > 0 ? ", " : "") + shortened(row.people[i].nick, LONGEST);
    return text + (row.people.size() > SHOWN ? fmt(" +%d", int(row.people.size() - SHOWN)) : "");
}
static std::pair<std::string, Color> state_of(const RoomRow& row) {
    const Color cyan = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
    if (row.here) return {tr("YOU ARE HERE"), cyan};
    if (row.playing) return {row.full() ? tr("FULL") + " · " + tr("IN GAME") : tr("IN GAME"), warn_color()};
    if (row.full()) return {tr("FULL"), quiet_color()};
    if (row.players == 0) return {row.active ? tr("EMPTY") : "", quiet_color()};
    return {row.active ? tr("WAITING") : "", good_color()};
}
static Label& add_state(Control& to, const RoomRow& row) {
    const auto [state, color] = state_of(row);
    Ink ink = strong_ink(13);
    ink.color = color;
    return to.add<Label>(state, ink);
}
static void add_marks(Control& to, const RoomRow& row) {   // marks for the room's rules
    for (const auto& [word, name, color] : RULES)
        if (std::find(row.rules.begin(), row.rules.end(), word) != row.rules.end())
            add_pill(to, tr(name), (*Palette).*color);
}
static void add_history(Control& to, const RoomRow& row) {
    Ink ink = small_ink(12);
    ink.color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL).alpha(0.85f);
    if (!row.history.empty()) add_wrapped(to, row.history, ink);
}
static void add_words(Control& to, const RoomRow& row, Shape shape) {
    auto& words = text_column(to);
    Control& first = shape.slim ? static_cast<Control&>(words) : words.add<Flow>(Vec2{6, 4});
    Ink ink = title_ink(16);
    if (row.here) ink.color = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
    auto& title = first.add<Label>(row.title, ink);
    if (shape.slim) title.set_overflow(Overflow::cut);
    const auto add_friends = [&row](Control& to) {
        const auto friends =
            std::count_if(row.people.begin(), row.people.end(), [](const RoomPerson& one) { return one.befriended; });
        if (friends > 0) add_pill(to, friends == 1 ? tr("FRIEND") : tr("%d FRIENDS", int(friends)), Palette->NEON_PINK);
    };
    if (!shape.slim) add_friends(first), add_marks(first, row);
    const std::string people = names(row), line = row.rules.empty() || people.empty()
                                                    ? row.type + (people.empty() ? "" : "  ·  " + people)
                                                    : people;
    auto& second = words.add<Label>(line, quiet_ink(13));
    second.set_overflow(Overflow::cut);
    if (!people.empty()) second.set_tooltip(joined(nicks(row, false), ", "));
    if (!shape.slim) return add_history(words, row);
    auto& last = words.add<Flow>(Vec2{6, 4});   // all else is shown when the row is unfolded
    add_state(last, row);
    add_friends(last);
}

// ---- The seats, and the people that unfold below them

static std::string watchers(const RoomRow& row) {
    const int count = int(nicks(row, true).size());
    return count == 0 ? "" : count == 1 ? tr("1 watching") : tr("%d watching", count);
}
static std::string peek_text(const RoomRow& row) {
    std::vector<std::string> lines{row.playing       ? tr("Match in progress")
                                   : row.players > 0 ? tr("Waiting for players")
                                                     : tr("Empty")};
    if (const auto playing = nicks(row, false); !playing.empty())
        lines.push_back(tr("Playing: %s", joined(playing, ", ")));
    if (const std::string others = watchers(row); !others.empty()) lines.push_back(others);
    if (row.people.empty() && row.players > 0) lines.push_back(tr("Names not listed yet"));
    return joined(lines, "\n");
}
static void add_seats(
    Control& to, Control& row_control, const RoomRow& row, Shell& shell, std::set<std::string>& unfolded) {
    auto& badge = to.add<Button>();
    badge.name = "seats " + row.id;
    badge.set_look(padded(flat_look(Palette->TEXT_BRIGHT, 12), {8, 6, 8, 6}));
    badge.set_min_size({shell.shape().slim ? 0.f : 118.f, press_height()});
    badge.place(Align::end, Align::center);
    badge.set_tooltip(peek_text(row));
    auto& line = badge.add<Row>(7);
    line.place(Align::center, Align::center);
    if (shell.shape().slim)
        line.add<Label>(
            row.seats > 0 ? fmt("%d/%d", row.players, row.seats) : std::to_string(row.players), strong_ink(14));
    else line.add<SeatDots>(row.players, row.seats).place(Align::start, Align::center);
    line.add<Label>(std::string(row.unfolded ? "▴" : "▾"), quiet_ink(12));
    press_through(badge);
    badge.pressed.connect(&row_control, [&shell, &unfolded, key = row.key] {
        if (unfolded.erase(key) == 0) unfolded.insert(key);
        shell.refresh();
    });
}
static void add_person(Control& to, const RoomPerson& one) {
    const Color color = one.befriended ? Palette->NEON_PINK : quiet_color();
    add_pill(to, (one.befriended ? "♥ " : "") + one.nick, color);
}
static void toggle_star(Shell& shell, const std::string& key) {
    List stars;
    bool had = false;
    for (const std::string& other : this_player().starred_rooms)
        other == key ? void(had = true) : stars.push_back(other);
    if (!had) stars.push_back(key);
    shell.main.options->set("starred_rooms", stars);
}

static void add_room_star(Control& to, Control& panel, const RoomRow& row, Shell& shell) {
    auto& star = add_star(to, row.starred, row.starred ? Text("Unstar this room") : Text("Star this room"));
    star.name = "star " + row.id;
    star.pressed.connect(&panel, [&shell, key = row.key] { toggle_star(shell, key); });
}
static void add_drawer(Control& to, Control& panel, const RoomRow& row, Shell& shell) {
    auto& lines = to.add<Column>(6);
    lines.set_margin({shell.shape().slim ? 8.f : 136.f, 4, 0, 4});
    auto& head = lines.add<Row>(10);
    if (shell.shape().narrow) add_room_star(head, panel, row, shell);
    Ink ink = strong_ink(12);
    ink.color = row.playing ? warn_color() : row.players > 0 ? good_color() : quiet_color();
    head.add<Label>(row.playing       ? Text("MATCH IN PROGRESS")
                    : row.players > 0 ? Text("WAITING FOR PLAYERS")
                                      : Text("EMPTY"),
        ink);
    if (row.playing && row.players > 0 && !row.here) {
        auto& watch = row_button(head, "WATCH");
        watch.set_tooltip("Watch this game");
        watch.pressed.connect(&lines, [&shell, id = row.id] { shell.play(id, true); });
    }
    auto& people = lines.add<Flow>(Vec2{6, 5});
    for (const RoomPerson& one : row.people)
        if (!one.watching) add_person(people, one);
    people.set_visible(people.child_count() > 0);
    const std::string more = row.people.empty() && row.players > 0
                               ? tr("%d here - their names are not listed yet", row.players)
                               : watchers(row);
    if (!more.empty()) add_wrapped(lines, more, quiet_ink(13));
    if (!shell.shape().slim) return;
    if (!row.rules.empty()) add_marks(lines.add<Flow>(Vec2{6, 5}), row);
    add_history(lines, row);
}

static void add_way_in(Control& to, Control& panel, const RoomRow& row, Shell& shell) {
    const bool watch = !row.here && ((row.playing && row.players > 0) || row.full());
    const bool elsewhere = !WebLite::room_out(row.id).empty();   // only the full game has this room, as a press tells
    auto& go = row_button(to,
        row.here    ? Text(upper(tr("Open")))
        : elsewhere ? Text("FULL GAME")
        : watch     ? Text("WATCH")
                    : Text("JOIN"),
        !row.here && !watch && !elsewhere);
    go.name = "join " + row.id;
    if (shell.shape().slim) go.set_min_size({76, press_height()});
    go.pressed.connect(&panel, [&shell, id = row.id, here = row.here, watch] {
        if (here) shell.go("lobby");
        else shell.play(id, watch);
    });
}

Control& add_room_row(Control& to, const RoomRow& row, Shell& shell, std::set<std::string>& unfolded) {
    const Shape shape = shell.shape();
    auto& panel = add_row(to, row.here);
    auto& whole = panel.add<Column>(2);
    auto& line = whole.add<Row>(shape.slim ? 6 : 14);
    // In narrow windows the star is shown when the row is unfolded
    if (!shape.narrow) add_room_star(line, panel, row, shell);
    if (!shape.slim) {
        auto& art = line.add<CardPicture>(row.art);
        art.set_min_size({74, 44});
        art.place(Align::center, Align::center);
    }
    add_words(line, row, shape);
    Control& ways = shape.narrow ? static_cast<Control&>(line.add<Column>(4)) : line;
    add_seats(ways, panel, row, shell, unfolded);
    if (!shape.slim) add_state(line, row).set_min_size({126, 0});
    add_way_in(ways, panel, row, shell);
    if (row.unfolded) add_drawer(whole, panel, row, shell);
    return panel;
}
