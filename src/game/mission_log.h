// "palisar-log.csv" in the player's Downloads folder: a line for each mission that ended or was left, for players who
// like tables.
#pragma once
#include <string>
#include <string_view>

class Runner;

namespace MissionLog {

extern const std::string_view HEAD;                                            // the names of the 43 columns
std::string line(std::string_view result, const Runner&, std::string build);   // result: "won", "failed" or "quit"
void write(const std::string& line);                                           // into the first folder that takes it

}
