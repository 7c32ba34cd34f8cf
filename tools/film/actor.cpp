// Things and people on the stage: how they look at a given moment.
#include <cstring>

#include "cast.h"

#include "film.h"

Thing& Thing::hop(float high, double seconds) {
    _lift.add(_now, seconds / 2, high, Ease::fast), _lift.add(_now + seconds / 2, seconds / 2, 0, Ease::slow);
    return *this;
}
Thing& Thing::shine(uint32_t colour, float reach, double seconds) {
    if (colour) _light = on_screen(colour);
    _reach.add(_now, seconds, reach, Ease::soft);
    return *this;
}
Thing& Thing::ride(Thing& on, V2 off) { return _rides.push_back({_now, &on, off}), *this; }

V2 Thing::at(double time) const {
    V2 p = _at.at(time);
    for (const Ride& ride : _rides)
        if (ride.from <= time) p = ride.on->at(time) + V2{ride.off.x * ride.on->_side.at(time), ride.off.y};
    return p - V2{0, _lift.at(time)};
}

Place Thing::place(const Place& in, double time) const {
    // A thing that turns round never gets so narrow that it vanishes
    const float side = _side.at(time), wide = std::copysign(std::max(std::fabs(side), 0.6f), side);
    return in.moved(at(time)).turned(_angle.at(time) * PI / 180).scaled(_size.at(time) * wide, _size.at(time));
}
void Thing::draw(Cel& frame, const Place& camera, double time) {
    _drawing.lay(frame, place(camera, time).scaled(1 / _sharp), _seen.at(time));
}

// ---- Actors ----

Actor::Actor(Cartoon& film, const std::string& who, V2 feet, float tall)
    : Thing(film._now, feet, {}), _film(film), _name(who), _figure(make_figure(who)), _tall(tall) {
    armed(who == "vanta" || who == "kessel" || who == "ossian" || who == "sentry" || who == "diver"
          || who == "skytrooper");
    _acts.push_back({-1e9, 0, STAND, nullptr});
}

Actor& Actor::act(Gesture gesture, double seconds) {
    _acts.push_back({_now, _now > _born ? seconds : 0, std::move(gesture), nullptr});
    return *this;
}
Actor& Actor::play(const std::string& state, int frame) {
    return _acts.push_back({_now, 0, {}, &_figure->motion(state), frame}), *this;
}
Actor& Actor::turn() { return _side.add(_now, _now > _born ? 0.17 : 0, -_side.at(_now + 1), Ease::even), *this; }
Actor& Actor::hold(Prop prop, int hand) { return _held.push_back({_now, hand, std::move(prop)}), *this; }
Actor& Actor::armed(bool is) {
    if (auto* soldier = dynamic_cast<Soldier*>(_figure.get())) soldier->armed = is;
    return *this;
}
void Actor::say(const std::string& text, std::optional<V2> balloon) { _film.speak(this, text, balloon); }
Actor& Actor::walk(float x, double seconds) {
    const V2 from = _at.at(_now);
    if ((x < from.x) != (_side.at(_now + 1) < 0)) turn();
    _steps.push_back({_now, seconds, std::fabs(x - from.x) * 150 / _tall});
    move({x, from.y}, seconds, Ease::even);
    return *this;
}

Pose Actor::pose(double time) {
    while (_act + 1 < _acts.size() && _acts[_act + 1].from <= time + 1e-6) ++_act, _before = _last;
    const Act& act = _acts[_act];
    const int frame = int((time - std::max(act.from, 0.)) * FPS + 0.01) + act.first;
    const Motion& idle = _figure->motion("idle");
    const Line* line = nullptr;
    for (const Line& l : _lines)
        if (l.from <= time && time < l.from + double(l.mouth.size()) / FPS) line = &l;
    Pose p;
    if (act.motion)
        p = act.motion->pose(
            float(act.motion == &idle ? frame % idle.frames : std::min(frame, act.motion->frames - 1)));
    else {
        // People don't breathe all at once
        const int breath = line ? 0 : (int(time * FPS + 0.01) + int(_name[0]) * 5) % idle.frames;
        p = idle.pose(float(breath));
        if (const auto* soldier = dynamic_cast<Soldier*>(_figure.get()); soldier && !soldier->armed)
            p.hand[0] = {102, 0.9f}, p.hand[1] = {76, 0.9f}, p.elbow[0] = p.elbow[1] = 0.6f, p.extra[1] = 1;
        const float lids = p.lids;
        act.gesture(p);
        if (lids > 0.8f) p.lids = 1;   // he blinks, whatever he does
    }
    const float share = act.seconds > 0 ? clamp01(float((time + 1. / FPS - act.from) / act.seconds)) : 1;
    if (share < 1) p = mix(_before, p, eased(Ease::soft, share));

    for (const Step& step : _steps) {
        const float t = float((time - step.from) / step.seconds);
        if (t < 0 || t >= 1) continue;
        const float stride = 0.42f * (_figure->build.thigh + _figure->build.shin);
        const float turns = std::max(1.f, std::round(step.far / (4 * stride))), phase = t * turns * 2 * PI;
        for (const int leg : {0, 1}) {   // one foot goes back with the ground while the other swings forward
            const float a = phase + (leg ? PI : 0);
            p.foot[leg] = {stride * cosine(a), 0.45f * stride * std::min(sine(a), 0.f)};
            p.toe[leg] = 25 * std::min(sine(a), 0.f);
        }
        p.hips.y += 2 - 3 * std::fabs(sine(phase)), p.lean += 5;
        if (_held.empty()) p.hand[0].angle += 24 * cosine(phase), p.hand[1].angle -= 24 * cosine(phase);
    }
    if (line) {
        const float open = line->mouth[size_t((time - line->from) * FPS + 0.01)];
        p.mouth = open, p.nod -= 5 * open;
    }
    return _last = p;
}

V2 Actor::head(double time) const {
    const Body body = solve(_figure->build, _last);
    return place(Place{}, time)(V2{body.head.o.x, body.head.o.y - _figure->build.head} * (_tall / 150));
}

void Actor::draw(Cel& frame, const Place& camera, double time) {
    const auto same = [](const Pose& a, const Pose& b) { return std::memcmp(&a, &b, sizeof a) == 0; };
    const Pose last = _last, now = pose(time);
    _still = same(last, now) ? std::min(_still + 1, 4) : 0;
    std::array<int, 2> held{-1, -1};   // what each hand holds; -1: nothing
    for (size_t i = 0; i < _held.size(); ++i)
        if (_held[i].from <= time + 1e-6) held[size_t(_held[i].hand)] = int(i);
    const Body body = solve(_figure->build, now);
    _figure->hang(body);

    const float zoom = _tall / 150 * _sharp;
    const Place seen = place(camera, time).scaled(1 / _sharp);
    if (const float wide = 170 * zoom * length(seen.y);
        _seen.at(time) <= 0 || seen.o.x < -wide || seen.o.x > FILM_W + wide)
        return;
    auto drawn = std::ranges::find_if(
        _drawn, [&](const Drawn& d) { return d.held == held && d.still == _still && same(d.pose, now); });
    if (drawn == _drawn.end()) {
        Sketch& s = _film.paper(zoom);
        _figure->draw(s, body);
        for (const int hand : {1, 0}) {
            if (held[size_t(hand)] < 0 || !_held[size_t(held[size_t(hand)])].prop) continue;
            s.part(), s.line = 1.8f, s.shade = 3.8f, s.cast = 0;
            _held[size_t(held[size_t(hand)])].prop(s, Place{body.arm[hand].end});
        }
        _drawn.push_back({now, held, _still, Cel(s, Cartoon::ROOM * zoom)});
    } else _drawn.splice(_drawn.end(), _drawn, drawn);
    _drawn.back().cel.lay(frame, seen, _seen.at(time));
}
