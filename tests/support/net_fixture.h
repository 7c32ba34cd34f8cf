// Network tests: the game's clock is held, the sockets are real and on the loopback address.
#pragma once
#include "base/frame.h"
#include "base/frame_loop.h"
#include "core/cosmetics.h"
#include "core/settings.h"
#include "net/net.h"
#include "support/scratch_folder.h"
#include <gtest/gtest.h>
#include <thread>

// Runs frames until something has happened; even here the system takes its time to move bytes.
template <class F> bool frames_until(FakeTime& game, F happened) {
    for (int i = 0; i < 2000; ++i) {
        if (happened()) return true;
        game.frame();
        std::this_thread::sleep_for(std::chrono::microseconds(i < 100 ? 50 : 1000));
    }
    return happened();
}

class NetTest : public testing::Test, public FakeTime {
protected:
    NetTest() {
        Settings.start();
        Cosmetics.start();
    }
    ~NetTest() override {
        Cosmetics.stop();
        Settings.stop();
    }

    template <class F> bool frames_until(F happened) { return ::frames_until(*this, happened); }
    void settle() {   // long enough for every line to arrive
        for (int i = 0; i < 20; ++i) {
            frame();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
    }

    ScratchFolder folder;
};
