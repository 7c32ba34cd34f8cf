#include "ui/lobby/pm_convos.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"

PmConvos::PmConvos(MainScreen& main) : _main(main) {}
void PmConvos::open(const std::string&) {}
void PmConvos::close_all() {}
void PmConvos::note_room_item() {}
void PmConvos::send(const std::string&) {}
bool PmConvos::possible() const { return Net->is_native() && Net->is_connected_to_server(); }
int PmConvos::unread(const std::string&) const { return 0; }
