// The status bar above the shell's pages: the present page with the way back, the number of players online, the
// connection's quality, and the player's name, which opens the menu of tray.h.
#pragma once

class Control;
class Shell;

void add_status_bar(Control& to, Shell&);
