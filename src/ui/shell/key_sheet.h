// Every key of the menus and of a game at a glance: F1 or "?".
#pragma once

class MainScreen;

void open_key_sheet(MainScreen&, bool in_lobby);
