#include "core/this_player.h"
#include "ui/lobby/chat_avatar.h"
#include "ui/lobby/chat_view.h"
#include "ui/shell/pages.h"

namespace {

struct Muted {
    std::string id{};   // the nick
    bool operator==(const Muted&) const = default;
};

class MutesPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;

private:
    std::vector<Muted> _shown() const;
    ListFilter _filter;
};

std::vector<Muted> MutesPage::_shown() const {
    std::vector<Muted> shown;
    for (const std::string& nick : this_player().muted_nicks)
        if (const std::string name = trim(plain_text(nick)); _filter.finds({name})) shown.push_back({name});
    return shown;
}

Control* MutesPage::build(Control& head, Control& body) {
    constexpr size_t MANY = 8;
    add_head(head,
        [] { return this_player().muted_nicks.empty() ? "" : tr("%d muted", int(this_player().muted_nicks.size())); });
    auto& filter = add_filter(head, _filter, [] { return std::vector<Chip>(); }, "Find a player…");
    show_while(filter, [this] { return this_player().muted_nicks.size() > MANY || _filter.narrows(); });
    add_live(
        body, [this] { return std::pair(int(this_player().muted_nicks.size()), _shown().empty()); },
        [](Control& to, const auto& now) {
            const auto [all, none] = now;
            if (all == 0) add_note(to, "Nobody is muted. Mute someone from their player page.");
            else if (none) add_note(to, tr("Nobody matches that. Clear the filter to see all %d.", all));
        });
    add_list(
        body, [this] { return _shown(); },
        [this](Control& to, const Muted& one) -> Control& {
            auto& row = add_row(to);
            auto& line = row.add<Row>(12);
            line.add<ChatAvatar>(one.id, 34.f).place(Align::center, Align::center);
            auto& words = text_column(line);
            add_name(words, shell, one.id);
            add_wrapped(words, "Hidden from chat and the partyline.", quiet_ink(13));
            auto& unmute = row_button(line, "UNMUTE");
            unmute.name = "unmute " + one.id;
            unmute.pressed.connect(&row, [this, nick = one.id] {
                main.chat->set_muted(nick, false);
                shell.refresh();
            });
            return row;
        });
    return nullptr;
}

}

std::unique_ptr<Page> mutes_page(Shell& shell) { return std::make_unique<MutesPage>(shell); }
