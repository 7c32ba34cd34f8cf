// A page of the classic settings while it is filled. A row is bound to an option by its key: it shows what is set,
// whoever changes it, and what the player changes acts and is saved at once. Each row is one child of the page, its
// explanation included.
#pragma once
#include "ui/settings/options.h"
#include "ui/settings/settings_widgets.h"
#include <set>

class SettingsRows {
public:
    using Placed = std::set<std::string_view>;   // which options have a row on any page
    SettingsRows(MainScreen&, Column& page, Placed&);

    void section(Text);
    void note(Text);   // explains the row before it, if that is there
    // Of the table; nothing on devices that lack it. No caption: its label
    void option(std::string_view key, Text caption = {}, Text help = {});
    void rest(std::string_view group);   // those of the table that no page has, under their own labels and hints
    Button& button(std::string name, Text, Color);
    Label& text(Text, Ink = {});
    void key(const std::string& action, Text caption);   // of the keyboard

    Column& row(std::string name);   // for what is built by hand
    MainScreen& main;

private:
    void _check(const std::string& key, Text caption), _choice(const std::string& key, Text caption),
        _color(const std::string& key, Text caption);
    void _slider(const OptionRow&, Text caption, Text help), _look(const std::string& key, Text caption, Text help);
    Row& _captioned(const std::string& name, Text caption);
    Options& _options;
    Column &_page, *_last = nullptr;
    Placed& _placed;
};
