// A god before or after a fight. Before it he appears: dust gathers into his picture, he speaks, tells his rule and
// roars. After a lost fight he stands there again, after a won one he shatters.
#pragma once
#include "game/zodiac.h"
#include "ui/trials/star_show.h"

class ZodiacCutscene : public StarShow {
public:
    enum Kind { appears, stands, falls };
    // known: the player has seen this god a moment ago, and any press leads on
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
    std::vector<std::pair<size_t, size_t>> _edges;   // lines of the constellation, from grain to grain
    Phase _phase = dark;
    float _t = 0, _all = 0;            // seconds of this phase, and of the whole scene
    float _seen = 0;                   // opacity of the god's picture
    size_t _at = 0;                    // number of the line that he says
    float _letters = 0, _silent = 0;   // letters said of that line; seconds since the last one
    bool _said = false;
    Caption _name, _words, _rule;
};
