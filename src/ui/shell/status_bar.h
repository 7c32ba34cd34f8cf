// The status bar above the shell's pages: the present page and the way back, players online and the connection's
// quality, and the player's own name, which opens the menu of tray.h.
#pragma once

class Control;
class Shell;

void add_status_bar(Control& to, Shell&);
