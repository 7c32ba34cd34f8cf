#include "ui/connect/channel_browser.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_cards.h"
#include "ui/connect/channel_list.h"
#include "ui/frame/display_settings.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/frame/toasts.h"
#include "ui/kit/layers.h"
#include "ui/kit/popups.h"
#include "ui/records/records.h"
#include "ui/records/room_records.h"

namespace {

constexpr float GAP = 10;
constexpr size_t NAMES = 12;   // most names of players that a card lists

struct Status {
    std::string word;
    Color color;
};
Status status_of(const Channel& room, bool here) {
    if (here) return {tr("HERE"), good_color()};
    if (room.status == 1) return {tr("IN-GAME"), legible(Palette->NEON_YELLOW, Palette->BG_PANEL)};
    if (room.max > 0 && room.cur >= room.max) return {tr("FULL"), quiet_color()};
    return {tr("OPEN"), good_color()};
}
std::string seats(const Channel& room) {
    return room.max > 0 ? fmt("%d/%d", room.cur, room.max) : std::to_string(room.cur);
}

std::string company(const Channel& room) {
    const auto found = Net->channel_users.find(room_key(room.name));
    if (found == Net->channel_users.end() || found->second.empty()) return tr("· empty ·");
    const auto& nicks = found->second;
    std::string names;
    for (size_t i = 0; i < std::min(nicks.size(), NAMES); ++i)
        names += (names.empty() ? "" : ", ") + trim(plain_text(nicks[i]));
    return tr("In room: ") + names + (nicks.size() > NAMES ? tr("  +%d more", nicks.size() - NAMES) : "");
}
std::string own_record(const Value& past) {   // the player's record in a room; empty: he has never played there
    if (past["games"].integer() < 1) return {};
    std::string rules = tr("%s delay", past["delay"].integer() >= 1000 ? "1s" : "fast");
    if (past["clean"].flag()) rules += ", " + tr("clean gb");
    if (past["sniper"].flag()) rules += ", " + tr("sniper");
    rules += ", " + (past["specials"].flag() ? tr("specials") : tr("pure"));
    return tr("★ You: %d games, %d wins · last %s · %s", past["games"].integer(), past["wins"].integer(),
        past["last"].text("?"), rules);
}

class Window : public Popup {
public:
    explicit Window(MainScreen&);

protected:
    void arrange() override;

private:
    void _add_head(Control& to), _add_pager(Control& to);
    void _show_as(const std::string& view), _flip(int by), _render(), _fit_rows();
    void _add_card(const Channel&), _add_row(const Channel&);
    void _add_card_head(Control& to, const Channel&, bool here);
    bool _as_list() const { return Settings->channel_browser_view == "list"; }
    bool _is_here(const Channel& room) const {
        return !Net->current_channel.empty() && same_room(room.name, Net->current_channel);
    }
    void _join(const std::string& room);

    MainScreen& _main;
    Panel* _card;
    ScrollArea* _area;
    Grid* _grid;
    Row* _pager = nullptr;
    Label* _page_text = nullptr;
    Map _records;
    const float _size = float(chat_font_size());
    float _width = 0;
    int _columns = 1, _rows = 3, _page = 0;
    Soon _soon{this, [this] { _render(); }};
};

Window::Window(MainScreen& main) : _main(main), _records(main.records->rooms->merged()) {
    dark = 0.62f;
    Box box = dialog_box(Palette->NEON_CYAN);
    box.radius = 12;
    box.border = {1, 3, 1, 1};
    box.inner = {18, 14, 18, 14};
    _card = &add<Panel>(box);
    _card->set_pointer(Pointer::stop);
    auto& column = _card->add<Column>(12);
    _add_head(column);
    _area = &column.add<ScrollArea>();
    _area->set_min_size({0, 120});
    _area->expand();
    style_scrollbar(*_area);
    attach_scroll_hint(*_area);
    _grid = &_area->add<Grid>(_columns, Vec2{GAP, GAP});
    _add_pager(column);
    fit_to_window(*this, [this] {
        _width = std::min(scene.size().x - phone_or(48, 40), phone_or(1400, 900));
        _columns = _width >= 640 ? 2 : 1;
        _render();
        later(this, [this] { _fit_rows(); });
    });
    later(this, [this] { focus_first(*_grid); });
    _main.channel_list->changed.connect(this, [this] { _soon.ask(); });
    Net->channel_changed.connect(this, [this] { _soon.ask(); });
    Net->channel_users_updated.connect(this, [this] { _soon.ask(); });
    Net->disconnected.connect(this, [this] { remove(); });
    Net->request_channel_users();
}
void Window::arrange() {
    const float height = std::min(size().y - phone_or(30, 90), 900.f);
    _card->set_rect({std::max(10.f, std::floor((size().x - _width) / 2)),
        std::max(10.f, std::floor((size().y - height) / 2)), _width, height});
}
void Window::_add_head(Control& to) {
    auto& head = to.add<Row>(8);
    auto& title = head.add<Label>("⊞  " + tr("CHANNELS"), title_ink(_size + 6));
    title.expand();
    title.set_overflow(Overflow::cut);
    auto& views = head.add<Row>(6);
    views.place(Align::fill, Align::center);
    const struct {
        const char *key, *sign, *word;
    } all[] = {{"cards", "▦  ", "Cards"}, {"list", "☰  ", "List"}};
    for (const auto& [key, sign, word] : all) {
        auto& tab = add_tab(views, std::string());
        // An upright phone has no room for sign and word
        fit_to_window(tab, [&tab, sign = std::string(sign), word = tr(word)] {
            tab.set_text(phone_is_upright() ? word : sign + word);
        });
        tab.name = key;
        tab.set_on(_as_list() == (std::string_view(key) == "list"));
        tab.toggled.connect(this, [this, view = std::string(key)](bool on) {
            if (on) _show_as(view);
        });
    }
    auto& close = flat_button(head, std::string("✕"), quiet_color(), _size + 6, "Close");
    close.set_min_size({phone_or(48, 36), phone_or(48, 36)});
    close.pressed.connect(this, &Popup::dismiss);
}
void Window::_add_pager(Control& to) {
    _pager = &to.add<Row>(16);
    _pager->place(Align::center, Align::center);
    const auto arrow = [this](const char* sign, int by) {
        auto& button =
            flat_button(*_pager, std::string(sign), legible(Palette->NEON_CYAN, Palette->BG_PANEL), _size + 4);
        button.set_focus_mode(Focus::all);   // pads need the focus here to turn the pages
        button.set_min_size({phone_or(48, 36), phone_or(44, 32)});
        button.pressed.connect(this, [this, by] { _flip(by); });
    };
    arrow("◀", -1);
    _page_text = &_pager->add<Label>(Text(), Ink{.size = _size});
    _page_text->set_align(Align::center);
    _page_text->set_min_size({120, 0});
    arrow("▶", 1);
}

void Window::_show_as(const std::string& view) {
    Settings->channel_browser_view = view;
    Settings->save_settings();
    _page = 0;
    _render();
    later(this, [this] { _fit_rows(); });
}
void Window::_flip(int by) {
    _page += by;
    _render();
}
void Window::_fit_rows() {
    float tallest = 0;
    for (const Control* card : _grid->children()) tallest = std::max(tallest, card->size().y);
    if (_as_list() || tallest <= 1 || _area->size().y <= 1) return;
    const int rows = ChannelBrowser::rows_that_fit(_area->size().y, tallest);
    if (std::exchange(_rows, rows) != rows) _render();
}

void Window::_render() {
    const auto& rooms = Net->channels;
    const int all = int(rooms.size()), on_page = _columns * _rows, pages = std::max(1, (all + on_page - 1) / on_page);
    _page = std::clamp(_page, 0, pages - 1);
    std::string focused;   // the cards are replaced, and the focus has to stay on the same room
    for (const Control* card : _grid->children())
        if (scene.focus() && card->contains(scene.focus())) focused = card->name;
    _grid->clear();
    _grid->set_columns(_as_list() ? 1 : _columns);
    _pager->set_visible(!_as_list());
    _page_text->set_text(tr("Page %d / %d", _page + 1, pages));
    for (int i = _as_list() ? 0 : _page * on_page; i < (_as_list() ? all : std::min(all, (_page + 1) * on_page)); ++i) {
        const Channel& room = rooms[size_t(i)];
        _as_list() ? _add_row(room) : _add_card(room);
        Control& added = _grid->child(_grid->child_count() - 1);
        added.name = room.name;
        if (focused == room.name) focus_first(takes_focus(added) ? *_grid : added);
    }
}
void Window::_join(const std::string& room) {
    MainScreen& main = _main;
    remove();
    main.channel_list->join(room);
}

// ---- Cards

void Window::_add_card_head(Control& to, const Channel& room, bool here) {
    const float side = phone_or(96, 72);
    auto& head = to.add<Row>(12);
    auto& picture = head.add<CardPicture>(ChannelCards::art_key(room.name, room.desc), 8);
    picture.set_min_size({side, side});
    picture.place(Align::start, Align::start);
    auto& words = head.add<Column>(2);
    words.expand();
    words.place(Align::fill, Align::center);
    Ink name = title_ink(_size + 4);
    if (here) name.color = good_color();
    words.add<Label>("#" + room.name, name).set_overflow(Overflow::cut);
    words
        .add<Label>(tr(ChannelCards::type_label(room.name, room.desc)),
            Ink{.size = _size - 2, .color = legible(Palette->NEON_CYAN, Palette->BG_PANEL)})
        .set_overflow(Overflow::cut);
    auto& line = words.add<Row>(8);
    line.place(Align::start, Align::center);
    I18n->emoji_row(line, "👥  " + seats(room), {.size = _size - 2});
    line.add<Label>(std::string("·"), quiet_ink(_size - 2));
    const Status status = status_of(room, here);
    line.add<Label>(
        (here ? "▸ " : "") + status.word, Ink{.size = _size - 2, .color = status.color, .font = I18n->title_font(600)});
}
void Window::_add_card(const Channel& room) {
    const bool here = _is_here(room);
    const Color edge = here ? good_color() : Palette->NEON_CYAN.alpha(0.5f);
    auto& card = _grid->add<Panel>(Box{.fill = Palette->BG_PANEL.alpha(here ? 0.9f : 0.6f),
        .edge = edge,
        .radius = 8,
        .border = here ? 2.f : 1.f,
        .inner = 12});
    card.set_min_size({std::min(300.f, _width - 40), 0});
    card.expand();
    auto& column = card.add<Column>(4);
    _add_card_head(column, room, here);
    if (!trim(room.desc).empty()) add_wrapped(column, room.desc, quiet_ink(_size - 2));
    const std::string who = company(room);
    add_wrapped(column, who, who.starts_with("·") ? quiet_ink(_size - 3) : Ink{.size = _size - 3});
    if (const std::string past = own_record(_records[RoomRecords::history_key(room.name)]); !past.empty())
        add_wrapped(column, past, {.size = _size - 3, .color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL)});
    column.add().expand();
    auto& join = small_button(column, here ? Text("▸ " + tr("You are here")) : Text("JOIN"));
    Look look = small_look(!here && room.cur > 0 && room.status == 0);
    look.ink.size = _size - 1;
    join.set_look(look);
    join.set_min_size({0, phone_or(48, 34)});
    join.set_disabled(here);
    join.pressed.connect(this, [this, name = room.name] { _join(name); });
}

// ---- The list

void Window::_add_row(const Channel& room) {
    const bool here = _is_here(room);
    auto& row = _grid->add<Button>();
    Look look = row_look(here);
    look.normal.box->edge = here ? good_color() : Palette->NEON_CYAN.alpha(0.28f);
    look.normal.box->border = here ? 2.f : 1.f;
    look.hover.box->edge = here ? good_color() : Palette->NEON_CYAN;
    look.hover.box->border = look.normal.box->border;
    row.set_look(look);
    row.set_min_size({0, phone_or(52, 38)});
    row.expand();
    auto& line = row.add<Row>(12);
    line.set_margin({12, 4, 12, 4});
    line.set_pointer(Pointer::ignore);
    const auto add = [&](const std::string& text, float size, Color c, float width) -> Label& {
        auto& label = line.add<Label>(text, Ink{.size = size, .color = c});
        label.set_overflow(Overflow::cut);
        label.set_min_size({width, 0});
        return label;
    };
    const Status status = status_of(room, here);
    const bool wide = _width >= 36 * _size;   // a narrow row only has room for name, seats and status
    auto& name = add("#" + room.name, _size + 1, here ? good_color() : Palette->TEXT_BRIGHT, wide ? 11 * _size : 0);
    if (wide) {
        add(tr(ChannelCards::type_label(room.name, room.desc)), _size - 3,
            legible(Palette->NEON_CYAN, Palette->BG_PANEL), 11 * _size);
        add(_width >= 700 ? room.desc : "", _size - 3, quiet_color(), 0).expand();
    } else name.expand();
    add(seats(room), _size - 2, room.cur > 0 ? Palette->TEXT_BRIGHT : quiet_color(), 2.5f * _size)
        .set_align(Align::end);
    add(status.word, _size - 3, status.color, 4.5f * _size).set_align(Align::end);
    if (here) return;
    row.set_cursor(Cursor::hand);
    row.set_tooltip(tr("Join #%s", room.name));
    row.pressed.connect(this, [this, name = room.name] { _join(name); });
}

}

ChannelBrowser::ChannelBrowser(MainScreen& main) : _main(main) {
    Net->channel_list.connect(this, [this] {
        if (std::exchange(_wanted, false)) later(this, [this] { open(); });
    });
    const auto forget = [this] { _wanted = false; };
    Net->disconnected.connect(this, forget);
    Game->game_started.connect(this, forget);
    main.screens->switched.connect(this, forget);
}
void ChannelBrowser::open() {
    close();
    if (!Net->channels.empty())
        return void(_window = Weak<Popup>(_main.popups->open<Window>(Layer::ROOM_BROWSER, _main)));
    _wanted = Net->is_connected_to_server();
    if (!_wanted) return _main.toasts->status(tr("Connect to a server to browse its rooms."));
    Net->request_channels();
    _main.toasts->status(tr("Fetching the room list…"));
}
void ChannelBrowser::close() {
    if (_window) _window->remove();
}
int ChannelBrowser::rows_that_fit(float room, float tallest_card) {
    return std::clamp(int(std::floor(room / (tallest_card + GAP) + 0.35f)), 2, 4);
}
