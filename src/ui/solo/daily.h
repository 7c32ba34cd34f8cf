// The daily puzzle: its start, result, streak, share text, board and signed submission.
#pragma once
#include "base/owner.h"

class MainScreen;

class Daily : public Owner {
public:
    explicit Daily(MainScreen&);
    void start(), show_result(), show_board();
    void flush_pending();                          // sends what was kept while offline

private:
    MainScreen& _main;
};
