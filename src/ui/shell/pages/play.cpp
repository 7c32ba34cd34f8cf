#include "core/audio.h"
#include "core/room_name.h"
#include "core/settings.h"
#include "core/web_lite.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_cards.h"
#include "ui/settings/options.h"
#include "ui/shell/pages.h"
#include <set>

namespace {

enum Group { battle, arenas, score };
struct Mode {
    const char *mode, *title, *blurb, *art;
    Group group;
    bool folded = false;
    const char* alone = nullptr;   // the blurb while no server is known, if the usual one would promise too much
};
constexpr Mode MODES[] = {{"classic", "CLASSIC", "No specials. Pure stacking and line attacks.", "pure", battle},
    {"specials", "SPECIALS", "The full item set, the game most people mean.", "cookies", battle},
    {"sniper", "SNIPER", "Specials only. Clears send no garbage at all.", "sniper", battle},
    {"chamber", "CHAMBER", "Hold ONE special at a time - fire it to make room for the next.", "chamber", battle},
    {"maps", "MAPS", "Hand-designed boards, each with its own rules.", "maps", battle, true},
    {"orbit", "ORBIT", "A ball in play: your stack keeps it alive.", "orbit", arenas},
    {"versus", "PUGILOX", "Fighters, health bars and Supers. Best of three.", "arena", arenas},
    {"raid", "RAID", "Zarerivor: co-op against a shielded boss.", "raid", arenas},
    {"sns", "STICKS & SQUARES", "Only lines and squares. FAST for full speed.", "sns", battle, true,
        "Sticks and squares only. 200 pieces, flat out."},
    {"sprint", "SPRINT 40L", "Forty lines against the clock. Three runs a day, fastest wins.", "sprint", score, false,
        "Forty lines, as fast as you can."}};
constexpr struct {
    Group group;
    const char* title;
} GROUPS[] = {{battle, "BATTLE"}, {arenas, "ARENAS"}, {score, "SCORE ATTACK"}};

struct ModeCard {
    std::string id{}, title{}, blurb{}, art{};
    std::string room{};   // empty for gaps, and for the card that unfolds others
    std::string note{};
    Group group = battle;
    bool playing = false;
    bool fits = true;   // the room fulfils one of the player's wishes, or there are no wishes
    bool folded = false, left_out = false;
    bool operator==(const ModeCard&) const = default;
};

class PlayPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;

private:
    ModeCard _card(const Mode&) const, _card(const FeaturedRow&) const;
    void _finish(ModeCard&, std::string_view mode, const std::vector<std::string>& flags = {}) const;
    std::vector<ModeCard> _all() const, _group(Group);
    int _columns() const { return shell.shape().stacked ? 1 : shell.shape().single ? 2 : 3; }
    // True: no server is known. Then all games are fast ones against the CPU, and only the rotation can be chosen. This
    // is the same setting as for all other solo games
    bool _alone() const { return !server_known(main); }
    Wishes _wishes() const { return _alone() ? Wishes{.srs = Settings->solo_rotation == "srs"} : shell.wishes; }
    Control& _add_card(Control& to, const ModeCard&);
    void _add_wishes(Control& to);
    void _add_wish(Control& to, Text name, Text no, Text yes, bool Wishes::* wish);

    Shared<std::vector<ModeCard>> _cards{this, changed, [this] { return _all(); }};
    bool _unfolded = false;
};

// ---- The cards: first the modes that the server features, then our own list

void PlayPage::_finish(ModeCard& card, std::string_view mode, const std::vector<std::string>& flags) const {
    const Wishes wishes = _wishes();
    const std::string grants = granted(mode, wishes, flags);
    const int people = playing_in(main, card.room);
    card.playing = people > 0;
    card.fits = _alone() || !wishes.any() || !grants.empty();
    if (card.fits)
        card.note =
            grants + (grants.empty() || people == 0 ? "" : "   ") + (people > 0 ? "● " + tr("%d playing", people) : "");
    else card.note = tr("no %s room", wished(wishes));
    if (const std::string why = out_of_reach(main, card.room); !why.empty()) card.fits = false, card.note = why;
    card.left_out = !WebLite::room_out(card.room).empty();
}
ModeCard PlayPage::_card(const Mode& mode) const {
    ModeCard card{.id = mode.mode,
        .title = tr(mode.title),
        .blurb = tr(_alone() && mode.alone ? mode.alone : mode.blurb),
        .art = mode.art,
        .room = mode_room(mode.mode, _wishes()),
        .group = mode.group,
        .folded = mode.folded};
    _finish(card, mode.mode);
    return card;
}
ModeCard PlayPage::_card(const FeaturedRow& row) const {
    const std::string room = ChannelCards::wire_name(row.name), kind = row.card.empty() ? "default" : row.card;
    const auto known =
        std::find_if(std::begin(MODES), std::end(MODES), [&kind](const Mode& mode) { return kind == mode.art; });
    const std::string mode = known == std::end(MODES) || known->group == score ? "" : known->mode;
    // For a usual room, the player's wishes may choose a variant of it
    const bool usual = !mode.empty() && (room == mode_room(mode, {}) || room == mode_room(mode, {}, is_phone()));
    ModeCard card{.id = "featured " + room_key(room),
        .title = upper(row.title.empty() ? ChannelCards::display_name(row.name) : row.title),
        .blurb = row.blurb,
        .art = known != std::end(MODES) ? known->art : ChannelCards::art_key(row.name, row.blurb),
        .room = usual ? mode_room(mode, shell.wishes) : room};
    if (known != std::end(MODES)) card.group = known->group, card.folded = known->folded;
    else if (kind == "survival" || kind == "allaround") card.group = score;
    _finish(card, mode, row.flags);
    return card;
}
std::vector<ModeCard> PlayPage::_all() const {
    std::vector<ModeCard> cards;
    std::set<std::string> shown;
    // No card for "clean": it is one of the player's wishes, not a mode
    for (const FeaturedRow& row : Net->featured)
        if (!room_key(row.name).empty() && row.card != "clean" && shown.insert(room_key(row.name)).second)
            cards.push_back(_card(row));
    for (const ModeCard& card : cards) shown.insert(room_key(card.room));
    for (const Mode& mode : MODES) {
        const bool always = mode.mode == std::string_view("sns") || mode.mode == std::string_view("sprint");
        if (shown.empty() || (always && !shown.contains(room_key(mode_room(mode.mode, shell.wishes)))))
            cards.push_back(_card(mode));
    }
    return cards;
}
std::vector<ModeCard> PlayPage::_group(Group group) {
    std::vector<ModeCard> cards, folded;
    std::string names;
    for (const ModeCard& card : _cards()) {
        if (card.group != group) continue;
        if (card.folded)
            // Titles keep their capitals, since each language has its own rules for small letters
            names += (names.empty() ? "" : " · ") + card.title;
        (card.folded ? folded : cards).push_back(card);
    }
    if (!folded.empty())
        cards.push_back(
            {.id = "more", .title = _unfolded ? tr("FEWER MODES") : tr("MORE MODES"), .blurb = names, .art = "maps"});
    if (_unfolded) cards.insert(cards.end(), folded.begin(), folded.end());
    // Gaps fill the first line, so that a few cards don't get larger than usual
    while (!cards.empty() && int(cards.size()) < _columns()) cards.push_back({.id = fmt("gap %d", int(cards.size()))});
    return cards;
}

// ---- The page

Control* PlayPage::build(Control& head, Control& body) {
    _add_wishes(add_head(head));
    for (const auto& [group, title] : GROUPS) {
        const auto rows = [this, group = group] { return (int(_group(group).size()) + _columns() - 1) / _columns(); };
        auto& caption = add_caption(body, tr(title));
        auto& grid = body.add<Grid>(_columns(), Vec2{12, 12});
        grid.grow_rows(true);
        follow(grid, rows, [&caption, &grid](int rows) {
            caption.set_visible(rows > 0);
            grid.set_visible(rows > 0);
            grid.expand(float(rows));   // all rows of cards are equally high
        });
        fill_live(
            grid, [this, group = group] { return _group(group); },
            [this](Control& to, const ModeCard& card) -> Control& { return _add_card(to, card); });
    }
    return body.find("specials");
}
Control& PlayPage::_add_card(Control& to, const ModeCard& mode) {
    if (mode.title.empty()) {
        auto& gap = to.add();
        gap.expand();
        return gap;
    }
    auto& card = to.add<Card>(mode.title, mode.blurb, mode.art);
    card.name = mode.id;
    card.expand();
    card.set_min_size({0, shell.shape().tiny ? 96.f : 136.f});
    card.set_tint(Color().alpha(mode.fits ? 1 : 0.55f));
    card.set_note(mode.note, !mode.fits     ? quiet_color()
                             : mode.playing ? good_color()
                                            : legible(Palette->NEON_CYAN, Palette->BG_PANEL));
    card.set_left_out(mode.left_out);
    card.pressed.connect(&card, [this, room = mode.room] {
        if (!room.empty()) return shell.play(room);
        _unfolded = !_unfolded;
        shell.refresh();
    });
    return card;
}

// ---- The player's wishes, which choose the rooms behind the cards

void PlayPage::_add_wishes(Control& to) {
    auto& button = to.add<Toggle>();
    button.name = "options";
    button.set_look(chip_look());
    button.set_min_size({0, press_height()});
    button.place(Align::end, Align::center);
    follow(
        button, [this] { return std::pair(_wishes(), _alone()); },
        [this, &button](const auto& now) {
            const auto& [wishes, alone] = now;
            std::string words;
            const auto say = [&words](bool so, const std::string& word) {
                if (so) words += (words.empty() ? "   " : "  ·  ") + word;
            };
            const bool roomy = !shell.shape().stacked;
            say(!alone && (roomy || wishes.fast), wishes.fast ? tr("Fast") : tr("Normal speed"));
            say(roomy || wishes.srs, wishes.srs ? tr("SRS rotation") : tr("Classic rotation"));
            say(wishes.clean, tr("Clean garbage"));
            say(wishes.cpu, tr("vs CPU"));
            button.set_text(tr("OPTIONS") + words + "   ▾");
            button.set_on(wishes.any());
            button.set_tooltip(
                alone ? Text() : Text("Speed, rotation, garbage and opponent: each card joins the room that matches"));
        });
    button.pressed.connect(this, [this, &button] {
        button.set_on(_wishes().any());
        auto& content = open_beside(button, main).content;
        auto& grid = content.add<Grid>(shell.shape().narrow ? 1 : 2, Vec2{18, 10});
        if (_alone()) return _add_wish(grid, "Rotation", "Classic", "SRS", &Wishes::srs);
        _add_wish(grid, "Speed", "Normal", "Fast", &Wishes::fast);
        _add_wish(grid, "Rotation", "Classic", "SRS", &Wishes::srs);
        _add_wish(grid, "Garbage", "Standard", "Clean", &Wishes::clean);
        _add_wish(grid, "Opponent", "All players", "Bots only", &Wishes::cpu);
        auto& matching = content.add<Label>(Text(), quiet_ink(13));
        matching.set_margin({0, 8, 0, 0});
        follow(
            matching,
            [this] {
                int modes = 0, fit = 0;
                for (const ModeCard& card : _cards())
                    if (!card.folded || _unfolded) ++modes, fit += card.fits;
                return shell.wishes.any() ? tr("Matching %d of %d modes", fit, modes)
                                          : tr("Every card joins its usual room.");
            },
            [&matching](const std::string& words) { matching.set_text(words); });
    });
}
void PlayPage::_add_wish(Control& to, Text name, Text no, Text yes, bool Wishes::* wish) {
    auto& label = to.add<Label>(std::move(name), quiet_ink(14));
    label.place(Align::start, Align::center);
    auto& pair = to.add<Row>(4);
    for (const bool on : {false, true}) {
        auto& choice = add_tab(pair, on ? yes : no, true);
        choice.name = fmt("%s %d", label.text(), on);
        choice.set_min_size({110, press_height()});
        choice.set_on(_wishes().*wish == on);
        choice.pressed.connect(this, [this, wish, on] {
            if (_wishes().*wish == on) return;
            if (_alone()) main.options->set("solo_rotation", on ? "srs" : "classic");
            else shell.wishes.*wish = on;
            Audio->play_ui(on ? "toggle_on" : "toggle_off");
            shell.refresh();
        });
    }
}

}

std::unique_ptr<Page> play_page(Shell& shell) { return std::make_unique<PlayPage>(shell); }
