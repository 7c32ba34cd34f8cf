// What concerns the player rather than a page, below his name in the status bar.
#pragma once

class Control;
class Shell;

void open_tray(Shell&, Control& below);
