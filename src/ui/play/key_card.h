// The card over a paused round: which keys play, and the way on or out. In a room the others play on beneath it.
#pragma once
#include "ui/kit/dialog.h"

std::string key_sign(std::string_view action);   // of the bound key: "←", "Space"

class KeyCard : public Popup {
public:
    struct Ways {
        Text out;
        Action<> leave;
        Action<> on_close;
    };
    explicit KeyCard(Ways);
    static bool is_pause_key(const Event&);   // Escape, P or a pad's Start

    struct Hint {
        std::string what, keys;
    };
    static std::vector<Hint> first_keys();   // the few that a newcomer has to know

protected:
    void handle(Event&) override;
};
