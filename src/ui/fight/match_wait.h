// The small dialog that shows while the server looks for an opponent. It says what will happen, and when a CPU fighter
// takes the opponent's place. In the arcade shell only the room's page shows the dialog. A player may hide it; the bar of
// the shell then says that the search goes on.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include <array>
#include <optional>
#include <string>

class Dialog;
class MainScreen;

class MatchWait : public Owner {
public:
    struct Waiting {
        std::string room{};
        int64_t since_ms = 0, until_ms = -1;   // until: when a CPU fighter comes; -1: none does
        bool operator==(const Waiting&) const = default;
    };

    explicit MatchWait(MainScreen&);
    const std::optional<Waiting>& now() const { return _now; }
    Signal<> changed;
    void show();     // again, after the player has hidden it
    void cancel();   // the player is no longer ready

private:
    void _hear(bool on, int seconds, const std::string& room);
    void _end();
    void _sync(), _open();
    std::string _left() const;   // time until the CPU fighter comes

    MainScreen& _main;
    std::optional<Waiting> _now;
    bool _hidden = false, _restless = false;        // restless: the server begins one wait after the other
    std::array<std::optional<int64_t>, 3> _begun;   // when the last three waits began, since the player cancelled one
    Weak<Dialog> _dialog;
};
