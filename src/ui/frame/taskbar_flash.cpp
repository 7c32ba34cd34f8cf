#include "ui/frame/taskbar_flash.h"
#include "base/clock.h"
#include "core/settings.h"
#include "net/net.h"
#include "platform/system/system.h"
#include "platform/system/window.h"
#include "ui/frame/main_screen.h"
#include "ui/lobby/chat_view.h"

TaskbarFlash::TaskbarFlash(MainScreen& main) {
    const auto on_line = [this, &main](int seat) {
        const auto& players = Net->server_table().players;
        const auto player = players.find(seat);
        if (player != players.end() && seat != Net->server_table().our_slot
            && !main.chat->is_muted(player->second.nick))
            flash();
    };
    Net->pline.connect(this, on_line);
    Net->plineact.connect(this, on_line);
    Net->spec_chat.connect(this, [this, &main](const std::string& nick) {
        if (!main.chat->is_muted(nick)) flash();
    });
}

void TaskbarFlash::flash() {
    if (is_phone() || !Settings->flash_taskbar || window.focused() || _left > 0 || now_ms() - _last_ms < COOLDOWN_MS)
        return;
    _last_ms = now_ms();
    _left = PULSES;
    _next = every_ms(this, INTERVAL_MS, [this] { _pulse(); });
    _pulse();
}
void TaskbarFlash::_pulse() {
    if (_left == 0 || window.focused()) {
        _left = 0;
        return _next.stop();
    }
    --_left;
    window.flash();
}
