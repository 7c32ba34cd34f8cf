// Announces players who enter the room with the line that they chose, and winners of a round with their sound. A player
// is announced once in ten minutes.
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
    std::map<int, int64_t> _waiting;               // seats whose choice isn't known yet: since when
    std::map<std::string, int64_t> _gone, _left;   // players who left this room; rooms that we left
    std::string _room;
    int64_t _logged_in_ms = 0;
    Wait _own;
};
