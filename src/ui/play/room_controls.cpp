#include "ui/play/room_controls.h"
#include "ui/frame/main_screen.h"

RoomControls::RoomControls(MainScreen& main) : _main(main) {}
bool RoomControls::is_moderator() const { return {}; }
int RoomControls::others_still_playing() const { return {}; }
void RoomControls::toggle_ready() {}
void RoomControls::toggle_start() {}
void RoomControls::toggle_seat() {}
