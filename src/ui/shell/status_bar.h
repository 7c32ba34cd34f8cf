// The line above the shell's pages: where one is and the way back, who is online and how good the line is, and who one
// is.
#pragma once

class Control;
class Shell;

void add_status_bar(Control& to, Shell&);
