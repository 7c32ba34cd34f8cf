// Private conversations, each a tab of the chat.
#pragma once
#include "base/owner.h"
#include <string>

class MainScreen;

class PmConvos : public Owner {
public:
    explicit PmConvos(MainScreen&);
    void open(const std::string& nick);
    void close_all();

private:
    MainScreen& _main;
};
