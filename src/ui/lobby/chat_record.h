// The lines of the room's chat, those from before the player came included: enough to draw all of them again. Texts and
// names are raw.
#pragma once
#include "base/format.h"
#include "net/protocol_chat.h"
#include "ui/lobby/poll.h"
#include <deque>
#include <map>
#include <vector>

enum class Tone { info, good, warn, err, join, leave };

struct ChatEntry {
    enum Kind { line, action, sticker, system, poll } kind = line;
    int slot = 0;         // 0 the server, below 0 somebody who watches
    std::string nick{};   // at that time; the seat may have another player by now
    std::string text{};
    std::string key{};   // names the line for reactions; actions have none
    double time = 0;     // Unix seconds
    Quote quote{};       // the line that this one answers; no author: none
    Markup words{};      // of a system line
    Tone tone = Tone::info;
    Poll votes{};
    int id = 0;       // the server's number of a line from before the player came; 0: a later line
    int avatar = 0;   // saved with lines that have an id
};

using Protocol::holds_password;
// A command with words for one player or the staff, which the room's chat must not show
bool is_for_one(std::string_view typed);

class ChatRecord {
public:
    static constexpr size_t PL_HISTORY_MAX = 200, SNAPSHOT_MAX = 500;
    static constexpr size_t MOST_SAID = 20'000;   // different lines that are counted

    void add(ChatEntry);
    // The key of a new line: its seat, its hash, and how many equal lines that seat had before
    std::string next_key(int slot, const std::string& text);
    // The key that we have for a line which the player `who` names. Every client counts equal lines from its own arrival,
    // so its count is moved by those from before; a count that is too high means the newest equal line.
    std::string key_for(int who, int slot, int hash, int occurrence) const;
    void arrived(int seat) { _since[seat] = _count; }
    bool update(const Poll&);   // false: not known yet
    // Removes a line that a moderator deleted, by the server's id and by seat and hash; false: there was none
    bool remove(int id, int slot, int hash);
    void end_history();     // the server has sent all of it
    void clear();           // the lines; equal ones are counted on
    bool has(char) const;   // in any line

    bool receiving = false;           // the server is sending the history
    std::deque<ChatEntry> snapshot;   // the history: lines from before the player came, oldest first
    std::deque<ChatEntry> entries;    // later lines, oldest first

private:
    std::map<std::pair<int, int>, std::vector<int>> _said;   // numbers of all lines, by seat and hash
    std::map<int, int> _since;   // by seat: the number of the next line when its player came
    int _count = 0;
};
