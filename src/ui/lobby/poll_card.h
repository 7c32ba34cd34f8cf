// A poll in the chat: the question, the answers and their votes. A press only sends the vote; the card changes when the
// server answers.
#pragma once
#include "platform/controls/controls.h"
#include "ui/lobby/poll.h"

class MainScreen;

class PollCard : public Panel {
public:
    PollCard(const Poll&, float font_size);
    void update(const Poll&);
    Signal<int> voted;   // index of the option, from 0

private:
    void _add_option(const Poll&, int option);
    float _size;
    Label *_by, *_question, *_foot;
    Column* _options;
};
void open_poll_dialog(MainScreen&);   // starts a poll
