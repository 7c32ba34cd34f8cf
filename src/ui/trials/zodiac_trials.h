// The zodiac trials: slides, map, gods, and the fights with them.
#pragma once
#include "ui/kit/screen.h"
#include "ui/play/round_lead.h"

class MainScreen;

class ZodiacTrials : public Screen, public RoundLead {
public:
    explicit ZodiacTrials(MainScreen&);
    void start();                                  // with the map
    void build(Control& panel) override;
    Screen* screen() override { return this; }
    void close() override;

private:
    MainScreen& _main;
};
