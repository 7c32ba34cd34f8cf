// Announces players who enter the room, with the line that they have chosen, at most once in ten minutes. Also plays
// the sound that a round's winner has chosen.
#pragma once
#include "base/frame.h"
#include <map>
#include <string>

class MainScreen;

class Entrances : public Owner {
public:
    static constexpr int64_t ENTRANCE_RETURN_MS = 600000;
    static constexpr int SETTLING_MS = 3000, FLAIR_WITHIN_MS = 12000, OWN_AFTER_MS = 700;
    explicit Entrances(MainScreen&);
    void on_joined(int seat, const std::string& nick);
    void on_left(int seat, const std::string& nick);

private:
    void _on_flair(int seat);
    void _on_room();
    void _on_won(int seat) const;
    void _post(const std::string& nick, const std::string& entrance, int seat);

    MainScreen& _main;
    std::map<int, int64_t> _waiting;               // seats whose chosen line isn't known yet, and when they came
    std::map<std::string, int64_t> _gone, _left;   // when players left this room; when we left other rooms
    std::string _room;
    int64_t _logged_in_ms = 0;
    Wait _own;
};
