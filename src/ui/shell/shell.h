// The arcade shell: a status bar, a rail with a button for each page, and one page at a time. Mouse, touch, keys or a
// pad alone can steer all of it. One path says where the player is: "rooms" or "settings/audio", where the page itself
// reads what follows the stroke. `Page` objects last as long as the shell; their controls are made when a page opens,
// and anew after a change of theme, language or window shape.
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
    bool stacked = false;             // clearly higher than wide: pages have one column
    bool narrow = false;              // stacked, and a phone's texts are large: heads and buttons wrap
    bool low = false, tiny = false;   // wide, with little height
    bool slim = false;                // lists show fewer columns
    bool single = false;              // stacked, or texts so large that cards have no room beside each other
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

    void go(std::string path) { _go(std::move(path), "select"); }   // by value: the page that owns the text may end
    const std::string& at() const { return _at; }                   // the path
    void jump(std::string path);       // as go(); the status bar then offers the way back to the present page
    std::string jumped_from() const;   // where jump() came from; empty once the player has gone elsewhere
    std::string up() const;            // the path that Back leads to; empty on HOME
    void go_up() { _go(up(), "back"); }
    const PageKind& place() const;             // the page whose button in the rail is lit
    bool shows(std::string_view page) const;   // that page is on the screen now
    std::string title() const;                 // the page's title: "ROOMS", "AUDIO"
    void rebuild_page();                       // makes the page's controls anew; focus and scroll position stay
    void renew();                              // the page asks for fresh contents, and says so
    Shape shape() const { return _shape; }
    Rail* rail() const { return _rail.get(); }   // null until the shell is first shown
    float foot() const;                          // height above the window's lower edge that toasts keep free
    const Control* kept_clear() const;           // what toasts don't cover above that; null: nothing

    // shell_play.cpp
    Wishes wishes;   // what the player wants of the next room
    // Connects to the home server first if there is no connection
    void play(const std::string& room, bool watch = false);
    void quick_match();
    bool lobby_known() const;   // the home server is known, so its main lobby can be entered
    void go_home_lobby();       // into the main lobby of the home server
    void ask_rooms();           // asks the connected server for its rooms, else the home server

    MainScreen& main;
    Signal<> changed;   // anything that pages follow: once a frame at most, and only while the shell shows
    void refresh() { _refresh.ask(); }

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
    std::vector<std::string_view> _order() const;   // pages in the order in which swipes and Page Down turn them
    void _cycle(int by);

    // shell_touch.cpp
    struct Gesture {
        enum Kind { none, begins, rail, turn, pull, done } kind = none;   // from `turn` on, the touch presses nothing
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
    std::vector<std::string> _way;   // pages behind this one, for pages whose parent is "<"
    std::map<std::string, std::unique_ptr<Page>, std::less<>> _pages;   // made when first opened
    Shape _shape;
    Weak<Control> _column, _head, _body, _dark;
    Weak<Rail> _rail;
    Weak<ScrollArea> _scroll;
    std::string _first;                               // the name of the button that the page is for
    Weak<Control> _stop;                              // the control on the page that keys return to
    std::string _stop_name;                           // finds _stop again after its row was built anew
    std::map<std::string, std::string> _last_stops;   // names of the last _stop, by path
    std::map<std::string, Vec2> _last_places;         // scroll positions by path, for the way back
    Wait _scrolling_back;
    Soon _refresh{this, [this] { _tell(); }};
    int64_t _held_since = 0;   // since when a press has held changes back; 0: none does
    Wait _retry;
    Gesture _gesture;
    Weak<Control> _pull_cue;
    int64_t _asked_rooms_ms = 0;
    int _rooms_pause_ms = 0;
    bool _in_background = false;   // another window is in front
    bool _steps = false;           // the last input was an arrow
    int _across = 0;               // -1, 1: the last input was a left or right arrow on the page
};
