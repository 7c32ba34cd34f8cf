#include "ui/connect/channel_list.h"
#include "net/net.h"
#include "ui/frame/main_screen.h"

ChannelList::ChannelList(MainScreen& main) : _main(main) {
    const auto be_in = [this](const std::string& room) {
        const std::string name = trim(plain_text(room));
        const std::string bare = name.substr(name.starts_with('#'));
        if (lower(bare) == lower(current)) return;
        Net->current_channel = current = bare;
        room_changed.emit();
    };
    Net->my_channel.connect(this, be_in);
    Net->disconnected.connect(this, [be_in] { be_in({}); });
}
void ChannelList::join(const std::string& room) { Net->join_channel(room); }
void ChannelList::refresh() {}
