#include "core/audio.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/connect/channel_cards.h"
#include "ui/shell/pages.h"

namespace {

struct Mode { const char *mode, *title, *blurb, *art, *group; };
constexpr Mode MODES[] = {
    {"classic", "CLASSIC", "No specials. Pure stacking and line attacks.", "pure", "BATTLE"},
    {"specials", "SPECIALS", "The full item set, the game most people mean.", "cookies", "BATTLE"},
    {"sniper", "SNIPER", "Specials only. Clears send no garbage at all.", "sniper", "BATTLE"},
    {"chamber", "CHAMBER", "Hold ONE special at a time - fire it to make room for the next.", "chamber", "BATTLE"},
    {"maps", "MAPS", "Hand-designed boards, each with its own rules.", "maps", "BATTLE"},
    {"sns", "STICKS & SQUARES", "Only lines and squares. FAST for full speed.", "sns", "BATTLE"},
    {"orbit", "ORBIT", "A ball in play: your stack keeps it alive.", "orbit", "ARENAS"},
    {"versus", "PUGILOX", "Fighters, health bars and Supers. Best of three.", "pugilox", "ARENAS"},
    {"raid", "RAID", "Zarerivor: co-op against a shielded boss.", "raid", "ARENAS"},
    {"sprint", "SPRINT 40L", "Forty lines against the clock. Three runs a day, fastest wins.", "sprint", "SCORE ATTACK"}};

struct ModeCard {
    std::string id{}, title{}, blurb{}, art{}, room{}, note{};
    bool playing = false, fits = true;             // fits: the room grants a wish, or there is none
    bool operator==(const ModeCard&) const = default;
};

class PlayPage : public Page {
public:
    using Page::Page;
    Control* build(Control& head, Control& body) override;

private:
    std::vector<ModeCard> _cards(std::string_view group) const;
    Control& _add_card(Control& to, const ModeCard&);
    void _add_wishes(Control& to);
    void _add_wish(Control& to, Text name, Text no, Text yes, bool Wishes::* wish);
};

// What the server features keeps its own words; every other mode has ours.
std::vector<ModeCard> PlayPage::_cards(std::string_view group) const {
    const Wishes& wishes = shell.wishes;
    std::vector<ModeCard> cards;
    for (const Mode& mode : MODES) {
        if (mode.group != group) continue;
        ModeCard card{.id = mode.mode, .title = tr(mode.title), .blurb = tr(mode.blurb), .art = mode.art, .room = mode_room(mode.mode, wishes)};
        for (const FeaturedRow& row : Net->featured)
            if (lower(ChannelCards::wire_name(row.name)) == lower(mode_room(mode.mode, {}))) {
                if (!row.title.empty()) card.title = upper(row.title);
                if (!row.blurb.empty()) card.blurb = row.blurb;
            }
        const std::string grants = granted(mode.mode, wishes);
        const int people = playing_in(main, card.room);
        card.playing = people > 0;
        card.fits = !wishes.any() || !grants.empty();
        if (card.fits) card.note = grants + (grants.empty() || people == 0 ? "" : "   ") + (people > 0 ? "● " + tr("%d playing", people) : "");
        else card.note = tr("no %s room", wished(wishes));
        cards.push_back(std::move(card));
    }
    return cards;
}

Control* PlayPage::build(Control& head, Control& body) {
    _add_wishes(add_head(head));
    const Shape shape = shell.shape();
    for (const char* group : {"BATTLE", "ARENAS", "SCORE ATTACK"}) {
        add_caption(body, tr(group));
        const int columns = shape.stacked ? 1 : 3, cards = int(std::count_if(std::begin(MODES), std::end(MODES), [group](const Mode& mode) { return std::string_view(mode.group) == group; }));
        auto& line = body.add<Row>(12);
        auto& grid = line.add<Grid>(std::min(columns, cards), Vec2{12, 12});
        grid.expand(float(std::min(columns, cards)));
        grid.grow_rows(true);
        line.expand(float((cards + columns - 1) / columns));     // all rows share the height
        for (int i = cards; i < columns; ++i) line.add().expand();   // few cards are no larger than many
        fill_live(grid, [this, group] { return _cards(group); }, [this](Control& to, const ModeCard& card) -> Control& { return _add_card(to, card); });
    }
    return body.find("specials");
}
Control& PlayPage::_add_card(Control& to, const ModeCard& mode) {
    auto& card = to.add<Card>(mode.title, mode.blurb, mode.art);
    card.name = mode.id;
    card.expand();
    card.set_min_size({0, shell.shape().tiny ? 96.f : 136.f});
    card.set_tint(Color().alpha(mode.fits ? 1 : 0.5f));
    card.set_note(mode.note, !mode.fits ? quiet_color() : mode.playing ? good_color() : legible(Palette->NEON_CYAN, Palette->BG_PANEL));
    card.pressed.connect(this, [this, room = mode.room] { shell.play(room); });
    return card;
}

// ---- Wishes: they choose the rooms behind the cards

void PlayPage::_add_wishes(Control& to) {
    auto& button = to.add<Toggle>();
    button.name = "options";
    button.set_look(chip_look());
    button.set_min_size({0, press_height()});
    button.place(Align::end, Align::center);
    follow(button, [this] { return shell.wishes; }, [this, &button](const Wishes& wishes) {
        std::string words;
        const auto say = [&words](bool so, const std::string& word) { if (so) words += (words.empty() ? "   " : "  ·  ") + word; };
        const bool roomy = !shell.shape().stacked;
        say(roomy || wishes.fast, wishes.fast ? tr("Fast") : tr("Normal speed"));
        say(roomy || wishes.srs, wishes.srs ? tr("SRS rotation") : tr("Classic rotation"));
        say(wishes.clean, tr("Clean garbage"));
        say(wishes.cpu, tr("vs CPU"));
        button.set_text(tr("OPTIONS") + words + "   ▾");
        button.set_on(wishes.any());
    });
    button.pressed.connect(this, [this, &button] {
        button.set_on(shell.wishes.any());
        auto& grid = open_beside(button, main).content.add<Grid>(2, Vec2{18, 10});
        _add_wish(grid, "Speed", "Normal", "Fast", &Wishes::fast);
        _add_wish(grid, "Rotation", "Classic", "SRS", &Wishes::srs);
        _add_wish(grid, "Garbage", "Standard", "Clean", &Wishes::clean);
        _add_wish(grid, "Opponent", "All players", "Bots only", &Wishes::cpu);
    });
}
void PlayPage::_add_wish(Control& to, Text name, Text no, Text yes, bool Wishes::* wish) {
    auto& label = to.add<Label>(std::move(name), quiet_ink(14));
    label.place(Align::start, Align::center);
    auto& pair = to.add<Row>(4);
    for (const bool on : {false, true}) {
        auto& choice = add_tab(pair, on ? yes : no, true);
        choice.set_min_size({110, press_height()});
        choice.set_on(shell.wishes.*wish == on);
        choice.pressed.connect(this, [this, wish, on] {
            if (std::exchange(shell.wishes.*wish, on) == on) return;
            Audio->play_ui(on ? "toggle_on" : "toggle_off");
            shell.refresh();
        });
    }
}

}

std::unique_ptr<Page> play_page(Shell& shell) { return std::make_unique<PlayPage>(shell); }
