// Suggestions that complete the word before the caret: commands after "/", names after "@", emoji after ":", rooms after "#".
#pragma once
#include "base/geometry.h"
#include "platform/controls/controls.h"

struct Suggestion {
    std::string label, insert;
    Color color;
};
struct WordAtCaret {   // places are counted in characters
    int start = -1;    // place of the sign; -1: nothing to complete
    char sign = 0;
    std::string part{};   // the letters between the sign and the caret
};
WordAtCaret word_at_caret(const std::string& text, int caret);
std::vector<Suggestion> suggestions_for(const WordAtCaret&);   // at most 8, the shortest first

class MainScreen;

class SuggestionList : public Owner {   // the list over the field; never takes the focus
public:
    SuggestionList(MainScreen&, TextField&);
    ~SuggestionList() override { hide(); }
    void refresh();   // to be called after every edit
    void hide();
    void hang_below(Control& preview);   // puts the list below this control, on phones whose keyboard covers the field
    bool open() const { return _overlay && _overlay->visible(); }
    bool handle(const Event&);   // for each key in the field; true: the list has used the key

private:
    void _show(std::vector<Suggestion>);
    void _place();
    void _mark(int row);
    void _accept(int row);
    bool _is_written() const;   // the field already has the marked suggestion's text

    MainScreen& _main;
    TextField& _field;
    Weak<Control> _overlay, _preview;
    Panel* _panel = nullptr;
    Column* _rows = nullptr;
    std::vector<Suggestion> _all;
    int _start = 0, _end = 0, _marked = 0;
};
