// "DID YOU KNOW?": short hints that fit the player's device and menus, one at a time, each time the next one.
#pragma once
#include "base/frame.h"
#include "base/format.h"
#include <functional>

class MainScreen;

class Tips : public Owner {
public:
    struct Context {
        // A phone or tablet; a controller is there; the arcade shell is the front-end
        bool touch = false, pad = false, shell = true;
        // As rich text
        std::function<std::string(std::string_view action)> key = [](std::string_view action) {
            return std::string(action);
        };
    };
    static std::vector<Markup> build(const Context&);   // without hints on what the browser build lacks

    explicit Tips(MainScreen&);
    void show();
    void show_at_start();   // soon, unless something else is open by then

private:
    MainScreen& _main;
};
