// A file of the player that several running games read and write, such as the settings.
// Saving goes on in the background, one program after the other, and merges what this game changed with what the others
// saved. What failed is tried again, at the end too. A file that may not be read is never written over, and a damaged
// one is put aside first.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "base/value.h"
#include <string>

class SharedFile : public Owner {
public:
    // damaged: what it held lies beside it under another name
    enum State { fine, unreadable, damaged, not_saved };
    struct Kind {
        std::string path;
        std::function<std::optional<Map>(const std::string& bytes)> read;   // nothing when damaged
        std::function<std::string(const Map&)> write;                       // empty: there shall be no file
        std::function<Map(const Map& before, const Map& mine, const Map& theirs)> merge;
    };
    explicit SharedFile(Kind);
    ~SharedFile() override;   // saves what still waits

    Map load();                           // empty when there is none, or not readable
    void start_from(const Map& values);   // only what differs from them is a change of this game
    void save(const Map& values);
    bool save_at_once(const Map& values);   // waits for the disk; only for values that must be there at once
    State state() const { return _state; }
    Signal<> state_changed;

private:
    void _save();
    void _set_state(State);

    std::shared_ptr<class SharedDisk> _disk;   // a job may outlive this object
    State _state = fine;
    Map _values;
    int64_t _change = 0;
    Wait _again;
};
