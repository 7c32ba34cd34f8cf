// Fills a page of the classic settings with rows. A row belongs to an option: it always shows the present value, and
// what the player changes acts and is saved at once. Each row is one child of the page, its explanation included.
#pragma once
#include "ui/settings/options.h"
#include "ui/settings/settings_widgets.h"
#include <set>

class SettingsRows {
public:
    using Placed = std::set<std::string_view>;   // which options have a row on any page
    SettingsRows(MainScreen&, Column& page, Placed&);

    void section(Text);
    void note(Text);   // an explanation below the last row; nothing if this device has no such row
    // An option of the table; nothing on devices without it. An empty caption: the option's label
    void option(std::string_view key, Text caption = {}, Text help = {});
    void rest(std::string_view group);   // options of that group which have no row yet
    Button& button(std::string name, Text, Color);
    Label& text(Text, Ink = {});
    void key(const std::string& action, Text caption);   // the key of an action

    Column& row(std::string name);   // an empty row, to fill by hand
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
