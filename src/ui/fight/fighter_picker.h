// The classic screens' choice of a fighter: every face, and what his super does. (The arcade shell has a page of its
// own.)
#pragma once

class MainScreen;

void open_fighter_picker(MainScreen&);
