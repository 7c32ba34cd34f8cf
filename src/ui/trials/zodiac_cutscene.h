// A god. He appears: dust gathers into his picture, he speaks, tells his rule and roars. After a lost fight he stands
// again; after a won one he shatters.
#pragma once
#include "game/zodiac.h"
#include "ui/trials/star_show.h"

class ZodiacCutscene : public StarShow {
public:
    enum Kind { appears, stands, falls };
    // known: he was here a moment ago, and any press leads on
    ZodiacCutscene(const StarGod&, Kind, bool known = false);
    void press() override;

protected:
    void advance(float seconds) override;
    void draw(Canvas&) override;
    void add_words(Control& to) override;
    void show_words() override;

private:
    enum Phase { dark, gathers, speaks, roars, shatters };
    void _turn(Phase);
    Rect _god_rect(Vec2 view, float zoom = 1) const;
    void _speak(float seconds);
    void _draw_god(Canvas&), _draw_constellation(Canvas&) const;
    void _join_stars();
    const std::string& _line() const { return _lines[_at]; }

    const StarGod& _god;
    const Kind _kind;
    const bool _known;
    std::vector<std::string> _lines;
    Picture _hero, _breath, _roar;
    StarDust _dust;
    std::vector<std::pair<size_t, size_t>> _edges;   // of the constellation: grains
    Phase _phase = dark;
    float _t = 0, _all = 0;            // seconds of the phase, of everything
    float _seen = 0;                   // of his picture, 0 to 1
    size_t _at = 0;                    // the line that he says
    float _letters = 0, _silent = 0;   // said of it; seconds since the last one
    bool _said = false;
    Caption _name, _words, _rule;
};
