#include "ui/connect/channel_list.h"
#include "ui/frame/main_screen.h"

ChannelList::ChannelList(MainScreen& main) : _main(main) {}
void ChannelList::join(const std::string&) {}
void ChannelList::refresh() {}
