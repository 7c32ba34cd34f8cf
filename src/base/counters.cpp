#include "base/counters.h"
#include "base/clock.h"
#include "base/frame_internal.h"

namespace {

std::vector<Counter*>& counters() {
    // Made at first use, since counters of other files may be made before this file's globals
    static std::vector<Counter*> all;
    return all;
}

}

Counter::Counter(const char* name) : _name(name) { counters().push_back(this); }
void Counter::add(int64_t by) { _now += by; }
int64_t Counter::last() const { return _last; }
const char* Counter::name() const { return _name; }
const std::vector<Counter*>& Counter::all() { return counters(); }

int64_t Counter::last_of(std::string_view name) {
    for (const Counter* counter : counters())
        if (name == counter->name()) return counter->last();
    return 0;
}

void Counter::end_frame() {
    for (Counter* counter : counters()) {
        counter->_last = counter->_now;
        counter->_now = 0;
    }
}

Timed::Timed(Counter& counter) : _counter(counter), _start(real_us()) {}
Timed::~Timed() { _counter.add(real_us() - _start); }
