// Asks the player to answer a challenge, over everything else.
#pragma once
#include "ui/kit/popups.h"

class ChallengePrompt : public Owner {
public:
    ChallengePrompt(Popups&, class Challenges&);

private:
    void _open();
    Popups& _popups;
    Challenges& _challenges;
    Weak<Dialog> _dialog;
};
