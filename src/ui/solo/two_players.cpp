#include "ui/solo/two_players.h"
#include "base/clock.h"
#include "core/audio.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/connect/carousel.h"
#include "ui/connect/full_game.h"
#include "ui/field/round_panel.h"
#include "ui/frame/main_screen.h"
#include "ui/frame/screens.h"
#include "ui/kit/popups.h"
#include "ui/kit/scenes/backdrop.h"
#include "ui/play/key_card.h"
#include "ui/play/round_flow.h"
#include "ui/records/achievements.h"
#include "ui/records/records.h"
#include "ui/solo/game_setup.h"
#include "ui/solo/solo_start.h"
#include "ui/solo/two_players_half.h"
#include "ui/solo/two_players_keys.h"

namespace {
constexpr float SEAM = 26;                           // between the halves: fingers there count for nobody
constexpr Vec2 ACROSS{440, 940}, BESIDE{900, 440};   // units that have to fit
constexpr float LONGEST_STEP = 0.1f;                 // seconds: after a stall pieces fall no further than that

// Holds the match. While the device lies between the players, the match is always higher than wide, and turned in a
// wide window.
class Table : public Control {
public:
    explicit Table(bool across) : view(add()), _across(across) {}
    Control& view;

protected:
    void arrange() override {
        const bool turned = _across && size().x > size().y;
        const Vec2 room = turned ? Vec2{size().y, size().x} : size();
        view.set_rect({(size() - room) * 0.5f, room});
        view.set_turn(turned ? TAU / 4 : 0);
    }

private:
    bool _across;
};

// The line between the halves glows toward the player whose stack is higher.
void draw_line(Canvas& c, const LocalVersus& match, bool across) {
    const Vec2 room = c.size();
    const auto strip = [&](float from, float width) {
        return across ? Rect{0, room.y / 2 + from, room.x, width} : Rect{room.x / 2 + from, 0, width, room.y};
    };
    const int more =
        match.state == LocalVersus::play ? match.players[1].board.height() - match.players[0].board.height() : 0;
    const float much = std::min(1.f, float(std::abs(more)) / 12),
                pulse = 0.6f + 0.4f * float(std::sin(0.006 * double(now_ms())));
    constexpr int BANDS = 7;
    const float width = 46 * much / BANDS;
    for (int i = 0; i < BANDS && more; ++i)
        c.fill(strip(more > 0 ? -float(i + 1) * width : float(i) * width, width),
            {1, 0.32f, 0.26f, 0.16f * much * (1 - float(i) / BANDS) * pulse});
    c.fill(strip(-1 - much, 2 + 2 * much),
        Palette->NEON_CYAN.mix({1, 0.4f, 0.32f}, much).alpha(0.55f + 0.3f * much * pulse));
}
}

TwoPlayers::TwoPlayers(MainScreen& main) : _main(main) {
    main.first_look.connect(this, [this](const Event& e) {
        if (e.kind == Event::press || e.kind == Event::key_down || e.kind == Event::pad_down)
            _touched = e.kind == Event::press && e.touch();
    });
    _frames = each_frame(this, [this](float seconds) { _step(std::min(seconds, LONGEST_STEP)); });
    _frames.stop();
    pads.changed.connect(this, [this] {   // a pad has come or gone, so players and signs change
        _pause();
        if (_match) _refresh();
        if (_panel) scene.came_by_itself(*_panel);
    });
    window.focus_changed.connect(this, [this] {
        if (!window.focused()) _pause();
    });
}
TwoPlayers::~TwoPlayers() = default;

// ---- The set-up

void TwoPlayers::open() {
    if (only_in_full_game(*_main.popups, WebLite::solo_out("versus"))) return;
    const bool across = _touched;
    Dialog& dialog = _main.popups->make_dialog("2 PLAYERS — LOCAL", Palette->NEON_CYAN);
    Column& content = dialog.content();
    const char* const text =
        across
            ? "Two players share one device: Player 1 on the bottom, Player 2 on top (flipped to face you). Hold the phone in portrait. Tap to rotate, drag to move, "
              "flick down to drop; use the SELF / SEND / DISCARD buttons for specials."
            : "Two players sit before one screen. Player 1 has the arrow keys and the right well, Player 2 the keys around W, A, S, D and the left one. A pad is "
              "Player 2's; with two pads each has one.";
    add_wrapped(content, tr(text), quiet_ink(phone_or(16, 14)));
    Strip& options = add_options(content);
    const Choice& specials = add_option(options, "Specials", {"Pure", "Specials (2.0)"}, 1);
    const Choice& rotation = add_option(options, "Rotation", {"Classic", "SRS + 7-bag"}, 0);
    const Choice& pieces = add_option(options, "Pieces", {"Random (independent)", "Same for both players"}, 0);
    Button& go = dialog.button("START", Palette->NEON_CYAN);
    go.pressed.connect(this, [&, this, across] {
        const LocalVersus::Rules rules{
            .specials = specials.picked() == 1, .srs = rotation.picked() == 1, .same_pieces = pieces.picked() == 1};
        dialog.remove();
        start(rules, across);
    });
    dialog.button("Cancel", Palette->TEXT_DIM).pressed.connect(&dialog, &Popup::dismiss);
    later(&go, [&go] { go.take_focus(); });
}

// ---- Coming and going

void TwoPlayers::start(LocalVersus::Rules rules, bool across) {
    _main.solo->leave_server();
    _main.round->set_lead(nullptr);
    _main.carousel->close();
    _rules = rules;
    _across = across;
    if (is_phone() && across) window.set_turn(Window::portrait);
    _main.screens->show(*this);
    _begin();
}
void TwoPlayers::_begin() {
    _match = std::make_unique<LocalVersus>(_rules);
    _keys = std::make_unique<TwoPlayersKeys>(*_match);
    _refresh();
    _frames.start();
    _main.backdrop->set_calm(true);
    Audio->play_music();
}
void TwoPlayers::closed() {
    _frames.stop();
    _match.reset();
    _refresh();
    if (is_phone()) window.set_turn(Window::any);
}
void TwoPlayers::_leave() { _main.screens->show_front(); }   // which ends the match

float TwoPlayers::scale() const {
    if (!_across && !is_phone()) return 1;
    const Vec2 pixels = window_pixels();
    const float fits = _across
                         ? std::min(std::min(pixels.x, pixels.y) / ACROSS.x, std::max(pixels.x, pixels.y) / ACROSS.y)
                         : std::min(pixels.x / BESIDE.x, pixels.y / BESIDE.y);
    return fits / std::min(pixels.x / 1280, pixels.y / 860);
}

// ---- What shows

void TwoPlayers::_refresh() {
    if (!panel()) return;
    panel()->clear();
    build(*panel());
}
void TwoPlayers::build(Control& panel) {
    if (!_match) return;
    // Darkens a light backdrop
    panel.add<Panel>(Box{.fill = {0.02f, 0.01f, 0.06f, classic_chrome() ? 0.85f : 0.55f}});
    auto& table = panel.add<Table>(_across);
    panel.first_look.connect(&table, [this](Event& e) { _on_event(e); });
    for (const int player : {0, 1}) _add_half(table.view, player);
    auto& line = table.view.add<Drawing>([this](Canvas& c) {
        if (_match) draw_line(c, *_match, _across);
    });
    line.set_pointer(Pointer::ignore);
    each_frame(&line, [&line](float) { line.redraw(); });
    auto& pause = table.view.add<Button>();
    const Box box{.fill = sunken_color(), .edge = Palette->NEON_CYAN.alpha(0.7f), .radius = 12, .border = 1.5f};
    pause.set_look({.normal = {box, Color()}});
    pause.set_focus_mode(Focus::none);
    pause.set_min_size(_across ? Vec2{44, 44} : Vec2{52, 34});
    pause.place(Align::center, _across ? Align::center : Align::start);
    set_sign(pause, "pause", 18);
    pause.pressed.connect(this, &TwoPlayers::_pause);
    if (_match->paused() || _match->over_s >= LocalVersus::RESULT_S) _show_panel();
}

std::vector<TwoPlayersHalf::Hint> TwoPlayers::_hints(int player) const {
    if (_across)
        return {{tr("Move"), tr("Swipe")}, {tr("Turn"), tr("Tap")}, {tr("Faster"), tr("Drag down")},
            {tr("Drop"), tr("Flick down")}};
    const auto sign = [player](TwoPlayersKeys::Deed deed) { return TwoPlayersKeys::sign(player, deed); };
    return {{tr("Move"), sign(TwoPlayersKeys::left) + " " + sign(TwoPlayersKeys::right)},
        {tr("Turn"), sign(TwoPlayersKeys::turn)}, {tr("Faster"), sign(TwoPlayersKeys::faster)},
        {tr("Drop"), sign(TwoPlayersKeys::drop)}};
}
void TwoPlayers::_add_hints(Control& to) const {   // one table for both if they sit across, as both do the same
    auto& tables = to.add<Row>(40);
    tables.place(Align::center, Align::start);
    for (const int player : _across ? std::vector{0} : std::vector{1, 0}) {
        auto& lines = tables.add<Column>(6);
        if (!_across)
            lines.add<Label>(tr("PLAYER %d", player + 1),
                Ink{.size = 15, .color = legible(Palette->player_accent(player + 1), Palette->BG_PANEL)});
        auto& table = lines.add<Grid>(2, Vec2{14, 5});
        for (const TwoPlayersHalf::Hint& hint : _hints(player)) {
            table.add<Label>(hint.what, quiet_ink(15));
            table.add<Label>(hint.how, strong_ink(15));
        }
    }
}

// Across: the first player's half is below, the second's above, upside down. Side by side: the player with the arrow
// keys sits on the right.
void TwoPlayers::_add_half(Control& to, int player) {
    TwoPlayersHalf::Hands hands{.hints = _hints(player)};
    if (_across) hands.seam = SEAM;
    else
        for (const auto deed :
            {TwoPlayersKeys::hold, TwoPlayersKeys::send, TwoPlayersKeys::self, TwoPlayersKeys::discard})
            hands.signs.push_back(TwoPlayersKeys::sign(player, deed));
    auto& half = to.add<TwoPlayersHalf>(*_match, player, std::move(hands));
    const float from = player == 0 ? 0.5f : 0;
    half.anchor(_across ? Rect{0, from, 1, 0.5f} : Rect{from, 0, 0.5f, 1});
    if (_across && player == 1) half.set_turn(TAU / 2);
    _halves[player] = half;
}

void TwoPlayers::_show_panel() {
    const bool over = _match->state == LocalVersus::over;
    const Color color = over ? Palette->player_accent(_match->winner + 1) : Palette->NEON_CYAN;
    auto& all = panel()->add<Panel>(Box{.fill = {0, 0, 0, 0.5f}});
    all.set_pointer(Pointer::stop);
    all.set_modal(true);
    _panel = all;
    auto& card = all.add<Panel>(dialog_box(color));
    card.place(Align::center, Align::center);
    all.resized.connect(&card, [this, &all, &card] {   // turned, so that neither sees it upside down
        card.set_turn(_across && all.size().y > all.size().x ? TAU / 4 : 0);
    });
    auto& lines = card.add<Column>(16);
    if (classic_chrome()) lines.set_margin(16);
    lines.set_min_size({300, 0});
    lines
        .add<Label>(over ? tr("PLAYER %d WINS", _match->winner + 1) : tr("PAUSED"),
            Ink{.size = 30, .color = legible(color, Palette->BG_PANEL), .font = I18n->display_font()})
        .set_align(Align::center);
    if (!over) _add_hints(lines);
    auto& go = block_button(lines, tr(over ? "REMATCH" : "RESUME"), color);
    go.pressed.connect(this, over ? &TwoPlayers::_begin : &TwoPlayers::_go_on);
    auto& out = neon_button(lines, "EXIT", Palette->NEON_MAGENTA);
    out.pressed.connect(this, &TwoPlayers::_leave);
    if (over) scene.came_by_itself(all);
    later(&go, [&go] { go.take_focus(); });
}

// ---- The match

void TwoPlayers::_on_event(Event& e) {
    const bool of_pointer = e.kind <= Event::wheel, of_window = e.alt || e.key == Key::back;
    if (of_pointer || of_window || !showing() || _main.popups->any_open()) return;
    const bool breaks = KeyCard::is_pause_key(e);
    if (_panel && !(breaks && _match->paused())) return;
    e.used = true;   // players' keys don't move the focus
    if (!breaks) _keys->handle(e);
    else if (_panel) _go_on();
    else _pause();
}
bool TwoPlayers::back() {
    if (_match->state == LocalVersus::over) _leave();
    else if (_match->paused()) _go_on();
    else _pause();
    return true;
}
void TwoPlayers::_pause() {
    if (!_match || _match->paused() || _match->state == LocalVersus::over) return;
    _match->set_paused(true);
    _keys->let_go();
    _show_panel();
}
void TwoPlayers::_go_on() {
    _match->set_paused(false);
    if (_panel) _panel->remove();
}

void TwoPlayers::_step(float seconds) {
    if (_match->paused() || _main.popups->any_open()) return;   // a dialog has the keys
    const bool had_result = _match->over_s >= LocalVersus::RESULT_S;
    _keys->step(seconds);
    _match->step(seconds);
    for (; !_match->events.empty(); _match->events.pop_front()) _tell(_match->events.front());
    for (const Weak<TwoPlayersHalf>& half : _halves)
        if (half) half->step(seconds);
    if (had_result || _match->over_s < LocalVersus::RESULT_S) return;
    Audio->play_sfx("win");
    _show_panel();
}
void TwoPlayers::_tell(const LocalVersus::Event& e) {
    using Happened = LocalVersus::Event;
    switch (e.kind) {
        case Happened::turned: Audio->play_sfx("rotate"); break;
        case Happened::dropped: Audio->play_sfx("drop"); break;
        case Happened::settled: Audio->play_sfx("lock"); break;
        case Happened::cleared: Audio->play_sfx(e.n >= 4 ? "tetris" : "line"); break;
        case Happened::sent_special: Audio->play_sfx("special"); break;
        case Happened::died:
            Audio->play_sfx("lose");
            Audio->stop_music();
            _main.records->achievements->credit_day();
            _main.records->achievements->credit_solo(_match->total_lines());
            break;
        default: break;
    }
    if (_halves[e.player]) _halves[e.player]->show(e);
}
