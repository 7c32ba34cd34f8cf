// One option of the model. The table of all stands in options.cpp.
#pragma once
#include "ui/settings/options.h"

struct Options::Entry {
    std::string_view key, variable{};              // variable: in Settings; empty: the key's name
    void (*then)(MainScreen&) = nullptr;           // after it was stored
    double low = 0, high = 0, unit = 1;            // limits of what is stored; unit: the page's value of a stored 1
    bool slides = false, resets = false;           // resets: holds no value
    CosmeticList only{};                           // other ids are refused
    void (Options::*set)(const Value&) = nullptr;       // in place of storing it

    std::string_view stored() const { return variable.empty() ? key : variable; }
};
