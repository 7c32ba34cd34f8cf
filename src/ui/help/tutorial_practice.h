// Lessons that are played.
#pragma once
#include "ui/kit/screen.h"
#include "ui/play/round_lead.h"

class MainScreen;

class TutorialPractice : public Screen, public RoundLead {
public:
    explicit TutorialPractice(MainScreen&);
    void start();                                  // with the first lesson
    void build(Control& panel) override;
    Screen* screen() override { return this; }
    void close() override;

private:
    MainScreen& _main;
};
