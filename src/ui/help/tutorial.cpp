#include "ui/help/tutorial.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "core/settings.h"
#include "net/protocol_field.h"
#include "platform/system/system.h"
#include "ui/help/special_texts.h"
#include "ui/help/tutorial_art.h"
#include "ui/kit/pager.h"

static constexpr float LEAST_TEXT = 12, ROOM_AROUND = 132;   // ROOM_AROUND: the card's height without the page
static constexpr float LEAST_SIZE = 0.6f;   // scale of a page's texts: the first one below this is the last to be tried
static constexpr float LEAST_SIDE = 413;    // of the window, in units: a smaller window shows the whole card smaller

Tutorial::Tutorial(bool first_run) : _first_run(first_run) {
    set_opaque(true);
    scene.resized.connect(this, &Tutorial::_build);
    first_look.connect(this, [this](Event& e) {
        if (_hand.note(e)) later(this, [this] { _build(); });
    });
    _build();
}
void Tutorial::draw(Canvas& c) { c.fill({{}, size()}, Palette->BG_DEEP.darker(0.4f).alpha(1)); }
void Tutorial::handle(Event& e) {   // a press beside the card means nothing
    if (e.kind > Event::wheel) Popup::handle(e);
    else e.used = true;
}

// ---- The card

static Look way_look(Color color, bool lit = false) {
    Look look = glass_look(color, lit);
    look.ink.size = phone_or(18, 16);
    return look;
}

static float way_height() { return phone_is_upright() ? 52 : 44; }   // a flat phone needs its height for the page
static Button& add_way(Control& to, Text text, Color color) {
    Button& button = neon_button(to, std::move(text), color);
    button.set_look(way_look(color));
    if (is_phone()) button.set_min_size({0, way_height()});
    return button;
}

void Tutorial::_build() {
    const Vec2 window = scene.size();
    if (window.x < 8 || window.y < 8) return;
    clear();
    _too_full.clear();
    const float scale = std::min(1.f, std::min(window.x, window.y) / LEAST_SIDE);
    const Vec2 room = window * (1 / scale);
    const Vec2 card{std::min(0.96f * room.x, 1200.f), std::min(0.94f * room.y, 760.f)};
    _size = {card.x - 40, card.y - ROOM_AROUND - 2 * (way_height() - 44)};
    if (_narrow()) _size.y -= 44;   // the title has a line of its own
    auto& frame = add<Panel>(dialog_box(Palette->NEON_CYAN));
    Box box = frame.box();
    box.inner = {18, 12, 18, 12};
    frame.set_box(box);
    frame.place(Align::center, Align::center);
    frame.set_min_size(card);
    frame.set_scale({scale, scale});
    frame.set_pointer(Pointer::stop);
    auto& lines = frame.add<Column>(8);
    _add_head(lines);
    _add_pages(lines);
    _add_ways(lines);
    go(_page);
    later(_next, [this] { (_greets() ? _practice : _next)->take_focus(); });
}

void Tutorial::_add_head(Control& to) {
    Ink ink = title_ink(phone_or(28, 24));
    ink.color = legible(Palette->NEON_MAGENTA, Palette->BG_PANEL);
    auto& title = _narrow() ? to.add<Label>("HOW TO PLAY", ink) : to.add<Row>(10).add<Label>("HOW TO PLAY", ink);
    title.expand();
    Control& top = _narrow() ? to.add<Row>(10) : *title.parent();
    _practice = &add_way(top, "▶ INTERACTIVE LESSONS", Palette->NEON_CYAN);
    _practice->name = "practice";
    _practice->pressed.connect(this, [this] { _end(practice_requested); });
    Button& skip = add_way(top, _first_run ? Text("SKIP ALL") : Text("SKIP"), Palette->TEXT_DIM);
    skip.pressed.connect(this, [this] { _end(_first_run ? skipped : finished); });
    if (_first_run) skip.set_tooltip("Skip this guide and the interactive lessons. Both are in Settings any time.");
}

void Tutorial::_add_pages(Control& to) {
    _pager = &to.add<Pager>(false);
    _pager->set_page_size(_size);
    for (const GuidePage& page : GUIDE_PAGES) {
        Column& at = _pager->add_page();
        for (float k = page.kind == GuidePage::text ? 1.2f : 1.1f;; k -= 0.07f) {   // as large as it fits
            at.clear();
            _fill(at, page, k);
            const bool fits = at.min_height(_size.x) <= _size.y && at.min_width() <= _size.x;
            if (!fits && k < LEAST_SIZE) _too_full.push_back(page.heading);
            if (fits || k < LEAST_SIZE) break;
        }
    }
    _pager->turned.connect(this, [this](int page) {
        _page = page;
        _refresh();
    });
}

void Tutorial::_add_ways(Control& to) {
    auto& ways = to.add<Row>(16);
    ways.place(Align::center, Align::end);
    _back = &add_way(ways, "◀ BACK", Palette->TEXT_DIM);
    _next = &add_way(ways, "NEXT ▶", Palette->NEON_CYAN);
    for (Button* const way : {_back, _next}) way->set_min_size({150, way_height()});
    _back->pressed.connect(this, [this] { _pager->go(_page - 1); });
    _next->pressed.connect(
        this, [this] { _page + 1 < int(std::size(GUIDE_PAGES)) ? _pager->go(_page + 1) : _end(finished); });
}
void Tutorial::go(int page) {
    _pager->go(page);
    _refresh();
}
void Tutorial::_refresh() {
    _practice->set_look(way_look(Palette->NEON_CYAN, _greets()));
    _next->set_look(way_look(Palette->NEON_CYAN, !_greets()));
    _back->set_disabled(_page == 0);
    _back->set_tint(Color().alpha(_page == 0 ? 0.4f : 1));
    _next->set_text(_page + 1 == int(std::size(GUIDE_PAGES)) ? Text("DONE") : Text("NEXT ▶"));
}
void Tutorial::_end(Signal<>& told) {
    told.emit();
    remove();
}

// ---- The pages

Ink Tutorial::_ink(float desktop, float phone, Color color, float k) const {
    return {.size = std::max(LEAST_TEXT, std::round(k * phone_or(phone, desktop))),
        .color = color == CLEAR ? quiet_color() : legible(color, Palette->BG_PANEL)};
}
void Tutorial::_fill(Column& page, const GuidePage& text, float k) {
    Ink ink = title_ink(std::round(k * phone_or(26, 22)));
    ink.color = legible(Palette->NEON_YELLOW, Palette->BG_PANEL);
    const bool full = *text.shown, beside = full && _low();
    if (!full && !_low()) page.add().expand();
    if (&text == GUIDE_PAGES && !_low()) {   // a picture of all fighters
        auto& cover = page.add<PictureBox>(load_picture("assets/images/cover.jpg"), Fit::cover);
        cover.set_pointer(Pointer::ignore);
        cover.set_radius(8);
        cover.keep_in_view({0.5f, 0.48f});
        cover.set_min_size({0, (_narrow() ? 0.4f : 0.62f) * _size.y});
        auto& logo = cover.add<PictureBox>(load_picture(Palette->logo));
        logo.set_own_tint(Palette->logo_tint);
        logo.anchor({0.33f, 0.03f, 0.34f, 0.35f});
    }
    add_wrapped(page, tr(text.heading), ink).set_align(Align::center);
    Control& parts = beside ? page.add<Row>(24) : static_cast<Control&>(page);
    if (beside) parts.expand();
    if (full) {
        Control& shown = text.kind == GuidePage::art
                           ? static_cast<Control&>(parts.add<TutorialArt>(text.shown))
                           : parts.add<PictureBox>(load_picture(std::string("assets/images/") + text.shown));
        shown.set_pointer(Pointer::ignore);
        shown.set_min_size({0, beside ? 0 : k * 0.48f * _size.y});
        shown.expand(1.4f);
    } else if (text.kind == GuidePage::keys) _add_keys(page, k);
    else if (text.kind == GuidePage::modes) _add_modes(page, k);
    else if (text.kind != GuidePage::text) _add_specials(page, text.kind == GuidePage::new_specials, k);
    if (*text.body) {
        std::string words = tr(Settings->shell_ui ? text.in_shell : text.body, _hand.press("hold_piece"));
        if (*text.upright && is_phone() && scene.size().y > scene.size().x) words += "\n" + tr(text.upright);
        auto& body = add_wrapped(parts, words, _ink(16, 19, Palette->TEXT_BRIGHT, k));
        body.set_align(text.kind == GuidePage::text || beside ? Align::start : Align::center);
        if (beside) body.expand();
        else body.set_max_width(820);
    }
    if (!full && !_low()) page.add().expand();
    if (!_low()) page.add().set_min_size({0, 2});
}
void Tutorial::_add_keys(Control& to, float k) {
    const int tables = _low() ? 2 : 1;   // side by side
    auto& table = to.add<Grid>(3 * tables, Vec2{_narrow() ? 8.f : _low() ? 12.f : 24.f, std::round(8 * k)});
    table.place(Align::center, Align::start);
    for (int i = 0; i < tables; ++i)
        for (const char* head : {"", "KEYBOARD", "CONTROLLER"})
            table.add<Label>(tr(head), _ink(14, 15, Palette->NEON_CYAN, k));
    for (const auto& [what, actions] : GUIDE_USES) {
        table.add<Label>(tr(what), _ink(16, 16, Palette->TEXT_BRIGHT, k));
        for (const InHand::Device device : {InHand::keys, InHand::pad}) {
            InHand hand;
            hand.device = device;
            auto& caps = table.add<Row>(5);
            caps.place(Align::start, Align::center);
            add_key_caps(caps, hand, actions, _ink(14, 14, {}, k).size);
        }
    }
}
void Tutorial::_add_specials(Control& to, bool new_ones, float k) {
    const float gap = k < LEAST_SIZE ? 0 : std::round(8 * k);   // the last try needs every unit
    auto& table = to.add<Grid>(_narrow() ? 1 : _low() ? 3 : 2, Vec2{_low() ? 14.f : 28.f, gap});
    for (const SpecialText& one : SPECIAL_TEXTS) {
        if ((one.code >= Special::FIRST_OF_TWO_OH) != new_ones) continue;
        auto& row = table.add<Row>(10);
        row.expand();
        auto& sign = row.add<TutorialArt>("glyph", one.code);
        sign.set_min_size({34 * k, 34 * k});
        sign.place(Align::start, Align::center);
        auto& words = row.add<Column>();
        words.expand();
        words.place(Align::fill, Align::center);
        add_wrapped(words, fmt("%s  (%s)", tr(Protocol::num_to_name(one.code)), tr(one.use)),
            _ink(16, 17, Palette->NEON_CYAN, k));
        add_wrapped(words, tr(one.effect), _ink(14, 15, CLEAR, k));
    }
}
void Tutorial::_add_modes(Control& to, float k) {
    const int columns = _narrow() ? 2 : 4;
    auto& cards = to.add<Grid>(columns, Vec2{12, std::round(10 * k)});
    for (const GuideMode& mode : GUIDE_MODES) {
        auto& card = cards.add<Column>(3);
        card.expand();
        card.add<CardPicture>(std::string(mode.picture))
            .set_min_size({0, std::round((_low() ? 60 : phone_or(80, 110)) * k)});
        add_wrapped(card, tr(mode.title), _ink(15, 15, Palette->NEON_CYAN, k)).set_align(Align::center);
        add_wrapped(card, tr(mode.about), _ink(14, 13, CLEAR, k)).set_align(Align::center);
    }
}
