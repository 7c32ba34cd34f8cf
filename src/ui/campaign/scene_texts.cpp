// Texts of the mission's panel: objectives and clock above the stage, the squad's faces below, speeches and banner over
// the picture. In a small panel all of them lie over the picture, and only the important ones are written.
#include "base/clock_text.h"
#include "core/i18n.h"
#include "game/episode.h"
#include "game/game.h"
#include "game/mission_texts.h"
#include "ui/campaign/scene_colors.h"
#include "ui/campaign/scene_view.h"
#include "ui/field/board_view.h"
#include "ui/kit/fx_shapes.h"
#include "ui/play/game_view.h"

using namespace SceneColors;

static constexpr Color PALE{0.86f, 0.91f, 1}, RED{1, 0.35f, 0.4f}, PLATE{0.035f, 0.04f, 0.085f}, KIT{0.45f, 1, 0.55f};
static constexpr float LETTERS_A_SECOND = 45;
static Font words() { return I18n->title_font(700); }
static Font plain() { return I18n->title_font(600); }

// ---- Plates ----

float SceneView::_plate_width(const Plate& p) const {
    const float key = p.key.empty() ? 0 : 0.45f * p.size + words().width(p.key, 0.85f * p.size) + 0.8f * p.size;
    return 1.35f * p.size + (p.cross ? p.size : 0) + words().width(p.text, p.size) + key + 0.7f * p.size;
}
float SceneView::_draw_plate(Canvas& c, Vec2 baseline, const Plate& p) const {
    const float n = p.size, width = _plate_width(p), top = baseline.y - 1.12f * n, height = 1.56f * n, cut = 0.5f * n,
                tab = 0.3f * n, x = baseline.x;
    const float right = x + width, bottom = top + height;
    const Vec2 body[] = {
        {x + cut, top}, {right, top}, {right, bottom - cut}, {right - cut, bottom}, {x, bottom}, {x, top + cut}};
    const Vec2 edge[] = {body[0], body[1], body[2], body[3], body[4], body[5], body[0]};
    const Vec2 slant[] = {{x + cut, top}, {x + cut + tab, top}, {x + tab, bottom}, {x, bottom}, {x, top + cut}};
    c.polygon(body, PLATE.alpha(0.88f));
    if (p.fill >= 0)
        c.fill({x + cut + tab, top + 2, (width - cut - tab) * std::clamp(p.fill, 0.f, 1.f), height - 4},
            p.color.alpha(0.36f * p.color.a));
    c.polygon(slant, p.color.alpha(0.9f * p.color.a));
    c.line(edge, p.color.alpha(0.8f * p.color.a), std::max(1.f, 0.1f * n), Edge::smooth);
    float at = x + 1.35f * n;
    if (p.cross) {
        const Vec2 middle{at + 0.32f * n, baseline.y - 0.36f * n};
        c.fill({middle.x - 0.34f * n, middle.y - 0.12f * n, 0.68f * n, 0.24f * n}, p.color);
        c.fill({middle.x - 0.12f * n, middle.y - 0.34f * n, 0.24f * n, 0.68f * n}, p.color);
        at += n;
    }
    c.text(
        {at, baseline.y}, p.text, {.size = n, .color = p.color.mix(Color{1, 1, 1, p.color.a}, 0.35f), .font = words()});
    if (p.key.empty()) return width;
    at += words().width(p.text, n) + 0.45f * n;
    const Rect cap{at, top + 0.16f * n, words().width(p.key, 0.85f * n) + 0.8f * n, height - 0.32f * n};
    c.box(cap, {.fill = {0.35f, 0.32f, 0.3f}, .radius = 3});
    c.box({cap.x, cap.y, cap.w, cap.h - 2}, {.fill = {0.97f, 0.94f, 0.86f}, .radius = 3});
    c.text({cap.center().x, baseline.y - 0.06f * n}, p.key, {.size = 0.85f * n, .color = INK, .font = words()},
        Align::center);
    return width;
}

// ---- Objectives and clock ----

std::vector<std::string> SceneView::_numbers() const {
    const Runner& r = *_rules;
    const auto of = [&](MissionKey key) { return r.cfg[key].integer(); };
    const std::string time = clock_text(std::ceil(r.time_left));
    if (_s.kind == "firefight")
        return {fmt("WAVE %d/%d", r.wave, int(r.cfg["waves"].list().size())),
            fmt("VEIL %d", int(std::count_if(r.enemies.begin(), r.enemies.end(), [](auto& e) { return e.alive; })))};
    if (_s.kind == "advance") return {time};
    if (_s.kind == "stealth") return {_lit_by_lamps() ? time : "AIR " + time};
    if (_s.kind == "demolition") return {fmt("CHARGES %d/%d", r.charges, of("goal")), time};
    if (_s.kind == "hold") return {"HOLD " + time};
    if (_s.kind == "showdown") return {fmt("PHASE %d/%d", r.phase, r.phases())};
    std::vector<std::string> out{_s.kind == "chase" ? fmt("GAP %d", r.gap) : fmt("DOWNED %d/%d", r.kills, of("goal"))};
    if (r.escaped > 0) out.push_back(fmt("THROUGH %d", r.escaped));
    if (r.mines_hit > 0) out.push_back(fmt("MINES HIT %d", r.mines_hit));
    return out;
}

// The danger of this moment, if there is one.
SceneView::Hint SceneView::_warning() const {
    const Runner& r = *_rules;
    const bool light = _lit_by_lamps();
    const auto pulsing = [this](Color color, float pace) { return color.alpha(0.75f + 0.25f * std::sin(pace * _t)); };
    const auto any = [&r](auto what) {
        return std::any_of(r.enemies.begin(), r.enemies.end(), [&](auto& enemy) { return enemy.alive && what(enemy); });
    };
    const bool aims = any([](auto& enemy) { return enemy.aim_at >= 0; });
    constexpr Color ALERT{1, 0.5f, 0.25f}, PATROL{1, 0.6f, 0.6f};
    if (_s.kind == "advance") {
        if (r.pinned && aims) return {"PINNED - STAY DOWN UNTIL THE LAST SHOT", "STAY DOWN!", pulsing(RED, 10)};
        if (r.pinned) return {"PINNED - CLEAR A LINE TO RETURN FIRE", "PINNED - CLEAR A LINE!", pulsing(RED, 10)};
        if (aims) return {"THEY AIM - RUN BEFORE THE SHOT!", "THEY AIM - RUN!", pulsing(ALERT, 9)};
    }
    if (_s.kind == "intercept" && !r.rockets.empty())
        return {"ROCKET IN THE AIR - CLEAR A LINE TO SHOOT IT", "ROCKET! CLEAR A LINE!", pulsing(RED, 12)};
    if (_s.kind == "chase") {
        if (!r.mines.empty())
            return {"MINE IN THE WATER - CLEAR A LINE TO SHOOT IT", "MINE! CLEAR A LINE!", pulsing(RED, 12)};
        if (r.gap >= r.cfg["gap_max"].integer() - 4)
            return {"IT'S GETTING AWAY!", "IT'S GETTING AWAY!", pulsing(ALERT, 9)};
    }
    if (_s.kind == "demolition" && aims)
        return {"GUARD AIMING - A SINGLE SHOOTS HIM, A PLANT KNOCKS HIM OFF", "GUARD AIMING!", pulsing(RED, 12)};
    if (_s.kind == "hold" && any([](auto& trooper) { return trooper.dist < 0.2; }))
        return {"TROOPER AT THE LINE - CLEAR A LINE!", "CLEAR A LINE!", pulsing(RED, 12)};
    if (_s.kind != "stealth") return {};
    if (r.pinging())
        return {light ? "IN THE LIGHT - HOLD YOUR CLEARS!" : "SONAR PINGING - HOLD YOUR CLEARS!", "HOLD YOUR CLEARS!",
            pulsing(RED, 14)};
    if (_ping_comes())
        return {light ? "SEARCHLIGHT COMING..." : "PING INCOMING...", light ? "LIGHT COMING..." : "PING INCOMING...",
            pulsing(SONAR, 12)};
    if (any([](auto&) { return true; }))
        return {"PATROL! CLEAR LINES TO TAKE HIM OUT", "PATROL! CLEAR LINES!", pulsing(PATROL, 9)};
    if (r.alarms == 0) return {};
    const std::string count = fmt("%s %d TIME%s", light ? "SEEN" : "HEARD", r.alarms, r.alarms == 1 ? "" : "S");
    return {count, count, PATROL.alpha(0.8f)};
}

// What clears do in this kind of mission: for the first seconds, or all the time where players easily forget it.
SceneView::Hint SceneView::_advice() const {
    constexpr double FIRST = 12, ALWAYS = 1e9;
    static constexpr struct {
        std::string_view kind;
        double seconds;
        const char *whole, *brief;
    } WORDS[] = {
        {"firefight", FIRST, "EVERY LINE IS A SHOT  ·  DOUBLES AND TRIPLES HIT HARDER", "CLEARS SHOOT"},
        {"advance", FIRST, "EVERY LINE TAKES THE SQUAD A STEP FORWARD", "CLEARS LEAD FORWARD"},
        {"chase", FIRST, "EVERY LINE CLOSES THE GAP", "CLEARS CLOSE THE GAP"},
        {"stealth", FIRST, "EVERY LINE IS A STEP  ·  CLEAR NONE WHILE THEY LISTEN", "CLEAR BETWEEN THE PINGS"},
        {"searchlight", FIRST, "EVERY LINE IS A STEP  ·  CLEAR NONE IN THE LIGHT", "CLEAR IN THE DARK"},
        {"showdown", FIRST, "LINES CHIP THE ARMOR  ·  DOUBLES FILL THE VILLAIN'S WELL", "DOUBLES FILL THE OTHER WELL"},
        {"intercept", ALWAYS, "ONE LINE POPS ONE BALLOON  ·  KEEP ANOTHER READY FOR ROCKETS", "ONE LINE, ONE BALLOON"},
        {"demolition", ALWAYS, "DOUBLES PLANT CHARGES  ·  SINGLES SHOOT THE GUARDS", "DOUBLES PLANT  ·  SINGLES SHOOT"},
        {"hold", ALWAYS, "CLEAR LINES TO SHOOT THE CLOSEST TROOPER", "CLEARS SHOOT"},
    };
    for (const auto& [kind, seconds, whole, brief] : WORDS)
        if (kind == (_lit_by_lamps() ? "searchlight" : _s.kind) && _rules->clock < seconds)
            return {whole, brief, PALE.alpha(0.7f)};
    return {};
}

// Draws the line's shields: those that still stand, then the broken ones.
float SceneView::_draw_line(Canvas& c, Vec2 end, float size) const {
    const int all = std::max(1, _rules->cfg["line_hp"].integer()), standing = std::max(0, all - _rules->breaches);
    const float high = 1.25f * size, wide = 0.8f * high, gap = 0.3f * wide,
                hit = std::clamp(1 - _s.age(_s.breached) / 0.7f, 0.f, 1.f);
    const Color label = standing == 1 ? RED.alpha(0.75f + 0.25f * std::sin(10 * _t)) : SIGNAL;
    const Plate plate{"THE LINE", label, size};
    const float shields = float(all) * (wide + gap) + gap, width = shields + (_tight ? 0 : _plate_width(plate) + 8),
                top = end.y - 0.35f * size - high / 2;
    const float x = end.x - shields;
    if (!_tight) _draw_plate(c, {end.x - width, end.y}, plate);
    c.box({x, top - gap, end.x - x, high + 2 * gap},
        {.fill = PLATE.alpha(0.86f), .edge = label.alpha(0.55f), .radius = 4, .border = 1});
    for (int i = 0; i < all; ++i) {
        const bool stands = i < standing, newest = i == standing;
        const float at = x + gap + float(i) * (wide + gap) + (newest ? std::sin(80 * _t) * 0.15f * wide * hit : 0);
        const Vec2 shield[] = {{at, top}, {at + wide, top}, {at + wide, top + 0.55f * high},
            {at + wide / 2, top + high}, {at, top + 0.55f * high}};
        c.polygon(shield, stands ? label : Color{0.35f, 0.08f, 0.12f}.mix({1, 1, 1}, newest ? hit : 0), Edge::smooth);
        const Vec2 crack[] = {{at + 0.55f * wide, top}, {at + 0.35f * wide, top + 0.4f * high},
            {at + 0.6f * wide, top + 0.6f * high}, {at + wide / 2, top + high}};
        if (stands) c.fill({at + wide / 2 - 1, top + 2, 2, 0.75f * high}, Color{1, 1, 1, 0.55f});
        else c.line(crack, RED, 1.5f, Edge::smooth);
    }
    return width;
}

void SceneView::_draw_hint(Canvas& c, Vec2 baseline, const Hint& hint, float size, float room) const {
    if (hint.text.empty()) return;
    Plate plate{hint.text, hint.color, size};
    if (_plate_width(plate) > room) plate.text = hint.brief;
    if (const float width = _plate_width(plate); width > room) plate.size *= room / width;
    _draw_plate(c, baseline, plate);
}

void SceneView::_draw_header(Canvas& c) {
    const float title = _fs(16), edge = _tight ? 8 : 12, y = _panel.y + (_tight ? _fs(14) + 8 : title + 9);
    float left = _panel.x + edge + (_tight ? _faces_width() : 0), right = _panel.right() - edge;
    if (_rules) {
        const std::vector<std::string> numbers = _numbers();
        for (size_t i = numbers.size(); i-- > 0;) {
            const Plate plate{numbers[i], i == 0 ? SIGNAL : PALE, _fs(14)};
            right -= _plate_width(plate);
            _draw_plate(c, {right, y}, plate);
            right -= 6;
        }
    }
    if (!_tight) {
        const std::string name = upper(_s.mission["title"].text());
        const float fits = title * std::min(1.f, (right - left) / std::max(1.f, words().width(name, title)));
        c.text({left, y}, name, {.size = fits, .color = SIGNAL, .font = words()});
    }
    if (!_rules) return;
    const Rect bar{_panel.x + edge, _tight ? _panel.y + 4 : y + 11, _panel.w - 2 * edge, _tight ? 3.f : 5.f};
    c.fill(bar, {0, 0, 0, 0.5f});
    c.fill({bar.x, bar.y, bar.w * float(_rules->progress_part()), bar.h}, SIGNAL);

    const bool low = _tight || _stage.h < 12 * _fs(13);
    Hint hint;
    if (!_rules->done) {
        if (_tight && !_pings()) hint = _team_up();   // larger panels show the team-up beside the faces
        if (hint.text.empty()) hint = _warning();
        // A low picture has no room for advice and a speech
        if (hint.text.empty() && !(low && _s.line)) hint = _advice();
    }
    const float size = _fs(12), below = _tight ? y + 1.9f * size : _stage.y + 1.3f * size + 4;
    _words_end = !_tight ? _stage.y : _shows_faces() ? _panel.y + 21 + _face_side() : _numbers_end();
    if (_tight && !_rules->done) left += _draw_plate(c, {left, y}, _kits(_fs(14))) + 6;
    const float line = _s.kind == "hold" ? _draw_line(c, {bar.right(), below}, size) + 8 : 0;
    if (hint.text.empty()) return;
    if (_tight && _plate_width({hint.brief, hint.color, size}) <= right - left)   // beside the numbers
        return _draw_hint(c, {left, y}, hint, size, right - left);
    _words_end = std::max(_words_end, below + 0.44f * size);
    left = bar.x + (_tight ? _faces_width() : 0);
    _draw_hint(c, {left, below}, hint, size, bar.right() - left - line);
}

// ---- The squad ----

void SceneView::_draw_face(Canvas& c, const std::string& who, Rect at) const {
    const auto since = [&](const std::map<std::string, float>& times) {
        const auto found = times.find(who);
        return found == times.end() ? 99.f : _s.age(found->second);
    };
    const float hit = std::clamp(1 - since(_s.face_hit) / 0.45f, 0.f, 1.f), popped = since(_s.face_pop);
    const float pop = popped < 0.32f ? 0.24f * std::sin(TAU / 2 * popped / 0.32f) : 0;
    const bool down = _rules && _rules->down.contains(who),
               front = _rules && !_rules->done && _rules->front_id() == who;
    const Color accent = Episode::accent_of(who);
    const Rect r = at.grown(pop * at.w / 2).moved({std::sin(70 * _t) * 0.09f * at.w * hit, 0});
    if (popped < 0.7f) soft_light(c, r.center(), r.w, accent.alpha(0.8f * (1 - popped / 0.7f)));
    c.fill(r, {0.07f, 0.09f, 0.18f, 0.95f});
    if (const Picture& face = _s.cast(who).face)
        c.picture(face, r, down ? Color{0.35f, 0.35f, 0.42f} : front ? Color() : Color{0.72f, 0.74f, 0.82f});
    if (hit > 0) c.fill(r, {1, 0.2f, 0.3f, 0.5f * hit});
    if (down) {
        static constexpr Vec2 CRACKS[][5] = {{{0.56f, 0}, {0.47f, 0.27f}, {0.6f, 0.46f}, {0.41f, 0.7f}, {0.53f, 1}},
            {{0.47f, 0.27f}, {0.18f, 0.38f}}, {{0.6f, 0.46f}, {0.9f, 0.58f}}, {{0.41f, 0.7f}, {0.14f, 0.86f}}};
        for (const auto& crack : CRACKS) {
            std::vector<Vec2> points;
            for (const Vec2 p : crack)
                if (p.x > 0 || p.y > 0) points.push_back(r.at() + Vec2{p.x * r.w, p.y * r.h});
            c.line(points, INK, 3, Edge::smooth);
        }
        const float size = std::max(9.f, 0.2f * r.h);
        c.fill({r.x, r.bottom() - 1.3f * size, r.w, 1.3f * size}, {0.5f, 0.05f, 0.1f, 0.92f});
        c.text({r.center().x, r.bottom() - 0.3f * size}, "DOWN",
            {.size = size, .color = Color{1, 0.85f, 0.87f}, .font = words()}, Align::center);
    }
    c.outline(r, front ? accent : Color{1, 1, 1, 0.3f}, front ? 3 : 1);
}

bool SceneView::_may_swap() const { return !_rules->done && _s.squad.size() > _rules->down.size() + 1; }

// For some seconds after a Quad, another member's makes it a team-up.
SceneView::Hint SceneView::_team_up() const {
    const Runner& r = *_rules;
    const std::string front = r.front_id(), time = fmt("TEAM-UP %.1fs - ", r.teamup_left());
    const bool swaps = r.quad_from == front;   // the member of the first Quad still leads
    if (r.done || r.teamup_left() <= 0 || (swaps && !_may_swap())) return {};
    const Color color = Episode::accent_of(r.quad_from).alpha(0.75f + 0.25f * std::sin(9 * _t));
    if (swaps) return {time + "a Quad from anyone but " + Episode::name_of(front), time + "SWAP, THEN QUAD", color};
    return {time + "QUAD NOW for " + Episode::team_up_name(r.quad_from, front) + "!", time + "QUAD NOW!", color};
}

SceneView::Plate SceneView::_kits(float size) const {
    const int left = _rules->revives_left;
    const std::string words = _tight    ? fmt("%d", left)
                            : left == 0 ? _narrow ? "NO KITS" : "NO FIELD KITS"
                                        : fmt(_narrow ? "KITS %d" : "FIELD KITS %d", left);
    return {words, left > 0 ? KIT : Color{0.6f, 0.62f, 0.68f, 0.75f}, size, -1, left > 0 || _tight};
}

void SceneView::_draw_footer(Canvas& c) const {
    if (!_shows_faces()) return;
    const float side = _face_side(), left = _panel.x + (_tight ? 8 : 12),
                top = _tight ? _panel.y + 13 : _stage.bottom() + 8;
    float x = left;
    for (const std::string& who : _s.squad) {
        _draw_face(c, who, {x, top, side, side});
        x += side + FACES_APART;
    }
    if (!_rules) return;
    if (_may_swap()) {
        const float part = 1 - std::clamp(float(_rules->swap_left() / _rules->cfg["swap_s"].real(5)), 0.f, 1.f);
        const Rect bar{left, top + side + 3, x - left - FACES_APART, 3};
        c.fill(bar, {0, 0, 0, 0.55f});
        c.fill({bar.x, bar.y, bar.w * part, bar.h}, SIGNAL.alpha(part >= 1 ? 1 : 0.5f));
    }
    if (!_tight) _draw_point(c, {x + 6, top});
}

// Who is on point, and what that member's Quad does.
void SceneView::_draw_point(Canvas& c, Vec2 at) const {
    const std::string front = _rules->front_id();
    const Color accent = Episode::accent_of(front);
    const float side = _face_side(), n = _fs(13), small = _fs(11.5f), room = _panel.right() - 12 - at.x;
    const float first = at.y + 1.12f * n, second = at.y + 2.75f * n, third = at.y + side - 0.5f * n;   // baselines
    const auto fitted = [&](const std::string& text, const Font& font, Vec2 to, float size, Color color, float width) {
        const float fits = std::clamp(size * width / std::max(1.f, font.width(text, size)), 0.8f * size, size);
        c.text(to, font.shorten(text, fits, width), {.size = fits, .color = color, .font = font});
    };
    const float name = _draw_plate(c, {at.x, first}, {upper(Episode::name_of(front)), accent, n}) + 10;
    const std::string sig = fmt("QUAD: %s", Episode::person(front)["sig"].text());
    if (words().width(sig, 0.8f * n) <= room - name) fitted(sig, words(), {at.x + name, first}, n, accent, room - name);
    else if (third - second > 1.2f * n) fitted(sig, words(), {at.x, second}, n, accent, room);

    const Vec2 about = _narrow ? Vec2{_panel.x + 12, at.y + side + 8 + 1.1f * small} : Vec2{at.x, second};
    const float width = _panel.right() - 12 - about.x;
    if (const Hint team = _team_up(); !team.text.empty()) _draw_hint(c, about, team, small, width);
    else fitted(Episode::sig_text(front, _s.kind), plain(), about, small, PALE.alpha(0.8f), width);
    if (_rules->done || _s.squad.size() < 2) return;

    Plate kits = _kits(small);
    if (!_may_swap()) return void(_draw_plate(c, {at.x, third}, kits));
    const float left = float(_rules->swap_left()), whole = std::max(0.5f, float(_rules->cfg["swap_s"].real(5)));
    const std::string key = upper(MissionTexts::swap_sign());
    Plate swap = left > 0 ? Plate{fmt("SWAP %.1fs", left), SIGNAL.alpha(0.6f), small, 1 - left / whole}
                          : Plate{key.empty() ? "SWAP READY" : "SWAP", SIGNAL, small, -1, false, key};
    if (const float both = _plate_width(swap) + 8 + _plate_width(kits); both > room)
        swap.size = kits.size = small * room / both;
    _draw_plate(c, {at.x + _draw_plate(c, {at.x, third}, swap) + 8, third}, kits);
}

// ---- Radio ----

// mouth: where the tail of the speech bubble ends; null: it has none
static void draw_paper(Canvas& c, Rect box, const Vec2* mouth, float alpha) {
    const Color paper{0.98f, 0.97f, 0.93f, alpha}, ink = INK.alpha(alpha);
    c.box(box.moved({4, 5}), {.fill = {0, 0, 0, 0.35f * alpha}, .radius = 8});
    c.box(box.grown(3), {.fill = ink, .radius = 10});
    if (!mouth) return c.box(box, {.fill = paper, .radius = 8});
    const float x = std::clamp(mouth->x, box.x + 22, box.right() - 22);
    const Vec2 rim[] = {{x - 15, box.bottom()}, {x + 15, box.bottom()}, {mouth->x, mouth->y + 5}},
               tail[] = {{x - 10, box.bottom() - 3}, {x + 10, box.bottom() - 3}, {mouth->x, mouth->y - 2}};
    c.polygon(rim, ink, Edge::smooth);
    c.box(box, {.fill = paper, .radius = 8});
    c.polygon(tail, paper, Edge::smooth);
}
static void draw_typed(
    Canvas& c, Vec2 at, const std::vector<std::string>& lines, float line_height, size_t letters, const Ink& ink) {
    for (const std::string& line : lines) {
        c.text(at, utf8_first(line, letters), ink);
        letters -= std::min(letters, utf8_length(line));
        at.y += line_height;
    }
}

// The left edge of the enemies: up to there the stage belongs to the squad.
float SceneView::_enemies_left() const {
    float left = _bar.w > 0 ? _bar.x : _stage.right();
    for (const auto& [key, who] : _s.actors)
        if (who.enemy && who.fell < 0) left = std::min(left, _stand(who, key).feet.x - 0.2f * _h);
    return std::max(left - 8, _stage.x + 0.4f * _stage.w);
}

void SceneView::_draw_bubble(Canvas& c) const {
    const float alpha = _s.line_alpha();
    if (alpha <= 0) return;
    const std::string who = _s.line->who;
    const bool ours = Episode::in_squad(who);
    const Color color = ours ? Episode::accent_of(who) : Color{1, 0.36f, 0.5f};
    const SceneActor* speaker = nullptr;
    int key = 0;
    for (const auto& [at, actor] : _s.actors)
        if (!speaker && actor.id == who) speaker = &actor, key = at;

    // The squad's speeches leave the enemies and their health in sight
    const float left = _stage.x + 4, right = ours ? _enemies_left() : _stage.right() - 4;
    const float size = _tight ? _fs(13) : std::min(_fs(19), _stage.w / 27), name_size = _tight ? _fs(10) : 0.7f * size,
                face = 2.3f * size, pad = 10,
                wrap_width = std::clamp(std::min(0.66f * _stage.w, right - left) - face - 30, 7 * size, 15 * size);
    const Font font = plain();
    const std::vector<std::string> lines = font.wrap(_s.line->text, size, wrap_width);
    float widest = 0;
    for (const std::string& line : lines) widest = std::max(widest, font.width(line, size));
    const float line_height = 1.22f * size, width = face + 3 * pad + widest,
                height = std::max(face, line_height * float(lines.size())) + 2 * pad;
    Vec2 spot{_stage.center().x, _stage.y + name_size + 12 + height + 16};
    if (speaker) {
        const Stand at = _stand(*speaker, key);
        spot = {at.feet.x, at.feet.y - 1.12f * _h * at.scale};
        if (_bar.w > 0 && key == EpisodeScene::ENEMY) spot.y = std::min(spot.y, _bar.y - 4);
    }
    const float top = std::max(_words_end + name_size + 8, spot.y - 16 - height);
    const Rect box{std::clamp(spot.x - width / 2, left, std::max(left, right - width)), top, width, height};
    const float pop = 1 + 0.12f * std::max(0.f, 1 - _s.age(_s.line_start) / 0.12f);
    c.set_transform({.scale = {pop, pop}, .pivot = box.center()});
    const Color ink = INK.alpha(alpha);
    draw_paper(c, box, speaker && spot.y > box.bottom() ? &spot : nullptr, alpha);
    const std::string name = upper(Episode::name_of(who));
    const Rect tab{box.x + 10, box.y - name_size - 5, words().width(name, name_size) + 16, name_size + 10};
    c.box(tab, {.fill = color.darker(0.4f).alpha(alpha), .edge = ink, .radius = 4, .border = 2});
    c.text({tab.x + 8, tab.bottom() - 0.42f * name_size}, name,
        {.size = name_size, .color = Color{1, 1, 1, alpha}, .font = words()});
    const Rect portrait{box.x + pad, box.y + (height - face) / 2, face, face};
    c.fill(portrait, {0.07f, 0.09f, 0.18f, alpha});
    if (const Picture& picture = _s.cast(who).face) {
        const Transform before =
            c.set_transform({.scale = {ours ? pop : -pop, pop}, .pivot = ours ? box.center() : portrait.center()});
        c.picture(picture, portrait, Color().alpha(alpha));
        c.set_transform(before);
    }
    c.outline(portrait, color.alpha(alpha), 2);
    const float y = box.y + (height - line_height * float(lines.size())) / 2 + 0.93f * size;
    draw_typed(c, {portrait.right() + pad, y}, lines, line_height,
        size_t(std::max(0.f, _s.age(_s.line_start) * LETTERS_A_SECOND)), {.size = size, .color = ink, .font = font});
    c.set_transform({});
}

// ---- Banner and trick ----

void SceneView::_draw_banner(Canvas& c) const {
    const float age = _s.age(_s.banner.start);
    if (age > EpisodeScene::BANNER_S || _s.banner.text.empty()) return;
    const Font font = I18n->display_font();
    float size = std::min(_fs(_tight ? 18 : 26), std::max(14.f, 0.11f * _stage.h));
    if (const float width = font.width(_s.banner.text, size); width > 0.92f * _stage.w)
        size = std::max(11.f, size * 0.92f * _stage.w / width);
    const float alpha = std::clamp((EpisodeScene::BANNER_S - age) / 0.5f, 0.f, 1.f),
                grown = size * (1 + 0.08f * std::max(0.f, 1 - 6 * age)),
                // At the picture's foot, as hints and speeches stand above; over the charges of a demolition
        y = _stage.bottom() - 0.6f * size - (_s.kind == "demolition" ? 0.1f * _stage.h : 0);
    const Color dark{0, 0, 0.04f, 0.62f * alpha}, ends[] = {dark.alpha(0), dark, dark, dark.alpha(0)};
    const float top = y - size - 4, bottom = y + 0.42f * size, middle = _stage.center().x;
    const Vec2 left[] = {{_stage.x, top}, {middle, top}, {middle, bottom}, {_stage.x, bottom}},
               right[] = {{_stage.right(), top}, {middle, top}, {middle, bottom}, {_stage.right(), bottom}};
    c.polygon(left, ends);
    c.polygon(right, ends);
    const Ink ink{.size = grown,
        .color = _s.banner.color.alpha(alpha),
        .font = font,
        .outline = 0.1f * size,
        .outline_color = Color{0, 0, 0, alpha}};
    c.text({middle, y}, _s.banner.text, ink, Align::center);
}

void SceneView::_draw_trick(Canvas& c) const {
    const EpisodeScene::Trick& trick = _s.trick;
    const float left = trick.seconds - trick.passed;
    if (!_rules || _rules->done || left <= 0) return;
    if (!(trick.fx == "ice_armor"   ? _rules->iced()
            : trick.fx == "eclipse" ? _rules->darkened()
                                    : Game->tricks.on(trick.fx)))
        return;
    const std::string text = MissionTexts::trick_text(trick.fx);
    const Rect well = _game.board_view->rect_in(*this, _game.board_view->field_outer_rect_local());
    const float name = _fs(12), small = _fs(10),
                wanted = std::max({120.f, words().width(trick.name, name) + 70, plain().width(text, small) + 24});
    const float width = std::min(well.w - 10, wanted), height = name + small + 20;
    // Over the player's name, where no piece falls
    const Rect box{well.center().x - width / 2, std::max(2.f, well.y - height - 2), width, height};
    const Color color = trick.color;
    c.box(box, {.fill = {0.05f, 0.04f, 0.12f, 0.88f},
                   .edge = color.alpha(0.6f + 0.3f * std::sin(8 * _t)),
                   .radius = 6,
                   .border = 2});
    c.text({box.x + 10, box.y + name + 4}, trick.name, {.size = name, .color = color.lighter(0.3f), .font = words()});
    c.text({box.right() - 10, box.y + name + 4}, fmt("%.1fs", left), {.size = name, .color = PALE, .font = words()},
        Align::end);
    c.text({box.x + 10, box.y + name + small + 8}, text, {.size = small, .color = PALE.alpha(0.85f), .font = plain()},
        Align::start, width - 20);
    c.fill({box.x + 8, box.bottom() - 5, (width - 16) * left / std::max(0.1f, trick.seconds), 2}, color);
}
