// Opens a picker for game types or colour themes: a strip of large pictures, or the same pictures in a grid. Only one
// picker can be open.
//     main.carousel->open("GAME TYPE", {{.picture = "assets/images/ultra.jpg", .label = "ULTRA", .choose = [this] { ... }}});
#pragma once
#include "base/frame.h"
#include "platform/controls/control.h"

class MainScreen;
class Popup;

struct CarouselItem {
    std::string picture{}, label{};   // a missing picture leaves the frame empty; the label isn't translated
    Fn choose{};                      // has to close the picker itself
    bool locked = false;              // the picture is shaded, but can be chosen
    std::function<void(Control& to)> content{};   // adds controls in place of the picture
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
    bool _as_grid = false;   // the player's choice until the program ends
};
