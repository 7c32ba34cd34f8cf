// The sounds of a round: effects, the announcer's calls, vibration, and the winner's fanfare. They react to the signals
// of `Game`, so it doesn't matter which view shows the wells.
#pragma once
#include "base/owner.h"
#include <cstdint>

class RoundSounds : public Owner {
public:
    RoundSounds();

private:
    static constexpr int LEVELUP_CALL_GAP_MS = 15000;
    static void _on_lines(int count), _on_garbage(int rows), _on_special(int code, bool incoming), _on_died(),
        _on_ended(bool we_won);
    void _on_level(int level);

    int _level = 0;   // the last level that was announced
    int64_t _called_ms = -100000;
};
