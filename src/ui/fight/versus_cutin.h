// The band across the stage when a fighter fires a super: the fighter's face, the name of the super and what it does. The
// band slides in from the fighter's side and lies above both heads, or at the feet where there is no room.
#pragma once
#include "ui/kit/scenes/moving.h"

class VersusCutin : public Moving {
public:
    struct Call {
        std::string skin{}, name{}, text{};
        Color color{};
        bool right = false;
    };

    VersusCutin();
    void call(Call);
    void end() { _t = std::max(_t, _t < 0 ? _t : LASTS - OUT); }   // at once: something greater happened
    bool showing() const { return _t >= 0; }

protected:
    void draw(Canvas&) override;
    void step(float seconds) override;

private:
    static constexpr float IN = 0.14f, LASTS = 2.3f, OUT = 0.18f;
    void _draw_words(Canvas&, Rect room) const;
    Call _call;
    float _t = -1;   // seconds since the call, -1: no band shows
};
