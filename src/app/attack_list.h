// Who sent what to whom, the newest at the bottom.
#pragma once
#include "platform/controls/control.h"
#include <deque>

class AttackList : public Control {
public:
    AttackList();

protected:
    void draw(Canvas&) override;

private:
    static constexpr size_t MOST = 30;             // as many as a tall window shows

    struct Line { std::string text; Color color; };
    void _add(int seat, std::string what);
    void _on_attack(int from, int to, int code);

    std::deque<Line> _lines;
};
