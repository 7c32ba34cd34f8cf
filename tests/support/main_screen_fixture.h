// The whole game in a window without display, steered as players steer it: by keys, pad, pointer and touch.
#pragma once
#include "app/services.h"
#include "base/log.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/controls/controls.h"
#include "platform/system/headless.h"
#include "support/scratch_folder.h"
#include "support/settled.h"
#include "ui/frame/main_screen.h"
#include <gtest/gtest.h>
#include <chrono>
#include <thread>

struct MainScreenTest : testing::Test, Headless {
    struct Ear : Owner {
        using Owner::end_life;
    } ear;                  // for listening to signals
    ScratchFolder folder;   // the player's folder; empty: the very first start
    std::unique_ptr<Services> services;
    MainScreen* main = nullptr;
    bool shell = false;     // true: the arcade shell, false: the classic menus
    bool greeted = false;   // true: the game shows what it greets players with
    int warnings = log_warnings();

    ~MainScreenTest() override {
        ear.end_life();   // what the signals would write into is gone by now
        close();
        EXPECT_EQ(log_warnings(), warnings);
    }
    void open() {   // after settings that a test wants to find
        if (!services) services = std::make_unique<Services>();
        Settings->shell_ui = shell;
        if (!greeted) settle_in();
        main = &scene.root().add<MainScreen>();
        main->start();
        frame();
        frame();
    }
    void close() {
        scene.root().clear();
        frame();
        main = nullptr;
        services.reset();
    }

    // What the player sees. find_text() gives the last button, label or text with these words, so the topmost one
    static Control* find_text(std::string_view words) {
        Control* found = nullptr;
        scene.root().walk([&](Control& control) {
            if (!control.visible()) return false;
            std::string text;
            if (auto* label = dynamic_cast<Label*>(&control)) text = label->text();
            else if (auto* button = dynamic_cast<Button*>(&control)) text = button->text();
            else if (auto* rich = dynamic_cast<RichText*>(&control)) text = rich->text();
            if (text.find(words) != std::string::npos) found = &control;
            return true;
        });
        return found;
    }
    static bool says(std::string_view words) { return find_text(words); }
    template <class T> static T* part() {   // the first visible control of that kind
        T* found = nullptr;
        scene.root().walk([&found](Control& control) {
            if (!found && control.visible()) found = dynamic_cast<T*>(&control);
            return !found && control.visible();
        });
        return found;
    }

    // What the player does
    void click_text(std::string_view words) {
        Control* const at = find_text(words);
        ASSERT_TRUE(at) << "nothing on the screen says: " << words;
        click(*at);
        frame();
    }
    // Steers to the words by keys or pad, then presses "ui_accept"
    void steer_to_text(std::string_view words, std::string_view way = "ui_down") {
        for (int steps = 0; steps < 60; ++steps) {
            Control* const at = find_text(words);
            if (at && scene.focus() && (at == scene.focus() || scene.focus()->contains(at))) return;
            press(way);
            frame();
        }
        FAIL() << "no way leads to: " << words;
    }
    // Waits in real time, too, as other programs and sockets need it
    template <class F> bool wait_until(F done, int most_frames = 3000) {
        for (int frames = 0; !done() && frames < most_frames; ++frames) {
            frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return done();
    }
    bool wait_for(std::string_view words) {
        return wait_until([words] { return says(words); });
    }
};
