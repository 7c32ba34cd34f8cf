// Friends: who they are, who of them is here, and their window.
#pragma once
#include "base/signals.h"
#include <string>

class MainScreen;

class Friends : public Owner {
public:
    explicit Friends(MainScreen&);
    bool has(const std::string& nick) const;
    void set(const std::string& nick, bool);
    void open();
    Signal<> changed;

private:
    MainScreen& _main;
};
