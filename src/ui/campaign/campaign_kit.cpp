#include "ui/campaign/campaign_kit.h"
#include "core/i18n.h"
#include "core/this_player.h"
#include "platform/system/files.h"
#include "platform/system/system.h"

namespace CampaignKit {

std::string picture_path(const std::string& name) { return "assets/images/episode/" + name; }

void add_ground(Control& to, const std::string& picture, float dim) {
    auto& dark = to.add<Drawing>([](Canvas& c) { c.fill({{}, c.size()}, {0.02f, 0.03f, 0.08f}); });
    dark.set_opaque(true);
    dark.set_pointer(Pointer::ignore);
    if (file_exists(picture)) to.add<PictureBox>(load_soon(picture), Fit::cover).set_own_tint(Color{1, 1, 1, 1 - dim});
    to.add<Drawing>([](Canvas& c) {
          for (float y = 0; y < c.size().y; y += 4) c.fill({0, y, c.size().x, 1}, {0, 0, 0, 0.14f});
      }).set_pointer(Pointer::ignore);
}
Panel& add_card(Control& to, Color edge) {
    auto& card = to.add<Panel>(Box{.fill = NAVY,
        .edge = edge,
        .glow = Color{0, 0, 0, 0.5f},
        .radius = 6,
        .border = 2,
        .inner = {20, 16, 20, 16},
        .glow_size = 8});
    card.set_pointer(Pointer::stop);
    return card;
}
void add_logo(Control& to, float height) {
    if (!file_exists(LOGO)) return add_title(to, "PALISAR", 0.6f * height).set_align(Align::center);
    auto& logo = to.add<PictureBox>(load_soon(LOGO));
    logo.set_min_size({0, height});
    logo.set_pointer(Pointer::ignore);
}
Label& add_title(Control& to, const std::string& text, float size, Color color) {
    return add_wrapped(to, text,
        {.size = size, .color = color, .font = I18n->display_font(), .outline = 0.1f * size, .outline_color = INK});
}
bool is_narrow() { return scene.size().x < std::max(800.f, scene.size().y); }
void turn_by_shoulders(Control& view, std::function<void(int by)> turn) {
    view.first_look.connect(&view, [&view, turn = std::move(turn)](Event& e) {
        const bool back = (e.kind == Event::pad_down && e.button == Pad::left_shoulder)
                       || (e.kind == Event::key_down && e.key == Key::page_up),
                   on = (e.kind == Event::pad_down && e.button == Pad::right_shoulder)
                     || (e.kind == Event::key_down && e.key == Key::page_down);
        if (!(back || on) || !view.shown() || (scene.modal() && !scene.modal()->contains(&view))) return;
        e.used = true;
        turn(on ? 1 : -1);
    });
}
void focus_soon(Button& button) {
    if (!is_phone() || pads.count() > 0) later(&button, [&button] { button.take_focus(); });
}

std::string stars_text(int won, int of) {
    std::string out;
    for (int i = 0; i < of; ++i) out += i < won ? "★" : "☆";
    return out;
}

// ---- Medals ----

int medal_of(std::string_view mission) {
    const int best = this_player().episode_medals[mission].integer();
    return best >= SILVER ? std::min(best, GOLD) : 0;
}
const char* medal_name(int medal) {
    return medal == GOLD ? "GOLD MEDAL (won on EXPERT)" : medal == SILVER ? "SILVER MEDAL (won on HARD)" : "";
}
Color medal_color(int medal) { return medal == GOLD ? Color{1, 0.78f, 0.22f} : Color{0.8f, 0.86f, 0.94f}; }

MedalSign::MedalSign(int medal, float size) : _medal(medal) {
    set_min_size({0.86f * size, size});
    place(Align::center, Align::center);
}
void MedalSign::draw(Canvas& c) {
    const Vec2 s = size();
    const auto at = [s](float x, float y) { return Vec2{x * s.x, y * s.y}; };
    const Vec2 shield[] = {
        at(0.08f, 0.06f), at(0.92f, 0.06f), at(0.92f, 0.52f), at(0.5f, 0.96f), at(0.08f, 0.52f), at(0.08f, 0.06f)};
    if (!_medal) return c.line(shield, {1, 1, 1, 0.25f}, 1.5f, Edge::smooth);
    const Color color = medal_color(_medal);
    c.polygon({shield, 5}, color, Edge::smooth);
    c.fill({at(0.08f, 0.06f), at(0.84f, 0.18f)}, color.lighter(0.35f));
    c.line(shield, INK, std::max(1.5f, s.y / 16), Edge::smooth);
    for (int i = 0; i < _medal - 1; ++i) {
        const float y = 0.32f + 0.2f * float(i);
        const Vec2 chevron[] = {at(0.24f, y), at(0.5f, y + 0.15f), at(0.76f, y)};
        c.line(chevron, color.darker(0.55f), std::max(2.f, s.y / 9), Edge::smooth);
    }
}

}
