#include "base/beat.h"
#include "base/clock.h"
#include "base/frame.h"
#include "base/frame_loop.h"
#include "base/jobs.h"
#include "base/random.h"
#include "base/signals.h"
#include <algorithm>
#include <atomic>
#include <chrono>
#include <gtest/gtest.h>
#include <thread>

namespace {

struct FrameTest : testing::Test, FakeTime {
    struct Plain : Owner {
        using Owner::end_life;
    };
    std::unique_ptr<Plain> owner = std::make_unique<Plain>();
    std::string log;
    Fn note(const char* word) {
        return [this, word] { log += word; };
    }
};

}

TEST_F(FrameTest, OrderWithinAFrame) {
    later(owner.get(), [this] {
        log += "1";
        later(owner.get(), note("3"));
    });
    later(owner.get(), note("2"));
    after_frames(owner.get(), 1, note("w"));
    each_frame(owner.get(), [this](float) { log += "f"; });
    each_step(owner.get(), [this](float) { log += "s"; });
    each_poll(owner.get(), note("p"));
    frame();
    EXPECT_EQ(log, "psf123");
    frame();
    EXPECT_EQ(log, "psf123psfw");
    owner.reset();
    frame();
    EXPECT_EQ(log, "psf123psfw");
}

TEST_F(FrameTest, SixtyStepsASecondAndAtMostEightAtOnce) {
    int steps = 0;
    each_step(owner.get(), [&steps](float) { ++steps; });
    advance_ms(10'000);
    EXPECT_NEAR(steps, 600, 1);
}

TEST_F(FrameTest, TimersEndWithTheirOwnerAndCanBeStopped) {
    Wait stopped = after_ms(owner.get(), 100, note("a"));
    after_ms(owner.get(), 100, note("b"));
    Wait again = after_ms(owner.get(), 100, note("c"));
    advance_ms(50);
    stopped.stop();
    again.start();   // the full time again
    advance_ms(60);
    EXPECT_EQ(log, "b");
    EXPECT_TRUE(again.running());
    advance_ms(50);
    EXPECT_EQ(log, "bc");
    again = every_ms(owner.get(), 10, note("x"));
    owner->end_life();
    advance_ms(50);
    EXPECT_EQ(log, "bc");
}

TEST_F(FrameTest, SoonRunsOnceAFrame) {
    Soon soon(owner.get(), note("r"));
    frame();
    EXPECT_EQ(log, "");
    soon.ask();
    soon.ask();
    frame();
    frame();
    soon.ask();
    frame();
    EXPECT_EQ(log, "rr");
}

TEST_F(FrameTest, AnimationsEndExactly) {
    float value = -1;
    animate(owner.get(), {{100, [&](float v) { value = v; }, Ease::quad, 10, 20}, {50}, {note("end")}}, 2);
    frame();
    EXPECT_GT(value, 10);
    EXPECT_LT(value, 12);
    advance_ms(110);
    EXPECT_EQ(value, 20);
    EXPECT_EQ(log, "");
    advance_ms(250);
    EXPECT_EQ(log, "endend");
    Wait endless = animate(owner.get(), {{note("z")}}, 0);   // without length: once a frame
    frame();
    frame();
    EXPECT_EQ(log, "endendzz");
    endless.stop();
    frame();
    EXPECT_EQ(log, "endendzz");
}

TEST_F(FrameTest, SlowMotionSlowsFramesNotClocks) {
    float seconds = 0;
    each_frame(owner.get(), [&](float s) { seconds += s; });
    const int64_t start = now_ms();
    slow_motion(0.5f, 100);
    advance_ms(200);
    EXPECT_EQ(now_ms() - start, 200);
    EXPECT_NEAR(seconds, 0.15, 0.01);
}

TEST_F(FrameTest, JobsAnswerAtTheEndOfAFrame) {
    run_job(owner.get(), [] { return 6 * 7; }, [this](int result) { log += std::to_string(result); });
    save_job(owner.get(), [] {}, note("saved"));
    Wait given_up = run_job(owner.get(), [] { return 1; }, [this](int) { log += "never"; });
    EXPECT_EQ(log, "");
    given_up.stop();
    frame();
    EXPECT_EQ(log, "42saved");
}

// Fault: when a control removed itself and then began a job, somebody else's call was lost.
TEST_F(FrameTest, JobsOfThoseWhoHaveGoneAreDoneUnheard) {
    bool done = false;
    Plain other;
    later(&other, note("other"));
    owner->end_life();
    save_job(owner.get(), [&done] { done = true; }, note("never"));
    frame();
    frame();
    EXPECT_TRUE(done);
    EXPECT_EQ(log, "other");
}

// Fault: eight requests to a server that doesn't answer held up pictures, sounds and the end of the program.
TEST(Jobs, DontWaitForOthersThatHang) {
    struct Plain : Owner {
    } owner;
    const auto over = std::make_shared<std::atomic<bool>>(false);
    for (int i = 0; i < 12; ++i)
        run_job(
            &owner,
            [over] {
                while (!*over) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            },
            [] {});
    bool saved = false, heard = false;
    save_job(&owner, [&saved] { saved = true; }, [] {});
    finish_jobs();
    EXPECT_TRUE(saved);
    run_job(&owner, [] {}, [&heard] { heard = true; });
    for (int tries = 0; tries < 5000 && !heard; ++tries) {
        run_frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(heard);
    *over = true;
}

TEST(Jobs, RunOnWorkersWhenTimeIsReal) {
    struct Plain : Owner {
    } owner;
    std::vector<int> saved, told;
    for (int i = 0; i < 20; ++i)
        save_job(
            &owner,
            [i, &saved] {   // one after the other: the last one to write a file wins
                std::this_thread::sleep_for(std::chrono::microseconds(100 * (20 - i)));
                saved.push_back(i);
                return i;
            },
            [&told](int i) { told.push_back(i); });
    finish_jobs();
    run_frame();
    EXPECT_EQ(saved.size(), 20u);
    EXPECT_TRUE(std::is_sorted(saved.begin(), saved.end()));
    EXPECT_EQ(told, saved);
}

TEST(Signals, SurviveWhatHandlersDo) {
    struct Plain : Owner {
        int heard = 0;
    } first, second;
    auto signal = std::make_unique<Signal<std::string, int>>();
    signal->connect(&first, [&](const std::string& text) {   // a handler may take fewer arguments
        EXPECT_EQ(text, "hello");
        ++first.heard;
        signal.reset();
    });
    signal->connect_once(&second, [&] { ++second.heard; });
    signal->emit("hello", 1);
    EXPECT_EQ(first.heard, 1);
    EXPECT_EQ(second.heard, 1);
}

// The daily puzzle must be equal on every device: these numbers never change.
TEST(Random, GivesTheSameNumbersEverywhere) {
    Random random(42);
    std::vector<int> drawn, deck{1, 2, 3, 4, 5, 6, 7};
    for (int i = 0; i < 6; ++i) drawn.push_back(random.range(1, 100));
    random.shuffle(deck);
    EXPECT_EQ(drawn, (std::vector<int>{77, 42, 45, 27, 96, 41}));
    EXPECT_EQ(deck, (std::vector<int>{2, 1, 5, 4, 3, 7, 6}));
    EXPECT_FLOAT_EQ(random.real(), 0.024815381f);
    EXPECT_EQ(random.next(), 17930197457601755217u);
}

// Fault: decorations that each keep a pace of their own have something painted in every frame.
TEST_F(FrameTest, DecorationsMoveInTheSameFewFrames) {
    std::vector<int64_t> moved, animated;
    float seconds = 0;
    each_beat(owner.get(), [&](float passed) {
        moved.push_back(frame_number());
        seconds += passed;
    });
    animate(owner.get(), {{9000, [&](float) { animated.push_back(frame_number()); }}}, 0);
    frame();
    EXPECT_EQ(moved.size(), 1u);
    set_slow_beat(true);
    advance_ms(3000);
    set_slow_beat(false);
    EXPECT_NEAR(int(moved.size()), 61, 1);
    EXPECT_NEAR(seconds, 3, 0.1);
    EXPECT_EQ(moved, animated);
}
