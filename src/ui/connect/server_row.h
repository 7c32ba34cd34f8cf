// A row in a list of servers: the address, and a line about the server.
#pragma once
#include "platform/controls/controls.h"

Button& add_server_row(Control& to, const std::string& host, const std::string& about);
