#include "core/settings.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"
#include "ui/kit/popups.h"
#include "ui/kit/scenes/menu_logo.h"
#include "ui/lobby/friends.h"
#include "ui/records/achievements.h"
#include "ui/records/ranks.h"
#include "ui/records/records.h"
#include "ui/shell/news.h"
#include "ui/shell/pages.h"
#include "ui/solo/daily.h"
#include "ui/solo/solo_start.h"

namespace {

constexpr Color NIGHT{0.03f, 0.02f, 0.07f, 0.88f};   // beneath the words on a picture

struct Offer { const char *key, *title, *blurb, *art; };
constexpr Offer ARENA[] = {
    {"#Orbit", "ORBIT", "A ball in play - your stack is what keeps it alive.", "orbit"},
    {"#Zarerivor", "RAID", "Zarerivor - co-op against the Overseer, together.", "raid"},
    {"#Pugilox", "PUGILOX", "1v1 with fighters, health and Supers. Best of three.", "pugilox"}};
constexpr Offer SOLO[] = {
    {"daily", "DAILY PUZZLE", "One board, one attempt, the same for everyone today.", "daily"},
    {"marathon", "MARATHON", "As long as you can, faster and faster.", "marathon"},
    {"sprint", "SPRINT", "Forty lines against the clock.", "sprint"}};

// Small buttons that turn something round. What a finger needs lies over its neighbours.
class Dots : public Row {
public:
    Dots(size_t count, size_t at, std::function<void(size_t)> pick) : Row(-14) {
        name = "dots";
        set_level(1);
        for (size_t i = 0; i < count; ++i) {
            auto& dot = add<Toggle>();
            dot.set_group(this);
            dot.set_on(i == at);
            dot.set_look({.normal = {Box(), {}}});
            dot.set_min_size({38, 38});
            dot.set_focus_mode(Focus::none);       // the pictures turn by themselves, and by the arrows on their card
            auto& pip = dot.add<Drawing>([&dot](Canvas& c) {
                const Vec2 middle = c.size() * 0.5f;
                c.disc(middle, dot.on() ? 6.f : 5.f, Color{0, 0, 0, 0.55f});
                c.disc(middle, dot.on() ? 4.5f : 3.5f, dot.on() ? Palette->NEON_CYAN : Palette->TEXT_BRIGHT.alpha(0.65f));
            });
            pip.set_pointer(Pointer::ignore);
            dot.toggled.connect(&pip, &Control::redraw);
            dot.pressed.connect(this, [pick, i] { pick(i); });
        }
    }
    void turn(size_t to) { static_cast<Toggle&>(child(int(to))).set_on(true), walk([](Control& c) { return c.redraw(), true; }); }
};

class HomePage : public Page {
public:
    explicit HomePage(Shell& shell) : Page(shell) {
        every_ms(this, 3500, [this] { _beat(); });
    }
    Control* build(Control& head, Control& body) override;

private:
    void _add_hero(Control& to), _add_greeting(Control& to), _show_news(int way), _fit(Control& body);
    Card& _add_quick(Control& to);
    void _add_turning(Control& to, std::span<const Offer>, size_t& at, std::function<void(const char*)> open);
    void _beat();
    std::string _blurb(const Offer& offer) const { return shell.shape().tiny ? "" : tr(offer.blurb); }

    struct Turning { Weak<Card> card; Weak<Control> dots; std::span<const Offer> offers; size_t* at; };
    std::vector<Turning> _turning;
    size_t _news_at = 0, _arena_at = 0, _solo_at = 0;
    int _beats = 0;
    Weak<Control> _stage, _news_card, _news_dots;
};

Control* HomePage::build(Control&, Control& body) {
    _turning.clear();
    const Shape shape = shell.shape();
    _add_hero(body);
    Control& lead = body.add<Strip>(shape.stacked ? Strip::down : Strip::across, 12.f);
    Card& quick = _add_quick(lead);
    auto& ranked = lead.add<Card>("RANKED", "Six ladders. Your rating is per ladder, not one number.", "ranked");
    ranked.name = "ranked";
    ranked.pressed.connect(this, [this] { shell.go("career"); });
    if (const auto& rating = main.records->ratings->rating) ranked.set_note(fmt("%s · %d", rating_tier(rating->rating), rating->rating), Palette->TEXT_BRIGHT);
    quick.expand(1.25f);
    ranked.expand();

    Control& cards = body.add<Strip>(shape.stacked ? Strip::down : Strip::across, 12.f);
    auto& play = cards.add<Card>("PLAY", shape.tiny ? Text() : Text("Pick a mode. Speed, rotation and opponent are options."), "play");
    play.name = "play";
    play.expand();
    play.pressed.connect(this, [this] { shell.go("play"); });
    _add_turning(cards, ARENA, _arena_at, [this](const char* room) { shell.play(room); });
    _add_turning(cards, SOLO, _solo_at, [this](const char* mode) { main.solo->show_solo_rules(mode); });
    for (Control* card : lead.children()) card->set_min_size({0, shape.tiny ? 92.f : shape.stacked ? 118.f : 150.f});
    for (Control* card : cards.children()) card->set_min_size({0, shape.tiny ? 84.f : shape.stacked ? 104.f : 130.f});
    if (shape.stacked) later(&body, [this, &body] { _fit(body); });
    lead.expand(shape.stacked ? 2 : shape.low ? 1.15f : 1.3f);
    cards.expand();
    return &quick;
}

// Whole cards only: the last ones go while there is no room for them.
void HomePage::_fit(Control& body) {
    const ScrollArea* const area = body.above<ScrollArea>();
    Control& cards = body.child(body.child_count() - 1);
    for (int i = cards.child_count() - 1; i > 0 && area && body.min_height(area->size().x) > area->size().y + 1; --i) cards.child(i).set_visible(false);
}

// ---- The first cards

Card& HomePage::_add_quick(Control& to) {
    auto& quick = to.add<Card>("QUICK MATCH", "Straight into the busiest room that is still waiting.", "quick", true);
    quick.name = "quick";
    quick.pressed.connect(this, [this] { shell.quick_match(); });
    follow(quick, [this] {
        int here = 0;
        for (const Channel& room : Net->channels) here += room.cur;
        return std::max(main.friends->presence.online, here);
    }, [&quick](int playing) { quick.set_note(playing > 0 ? "● " + tr("%d playing now", playing) : "", good_color()); });
    return quick;
}

void HomePage::_add_turning(Control& to, std::span<const Offer> offers, size_t& at, std::function<void(const char*)> open) {
    const Offer& now = offers[at];
    auto& card = to.add<Card>(tr(now.title), _blurb(now), now.art);
    card.name = offers.data() == SOLO ? "solo" : "arena";
    card.expand();
    card.pressed.connect(this, [offers, &at, open] { open(offers[at].key); });
    const size_t place = _turning.size();
    auto& dots = card.add<Dots>(offers.size(), at, [this, place](size_t to) {
        const Turning& turning = _turning[place];
        *turning.at = to;
        const Offer& now = turning.offers[to];
        if (turning.card) turning.card->turn_to(tr(now.title), _blurb(now), now.art);
    });
    dots.place(Align::end, Align::end);
    dots.set_margin({0, 0, -12, -10});
    _turning.push_back({card, dots, offers, &at});
}

// ---- The head: who one is here, and what is new

void HomePage::_add_hero(Control& to) {
    const Shape shape = shell.shape();
    Box box = card_box();
    box.fill = Palette->BG_PANEL.alpha(1);         // the picture grows out of it
    box.radius = 10;
    box.inner = 0;
    auto& hero = to.add<Panel>(box);
    hero.set_clip(true);
    hero.set_min_size({0, shape.tiny ? 96.f : shape.stacked ? 360.f : shape.low ? 180.f : 220.f});
    if (!shape.stacked) hero.expand(shape.tiny ? 0 : 1);
    auto& stage = hero.add();
    if (shape.stacked) stage.anchor({0, 0.5f, 1, 0.5f});
    else stage.anchor({shape.tiny ? 0.5f : 0.36f, 0, shape.tiny ? 0.5f : 0.64f, 1});
    _stage = stage;
    _show_news(0);
    auto& greeting = hero.add();
    greeting.set_pointer(Pointer::ignore);
    if (shape.stacked) greeting.anchor({0, 0, 1, 0.5f});
    else greeting.anchor({0, 0, shape.tiny ? 0.6f : 0.42f, 1});
    _add_greeting(greeting);
    Box rim = box;
    rim.fill = CLEAR;
    auto& edge = hero.add<Panel>(rim);             // over the picture
    edge.set_pointer(Pointer::ignore);
    edge.set_level(1);
}

void HomePage::_add_greeting(Control& to) {
    const Shape shape = shell.shape();
    auto& words = to.add<Strip>(shape.tiny ? Strip::across : Strip::down, shape.tiny ? 20.f : 6.f);
    words.set_pointer(Pointer::ignore);
    words.set_margin({24, 10, 24, 12});
    words.place(Align::fill, Align::center);
    auto& logo = words.add<MenuLogo>();
    logo.set_min_size(shape.tiny ? Vec2{190, 50} : Vec2{0, shape.stacked ? 74.f : shape.low ? 70.f : 96.f});
    auto& lines = words.add<Column>(4);
    lines.place(Align::fill, Align::center);
    if (shape.tiny) lines.expand();
    const Align side = shape.tiny ? Align::start : Align::center;
    const std::string nick = trim(Settings->nick);
    const bool known = Settings->nick_chosen && !nick.empty();
    auto& hello = lines.add<Label>(known ? tr("Welcome back, %s", nick) : tr("Welcome to Zelvarin"), title_ink(18));
    hello.set_align(side);
    hello.set_overflow(Overflow::cut);
    const int days = Achievements::streak().days;
    Ink streak = strong_ink(14);
    streak.color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL);
    if (days > 0) lines.add<Label>(fmt("🔥 %d %s", days, tr("DAY STREAK")), streak).set_align(side);
    else lines.add<Label>("Pick a mode, or press Quick Match.", quiet_ink(14)).set_align(side);
}

void HomePage::_show_news(int way) {
    const auto& all = News::all();
    if (!_stage || all.empty()) return;
    const News& news = all[_news_at % all.size()];
    const Weak<Control> old = _news_card;
    auto& card = _stage->add<Button>();
    card.name = "news";
    Look look{.normal = {Box(), {}}};
    card.set_look(look);
    card.pressed.connect(this, [this, &news] { main.popups->show_info_popup(news.title, news.text); });
    card.add<PictureBox>(load_soon(news.picture), Fit::cover);
    const bool stacked = shell.shape().stacked, tiny = shell.shape().tiny;
    auto& veil = card.add<Drawing>([stacked](Canvas& c) {   // the words stand on dark ground, and the picture grows out of it
        const Vec2 s = c.size();
        const Color dark = Palette->BG_PANEL.alpha(1), none = dark.alpha(0), foot = NIGHT;
        const Vec2 left[] = {{0, 0}, {0.4f * s.x, 0}, {0.4f * s.x, s.y}, {0, s.y}}, top[] = {{0, 0}, {s.x, 0}, {s.x, 0.3f * s.y}, {0, 0.3f * s.y}};
        const Color across[] = {dark, none, none, dark}, down[] = {dark, dark, none, none};
        c.polygon(stacked ? top : left, stacked ? down : across);
        const float from = stacked ? 0 : 0.45f * s.x, top_of_foot = s.y - 130;
        const Vec2 low[] = {{from, top_of_foot}, {s.x, top_of_foot}, {s.x, s.y}, {from, s.y}}, side[] = {{0, top_of_foot}, {from, top_of_foot}, {from, s.y}, {0, s.y}};
        const Color rising[] = {foot.alpha(0), foot.alpha(0), foot, foot}, corner[] = {foot.alpha(0), foot.alpha(0), foot, foot.alpha(0)};
        c.polygon(low, rising);
        if (from > 0) c.polygon(side, corner);
    });
    veil.set_pointer(Pointer::ignore);
    auto& words = card.add<Column>(2);
    words.place(Align::fill, Align::end);
    words.set_margin(stacked ? Sides(18, 0, 18, 12) : tiny ? Sides(80, 0, 14, 8) : Sides(150, 0, 24, 16));
    for (auto [text, ink] : {std::pair(news.title, title_ink(tiny ? 15 : 20)), {tiny ? "" : news.text, strong_ink(14)}}) {
        if (text.empty()) continue;
        ink.color = {1, 1, 1};                     // pictures are dark in light themes, too
        auto& line = words.add<Label>(text, ink);
        line.set_overflow(Overflow::cut);
        line.set_align(stacked ? Align::start : Align::end);
    }
    _news_card = card;
    if (!_news_dots && all.size() > 1) {
        auto& dots = _stage->add<Dots>(all.size(), _news_at, [this](size_t to) {
            const int way = to > _news_at ? 1 : -1;
            _news_at = to;
            _show_news(way);
        });
        dots.place(Align::end, Align::start);
        dots.set_margin({0, 2, 8, 0});
        _news_dots = dots;
    }
    if (!old) return;
    card.fade_to(0, 0);
    card.fade_to(1, 400, Ease::sine);
    card.set_shift({float(way) * 40, 0});
    card.shift_to({}, 400, Ease::cubic_out);
    after_ms(old.get(), 400, [old] { if (old) old->remove(); });
}

// What turns by itself does so in turn, and not under the pointer.
void HomePage::_beat() {
    if (!shell.shows("home") || !_stage) return;
    if (++_beats % 2 == 0) {
        const size_t count = News::all().size();
        if (count < 2 || !_news_card || _news_card->hovered()) return;
        _news_at = (_news_at + 1) % count;
        if (_news_dots) static_cast<Dots&>(*_news_dots).turn(_news_at);
        return _show_news(1);
    }
    const Turning& turning = _turning[size_t(_beats / 2) % _turning.size()];
    if (!turning.card || !turning.card->visible() || turning.card->hovered() || turning.card->shows_focus()) return;
    *turning.at = (*turning.at + 1) % turning.offers.size();
    const Offer& now = turning.offers[*turning.at];
    turning.card->turn_to(tr(now.title), _blurb(now), now.art);
    static_cast<Dots&>(*turning.dots).turn(*turning.at);
}

}

std::unique_ptr<Page> home_page(Shell& shell) { return std::make_unique<HomePage>(shell); }
