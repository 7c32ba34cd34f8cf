#include "ui/fight/versus_intro.h"
#include "core/i18n.h"
#include "core/palette.h"
#include "game/fighters.h"
#include "net/net.h"
#include "ui/fight/fighter_view.h"
#include "ui/fight/versus_hud.h"
#include "ui/play/attack_log.h"

VersusIntro::VersusIntro(Action<> on_back) : Popup(std::move(on_back), false) {
    set_pointer(Pointer::ignore);
    _arena = load_soon(Fighters::arena(Net->vs_arena));
    std::vector<int> seats = Net->vs_seats;
    if (seats.size() == 2 && seats[1] == Net->our_slot) std::swap(seats[0], seats[1]);
    for (size_t i = 0; i < std::min<size_t>(2, seats.size()); ++i) _add_side(seats[i], i == 1);

    auto& middle = add<Column>(4);
    middle.place(Align::center, Align::center);
    auto& mark = middle.add<PictureBox>(load_soon("assets/images/fighters/vs_mark.jpg"));
    _mark = &mark;
    const float side = std::clamp(std::min(0.42f * scene.size().y, 0.2f * scene.size().x), 110.f, 420.f);
    mark.set_min_size({1.23f * side, side});
    mark.set_blend(Blend::add);                    // its dark ground vanishes
    _count = &middle.add<Label>(Text(), Ink{.size = std::clamp(0.12f * scene.size().y, 46.f, 120.f), .color = on_stage(Palette->NEON_YELLOW), .font = I18n->display_font(), .outline = 8, .outline_color = {0, 0, 0, 0.9f}});
    _count->set_align(Align::center);
    _count->set_min_size({0, std::clamp(0.14f * scene.size().y, 54.f, 140.f)});

    fade_to(0, 0);
    fade_to(1, 160);
    for (const int i : {0, 1}) {
        if (!_sides[i]) continue;
        _sides[i]->set_shift({i ? 260.f : -260.f, 0});
        _sides[i]->shift_to({0, 0}, 340, Ease::cubic_out);
    }
    mark.set_scale({2.2f, 2.2f});
    mark.fade_to(0, 0);
    after_ms(&mark, 180, [&mark] {
        mark.fade_to(1, 200);
        mark.scale_to({1, 1}, 300, Ease::back_out);
    });
}

void VersusIntro::_add_side(int seat, bool right) {
    const Color color = on_stage(right ? Palette->NEON_CYAN : Palette->NEON_MAGENTA);
    const std::string skin = Net->vs_skin(seat);
    const Vec2 screen = scene.size();
    const float height = std::min(0.78f * screen.y, 0.46f * screen.x), k = std::clamp(screen.y / 560, 0.75f, 1.7f);
    auto& side = add();
    _sides[right] = &side;
    side.anchor({right ? 0.5f : 0.f, 0, 0.5f, 1});
    auto& fighter = side.add<FighterView>();
    fighter.set_min_size({0, height});
    fighter.place(Align::fill, Align::end);
    fighter.set_margin({right ? 0.09f * screen.x : 0, 0, right ? 0 : 0.09f * screen.x, 0.16f * screen.y});
    fighter.set_skin(skin, right);
    after_ms(&fighter, 420, [&fighter] { fighter.play(FighterView::ready); });

    auto& words = side.add<Column>(0);
    words.place(right ? Align::end : Align::start, Align::end);
    words.set_margin({26 * k, 0, 26 * k, 18 * k});
    const auto line = [&](const std::string& text, float size, Color ink, float outline) {
        auto& label = words.add<Label>(text, Ink{.size = std::round(size * k), .color = ink, .font = I18n->display_font(), .outline = outline, .outline_color = {0.03f, 0, 0.07f, 0.92f}});
        label.set_align(right ? Align::end : Align::start);
    };
    const FighterSkin* const known = Fighters::skin(skin);
    line(Fighters::name(skin), 46, color.lighter(0.25f), 9);
    line(seat_name(seat), 20, Color(), 6);
    if (known) line(std::string(Fighters::super_of(known->fighter).name), 16, on_stage(Palette->NEON_YELLOW), 6);
}

void VersusIntro::set_count(int left) {
    _count->set_text(left > 0 ? std::to_string(left) : "");
    Control& pops = left > 0 ? static_cast<Control&>(*_count) : *_mark;
    pops.set_scale({1.5f, 1.5f});
    pops.scale_to({1, 1}, 160, Ease::back_out);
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
    const Vec2 slash[] = {{0.53f * all.w, 0}, {0.56f * all.w, 0}, {0.47f * all.w, all.h}, {0.44f * all.w, all.h}};
    const Vec2 left[] = {{0, 0}, slash[0], slash[3], {0, all.h}}, right[] = {slash[1], {all.w, 0}, {all.w, all.h}, slash[2]};
    const Color magenta = Palette->NEON_MAGENTA, cyan = Palette->NEON_CYAN;
    canvas.polygon(left, std::array{magenta.alpha(0.45f), magenta.alpha(0.05f), magenta.alpha(0), magenta.alpha(0.3f)});
    canvas.polygon(right, std::array{cyan.alpha(0.05f), cyan.alpha(0.45f), cyan.alpha(0.3f), cyan.alpha(0)});
    const Vec2 foot[] = {{0, 0.74f * all.h}, {all.w, 0.74f * all.h}, {all.w, all.h}, {0, all.h}};   // behind the names
    const Color dark{0.03f, 0.01f, 0.07f, 0.92f};
    canvas.polygon(foot, std::array{dark.alpha(0), dark.alpha(0), dark, dark});
}
