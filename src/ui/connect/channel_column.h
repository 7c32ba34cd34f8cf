// The lobby's column of rooms: a way to the large browser, then a row for each. The current one stays in view.
#pragma once
#include "net/net_state.h"
#include "platform/controls/controls.h"

class MainScreen;

class ChannelColumn : public Column {
public:
    explicit ChannelColumn(MainScreen&);

private:
    void _fill();
    Control &_add_row(const Channel&, bool here), &_add_plain_row(const Channel&, bool here);

    MainScreen& _main;
    ScrollArea* _area;
    Column* _rows;
    std::map<std::string, int> _counts;   // as last shown
    bool _outdated = false;               // something changed while nobody saw the rows
    std::string _scrolled_for;            // the room that was brought into view
    Soon _soon{this, [this] { _fill(); }};
};
