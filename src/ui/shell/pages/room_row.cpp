#include "ui/shell/pages/room_row.h"
#include "core/palette.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"
#include "ui/lobby/friends.h"
#include "ui/records/records.h"
#include "ui/records/room_records.h"
#include "ui/settings/options.h"
#include "ui/shell/kit.h"

// ---- What it shows

static bool has(const std::string& text, std::initializer_list<const char*> words) {
    return std::any_of(words.begin(), words.end(), [&text](const char* word) { return text.find(word) != text.npos; });
}
static RoomRow row_of(const MainScreen& main, const Channel& room, const Map& records) {
    const std::string key = room_key(room.name), description = plain_text(room.desc);
    RoomRow row{.id = room.name, .title = ChannelCards::display_name(room.name), .type = ChannelCards::type_label(room.name, description),
        .art = ChannelCards::image_for(room.name, description), .rules = room.rules, .players = room.cur, .seats = room.max, .playing = room.status != 0};
    row.here = Net->is_connected_to_server() && key == room_key(Net->current_channel);
    row.bot = has(key, {"bot"});
    row.fast = has(key, {"fast"});
    const auto& stars = Settings->starred_rooms;
    row.starred = std::find(stars.begin(), stars.end(), key) != stars.end();
    if (const auto there = Net->channel_users.find(key); there != Net->channel_users.end())
        for (const std::string& nick : there->second)
            if (Protocol::name_key(nick) != Protocol::name_key(Settings->nick)) (main.friends->has(nick) ? row.friends : row.people).push_back(plain_text(nick));
    row.active = row.here || !row.friends.empty() || !row.people.empty() || row.players > (row.bot ? 1 : 0);
    const Map& played = records[RoomRecords::history_key(room.name)].map();
    if (const int games = played["games"].integer(); games > 0)
        row.history = tr("You: %d games · %d wins · last %s", games, played["wins"].integer(), played["last"].text("?"));
    return row;
}
std::vector<RoomRow> room_rows(const MainScreen& main) {
    const Map records = main.records->rooms->merged();
    std::vector<RoomRow> rows;
    for (const Channel& room : Net->channels) rows.push_back(row_of(main, room, records));
    std::stable_sort(rows.begin(), rows.end(), [](const RoomRow& a, const RoomRow& b) {
        return a.players != b.players ? a.players > b.players : lower(a.title) < lower(b.title);
    });
    return rows;
}
bool RoomRow::is(std::string_view wanted) const {
    const std::string key = room_key(id);
    if (wanted == "cpu") return bot;
    if (wanted == "fast") return fast;
    const std::string_view kind = bot || fast ? "" : has(key, {"cookies", "nova", "sniper", "chamber"}) ? "specials" : has(key, {"pure"}) ? "classic" : "other";
    return kind == wanted;
}

// ---- The row

static constexpr struct { std::string_view word; const char* name; Color PaletteStore::* color; } RULES[] = {
    {"specials", "Specials", &PaletteStore::NEON_MAGENTA}, {"pure", "Pure", &PaletteStore::NEON_CYAN}, {"sniper", "Sniper", &PaletteStore::NEON_ORANGE},
    {"fast", "Fast", &PaletteStore::NEON_YELLOW}, {"ranked", "Ranked", &PaletteStore::NEON_PURPLE}, {"srs", "SRS", &PaletteStore::NEON_CYAN},
    {"cpu", "vs CPU", &PaletteStore::TEXT_DIM}, {"clean", "Clean garbage", &PaletteStore::TEXT_DIM}, {"mobile", "Mobile", &PaletteStore::TEXT_DIM},
    {"chat", "Chat", &PaletteStore::TEXT_DIM}};

static std::string names(const RoomRow& row) {     // friends first
    constexpr size_t SHOWN = 4;
    std::vector<std::string> all = row.friends;
    all.insert(all.end(), row.people.begin(), row.people.end());
    std::string text;
    for (size_t i = 0; i < std::min(SHOWN, all.size()); ++i) text += (i > 0 ? ", " : "") + all[i];
    return text + (all.size() > SHOWN ? fmt(" +%d", int(all.size() - SHOWN)) : "");
}
static std::pair<std::string, Color> state_of(const RoomRow& row) {
    const Color cyan = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
    if (row.here) return {tr("YOU ARE HERE"), cyan};
    if (row.playing) return {row.full() ? tr("FULL") + " · " + tr("IN GAME") : tr("IN GAME"), warn_color()};
    if (row.full()) return {tr("FULL"), quiet_color()};
    return {row.active ? tr("WAITING") : "", good_color()};
}
static Label& add_state(Control& to, const RoomRow& row) {
    const auto [state, color] = state_of(row);
    Ink ink = strong_ink(13);
    ink.color = color;
    return to.add<Label>(state, ink);
}
static void add_words(Control& to, const RoomRow& row, bool narrow) {
    auto& words = text_column(to);
    Control& first = narrow ? static_cast<Control&>(words.add<Row>(6)) : words.add<Flow>(Vec2{6, 4});
    Ink ink = title_ink(16);
    if (row.here) ink.color = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
    auto& title = first.add<Label>(row.title, ink);
    if (narrow) title.set_overflow(Overflow::cut), title.expand();
    if (const int friends = int(row.friends.size()); friends > 0) add_pill(first, friends == 1 ? tr("FRIEND") : tr("%d FRIENDS", friends), Palette->NEON_PINK);
    if (!narrow)
        for (const auto& [word, name, color] : RULES)
            if (std::find(row.rules.begin(), row.rules.end(), word) != row.rules.end()) add_pill(first, tr(name), (*Palette).*color);
    const std::string people = names(row), line = row.rules.empty() || people.empty() ? row.type + (people.empty() ? "" : "  ·  " + people) : people;
    words.add<Label>(line, quiet_ink(13)).set_overflow(Overflow::cut);
    if (narrow) {
        auto& now = words.add<Row>(10);
        now.add<SeatDots>(row.players, row.seats);
        add_state(now, row);
        return;
    }
    Ink own = small_ink(12);
    own.color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL).alpha(0.85f);
    if (!row.history.empty()) words.add<Label>(row.history, own).set_overflow(Overflow::cut);
}

Control& add_room_row(Control& to, const RoomRow& row, Shell& shell) {
    const bool narrow = shell.shape().stacked;
    auto& panel = add_row(to, row.here);
    auto& line = panel.add<Row>(narrow ? 8 : 14);
    auto& star = add_star(line, row.starred, row.starred ? Text("Unstar this room") : Text("Star this room"));
    star.pressed.connect(&panel, [&shell, key = room_key(row.id)] {
        List stars;
        bool had = false;
        for (const std::string& other : Settings->starred_rooms) other == key ? void(had = true) : stars.push_back(other);
        if (!had) stars.push_back(key);
        shell.main.options->set("starred_rooms", stars);
    });
    if (!narrow) {
        auto& art = line.add<PictureBox>(row.art.empty() ? Picture() : load_soon(row.art), Fit::cover);
        art.set_min_size({74, 44});
        art.set_radius(6);
        art.place(Align::center, Align::center);
    }
    add_words(line, row, narrow);
    if (!narrow) {
        auto& seats = line.add<SeatDots>(row.players, row.seats);
        seats.set_min_size({104, 16});
        seats.place(Align::end, Align::center);
        add_state(line, row).set_min_size({126, 0});
    }

    const bool watch = !row.here && ((row.playing && row.players > 0) || row.full());
    auto& go = row_button(line, row.here ? Text("OPEN") : watch ? Text("WATCH") : Text("JOIN"), !row.here && !watch);
    go.name = "join " + row.id;
    if (narrow) go.set_min_size({76, press_height()});
    go.pressed.connect(&panel, [&shell, id = row.id, here = row.here, watch] {
        if (here) shell.go("lobby");
        else shell.play(id, watch);
    });
    return panel;
}
