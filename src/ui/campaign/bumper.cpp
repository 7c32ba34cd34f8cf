#include "ui/campaign/bumper.h"
#include "core/audio.h"
#include "ui/campaign/campaign_kit.h"
#include "ui/campaign/wipe.h"
#include "ui/kit/film.h"
#include "ui/kit/fx_shapes.h"

static constexpr float BUMPER_S = 3.9f, LEAVES_S = 3.4f, FLIES_S = 0.55f;
static constexpr const char *VOICE = "assets/audio/sfx/ep_narrator_bumper.wav",
                            *WORDS = "Palisar. Somebody has to build the morning.";

Bumper::Bumper(Fn after) : _after(std::move(after)) {
    set_pointer(Pointer::stop);
    set_modal(true);
    Audio->load(VOICE);
    Audio->play_sfx("spec_whoosh");
    on_any_press(*this, [this] { _end(); });
    after_ms(this, int(1000 * FLIES_S), [] {
        Audio->play_sfx("spec_thud");
        Audio->play_voice(VOICE);
    });
    after_ms(this, int(1000 * LEAVES_S), [] { Audio->play_sfx("spec_sweep"); });
    after_ms(this, int(1000 * BUMPER_S), [this] { _end(); });
    each_frame(this, [this](float seconds) {
        _age += std::min(seconds, ANIM_STEP);
        redraw();
    });
}
void Bumper::_end() {
    const Fn after = std::exchange(_after, {});
    if (!after) return;
    set_modal(false);
    set_pointer(Pointer::ignore);
    fade_to(0, 250);
    after_ms(this, 250, [this] { remove(); });
    after();
}
void Bumper::draw(Canvas& c) { draw_at(c, _age); }

void Bumper::draw_at(Canvas& c, float age) {
    const Vec2 s = c.size(), middle = s * 0.5f;
    c.fill({{}, s}, {0.04f, 0.06f, 0.15f});
    for (int i = 0; i < 16; i += 2) {
        const float from = TAU * float(i) / 16 + 0.35f * age;
        const Vec2 ray[] = {
            middle, middle + at_angle(from, s.length()), middle + at_angle(from + TAU / 16, s.length())};
        c.polygon(ray, CampaignKit::SIGNAL.alpha(0.16f));
    }
    const float fly = std::clamp(age / FLIES_S, 0.f, 1.f),
                out = std::clamp((age - LEAVES_S) / (BUMPER_S - LEAVES_S), 0.f, 1.f), e = 1 - std::pow(1 - fly, 3.f),
                alpha = 1 - out;
    const Picture logo = load_soon(CampaignKit::LOGO);
    const float shape = logo ? logo.size().x / logo.size().y : 0, whole = std::min(0.62f * s.x, 0.9f * s.y * shape);
    if (age > FLIES_S) {   // the words stand below the logo, which fills flat phones almost
        const float size = std::min(26.f, 0.045f * s.x), below = logo ? middle.y + 0.56f * whole / shape + size : 0;
        c.text({middle.x, std::min(std::max(0.88f * s.y, below), s.y - 0.4f * size)}, WORDS,
            {.size = size, .color = Color{1, 1, 1, alpha}}, Align::center);
    }
    if (!logo) return;
    const float width = whole * (0.08f + 0.92f * e) * (1 + 6 * out * out), height = width / shape;
    // The logo spins like a coin
    const float spin = 2 * TAU * (1 - e) + 0.35f * std::sin(2.2f * age) * (1 - out),
                face = std::max(1.f, width * std::abs(std::cos(spin)));
    const Rect at{middle.x - face / 2, middle.y - height / 2, face, height};
    for (int i = 10; i > 0; --i) {
        const float depth = 0.006f * height * float(i);
        c.picture(logo, at.moved({-std::sin(spin) * depth, 0.6f * depth}), {0.35f, 0.22f, 0.05f, alpha});
    }
    c.picture(logo, at, std::cos(spin) >= 0 ? Color{1, 1, 1, alpha} : Color{0.7f, 0.55f, 0.3f, alpha});
    const float shine = std::clamp((age - 0.7f) / 0.6f, 0.f, 1.f);   // a slanted band of the logo itself lights up
    constexpr int SLICES = 40;
    for (int i = 0; i < SLICES && shine > 0 && shine < 1; ++i) {
        const float y = float(i) / SLICES, left = std::clamp(1.5f * shine - 0.3f + 0.25f * (0.5f - y), 0.f, 1.f),
                    right = std::min(1.f, left + 0.06f);
        const Rect band{
            left * logo.size().x, y * logo.size().y, (right - left) * logo.size().x, logo.size().y / SLICES};
        if (right > left)
            c.picture(logo.part(band), {at.x + left * at.w, at.y + y * at.h, (right - left) * at.w, at.h / SLICES},
                {2, 2, 2, alpha});
    }
    if (out > 0.6f) c.fill({{}, s}, {1, 1, 1, (out - 0.6f) / 0.4f * 0.8f});
}
