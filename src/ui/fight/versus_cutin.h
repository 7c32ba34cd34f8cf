// A band across the stage when somebody fires a super: his face large, what it is called and what it does. It slides in
// from his side and lies above the fighters' heads, or at their feet. Until then, and after it, it costs nothing.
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
    void end() { _t = std::max(_t, _t < 0 ? _t : LASTS - OUT); }   // something greater happened
    bool showing() const { return _t >= 0; }

protected:
    void draw(Canvas&) override;
    void step(float seconds) override;

private:
    static constexpr float IN = 0.14f, LASTS = 2.3f, OUT = 0.18f;
    void _draw_words(Canvas&, Rect room) const;
    Call _call;
    float _t = -1;   // -1: nothing to see
};
