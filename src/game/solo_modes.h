// The solo modes. Each is one row of the table in solo_modes.cpp: what screens say about the mode, how a challenge to a
// friend names it, and what happens in a round of it. The rules call a row's functions at fixed points of the round; a
// function that a row leaves out does nothing.
#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class GameRules;

// How far a race is: so many of its lines, pieces or 4Trises; `of` is 0 where there is no goal
struct SoloGoal {
    int done = 0, of = 0;
};

struct SoloMode {
    std::string_view id{}, label{};
    bool lower = false;   // less is better: the score is a time in ms
    std::string_view unit{}, desc{};
    std::string_view code{}, claim{};   // of a challenge, in links and in words; empty: none
    bool classic_turns = false;         // classic rotation, whatever the player has chosen

    void (*set_rules)(GameRules&) = nothing;   // before the first piece is dealt
    void (*lay_board)(GameRules&) = nothing;   // what lies there when the round begins
    void (*step)(GameRules&, int64_t now) = nothing;
    void (*cleared)(GameRules&, int count, const std::vector<int>& rows) = nothing;   // points and goals
    void (*after_clear)(GameRules&, int count) = nothing;                             // once screens know of the clear
    void (*rows_sent)(GameRules&, int rows) = nothing;   // rows that this clear would send to others
    void (*locked)(GameRules&) = nothing;                // the end of a lock
    void (*died)(GameRules&) = nothing;                  // sets the final score
    SoloGoal (*goal)(const GameRules&) = [](const GameRules&) { return SoloGoal(); };
    // For the score panel
    std::string (*clock)(const GameRules&) = [](const GameRules&) { return std::string(); };

private:
    template <class... A> static void nothing(A...) {}
};

extern const std::span<const SoloMode> SOLO_MODES;     // in the order in which screens show them
const SoloMode* find_solo_mode(std::string_view id);   // null: there is none of that name
