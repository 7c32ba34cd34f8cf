// Letters as players see them: an emoji of several signs, or a letter with its accents, is one.
#pragma once
#include <cstddef>
#include <string_view>
#include <vector>

struct Cluster {
    size_t start, length;   // bytes of the text
    char32_t first;         // its first sign
    // emoji: shown in colour, by itself or by a sign behind it; plain: a sign behind it asks for no colour
    bool emoji, plain;
};
std::vector<Cluster> clusters(std::string_view text);
bool is_invisible(char32_t);   // joins or changes others
