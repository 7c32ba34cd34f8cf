// Notifications of the desktop or the browser while the window is not in front: at most one in 90 s, six an hour.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace OsNotify {
bool supported();
void on_enabled();                                                           // the browser asks the player
bool send(const std::string& body, const std::string& title = "Zelvarin");   // true when it was handed over

// The command that shows a notification: a program and its arguments
std::vector<std::string> linux_command(const std::string& title, const std::string& body, const std::string& icon);
std::vector<std::string> mac_command(const std::string& title, const std::string& body);
std::vector<std::string> windows_command(
    const std::string& title, const std::string& body, const std::string& icon, bool register_app);
}
