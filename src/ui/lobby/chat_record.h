// What was said in the room since we came, and before: enough to draw all of it again. Texts and names are raw.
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
    std::string nick{};   // as it was then: the seat may be another's by now
    std::string text{};
    std::string key{};   // for reactions; none: an action
    double time = 0;     // Unix seconds
    Quote quote{};       // what it answers; no author: nothing
    Markup words{};      // of a system line
    Tone tone = Tone::info;
    Poll votes{};
    int id = 0;       // the server's, of lines from before we came; 0: said since
    int avatar = 0;   // saved with those
};

using Protocol::holds_password;
// A command that tells one player or the staff something: the room doesn't show it
bool is_for_one(std::string_view typed);

class ChatRecord {
public:
    static constexpr size_t PL_HISTORY_MAX = 200, SNAPSHOT_MAX = 500;

    void add(ChatEntry);
    // Names the line: seat, hash, how many equal ones he said before
    std::string next_key(int slot, const std::string& text);
    // Each player counts from his own arrival. `who` means this line of ours; the newest equal one where his count
    // tells of more.
    std::string key_for(int who, int slot, int hash, int occurrence) const;
    void arrived(int seat) { _since[seat] = _count; }
    bool update(const Poll&);   // false: not known yet
    // Of a line that a moderator deleted, here and there; false: it is nowhere
    bool remove(int id, int slot, int hash);
    void end_history();     // all of it has come
    void clear();           // the counts go on
    bool has(char) const;   // somebody wrote it

    bool receiving = false;           // the server is sending what was said before
    std::deque<ChatEntry> snapshot;   // that; oldest first, as the other
    std::deque<ChatEntry> entries;    // said since

private:
    std::map<std::pair<int, int>, std::vector<int>> _said;   // numbers of all lines, by seat and hash
    std::map<int, int> _since;   // by seat: the number of the next line when its player came
    int _count = 0;
};
