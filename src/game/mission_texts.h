// What players read about a mission: what it asks, how its kind plays, what the enemy does and the squad can do, and
// how it stands. All numbers come from the finished record, so they are those that the mission is played with.
#pragma once
#include "base/format.h"
#include "game/mission_record.h"

class Runner;

namespace MissionTexts {

using Lines = std::vector<Markup>;

// Said by the squad
Markup mission_speech(const MissionRecord& mission);
Markup intel_speech(const MissionRecord& mission);
// picking: the player still puts the team together
Markup member_speech(const std::string& who, const MissionRecord& mission, bool picking = false);

std::string swap_sign();   // the key or the pad's buttons that change who is on point; empty: a button on the screen

// The rules, a line each
Lines mission_lines(const MissionRecord& mission);
Lines basics_lines();
Lines squad_lines(const MissionRecord& mission, const std::vector<std::string>& squad);
Lines member_card(const std::string& who, std::string_view kind);

// id: whose portrait
struct Intel {
    std::string id, name;
    std::vector<std::string> stats;
    std::string tip;
};
Intel intel_of(const MissionRecord& mission);
Markup colorize(const std::string& line);   // gives colours to the line's label and numbers

// What a villain's trick does to the player; empty for an unknown one
const char* trick_text(std::string_view effect);

// How a part of a mission stands, while it runs and at its end
struct Objective {
    enum State { open, ok, lost };
    std::string title, detail;
    State state = open;
};
std::vector<Objective> objectives(const Runner&);   // the mission, nobody down, the bonus
std::string fail_reason(const Runner&);

Markup keyword(const std::string&);   // marks a term of the game
}
