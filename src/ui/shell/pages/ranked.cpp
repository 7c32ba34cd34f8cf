#include "core/effects.h"
#include "core/i18n.h"
#include "core/maker.h"
#include "core/this_player.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_cards.h"
#include "ui/frame/server_links.h"
#include "ui/kit/fx_shapes.h"
#include "ui/kit/rank_crest.h"
#include "ui/records/career.h"
#include "ui/records/records.h"
#include "ui/shell/pages.h"
#include "ui/shell/pages/standing.h"
#include <set>

namespace {

class RankedPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;
    void opened() override { main.records->career->wanted(); }

private:
    // True: no server is connected or known, so there are neither ranked games nor boards
    bool _nowhere() const { return !Net->is_connected_to_server() && main.links->home_server().host.empty(); }
    void _add_way_there(Control& to);
    void _add_views(Control& to), _add_ladders(Control& to), _add_rules(Control& to), _add_board(Control& to);
    Control& _add_ladder(Control& to, const LadderRow&);
    void _fill_face(Control& to, const LadderRow&), _fill_back(Control& to, const LadderRow&);
    // The boards that the server has named; until then, those of the player's own ladders
    std::vector<LadderBoards::Kind> _kinds();
    void _add_tabs(Control& to, const std::vector<LadderBoards::Kind>&);
    void _add_best(Control& to, const LadderBoards::Board&);
    std::string _own_line() const;

    Shared<CareerRecord> _career{this, changed, [this] { return main.records->career->now(); }};
    bool _board = false;   // LEADERBOARD is open, not MY LADDERS
    bool _friends_only = false;
    std::string _which;              // the open board; empty: the overall one
    std::set<std::string> _turned;   // ladders whose cards are turned and show their figures
};

Control* RankedPage::build(Control& head, Control& body) {
    add_head(head);
    _add_views(head);
    if (_board) _add_board(body);
    else _add_ladders(body);
    return nullptr;
}
void RankedPage::_add_views(Control& to) {
    auto& line = to.add<Flow>(Vec2{6, 6});
    for (const bool board : {false, true}) {
        auto& tab = add_tab(line, board ? Text("LEADERBOARD") : Text("MY LADDERS"), true);
        tab.name = board ? "view board" : "view ladders";
        tab.set_min_size({0, press_height()});
        tab.set_on(board == _board);
        tab.pressed.connect(this, [this, board] {
            _board = board;
            shell.rebuild_page();
        });
    }
}

// ---- The player's ladders. Each has a card, with the crest on the front and the figures on the back.

void RankedPage::_add_way_there(Control& to) {
    add_live(
        to, [this] { return _nowhere(); },
        [this](Control& to, bool nowhere) {
            if (nowhere)
                add_way_to_servers(add_note(to, "Ranked games are played on a server. Connect to one first."), shell);
        });
}
void RankedPage::_add_ladders(Control& to) {
    _add_way_there(to);
    auto& grid = to.add<Grid>(shell.shape().single ? 2 : 3, Vec2{12, 12});
    fill_live(
        grid, [this] { return _career().ladders; },
        [this](Control& to, const LadderRow& row) -> Control& { return _add_ladder(to, row); });
    add_caption(to, tr("Every ladder started from your overall rating. One marked Placement has not been played yet.")
                        + " " + tr("Press a ladder for its numbers."));
    _add_rules(to);
}

static Color ladder_color(const LadderRow& row) {
    return crest_color(row.games > 0 ? tier_index(row.tier) : RankCrest::TIER_PLACEMENT);
}

Control& RankedPage::_add_ladder(Control& to, const LadderRow& row) {
    const Color color = ladder_color(row);
    auto& card = to.add<Button>();
    card.name = "ladder " + row.id;
    card.expand();
    card.set_min_size({0, 190});
    Look look;
    look.normal.box = Box{.fill = Palette->BG_PANEL.alpha(0.88f),
        .edge = color.alpha(0.45f),
        .radius = classic_chrome() ? 3.f : 12.f,
        .border = 1,
        .inner = 12};
    look.hover.box = look.pressed.box = look.focus.box = look.normal.box;
    for (Look::State* state : {&look.hover, &look.pressed, &look.focus}) {
        state->box->fill.a = 0.96f;
        state->box->edge.a = 0.95f;
        state->box->border = 2;
        if (!classic_chrome()) state->box->glow = color.alpha(0.25f), state->box->glow_size = 12;
    }
    card.set_look(look);
    auto& side = card.add<Column>(5);
    side.place(Align::fill, Align::center);
    const auto fill = [this, &card, &side, row] {
        const bool turned = _turned.contains(row.id);
        side.clear();
        auto& name = side.add<Label>(upper(tr(row.name)), small_ink(13));
        name.set_align(Align::center);
        name.set_overflow(Overflow::cut);
        turned ? _fill_back(side, row) : _fill_face(side, row);
        card.set_tooltip(turned ? Text("Press to turn back") : Text("Press for the numbers"));
        for (Control* part : side.children())
            if (!dynamic_cast<Button*>(part)) part->set_pointer(Pointer::ignore);
    };
    side.set_pointer(Pointer::ignore);
    fill();
    card.pressed.connect(&card, [this, &side, fill, id = row.id] {
        if (!_turned.erase(id)) _turned.insert(id);
        if (effects().ambience <= 0) return fill();
        const auto squash = [&side](float wide) { side.set_scale({wide, 1}); };
        animate(&side, {{120, squash, Ease::sine_in, 1, 0}, {fill}, {140, squash, Ease::sine_out, 0, 1}});
    });
    // The card is itself a button, so arrow keys would skip the button PLAY on it
    card.input.connect(&card, [&card, id = row.id](Event& e) {
        Control* const play = e.presses("ui_down") && card.shows_focus() ? card.find("play " + id) : nullptr;
        if (!play) return;
        play->steer_to();
        e.used = true;
    });
    auto& mark = card.add<Drawing>([color](Canvas& c) {   // a round arrow: the card can be turned
        constexpr float END = 1.35f * TAU / 2;
        const Vec2 middle = c.size() * 0.5f, out = at_angle(END, 1), along{-out.y, out.x};
        const float radius = middle.x - 2;
        const Vec2 tip = middle + out * radius;
        c.line(arc(middle, radius, -0.15f * TAU / 2, END), color.alpha(0.75f), 2, Edge::smooth);
        c.polygon(std::array{tip + along * 5, tip - out * 4 - along, tip + out * 4 - along}, color.alpha(0.75f),
            Edge::smooth);
    });
    mark.set_pointer(Pointer::ignore);
    mark.set_min_size({18, 18});
    mark.place(Align::end, Align::end);
    return card;
}
static Label& add_centred(Control& to, const std::string& text, Ink ink) {
    auto& label = add_wrapped(to, text, ink);
    label.set_align(Align::center);
    return label;
}
void RankedPage::_fill_face(Control& to, const LadderRow& row) {
    const int tier = row.games > 0 ? tier_index(row.tier) : RankCrest::TIER_PLACEMENT;
    add_crest(to, tier, 52, row.games >= 10).place(Align::center, Align::center);
    add_centred(to,
        row.games == 0      ? tr("Placement")
        : !row.tier.empty() ? tr(row.tier)
                            : std::to_string(row.rating),
        Ink{.size = shell.shape().narrow ? 16.f : 20.f, .color = ladder_color(row), .font = I18n->title_font(600)});
    if (row.games == 0)   // the margin keeps the text off the round arrow in the corner
        return add_centred(to, tr("Play a game here to place"), small_ink(12)).set_margin({12, 0, 12, 0});
    if (!row.span.goes_on()) return;
    add_way_bar(to, row.span, 5);
    add_centred(to, row.span.to_next(), small_ink(12));
}
void RankedPage::_fill_back(Control& to, const LadderRow& row) {
    constexpr int UNSURE_RD = 110;
    add_centred(to, row.games == 0 ? tr("Placement") : std::to_string(row.rating),
        Ink{.size = 28, .color = ladder_color(row), .font = I18n->title_font(600)});
    std::string facts = row.games == 1 ? tr("%d game", 1) : tr("%d games", row.games);
    if (row.games > 0)
        facts += "  ·  " + (row.rd >= UNSURE_RD ? tr("still settling (±%d)", row.rd) : tr("settled (±%d)", row.rd));
    if (row.games > 0 && row.delta.value_or(0) != 0) facts += "  ·  " + tr("last game %+d", *row.delta);
    add_centred(to, facts, strong_ink(12));
    if (row.games > 0 && row.history.size() > 1)
        add_sparkline(to, row.history, {140, 28}).place(Align::center, Align::center);
    auto& play = row_button(to,
        shell.shape().stacked || is_phone() ? tr("PLAY") : tr("PLAY %s", upper(ChannelCards::display_name(row.room))),
        true);
    play.name = "play " + row.id;
    play.place(Align::center, Align::center);
    play.pressed.connect(&play, [this, room = row.room] { shell.play(room); });
}

void RankedPage::_add_rules(Control& to) {
    auto& lines = add_card(to).add<Column>(6);
    lines.add<Label>("HOW IT COUNTS", small_ink(12));
    for (const Text& rule :
        {Text(
             "Speed is its own ladder. Rotation and device are not — SRS and mobile rooms rate into the same ladder as the room they are a variant of."),
            Text("Games against the CPU count from Normal upward. Beginner and Easy are practice."),
            Text(
                "Sniper, Chamber, Clean garbage, Maps, the solo boards and raids change the rules too much to rate against everything else, so they are unranked - play them freely, your rating does not move either way.")})
        add_wrapped(lines, "· " + rule.shown, quiet_ink(13));
}

// ---- The leaderboard

std::vector<LadderBoards::Kind> RankedPage::_kinds() {
    std::vector<LadderBoards::Kind> kinds = main.records->ladders->kinds();
    if (!kinds.empty()) return kinds;
    kinds.push_back({"", tr("Overall")});
    for (const LadderRow& row : _career().ladders) kinds.push_back({row.id, tr(row.name)});
    return kinds;
}
void RankedPage::_add_tabs(Control& to, const std::vector<LadderBoards::Kind>& kinds) {
    if (std::none_of(kinds.begin(), kinds.end(), [this](const auto& kind) { return kind.id == _which; }))
        _which.clear();
    main.records->ladders->ask(_which);
    auto& line = to.add<Flow>(Vec2{6, 6});
    for (const LadderBoards::Kind& kind : kinds) {
        auto& tab = add_tab(line, upper(kind.name), true);
        tab.name = "board " + kind.id;
        tab.set_min_size({0, press_height()});
        tab.set_on(kind.id == _which);
        tab.pressed.connect(this, [this, id = kind.id] {
            _which = id;
            shell.rebuild_page();
        });
    }
}
void RankedPage::_add_board(Control& all) {
    _add_way_there(all);
    auto& to = all.add<Column>(12);
    show_while(to, [this] { return !_nowhere(); });
    add_live(to, [this] { return _kinds(); }, [this](Control& to, const auto& kinds) { _add_tabs(to, kinds); });
    auto& card = add_card(to, {14, 12, 14, 12}).add<Column>(8);
    auto& line = card.add<Row>(8);
    auto& title = line.add<Label>("TOP 100", strong_ink(14));
    title.expand();
    auto& friends = add_tab(line, "FRIENDS ONLY", true);
    friends.name = "friends only";
    friends.set_min_size({0, press_height()});
    friends.set_on(_friends_only);
    friends.pressed.connect(this, [this] {
        _friends_only = !_friends_only;
        shell.rebuild_page();
    });
    auto& again = row_button(line, "REFRESH");
    again.set_tooltip("Ask the server for this board again");
    again.pressed.connect(this, [this] { main.records->ladders->ask(_which, true); });
    add_live(
        card, [this] { return main.records->ladders->board(_which); },
        [this](Control& to, const LadderBoards::Board& board) { _add_best(to, board); });
    add_live(
        to, [this] { return _own_line(); },
        [](Control& to, const std::string& own) {
            if (own.empty()) return;
            auto& lines = add_card(to).add<Column>(4);
            lines.add<Label>("YOU", small_ink(12));
            add_wrapped(lines, own, Ink{.size = 15, .color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL)});
        });
    const std::string site = site_host();
    auto& foot = add_caption(to,
        (site.empty() ? ""
                      : tr("Registered players with a settled rating, the same board as %s.", site + "/ladder") + " ")
            + tr("Press a name for their profile."));
    show_while(foot, [this] { return !main.records->ladders->board(_which).rows.empty(); });
}

void RankedPage::_add_best(Control& to, const LadderBoards::Board& board) {
    auto& lines = to.add<Column>(0);
    const auto say = [&lines](Text text) { add_wrapped(lines, std::move(text), quiet_ink(13)); };
    if (board.state == LadderBoards::Board::loading) return say("Loading the board...");
    if (board.state == LadderBoards::Board::failed)
        return say("Could not reach the server for this board. Press REFRESH to try again.");
    if (board.rows.empty()) return say("Nobody is on this board yet. Players appear once their rating has settled.");
    std::set<std::string> friends;
    for (const std::string& nick : this_player().friend_nicks) friends.insert(kept_key(nick));
    const bool narrow = shell.shape().stacked;
    const Font font = I18n->ui_font();
    const auto games_text = [narrow](int games) { return narrow ? std::to_string(games) : tr("%d games", games); };
    float tier_wide = 96, games_wide = narrow ? 34 : 84;
    for (const LadderBoards::Row& row : board.rows) {
        tier_wide = std::max(tier_wide, std::ceil(font.width(tr(row.tier), 14)) + 4);
        games_wide = std::max(games_wide, std::ceil(font.width(games_text(row.games), 13)) + 4);
    }
    const Color yellow = legible(Palette->NEON_YELLOW, Palette->BG_PANEL);
    int rank = 0;
    for (const LadderBoards::Row& row : board.rows) {
        ++rank;
        const bool own = same_person(row.nick, registered_nick());
        if (_friends_only && !own && !friends.contains(kept_key(row.nick))) continue;
        const int tier = tier_index(title_case(lower(row.tier)));
        const Color color = crest_color(tier);
        auto& line = add_row(lines, own).add<Row>(10);
        line.add<Label>(fmt("#%d", rank), Ink{.size = 15,
                                              .color = own       ? yellow
                                                     : rank <= 3 ? color
                                                                 : quiet_color(),
                                              .font = I18n->title_font(600)})
            .set_min_size({46, 0});
        add_crest(line, tier, 18).place(Align::center, Align::center);
        auto& name = add_name(
            line, shell, row.nick, Ink{.size = 16, .color = own ? yellow : Palette->TEXT_BRIGHT, .font = font});
        name.set_min_size({40, 0});
        name.expand();
        const auto cell = [&line](const std::string& text, Color color, float size, float width) {
            auto& label = line.add<Label>(text, Ink{.size = size, .color = color});
            label.set_align(Align::end);
            label.set_min_size({width, 0});
        };
        if (!narrow) cell(tr(row.tier), color, 14, tier_wide);
        cell(std::to_string(row.rating), own ? yellow : Palette->TEXT_BRIGHT, 15, 52);
        cell(games_text(row.games), quiet_color(), 13, games_wide);
    }
    if (lines.child_count() == 0) say("None of your friends are in this top 100.");
}

// A line about the player's own place; empty if the table already shows it.
std::string RankedPage::_own_line() const {
    const LadderBoards::Board& board = main.records->ladders->board(_which);
    const std::string own = person_key(registered_nick());
    if (board.state != LadderBoards::Board::there
        || std::any_of(
            board.rows.begin(), board.rows.end(), [&own](const auto& row) { return person_key(row.nick) == own; }))
        return {};
    const auto before = [](const std::string& tier) { return tier.empty() ? "" : tr(tier) + " · "; };
    const CareerRecord career = main.records->career->now();
    if (_which.empty())
        return career.rating > 0 ? tr("%s%d · not in the top 100 yet", before(career.tier), career.rating)
                                 : tr("Not on this board yet. Play rated games under a registered name to get on it.");
    for (const LadderRow& row : career.ladders) {
        if (row.id != _which) continue;
        return row.games == 0 ? tr("Not placed on this ladder yet. Play a game in one of its rooms to place.")
                              : tr("%s%d · %d games · not in the top 100 yet", before(row.tier), row.rating, row.games);
    }
    return tr("Not on this board yet.");
}

}

std::unique_ptr<Page> ranked_page(Shell& shell) { return std::make_unique<RankedPage>(shell); }
