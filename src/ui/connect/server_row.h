// A server in a list: where it is, and a line about it.
#pragma once
#include "platform/controls/controls.h"

Button& add_server_row(Control& to, const std::string& host, const std::string& about);
