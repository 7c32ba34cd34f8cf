#include "ui/connect/channel_browser.h"
#include "ui/frame/main_screen.h"

ChannelBrowser::ChannelBrowser(MainScreen& main) : _main(main) {}
void ChannelBrowser::open() {}
