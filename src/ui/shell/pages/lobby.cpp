#include "core/room_name.h"
#include "core/this_player.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_cards.h"
#include "ui/connect/channel_list.h"
#include "ui/kit/decor.h"
#include "ui/kit/scrolling.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/composer.h"
#include "ui/lobby/lobby.h"
#include "ui/lobby/pm_convos.h"
#include "ui/lobby/room_notes.h"
#include "ui/lobby/roster.h"
#include "ui/lobby/search_bar.h"
#include "ui/people/friend_rows.h"
#include "ui/people/people.h"
#include "ui/people/quick_play.h"
#include "ui/play/round_flow.h"
#include "ui/shell/pages.h"
#include "ui/shell/pages/lobby_parts.h"
#include "ui/shell/pages/winlist.h"

namespace {

constexpr float TWO_COLUMNS = 860;    // least width for room and chat side by side
constexpr float CHAT_SHARE = 1.25f;   // width of the chat's column, in widths of the room's column

class LobbyPage : public Page {
public:
    explicit LobbyPage(Shell& shell) : Page(shell) {
        changed.connect(this, [this] {
            if (Net->chan_is_idle()) _view.winlist = false;   // a room that is only for chat has no winners
            if (this->shell.shows("lobby") && _in_room != Net->in_room()) this->shell.rebuild_page();
        });
        main.pm_convos->opened.connect(this, [this] { _show_chat(); });
    }
    Control* build(Control& head, Control& body) override;
    void opened() override { main.channel_list->refresh(); }
    void closed() override {
        if (const TextField* const field = main.chat_composer->field())
            _writing = scene.focus() == field || !trim(field->text()).empty();
        main.lobby->take_chat_back();   // before the page's controls are removed
        main.chat->set_scale(1);
    }
    float foot() const override {   // keeps toasts off the chat's field and the room's buttons
        const Control* const lowest = _view.chat || !_one_column ? main.chat_composer->field()
                                    : shell.shape().tiny         ? nullptr   // kept_clear() is enough here
                                                                 : _main_button.get();
        return lowest && lowest->shown() ? scene.size().y - lowest->rect_in(scene.root()).y : 0;
    }
    const Control* kept_clear() const override { return _main_button.get(); }
    bool back() override { return main.lobby->back(); }   // first closes a search or a private conversation

private:
    void _show_chat() {
        _view.chat = true;
        _view.winlist = false;
        shell.refresh();
    }
    void _add_room_head(Control& to, bool wide, bool with_tabs), _add_about(Control& to, bool wide),
        _add_topic(Control& to), _add_tabs(Control& to);
    void _add_room(Control& to, bool with_topic), _add_friends(Control& to), _add_chat(Control& to);
    Control* _add_nowhere(Control& to);
    void _add_starred(Control& to);

    bool _in_room = false, _one_column = false;
    bool _writing = false;   // the player was writing when the page was closed
    Weak<Control> _main_button;
    RoomView _view;
};

Control* LobbyPage::build(Control& head, Control& body) {
    _in_room = Net->in_room();
    if (!_in_room) {
        add_head(head, [] { return tr("You are not in a room"); });
        return _add_nowhere(body);
    }
    const bool wide = !shell.shape().stacked && scene.size().x >= TWO_COLUMNS;
    _one_column = !wide;
    // After the turn of a phone, the half-written line is visible again
    if (std::exchange(_writing, false)) _view.chat = true;
    const bool flat = !wide && shell.shape().tiny;   // a low window: tabs stand in the head, buttons beside the seats
    _add_room_head(head, wide, flat);
    if (!wide && !flat) {
        _add_tabs(head);
        _add_topic(head);
    }
    auto& columns = body.add<Row>(14);
    columns.expand();
    auto& room = columns.add<Strip>(flat ? Strip::across : Strip::down, 12.f);
    room.expand();
    room.set_min_size({wide ? 400.f : 0.f, 0});
    _add_room(room, flat);
    auto& dock = room.add<Column>(12);
    if (flat) dock.set_min_size({210, 0});   // wide enough for four small buttons, with the large one below
    add_dock(dock, shell, _view);
    auto& side = columns.add();
    side.expand(CHAT_SHARE);
    _add_chat(side);
    if (!wide) {
        show_while(room, [this] { return !_view.chat; });
        show_while(side, [this] { return _view.chat; });
    }
    Control* const ready = body.find("ready");
    if (ready) _main_button = *ready;
    return ready;
}
void LobbyPage::_add_chat(Control& to) {
    auto& chat = to.add();
    main.lobby->lend_chat(chat);
    main.chat->set_scale(phone_or(0.82f, 1));   // on phones the shell is scaled up more than the classic lobby
    auto& winners = to.add();
    add_winlist(winners, shell);
    show_while(winners, [this] { return _view.winlist; });
    show_while(chat, [this] { return !_view.winlist; });
}

// ---- The head: the kind of room above the seats, the topic above the chat

void LobbyPage::_add_room_head(Control& to, bool wide, bool with_tabs) {
    auto& line = to.add<Row>(14);
    line.set_min_size({0, press_height()});
    auto& about = line.add();
    about.expand();
    about.set_min_size({wide ? 400.f : 0.f, 0});
    _add_about(about, wide);
    if (with_tabs) _add_tabs(line);
    auto& right = line.add<Row>(8);
    if (wide) {
        right.expand(CHAT_SHARE);
        auto& topic = right.add();   // keeps the width while the room has no topic
        topic.expand();
        _add_topic(topic);
    }
    const auto add = [&right](std::string name, const char* sign, Text hint) -> Button& {
        auto& button = small_button(right, std::string());
        button.name = std::move(name);
        button.set_tooltip(std::move(hint));
        button.set_min_size({phone_or(42, 36), press_height()});
        button.place(Align::end, Align::center);
        set_sign(button, sign, 17);
        return button;
    };
    add("search chat", "search", "Search the chat (Ctrl+F)").pressed.connect(this, [this] {
        _show_chat();
        main.lobby->search->open();
    });
    auto& help = add("help", "info", "How this room is played");
    show_while(help, [] { return !Net->chan_is_idle(); });
    help.pressed.connect(this, [this] { shell.go("help"); });
}
void LobbyPage::_add_about(Control& to, bool wide) {
    struct Now {
        std::string room{}, wire{}, ladder{};
        int taken = 0, seats = 6;
        bool playing = false, chat_only = false, fights = false, ball = false, native = false;
        bool operator==(const Now&) const = default;
    };
    add_live(
        to,
        [this] {
            const Table& table = Net->server_table();
            Now now{.room = ChannelCards::own_room(),
                .wire = ChannelCards::wire_name(Net->current_channel),
                .ladder = Net->chan_ladder.name,
                .taken = int(table.players.size()) + int(table.our_slot > 0 && !table.players.contains(table.our_slot)),
                .playing = main.round->in_progress,
                .chat_only = Net->chan_is_idle(),
                .fights = table.versus_mode,
                .ball = !table.ball_mode.empty(),
                .native = Net->is_native()};
            for (const Channel& room : Net->channels)
                if (same_room(room.name, Net->current_channel) && room.max > 0) now.seats = room.max;
            return now;
        },
        [wide, narrow = shell.shape().narrow](Control& to, const Now& now) {
            auto& row = to.add<Flow>(Vec2{8, 4});
            row.place(Align::fill, Align::center);
            auto& name = row.add<Label>(now.room, title_ink(20));
            name.set_tooltip(now.wire);
            name.set_overflow(Overflow::cut);
            name.expand();
            if (narrow) name.set_min_size({std::min(140.f, title_ink(20).font.width(now.room, 20) + 2), 0});
            if (now.chat_only) return;
            add_pill(row, fmt("%d/%d", now.taken, now.seats), quiet_color()).set_tooltip("Seats taken");
            if (now.fights) add_pill(row, std::string("PUGILOX"), Palette->NEON_YELLOW);
            if (now.ball) add_pill(row, std::string("ORBIT"), Palette->NEON_PURPLE);
            if (!now.ladder.empty())
                add_pill(row, wide && !now.playing ? tr("RATED · %s", upper(now.ladder)) : upper(tr("Ranked")),
                    Palette->NEON_CYAN);
            else if (now.native && wide) add_pill(row, "UNRATED", quiet_color());
            if (now.playing) add_pill(row, wide ? tr("GAME IN PROGRESS") : tr("IN GAME"), Palette->NEON_MAGENTA);
        });
}
void LobbyPage::_add_topic(Control& to) {   // a press shows the whole of a long topic
    add_live(
        to,
        [this] {
            const std::string topic = main.lobby->notes->topic();
            return std::pair(topic, topic == _view.topic);
        },
        [this](Control& to, const auto& now) {
            const auto& [topic, whole] = now;
            if (topic.empty()) return;
            auto& box = to.add<Button>();
            box.name = "topic";
            box.set_look(padded(small_look(), {12, 5, 12, 5}));
            box.set_min_size({0, press_height()});
            box.set_tooltip(topic);
            auto& line = box.add<Row>(8);
            auto& pin = line.add<IconGlyph>("pin", legible(Palette->NEON_PINK, Palette->BG_PANEL));
            pin.set_min_size({14, 14});
            pin.place(Align::start, Align::center);
            Control& words = whole ? static_cast<Control&>(add_wrapped(line, topic, strong_ink(13)))
                                   : line.add<MarqueeLabel>(topic, strong_ink(13));
            words.expand();
            words.place(Align::fill, Align::center);
            press_through(box);
            box.pressed.connect(&box, [this, topic = topic, whole = whole] {
                _view.topic = whole ? "" : topic;
                shell.refresh();
            });
        })
        .expand();
}
void LobbyPage::_add_tabs(Control& to) {
    auto& tabs = to.add<Row>(8);
    for (const bool chat : {false, true}) {
        auto& tab = add_tab(tabs, Text());
        tab.name = chat ? "tab chat" : "tab room";
        tab.expand();
        tab.set_min_size({0, press_height()});
        tab.pressed.connect(this, [this, chat] {
            _view.chat = chat;
            shell.refresh();
        });
        follow(
            tab,
            [this] {
                return std::tuple(
                    _view.chat, _view.winlist, _view.chat ? 0 : main.chat->unread() + main.pm_convos->unread());
            },
            [&tab, chat](const auto& now) {
                const auto [chat_open, winlist, unread] = now;
                tab.set_text(!chat        ? tr("ROOM")
                             : winlist    ? tr("WINLIST")
                             : unread > 0 ? tr("CHAT (%d)", unread)
                                          : tr("CHAT"));
                tab.set_on(chat == chat_open);
            });
    }
}

// ---- The room

void LobbyPage::_add_room(Control& to, bool with_topic) {
    auto& area = to.add<ScrollArea>();
    area.expand();
    style_scrollbar(area);
    area.bar().set_visible(!is_phone());
    attach_scroll_hint(area);
    auto& parts = area.add<Column>(12);
    if (with_topic) _add_topic(parts.add());
    main.roster->build(add_card(parts, 6), true);
    _add_friends(parts);
    add_queue(parts, shell);
    add_live(
        parts, [this] { return main.people->quick_play->room_hint(); },
        [](Control& to, const std::string& hint) {
            if (!hint.empty()) add_wrapped(add_card(to, {14, 8, 14, 9}), hint, quiet_ink(14));
        });
    add_rules(parts, shell, _view);
}
void LobbyPage::_add_friends(Control& to) {
    constexpr size_t MOST = 8;
    add_live(
        to,
        [this] {
            std::vector<std::string> free;
            if (!Net->chan_is_idle())
                for (const auto& row : main.people->friend_rows->rows())
                    if (row.online && !row.with_you && free.size() < MOST) free.push_back(row.nick);
            return free;
        },
        [this](Control& to, const std::vector<std::string>& free) {
            if (free.empty()) return;
            auto& line = add_card(to, {14, 8, 14, 8}).add<Flow>(Vec2{8, 6});
            line.add<Label>("Invite a friend:", quiet_ink(14)).set_min_size({0, press_height()});
            for (const std::string& nick : free) {
                auto& button = small_button(line, nick);
                button.set_tooltip("Send them a message asking them to join this room");
                set_sign(button, "mail", 15);
                button.set_min_size({0, press_height()});
                button.pressed.connect(this, [this, nick] { main.people->friend_rows->invite(nick); });
            }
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
    add("ROOMS", "Every room on the server, and who is in it.", "lobby", false).pressed.connect(this, [this] {
        shell.go("rooms");
    });
    add("PLAY", "Pick a mode. Speed, rotation and opponent are toggles.", "play", false).pressed.connect(this, [this] {
        shell.go("play");
    });
    _add_starred(to);
    add_live(
        to, [] { return Net->is_connected_to_server(); },
        [](Control& to, bool connected) {
            if (!connected) add_note(to, "Not connected yet. Quick Match connects you and finds a room.");
        });
    return &quick;
}
void LobbyPage::_add_starred(Control& to) {
    constexpr size_t MOST = 8;
    struct Star {
        std::string room{}, state{};
        bool operator==(const Star&) const = default;
    };
    add_live(
        to,
        [] {
            std::vector<Star> stars;
            for (const std::string& key : this_player().starred_rooms) {
                if (stars.size() == MOST) break;
                Star star{.room = key};
                for (const Channel& room : Net->channels)
                    if (room_key(room.name) == key)
                        star = {room.name,
                            fmt("  %d/%d", room.cur, room.max) + (room.status != 0 ? "  ·  " + tr("IN GAME") : "")};
                stars.push_back(std::move(star));
            }
            return stars;
        },
        [this](Control& to, const std::vector<Star>& stars) {
            if (stars.empty()) return;
            auto& card = add_card(to).add<Column>(10);
            card.add<Label>("YOUR STARRED ROOMS", small_ink(12));
            auto& line = card.add<Flow>(Vec2{8, 8});
            for (const auto& [room, state] : stars) {
                auto& button = small_button(line, ChannelCards::display_name(room) + state);
                button.name = "join " + room;
                button.set_tooltip(tr("Join %s", ChannelCards::wire_name(room)));
                button.set_min_size({0, press_height()});
                button.pressed.connect(this, [this, room = room] { shell.play(room); });
            }
        });
}

}

std::unique_ptr<Page> lobby_page(Shell& shell) { return std::make_unique<LobbyPage>(shell); }
