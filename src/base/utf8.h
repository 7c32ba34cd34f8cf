// UTF-8 character by character, for those who need the codes or count them.
#pragma once
#include <string>
#include <string_view>

// Returns the character at `at` and moves `at` behind it. A byte that isn't UTF-8 is read as Latin-1.
char32_t next_character(std::string_view text, size_t& at);
// At most so many characters, and "…" if the text is longer
std::string shortened(std::string_view text, size_t characters);
std::string without_accents(std::string_view text);   // "José" gives "Jose"
// The text in English letters, as native servers pass it on: "Grüße" gives "Gruesse", "привет" "privet", "山" a blank
std::string latin_form(std::string_view text);
