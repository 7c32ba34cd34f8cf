// The arcade shell: a status bar, a rail with a button for each page, and one page at a time. All of it can be used
// with mouse, touch, keys or pad alone. A path tells which page is open: "rooms" or "settings/audio". The page itself
// reads the part after the slash. `Page` objects last as long as the shell; their controls are created when a page
// opens, and anew after a change of theme, language or window shape.
//
// shell.cpp        the frame, and changes of the page
// shell_steer.cpp  keys, pads, and the way back
// shell_touch.cpp  gestures of fingers
// shell_news.cpp   tells pages of changes in the game
// shell_play.cpp   joins rooms
// pages.cpp        the table of pages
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

struct Shape {                        // the window's shape, on which the layout depends
    bool stacked = false;             // clearly higher than wide, so pages have one column
    bool narrow = false;              // stacked, on a phone with large texts: heads and buttons wrap
    bool low = false, tiny = false;   // wide, with little height; tiny: with even less
    bool slim = false;                // lists show fewer columns
    bool single = false;              // stacked, or too narrow for cards side by side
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
    bool places_focus() const override { return true; }

    // By value, since the text may belong to the page that closes
    void go(std::string path) { _go(std::move(path), "select"); }
    const std::string& at() const { return _at; }   // the path
    void jump(std::string path);       // like go(), but the status bar then has a link back to the present page
    std::string jumped_from() const;   // the page that called jump(); empty once the player has opened another page
    std::string up() const;            // the path that Back leads to; empty on HOME
    void go_up() { _go(up(), "back"); }
    const PageKind& place() const;             // the page whose button in the rail is lit
    bool shows(std::string_view page) const;   // true: this page is on the screen now
    std::string title() const;                 // the page's title: "ROOMS", "AUDIO"
    void rebuild_page();                       // creates the page's controls anew, but keeps focus and scroll position
    void renew();                              // makes the page ask for new contents, and shows this to the player
    Shape shape() const { return _shape; }
    Rail* rail() const { return _rail.get(); }   // null until the shell is first shown
    float foot() const;                          // height above the window's lower edge that toasts leave free
    const Control* kept_clear() const;           // a control above this height that toasts don't cover; null: none

    // shell_play.cpp
    Wishes wishes;   // the player's wishes for the next room
    // Joins a room. Connects to the home server first if there is no connection
    void play(const std::string& room, bool watch = false);
    void quick_match();
    bool lobby_known() const;   // the home server is known, so its main lobby can be entered
    void go_home_lobby();       // joins the main lobby of the home server
    void ask_rooms();           // asks the connected server for its rooms, else the home server

    MainScreen& main;
    // Something that pages show may have changed; at most once a frame, and only while the shell is open
    Signal<> changed;
    void refresh() { _refresh.ask(); }
    // The mouse moves over the page or a finger lies there, and no press is behind what changes now. Rows to press then
    // stay where they are, as with in_old_places()
    bool is_aimed_at() const;

private:
    // shell.cpp
    void _build_frame(), _open_page(), _clear_page(), _set_stop(Control*), _land();
    const Page* _made_page() const;   // the open page; null until it is first shown
    void _scroll_back(Vec2 place, int frames), _scroll_to(const std::string& part, float y, int frames);
    std::pair<std::string, float> _top_part() const;
    void _go(std::string path, const char* sound);
    Shape _measure() const;
    Page& _page();

    // shell_steer.cpp
    void _on_key(Event&), _on_any(Event&), _find_stop();
    bool _in_rail() const, _to_rail(), _to_page(), _leave_field();
    std::vector<std::string_view> _order() const;   // all pages, in the order of swipes and of Page Down
    void _cycle(int by);

    // shell_touch.cpp
    struct Gesture {
        // From `turn` on, the finger doesn't press anything
        enum Kind { none, begins, rail, turn, pull, done } kind = none;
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
    // The pages to which Back leads, one after the other, from pages whose parent is "<"
    std::vector<std::string> _way;
    std::map<std::string, std::unique_ptr<Page>, std::less<>> _pages;   // created when first opened
    Shape _shape;
    Weak<Control> _column, _head, _body, _dark;
    Weak<Rail> _rail;
    Weak<ScrollArea> _scroll;
    std::string _first;                               // name of the page's main button
    Weak<Control> _stop;                              // the control that gets the focus when keys return to the page
    std::string _stop_name;                           // to find _stop again when its row was built anew
    std::map<std::string, std::string> _last_stops;   // name of the last _stop, by path
    std::map<std::string, Vec2> _last_places;         // last scroll position, by path
    Wait _scrolling_back;
    Soon _refresh{this, [this] { _tell(); }};
    int64_t _held_since = 0;   // since when a press has delayed `changed`; 0: there is no delay
    Wait _retry;
    int64_t _aimed_ms = INT64_MIN / 2;   // when the pointer last moved over the page
    Wait _rests;
    Gesture _gesture;
    Weak<Control> _pull_cue;
    int64_t _asked_rooms_ms = 0;
    int _rooms_pause_ms = 0;
    bool _in_background = false;   // another program's window has the focus
    bool _steps = false;           // the last input was an arrow
    int _across = 0;               // -1 or 1: the last input was a left or right arrow on the page
};
