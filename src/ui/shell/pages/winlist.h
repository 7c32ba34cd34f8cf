// The room's winners: the first thirty, then the players around our own place.
#pragma once

class Control;
class Shell;

void add_winlist(Control& to, Shell&);
