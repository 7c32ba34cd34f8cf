// Chat beside the wells, and the wheel of quick lines.
#pragma once
#include "base/text.h"
#include "platform/controls/control.h"

class MainScreen;

class IngameChat : public Owner {
public:
    explicit IngameChat(MainScreen&);
    void build(Control& holder);
    void game_chat(const Markup& line);
    void set_open(bool);
    bool open() const;

private:
    MainScreen& _main;
};
