// Emoji under chat lines: who has chosen which, and the chips that show them. A key identifies a line: "3:51234:0" is
// made of seat, hash and occurrence; "h:17" has the server's number, for a line from before the player came.
#pragma once
#include "base/signals.h"
#include "platform/controls/controls.h"
#include <deque>
#include <map>
#include <unordered_map>

struct ReactionChip {
    int emoji, count;
    bool own;
};
class ReactionBar : public Flow {   // the chips under a line; hidden while there are none
public:
    ReactionBar();
    void show(const std::vector<ReactionChip>&, bool moves);   // moves: new chips jump for a moment
    Signal<int> chosen;

private:
    std::map<int, int> _counts;
};
std::string reaction_emoji(int index);   // "?" for an emoji that this version doesn't know

class Reactions : public Owner {
public:
    // of_room: listens to the server's reactions. A private conversation calls set() instead
    explicit Reactions(bool of_room = true);
    void attach(ReactionBar&, const std::string& key);   // updates this bar with the line's reactions
    // Whether the player can react to a line: only if the line has the same key for others
    virtual bool possible(const std::string& key) const;
    void toggle(const std::string& key, int emoji);   // adds or takes back the player's own reaction
    void set(const std::string& key, int emoji, const std::string& who, bool on);
    void clear();
    void forget_history();
    size_t size() const { return _chosen.size(); }
    Signal<std::string> chosen_by_player;   // the line's key

protected:
    virtual std::string own_name(const std::string& key) const;
    virtual void send(const std::string& key, int emoji, bool on) const;
    bool knows(const std::string& key) const { return _bars.contains(key); }

private:
    // Limits, since other players may send any number of reactions
    static constexpr size_t MOST_LINES = 2000, MOST_EMOJI = 20;
    // An emoji under a line. who: players by seat, or by nick
    struct Emoji {
        int index;
        std::vector<std::string> who;
    };
    // null: nobody has chosen this emoji, or there are too many already
    std::vector<std::string>* _who(const std::string& key, int emoji, bool make);
    void _on_list(int id, int emoji, const std::vector<std::string>& nicks);
    void _refresh(const std::string& key);
    void _show(ReactionBar&, const std::string& key, bool moves) const;

    std::unordered_map<std::string, std::vector<Emoji>> _chosen;
    std::deque<std::string> _order;   // all keys, oldest first
    std::unordered_map<std::string, std::vector<Weak<ReactionBar>>> _bars;
};
