// A list of all keys of the menus and of a game, opened by F1 or "?".
#pragma once

class MainScreen;

void open_key_sheet(MainScreen&, bool in_lobby);
