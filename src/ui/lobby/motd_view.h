// Shows a server's message of the day with headings, paragraphs, rooms to join and commands. Servers write plain lines:
//   == Welcome ==   -- Tonight --   /join #duel - one against one   /help  /rules  /who
#pragma once
#include <string>
#include <vector>

class Dialog;
class MainScreen;

struct MotdBlock {
    enum Kind { title, section, text, join, commands, gap } kind = gap;
    // By kind: the heading, the paragraph's raw lines, the room's description, or the commands
    std::vector<std::string> words{};
    std::string room{};   // "#duel"
};
std::vector<MotdBlock> read_motd(const std::vector<std::string>& raw);
void fill_with_motd(Dialog&, MainScreen&, const std::vector<std::string>& raw);
