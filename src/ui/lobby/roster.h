// Who is in the room: a row for each seat with team, rank and marks, then who watches. Says in the chat who came and
// went.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "platform/controls/control.h"
#include <map>
#include <memory>

class Button;
class MainScreen;
class Column;
class Entrances;

class Roster : public Owner {
public:
    explicit Roster(MainScreen&);
    ~Roster() override;
    void build(Control& holder, bool roomy = false);   // roomy: larger rows, with what they hint at written out
    void refresh() { _soon.ask(); }                    // once a frame at most
    bool is_away(int seat) const { return _away.contains(seat); }

private:
    void _on_joined(int seat, const std::string& nick), _on_left(int seat, const std::string& nick);
    void _on_moved(int seat, const std::string& nick, const std::string& room);
    void _fill(), _fill_list();
    void _add_seat(int seat), _add_watchers();
    // With what there is to know about him
    Markup _signed_name(int seat, const std::string& nick, Color, int size) const;
    void _open_by(Button& row, int seat, const std::string& nick);   // his page, or what can be done
    void _add_marks(Control& line, int seat, const std::string& nick);
    void _press(int seat, Vec2 at, int held_ms);

    MainScreen& _main;
    const std::unique_ptr<Entrances> _entrances;
    std::map<int, std::string> _away;   // seats, and what they said
    struct Place {
        Weak<Column> list;
        bool roomy;
    };
    std::vector<Place> _places;
    int64_t _came_ms = 0;      // into this room; who comes with us was there before
    Column* _list = nullptr;   // that is being filled
    bool _roomy = false;
    Soon _soon{this, [this] { _fill(); }};
};
