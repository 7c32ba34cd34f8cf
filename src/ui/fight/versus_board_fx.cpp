#include "ui/fight/versus_board_fx.h"
#include "core/palette.h"
#include "game/fighters.h"
#include "game/game.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "ui/field/board_view.h"
#include "ui/field/opponents.h"
#include "ui/field/particles.h"
#include "ui/fight/lightning.h"
#include "ui/kit/fx_shapes.h"

static constexpr size_t MOST = 160;
static constexpr float LAST_PARTS = 0.5f;   // seconds that parts live on after the effect's end
static constexpr float H = 22, W = 12;      // of a field, in cells

static float chance(float least, float most) { return fx_random.real(least, most); }

// ---- Which wells

VersusBoardFx::VersusBoardFx(BoardView& own, Opponents& others) : _own(own), _others(others) {
    set_pointer(Pointer::ignore);
    Net->vs_fx.connect(this, &VersusBoardFx::_start);
    const auto clear = [this] {
        for (BoardFx* one : std::exchange(_all, {})) one->remove();
        rest();
    };
    Net->vs_round_over.connect(this, clear);
    Net->vs_match_over.connect(this, clear);
    Net->vs_mode_changed.connect(this, clear);
    Game->game_started.connect(this, clear);
    Game->game_ended.connect(this, clear);
}

void VersusBoardFx::_start(const std::string& kind, int seat, int ms) {
    const FighterSuper* const super = Fighters::super_by_kind(kind);
    if (!super || !Net->versus_mode) return;
    for (BoardFx* one : _all)
        if (one->kind == super->kind && one->seat == seat) return one->last(ms);
    _all.push_back(&add<BoardFx>(super->kind, seat, ms));
    wake();
}
Rect VersusBoardFx::_field_of(int seat) const {
    if (const Rect other = _others.slot_rect_local(seat); other.w > 4 && _others.shown())
        return _others.rect_in(*this, other);
    return seat == Net->our_slot && _own.shown() ? _own.rect_in(*this, _own.field_rect_local()) : Rect();
}
void VersusBoardFx::step(float) {
    for (BoardFx* one : _all) {
        const Rect field = _field_of(one->seat);
        one->set_visible(field.w > 8 && field.h > 8);
        one->set_rect(field);
        if (one->finished()) one->remove();
    }
    std::erase_if(_all, [](BoardFx* one) { return !one->alive(); });
    if (_all.empty()) rest();
}

// ---- What passes with time

BoardFx::BoardFx(std::string_view kind, int seat, int ms)
    : kind(kind), seat(seat), _left(float(std::max(ms, 600)) / 1000) {
    set_pointer(Pointer::ignore);
    set_clip(true);
    set_blend(Blend::add);
}
void BoardFx::last(int ms) { _left = float(std::max(ms, 600)) / 1000; }

int BoardFx::_due(int stream, float rate, float seconds) {
    float& due = _due_parts[stream];
    due += rate * seconds * (is_phone() ? 0.6f : 1);
    const int now = int(due);
    due -= float(now);
    return now;
}
void BoardFx::_add(Part part) {
    part.left = part.lasts;
    part.phase = chance(0, TAU);
    _parts.push_back(part);
}

// ---- What each kind brings into the well. The first number of _due() tells its streams apart

static float across() { return chance(0, W); }

void BoardFx::_overclock(float seconds) {
    for (int i = _due(0, 5, seconds); i > 0; --i) _strike();
    for (int i = _due(1, 22, seconds); i > 0; --i)
        _add({streak, {across(), -1}, {0, chance(16, 24)}, {}, 0, (H + 2) / 18, chance(0.8f, 1.6f)});
}
void BoardFx::_deadweight(float seconds) {
    for (int i = _due(0, 9, seconds); i > 0; --i)
        _add({chunk, {across(), -0.5f}, {0, 2}, {0, 38}, 0, 3, chance(0.45f, 0.8f)});
}
void BoardFx::_mirror(float seconds) {
    for (int i = _due(0, 10, seconds); i > 0; --i) {
        Part one{shard, {across(), chance(0, H)}, {0, -0.4f}, {}, 0, chance(0.7f, 1.2f), chance(0.3f, 0.55f)};
        _add(one);
        one.at.x = W - one.at.x;
        _add(one);
    }
}
void BoardFx::_crosswind(float seconds) {
    _gust_left -= seconds;
    if (_gust_left <= 0) {
        _gust = _age < 0.1f ? (fx_random.range(0, 1) ? 1.f : -1.f) : -_gust;   // gusts come from either side by turns
        _gust_left = chance(1, 1.8f);
    }
    for (int i = _due(0, 26, seconds); i > 0; --i) {
        const float speed = chance(16, 26);
        _add({wind, {_gust > 0 ? -2 : W + 2, chance(0, H)}, {_gust * speed, chance(-0.3f, 0.3f)}, {}, 0,
            (W + 4) / speed, chance(2, 4.5f)});
    }
}
void BoardFx::_riposte(float seconds) {
    for (int i = _due(0, 9, seconds); i > 0; --i) {   // rings run from the edges toward the middle
        const int edge = fx_random.range(0, 3);
        const Vec2 at = edge == 0 ? Vec2{0.6f, chance(0, H)}
                      : edge == 1 ? Vec2{W - 0.6f, chance(0, H)}
                                  : Vec2{across(), edge == 2 ? 0.6f : H - 0.6f};
        const Vec2 way = Vec2{W / 2, H / 2} - at;
        _add({hexagon, at, way * (0.8f / std::max(0.1f, way.length())), {}, 0, 1, 0.6f});
    }
}
void BoardFx::_clothesline(float seconds) {
    for (int i = _due(0, 4, seconds); i > 0; --i)
        _add({lock, {chance(0.15f, 0.85f) * W, chance(0.2f, 0.95f) * H}, {0, -0.9f}, {}, 0, 1.3f, 0.75f});
    for (int i = _due(1, 0.9f, seconds); i > 0; --i)
        _marks.push_back({whip, 0.35f, 0.35f, {0, chance(0.2f, 0.8f) * H}, chance(0, TAU)});
}
void BoardFx::_pounce(float seconds) {
    for (int i = _due(0, 2.4f, seconds); i > 0; --i)
        _marks.push_back({claw, 0.9f, 0.9f, {chance(0.2f, 0.8f) * W, chance(0.15f, 0.85f) * H}, chance(-1, -0.55f),
            chance(3.5f, 5.5f)});
}
void BoardFx::_brimstone(float seconds) {
    for (int i = _due(0, 40, seconds); i > 0; --i)
        _add({flame, {across(), H + 0.3f}, {chance(-0.4f, 0.4f), -chance(3.5f, 6.5f)}, {}, 0, chance(0.6f, 1.1f),
            chance(0.45f, 0.9f)});
    for (int i = _due(1, 8, seconds); i > 0; --i)
        _add({ember, {across(), H}, {chance(-1, 1), -chance(6, 10)}, {}, 0, chance(0.8f, 1.4f), 0.14f});
}

void BoardFx::_spawn(float seconds) {
    static constexpr std::pair<std::string_view, void (BoardFx::*)(float)> KINDS[] = {
        {"overclock", &BoardFx::_overclock}, {"deadweight", &BoardFx::_deadweight}, {"mirror", &BoardFx::_mirror},
        {"crosswind", &BoardFx::_crosswind}, {"riposte", &BoardFx::_riposte}, {"clothesline", &BoardFx::_clothesline},
        {"pounce", &BoardFx::_pounce}, {"brimstone", &BoardFx::_brimstone}};
    for (const auto& [name, parts] : KINDS)
        if (name == kind) (this->*parts)(seconds);
}

void BoardFx::_strike() {
    const Vec2 from{chance(0.1f, 0.9f) * W, 0},
        to{std::clamp(from.x + chance(-3, 3), 0.5f, W - 0.5f), chance(0.45f, 0.95f) * H};
    Mark mark{bolt, 0.3f, 0.3f, to, 0, 0, lightning_way(from, to, 3, 0.3f)};
    const Vec2 branch = mark.way[4];
    mark.fork = lightning_way(branch, branch + Vec2{chance(-2.4f, 2.4f), 2.1f}, 1, 0.3f);
    _marks.push_back(std::move(mark));
    for (int i = 0; i < 5; ++i)
        _add({spark, to, at_angle(-chance(0, TAU / 2), chance(3, 7)), {0, 20}, 0, 0.35f, 0.14f});
}
void BoardFx::_land(const Part& part) {
    _marks.push_back({thud, 0.25f, 0.25f, {part.at.x, H}});
    for (int i = 0; i < 6; ++i)
        _add({dust, {part.at.x, H - 0.1f}, {chance(-3, 3), -chance(0.5f, 2.5f)}, {0, 6}, 0, 0.45f, 0.18f});
}

void BoardFx::step(float seconds) {
    if (Game->paused) return;
    _age += seconds;
    _left -= seconds;
    if (_left > 0) _spawn(seconds);
    else if (_left < -LAST_PARTS) _parts.clear(), _marks.clear();
    for (size_t i = 0; i < _parts.size(); ++i) {
        Part& part = _parts[i];
        part.left -= seconds;
        part.speed = part.speed + part.pull * seconds;
        part.at = part.at + part.speed * seconds;
        if (part.shape == flame) part.at.x += 0.6f * seconds * std::sin(6 * _age + part.phase);
        if (part.shape != chunk || part.at.y < H - part.size / 2 || part.left <= 0) continue;
        part.left = 0;
        _land(Part(part));   // a copy: _land() adds parts to the list
    }
    std::erase_if(_parts, [](const Part& part) { return part.left <= 0; });
    if (_parts.size() > MOST) _parts.erase(_parts.begin(), _parts.end() - long(MOST));
    for (Mark& mark : _marks) mark.left -= seconds;
    std::erase_if(_marks, [](const Mark& mark) { return mark.left <= 0; });
    redraw();
}

// ---- Drawing

void BoardFx::draw(Canvas& canvas) {
    const float u = _cell(), fade = std::clamp(_left / 0.45f, 0.f, 1.f) * std::clamp(_age / 0.15f, 0.f, 1.f);
    _draw_ground(canvas, u, fade);
    for (const Mark& mark : _marks) _draw_mark(canvas, mark, u);
    for (const Part& part : _parts) _draw_part(canvas, part, u, fade);
}

void BoardFx::_draw_ground(Canvas& canvas, float u, float fade) const {
    const Vec2 all = size();
    const auto shade = [&](float from, float to, Color color) {   // strongest at `from`
        const std::array<Vec2, 4> area{Vec2{0, from}, Vec2{all.x, from}, Vec2{all.x, to}, Vec2{0, to}};
        canvas.polygon(area, std::array{color, color, color.alpha(0), color.alpha(0)});
    };
    if (kind == "deadweight")
        shade(0, 3.2f * u, Palette->NEON_CYAN.alpha(0.36f * fade * (0.75f + 0.25f * std::sin(4 * _age))));
    if (kind == "brimstone") shade(all.y, all.y - 4.5f * u, Palette->NEON_ORANGE.alpha(0.34f * fade));
    if (kind == "riposte")
        canvas.outline(Rect({}, all).grown(-0.12f * u - 1),
            Palette->NEON_MAGENTA.alpha((0.55f + 0.3f * std::sin(5 * _age)) * fade), std::max(3.f, 0.24f * u));
    if (kind != "mirror") return;
    const Color color = Palette->NEON_PURPLE.lighter(0.2f);
    const float x = all.x / 2, y = all.y / 2, gap = (0.6f + 0.4f * std::sin(3 * _age)) * u;
    canvas.line({x, 0}, {x, all.y}, color.alpha((0.5f + 0.25f * std::sin(6 * _age)) * fade), std::max(2.5f, 0.16f * u));
    for (const float side : {-1.f, 1.f}) {
        const Vec2 tip{x + side * gap, y}, arm{side * 0.5f * u, 0.5f * u};
        const Vec2 arrow[] = {tip + arm, tip, tip + Vec2{arm.x, -arm.y}};
        canvas.line(arrow, color.alpha(0.8f * fade), 3, Edge::smooth);
    }
}

void BoardFx::_draw_mark(Canvas& canvas, const Mark& mark, float u) const {
    const float k = mark.left / mark.lasts;
    const auto scaled = [u](const std::vector<Vec2>& cells) {
        std::vector<Vec2> points;
        for (const Vec2 cell : cells) points.push_back(cell * u);
        return points;
    };
    switch (mark.kind) {
        case bolt:
            canvas.fill({{}, size()}, Palette->NEON_YELLOW.alpha(0.1f * k));
            draw_lightning(canvas, scaled(mark.fork), Palette->NEON_YELLOW.alpha(0.6f * k), 0.14f * u);
            draw_lightning(canvas, scaled(mark.way), Palette->NEON_YELLOW.alpha(k), 0.24f * u);
            break;
        case thud: {
            const float half = 1.4f * u * (1.5f - k), y = size().y - 2;
            canvas.line({mark.at.x * u - half, y}, {mark.at.x * u + half, y}, Palette->NEON_CYAN.alpha(0.9f * k),
                std::max(3.f, 0.28f * u));
            break;
        }
        case whip: {
            std::vector<Vec2> lash;
            for (int i = 0; i <= 12; ++i)
                lash.push_back({size().x * float(i) / 12,
                    mark.at.y * u + 0.4f * u * k * std::sin(0.9f * float(i) + mark.angle + 8 * k)});
            canvas.line(lash, Palette->NEON_YELLOW.alpha(0.95f * k), std::max(3.5f, 0.36f * u), Edge::smooth);
            break;
        }
        case claw: {
            const float grown = std::clamp((1 - k) / 0.2f, 0.f, 1.f), fade = std::min(1.f, k / 0.6f);
            const Vec2 way = at_angle(mark.angle), aside{-way.y, way.x};
            for (const float i : {-1.f, 0.f, 1.f}) {
                const Vec2 from = (mark.at - way * (0.5f * mark.size) + aside * (0.6f * i)) * u,
                           to = from + way * (mark.size * grown * u);
                const TrailPoint scratch[] = {{from, 1, Palette->NEON_CYAN.alpha(0.2f * fade)},
                    {(from + to) * 0.5f, 0.3f * u, Palette->NEON_CYAN.alpha(0.9f * fade)},
                    {to, 1, Color().alpha(0.9f * fade)}};
                glowing_trail(canvas, scratch);
            }
            break;
        }
    }
}

void BoardFx::_draw_part(Canvas& canvas, const Part& part, float u, float fade) const {
    const float k = std::clamp(part.left / part.lasts, 0.f, 1.f), side = part.size * u;
    const Vec2 at = part.at * u;
    const Color yellow = Palette->NEON_YELLOW, cyan = Palette->NEON_CYAN, magenta = Palette->NEON_MAGENTA;
    switch (part.shape) {
        case streak: return canvas.line(at, at - Vec2{0, side}, yellow.alpha(0.75f * fade), std::max(2.f, 0.13f * u));
        case spark: return soft_light(canvas, at, 3 * side, Color().alpha(k));
        case dust: return soft_light(canvas, at, 2 * side * (0.8f + 0.6f * k), cyan.alpha(0.8f * k));
        case ember: return soft_light(canvas, at, 2.5f * side, yellow.lighter(0.4f).alpha(k));
        case flame: {
            const Color color = yellow.mix(Palette->NEON_ORANGE, std::min(1.f, 1.6f * (1 - k)))
                                    .mix(magenta, std::max(0.f, (0.4f - k) / 0.4f));
            return soft_light(canvas, at, 1.7f * side * std::pow(k, 0.6f), color.alpha(0.8f * fade));
        }
        case chunk:
            canvas.fill({at.x - side / 2, at.y - side / 2, side, side}, cyan.alpha(0.6f * fade));
            return canvas.outline({at.x - side / 2, at.y - side / 2, side, side}, Color().alpha(0.5f * fade), 1.5f);
        case shard: {
            const float half = side * std::sin(TAU / 2 * k);
            const Vec2 diamond[] = {
                {at.x, at.y - 1.6f * half}, {at.x + half, at.y}, {at.x, at.y + 1.6f * half}, {at.x - half, at.y}};
            return canvas.polygon(diamond, Palette->NEON_PURPLE.lighter(0.35f).alpha(0.8f * fade), Edge::smooth);
        }
        case wind: {
            const TrailPoint line[] = {{at - part.speed * (part.size * u / part.speed.length()), 1, cyan.alpha(0)},
                {at, std::max(2.5f, 0.15f * u), cyan.lighter(0.5f).alpha(0.8f * fade)}};
            return trail(canvas, line);
        }
        case hexagon:
            return canvas.line(arc(at, side * (1.4f - 0.6f * k), part.phase, part.phase + TAU, 7),
                magenta.alpha(0.9f * k * fade), std::max(2.5f, 0.15f * u), Edge::smooth);
        case lock: {
            const float wide = 1.3f * side, width = std::max(2.f, 0.12f * u);
            const Color color = yellow.alpha(0.95f * k * fade);
            canvas.set_transform({.turn = 0.3f * k * std::sin(22 * _age + part.phase), .pivot = at});
            canvas.line(arc({at.x, at.y - 0.1f * side}, 0.32f * wide, TAU / 2, TAU, 12), color, width, Edge::smooth);
            const Rect body{at.x - wide / 2, at.y - 0.1f * side, wide, 0.9f * side};
            canvas.fill(body, yellow.alpha(0.35f * k * fade));
            canvas.outline(body, color, width);
            canvas.line({at.x, at.y + 0.2f * side}, {at.x, at.y + 0.58f * side}, color, width);
            canvas.set_transform({});
            return;
        }
    }
}
