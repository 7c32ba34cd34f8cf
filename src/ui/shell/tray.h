// The menu below the player's name in the status bar: profile, inbox, friends, and the ways out.
#pragma once

class Control;
class Shell;

void open_tray(Shell&, Control& below);
