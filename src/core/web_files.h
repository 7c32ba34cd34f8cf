// Files between the game in the browser and the player's computer.
#pragma once
#include "base/signals.h"
#include <string>

namespace WebFiles {
constexpr int MAX_PICK_BYTES = 8 << 20;

void download(const std::string& bytes, const std::string& name, const std::string& type = "application/octet-stream");
// chosen(name, bytes): without bytes when the file is too large or unreadable; never, when the player gives up.
// A new pick replaces one that waits.
void pick(const std::string& accept, Action<std::string, std::string> chosen);
}
