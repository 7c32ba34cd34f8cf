// High scores of the solo mode that is played, kept in the settings. Each designed map has scores of its own.
#pragma once
#include "base/value.h"
#include <string>

class GameRules;

class HighScores {
public:
    explicit HighScores(GameRules& game) : _game(game) {}
    List all() const;         // the best ones first, each with name and score
    bool qualifies() const;   // does the present score belong among them?
    // before: the name under which the present score stands already; the new one takes its place
    void record(const std::string& name, const std::string& before = {});

private:
    GameRules& _game;

    std::string _key() const;
};
