#include "net/net.h"
#include "ui/connect/full_game.h"
#include "ui/frame/server_links.h"
#include "ui/lobby/friends.h"
#include "ui/records/career.h"
#include "ui/records/records.h"
#include "ui/shell/idle_sweep.h"
#include "ui/shell/pages.h"
#include "ui/shell/pages/home_hero.h"
#include "ui/solo/daily.h"
#include "ui/solo/solo_games.h"

namespace {

struct Offer {
    const char *key, *title, *blurb, *art;
};
constexpr Offer ARENA[] = {{"#Pugilox", "PUGILOX", "1v1 with fighters, health and Supers. Best of three.", "pugilox"},
    {"#Orbit", "ORBIT", "A ball in play - your stack is what keeps it alive.", "orbit"},
    {"#Zarerivor", "RAID", "Zarerivor - co-op against the Overseer, together.", "raid"}};
constexpr Offer SOLO[] = {{"daily", "DAILY PUZZLE", "One board a day, the same for everyone.", "daily"},
    {"zodiac", "ZODIAC TRIALS", "Twelve star-gods, each one bending the board its own way.", "zodiac"},
    {"palisar", "PALISAR", "Saturday-morning missions: your clears are the squad's orders.", "palisar"},
    {"journey", "JOURNEY", "A run across the map, one board at a time.", "journey"}};

// A column of cards that hides its last cards when there is no room for all. The shown ones share the height.
class WholeCards : public Control {
public:
    explicit WholeCards(int kept) : _kept(kept) {}

protected:
    float measure_height(float width) const override { return _height(width, _kept); }
    void arrange() override {
        int shown = child_count();
        while (shown > _kept && _height(size().x, shown) > size().y + 1) --shown;
        const float more = std::max(0.f, size().y - _height(size().x, shown)) / float(shown);
        float y = 0;
        for (int i = 0; i < child_count(); ++i) {
            child(i).set_visible(i < shown);
            if (i >= shown) continue;
            const float height = child(i).min_height(size().x) + more;
            child(i).set_rect({0, y, size().x, height});
            y += height + GAP;
        }
    }

private:
    static constexpr float GAP = 12;
    float _height(float width, int count) const {
        float all = GAP * float(count - 1);
        for (int i = 0; i < count; ++i) all += child(i).min_height(width);
        return all;
    }
    int _kept;
};

class HomePage : public Page {
public:
    explicit HomePage(Shell& shell) : Page(shell), _hero(shell) {
        _clock = every_ms(this, BEAT_MS, [this] { _beat(); });
        for (Turning* turning : {&_hero.news, &_hero.state, &_solo, &_arena})
            turning->picked.connect(this, [this] { _clock.start(); });
    }
    Control* build(Control& head, Control& body) override;
    void opened() override;

private:
    static constexpr int BEAT_MS = 3500;
    Card &_add_quick(Control& to), &_add_ranked(Control& to), &_add_play(Control& to);
    struct Told {   // a card's note; fits: the offer can be played now
        std::string note{};
        bool fits = true, left_out = false;
    };
    Card& _add_turning(Control& to, Turning&, std::span<const Offer>, std::function<Told(const char* key)> tell);
    void _beat();

    HomeHero _hero;
    IdleSweep _sweep{shell};
    Turning _arena, _solo;
    Wait _clock;
    int _beats = 0;
    size_t _turn = 0;
};

Control* HomePage::build(Control&, Control& body) {
    const Shape shape = shell.shape();
    _hero.build(body);
    const auto add_offers = [this](Control& to) {
        auto& arena = _add_turning(to, _arena, ARENA, [this](const char* room) {
            const int people = playing_in(main, room);
            const std::string why = out_of_reach(main, room);
            return Told{!why.empty() ? why
                        : people > 0 ? "● " + tr("%d playing", people)
                                     : "",
                why.empty(), !WebLite::room_out(room).empty()};
        });
        arena.name = "arena";
        arena.pressed.connect(this, [this] { shell.play(ARENA[_arena.meant()].key); });
        auto& solo = _add_turning(to, _solo, SOLO, [](const char* mode) {
            return Told{
                mode == std::string_view("daily") ? Daily::tile_note() : "", true, !WebLite::solo_out(mode).empty()};
        });
        solo.name = "solo";
        solo.pressed.connect(this, [this] { open_solo_game(main, SOLO[_solo.meant()].key); });
        // Phones held flat and other small screens have no room for this button beside the title
        if (shell.shape().tiny || (!shell.shape().stacked && scene.size().x < 1000)) return;
        auto& all = small_button(solo, tr("ALL SOLO") + " ›");
        all.name = "all solo";
        all.set_focus_mode(Focus::none);   // the rail has a button for the same page
        all.place(Align::end, Align::start);
        all.pressed.connect(this, [this] { shell.go("solo"); });
        // Hides the button on cards that only the full game has, where "FULL GAME" stands in the same corner
        const auto give_way = [this, &all] { all.set_visible(WebLite::solo_out(SOLO[_solo.at].key).empty()); };
        give_way();
        _solo.turned.connect(&all, give_way);
    };
    if (shape.stacked) {
        Card& quick = _add_quick(body);
        quick.set_min_size({0, 126});
        auto& cards = body.add<WholeCards>(2);
        _add_ranked(cards);
        _add_play(cards);
        add_offers(cards);
        for (Control* card : cards.children()) card->set_min_size({0, 100});
        cards.expand();
        return &quick;
    }
    auto& lead = body.add<Row>(12);
    Card& quick = _add_quick(lead);
    _add_ranked(lead);
    quick.expand(1.25f);
    auto& cards = body.add<Row>(12);
    _add_play(cards);
    add_offers(cards);
    for (Control* card : lead.children()) card->set_min_size({0, shape.tiny ? 92.f : 150.f});
    for (Control* card : cards.children()) card->set_min_size({0, shape.tiny ? 70.f : 130.f});
    lead.expand(shape.low ? 1.15f : 1.3f);
    cards.expand();
    return &quick;
}

// Loads the pictures for the pages PLAY and SOLO in advance, one after the other.
void HomePage::opened() {
    _sweep.rejoin();
    int ms = 600;
    for (const char* art : {"pure", "cookies", "sniper", "chamber", "maps", "orbit", "arena", "raid", "sprint",
             "zodiac", "palisar", "journey"})
        after_ms(this, ms += 60, [this, art] { load_card_art(this, art, [](const CardArt&) {}); });
}

// ---- Online

Card& HomePage::_add_quick(Control& to) {
    auto& quick = to.add<Card>("QUICK MATCH", Text(), "quick", true);
    quick.name = "quick";
    quick.pressed.connect(this, [this] {
        const std::string room = match_call(main).room;
        room.empty() ? shell.quick_match() : shell.play(room);
    });
    follow(quick, [this] { return match_call(main); }, [&quick](const MatchCall& call) { quick.set_blurb(call.text); });
    follow(
        quick,
        [this] {
            int here = 0;
            for (const Channel& room : Net->channels) here += room.cur;
            return main.friends->presence.offline ? here : std::max(main.friends->presence.online, here);
        },
        [&quick](
            int playing) { quick.set_note(playing > 0 ? "● " + tr("%d playing now", playing) : "", good_color()); });
    if (!shell.lobby_known()) return quick;
    auto& lobby = small_button(quick, std::string());
    lobby.name = "home lobby";
    lobby.place(Align::end, Align::end);
    lobby.set_min_size({0, press_height()});
    lobby.pressed.connect(this, [this] { shell.go_home_lobby(); });
    follow(
        lobby, [this] { return std::pair(in_home_lobby(main), lobby_line(main)); },
        [this, &lobby](const std::pair<int, std::string>& now) {
            const std::string people =
                now.first == 0 ? ""
                               : " · " + (shell.shape().stacked ? std::to_string(now.first) : tr("%d here", now.first));
            lobby.set_text("#Lobby" + people + "  ›");
            lobby.set_tooltip(tr("Go to the main lobby on %s", main.links->home_server(false).host)
                              + (now.second.empty() ? "" : "\n" + now.second));
        });
    return quick;
}
Card& HomePage::_add_ranked(Control& to) {
    auto& ranked = to.add<Card>("RANKED", "Six ladders. Your rating is per ladder, not one number.", "ranked");
    ranked.name = "ranked";
    ranked.expand();
    ranked.pressed.connect(this, [this] { shell.jump("ranked"); });
    follow(
        ranked,
        [this] {   // the ladder that the player plays most
            const std::vector<LadderRow> ladders = main.records->career->now().ladders;
            const auto most = std::max_element(ladders.begin(), ladders.end(),
                [](const LadderRow& a, const LadderRow& b) { return a.games < b.games; });
            return most == ladders.end() || most->games == 0
                     ? online_sign(main)
                     : fmt("%s · %s %d", tr(most->name), tr(most->tier), most->rating);
        },
        [&ranked](const std::string& standing) { ranked.set_note(standing, Palette->TEXT_BRIGHT); });
    return ranked;
}
Card& HomePage::_add_play(Control& to) {
    auto& play = to.add<Card>(
        "PLAY", shell.shape().tiny ? Text() : Text("Pick a mode. Speed, rotation and opponent are options."), "play");
    play.name = "play";
    play.expand();
    play.pressed.connect(this, [this] { shell.go("play"); });
    return play;
}

// ---- Cards that turn

Card& HomePage::_add_turning(
    Control& to, Turning& turning, std::span<const Offer> offers, std::function<Told(const char*)> tell) {
    const bool tiny = shell.shape().tiny, narrow = tiny || (!shell.shape().stacked && scene.size().x < 1000);
    const auto blurb = [tiny](const Offer& offer) { return tiny ? std::string() : tr(offer.blurb); };
    turning.count = [offers] { return offers.size(); };
    const Offer& now = offers[turning.at];
    auto& card = to.add<Card>(tr(now.title), blurb(now), now.art);
    card.expand();
    turning.begin(card);
    turning.show = [&card, &turning, offers, blurb](int) {
        const Offer& now = offers[turning.at];
        card.turn_to(tr(now.title), blurb(now), now.art);
    };
    const auto show = [&card, &turning, offers, tell, narrow] {
        Told now = tell(offers[turning.at].key);
        const bool live = now.note.starts_with("●");
        if (narrow && !live) now.note.clear();   // small cards need this line for the dots
        card.set_note(now.note, live ? good_color() : quiet_color());
        const float alpha = now.fits ? 1 : 0.55f;
        // Changes only the opacity: the tint's colour also marks cards beside a lit one
        if (card.tint().a != alpha) card.set_tint(card.tint().alpha(alpha));
        card.set_left_out(now.left_out);
    };
    show();
    changed.connect(&card, show);
    turning.turned.connect(&card, show);
    auto& dots = card.add<Dots>(turning);
    dots.place(Align::end, Align::end);
    dots.set_margin({0, 0, -12, -12});
    return card;
}
// Every second beat turns the news. The beats between turn one of the other three, but none that the player is pointing
// at.
void HomePage::_beat() {
    if (!shell.shows("home")) return;
    if (++_beats % 2 == 0) return void(_hero.news.go_on());
    Turning* const others[] = {&_hero.state, &_solo, &_arena};
    for (size_t tries = 0; tries < std::size(others); ++tries)
        if (others[_turn++ % std::size(others)]->go_on()) return;
}

}

std::unique_ptr<Page> home_page(Shell& shell) { return std::make_unique<HomePage>(shell); }
