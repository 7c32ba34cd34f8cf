// Training for the fighting mode: a match against a CPU fighter, from the card before it to PLAY AGAIN. The match ends
// when the player leaves the game screen.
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
    void open();    // shows the choices before a match
    void start();   // with the choices that the player made last
    // Best of three, against a CPU fighter who hits back. Fighters and arena are drawn at random
    void start_match(int level = 3);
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
