// Names of seats, for titles over wells and for lists.
#pragma once
#include <string>

std::string seat_name(int slot);   // plain text; "P3" for a seat without a name
// "3. Ann [Reds]"; the team as the server sent it
std::string seat_title(int slot, const std::string& name, const std::string& team);
