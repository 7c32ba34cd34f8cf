#include "core/room_name.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_cards.h"
#include "ui/connect/channel_list.h"
#include "ui/frame/screens.h"
#include "ui/kit/scrolling.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/lobby.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/roster.h"
#include "ui/lobby/search_bar.h"
#include "ui/people/auto_ready.h"
#include "ui/people/friend_rows.h"
#include "ui/people/people.h"
#include "ui/people/quick_play.h"
#include "ui/play/room_controls.h"
#include "ui/play/round_flow.h"
#include "ui/shell/pages.h"

namespace {

constexpr float TWO_COLUMNS = 860;                 // from this width on, room and chat stand side by side

struct Dock {                                      // how its buttons stand
    std::string block{}, seat{}, count{};
    bool can = true, waits = false, starts = false, asks_ready = false, again = false;
    bool operator==(const Dock&) const = default;
};

class LobbyPage : public Page {
public:
    explicit LobbyPage(Shell& shell) : Page(shell) {
        changed.connect(this, [this] { if (this->shell.shows("lobby") && _in_room != _now_in_room()) this->shell.rebuild_page(); });
    }
    Control* build(Control& head, Control& body) override;
    void opened() override { main.channel_list->refresh(); }
    void closed() override {
        main.lobby->take_chat_back();              // before its place goes
        main.chat->set_scale(1);
    }
    bool back() override;

private:
    bool _now_in_room() const { return Net->is_connected_to_server() && !Net->current_channel.empty(); }
    void _add_room_head(Control& to, bool wide), _add_tabs(Control& to);
    void _add_room(Control& to), _add_friends(Control& to), _add_rules(Control& to), _add_dock(Control& to);
    Control* _add_nowhere(Control& to);
    std::vector<std::string> _rules() const;
    Dock _dock() const;

    bool _in_room = false, _chat_tab = false;      // one of both where there is no room for two
};

Control* LobbyPage::build(Control& head, Control& body) {
    _in_room = _now_in_room();
    if (!_in_room) {
        add_head(head, [] { return tr("You are not in a room"); });
        return _add_nowhere(body);
    }
    const bool wide = !shell.shape().stacked && scene.size().x >= TWO_COLUMNS;
    _add_room_head(head, wide);
    if (!wide) _add_tabs(head);
    auto& columns = body.add<Row>(14);
    columns.expand();
    if (wide || !_chat_tab) {
        auto& room = columns.add<Column>(12);
        room.expand();
        room.set_min_size({wide ? 400.f : 0.f, 0});
        _add_room(room);
        _add_dock(room);
    }
    if (wide || _chat_tab) {
        auto& chat = columns.add();
        chat.expand(1.25f);
        main.lobby->lend_chat(chat);
        main.chat->set_scale(phone_or(0.82f, 1));  // phones have fewer and larger units here than in the classic lobby
    }
    return body.find("ready");
}
bool LobbyPage::back() {
    if (main.lobby->search->close()) return true;
    if (main.pm_convos->shown().empty()) return false;
    main.pm_convos->show({});
    return true;
}

// ---- The head

void LobbyPage::_add_room_head(Control& to, bool wide) {
    auto& line = to.add<Row>(10);
    line.set_min_size({0, 36});
    struct Now {
        std::string room{}, ladder{};
        int taken = 0, seats = 6;
        bool playing = false, chat_only = false;
        bool operator==(const Now&) const = default;
    };
    auto& about = add_live(line, [this] {
        Now now{.room = ChannelCards::display_name(Net->current_channel), .ladder = Net->chan_ladder.name, .taken = int(Net->server_table().players.size()),
            .playing = main.round->in_progress, .chat_only = Net->chan_is_idle()};
        for (const Channel& room : Net->channels)
            if (room_key(room.name) == room_key(Net->current_channel) && room.max > 0) now.seats = room.max;
        return now;
    }, [wide](Control& to, const Now& now) {
        auto& row = to.add<Row>(8);
        auto& name = row.add<Label>(now.room, title_ink(20));
        if (!wide) name.set_overflow(Overflow::cut), name.expand();
        if (now.chat_only) return;
        add_pill(row, fmt("%d/%d", now.taken, now.seats), quiet_color());
        if (!now.ladder.empty()) add_pill(row, wide ? tr("RATED · %s", upper(now.ladder)) : upper(tr("Ranked")), Palette->NEON_CYAN);
        if (now.playing) add_pill(row, "GAME IN PROGRESS", Palette->NEON_MAGENTA);
    });
    about.expand();
    auto& search = small_button(line, std::string());
    search.set_tooltip("Search the chat (Ctrl+F)");
    search.set_min_size({phone_or(42, 36), press_height()});
    search.place(Align::end, Align::center);
    set_sign(search, "search", 17);
    search.pressed.connect(this, [this, wide] {
        if (!wide && !_chat_tab) _chat_tab = true, shell.rebuild_page();
        main.lobby->search->open();
    });
}
void LobbyPage::_add_tabs(Control& to) {
    auto& tabs = to.add<Row>(8);
    for (const bool chat : {false, true}) {
        auto& tab = add_tab(tabs, chat ? Text("CHAT") : Text("ROOM"));
        tab.name = chat ? "tab chat" : "tab room";
        tab.expand();
        tab.set_min_size({0, press_height()});
        tab.set_on(chat == _chat_tab);
        tab.pressed.connect(this, [this, chat] {
            if (std::exchange(_chat_tab, chat) != chat) shell.rebuild_page();
        });
        if (chat) follow(tab, [this] { return _chat_tab ? 0 : main.chat->unread() + main.pm_convos->unread(); }, [&tab](int unread) {
            tab.set_text(unread > 0 ? tr("CHAT (%d)", unread) : tr("CHAT"));
        });
    }
}

// ---- The room

void LobbyPage::_add_room(Control& to) {
    auto& area = to.add<ScrollArea>();
    area.expand();
    style_scrollbar(area);
    area.bar().set_visible(!is_phone());
    attach_scroll_hint(area);
    auto& parts = area.add<Column>(12);
    main.roster->build(add_card(parts, 6), true);
    add_live(parts, [this] { return main.people->quick_play->room_hint(); }, [](Control& to, const std::string& hint) {
        if (!hint.empty()) add_wrapped(add_card(to, {14, 8, 14, 9}), hint, quiet_ink(14));
    });
    _add_friends(parts);
    _add_rules(parts);
}
void LobbyPage::_add_friends(Control& to) {
    add_live(to, [this] {
        std::vector<std::string> free;
        if (!Net->chan_is_idle())
            for (const auto& row : main.people->friend_rows->rows())
                if (row.online && !row.with_you && free.size() < 8) free.push_back(row.nick);
        return free;
    }, [this](Control& to, const std::vector<std::string>& free) {
        if (free.empty()) return;
        auto& line = add_card(to, {14, 8, 14, 8}).add<Flow>(Vec2{8, 6});
        line.add<Label>("Invite a friend:", quiet_ink(14)).set_min_size({0, press_height()});
        for (const std::string& nick : free) {
            auto& button = small_button(line, nick);
            set_sign(button, "mail", 15);
            button.set_min_size({0, press_height()});
            button.pressed.connect(this, [this, nick] { main.people->friend_rows->invite(nick); });
        }
    });
}
std::vector<std::string> LobbyPage::_rules() const {
    if (Net->chan_is_idle()) return {};
    const bool known = Net->rules_known;
    const Map& told = Net->chan_rules;
    const bool srs = known ? Game->rotation_mode == "srs" : Net->is_srs_channel() || told["srs"].flag();
    const int level = known ? Game->start_level : told["start_level"].integer(1), delay = known ? Game->piece_delay_ms : told["piece_delay"].integer();
    const bool specials = (known ? Game->lines_per_special : told["lines_per_special"].integer(1)) > 0 && (known ? Game->specials_added : told["specials_added"].integer(1)) > 0;
    return {Net->sniper_mode ? tr("Sniper") : specials ? tr("Specials") : tr("No specials"), srs ? "SRS" : tr("Classic"), tr("Level %d", level),
        delay > 0 ? tr("%ss delay", fmt("%.1f", delay / 1000.)) : tr("No delay"), Net->chan_ladder.id.empty() ? tr("Unranked") : tr("Ranked")};
}
void LobbyPage::_add_rules(Control& to) {
    add_live(to, [this] { return _rules(); }, [](Control& to, const std::vector<std::string>& rules) {
        if (rules.empty()) return;
        auto& card = add_card(to, {14, 8, 14, 10}).add<Column>(6);
        card.add<Label>("RULES IN PLAY", small_ink(12));
        auto& line = card.add<Flow>(Vec2{6, 6});
        for (const std::string& rule : rules) add_pill(line, rule, quiet_color());
    });
}

// ---- What one can do here: one solid button, everything else is outlined

Dock LobbyPage::_dock() const {
    if (Net->chan_is_idle()) return {.block = tr("FIND A GAME")};
    const RoomControls& room = *main.room_controls;
    const auto ready = room.ready(), start = room.start(), seat = room.seat();
    Dock dock{.block = start.text, .seat = seat.shown ? seat.text : "", .can = start.enabled, .starts = start.enabled && !main.round->in_progress,
        .again = main.people->auto_ready->on()};
    if (!ready.shown) return dock;
    dock.block = room.is_ready() ? tr("WAITING FOR PLAYERS…") : tr("READY");
    dock.can = dock.asks_ready = true;
    dock.waits = room.is_ready();
    dock.starts = false;
    if (Net->ready_need > 0) dock.count = tr("%d of %d ready", std::min(Net->ready_count(), Net->ready_need), Net->ready_need);
    return dock;
}
void LobbyPage::_add_dock(Control& to) {
    RoomControls& room = *main.room_controls;
    const bool phone = is_phone();                 // there the block shares its line, and the others have signs for words
    auto& small = to.add<Row>(8);
    const auto add = [&small, phone](const std::string& text, const char* sign, std::string name) -> Button& {
        auto& button = small_button(small, phone ? std::string() : text);
        button.name = std::move(name);
        button.set_min_size(phone ? Vec2{46, 50} : Vec2{0, 36});
        button.set_overflow(Overflow::cut);
        if (phone) set_sign(button, sign, 22);
        else button.expand();
        button.set_tooltip(text);
        return button;
    };
    add(tr("SHOW FIELDS"), "grid", "fields").pressed.connect(this, [this] { main.screens->show_game(); });
    add(tr("ROOMS"), "rooms", "channels").pressed.connect(this, [this] { shell.go("rooms"); });
    auto& seat = add(tr("WATCH"), "eye", "seat");
    seat.pressed.connect(&room, &RoomControls::toggle_seat);
    auto& again = add(tr("AUTO-READY"), "repeat", "auto_ready");
    again.set_tooltip("Readies you again a few seconds after each game, until you leave the room or press it off");
    again.pressed.connect(this, [this] { main.people->auto_ready->set_auto_ready(!main.people->auto_ready->on()); });

    auto& block = block_button(phone ? small : to, Text(), Palette->NEON_CYAN);
    block.name = "ready";
    block.set_min_size({0, phone ? 50.f : 54.f});
    block.expand(phone ? 1 : 0);
    if (phone) block.move_to(small, 2);
    block.pressed.connect(this, [this, &room] {
        if (Net->chan_is_idle()) shell.go("rooms");
        else if (room.ready().shown) room.toggle_ready();
        else room.toggle_start();
    });
    auto& count = to.add<Label>(Text(), quiet_ink(13));
    count.set_align(Align::center);
    follow(block, [this] { return _dock(); }, [&block, &count, &seat, &again, phone, tiny = shell.shape().tiny](const Dock& dock) {
        set_block_text(block, dock.block);
        block.set_look(dock.waits ? glass_look(warn_color()) : block_look(dock.starts ? good_color() : Palette->NEON_CYAN));
        block.set_disabled(!dock.can);
        count.set_text(dock.count);
        count.set_visible(!dock.count.empty() && !tiny);
        seat.set_visible(!dock.seat.empty());
        if (!phone) seat.set_text(dock.seat);
        again.set_visible(dock.asks_ready);
        Look look = small_look();
        if (dock.again) look.normal.box->edge = Palette->NEON_CYAN, look.normal.text = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
        again.set_look(look);
    });
}

// ---- Not in a room

Control* LobbyPage::_add_nowhere(Control& to) {
    auto& cards = to.add<Grid>(shell.shape().stacked ? 1 : 3, Vec2{12, 12});
    const auto add = [&cards](Text title, Text blurb, const char* art, bool first) -> Card& {
        auto& card = cards.add<Card>(std::move(title), std::move(blurb), art, first);
        card.set_min_size({0, 150});
        card.expand();
        return card;
    };
    auto& quick = add("QUICK MATCH", "Straight into the busiest room that is still waiting.", "quick", true);
    quick.pressed.connect(this, [this] { shell.quick_match(); });
    add("ROOMS", "Every room on the server, and who is in it.", "lobby", false).pressed.connect(this, [this] { shell.go("rooms"); });
    add("PLAY", "Pick a mode. Speed, rotation and opponent are toggles.", "play", false).pressed.connect(this, [this] { shell.go("play"); });
    return &quick;
}

}

std::unique_ptr<Page> lobby_page(Shell& shell) { return std::make_unique<LobbyPage>(shell); }
