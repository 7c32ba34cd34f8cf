// The list of players in the room: a row for each seat with team, rank and marks, then the watchers. Also writes into
// the chat who comes and goes.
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
    void build(Control& holder, bool roomy = false);   // roomy: taller rows, with words in place of small signs
    void refresh() { _soon.ask(); }                    // fills the list anew, at most once a frame
    bool is_away(int seat) const { return _away.contains(seat); }

private:
    void _on_joined(int seat, const std::string& nick);
    void _on_left(int seat, const std::string& nick);
    void _on_moved(int seat, const std::string& nick, const std::string& room);
    void _fill();
    void _fill_list();
    void _add_seat(int seat);
    void _add_watchers();
    // A player's name with emblem, rank and marks
    Markup _signed_name(int seat, const std::string& nick, Color, int size) const;
    void _open_by(Button& row, int seat, const std::string& nick);   // makes a press open the player's page or card
    void _add_marks(Control& line, int seat, const std::string& nick);
    void _add_fighter(Control& line, int seat);
    void _press(int seat, Vec2 at, int held_ms);

    MainScreen& _main;
    const std::unique_ptr<Entrances> _entrances;
    std::map<int, std::string> _away;   // away messages, by seat
    struct Place {
        Weak<Column> list;
        bool roomy;
    };
    std::vector<Place> _places;
    // When the player entered the room; the server then tells of all seats that were there before
    int64_t _came_ms = 0;
    Column* _list = nullptr;   // the list that is being filled
    bool _roomy = false;
    Soon _soon{this, [this] { _fill(); }};
};
