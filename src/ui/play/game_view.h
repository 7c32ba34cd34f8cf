// The screen of a round: own well, side panel, attacks, opponents and chat.
#pragma once
#include "ui/frame/screen.h"

class MainScreen;
class BoardView;
class Opponents;

class GameView : public Screen {
public:
    explicit GameView(MainScreen&);
    void build(Control& panel) override;
    void opened() override;
    bool back() override;

    BoardView* board_view = nullptr;               // made anew by build()
    Opponents* opponents = nullptr;

private:
    MainScreen& _main;
};
