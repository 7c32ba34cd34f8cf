// The arcade shell: a bar that tells where one is and who is online, a rail of pages, and one page at a time. It can be
// steered by mouse, touch, keys or pad alone. Where the player is stands in one path, "rooms" or "settings/audio"; what
// lies after the stroke is the page's. Pages last as long as the shell. Controls are made when a page opens, and anew
// after a change of looks or shape.
//
// shell.cpp        the frame, going from page to page
// shell_steer.cpp  keys, pads, and the way back
// shell_touch.cpp  what fingers do beyond pressing and scrolling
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

struct Shape {                        // of the window
    bool stacked = false;             // clearly higher than wide: everything in one column
    bool narrow = false;              // stacked, with the large texts of a phone: hardly a word beside another
    bool low = false, tiny = false;   // wide, with little height
    bool slim = false;                // no room for lists with many columns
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
    const std::string& at() const { return _at; }                   // that path
    void jump(std::string path);       // from the player's menu: the way back to here stays in sight
    std::string jumped_from() const;   // while he is among the pages that such a way led to
    std::string up() const;            // where Back leads; empty at home
    void go_up() { _go(up(), "back"); }
    const PageKind& place() const;             // whose button in the rail is lit
    bool shows(std::string_view page) const;   // now, on the screen
    std::string title() const;                 // of the page: "ROOMS", "AUDIO"
    void rebuild_page();                       // it shows something else; focus and place stay
    void renew();                              // the page asks for fresh contents, and says so
    Shape shape() const { return _shape; }
    Rail* rail() const { return _rail.get(); }   // null: the shell was never seen
    float foot() const;                          // from its lower edge up: what toasts leave free

    // shell_play.cpp
    Wishes wishes;                                            // for the next room
    void play(const std::string& room, bool watch = false);   // connects first, where it has to
    void quick_match();
    bool lobby_known() const;   // there is a server whose main lobby one can go to
    void go_home_lobby();       // that of the home server
    void ask_rooms();           // anew: those of this server, else of the home server

    MainScreen& main;
    Signal<> changed;   // anything that pages follow: once a frame at most, and only while the shell shows
    void refresh() { _refresh.ask(); }

private:
    // shell.cpp
    void _build_frame(), _open_page(), _clear_page(), _set_stop(Control*), _land();
    void _scroll_back(Vec2 place, int frames);
    void _go(std::string path, const char* sound);
    Shape _measure() const;
    Page& _page();

    // shell_steer.cpp
    void _on_key(Event&), _on_any(Event&);
    bool _in_rail() const, _to_rail(), _to_page(), _leave_field();
    std::vector<std::string_view> _order() const;   // of the pages that lie beside each other
    void _cycle(int by);

    // shell_touch.cpp
    struct Gesture {
        enum Kind { none, begins, rail, turn, pull, done } kind = none;   // from `turn` on it is no press any more
        Vec2 from{};
        int64_t ms = 0;
        int finger = 0;
    };
    Gesture::Kind _gesture_at(Vec2) const, _gesture_along(Vec2 way);
    void _on_finger(Event&), _turn(int by), _show_pull(const std::string&, bool lit);

    void _play_alone(const std::string& room), _look_for_rooms();   // shell_play.cpp

    // shell_news.cpp
    void _follow_game(), _tell();

    std::string _at = "home";
    struct {
        std::string from, to;
    } _jump;
    std::vector<std::string> _way;   // from the page in the rail to here, through pages that belong to no other
    std::map<std::string, std::unique_ptr<Page>, std::less<>> _pages;   // made when first opened
    Shape _shape;
    Weak<Control> _column, _head, _body, _dark;
    Weak<Rail> _rail;
    Weak<ScrollArea> _scroll;
    std::string _first;       // the name of the button that the page is for
    Weak<Control> _stop;      // of the page: what has or had the focus, else where keys land first
    std::string _stop_name;   // its row may be built anew before the focus comes
    std::map<std::string, std::string> _last_stops;   // names, by path
    std::map<std::string, Vec2> _last_places;         // of the scrolled page, by path; for pages one comes back to
    Wait _scrolling_back;
    Soon _refresh{this, [this] { _tell(); }};
    int64_t _held_since = 0;   // a finger is down, and what changes waits for it
    Wait _retry;
    Gesture _gesture;
    Weak<Control> _pull_cue;
    int64_t _opened_ms = 0, _asked_rooms_ms = 0;
    int _rooms_pause_ms = 0;
    bool _in_background = false;   // another window is in front
    int64_t _input_ms = -1000;     // sounds answer the player; what changes by itself is silent
    bool _steps = false;           // the last input was an arrow
    int _across = 0;               // to the left or right, and the focus was on the page
};
