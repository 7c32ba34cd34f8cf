// Challenges to a match of the fighting mode, on native servers: sends the player's own and answers those of others.
// All end with the connection, and when a local game starts.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include <string>

class MainScreen;

class Challenges : public Owner {
public:
    // rest: time after a refusal in which further challengers get the answer "busy"
    static constexpr int CHAL_ANSWER_S = 30, REST_MS = 8000;
    explicit Challenges(MainScreen&);

    bool can_challenge(const std::string& nick) const;
    void challenge(const std::string& nick);   // a notice tells the other player's answer

    const std::string& from() const { return _theirs.from; }   // the challenger who waits for an answer; empty: nobody
    int seconds_left() const;
    void answer(bool accept, const std::string& reason = {});
    Signal<> asked, closed;   // a prompt opens and closes

    static std::string reply_text(const std::string& state, const std::string& nick);

private:
    void _on_reply(const std::string& nick, const std::string& state);
    void _on_challenge(const std::string& nick);
    void _to_room();
    MainScreen& _main;
    struct Theirs {   // a challenge that the player hasn't answered
        std::string from{};
        int64_t due_ms = 0;
        Wait countdown{};
    } _theirs;
    int64_t _rest_until_ms = 0;   // else a server could challenge without end, and the player could never leave it
    Wait _no_answer;              // ends the player's own challenge if nobody answers
};
