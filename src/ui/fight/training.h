// Training for the fighting mode: leads a match against a CPU fighter from the card before it to PLAY AGAIN. Whoever leaves
// the game screen ends it.
#pragma once
#include "game/fight_training.h"
#include "ui/play/round_lead.h"

class MainScreen;
class VersusIntro;

class Training : public Owner, public RoundLead {
public:
    explicit Training(MainScreen&);
    ~Training() override;
    void start();                                  // with the choices that the player made last
    void start_match(int level = 3);               // best of three, against a CPU fighter who hits back; all else is drawn
    void start(const FightTraining::Choices&);
    bool again() override;
    void close() override;

private:
    void _count(int left);

    MainScreen& _main;
    FightTraining::Choices _choices;
    std::unique_ptr<FightTraining> _match;
    Weak<VersusIntro> _card;
    Wait _next;
};
