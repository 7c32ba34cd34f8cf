// What a phone's game screen has instead of keys: gestures on the wells, and the buttons below them.
#pragma once

class GameView;
class IngameChat;

void add_touch_controls(GameView&, IngameChat&);   // once the screen has its parts
