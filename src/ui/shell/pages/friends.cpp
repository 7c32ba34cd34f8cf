#include "core/room_name.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/pm_convos.h"
#include "ui/people/people.h"
#include "ui/shell/pages.h"
#include "ui/shell/pages/person.h"

namespace {

struct Friend {         // all that a card or row shows
    std::string id{};   // the nick
    FriendRows::Row row{};
    bool chat = false;    // a private conversation is possible
    std::string room{};   // our room, for an invitation; empty: we are in no room, or the friend is in ours
    bool operator==(const Friend&) const = default;
};
struct Stranger {   // a player in our room who is no friend
    std::string id{};
    bool operator==(const Stranger&) const = default;
};

class FriendsPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;
    void opened() override { main.friends->ask_feed(); }

private:
    std::vector<Friend> _read() const, _shown(bool online);
    std::vector<Stranger> _others() const;
    std::string _note();
    void _add_field(Control& to), _add_typed(TextField&);
    Control& _add_online(Control& to, const Friend&);
    Control& _add_offline(Control& to, const Friend&);
    void _add_remove(Control& to, const std::string& nick);

    Shared<std::vector<Friend>> _all{this, changed, [this] { return _read(); }};
    ListFilter _filter;
    bool _adding = false;          // the field for a name is open
    std::string _typed, _answer;   // answer: why the typed name wasn't added
};

std::vector<Friend> FriendsPage::_read() const {
    const std::string room = Net->is_connected_to_server() ? room_name(Net->current_channel) : "";
    std::vector<Friend> all;
    for (FriendRows::Row& row : main.people->friend_rows->rows()) {
        row.nick = trim(plain_text(row.nick));
        const bool chat = row.online && !room.empty() && main.pm_convos->possible();
        all.push_back({row.nick, row, chat, chat && !row.with_you ? room : ""});
    }
    return all;
}
std::vector<Friend> FriendsPage::_shown(bool online) {
    std::vector<Friend> some;
    for (const Friend& one : _all())
        if (one.row.online == online && _filter.finds({one.id, one.row.where})) some.push_back(one);
    return some;
}
std::vector<Stranger> FriendsPage::_others() const {
    std::vector<Stranger> others;
    if (!Net->in_room()) return others;
    for (const auto& [seat, player] : Net->server_table().players) {
        const std::string nick = trim(plain_text(player.nick));
        if (seat != Net->server_table().our_slot && !nick.empty() && !Net->is_cpu(seat) && !main.friends->has(nick))
            others.push_back({nick});
    }
    return others;
}
std::string FriendsPage::_note() {
    const auto online = std::count_if(_all().begin(), _all().end(), [](const Friend& one) { return one.row.online; });
    return _all().empty() ? "" : online > 0 ? tr("%d online", online) : tr("none online");
}

Control* FriendsPage::build(Control& head, Control& body) {
    constexpr size_t MANY = 8;
    ask_who_is_where(body, shell);
    auto& line = add_head(head, [this] { return _note(); });
    auto& add = row_button(line, Text());
    add.name = "add";
    add.set_tooltip("Add someone by name");
    follow(
        add, [this] { return _adding; },
        [&add](bool open) { add.set_text(open ? "× " + tr("CLOSE") : "+ " + tr("ADD FRIEND")); });
    _add_field(head);
    auto& filter = add_filter(head, _filter, [] { return std::vector<Chip>(); }, "Find a player or room…");
    show_while(filter, [this] { return _all().size() > MANY || _filter.narrows(); });

    add_live(
        body, [this] { return std::pair(int(_all().size()), _shown(true).empty() && _shown(false).empty()); },
        [](Control& to, const auto& now) {
            const auto [all, none] = now;
            if (all == 0)
                add_note(to,
                    "No friends yet. Press + ADD FRIEND to add someone by name, or star anyone in a room from the players list.");
            else if (none) add_note(to, tr("Nobody matches that. Clear the filter to see all %d.", all));
        });
    show_while(add_caption(body, "ONLINE NOW"), [this] { return !_shown(true).empty(); });
    auto& grid = body.add<Grid>(shell.shape().stacked ? 1 : 2, Vec2{10, 10});
    fill_live(
        grid, [this] { return _shown(true); },
        [this](Control& to, const Friend& one) -> Control& { return _add_online(to, one); });
    show_while(add_caption(body, "OFFLINE"), [this] { return !_shown(false).empty(); });
    add_list(
        body, [this] { return _shown(false); },
        [this](Control& to, const Friend& one) -> Control& { return _add_offline(to, one); });

    auto& shelf = add_caption(body, Text());
    follow(
        shelf, [this] { return _others().empty() ? "" : tr("IN %s WITH YOU", upper(ChannelCards::own_room())); },
        [&shelf](const std::string& text) {
            shelf.set_text(text);
            shelf.set_visible(!text.empty());
        });
    fill_live(
        body.add<Flow>(Vec2{8, 8}), [this] { return _others(); },
        [this](Control& to, const Stranger& one) -> Control& {
            auto& button = row_button(to, "+ " + one.id);
            button.set_tooltip("Add to your friends");
            button.pressed.connect(&button, [this, nick = one.id] { main.friends->set(nick, true); });
            return button;
        });
    return &add;
}

// ---- Adding a friend by name

void FriendsPage::_add_field(Control& to) {
    auto& lines = to.add<Column>(6);
    auto& line = lines.add<Row>(8);
    auto& field = line.add<TextField>(_typed);
    field.name = "new friend";
    field.set_hint("Their name, as it appears in game");
    field.set_max_length(20);
    field.set_min_size({0, press_height()});
    field.expand();
    field.edited.connect(this, [this](const std::string& text) { _typed = text; });
    field.submitted.connect(this, [this, &field] { _add_typed(field); });
    row_button(line, "ADD", true).pressed.connect(this, [this, &field] { _add_typed(field); });
    Ink ink = strong_ink(13);
    ink.color = warn_color();
    auto& answer = add_wrapped(lines, Text(), ink);
    follow(
        answer, [this] { return _answer; },
        [&answer](const std::string& text) {
            answer.set_text(text);
            answer.set_visible(!text.empty());
        });
    show_while(lines, [this] { return _adding || !_answer.empty(); });
    static_cast<Button*>(to.find("add"))->pressed.connect(this, [this, &field] {
        _adding = !_adding;
        shell.refresh();
        // The field is visible from the next frame on
        if (_adding && _typed.empty()) after_frames(&field, 1, [&field] { field.take_focus(); });
    });
}
void FriendsPage::_add_typed(TextField& field) {
    const std::string nick = trim(_typed);
    if (nick.empty()) return;
    const bool own = is_own_nick(nick), known = main.friends->has(nick);
    _answer = own ? tr("That is your own name.") : known ? tr("%s is already on your friends list.", nick) : "";
    if (!own && !known) {
        _typed.clear();
        field.set_text({});
        main.friends->set(nick, true);
        main.friends->ask_feed();
    }
    shell.refresh();
}

// ---- Friends

void FriendsPage::_add_remove(Control& to, const std::string& nick) {
    auto& star = add_star(to, true, "Remove from friends");
    star.name = "remove " + nick;
    press_twice(star, "REMOVE?", [this, nick] { main.friends->set(nick, false); });
}
Control& FriendsPage::_add_online(Control& to, const Friend& one) {
    auto& card = add_card(to, {12, 10, 8, 10});
    Box box = card.box();
    box.edge = good_color().alpha(0.7f);
    box.border = {4, 1, 1, 1};
    card.set_box(box);
    card.expand();
    auto& lines = card.add<Column>(8);
    auto& line = lines.add<Row>(12);
    line.add<ChatAvatar>(one.id, 40.f).place(Align::center, Align::center);
    auto& words = text_column(line);
    add_name(words, shell, one.id, strong_ink(16));
    words.add<Label>(one.row.where.empty() ? tr("Online") : one.row.where, quiet_ink(13)).set_overflow(Overflow::cut);
    const bool narrow = scene.size().x < 1000;   // a narrow window, where the buttons get a line of their own
    Control& buttons = narrow ? static_cast<Control&>(lines.add<Flow>(Vec2{8, 8})) : line;
    add_way(buttons, main, one.row);
    if (one.chat) {
        auto& chat = row_button(buttons, "CHAT");
        chat.set_tooltip("Opens a private conversation in the room's chat");
        chat.pressed.connect(&card, [this, nick = one.id] { main.pm_convos->open(nick); });
    }
    if (!one.room.empty()) {
        auto& invite = row_button(buttons, "INVITE");
        invite.set_tooltip(tr("Send them a message asking them to join #%s", one.room));
        invite.pressed.connect(&card, [this, nick = one.id] { main.people->friend_rows->invite(nick); });
    }
    _add_remove(line, one.id);
    return card;
}
Control& FriendsPage::_add_offline(Control& to, const Friend& one) {
    auto& row = add_row(to);
    auto& line = row.add<Row>(12);
    auto& face = line.add<ChatAvatar>(one.id, 30.f);
    face.place(Align::center, Align::center);
    face.set_tint(Color().alpha(0.6f));
    auto& words = text_column(line);
    add_name(words, shell, one.id, quiet_ink(14));
    words.add<Label>(one.row.where, small_ink(12)).set_overflow(Overflow::cut);
    _add_remove(line, one.id);
    return row;
}

}

std::unique_ptr<Page> friends_page(Shell& shell) { return std::make_unique<FriendsPage>(shell); }
