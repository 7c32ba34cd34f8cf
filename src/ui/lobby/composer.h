// Help while writing: commands, names, earlier lines, emoji.
#pragma once
#include "platform/controls/control.h"

class MainScreen;
class TextField;

class Composer : public Owner {
public:
    explicit Composer(MainScreen&);
    void attach(TextField&);
    void history_push(const std::string&);

private:
    MainScreen& _main;
};
