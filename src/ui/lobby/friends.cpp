#include "ui/lobby/friends.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/kit.h"
#include "ui/kit/popups.h"
#include "ui/kit/scrolling.h"
#include "ui/lobby/chat_view.h"
#include "ui/lobby/presence_feed.h"
#include "ui/lobby/roster.h"
#include "ui/people/friend_rows.h"
#include "ui/people/people.h"
#include <set>

Friends::Friends(MainScreen& main) : _main(main), _feed(std::make_unique<PresenceFeed>(main)) {
    const auto tell = [this](auto&... signals) { (signals.connect(this, [this] { changed.emit(); }), ...); };
    tell(Net->player_joined, Net->player_left, Net->player_moved, Net->disconnected);
}

Friends::~Friends() = default;
void Friends::ask_feed() { _feed->ask(); }

bool Friends::has(const std::string& nick) const {
    return std::any_of(Settings->friend_nicks.begin(), Settings->friend_nicks.end(), same_nick_as(nick));
}
void Friends::set(const std::string& nick, bool on) {
    const std::string name = trim(plain_text(nick));
    if (name.empty() || has(nick) == on) return;
    if (on) Settings->friend_nicks.push_back(name);
    else std::erase_if(Settings->friend_nicks, same_nick_as(nick));
    Settings->save_settings();
    _main.chat->say(on ? rich("Added %s to friends", name) : rich("Removed %s from friends", name), Tone::info);
    if (on && Net->is_connected_to_server()) Net->request_channel_users();
    _main.roster->refresh();
    _main.people->changed.emit();
}

std::vector<Friends::Online> Friends::in_feed() const {
    std::set<std::string> left;
    for (const std::string& nick : Settings->friend_nicks) left.insert(kept_key(nick));
    std::vector<Online> found;
    for (const Presence::Server& server : presence.servers)
        for (const Presence::Player& player : server.players)
            if (left.erase(kept_key(player.nick)) > 0)
                found.push_back(
                    {player.nick, server.host, server.port, server.kind, server.name, player.room, player.watching});
    return found;
}
// ---- The button

using Rows = std::vector<FriendRows::Row>;
static int online_among(const Rows& rows) {
    return int(std::count_if(rows.begin(), rows.end(), [](auto& row) { return row.online; }));
}

void Friends::build_button(Control& to) {
    auto& button = flat_button(
        to, std::string(), legible(Palette->NEON_CYAN, Palette->BG_PANEL), phone_or(16, 14), "Friends online");
    button.set_min_size({phone_or(62, 54), 0});
    button.pressed.connect(this, &Friends::open);
    changed.connect(&button, [this, &button] { _show_count(button); });
    _show_count(button);
}
void Friends::_show_count(Button& button) const {
    const bool any = !Settings->friend_nicks.empty();
    const int count = online_among(_main.people->friend_rows->rows());
    button.set_text(any ? fmt("👥 %d", count) : std::string());
    button.set_disabled(!any);
    button.set_tint({1, 1, 1, !any ? 0 : count > 0 ? 1 : 0.55f});
}

// ---- The drawer

namespace {
class Drawer : public Popup {
public:
    Drawer(MainScreen& main) : _main(main) {
        dark = 0.5f;
        const float width = is_phone() ? std::min(0.86f * scene.size().x, 400.f) : 340;
        const Color ground = Palette->BG_PANEL.mix(Palette->BG_DEEP, 0.35f).alpha(0.98f);
        auto& panel = add<Panel>(Box{.fill = ground,
            .edge = Palette->NEON_CYAN.alpha(0.85f),
            .radius = {16, 0, 0, 16},
            .border = {2, 0, 0, 0},
            .inner = 14});
        panel.set_pointer(Pointer::stop);
        panel.place(Align::end, Align::fill);
        panel.set_min_size({width, 0});
        auto& lines = panel.add<Column>(8);
        auto& head = lines.add<Row>(8);
        _title = &head.add<Label>(std::string(), title_ink(phone_or(21, 19)));
        _title->set_overflow(Overflow::cut);
        _title->expand();
        flat_button(head, std::string("✕"), quiet_color(), 20, "Close").pressed.connect(this, &Popup::dismiss);
        const ScrollColumn list = scroll_column(lines, 6, 0);
        list.area.expand();
        list.column.set_margin({0, 0, phone_or(18, 12), 0});
        _list = &list.column;
        _fill();
        if (Settings->ambience > 0) {
            fade_to(0, 0);
            fade_to(1, 280, Ease::sine);
            panel.set_shift({width, 0});
            panel.shift_to({}, 280, Ease::cubic_out);
        }
        later(this, [this] { focus_first(*_list); });
        main.friends->changed.connect(this, [this] { _fill(); });
    }

private:
    void _fill() {
        _list->clear();
        const Rows all = _main.people->friend_rows->rows();
        const int online = online_among(all);
        _title->set_text(
            "👥  " + (online > 0 ? tr("Friends — %d online", online) : tr("Friends — %d", int(all.size()))));
        if (all.empty())
            add_wrapped(*_list, "No friends yet. Add one from a player's profile card.", quiet_ink(phone_or(17, 14)));
        for (const FriendRows::Row& known : all) _add(known);
    }
    void _add(const FriendRows::Row& known) {
        const bool online = known.online;
        Box box = card_box();
        box.inner = 9;
        box.edge = Palette->NEON_CYAN.alpha(online ? 0.22f : 0.08f);
        auto& row = _list->add<Panel>(box).add<Row>(8);
        auto& dot = row.add<Panel>(Box{.fill = online ? good_color() : Palette->TEXT_DIM.alpha(0.4f), .radius = 5});
        dot.set_min_size({10, 10});
        dot.place(Align::start, Align::center);
        auto& words = row.add<Column>(0);
        words.expand();
        Ink name = strong_ink(phone_or(18, 16));
        if (!online) name.color = quiet_color();
        words.add<Label>(plain_text(known.nick), name).set_overflow(Overflow::cut);
        words.add<Label>(known.where, small_ink(phone_or(14, 12))).set_overflow(Overflow::cut);
        if (known.joinable || known.watchable) {
            auto& go = small_button(row, known.joinable ? Text("JOIN") : Text("WATCH"), true);
            go.set_min_size({0, phone_or(44, 0)});
            go.pressed.connect(this, [this, known] {
                remove();
                _main.people->friend_rows->join(known, known.watchable);
            });
        }
        flat_button(row, std::string("✕"), legible(Palette->NEON_MAGENTA, Palette->BG_PANEL), 18, "Remove")
            .pressed.connect(this, [this, nick = known.nick] { _main.friends->set(nick, false); });
    }
    MainScreen& _main;
    Label* _title;
    Column* _list;
};
}

void Friends::open() {
    if (!Settings->friend_nicks.empty()) _main.popups->open<Drawer>(0, _main);
}
