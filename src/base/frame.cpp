#include "base/frame.h"
#include "base/beat.h"
#include "base/clock.h"
#include "base/counters.h"
#include "base/frame_internal.h"
#include "base/frame_loop.h"
#include "base/geometry.h"
#include "base/log.h"
#include <algorithm>
#include <cmath>
#include <deque>

namespace {

constexpr int64_t STEP_US = 1'000'000 / 60;
constexpr int64_t SLOW_BEAT_US = 45'000;   // three frames of a 60th take 50 ms, or a little less
constexpr int MOST_STEPS = 8;              // steps that one frame makes up after a stall, at most
constexpr int MOST_LATER = 100'000;        // calls of later() in one frame; more of them are an endless loop
constexpr int64_t ANSWER_US = 1'000'000;   // how long a press stands behind all that it has begun
constexpr int64_t NEVER = INT64_MIN / 2;

enum class Kind { poll, step, frame, timer, frames, animation, later };

float eased(Ease ease, float t) {
    const auto both = [t](int power) {
        return t < 0.5f ? std::pow(2 * t, float(power)) / 2 : 1 - std::pow(2 - 2 * t, float(power)) / 2;
    };
    switch (ease) {
        case Ease::linear: return t;
        case Ease::sine: return (1 - std::cos(TAU / 2 * t)) / 2;
        case Ease::sine_in: return 1 - std::cos(TAU / 4 * t);
        case Ease::sine_out: return std::sin(TAU / 4 * t);
        case Ease::quad: return both(2);
        case Ease::quad_out: return 1 - (1 - t) * (1 - t);
        case Ease::cubic: return both(3);
        case Ease::cubic_in: return t * t * t;
        case Ease::cubic_out: return 1 - std::pow(1 - t, 3.f);
        case Ease::quint_out: return 1 - std::pow(1 - t, 5.f);
        case Ease::back_out: return 1 + 2.70158f * std::pow(t - 1, 3.f) + 1.70158f * std::pow(t - 1, 2.f);
    }
    return t;
}

}

struct WaitEntry {
    Kind kind;
    std::weak_ptr<void> life;
    FrameFn call;
    int64_t length = 0;   // microseconds of a timer, frames of after_frames()
    bool repeats = false;
    std::vector<Move> moves{};
    int rounds = 1;
    bool on_beat = false;

    bool running = false, listed = false;
    int64_t pressed_us = NEVER;   // time of the press that has led to this wait
    int64_t due = 0;              // when the wait is over, or when the present move of an animation began
    size_t move = 0;
    int rounds_done = 0;
};
using Entry = std::shared_ptr<WaitEntry>;

// All waits, in the order in which they were made.
struct WaitList {
    std::vector<Entry> polls, steps, frames, waits;
    std::deque<Entry> later;
    std::vector<std::shared_ptr<void>> last;

    int64_t frame_us = 0;   // when the present frame began, by the clock
    int64_t game_us = 0;    // sum of all frames' lengths, shortened by slow_motion()
    int64_t step_rest_us = 0;
    int64_t since_beat_us = 0;
    bool slow_beat = false;
    int64_t number = 0;
    float speed = 1;
    int64_t slow_until = 0;
    int64_t pressed_us = NEVER;   // time of the press that has led to what runs now
    bool by_itself = false;       // an ActsByItself exists, so that press doesn't count

    bool asked() const { return !by_itself && now_us() - pressed_us <= ANSWER_US; }
    // Game time at this moment; 0 before the first frame
    int64_t now() const { return frame_us ? game_us + int64_t(double(now_us() - frame_us) * double(speed)) : game_us; }

    std::vector<Entry>& list(Kind kind) {
        return kind == Kind::poll ? polls : kind == Kind::step ? steps : kind == Kind::frame ? frames : waits;
    }

    void start(const Entry& entry) {
        const bool was_running = std::exchange(entry->running, true);
        if (entry->kind == Kind::later && was_running) return;
        entry->pressed_us = by_itself ? NEVER : pressed_us;
        if (entry->kind == Kind::later) return later.push_back(entry);
        entry->due = entry->kind == Kind::frames ? number + entry->length
                                                 : now() + (entry->kind == Kind::timer ? entry->length : 0);
        entry->move = 0;
        entry->rounds_done = 0;
        if (!entry->listed) list(entry->kind).push_back(entry);
        entry->listed = true;
    }

    template <class F> void each(std::vector<Entry>& entries, F run) {
        const size_t count = entries.size();   // entries added by a call wait for the next round
        for (size_t i = 0; i < count; ++i) {
            const Entry entry = entries[i];   // a copy, since the call may drop this entry
            if (entry->running && entry->life.expired()) entry->running = false;
            if (!entry->running) continue;
            pressed_us = entry->pressed_us;
            run(*entry);
        }
        pressed_us = NEVER;
        std::vector<Entry> freed;                               // destroyed last, because that may start other waits
        std::erase_if(entries, [&freed](const Entry& entry) {   // a stopped wait whose handle lives keeps its place
            const bool gone = !entry->running && (entry.use_count() == 1 || entry->life.expired());
            if (gone) freed.push_back(entry);
            return gone;
        });
        for (const Entry& entry : freed) entry->listed = false;
    }

    // Returns the time since the last beat, or nothing when this frame is no beat.
    std::optional<int64_t> take_beat(int64_t told) {
        since_beat_us += told;
        if (slow_beat && since_beat_us < SLOW_BEAT_US) return {};
        return std::exchange(since_beat_us, 0);
    }

    void wake(WaitEntry& entry) {
        if (entry.kind == Kind::animation) return animate(entry);
        if (entry.kind == Kind::frames ? number < entry.due : game_us < entry.due) return;
        // After a stall, a repeated wait runs once, not once for each time it missed
        if (entry.repeats) entry.due = std::max(entry.due + entry.length, game_us);
        else entry.running = false;
        entry.call(0);
    }

    void animate(WaitEntry& entry) {
        const int64_t round_began = entry.due;
        while (entry.running) {
            const Move move = entry.moves[entry.move];   // a copy: the call may stop and restart everything
            const int64_t length = int64_t(move.ms) * 1000, passed = game_us - entry.due;
            const bool over = passed >= length;
            const float t = over ? 1 : std::max(float(passed) / float(length), 0.f);
            if (over) {   // before the call, which may start the animation again
                entry.due += length;
                if (++entry.move == entry.moves.size()) {
                    entry.move = 0;
                    if (++entry.rounds_done == entry.rounds) entry.running = false;
                }
            }
            if (move.set) move.set(move.from + (move.to - move.from) * eased(move.ease, t));
            if (!over || entry.life.expired()) return;
            if (entry.move == 0 && entry.due == round_began) return;   // an endless animation of 0 ms runs once a frame
        }
    }

    void run_later(const Fn& layout) {
        for (int calls = 0; !later.empty(); ++calls) {
            if (calls == MOST_LATER) {
                log_warning("Calls at the end of a frame never end; %d wait for the next one", int(later.size()));
                return;
            }
            const Entry entry = later.front();
            later.pop_front();
            if (!entry->running) continue;
            entry->running = false;
            pressed_us = entry->pressed_us;
            if (!entry->life.expired()) entry->call(0);
            if (layout) layout();
        }
    }
};

namespace {

WaitList& list() {
    static WaitList& all = *new WaitList;   // never destroyed, because owners in other files may end later
    return all;
}

const std::shared_ptr<void>& forever() {
    static const auto& life = *new std::shared_ptr<void>(std::make_shared<char>());
    return life;
}

}

void Wait::stop() {
    if (_entry) _entry->running = false;
}

void Wait::start() {
    if (_entry && !_entry->life.expired()) list().start(_entry);
}

bool Wait::running() const { return _entry && _entry->running && !_entry->life.expired(); }

Wait make_wait(WaitEntry entry) {
    Wait wait;
    wait._entry = std::make_shared<WaitEntry>(std::move(entry));
    wait.start();
    return wait;
}

namespace {

FrameFn call(Fn fn) {
    return [fn = std::move(fn)](float) { fn(); };
}

}

Wait later(Owner* owner, Fn fn) { return make_wait({Kind::later, owner->life(), call(std::move(fn))}); }
Wait later(Action<> action) {
    return make_wait({Kind::later, forever(), [action](float) { action(); }});
}
Wait after_frames(Owner* owner, int frames, Fn fn) {
    return make_wait({Kind::frames, owner->life(), call(std::move(fn)), std::max(frames, 1)});
}
Wait after_ms(Owner* owner, int ms, Fn fn) {
    return make_wait({Kind::timer, owner->life(), call(std::move(fn)), int64_t(ms) * 1000});
}
Wait every_ms(Owner* owner, int ms, Fn fn) {
    return make_wait({Kind::timer, owner->life(), call(std::move(fn)), int64_t(ms) * 1000, true});
}
Wait each_poll(Owner* owner, Fn fn) { return make_wait({Kind::poll, owner->life(), call(std::move(fn))}); }
Wait each_step(Owner* owner, FrameFn fn) { return make_wait({Kind::step, owner->life(), std::move(fn)}); }
Wait each_frame(Owner* owner, FrameFn fn) { return make_wait({Kind::frame, owner->life(), std::move(fn)}); }
Wait each_beat(Owner* owner, FrameFn fn) {
    WaitEntry entry{Kind::frame, owner->life(), std::move(fn)};
    entry.on_beat = true;
    return make_wait(std::move(entry));
}
void set_slow_beat(bool slow) { list().slow_beat = slow; }

Soon::Soon(Owner* owner, Fn fn) : _wait(later(owner, std::move(fn))) { _wait.stop(); }
void Soon::ask() { _wait.start(); }

Wait animate(Owner* owner, Move move) { return animate(owner, std::vector<Move>{std::move(move)}); }

Wait animate(Owner* owner, std::vector<Move> moves, int rounds) {
    if (moves.empty()) return {};
    WaitEntry entry{Kind::animation, owner->life(), {}};
    entry.moves = std::move(moves);
    entry.rounds = rounds;
    entry.on_beat = rounds == 0;
    return make_wait(std::move(entry));
}

void slow_motion(float speed, int real_ms) {
    list().speed = speed;
    list().slow_until = now_us() + int64_t(real_ms) * 1000;
}

bool acts_by_itself() { return !list().asked(); }
ActsByItself::ActsByItself() : _before(std::exchange(list().by_itself, true)) {}
ActsByItself::~ActsByItself() { list().by_itself = _before; }

int64_t frame_number() { return list().number; }
void free_last(std::shared_ptr<void> object) { list().last.push_back(std::move(object)); }

AwaitedAnswer await_answer(Owner* owner) {
    AwaitedAnswer answer{
        make_wait({Kind::later, owner->life(), {}}), std::make_shared<WaitEntry>(WaitEntry{Kind::later, {}, {}})};
    if (!answer.handle.running()) return answer;   // the owner has gone, so nobody waits for the answer
    answer.entry = list().later.back();
    list().later.pop_back();
    return answer;
}
void give_answer(const std::shared_ptr<WaitEntry>& entry, Fn answer) {
    if (!entry->running) return;
    entry->call = call(std::move(answer));
    list().later.push_back(entry);
}

static Counter steps_time("steps"), callbacks_time("main");

void run_frame(const Stages& stages) {
    WaitList& all = list();
    const int64_t now = now_us(), passed = all.frame_us ? std::max<int64_t>(now - all.frame_us, 0) : 0;
    if (all.speed != 1 && now >= all.slow_until) all.speed = 1;
    const int64_t told = int64_t(double(passed) * double(all.speed));
    all.frame_us = now;
    all.game_us += told;
    run_jobs_between_frames();

    all.pressed_us = now;
    if (stages.input) stages.input();
    all.each(all.polls, [](WaitEntry& entry) { entry.call(0); });
    all.step_rest_us += told;
    for (int steps = 0; all.step_rest_us >= STEP_US && steps < MOST_STEPS; ++steps) {
        const Timed timed(steps_time);
        all.step_rest_us -= STEP_US;
        all.each(all.steps, [](WaitEntry& entry) { entry.call(1 / 60.f); });
    }
    all.step_rest_us = std::min(all.step_rest_us, STEP_US - 1);
    const std::optional<int64_t> beat = all.take_beat(told);
    {
        const Timed timed(callbacks_time);
        all.each(all.frames, [told, beat](WaitEntry& entry) {
            if (!entry.on_beat) entry.call(float(told) / 1e6f);
            else if (beat) entry.call(float(*beat) / 1e6f);
        });
    }
    all.each(all.waits, [&all, beat](WaitEntry& entry) {
        if (!entry.on_beat || beat) all.wake(entry);
    });

    if (stages.layout) stages.layout();
    collect_jobs();
    all.run_later(stages.layout);
    all.pressed_us = now;   // what tests do between frames counts as pressed by the player
    if (stages.draw) stages.draw();
    const auto last = std::move(all.last);
    all.last.clear();
    ++all.number;
    Counter::end_frame();
}

FakeTime::FakeTime() : _usual_us(STEP_US + 1) {
    held_time = {true, 1'000'000'000};
    list().frame_us = list().pressed_us = held_time.us;
    list().step_rest_us = 0;
    list().speed = 1;
}

FakeTime::~FakeTime() {
    held_time.held = false;
    list().frame_us = real_us();
}

void FakeTime::frame() { run({}); }

void FakeTime::run(const Stages& stages) {
    held_time.us += _length_us ? _length_us : _usual_us;
    run_frame(stages);
}

void FakeTime::advance_ms(int ms) {
    for (int64_t left = int64_t(ms) * 1000; left > 0; left -= _length_us) {
        _length_us = std::min(left, _usual_us);
        frame();
    }
    _length_us = 0;
}
