// Before a mission: the squad explains what the mission asks, what the enemy does and what each member can do, and the
// player chooses who goes and who leads. Players who have won no mission yet get a page of basics.
#pragma once
#include "game/mission_texts.h"
#include "ui/kit/kit.h"
#include "ui/kit/scrolling.h"

class Palisar;

class BriefingView : public Control {
public:
    explicit BriefingView(Palisar&);

private:
    enum Page { mission, basics, intel, squad };
    void _add_actions(Control& to);
    void _turn_to(int page), _fill(), _refresh_actions();
    int _next_page() const;
    void _mission_page(), _basics_page(), _intel_page(), _squad_page();
    void _speak(const std::string& who, const Markup& line);
    void _section(const std::string& title);
    void _bullets(Control& to, const MissionTexts::Lines&);
    Button& _face(Control& to, const std::string& who, bool lit);
    void _choose(const std::string& focus, Fn change);   // changes the squad, fills the page anew, keeps the focus
    void _go();

    Palisar& _p;
    const MissionRecord _mission;
    const bool _assembles;   // the player picks the team
    std::vector<Page> _pages;
    std::vector<Button*> _tabs;
    ScrollArea* _area = nullptr;
    Column* _content = nullptr;
    Button *_before = nullptr, *_after = nullptr, *_start = nullptr;
};
