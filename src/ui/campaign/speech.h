// Somebody of the squad talks: a portrait, and a bubble that types itself out. A tap shows the rest at once.
#pragma once
#include "platform/controls/controls.h"

class Speech : public Row {
public:
    Speech(const std::string& who, Markup line, bool typed);   // typed: letter by letter, else whole at once
    void hush();
    bool talking() const { return _typing.running(); }

private:
    void _type(float seconds);
    RichText* _text;
    Control* _face;
    std::vector<std::string> _letters;   // the line's letters, one each
    size_t _typed = 0;                   // number of letters that can be read
    float _shown = 0;                    // number that should be readable by now; smaller again after a pause
    float _talk = 0;                     // seconds of talking; 0: silent
    int _frames = 0;
    Wait _typing;
};

class Mugshot : public Control {   // an enemy as the Veil's own guards would photograph him
public:
    Mugshot(const std::string& id, float side);

protected:
    void draw(Canvas&) override;

private:
    const struct CastSheet& _sheet;
    float _age = 0;
};
