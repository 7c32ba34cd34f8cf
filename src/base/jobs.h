// Work that must not hold up a frame. A worker gets copies; the result comes back at the end of a frame.
#pragma once
#include "base/frame.h"
#include <type_traits>

// run_job(this, work, done): a worker runs work() on copies; done(result) follows at the end of a frame. The browser
// has no workers: there, jobs run between frames. The program's exit waits for each save_job, but for no run_job.
Wait start_job(Owner*, std::function<Fn()> job, bool finish_before_exit);
template <class Work, class Done> std::function<Fn()> make_job(Work work, Done done) {
    return [work, done]() -> Fn {
        if constexpr (std::is_void_v<std::invoke_result_t<const Work&>>) {
            work();
            return done;
        } else return [done, result = work()] { done(result); };
    };
}
template <class Work, class Done> Wait run_job(Owner* owner, Work work, Done done) {
    return start_job(owner, make_job(work, done), false);
}
template <class Work, class Done> Wait save_job(Owner* owner, Work work, Done done) {
    return start_job(owner, make_job(work, done), true);
}
void finish_jobs();   // called before the program ends: waits for all that save_job() began
