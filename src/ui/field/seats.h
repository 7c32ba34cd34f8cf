// How seats are called over their wells and in lists.
#pragma once
#include <string>

std::string seat_name(int slot);   // plain; "P3" for a seat without a name
// "3. Ann [Reds]"; the team as the server sent it
std::string seat_title(int slot, const std::string& name, const std::string& team);
