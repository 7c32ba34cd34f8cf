// Suggestions that complete the word before the caret: commands after "/", names after "@", emoji after ":", rooms after "#".
#pragma once
#include "base/geometry.h"
#include "platform/controls/controls.h"

struct Suggestion {
    std::string label, insert;
    Color color;
};
struct WordAtCaret {   // places count characters
    int start = -1;    // of the sign; -1: nothing to complete
    char sign = 0;
    std::string part{};   // behind it, as far as it is written
};
WordAtCaret word_at_caret(const std::string& text, int caret);
std::vector<Suggestion> suggestions_for(const WordAtCaret&);   // the shortest first, at most 8

class MainScreen;

class SuggestionList : public Owner {   // over the field; it never takes the focus
public:
    SuggestionList(MainScreen&, TextField&);
    ~SuggestionList() override { hide(); }
    void refresh();   // after every edit
    void hide();
    void hang_below(Control& preview);   // on phones, where the keyboard covers the field
    bool open() const { return _overlay && _overlay->visible(); }
    bool handle(const Event&);   // of the field's keys; true: used

private:
    void _show(std::vector<Suggestion>);
    void _place();
    void _mark(int row);
    void _accept(int row);
    bool _is_written() const;   // the field holds the marked suggestion already

    MainScreen& _main;
    TextField& _field;
    Weak<Control> _overlay, _preview;
    Panel* _panel = nullptr;
    Column* _rows = nullptr;
    std::vector<Suggestion> _all;
    int _start = 0, _end = 0, _marked = 0;
};
