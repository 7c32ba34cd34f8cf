// The story campaign: films, season, briefing, missions and their results.
#pragma once
#include "ui/kit/screen.h"
#include "ui/play/round_lead.h"

class MainScreen;

class Palisar : public Screen, public RoundLead {
public:
    explicit Palisar(MainScreen&);
    void start();                                  // with the season
    void build(Control& panel) override;
    Screen* screen() override { return this; }
    void close() override;

private:
    MainScreen& _main;
};
