// While the server looks for somebody else: a small dialog that says what will happen, and when a CPU fighter takes the
// place. In the arcade shell it shows with the room's page alone, and the player may hide it; the shell's bar has it
// meanwhile.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include <optional>
#include <string>

class Dialog;
class MainScreen;

class MatchWait : public Owner {
public:
    struct Waiting {
        std::string room{};
        int64_t since_ms = 0, until_ms = -1;   // until: then a CPU fighter comes; -1: none does
        bool operator==(const Waiting&) const = default;
    };

    explicit MatchWait(MainScreen&);
    const std::optional<Waiting>& now() const { return _now; }
    Signal<> changed;
    void show();     // again, after the player has hidden it
    void cancel();   // he is no longer ready

private:
    void _hear(bool on, int seconds, const std::string& room);
    void _end();
    void _sync(), _open();
    std::string _left() const;   // until the CPU fighter comes

    MainScreen& _main;
    std::optional<Waiting> _now;
    bool _hidden = false;
    Weak<Dialog> _dialog;
};
