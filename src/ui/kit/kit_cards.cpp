#include "base/jobs.h"
#include "core/audio.h"
#include "core/effects.h"
#include "core/palette.h"
#include "platform/system/files.h"
#include "ui/kit/decor.h"
#include "ui/kit/kit.h"
#include "ui/kit/scenes/card_shimmer.h"
#include <array>

// ---- Pictures ----

// The files are drawn in pure red, green and blue, which become three colours of the theme. The mix is computed with
// amounts of light, not with the pixels' own numbers: else it would be too dark.
static Pixels stained(Pixels picture, const std::array<Color, 3>& inks) {
    constexpr float GAMMA = 2.2f, RICHER = 1.3f;   // makes up for the colour that mixing loses
    std::array<float, 256> light;
    for (size_t i = 0; i < 256; ++i) light[i] = std::pow(float(i) / 255, GAMMA);
    std::array<uint8_t, 1025> shown;
    for (size_t i = 0; i <= 1024; ++i) shown[i] = uint8_t(std::lround(255 * std::pow(float(i) / 1024, 1 / GAMMA)));
    std::array<std::array<float, 3>, 3> to;
    for (size_t i = 0; i < 3; ++i)
        to[i] = {std::pow(inks[i].r, GAMMA), std::pow(inks[i].g, GAMMA), std::pow(inks[i].b, GAMMA)};
    for (size_t at = 0; at + 3 < picture.rgba.size(); at += 4) {
        uint8_t* const p = &picture.rgba[at];
        const std::array<float, 3> from{light[p[0]], light[p[1]], light[p[2]]};
        std::array<float, 3> mixed{};
        for (size_t part = 0; part < 3; ++part)
            for (size_t i = 0; i < 3; ++i) mixed[part] += from[i] * to[i][part];
        const float grey = 0.2126f * mixed[0] + 0.7152f * mixed[1] + 0.0722f * mixed[2];
        for (size_t part = 0; part < 3; ++part)
            p[part] = shown[size_t(1024 * std::clamp(grey + RICHER * (mixed[part] - grey), 0.f, 1.f))];
    }
    return picture;
}
static std::array<Color, 3> inks_of(std::string_view name) {
    if (classic_chrome())
        return {Palette->NEON_CYAN, Palette->NEON_CYAN.mix(Palette->BG_PANEL.alpha(1), 0.5f), Palette->NEON_ORANGE};
    struct {
        std::string_view name;
        std::array<size_t, 3> blocks;
    } chosen[] = {{"ranked", {3, 2, 4}}, {"daily", {3, 2, 4}}, {"play", {1, 2, 3}}, {"orbit", {5, 2, 1}}};
    std::array<size_t, 3> blocks{1, 2, 4};
    for (const auto& row : chosen)
        if (row.name == name) blocks = row.blocks;
    return {Palette->BLOCK_COLORS[blocks[0]], Palette->BLOCK_COLORS[blocks[1]], Palette->BLOCK_COLORS[blocks[2]]};
}
void load_card_art(Owner* owner, const std::string& name, std::function<void(const CardArt&)> show) {
    struct Entry {
        std::optional<CardArt> art;
        std::vector<Action<CardArt>> waiting;   // several rows of a list may ask for the same picture
    };
    static std::map<std::string, std::shared_ptr<Entry>> known;   // pictures in the colours of `theme`
    static std::string theme;
    if (std::exchange(theme, Palette->current_theme) != Palette->current_theme) known.clear();
    std::shared_ptr<Entry>& entry = known[name];
    if (entry && entry->art) return show(*entry->art);
    const bool asked = entry != nullptr;
    if (!asked) entry = std::make_shared<Entry>();
    entry->waiting.emplace_back(owner, std::move(show));
    if (asked) return;

    const auto load = [name, inks = inks_of(name)] {
        const auto picture = [&](std::string_view ending) {
            const std::string path = "assets/images/cards/" + name + std::string(ending);
            if (!file_exists(path)) return Picture();
            // Pictures of people keep their own colours
            const bool people = ending == ".png" && (name == "pugilox" || name == "arena" || name == "palisar");
            return Picture(people ? load_pixels(path) : stained(load_pixels(path), inks));
        };
        return CardArt{picture(".jpg"), picture(".png")};
    };
    static Owner loading;
    run_job(&loading, load, [entry](const CardArt& art) {
        entry->art = art;
        for (const auto& show : std::exchange(entry->waiting, {})) show(*entry->art);
    });
}

// ---- Cards ----

// Covers the canvas with the picture and keeps the part with the toys in view. `closer`: 0 to 1, the picture grows and
// rises a little.
static void draw_covering(Canvas& c, const Picture& picture, float alpha, Corners cut, float closer = 0) {
    constexpr Vec2 KEPT{0.8f, 0.35f};
    if (!picture || c.size().x <= 0 || c.size().y <= 0) return;
    const Vec2 all = picture.size();
    const float unit = std::min(all.x / c.size().x, all.y / c.size().y) / (1 + 0.04f * closer);
    const Vec2 seen = c.size() * unit, spare = all - seen;
    const float top = std::min(spare.y, spare.y * KEPT.y + 4 * unit * closer);
    c.picture(picture.part({{spare.x * KEPT.x, top}, seen}), {{}, c.size()}, Color().alpha(alpha), cut);
}
static Picture veil() {                           // darkens the left side, where the words stand
    static std::map<std::string, Picture> made;   // by theme
    Picture& picture = made[Palette->current_theme];
    if (picture) return picture;
    const bool light = classic_chrome();
    const Color ground = light ? Palette->BG_PANEL.mix({1, 1, 1}, 0.6f) : Palette->BG_DEEP;
    const float start = light ? 0.86f : 0.72f, middle = light ? 0.58f : 0.38f, end = light ? 0.1f : 0;
    constexpr int W = 128;
    Pixels pixels(W, 4);
    for (int i = 0; i < 4 * W; ++i) {
        const float x = float(i % W) / (W - 1);
        pixels.set(i % W, i / W,
            ground.alpha(
                x < 0.45f ? std::lerp(start, middle, x / 0.45f) : std::lerp(middle, end, (x - 0.45f) / 0.55f)));
    }
    return picture = Picture(pixels);
}

CardPicture::CardPicture(const std::string& art, float radius) : _radius(radius) {
    set_pointer(Pointer::ignore);
    load_card_art(this, art, [this](const CardArt& loaded) {
        _art = loaded;
        redraw();
    });
}
void CardPicture::draw(Canvas& c) {
    c.box({{}, size()}, {.fill = Palette->BG_PANEL.alpha(1), .radius = _radius});
    for (const auto& [art, alpha] : {std::pair(&_art.ground, 0.5f), {&_art.toys, 1.f}}) {
        if (!*art || size().x <= 0 || size().y <= 0) continue;
        // In a low frame the toys are shown whole, so no head is cut off
        const bool whole = art == &_art.toys && size().x > 2 * size().y;
        const Vec2 all = art->size(), toys{0.66f * all.x, all.y};   // the part of the picture with the toys
        const Vec2 seen = whole ? toys : size() * std::min(toys.x / size().x, toys.y / size().y);
        c.picture(art->part({{all.x - (toys.x + seen.x) / 2, (all.y - seen.y) / 2}, seen}),
            whole ? fitted(toys, size(), Fit::inside) : Rect{{}, size()}, Color().alpha(alpha), _radius);
    }
}

// An outline for words that may lie over the toys
static Ink before_toys(Ink ink) {
    ink.outline = 3;
    ink.outline_color = (classic_chrome() ? Palette->BG_PANEL : Palette->BG_DEEP).alpha(0.85f);
    return ink;
}
Card::Card(Text title, Text blurb, const std::string& art, bool first) : _first(first) {
    set_look({.normal = {Box{.radius = card_box().radius, .inner = CARD_INNER}, {}}});
    auto& words = add<Column>(2);
    _title = &words.add<Label>(std::move(title), _title_ink());
    _title->set_overflow(Overflow::cut);
    resized.connect(this, [this] { _title->set_ink(_title_ink()); });
    auto& half = words.add<Row>();   // the right half is for the toys
    half.expand();
    _blurb = &add_wrapped(half, std::move(blurb), before_toys(quiet_ink()));
    _blurb->expand();
    _blurb->set_align(Align::start, Align::start);
    _blurb->set_max_lines(5);
    half.add().expand(phone_or(0.75f, 1));
    _note = &words.add<Label>(std::string(), strong_ink(13));
    _note->set_visible(false);
    load_card_art(this, art, [this](const CardArt& loaded) {
        _art = loaded;
        redraw();
    });
}
void Card::set_blurb(Text blurb) { _blurb->set_text(std::move(blurb)); }
void Card::set_left_out(bool out) {
    if (bool(_left_out) == out) return;
    const Color dark = out ? Color{0.4f, 0.4f, 0.47f} : Color();
    set_own_tint(dark);
    for (Control* part : children()) part->set_tint(dark);
    set_tooltip(out ? Text("In the full game - free to download") : Text());
    if (!out) return _left_out->remove();
    Ink ink = strong_ink(12);
    ink.color = Palette->NEON_YELLOW;
    ink.outline = 3;
    ink.outline_color = {0, 0, 0, 0.85f};
    auto& sign = add<Label>("FULL GAME", ink);
    sign.set_pointer(Pointer::ignore);
    sign.place(Align::end, Align::start);
    _left_out = sign;
}
void Card::set_note(Text note, Color c) {
    _note->set_visible(!note.shown.empty());
    _note->set_text(std::move(note));
    Ink ink = before_toys(strong_ink(13));
    ink.color = c;
    _note->set_ink(ink);
}
Ink Card::_title_ink() const {
    Ink ink = card_ink(_first);
    if (_lit || _first) ink.color = legible(Palette->NEON_CYAN, Palette->BG_PANEL);
    // A long title gets smaller letters
    if (const float room = size().x - CARD_INNER.left - CARD_INNER.right; room > 0)
        ink.size = std::clamp(std::floor(ink.size * room / ink.font.width(_title->text(), ink.size)), 13.f, ink.size);
    return ink;
}
void Card::turn_to(Text title, Text blurb, const std::string& art) {
    _old = std::exchange(_art, {});
    _turned = 0;
    _title->set_text(std::move(title));
    _title->set_ink(_title_ink());
    _blurb->set_text(std::move(blurb));
    load_card_art(this, art, [this](const CardArt& loaded) {
        _art = loaded;
        _turning = animate(
            this, {effects().ambience > 0 ? 340 : 0, [this](float turned) { _turned = turned, redraw(); }, Ease::sine});
    });
}
// While one card of a page is lit, the others are darker.
static void spotlight(Card& changed) {
    auto* const page = changed.above<ScrollArea>();
    std::vector<Card*> cards;
    if (page)
        page->walk([&cards](Control& control) {
            auto* const card = dynamic_cast<Card*>(&control);
            if (card && card->visible()) cards.push_back(card);
            return !card && control.visible();
        });
    if (cards.size() < 3) return;
    const auto is_lit = [](const Card* card) { return card->hovered() || card->shows_focus(); };
    const bool any = std::any_of(cards.begin(), cards.end(), is_lit);
    const int ms = effects().ambience > 0 ? 150 : 0;
    for (Card* card : cards)
        card->tint_to(
            (any && !is_lit(card) ? Color{0.66f, 0.66f, 0.7f} : Color()).alpha(card->tint().a), ms, Ease::sine_out);
}
// While a card is lit, a comet runs along its edge, and a band of light crosses it again and again.
static void shine(Card& card, bool on) {
    if (classic_chrome() || (on && effects().ambience == 0)) return;
    Control* comet = card.find("comet");
    if (on && !comet) {
        comet = &card.add<GradientBorder>(Palette->NEON_CYAN, 8.f, -1.5f);
        comet->name = "comet";
        comet->set_margin({-CARD_INNER.left, -CARD_INNER.top, -CARD_INNER.right, -CARD_INNER.bottom});
        comet->fade_to(0, 0);
    }
    if (!comet) return;
    light_across(card).set_active(on);
    comet->fade_to(on ? 1 : 0, on ? 180 : 450, Ease::sine_out);
}
void Card::state_changed() {
    Button::state_changed();
    const bool lit = hovered() || shows_focus();
    if (std::exchange(_lit, lit) == lit) return;
    shine(*this, lit);
    spotlight(*this);
    if (hovered()) Audio->play_ui("hover");
    _title->set_ink(_title_ink());
    const int ms = effects().ambience > 0 ? 200 : 0;
    scale_to(lit ? Vec2{1.02f, 1.02f} : Vec2{1, 1}, ms, Ease::cubic_out);
    _rising = animate(
        this, {ms, [this](float risen) { _risen = risen, redraw(); }, Ease::cubic_out, _risen, lit ? 1.f : 0.f});
}
void Card::draw(Canvas& c) {
    const Color cyan = Palette->NEON_CYAN, panel = Palette->BG_PANEL;
    const float cover = classic_chrome() ? 1 : 0.82f;   // the light theme hides the picture behind a plain ground
    const Rect r{{}, size()};
    const Corners radius = card_box().radius;
    const bool loud = _lit || _first;
    c.box(r, {.fill = _lit ? panel.mix(cyan, 0.12f).alpha(std::max(cover, 0.97f)) : panel.alpha(cover),
                 .glow = cyan.alpha(loud ? 0.4f : 0),
                 .radius = radius,
                 .glow_size = loud ? 9.f : 0});
    const auto draw_layer = [&](Picture CardArt::* layer, float alpha, float closer) {
        for (const auto& [art, part] : {std::pair(&_old, 1 - _turned), {&_art, _turned}})
            if (part > 0) draw_covering(c, art->*layer, part * alpha, radius, closer);
    };
    draw_layer(&CardArt::ground, _lit ? 0.6f : 0.42f, 0);
    c.picture(veil(), r, {}, radius);
    draw_layer(&CardArt::toys, 1, _risen);
    c.box(r, {.edge = loud ? cyan.alpha(_lit ? 1 : 0.8f) : Palette->TEXT_DIM.alpha(0.32f),
                 .radius = radius,
                 .border = _lit   ? 3.f
                         : _first ? 2.f
                                  : 1.f});
}
