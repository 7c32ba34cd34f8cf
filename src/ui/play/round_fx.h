// What happens between wells: arcs of attacks, and finishers over fields that fall.
#pragma once
#include "ui/field/attack_fx.h"
#include "ui/field/board_view.h"
#include "ui/field/opponents.h"

class RoundFx : public AttackFx {
public:
    RoundFx(BoardView& well, Opponents& opponents);

private:
    // Where a seat's field is on the screen. A spectator sees one seat large, in the own well's place
    Vec2 _field_center(int slot) const;
    void _on_attack(int from, int to, int code);
    static std::vector<int> _hit_by_rows(int from);   // seats
    void _arc(int from, int to, int code);
    void _on_raid_hit(int slot);
    void _on_lost(int slot);
    void _play_ko(int victim, const std::string& style, int by, std::string by_name);
    static void _play_arc_sound(std::string_view style);

    BoardView& _well;
    Opponents& _opponents;
};
