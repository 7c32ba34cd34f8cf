// Who is in the room: a row for each seat with team, rank and marks, then who watches. Says in the chat who came and went.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "platform/controls/control.h"
#include <map>
#include <memory>

class MainScreen;
class Column;
class Entrances;

class Roster : public Owner {
public:
    explicit Roster(MainScreen&);
    ~Roster() override;
    void build(Control& holder);
    void refresh() { _soon.ask(); }                // once a frame at most

private:
    void _on_joined(int seat, const std::string& nick), _on_left(int seat, const std::string& nick);
    void _on_moved(int seat, const std::string& nick, const std::string& room);
    void _fill();
    void _add_seat(int seat), _add_watchers();
    void _press(int seat, Vec2 at, int held_ms);

    MainScreen& _main;
    const std::unique_ptr<Entrances> _entrances;
    std::map<int, std::string> _away;              // seats, and what they said
    Weak<Column> _list;
    Soon _soon{this, [this] { _fill(); }};
};
