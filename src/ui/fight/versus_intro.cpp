#include "ui/fight/versus_intro.h"
#include "core/i18n.h"
#include "core/looks.h"
#include "core/palette.h"
#include "core/settings.h"
#include "game/fighters.h"
#include "net/net.h"
#include "ui/field/particles.h"
#include "ui/fight/fighter_view.h"
#include "ui/fight/versus_bolts.h"
#include "ui/fight/versus_hud.h"
#include "ui/play/attack_log.h"
#include "ui/records/seat_crest.h"

static constexpr Color DARK{0.03f, 0, 0.07f, 0.92f};

VersusIntro::VersusIntro(Words words, Action<> on_back) : Popup(std::move(on_back), false), _words(std::move(words)) {
    set_pointer(Pointer::ignore);
    for (size_t i = _words.tips.size(); i > 1; --i)
        std::swap(_words.tips[i - 1], _words.tips[size_t(fx_random.range(0, int(i) - 1))]);
    _build(true);
    const auto refill = [this] { _refill.ask(); };
    Net->vs_char_changed.connect(this, refill);
    Net->vs_costume_changed.connect(this, refill);
    Net->vs_arena_changed.connect(this, refill);
    resized.connect(this, refill);   // a phone was turned
    if (_words.tips.size() > 1) every_ms(this, TIP_MS, [this] { _next_tip(); });
}

float VersusIntro::_k() const {
    const Vec2 screen = scene.size();
    return _upright() ? std::clamp(screen.x / 560, 0.8f, 1.2f)
                      : std::clamp(std::min(screen.y / 560, screen.x / 700), 0.62f, 1.7f);
}
bool VersusIntro::_narrow() const { return scene.size().x < 1500; }
bool VersusIntro::_upright() { return scene.size().y > 1.2f * scene.size().x; }

void VersusIntro::_build(bool enters) {
    std::vector<int> seats = versus_seats();
    const std::string arena = match_arena();
    std::string shown = fmt("%s %.0f x %.0f", arena, scene.size().x, scene.size().y);
    for (const int seat : seats) shown += fmt(" %d:%s", seat, seat_skin(seat));
    if (std::exchange(_shown, shown) == shown) return;
    clear();
    _sides[0] = _sides[1] = nullptr;
    _arena = load_soon(Fighters::arena(arena));
    _bolts = &add<VersusBolts>(on_stage(Palette->NEON_MAGENTA), on_stage(Palette->NEON_CYAN));
    for (size_t i = 0; i < seats.size(); ++i) _add_side(seats[i], i == 1);
    _add_middle();
    if (!_words.tips.empty()) _add_tips();
    if (enters) _enter();
    redraw();
}

void VersusIntro::_enter() {
    fade_to(0, 0);
    fade_to(1, 160);
    for (const int i : {0, 1}) {
        if (!_sides[i]) continue;
        _sides[i]->set_shift({i ? 260.f : -260.f, 0});
        _sides[i]->shift_to({0, 0}, 340, Ease::cubic_out);
    }
    _mark->set_scale({2.2f, 2.2f});
    _mark->fade_to(0, 0);
    after_ms(_mark, 180, [this] {
        _mark->fade_to(1, 200);
        _mark->scale_to({1, 1}, 300, Ease::back_out);
    });
}

void VersusIntro::_add_middle() {
    const Vec2 screen = scene.size();
    auto& middle = add<Column>(2);
    middle.place(Align::center, Align::center);
    middle.set_margin({0, 0, 0, (_upright() ? 0.04f : 0.08f) * screen.y});
    auto& mark = middle.add<PictureBox>(load_soon("assets/images/fighters/vs_mark.jpg"));
    _mark = &mark;
    const float side = std::clamp(std::min(0.42f * screen.y, (_upright() ? 0.3f : 0.2f) * screen.x), 110.f, 420.f);
    mark.set_min_size({1.23f * side, side});
    mark.set_blend(Blend::add);   // the picture's dark ground vanishes
    auto& format = middle.add<Label>(_words.format, Ink{.size = std::round(18 * _k()),
                                                        .color = Color{0.86f, 0.84f, 0.95f},
                                                        .font = I18n->title_font(700),
                                                        .outline = 5,
                                                        .outline_color = DARK});
    format.set_align(Align::center);
    format.set_visible(!_words.format.empty());
    for (const int seat : versus_seats())
        if (seat != Net->our_slot) _add_record(middle, seat);
    _count = &middle.add<Label>(Text(), Ink{.size = std::clamp(0.12f * screen.y, 46.f, 120.f),
                                            .color = on_stage(Palette->NEON_YELLOW),
                                            .font = I18n->display_font(),
                                            .outline = 8,
                                            .outline_color = {0, 0, 0, 0.9f}});
    _count->set_align(Align::center);
    _count->set_min_size({0, std::clamp(0.14f * screen.y, 54.f, 140.f)});
    if (_left > 0) _count->set_text(std::to_string(_left));
    if (!_upright()) return;
    middle.set_min_size({0.8f * screen.x, 0});   // "VS" stands beside one fighter, the count beside the other
    mark.place(Align::start, Align::start);
    _count->set_align(Align::end);
    _count->set_pivot({1, 0.5f});   // at the edge: a new number would grow beyond it
}

void VersusIntro::_add_side(int seat, bool right) {
    const Vec2 screen = scene.size();
    const bool upright = _upright(), above = upright && right;
    const float height =
                    upright ? std::min(0.4f * screen.y, 0.8f * screen.x) : std::min(0.78f * screen.y, 0.46f * screen.x),
                k = _k();
    // Room for the tips below the names
    const float low = _words.tips.empty() || !_narrow() ? 18 * k : std::max(phone_or(128, 100), 78 * k);
    auto& side = add();
    _sides[right] = &side;
    side.anchor(upright ? Rect{0, right ? 0.f : 0.5f, 1, 0.5f} : Rect{right ? 0.5f : 0.f, 0, 0.5f, 1});
    auto& fighter = side.add<FighterView>();
    fighter.set_min_size({0, height});
    fighter.place(Align::fill, Align::end);
    const float aside = (upright ? 0.28f : 0.09f) * screen.x;
    fighter.set_margin({right ? aside : 0, 0, right ? 0 : aside,
        above     ? 0.09f * screen.y
        : upright ? low + 50 * k
                  : 0.16f * screen.y + (_narrow() ? 0.6f * low : 0)});
    fighter.set_skin(seat_skin(seat), right);
    after_ms(&fighter, 420, [&fighter] { fighter.play(FighterView::ready); });

    auto& words = side.add<Column>(0);
    words.place(right ? Align::end : Align::start, above ? Align::start : Align::end);
    words.set_margin({26 * k, 26 * k, 26 * k, low});
    _add_names(words, seat, right);
}
void VersusIntro::_add_names(Control& to, int seat, bool right) {
    const Color color = on_stage(right ? Palette->NEON_CYAN : Palette->NEON_MAGENTA);
    const Align edge = right ? Align::end : Align::start;
    const std::string skin = seat_skin(seat);
    const float k = _k();
    const auto line = [&](Control& parent, const std::string& text, float size, Color ink, float outline) {
        auto& label = parent.add<Label>(text, Ink{.size = std::round(size * k),
                                                  .color = ink,
                                                  .font = I18n->display_font(),
                                                  .outline = outline,
                                                  .outline_color = DARK});
        label.set_align(edge);
    };
    const FighterSkin* const known = Fighters::skin(skin);
    const bool cpu = Net->is_cpu(seat), says_so = upper(seat_name(seat)).starts_with("CPU");
    line(to, Fighters::name(skin), 46, color.lighter(0.25f), 9);
    auto& who = to.add<Row>(10 * k);
    who.place(edge, Align::start);
    line(who, seat_name(seat), 20, Color(), 6);
    if (cpu && !says_so) line(who, "CPU", 14, {0.8f, 0.78f, 0.9f}, 5);
    if (SeatCrest::badge(seat)) {
        const SeatCrest::Style style{.width = std::round(20 * k),
            .letter = std::round(12 * k),
            .name = std::round(13 * k),
            .label = right ? SeatCrest::before : SeatCrest::after};
        auto& crest = who.add<SeatCrest>(seat, style);
        crest.name_ink = [](Color tier) { return on_stage(tier); };
        if (right) crest.move_to(who, 0);
    }
    if (known) line(to, std::string(Fighters::super_of(known->fighter).name), 16, on_stage(Palette->NEON_YELLOW), 6);
}

// "You lead 3–1": the player's earlier games against this opponent.
void VersusIntro::_add_record(Control& to, int seat) {
    const std::string nick = seat_name(seat);
    const std::vector<int> record = Settings->h2h_record(nick);
    if (Net->is_spectating || Net->is_cpu(seat) || record.size() < 2) return;
    const int won = record[0], lost = record[1];
    const bool rival = Settings->is_rival(nick);
    const std::string text = won > lost ? tr("You lead %d–%d", won, lost)
                           : lost > won ? tr("They lead %d–%d", won, lost)
                                        : tr("Level %d–%d", won, lost);
    to.add<Label>(
          text + (rival ? " · " + tr("RIVAL") : ""), Ink{.size = std::round(15 * _k()),
                                                         .color = rival ? on_stage(Palette->NEON_MAGENTA) : Color(),
                                                         .font = I18n->title_font(600),
                                                         .outline = 5,
                                                         .outline_color = DARK})
        .set_align(Align::center);
}

// ---- Tips

void VersusIntro::_add_tips() {
    const float k = _k(), room = scene.size().x;
    auto& panel = add<Panel>(Box{.fill = {0.02f, 0.01f, 0.05f, 0.78f}, .radius = 8, .inner = {16, 9, 16, 9}});
    panel.place(Align::center, Align::end);
    panel.set_margin({0, 0, 0, std::max(12.f, 0.02f * scene.size().y)});
    panel.set_min_size({std::min(_narrow() ? room - 24 : room - 640, 760.f), 0});
    panel.set_max_width(std::min(_narrow() ? room - 24 : room - 640, 760.f));
    _tip_line = &panel.add<RichText>(
        Markup(), Ink{.size = std::max(phone_or(18, 13), std::round(11 * k)), .color = Color{1, 1, 1, 0.92f}});
    _tip_line->set_overflow(Overflow::wrap);
    _show_tip();
}
void VersusIntro::_show_tip() {
    const Markup head = rich("[color=#%s][b]TIP[/b][/color]", on_stage(Palette->NEON_YELLOW).hex());
    _tip_line->set_markup(
        Markup{"[center]"} + head + Markup{"  "} + _words.tips[_tip % _words.tips.size()] + Markup{"[/center]"});
}
void VersusIntro::_next_tip() {
    if (_done) return;
    _tip_line->fade_to(0, 180);
    after_ms(_tip_line, 180, [this] {
        ++_tip;
        _show_tip();
        _tip_line->fade_to(1, 220);
    });
}

// ---- The count

void VersusIntro::set_count(int left) {
    _left = left;
    _count->set_text(left > 0 ? std::to_string(left) : "");
    Control& pops = left > 0 ? static_cast<Control&>(*_count) : *_mark;
    pops.set_scale({1.5f, 1.5f});
    pops.scale_to({1, 1}, 160, Ease::back_out);
    if (left % 2 != 0 || left == 0) _bolts->strike(false);
    if (left % 2 == 0) _bolts->strike(true);
}
void VersusIntro::bow_out() {
    if (std::exchange(_done, true)) return;
    fade_to(0, 280, Ease::sine_in);
    after_ms(this, 280, [this] { remove(); });
}

void VersusIntro::draw(Canvas& canvas) {
    const Rect all({}, canvas.size());
    canvas.fill(all, {0.03f, 0.02f, 0.07f});
    if (_arena) canvas.picture(_arena, fitted(_arena.size(), all.size(), Fit::cover), {0.55f, 0.55f, 0.62f});
    std::array<Vec2, 4> left{{{0, 0}, {0.53f * all.w, 0}, {0.44f * all.w, all.h}, {0, all.h}}},
        right{{{0.56f * all.w, 0}, {all.w, 0}, {all.w, all.h}, {0.47f * all.w, all.h}}};
    if (_upright()) {
        left = {{{0, 0.52f * all.h}, {all.w, 0.45f * all.h}, {all.w, all.h}, {0, all.h}}};
        right = {{{0, 0}, {all.w, 0}, {all.w, 0.44f * all.h}, {0, 0.51f * all.h}}};
    }
    const Color magenta = Palette->NEON_MAGENTA, cyan = Palette->NEON_CYAN;
    canvas.polygon(left, std::array{magenta.alpha(0.45f), magenta.alpha(0.05f), magenta.alpha(0), magenta.alpha(0.3f)});
    canvas.polygon(right, std::array{cyan.alpha(0.05f), cyan.alpha(0.45f), cyan.alpha(0.3f), cyan.alpha(0)});
    // Darkens the lower edge behind the names
    const Vec2 foot[] = {{0, 0.7f * all.h}, {all.w, 0.7f * all.h}, {all.w, all.h}, {0, all.h}};
    canvas.polygon(foot, std::array{DARK.alpha(0), DARK.alpha(0), DARK, DARK});
}
