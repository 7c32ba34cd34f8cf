#include "base/clock.h"
#include "base/number_text.h"
#include "core/settings.h"
#include "platform/system/system.h"
#include "ui/shell/pages.h"
#include "ui/solo/daily.h"
#include "ui/solo/solo_start.h"

namespace {

constexpr int STALE_MS = 60000;
std::string grouped(const Value& number) { return with_commas(number.integer64()); }

class DailyBoardPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;
    void opened() override;

private:
    void _ask();
    struct Line {
        std::string text{};
        bool good = false;
        bool operator==(const Line&) const = default;
    };
    Line _own_line() const;
    void _add_own(Control& to), _add_top(Control& to) const, _add_more(Control& to) const;
    void _copy(Button&) const;

    Map _board;   // the site's last answer
    int64_t _asked_ms = 0;
    std::string _day;   // the day on which the site was asked; empty: never
    bool _busy = false;
};

void DailyBoardPage::opened() {
    if (_day != DailyPuzzles::utc_day() || (!_busy && now_ms() - _asked_ms > STALE_MS)) _ask();
}
void DailyBoardPage::_ask() {
    if (DailyBoard::page().empty()) return;
    _asked_ms = now_ms();
    _day = DailyPuzzles::utc_day();
    _busy = true;
    main.daily->board.flush_pending();   // sends a waiting score first, so that it appears on the board
    main.daily->board.fetch_board({this, [this](const Map& board) {
                                       _board = board;
                                       _busy = false;
                                       shell.refresh();
                                   }});
    shell.refresh();
}

Control* DailyBoardPage::build(Control& head, Control& body) {
    const auto name = [this] {
        return utf8_first(plain_text(_board["name"].text(DailyPuzzles::for_today().puzzle["name"].text())), 60);
    };
    auto& again = row_button(add_head(head, name), "REFRESH");
    again.set_tooltip(tr("Ask %s for the board again", DailyBoard::page_name()));
    again.set_visible(!DailyBoard::page().empty());
    again.pressed.connect(this, [this] { _ask(); });
    _add_own(body);
    if (DailyBoard::page().empty()) return nullptr;
    follow(body, [] { return DailyPuzzles::utc_day(); }, [this](const std::string&) { opened(); });
    add_live(body, [this] { return std::pair(_board, _busy); }, [this](Control& to, const auto&) { _add_top(to); });
    add_live(body, [this] { return _board["yesterday"]; }, [this](Control& to, const Value&) { _add_more(to); });
    return nullptr;
}

// ---- The player's own run

DailyBoardPage::Line DailyBoardPage::_own_line() const {
    if (DailyBoard::page().empty())   // without a board, the card tells about the puzzle instead
        return Daily::played_today() ? Line{tr("%d pts", Settings->daily_local_best), true}
                                     : Line{Daily::task(DailyPuzzles::for_today().puzzle["desc"].text())};
    if (const Map& me = _board["me"].map(); me.size() > 0)
        return {
            tr("#%d of %d  ·  %s points", me["rank"].integer(), _board["total"].integer(), grouped(me["score"])), true};
    if (DailyBoard::queued_today())
        return {tr("Played today - your score is saved and goes to the board when you are online"), true};
    if (Daily::played_today()) return {tr("Played today - not on the board (send your score from the result card)")};
    return {tr("Not on today's board yet")};
}
void DailyBoardPage::_add_own(Control& to) {
    auto& lines = add_card(to).add<Column>(6);
    lines.add<Label>("YOU", small_ink(12));
    auto& own = add_wrapped(lines, Text(), strong_ink(18));
    follow(
        own, [this] { return _own_line(); },
        [&own](const Line& line) {
            Ink ink = strong_ink(18);
            ink.color = line.good ? legible(Palette->NEON_YELLOW, Palette->BG_PANEL) : quiet_color();
            own.set_ink(ink);
            own.set_text(line.text);
        });
    auto& note = add_wrapped(lines, Text(), quiet_ink(13));
    follow(note, [] { return Daily::tile_note(); }, [&note](const std::string& text) { note.set_text(text); });
    add_live(
        lines, [] { return Daily::played_today(); },
        [this](Control& to, bool played) {
            auto& button = row_button(to, played ? Text("COPY RESULT") : Text("PLAY TODAY'S PUZZLE"), !played);
            button.name = "daily";
            button.place(Align::start, Align::start);
            if (played) button.set_tooltip("Copy a line about today's run to paste anywhere");
            button.pressed.connect(
                this, [this, &button, played] { played ? _copy(button) : main.solo->show_solo_rules("daily"); });
        });
}
void DailyBoardPage::_copy(Button& button) const {
    set_clipboard(main.daily->share_text(DailyPuzzles::for_today(), Settings->daily_local_best, false,
        {_board["me"]["rank"].integer(), _board["total"].integer()}));
    button.set_text("COPIED");
}

// ---- The board

void DailyBoardPage::_add_top(Control& to) const {
    auto& lines = add_card(to).add<Column>(8);
    lines.add<Label>("TODAY'S TOP 20", small_ink(12));
    if (const std::string error = _board["error"].text(); !error.empty())
        return void(add_wrapped(lines, error, quiet_ink(14)));
    if (_board.size() == 0 || (_busy && !_board.has("top")))
        return void(add_wrapped(lines, "Loading today's board...", quiet_ink(14)));
    const List& top = _board["top"].list();
    if (top.empty()) add_wrapped(lines, "Nobody has posted a score today. Be the first.", quiet_ink(14));
    const std::string me = lower(_board["me_handle"].text());
    for (size_t i = 0; i < std::min(top.size(), size_t(20)); ++i) {
        const std::string handle = utf8_first(trim(plain_text(top[i]["handle"].text())), 40);
        const int rank = top[i]["rank"].integer(int(i) + 1);   // players with the same score share a rank
        Ink place = strong_ink(14), ink = strong_ink(15);
        place.color = rank <= 3 ? legible(Palette->NEON_CYAN, Palette->BG_PANEL) : quiet_color();
        if (!me.empty() && lower(handle) == me) ink.color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL);
        auto& row = lines.add<Row>(8);
        row.add<Label>(fmt("#%d", rank), place).set_min_size({42, 0});
        auto& name = row.add<Label>(handle, ink);
        name.set_overflow(Overflow::cut);
        name.expand();
        row.add<Label>(grouped(top[i]["score"]), ink);
    }
    if (const int total = _board["total"].integer(); total > int(top.size()))
        lines.add<Label>(tr("%d players today", total), quiet_ink(13));
}
void DailyBoardPage::_add_more(Control& to) const {
    auto& lines = add_card(to).add<Column>(8);
    if (const Map& winner = _board["yesterday"].map(); winner.size() > 0) {
        lines.add<Label>("YESTERDAY", small_ink(12));
        add_wrapped(lines,
            tr("%s won with %s points", utf8_first(trim(plain_text(winner["handle"].text())), 40),
                grouped(winner["score"])),
            strong_ink(15));
    }
    auto& row = lines.add<Row>(12);
    auto& words = text_column(row);
    words.add<Label>("Full board", strong_ink(15));
    add_wrapped(words, "Every score, and every past day.", quiet_ink(13));
    const std::string name = DailyBoard::page_name();
    auto& link = row_button(row, name.substr(0, name.find('/')) + " ↗");
    link.pressed.connect(&link, [] { open_url(DailyBoard::page()); });
}

}

std::unique_ptr<Page> daily_board_page(Shell& shell) { return std::make_unique<DailyBoardPage>(shell); }
