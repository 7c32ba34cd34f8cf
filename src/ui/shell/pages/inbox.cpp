#include "net/net.h"
#include "platform/system/system.h"
#include "ui/frame/toasts.h"
#include "ui/people/people.h"
#include "ui/shell/pages.h"
#include "ui/shell/pages/person.h"

namespace {

constexpr struct {
    const char *key, *title;
    std::array<std::string_view, 3> kinds;
} FILTERS[] = {{"friends", "FRIENDS", {"friend", "friends", "challenge"}}, {"rooms", "ROOMS", {"room"}},
    {"achv", "ACHIEVEMENTS", {"achv", "theme", "theme_hint"}}, {"ranked", "RANKED", {"ranked"}},
    {"raids", "RAIDS", {"raid"}}};

struct Entry {   // all that a row shows
    std::string id{}, glyph{}, text{}, age{}, button{};
    std::string page{}, room{};   // where the button leads: one of page, room and friend_there is set
    FriendRows::Row friend_there{};
    bool operator==(const Entry&) const = default;
};

class InboxPage : public Page {
public:
    explicit InboxPage(Shell& shell) : Page(shell) {
        changed.connect(this, [this] {
            if (this->shell.shows("inbox")) _seen();
        });
    }
    Control* build(Control& head, Control& body) override;
    void opened() override { _seen(); }

private:
    void _seen() {
        if (main.toasts->inbox_unread > 0) main.toasts->inbox_read();
    }
    std::vector<Chip> _chips() const;
    std::vector<Entry> _shown() const;
    void _add_action(Entry&, const Notice&) const;
    Control& _add(Control& to, const Entry&);
    ListFilter _filter;
};

std::string category(const std::string& kind) {
    for (const auto& [key, title, kinds] : FILTERS)
        if (std::find(kinds.begin(), kinds.end(), kind) != kinds.end()) return key;
    return "";
}
std::vector<Chip> InboxPage::_chips() const {
    const std::vector<Notice>& all = main.toasts->inbox;
    std::vector<Chip> chips{{"", tr("ALL") + fmt("  %d", int(all.size()))}};
    for (const auto& filter : FILTERS) {
        const auto count = std::count_if(
            all.begin(), all.end(), [&filter](const Notice& one) { return category(one.kind) == filter.key; });
        chips.push_back({filter.key, tr(filter.title) + fmt("  %d", count)});
    }
    return chips;
}

// ---- The button of a notice

void InboxPage::_add_action(Entry& entry, const Notice& notice) const {
    const std::string &kind = notice.kind, nick = notice.data["nick"].text(),
                      ranks = Net->ladders.empty() ? "career" : "ranked";
    const auto lead = [&entry](const char* button, const std::string& page) {
        entry.button = tr(button), entry.page = page;
    };
    if (kind == "friend" || kind == "challenge") {
        if (!nick.empty()) lead("PROFILE", "who/" + nick);
        if (kind == "challenge") return;
        for (const FriendRows::Row& row : main.people->friend_rows->rows()) {
            if (!same_person(row.nick, nick) || !(row.joinable || row.watchable)) continue;
            entry.button = row.joinable ? tr("JOIN") : tr("WATCH");
            entry.friend_there = row;
            return;
        }
    } else if (kind == "friends") lead("FRIENDS", "friends");
    else if (kind == "recap") lead("VIEW", "recap/" + notice.data["key"].text());
    else if (kind == "ranked") lead("RANKED", ranks);
    else if (kind == "achv") lead("VIEW", notice.data["where"].text() == "solo" ? "solo_achv" : ranks);
    else if (kind == "theme") lead("USE IT", "picker/theme/" + notice.data["theme"].text());
    else if (kind == "theme_hint") lead("HOW TO UNLOCK", "picker/theme/" + notice.data["theme"].text());
    else if (kind == "room" && !notice.data["room"].text().empty())
        entry.button = tr("JOIN"), entry.room = notice.data["room"].text();
    else if (kind == "raid") entry.button = tr("PLAY A RAID"), entry.room = mode_room("raid", shell.wishes, is_phone());
}
std::vector<Entry> InboxPage::_shown() const {
    std::vector<Entry> shown;
    for (const Notice& notice : main.toasts->inbox) {
        if (!_filter.chip.empty() && category(notice.kind) != _filter.chip) continue;
        Entry entry{.id = notice.glyph + notice.text,
            .glyph = notice.glyph,
            .text = notice.text,
            .age = short_ago(int64_t(notice.t))};
        _add_action(entry, notice);
        shown.push_back(std::move(entry));
    }
    return shown;
}

// ---- The page

Control* InboxPage::build(Control& head, Control& body) {
    auto& clear = row_button(add_head(head), "CLEAR");
    clear.name = "clear";
    show_while(clear, [this] { return !main.toasts->inbox.empty(); });
    clear.pressed.connect(this, [this] {
        _filter = {};
        main.toasts->clear_inbox();
    });
    add_chips(head, shell, _filter, [this] { return _chips(); });
    add_list(
        body, [this] { return _shown(); },
        [this](Control& to, const Entry& entry) -> Control& { return _add(to, entry); });
    add_live(
        body, [this] { return std::pair(main.toasts->inbox.empty(), _shown().empty()); },
        [](Control& to, const auto& now) {
            const auto [empty, none] = now;
            if (empty)
                add_note(to,
                    "Nothing here yet. Friends coming online, achievements, rating changes, starred rooms and raid results land here as they happen.");
            else if (none) add_note(to, "Nothing of this kind this session.");
        });
    return first_stop(body);
}
Control& InboxPage::_add(Control& to, const Entry& entry) {
    auto& row = add_row(to);
    auto& line = row.add<Row>(12);
    auto& glyph = line.add<Label>(entry.glyph, strong_ink(20));
    glyph.set_min_size({30, 0});
    glyph.set_align(Align::center);
    auto& words = text_column(line);
    add_wrapped(words, entry.text, strong_ink(14));
    words.add<Label>(entry.age, small_ink(12));
    if (entry.button.empty()) return row;
    auto& button = row_button(line, entry.button, !entry.room.empty() || entry.friend_there.online);
    button.pressed.connect(&row, [this, entry] {
        if (entry.friend_there.online) main.people->friend_rows->join(entry.friend_there, entry.friend_there.watchable);
        else if (!entry.room.empty()) shell.play(entry.room.starts_with('#') ? entry.room : "#" + entry.room);
        else shell.go(entry.page);
    });
    return row;
}

}

std::unique_ptr<Page> inbox_page(Shell& shell) { return std::make_unique<InboxPage>(shell); }
