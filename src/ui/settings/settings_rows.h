// A page of settings while it is filled. A row is bound to an option by its key: it shows what is set, whoever changes it,
// and what the player changes acts and is saved at once. Each row is one child of the page, its explanation included.
#pragma once
#include "ui/settings/options.h"

class SettingsRows {
public:
    SettingsRows(MainScreen&, Column& page);

    void section(Text);
    void note(Text);                               // explains the row before it
    CheckBox& check(const std::string& key, Text caption);
    struct Pick { Value value; Text caption; };
    Choice& choice(const std::string& key, Text caption, const std::vector<Pick>&);   // an unknown value shows the first one
    struct Range { float low, high, step; const char* words = "%d"; float unit = 1; };
    Slider& slider(const std::string& key, Text caption, Range, Text help = {});
    struct Tint { Color otherwise; Text back; Text plain{}, custom{}; };   // otherwise: while none is chosen; back: to that
    void color(const std::string& key, Text caption, const Tint&);
    Choice& look(const std::string& key, Text caption, std::vector<Option>, Text help);   // with a live preview
    Button& button(std::string name, Text, Color);
    Label& text(Text, Ink = {});
    void key(const std::string& action, Text caption);       // of the keyboard

    Column& row(std::string name);                 // for what is built by hand
    MainScreen& main;

private:
    template <class T> void _bind(T& control, std::string key, std::function<void(const Value&)> show);
    Row& _captioned(const std::string& name, Text caption);
    Options& _options;
    Column &_page, *_last = nullptr;
};

// Shows the key of an action and takes a new one: press it, then the key. Held down, it goes back to the default.
class KeyButton : public Button {
public:
    static constexpr int HOLD_MS = 800;
    KeyButton(MainScreen&, std::string action);
    void press() override;

private:
    void _show(), _reset();
    MainScreen& _main;
    std::string _action;
    Wait _hold;
    bool _was_reset = false;
};
