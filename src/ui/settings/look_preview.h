// A look that the other players see, live: banner, garbage, well backdrop, KO finisher, entrance, victory sting; also
// the field of a player who is out. Drawn by the code that draws the game.
#pragma once
#include "ui/field/ko_finisher.h"
#include "ui/kit/scenes/moving.h"

class LookPreview : public Moving {
public:
    LookPreview(std::string key, std::string choice);   // "cos_banner" ...
    static bool knows(std::string_view key);

protected:
    void step(float seconds) override;
    void draw(Canvas&) override;

private:
    struct Kind {
        std::string_view key;
        void (LookPreview::*draw)(Canvas&);
        bool moves = true;
    };
    static const Kind KINDS[];
    static const Kind* _find(std::string_view key);

    void _draw_banner(Canvas&), _draw_garbage(Canvas&), _draw_well(Canvas&), _draw_finisher(Canvas&),
        _draw_entrance(Canvas&), _draw_sting(Canvas&), _draw_death_field(Canvas&);
    void _words(Canvas&, std::string_view, float baseline, bool bright = false) const;
    bool _none() const { return _choice.empty() || _choice == "none"; }

    const Kind& _kind;
    std::string _choice;
    Picture _banner;
    KoFinisher::State _ko;
    float _ko_wait = 0.35f;   // seconds until the next finisher
    int64_t _began_ms;
    std::string _cells;   // of the death field
};
void play_sting(const std::string& sting);   // plays it once; "none" is silent
