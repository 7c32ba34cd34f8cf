#include "ui/trials/star_dust.h"
#include "base/jobs.h"
#include <algorithm>

// ---- Stars

StarSky::StarSky(int count, Random random) {
    for (int i = 0; i < count; ++i)
        _stars.push_back({{random.real(), random.real()}, random.real(), random.real(0, TAU)});
}
void StarSky::step(float seconds, float drift) {
    for (Star& star : _stars) {
        star.phase += 1.8f * seconds;
        star.at.x = wrap(star.at.x + drift * (0.15f + 0.25f * star.near) * seconds / 1280, 1);
    }
}
void StarSky::draw(Canvas& c) const {
    const Vec2 view = c.size();
    c.fill({{}, view}, DEEP_SPACE);
    for (const Star& star : _stars) {
        const float alpha = (0.12f + 0.5f * star.near) * (0.75f + 0.25f * std::sin(star.phase));
        const Color color = star.near > 0.7f ? Color{0.75f, 0.85f, 1} : Color();
        c.disc({star.at.x * view.x, star.at.y * view.y}, 0.5f + 1.3f * star.near, color.alpha(alpha));
    }
}

// ---- Dust

// The brighter a spot, the likelier a grain: outlines and eyes come first, the dark ground stays empty.
std::vector<StarDust::Grain> StarDust::_read(const std::string& path, size_t most, Color otherwise) {
    Random random;
    std::vector<Grain> grains;
    if (const Pixels pixels = load_pixels(path)) {
        const int step = std::max(1, pixels.width / 260);
        for (int y = 0; y < pixels.height; y += step)
            for (int x = 0; x < pixels.width; x += step) {
                const Color color = pixels.at(x, y);
                const float light = 0.299f * color.r + 0.587f * color.g + 0.114f * color.b;
                const float chance = light < 0.18f ? 0 : light > 0.6f ? 0.85f : light > 0.36f ? 0.32f : 0.09f;
                if (random.real() < chance)
                    grains.push_back({{float(x) / float(pixels.width), float(y) / float(pixels.height)}, color, light});
            }
        random.shuffle(grains);
        grains.resize(std::min(grains.size(), most));
    } else
        for (int i = 0; i < 420; ++i) {
            const float angle = random.real(0, TAU), reach = 0.42f * std::sqrt(random.real());
            const Vec2 to{0.5f + reach * std::cos(angle) * 9 / 16, 0.5f + reach * std::sin(angle)};
            grains.push_back({to, otherwise.lighter(random.real(0, 0.6f)), random.real() < 0.22f ? 0.8f : 0.4f});
        }
    for (Grain& grain : grains) {
        const auto somewhere = [&, edge = random.real() < 0.5f ? -0.02f : 1.02f] {
            return random.real() < 0.5f ? edge : random.real();
        };
        grain.from = {somewhere(), somewhere()};
        grain.color = grain.color.lighter(grain.bright() ? 0.5f : 0.22f);
        grain.size = grain.bright() ? random.real(1.3f, 3) : random.real(0.7f, 1.8f);
        grain.phase = random.real(0, TAU);
        grain.delay = random.real(0, 0.5f);
    }
    return grains;
}

void StarDust::load(Owner* owner, const std::string& picture, size_t most, Color otherwise, Fn done) {
    run_job(
        owner, [=] { return _read(picture, most, otherwise); },
        [this, done](const std::vector<Grain>& read) {
            grains = read;
            if (done) done();
        });
}

void StarDust::burst(Rect picture, Vec2 center) {
    Random random;
    _burst = true;
    for (Grain& grain : grains) {
        const Vec2 out = place(grain, picture) - center;
        const float speed = random.real(120, 420) * (grain.bright() ? 1.4f : 1);
        grain.speed = out * (speed / std::max(1.f, out.length())) + Vec2{random.real(-40, 40), -random.real(90, 220)};
    }
}

void StarDust::step(float seconds) {
    if (_burst) _life = std::max(0.f, _life - 0.3f * seconds);
    for (Grain& grain : grains) {
        grain.phase += 3.6f * seconds;
        if (!_burst) continue;
        grain.flown = grain.flown + grain.speed * seconds;
        grain.speed.y += 8 * seconds;
    }
}

Vec2 StarDust::place(const Grain& grain, Rect picture) const {
    return picture.at() + Vec2{grain.to.x * picture.w, grain.to.y * picture.h} + grain.flown;
}

void StarDust::draw(Canvas& c, Rect picture, float seconds, float flight, float alpha) const {
    const Vec2 view = c.size();
    for (const Grain& grain : grains) {
        const float wave = std::sin(grain.phase);
        Vec2 at = place(grain, picture);
        float size = grain.size, seen = _life;
        if (!_burst) {
            const float left = 1 - std::clamp((seconds - grain.delay) / flight, 0.f, 1.f);
            const Vec2 from{grain.from.x * view.x + 6 * wave, grain.from.y * view.y + 6 * std::cos(0.8f * grain.phase)};
            at = at + (from - at) * (left * left * left);
            if (left == 0) seen = (grain.bright() ? 1 : 0.72f) * (0.75f + 0.25f * wave);
            else seen = seconds < 0 ? (grain.bright() ? 0.33f : 0.18f) : 0.9f;
        } else size *= 0.7f + 0.8f * _life;
        const Color color = grain.color.alpha(seen * alpha);
        if (_burst || grain.bright()) c.disc(at, size, color);
        else c.fill({at.x - size / 2, at.y - size / 2, size, size}, color);
    }
}
