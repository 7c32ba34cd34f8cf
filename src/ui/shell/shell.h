// The arcade shell: a bar that tells where one is and who is online, a rail of pages, and one page at a time. It can be steered by
// mouse, touch, keys or pad alone. Where the player is stands in one path, "rooms" or "settings/audio"; what lies after the stroke is
// the page's. Pages last as long as the shell. Controls are made when a page opens, and anew after a change of looks or shape.
//
// shell.cpp        the frame, going from page to page
// shell_steer.cpp  keys, pads, swipes, and the way back
// shell_news.cpp   what pages follow
// shell_play.cpp   into a room
// pages.cpp        which pages there are
#pragma once
#include "base/signals.h"
#include "ui/kit/screen.h"
#include "ui/shell/modes.h"
#include <map>

class MainScreen;
class Page;
class Rail;
class ScrollArea;
struct PageKind;

struct Shape {                                     // of the window
    bool stacked = false;                          // clearly higher than wide: everything in one column
    bool low = false, tiny = false;                // wide, with little height
    bool rail_below = false;
    bool operator==(const Shape&) const = default;
};

class Shell : public Screen {
public:
    explicit Shell(MainScreen&);
    ~Shell() override;
    void build(Control& panel) override;
    void opened() override;
    void closed() override;
    bool back() override;
    float scale() const override;

    void go(std::string path) { _go(std::move(path), "select"); }   // by value: the text may go with the page
    const std::string& at() const { return _at; }  // that path
    std::string up() const;                        // where Back leads; empty at home
    void go_up() { _go(up(), "back"); }
    const PageKind& place() const;                 // whose button in the rail is lit
    bool shows(std::string_view page) const;       // now, on the screen
    std::string title() const;                     // of the page: "ROOMS", "AUDIO"
    void rebuild_page();                           // it shows something else; focus and place stay
    Shape shape() const { return _shape; }
    Rail* rail() const { return _rail.get(); }     // null: the shell was never seen

    // shell_play.cpp
    Wishes wishes;                                 // for the next room
    void play(const std::string& room, bool watch = false);   // connects first, where it has to
    void quick_match();

    MainScreen& main;
    Signal<> changed;                              // anything that pages follow: once a frame at most, and only while the shell shows
    void refresh() { _refresh.ask(); }

private:
    // shell.cpp
    void _build_frame(), _open_page(), _clear_page(), _set_stop(Control*), _land();
    void _go(std::string path, const char* sound);
    Shape _measure() const;
    Page& _page();

    // shell_steer.cpp
    void _on_key(Event&), _on_any(Event&), _swipe(Event&);
    bool _in_rail() const, _to_rail(), _to_page();
    void _cycle(int by);

    // shell_news.cpp
    void _follow_game(), _tell();

    std::string _at = "home";
    std::vector<std::string> _way;                 // from the page in the rail to here, through pages that belong to no other
    std::map<std::string, std::unique_ptr<Page>, std::less<>> _pages;   // made when first opened
    Shape _shape;
    Weak<Control> _column, _head, _body, _dark;
    Weak<Rail> _rail;
    Weak<ScrollArea> _scroll;
    Weak<Control> _stop;                           // of the page: what has or had the focus, else where keys land first
    std::map<std::string, std::string> _last_stops;   // names, by path
    Soon _refresh{this, [this] { _tell(); }};
    int64_t _held_since = 0;                       // a finger is down, and what changes waits for it
    Wait _retry;
    Vec2 _swipe_from{-1, -1};
    int64_t _opened_ms = 0;
    int64_t _input_ms = -1000;                     // sounds answer the player; what changes by itself is silent
    bool _steps = false;                           // the last input was an arrow
};
