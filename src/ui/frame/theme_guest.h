// The colours of a mode, for as long as it lasts: the campaign's, the trials', those of a journey's stage.
#pragma once
#include "base/geometry.h"
#include <string>
#include <string_view>

class MainScreen;

class ThemeGuest {
public:
    explicit ThemeGuest(MainScreen& main) : _main(main) {}
    ~ThemeGuest();
    // The screens are built anew at the end of the frame, if it is another one
    void wear(std::string_view theme, Color tint = {});
    void give_back();   // the player's own; one that he has chosen meanwhile stays

private:
    void _apply(const std::string& theme, Color tint);
    MainScreen& _main;
    std::string _worn, _before;   // before: the theme, with its tint, that was on when the mode came
    Color _tint_before;
};
