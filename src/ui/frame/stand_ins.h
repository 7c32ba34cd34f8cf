// Parts of the game that are not there yet, with answers that harm nobody. Nothing on the screen leads to them.
#pragma once
#include <string>

struct Pugilox { bool there = false; bool holding_board() const { return false; } void refresh_ui() {} };
struct ZodiacTrials { bool active = false; void teardown() {} };
struct Palisar { bool active = false; void teardown() {} };
struct Journey {};
struct DeathFields {};
struct Nudges {};
