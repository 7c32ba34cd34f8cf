// The option model behind every settings screen: keys, their effects, lists and previews. A change acts at once and is
// saved; what a slider changes, half a second after its last move.
#pragma once
#include "base/signals.h"
#include "base/value.h"

class MainScreen;

class ShellOptions : public Owner {
public:
    explicit ShellOptions(MainScreen&);
    void set(const std::string& key, const Value&);
    Map snapshot() const;
    void flush();                                  // what waits to be saved is saved now
    Signal<std::string> changed;                   // key

private:
    MainScreen& _main;
};
