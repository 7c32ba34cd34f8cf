#include "ui/connect/channel_column.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_browser.h"
#include "ui/connect/channel_list.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/decor.h"
#include "ui/kit/flourishes.h"
#include "ui/kit/kit.h"
#include "ui/kit/scrolling.h"
#include "ui/lobby/lobby.h"

ChannelColumn::ChannelColumn(MainScreen& main) : Column(6), _main(main) {
    auto& browse = add<Button>("⊞  " + tr("Browse channels"));
    Look look = small_look();
    look.ink = {.size = float(list_font_size()), .font = look.ink.font};
    browse.set_look(look);
    browse.set_tooltip("See every channel as a card — image, players, and your history");
    browse.pressed.connect(this, [this] { _main.channel_browser->open(); });

    auto& box = classic_scroll_box(*this);
    box.expand();
    _area = &box.add<ScrollArea>();
    style_scrollbar(*_area, BarShows::while_pointer_moves);
    attach_scroll_hint(*_area);
    _rows = &_area->add<Column>(2);
    _main.channel_list->changed.connect(this, [this] { _soon.ask(); });
    Net->channel_changed.connect(this, [this] { _soon.ask(); });
    shown_changed.connect(this, [this] {
        if (_outdated) _fill();
    });
    _fill();
}

static std::string words(const Channel& room, bool here) {
    const bool full = room.max > 0 && room.cur >= room.max;
    return fmt("%s#%s  (%s)", here ? "▸ " : "", room.name, full ? tr("FULL") : fmt("%d/%d", room.cur, room.max));
}
static MarqueeLabel& add_name(Control& to, const Channel& room, bool here) {
    const bool full = room.max > 0 && room.cur >= room.max;
    const Color here_color = classic_chrome() ? Color{0, 0.5f, 0.15f} : good_color();
    auto& name = to.add<MarqueeLabel>(words(room, here), Ink{.size = float(list_font_size()),
                                                             .color = here ? here_color
                                                                    : full ? quiet_color()
                                                                           : log_ink().color});
    if (!here && lower(room.desc).find("raid") != room.desc.npos) name.set_special(true);
    return name;
}
static std::string about(const Channel& room) { return room.desc.empty() ? "" : fmt("#%s — %s", room.name, room.desc); }

Control& ChannelColumn::_add_row(const Channel& room, bool here) {
    auto& row = _rows->add<Button>();
    Look look = row_look(here);
    look.normal.box->inner = {8, 6, 4, 6};   // narrow margins, so that the room's name and count fit
    row.set_look(look);
    row.set_min_size({0, std::max(phone_or(38, 28), float(list_font_size()) + phone_or(14, 12))});
    row.set_tooltip(!room.desc.empty() ? Text(about(room)) : is_phone() ? Text("Tap to join") : Text("Click to join"));
    auto& name = add_name(row, room, here);
    name.place(Align::fill, Align::center);
    name.set_pointer(Pointer::ignore);
    row.pressed.connect(this, [this, room = room.name] { _main.channel_list->join(room); });
    return row;
}
Control& ChannelColumn::_add_plain_row(const Channel& room, bool here) {
    auto& row = _rows->add<Row>(6);
    row.set_tooltip(about(room));
    auto& name = add_name(row, room, here);
    name.place(Align::fill, Align::center);
    name.expand();
    auto& join = small_button(row, here ? Text("HERE") : Text("JOIN"));
    join.set_min_size({phone_or(66, 56), phone_or(40, 32)});
    join.set_disabled(here);
    join.pressed.connect(this, [this, room = room.name] { _main.channel_list->join(room); });
    return row;
}

void ChannelColumn::_fill() {
    if ((_outdated = !shown())) return;
    const std::string current = room_key(Net->current_channel);
    const Vec2 offset = _area->offset();
    std::string focused;   // the rows are replaced, and the focus has to stay on the same room
    for (Control* row : _rows->children())
        if (scene.focus() && row->contains(scene.focus())) focused = row->name;
    _rows->clear();

    Control* here = nullptr;
    const auto before = std::exchange(_counts, {});
    for (const Channel& room : Net->channels) {
        const bool is_current = !current.empty() && room_key(room.name) == current;
        Control& row =
            Settings->partyline_style == Lobby::grouped ? _add_row(room, is_current) : _add_plain_row(room, is_current);
        row.name = room.name;
        if (is_current) here = &row;
        if (!focused.empty() && room.name == focused)
            if (Control* const stop = takes_focus(row) ? &row : first_stop(row)) stop->take_focus();
        const auto known = before.find(room.name);
        if (known != before.end() && known->second != room.cur && Settings->ambience > 0) pulse(row);
        _counts[room.name] = room.cur;
    }
    const bool scroll_there = here && std::exchange(_scrolled_for, current) != current;
    suppress_scrollbar_flash(*_area);
    later(_rows, [this, offset, there = Weak<Control>(scroll_there ? here : nullptr)] {
        _area->set_offset(offset);
        if (there) _area->reveal(*there);
    });
}
