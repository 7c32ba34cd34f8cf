#include "base/jobs.h"
#include "base/frame_internal.h"
#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace {

constexpr int USUAL_THREADS = 8, MOST_THREADS = 40;
constexpr int64_t FRAME_SHARE_US = 4000, NO_LIMIT_US = int64_t(1) << 50;
// When no job has begun for so long, all threads wait, as for a network that doesn't answer. Then another one starts.
constexpr int64_t STUCK_US = 100'000;

struct Job {
    std::function<Fn()> work;
    std::shared_ptr<WaitEntry> answer;   // stopping its handle stops the answer, not the work
    bool saves;
};

struct Workers {
    std::mutex lock;
    std::condition_variable changed;
    std::deque<Job> waiting;
    std::vector<std::pair<std::shared_ptr<WaitEntry>, Fn>> done;
    int idle = 0, threads = 0, saving = 0;

    int64_t last_begun = 0;   // when a job last began
    bool writing = false;     // a save_job runs; they run one by one, so that the last one to write a file wins

    std::deque<Job>::iterator next() {
        return std::find_if(waiting.begin(), waiting.end(), [this](const Job& job) { return !job.saves || !writing; });
    }
    void run() {
        std::unique_lock guard(lock);
        while (true) {
            ++idle;
            changed.wait(guard, [this] { return next() != waiting.end(); });
            --idle;
            run_one(guard, next());
        }
    }
    // Unlocks while the job runs
    void run_one(std::unique_lock<std::mutex>& guard, std::deque<Job>::iterator which) {
        Job job = std::move(*which);
        waiting.erase(which);
        last_begun = real_us();
        if (job.saves) writing = true;
        guard.unlock();
        Fn answer = job.work();
        job.work = nullptr;   // frees what the job held before anybody waits for the lock
        guard.lock();
        done.emplace_back(std::move(job.answer), std::move(answer));
        saving -= job.saves;
        if (job.saves) writing = false;
        changed.notify_all();
    }
    void add_thread() {
        ++threads;
        std::thread([this] { run(); }).detach();
    }
};

Workers& workers() {
    static Workers& all = *new Workers;   // its threads may outlive main()
    return all;
}

void run_held_jobs(int64_t longest_us) {
    Workers& all = workers();
    std::unique_lock guard(all.lock);
    const int64_t until = real_us() + longest_us;
    for (size_t left = all.waiting.size(); left > 0 && !all.waiting.empty() && real_us() < until; --left)
        all.run_one(guard, all.waiting.begin());
}

bool without_threads() {
#ifdef __EMSCRIPTEN__
    return true;
#else
    return held_time.held;
#endif
}

}

void run_jobs_between_frames() {
    // A browser draws between frames, so jobs may take only a part of that time
    if (without_threads()) run_held_jobs(held_time.held ? NO_LIMIT_US : FRAME_SHARE_US);
}

void collect_jobs() {
    std::vector<std::pair<std::shared_ptr<WaitEntry>, Fn>> done;
    {
        Workers& all = workers();
        const std::lock_guard guard(all.lock);
        done.swap(all.done);
        const bool stuck = all.next() != all.waiting.end() && all.idle == 0 && real_us() - all.last_begun > STUCK_US;
        if (stuck && all.threads < MOST_THREADS && !without_threads()) all.add_thread();
    }
    for (auto& [entry, answer] : done) give_answer(entry, std::move(answer));
}

Wait start_job(Owner* owner, std::function<Fn()> job, bool finish_before_exit) {
    AwaitedAnswer answer = await_answer(owner);
    Workers& all = workers();
    const std::lock_guard guard(all.lock);
    all.waiting.push_back({std::move(job), std::move(answer.entry), finish_before_exit});
    all.saving += finish_before_exit;
    if (without_threads()) return std::move(answer.handle);
    if (all.idle == 0 && all.threads < USUAL_THREADS) all.add_thread();
    all.changed.notify_one();
    return std::move(answer.handle);
}

void finish_jobs() {
    if (without_threads()) return run_held_jobs(NO_LIMIT_US);
    Workers& all = workers();
    std::unique_lock guard(all.lock);
    while (all.saving > 0) {
        const auto next =
            std::find_if(all.waiting.begin(), all.waiting.end(), [](const Job& job) { return job.saves; });
        if (all.writing || next == all.waiting.end()) all.changed.wait(guard);   // a worker is saving
        else all.run_one(guard, next);   // here, since the workers may be busy for long
    }
}
