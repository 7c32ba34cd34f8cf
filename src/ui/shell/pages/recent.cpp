#include "core/room_name.h"
#include "ui/connect/channel_cards.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/friends.h"
#include "ui/lobby/pm_convos.h"
#include "ui/people/challenges.h"
#include "ui/people/people.h"
#include "ui/records/last_round.h"
#include "ui/records/records.h"
#include "ui/records/rivals.h"
#include "ui/shell/pages.h"
#include "ui/shell/pages/person.h"

namespace {

struct Opponent {                // all that a row shows
    std::string id{}, about{};   // id: the nick
    FriendRows::Row way{};
    bool befriended = false, challenges = false, messages = false;
    bool operator==(const Opponent&) const = default;
};

struct LastMatch {
    std::string room{}, outcome{};
    bool won = false;
    int delta = 0;   // change of the rating
    bool operator==(const LastMatch&) const = default;
};

class RecentPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;

private:
    std::vector<Opponent> _read() const;
    std::optional<LastMatch> _last() const;
    void _add_last(Control& to, const LastMatch&);
    Control& _add(Control& to, const Opponent&);
    Shared<std::vector<Opponent>> _all{this, changed, [this] { return _read(); }};
};

std::vector<Opponent> RecentPage::_read() const {
    std::vector<Opponent> all;
    for (const Rivals::Recent& met : Rivals::recent()) {
        const FriendRows::Row place = whereabouts(main, met.nick);
        std::string about;
        const auto say = [&about](const std::string& part) {
            if (!part.empty()) about += (about.empty() ? "" : "  ·  ") + part;
        };
        if (place.online)
            say(tr("Online") + (place.chan.empty() ? "" : " · " + ChannelCards::display_name(place.chan)));
        say(record_against(met.nick));
        if (!same_room(met.room, place.chan)) say(ChannelCards::display_name(met.room));
        say(short_ago(met.at));
        all.push_back({met.nick, about, place, main.friends->has(met.nick),
            main.people->challenges->can_challenge(met.nick), main.pm_convos->possible()});
    }
    return all;
}

Control* RecentPage::build(Control& head, Control& body) {
    add_head(head);
    add_live(
        body, [this] { return _last(); },
        [this](Control& to, const std::optional<LastMatch>& last) {
            if (last) _add_last(to, *last);
        });
    show_while(add_caption(body, "RECENT OPPONENTS"), [this] { return !_all().empty() || _last(); });
    add_list(
        body, [this] { return _all(); },
        [this](Control& to, const Opponent& one) -> Control& { return _add(to, one); });
    add_live(
        body, [this] { return _all().empty(); },
        [](Control& to, bool none) {
            if (none)
                add_note(to,
                    "Nobody yet. The last five people you play show up here, so you can add them as a friend or challenge them to a rematch.");
        });
    return nullptr;
}

std::optional<LastMatch> RecentPage::_last() const {
    const RoundReport* const round = main.records->last_round->report();
    if (!round) return {};
    return LastMatch{ChannelCards::display_name(round->room), round->outcome(), round->won,
        round->on_ladder.rating > 0 ? round->on_ladder.delta : round->overall.delta};
}
void RecentPage::_add_last(Control& to, const LastMatch& last) {
    const Color color = last.won ? legible(Palette->NEON_YELLOW, Palette->BG_PANEL) : quiet_color();
    auto& frame = add_card(to, 0);
    Box box = frame.box();
    box.edge = color;
    box.border = {4, 1, 1, 1};
    frame.set_box(box);
    auto& card = frame.add<Button>();
    card.name = "last match";
    card.set_look(padded(row_look(), {14, 9, 16, 11}));
    card.pressed.connect(this, [this] { shell.go("result"); });
    auto& line = card.add<Row>(14);
    auto& words = text_column(line);
    words.add<Label>("YOUR LAST MATCH", small_ink(12));
    Ink ink = strong_ink(18);
    ink.color = color;
    words.add<Label>(last.outcome + (last.room.empty() ? "" : "  ·  " + last.room), ink).set_overflow(Overflow::cut);
    if (last.delta != 0) {
        Ink change = strong_ink(20);
        change.color = legible(last.delta > 0 ? Palette->NEON_CYAN : Palette->NEON_MAGENTA, Palette->BG_PANEL);
        line.add<Label>(fmt("%+d", last.delta), change);
    }
    Ink more = strong_ink(13);
    more.color = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
    line.add<Label>(tr("Details") + "  ›", more);
    press_through(card);
}

Control& RecentPage::_add(Control& to, const Opponent& one) {
    const bool single = shell.shape().single;
    auto& row = add_row(to);
    auto& lines = row.add<Column>(8);
    auto& line = lines.add<Row>(12);
    line.add<ChatAvatar>(one.id, 38.f).place(Align::center, Align::center);
    auto& words = text_column(line);
    add_name(words, shell, one.id);
    add_wrapped(words, one.about, quiet_ink(13));
    Control& buttons = single ? static_cast<Control&>(lines.add<Flow>(Vec2{8, 8})) : line;
    add_way(buttons, main, one.way);
    if (one.challenges) {
        auto& challenge = row_button(buttons, "CHALLENGE");
        challenge.set_tooltip("Challenge them to Pugilox");
        challenge.pressed.connect(&row, [this, nick = one.id] { main.people->challenges->challenge(nick); });
    }
    if (one.messages)
        row_button(buttons, "MESSAGE").pressed.connect(&row, [this, nick = one.id] { main.pm_convos->open(nick); });
    const Text tip = one.befriended ? Text("Remove from friends") : Text("Add to your friends");
    auto& star = single ? add_star(line, one.befriended, tip)
                        : row_button(buttons, one.befriended ? Text("★ FRIEND") : Text("+ FRIEND"));
    star.name = "friend " + one.id;
    star.set_tooltip(tip);
    star.pressed.connect(&row, [this, nick = one.id, on = !one.befriended] { main.friends->set(nick, on); });
    return row;
}

}

std::unique_ptr<Page> recent_page(Shell& shell) { return std::make_unique<RecentPage>(shell); }
