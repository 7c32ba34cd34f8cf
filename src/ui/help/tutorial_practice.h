// Lessons that are played: a coach beside the well, over a real local game. They lead back to where the player came
// from.
#pragma once
#include "platform/controls/control.h"
#include "ui/play/round_lead.h"
#include <memory>

class Lesson;
class MainScreen;

class TutorialPractice : public Owner, public RoundLead {
public:
    explicit TutorialPractice(MainScreen&);
    ~TutorialPractice() override;
    void start(Action<> after = {});   // with the first lesson; `after` follows the last one, but not EXIT
    void skip();                       // this lesson

    bool round_over(bool) override;
    bool pause() override;
    bool leave() override;
    bool has_way_out() override { return true; }
    bool has_panel() override { return true; }
    void close() override;

private:
    void _add_panel(), _finish(bool exited);

    MainScreen& _main;
    std::unique_ptr<Lesson> _lesson;   // null: no lessons are on
    Weak<Control> _panel, _pause;      // pause: what the player chooses from in a break
    Screen* _from = nullptr;           // where the player was
    Action<> _after;
};
