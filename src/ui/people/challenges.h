// Challenges to a match of the fighting mode, on native servers: ours with what becomes of them, and those that reach
// us. All of it ends with the connection and at a local start.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include <string>

class MainScreen;

class Challenges : public Owner {
public:
    static constexpr int CHAL_ANSWER_S = 30;
    explicit Challenges(MainScreen&);

    bool can_challenge(const std::string& nick) const;
    void challenge(const std::string& nick);   // the server says what came of it

    const std::string& from() const { return _from; }   // who waits for our answer; empty: nobody
    int seconds_left() const;
    void answer(bool accept, const std::string& reason = {});
    Signal<> asked, closed;   // a prompt opens and closes

    static std::string reply_text(const std::string& state, const std::string& nick);

private:
    void _on_reply(const std::string& nick, const std::string& state);
    void _on_challenge(const std::string& nick);
    void _to_room();
    MainScreen& _main;
    std::string _from;
    int64_t _due_ms = 0;
    Wait _no_answer, _countdown;   // to ours; of theirs
};
