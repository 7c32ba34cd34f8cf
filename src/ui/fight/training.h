// Training for the fighting mode: leads a match against a CPU fighter from the card before it to PLAY AGAIN. Whoever
// leaves the game screen ends it.
//
// training.cpp        the match
// training_setup.cpp  the choices before it
#pragma once
#include "game/fight_training.h"
#include "ui/play/round_lead.h"

class MainScreen;

class Training : public Owner, public RoundLead {
public:
    explicit Training(MainScreen&);
    ~Training() override;
    void open();                       // the choices before one
    void start();                      // with the choices that the player made last
    void start_match(int level = 3);   // best of three, against a CPU fighter who hits back; all else is drawn
    void start(const FightTraining::Choices&);
    bool again() override;
    void close() override;

private:
    void _count(int left);

    MainScreen& _main;
    FightTraining::Choices _choices;
    std::unique_ptr<FightTraining> _match;
    Wait _next;
};
