// What the files of this folder share: the clock that tests stop, and how jobs and frames meet.
#pragma once
#include "base/frame.h"

struct HeldTime {   // while held, time moves only by hand
    bool held = false;
    int64_t us = 0;
};
extern HeldTime held_time;
int64_t real_us();   // the machine's clock, also while time is held

// frame.cpp: brings a job's answer at the end of the frame in which the job is done, unless the handle was stopped.
struct AwaitedAnswer {
    Wait handle;
    std::shared_ptr<WaitEntry> entry;
};
AwaitedAnswer await_answer(Owner*);
void give_answer(const std::shared_ptr<WaitEntry>&, Fn answer);

// jobs.cpp: each frame calls both.
void run_jobs_between_frames();   // where there are no threads
void collect_jobs();
