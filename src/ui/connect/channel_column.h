// The lobby's column of rooms: a button for the large browser, then a row for each room. It scrolls to the player's room.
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
    bool _outdated = false;               // rooms changed while the column was hidden
    std::string _scrolled_for;            // the room that was brought into view
    Soon _soon{this, [this] { _fill(); }};
};
