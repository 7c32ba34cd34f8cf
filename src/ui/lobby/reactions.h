// Emoji under chat lines: who chose which, and the chips that show it. A line is known by its key: "3:51234:0" for
// seat, hash and occurrence, "h:17" for the server's number of a line from before we came.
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
class ReactionBar : public Flow {   // the chips under a line; hidden while it has none
public:
    ReactionBar();
    void show(const std::vector<ReactionChip>&, bool moves);   // moves: new chips jump
    Signal<int> chosen;

private:
    std::map<int, int> _counts;
};
std::string reaction_emoji(int index);   // "?" for one of a newer program

class Reactions : public Owner {
public:
    // of_room: hears the server's reactions; a conversation hands over its own
    explicit Reactions(bool of_room = true);
    void attach(ReactionBar&, const std::string& key);   // keeps the bar up to date
    // Whether the player may react to a line: others must know it by the same key
    virtual bool possible(const std::string& key) const;
    void toggle(const std::string& key, int emoji);   // adds or takes back the player's own reaction
    void set(const std::string& key, int emoji, const std::string& who, bool on);
    void clear();
    void forget_history();
    size_t size() const { return _chosen.size(); }
    Signal<std::string> chosen_by_player;   // the key

protected:
    virtual std::string own_name(const std::string& key) const;
    virtual void send(const std::string& key, int emoji, bool on) const;
    bool knows(const std::string& key) const { return _bars.contains(key); }

private:
    static constexpr size_t MOST_LINES = 2000, MOST_EMOJI = 20;   // players may send more
    // who: seats as numbers, or nicks
    struct Emoji {
        int index;
        std::vector<std::string> who;
    };
    std::vector<std::string>* _who(const std::string& key, int emoji, bool make);   // null: nobody, or too many
    void _on_list(int id, int emoji, const std::vector<std::string>& nicks);
    void _refresh(const std::string& key);
    void _show(ReactionBar&, const std::string& key, bool moves) const;

    std::unordered_map<std::string, std::vector<Emoji>> _chosen;
    std::deque<std::string> _order;   // of the keys, oldest first
    std::unordered_map<std::string, std::vector<Weak<ReactionBar>>> _bars;
};
