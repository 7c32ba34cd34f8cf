// A theme that a mode wears while it lasts, such as the campaign, the star trials or a stage of a journey.
#pragma once
#include "base/geometry.h"
#include <string>
#include <string_view>

class MainScreen;

class ThemeGuest {
public:
    explicit ThemeGuest(MainScreen& main) : _main(main) {}
    ~ThemeGuest();
    // If the theme changes, the screens are built anew at the end of the frame
    void wear(std::string_view theme, Color tint = {});
    void give_back();   // brings the player's theme back, but keeps one that he has chosen meanwhile

private:
    void _apply(const std::string& theme, Color tint);
    MainScreen& _main;
    std::string _worn, _before;   // the mode's theme; the theme before the mode
    Color _tint_before;
};
