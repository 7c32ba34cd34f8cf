// The lines of the room's chat, with all that is needed to draw them again. Also has lines from before the player came.
// Texts and names are raw.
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
    int slot = 0;         // 0: the server; below 0: a watcher
    std::string nick{};   // the speaker's nick at that time; the seat may have another player now
    std::string text{};
    std::string key{};   // identifies the line for reactions; actions have no key
    double time = 0;     // Unix seconds
    Quote quote{};       // the line that this one answers; without an author: none
    Markup words{};      // text of a system line
    Tone tone = Tone::info;
    Poll votes{};
    int id = 0;       // the server's number for a line from before the player came; 0: a later line
    int avatar = 0;   // the speaker's portrait, stored by the server with lines that have an id
};

using Protocol::holds_password;
// True for a command whose text is meant for one player or the staff, so the room's chat must not show it
bool is_for_one(std::string_view typed);

class ChatRecord {
public:
    static constexpr size_t PL_HISTORY_MAX = 200, SNAPSHOT_MAX = 500;
    static constexpr size_t MOST_SAID = 20'000;   // most different lines that are counted

    void add(ChatEntry);
    // The key of a new line: its seat, its hash, and how many equal lines this seat has said before
    std::string next_key(int slot, const std::string& text);
    // Our key for a line to which the player `who` refers. Each client counts equal lines from its own arrival, so the
    // lines from before are added to its count. A count that is too high means the newest equal line.
    std::string key_for(int who, int slot, int hash, int occurrence) const;
    void arrived(int seat) { _since[seat] = _count; }
    bool update(const Poll&);   // false: the poll isn't known yet
    // Removes a line that a moderator has deleted, found by the server's id or by seat and hash; false: not found
    bool remove(int id, int slot, int hash);
    void end_history();     // to be called when the server has sent the whole history
    void clear();           // removes the lines, but goes on counting equal ones
    bool has(char) const;   // true: a line has this character

    bool receiving = false;           // the server is sending the history
    std::deque<ChatEntry> snapshot;   // the history: lines from before the player came, oldest first
    std::deque<ChatEntry> entries;    // later lines, oldest first

private:
    std::map<std::pair<int, int>, std::vector<int>> _said;   // the running numbers of all lines, by seat and hash
    std::map<int, int> _since;                               // by seat: the running number at which its player came
    int _count = 0;
};
