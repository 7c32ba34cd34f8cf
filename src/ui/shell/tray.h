// The menu below the player's name in the status bar: profile, inbox, friends, servers, and the program's end.
#pragma once

class Control;
class Shell;

void open_tray(Shell&, Control& below);
