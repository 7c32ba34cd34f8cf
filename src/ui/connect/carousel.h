// Opens a picker for game types or colour themes: large pictures to turn through, or the same in a grid. One picker is
// open at most.
//     main.carousel->open("GAME TYPE", {{.picture = "assets/images/ultra.jpg", .label = "ULTRA", .choose = [this] { ... }}});
#pragma once
#include "base/frame.h"
#include "platform/controls/control.h"

class MainScreen;
class Popup;

struct CarouselItem {
    std::string picture{}, label{};   // a missing picture leaves the frame empty; the label is shown as it is
    Fn choose{};                      // has to close the picker, if it shall close
    bool locked = false;              // shaded; choosing it still calls `choose`
    std::function<void(Control& to)> content{};   // in place of the picture
};

class Carousel : public Owner {
public:
    explicit Carousel(MainScreen&);
    void open(Text title, std::vector<CarouselItem>, int start = 0);
    void open_themes();
    void close();
    bool is_open() const;

private:
    void _wear(const std::string& theme);
    MainScreen& _main;
    Weak<Popup> _picker;
    bool _as_grid = false;   // the player's choice for this run
};
