// UTF-8 character by character, for those who need the codes or count them.
#pragma once
#include <string>
#include <string_view>

// Moves `at` behind the character. A byte that belongs to none is taken as Latin-1.
char32_t next_character(std::string_view text, size_t& at);
// No longer than that; what is cut off leaves "…"
std::string shortened(std::string_view text, size_t characters);
std::string without_accents(std::string_view text);   // "José" gives "Jose"
// In the letters of English, as native servers pass text on: "Grüße" gives "Gruesse", "привет" "privet", "山" a blank
std::string latin_form(std::string_view text);
