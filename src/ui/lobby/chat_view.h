// The partyline: what was said in the room, as rows or as a classic log, with its record, unread rows and reactions.
// Texts are raw, as the server sent them; markup is made here.
#pragma once
#include "base/signals.h"
#include "base/text.h"
#include "platform/controls/control.h"

class MainScreen;
enum class Tone { info, good, warn, err, join, leave };

class ChatView : public Owner {
public:
    explicit ChatView(MainScreen&);
    void build(Control& holder);                   // the rows; anew with each rebuild of the screens

    void say(const Markup& line, Tone = Tone::info);               // from the system
    void post(int slot, const std::string& raw, bool action, bool own = false);
    void submit(const std::string& typed);         // what the player wrote: a command, or a line for the room
    void clear();                                  // the record too
    void replay();                                 // all rows anew, after a change of style, size or language

    std::vector<std::pair<std::string, size_t>> sizes() const;    // of its lists, for the memory log
    static std::string key_of(const std::string& nick);           // equal for the same person
    bool is_muted(const std::string& nick) const;
    void set_muted(const std::string& nick, bool);

private:
    MainScreen& _main;
};
