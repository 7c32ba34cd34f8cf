// What happens between wells: arcs of attacks, finishers over fields that fall, and paper for the winner.
#pragma once
#include "ui/field/attack_fx.h"
#include "ui/field/board_view.h"
#include "ui/field/opponents.h"

class RoundFx : public Owner {
public:
    RoundFx(Control& panel, BoardView& well, Opponents& opponents);
    ~RoundFx() override;

private:
    void _on_attack(int from, int to, int code);
    void _arc(int from, int to, int code);
    void _on_lost(int slot);
    void _play_ko(int victim, const std::string& style, int by, std::string by_name);
    Vec2 _center(int slot) const;

    Control& _panel;
    BoardView& _well;
    Opponents& _opponents;
    AttackFx& _arcs;
};
