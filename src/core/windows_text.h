// Windows takes scripts and registry files in UTF-16, lowest byte first.
#pragma once
#include <string>
#include <string_view>

std::string to_utf16(std::string_view utf8);
