// Fonts of the system; the browser shows none.
#pragma once
#include <string>

constexpr float BOLD = 0.7f, MEDIUM = 0.3f;   // from this strength on

struct InstalledFont {
    std::string path{};          // empty: there is none
    int index = 0;               // in a file of several
    bool has_strength = false;   // it is drawn as bold as was asked
};
InstalledFont find_family(const std::string& family, float strength);
InstalledFont find_letter(char32_t letter);   // whichever has it
