#include "base/clock.h"
#include "base/clock_text.h"
#include "core/i18n.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "game/replay.h"
#include "net/net.h"
#include "ui/connect/channel_cards.h"
#include "ui/field/board_view.h"
#include "ui/frame/screens.h"
#include "ui/lobby/chat_markup.h"
#include "ui/people/auto_ready.h"
#include "ui/people/people.h"
#include "ui/play/room_controls.h"
#include "ui/records/last_round.h"
#include "ui/records/records.h"
#include "ui/records/replays.h"
#include "ui/shell/pages.h"
#include "ui/shell/pages/standing.h"
#include <cmath>

namespace {

constexpr Color HIT{1, 0.3f, 0.3f};

struct Again {   // how the player gets into the next round
    // ready: the player is marked ready; play, back: in rooms where players needn't be ready
    enum Way { nowhere, rematch, ready, play, back };
    Way way = nowhere;
    std::string note{};
    bool asked = false, automatic = false;   // asked: other players are ready for a rematch
    bool operator==(const Again&) const = default;
};
struct Kept {   // the replay of this round
    bool recorded = false, starred = false;
    std::string path{};
    bool operator==(const Kept&) const = default;
};

class ResultPage : public Page {
public:
    explicit ResultPage(Shell& shell) : Page(shell) {
        changed.connect(this, [this] {
            const RoundReport* const now = _round();
            if (now && now->id != _seen.id && this->shell.shows("result")) this->shell.rebuild_page();
        });
    }
    Control* build(Control& head, Control& body) override;
    // On phones that lie flat, only buttons stand below the card. Toasts leave them free and lie over the card's
    // figures
    float foot() const override {
        const float y = _more && _more->shown() && shell.shape().tiny ? _more->rect_in(scene.root()).y : 0;
        return y > scene.size().y / 2 ? scene.size().y - y : 0;   // further up, the buttons are out of the toasts' way
    }

private:
    const RoundReport* _round() const { return main.records->last_round->report(); }
    void _add_way_back(Control& to), _add_hero(Control& to, const RoundReport&), _add_rating(Control& to),
        _add_actions(Control& to);
    void _add_more(Control& to), _add_details(Control& to, const RoundReport&);
    Again _again() const;
    Kept _kept() const;

    struct {   // about the round that is shown
        int64_t id = 0, came_ms = 0;
        bool counts_up = false;   // the change of the rating counts up, the first time that the result is shown
        bool open = false;        // the details are unfolded
    } _seen;
    Weak<Control> _details, _more;   // more: the buttons below the card
};

Control* ResultPage::build(Control& head, Control& body) {
    const RoundReport* const round = _round();
    if (round && round->id != _seen.id)   // the details are unfolded at once if the window has room
        _seen = {round->id, now_ms(), Settings->ambience > 0, !shell.shape().tiny};
    _add_way_back(add_head(head));
    if (!round) {
        auto& note = add_note(body, "No match yet. Play one and it will show up here.");
        auto& play = row_button(note, "NEXT GAME", true);
        play.place(Align::start, Align::center);
        play.pressed.connect(this, [this] { shell.quick_match(); });
        return &play;
    }
    _add_hero(body, *round);
    _add_more(body);
    _add_details(body, *round);
    return body.find("again");
}

// The button back to the room. Its frame pulses for a while, because the other players are there.
void ResultPage::_add_way_back(Control& to) {
    constexpr int CALLS_MS = 45000, PULSE_MS = 1800;
    auto& back = row_button(to, "‹  " + tr("Back to lobby"));
    back.name = "back to lobby";
    back.pressed.connect(this, [this] { shell.go("lobby"); });
    show_while(back, [] { return Net->in_room(); });
    const int rounds = int((_seen.came_ms + CALLS_MS - now_ms()) / PULSE_MS);
    if (_seen.came_ms == 0 || rounds <= 0 || Settings->ambience <= 0) return;
    const Color cyan = legible(Palette->NEON_CYAN, Palette->BG_PANEL, 3);
    auto& frame = back.add<Panel>(
        Box{.fill = cyan.alpha(0.16f), .edge = cyan, .radius = classic_chrome() ? 3.f : 8.f, .border = 2});
    frame.set_pointer(Pointer::ignore);
    const Sides inner = small_look().normal.box->inner;
    frame.set_margin({-inner.left, -inner.top, -inner.right, -inner.bottom});
    const auto shine = [&frame](float a) { frame.set_tint(Color().alpha(a)); };
    shine(0);
    animate(&frame, {{PULSE_MS / 2, shine, Ease::sine, 0, 1}, {PULSE_MS / 2, shine, Ease::sine, 1, 0}}, rounds);
}

// ---- The outcome, and the change of the rating

void ResultPage::_add_hero(Control& to, const RoundReport& round) {
    const Shape shape = shell.shape();
    const Color accent = round.won ? Palette->NEON_YELLOW : Palette->TEXT_DIM;
    auto& card = add_card(to, shape.tiny ? 12 : 18);
    Box box = card.box();
    box.edge = accent.alpha(round.won ? 0.6f : 0.3f);
    box.radius = classic_chrome() ? 3.f : 14.f;
    if (round.won && !classic_chrome()) box.glow = accent.alpha(0.16f), box.glow_size = 12;
    card.set_box(box);
    auto& all = card.add<Column>(12);
    auto& top = all.add<Strip>(shape.stacked ? Strip::down : Strip::across, shape.stacked ? 12.f : 24.f);
    auto& words = top.add<Column>(4);
    words.expand();
    words.place(Align::fill, Align::center);
    Ink ink{.size = shape.tiny ? 38.f : 46.f,
        .color = round.won ? legible(accent, Palette->BG_PANEL) : quiet_color(),
        .font = I18n->display_font()};
    const std::string outcome = round.outcome();
    const float rail = shape.rail_below ? 0 : 112, room = (shape.stacked ? 1 : 0.5f) * (scene.size().x - rail) - 64;
    ink.size = std::min(ink.size, std::floor(ink.size * room / ink.font.width(outcome, ink.size)));
    words.add<Label>(outcome, ink).set_overflow(Overflow::cut);
    std::string where = ChannelCards::display_name(round.room);
    const int longest = std::max(round.own_s, round.match_s);
    if (longest > 0) {
        if (!where.empty()) where += "  ·  ";
        where += round.own_s > 0 && round.own_s < round.match_s - 1
                   ? tr("Survived %s of %s", clock_text(round.own_s), clock_text(round.match_s))
                   : tr("Match %s", clock_text(longest));
    }
    add_wrapped(words, where, quiet_ink(14));
    auto& rating = top.add();
    rating.expand();
    _add_rating(rating);
    _add_actions(shape.tiny ? words : all);
}

void ResultPage::_add_rating(Control& to) {
    struct Now {
        RoundReport::Change overall{}, ladder{};
        bool ranked = false;
        bool operator==(const Now&) const = default;
    };
    add_live(
        to,
        [this] {
            const RoundReport* const round = _round();
            return round ? Now{round->overall, round->on_ladder, round->ranked} : Now();
        },
        [this](Control& to, const Now& now) {
            auto& lines = to.add<Column>(3);
            const RoundReport::Change& overall = now.overall;
            const bool on_ladder = now.ladder.rating > 0;
            const RoundReport::Change& shown = on_ladder ? now.ladder : overall;
            const std::string tier = shown.tier.empty() ? "" : tr(shown.tier);
            lines.add<Label>(on_ladder ? tr("RATING · %s", upper(now.ladder.ladder)) : tr("RATING"), small_ink(12));
            if (shown.rating <= 0) return void(add_wrapped(lines, "This room is unrated.", quiet_ink(14)));
            if (shown.delta == 0 && !now.ranked) {
                lines.add<Label>("Unranked game", Ink{.size = 20, .color = quiet_color()});
                return void(add_wrapped(lines,
                    tr("Your rating stays at %d%s.", overall.rating, tier.empty() ? "" : " · " + tier), quiet_ink(14)));
            }
            Ink ink = title_ink(28);
            ink.color = legible(shown.delta > 0   ? Palette->NEON_CYAN
                                : shown.delta < 0 ? Palette->NEON_MAGENTA
                                                  : Palette->TEXT_DIM,
                Palette->BG_PANEL);
            auto& change = lines.add<Label>(fmt("%+d", shown.delta), ink);
            if (shown.delta != 0 && std::exchange(_seen.counts_up, false))
                animate(&change, {{900, [&change](float value) { change.set_text(fmt("%+d", std::lround(value))); },
                                     Ease::cubic, 0, float(shown.delta)}});
            add_wrapped(lines,
                fmt("%d → %d", shown.rating - shown.delta, shown.rating) + (tier.empty() ? "" : "  ·  " + tier),
                strong_ink(13));
            if (on_ladder && overall.rating > 0)
                add_wrapped(lines, tr("Overall %d (%+d)", overall.rating, overall.delta), small_ink(12));
            if (!shown.span.goes_on()) return;
            add_way_bar(lines, shown.span, 8).set_margin({0, 5, 0, 2});
            add_wrapped(lines, shown.span.to_next(), small_ink(12));
        });
}

// ---- Buttons for the next round

Again ResultPage::_again() const {
    const RoundReport* const round = _round();
    const bool here = round && Net->in_room() && same_room(round->next_room, Net->current_channel);
    if (!round || (round->room.empty() && !here)) return {};   // a room without a name can't be joined again
    Again now{.automatic = main.people->auto_ready->on()};
    if (!here || !Net->ready_available || Net->versus_mode || Net->is_spectating) {
        now.way = Net->ready_available || main.room_controls->is_moderator() ? Again::play : Again::back;
        return now;
    }
    const auto own = Net->ready_map.find(Net->our_slot);
    now.way = own != Net->ready_map.end() && own->second ? Again::ready : Again::rematch;
    std::string names;
    for (const auto& [slot, ready] : Net->ready_map) {
        const auto player = Net->players.find(slot);
        if (ready && slot != Net->our_slot && player != Net->players.end())
            names += (names.empty() ? "" : ", ") + plain_text(player->second.nick);
    }
    now.asked = !names.empty();
    now.note = now.asked ? tr("Rematch: %s ready  ·  %d of %d needed", names, Net->ready_count(), Net->ready_need)
             : Net->ready_total < 2 ? tr("Waiting for opponents…")
                                    : tr("Nobody has asked for a rematch yet. %d of %d ready starts it.",
                                          Net->ready_need, Net->ready_total);
    return now;
}

void ResultPage::_add_actions(Control& to) {
    auto& actions = to.add<Column>(8);
    add_live(
        actions, [this] { return _again(); },
        [this](Control& to, const Again& now) {
            auto& lines = to.add<Column>(8);
            auto& line = lines.add<Flow>(Vec2{10, 8});
            const auto size = [](Button& button) { button.set_min_size({phone_or(150, 190), 46}); };
            if (now.way != Again::nowhere) {
                const bool ready = now.way == Again::ready;
                const Text words = ready                     ? Text("✓ " + tr("READY - CANCEL"))
                                 : now.way == Again::rematch ? Text("REMATCH")
                                 : now.way == Again::play    ? Text("PLAY AGAIN")
                                                             : Text("BACK TO ROOM");
                auto& again = ready ? neon_button(line, words, Palette->NEON_YELLOW)
                                    : block_button(line, words, Palette->NEON_CYAN);
                again.name = "again";
                size(again);
                again.pressed.connect(this, [this, way = now.way] {
                    const RoundReport* const round = _round();
                    if (way == Again::ready) {
                        main.people->auto_ready->set_auto_ready(false);
                        return Net->send_ready(false);
                    }
                    if (!round) return;
                    const std::string room = round->next_room;
                    main.people->auto_ready->rematch(room);
                    if (way != Again::rematch) shell.go("lobby");
                });
            }
            // A game that a player hosts has only one room
            if (now.way != Again::nowhere && Net->is_builtin_server) return;
            auto& next = small_button(line, "NEXT GAME");
            next.name = now.way == Again::nowhere ? "again" : "next";
            next.set_tooltip("Quick Match: the busiest room that is still waiting");
            next.set_min_size({120, 46});
            next.pressed.connect(this, [this] { shell.quick_match(); });
            if (now.automatic) {
                auto& stop = add_tab(line, "READY EVERY GAME", true);
                stop.set_on(true);
                stop.set_tooltip("On: readies you again a few seconds after each game. Tap to stop.");
                stop.set_min_size({0, 46});
                stop.toggled.connect(this, [this](bool on) { main.people->auto_ready->set_auto_ready(on); });
            }
            if (now.note.empty()) return;
            Ink ink = quiet_ink(13);
            if (now.asked) ink.color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL);
            add_wrapped(lines, now.note, ink);
        });
}

Kept ResultPage::_kept() const {
    Kept now{.recorded = Settings->record_replays};
    for (const ReplayRecord& record : Replay->list())
        if (record.path == Replay->last_saved_path) now.path = record.path, now.starred = record.fav;
    return now;
}
void ResultPage::_add_more(Control& to) {
    auto& line = to.add<Flow>(Vec2{8, 6});
    _more = line;
    auto& rooms = row_button(line, "ANOTHER ROOM");
    rooms.pressed.connect(this, [this] { shell.go("rooms"); });
    show_while(rooms, [] { return !Net->is_builtin_server; });
    add_live(
        line, [this] { return _kept(); },
        [this](Control& to, const Kept& now) {
            auto& parts = to.add<Row>(8);
            if (!now.recorded) {
                auto& list = row_button(parts, "REPLAYS");
                list.set_tooltip("Recording is off, so this match was not saved");
                return list.pressed.connect(this, [this] { shell.go("replays"); });
            }
            row_button(parts, "WATCH THE REPLAY").pressed.connect(this, [this] {
                main.records->replays->watch_last();
            });
            if (now.path.empty()) return;
            auto& keep = row_button(parts, now.starred ? "★ " + tr("KEPT") : "☆ " + tr("KEEP"));
            keep.name = "keep";
            keep.set_tooltip(now.starred ? Text("Unstar it: it may be cleared out with the old ones")
                                         : Text("Starred replays are never cleared out"));
            keep.pressed.connect(this, [now] { Replay->set_favorite(now.path, !now.starred); });
        });
    auto& more = row_button(line, std::string());
    more.name = "details";
    const auto show = [this, &more] {
        more.set_text(tr("VIEW MATCH STATS") + (_seen.open ? "  ▲" : "  ▼"));
        if (_details) _details->set_visible(_seen.open);
    };
    show();
    more.pressed.connect(this, [this, show] { _seen.open = !_seen.open, show(); });
}

// ---- Details of the round

void add_figures(Control& to, const RoundReport& round) {
    auto& grid = to.add<Grid>(3, Vec2{14, 6});
    add_figure(grid, std::to_string(round.lines), "Lines");
    add_figure(grid, std::to_string(round.quads), "4Tris");
    add_figure(grid, std::to_string(round.pieces), "Pieces");
    add_figure(grid, std::to_string(round.ppm), "PPM");
    add_figure(grid, std::to_string(round.combo), "Best combo");
    add_figure(grid, round.b2b >= 2 ? fmt("×%d", round.b2b) : "-", "Back-to-back");
}

// Draws the round as a graph: the stack's height and the player's speed, with received rows at the bottom and clears of
// four lines at the top.
void draw_graph(Canvas& c, const RoundReport& round) {
    constexpr float HEIGHT = float(Protocol::FIELD_HEIGHT), LEFT = 28, TOP = 8, FOOT = 42;
    // The speed isn't drawn before, as pieces per minute mean nothing in the first seconds
    constexpr int SETTLED_MS = 5000;
    const Rect plot{LEFT, TOP, c.size().x - LEFT - 6, c.size().y - TOP - FOOT};
    const Color cyan = Palette->NEON_CYAN, magenta = Palette->NEON_MAGENTA, yellow = Palette->NEON_YELLOW;
    const int length = std::max({1, round.own_s * 1000, round.timeline.back().t});
    const auto x = [&](int ms) { return plot.x + plot.w * std::clamp(float(ms) / float(length), 0.f, 1.f); };
    const auto y = [&](double part) { return plot.bottom() - plot.h * float(std::clamp(part, 0., 1.)); };
    c.fill(plot, Color{0, 0, 0, 0.22f});
    for (const float at : {0.25f, 0.5f, 0.75f})
        c.line({plot.x, plot.y + plot.h * at}, {plot.right(), plot.y + plot.h * at}, quiet_color().alpha(0.12f));

    std::vector<Vec2> stack, speed;
    double peak = std::max(1, round.ppm);
    for (const TimelineSample& sample : round.timeline) {
        stack.push_back({x(sample.t), y(sample.h / HEIGHT)});
        if (sample.t >= SETTLED_MS) peak = std::max(peak, sample.ppm);
    }
    for (const TimelineSample& sample : round.timeline)
        if (sample.t >= SETTLED_MS) speed.push_back({x(sample.t), y(sample.ppm / (peak * 1.1))});
    for (size_t i = 1; i < stack.size(); ++i)
        if (const Vec2 a = stack[i - 1], b = stack[i]; b.x - a.x > 0.01f)
            c.polygon(std::array{a, b, Vec2{b.x, plot.bottom()}, Vec2{a.x, plot.bottom()}}, cyan.alpha(0.22f));
    c.line(stack, cyan.alpha(0.9f), 1.5f, Edge::smooth);
    if (speed.size() > 1) c.line(speed, magenta.alpha(0.95f), 2, Edge::smooth);
    for (const TimelineHit& hit : round.hits)
        c.line({x(hit.t), plot.bottom()}, {x(hit.t), plot.bottom() - std::clamp(4 + 3.f * float(hit.n), 4.f, 16.f)},
            HIT.alpha(0.9f), 2);
    for (const int ms : round.quads_at) {
        const Vec2 at{x(ms), plot.y + 4};
        c.polygon(
            std::array{at + Vec2{0, -5}, at + Vec2{5, 0}, at + Vec2{0, 5}, at + Vec2{-5, 0}}, yellow, Edge::smooth);
    }

    const Ink ink = small_ink(12);
    c.text({plot.x - 5, plot.y + 10}, std::to_string(Protocol::FIELD_HEIGHT), ink, Align::end);
    c.text({plot.x - 5, plot.bottom()}, "0", ink, Align::end);
    c.text({plot.x, plot.bottom() + 15}, "0:00", ink);
    c.text({plot.right(), plot.bottom() + 15}, clock_text(length / 1000.), ink, Align::end);
    float at = plot.x;
    const struct {
        std::string words;
        Color color;
    } keys[] = {
        {tr("stack"), cyan}, {tr("PPM (peak %d)", peak), magenta}, {tr("hit"), HIT}, {tr("4-line clear"), yellow}};
    for (const auto& key : keys) {
        c.fill({at, plot.bottom() + 26, 8, 8}, key.color);
        c.text({at + 12, plot.bottom() + 34}, key.words, ink);
        at += 26 + (ink.font ? ink.font : I18n->ui_font()).width(key.words, ink.size);
    }
}

void add_fight(Control& to, const RoundReport::Fight& fight) {
    auto& lines = add_card(to).add<Column>(6);
    lines.add<Label>("THE FIGHT", small_ink(12));
    auto& grid = lines.add<Grid>(3, Vec2{18, 4});
    const auto cell = [&grid](const std::string& text, Color color, bool first) {
        auto& label =
            grid.add<Label>(text, Ink{.size = 14, .color = color, .font = first ? Font() : I18n->title_font(600)});
        if (first) label.set_overflow(Overflow::cut), label.expand();
        else label.set_align(Align::end);
    };
    cell("", quiet_color(), true);
    cell(tr("YOU"), quiet_color(), false);
    cell(fight.nick.empty() ? tr("THEM") : I18n->title_font(600).shorten(fight.nick, 14, 140), quiet_color(), false);
    const Color lit = legible(Palette->NEON_YELLOW, Palette->BG_PANEL), plain = Palette->TEXT_BRIGHT;
    const auto row = [&](const char* label, int own, int theirs, int least = 0) {
        cell(tr(label), quiet_color(), true);
        cell(own < least ? "—" : std::to_string(own), own > theirs && own >= least ? lit : plain, false);
        cell(theirs < least ? "—" : std::to_string(theirs), theirs > own && theirs >= least ? lit : plain, false);
    };
    row("Rounds won", fight.own.wins.value_or(0), fight.theirs.wins.value_or(0));
    row("Damage dealt", fight.own.dmg, fight.theirs.dmg);
    row("Supers landed", fight.own.sup, fight.theirs.sup);
    row("Knockdowns scored", fight.own.kd, fight.theirs.kd);
    if (fight.own.combo || fight.theirs.combo)
        row("Longest combo", fight.own.combo.value_or(0), fight.theirs.combo.value_or(0), 2);
}

void add_awards(Control& to, const std::vector<Award>& awards, int columns) {
    auto& grid = to.add<Grid>(columns, Vec2{8, 8});
    for (const Award& award : awards) {
        auto& card = add_card(grid, {12, 8, 12, 9});
        Box box = card.box();
        box.edge = award.accent.alpha(0.6f);
        card.set_box(box);
        card.expand();
        auto& lines = card.add<Column>(1);
        lines
            .add<Label>(fmt("%s %s", award.emoji, award.title),
                Ink{.size = 12, .color = legible(award.accent, Palette->BG_PANEL)})
            .set_overflow(Overflow::cut);
        lines.add<Label>(award.nick, strong_ink(14)).set_overflow(Overflow::cut);
        lines.add<Label>(award.detail, small_ink(12)).set_overflow(Overflow::cut);
    }
}

void add_standings(Control& to, const std::vector<RoundReport::Seat>& seats, Shell& shell) {
    auto& lines = add_card(to).add<Column>(6);
    lines.add<Label>("HOW IT WENT", small_ink(12));
    auto& area = lines.add<ScrollArea>(ScrollArea::across);
    area.bar().set_visible(false);
    const auto columns = gstat_cols();
    auto& grid = area.add<Grid>(int(columns.size()) + 1, Vec2{14, 4});
    const auto cell = [&grid](const std::string& text, Ink ink) { grid.add<Label>(text, ink).set_align(Align::end); };
    grid.add().expand();
    for (const StatColumn& column : columns) cell(tr(column.title), small_ink(12));
    std::vector<GameStats> all;
    for (const RoundReport::Seat& seat : seats) all.push_back(seat.stats);
    const std::vector<double> best = best_values(all);
    const Color lit = legible(Palette->NEON_YELLOW, Palette->BG_PANEL);
    for (const RoundReport::Seat& seat : seats) {
        const Color color = seat.own ? legible(Palette->NEON_CYAN, Palette->BG_PANEL) : Palette->TEXT_BRIGHT;
        auto& name = grid.add<Button>();
        name.name = "who " + seat.nick;
        name.set_look(padded(flat_look(color, 15), {0, 3, 0, 3}));
        name.set_min_size({110, phone_or(36, 26)});
        name.expand();
        Markup words = name_markup(seat.nick, seat.style, color.hex(), 15);
        if (seat.won) words = Markup{fmt("[color=#%s]♛[/color] ", lit.hex())} + words;
        auto& shown = name.add<RichText>(words, Ink{.size = 15, .color = color});
        shown.set_overflow(Overflow::cut);
        shown.place(Align::fill, Align::center);
        press_through(name);
        name.set_disabled(seat.own);
        if (!seat.own) name.set_tooltip(tr("%s's profile", seat.nick));
        name.pressed.connect(&name, [&shell, nick = seat.nick] { shell.go("who/" + nick); });
        for (size_t i = 0; i < columns.size(); ++i) {
            const bool is_best = best[i] > 0 && std::abs(columns[i].value(seat.stats) - best[i]) < 0.001;
            cell(gstat_fmt(seat.stats, columns[i]),
                Ink{.size = 15, .color = is_best ? lit : Palette->TEXT_BRIGHT, .font = I18n->title_font(700)});
        }
    }
}

// The places, for servers that send no summary of the round
void add_places(Control& to, const std::vector<RoundReport::Place>& places) {
    auto& lines = add_card(to).add<Column>(6);
    lines.add<Label>("HOW IT WENT", small_ink(12));
    for (const RoundReport::Place& who : places) {
        auto& line = lines.add<Row>(12);
        line.add<Label>(who.place > 0 ? BoardView::ordinal(who.place) : std::string("–"),
                Ink{.size = 15,
                    .color = who.place == 1 ? legible(Palette->NEON_YELLOW, Palette->BG_PANEL) : quiet_color()})
            .set_min_size({42, 0});
        auto& name = line.add<Label>(who.nick,
            Ink{.size = 15, .color = who.own ? legible(Palette->NEON_CYAN, Palette->BG_PANEL) : Palette->TEXT_BRIGHT});
        name.set_overflow(Overflow::cut);
        name.expand();
    }
}

void ResultPage::_add_details(Control& to, const RoundReport& round) {
    const bool wide = scene.size().x >= 1100;
    auto& all = to.add<Strip>(wide ? Strip::across : Strip::down, 12.f);
    all.set_visible(_seen.open);
    _details = all;
    auto& own = add_card(all);
    own.expand();
    auto& lines = own.add<Column>(8);
    lines.add<Label>("THIS MATCH", small_ink(12));
    add_figures(lines, round);
    add_live(
        lines, [this] { return _round() ? _round()->achievements : std::vector<std::string>(); },
        [](Control& to, const std::vector<std::string>& names) {
            if (names.empty()) return;
            auto& lines = to.add<Column>(3);
            lines.add<Label>("UNLOCKED", small_ink(12));
            for (const std::string& name : names)
                add_wrapped(lines, "◆  " + tr(name),
                    Ink{.size = 14, .color = legible(Palette->NEON_PURPLE, Palette->BG_PANEL)});
        });
    if (round.timeline.size() > 1) {
        lines.add<Label>("OVER THE MATCH", small_ink(12));
        lines.add<Drawing>([round](Canvas& c) { draw_graph(c, round); }).set_min_size({0, 150});
    }

    auto& others = all.add<Column>(12);
    others.expand(1.4f);
    if (round.fight) add_fight(others, *round.fight);
    add_live(
        others, [this] { return _round() ? _round()->summary : RoundReport::Summary(); },
        [this, fight = bool(round.fight), places = round.places](Control& to, const RoundReport::Summary& now) {
            auto& lines = to.add<Column>(12);
            if (!now.awards.empty()) add_awards(lines, now.awards, shell.shape().stacked ? 2 : int(now.awards.size()));
            if (!now.seats.empty()) add_standings(lines, now.seats, shell);
            else if (!fight && places.size() > 1) add_places(lines, places);
            else if (!fight) add_note(lines, "Nobody else played this round.");
        });
}

}

std::unique_ptr<Page> result_page(Shell& shell) { return std::make_unique<ResultPage>(shell); }
